/*
 * Builds the debug panel's page of goods and its page of event switches, together with the
 * tappable text and the scrolled list that the panel uses too. Both pages are made from tables. A
 * goods row pairs a function that reads the save with one that changes it, and its label keeps
 * reading, so changes show by themselves. An event switch is written to the settings at once, but
 * the data of the event is only reset when refreshActivitys is called.
 */
#include "popups/debug/DebugPages.h"

#include "core/time/Time.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "events/coins/StrDataMomentProps.h"
#include "events/coins/UserDataActivityMoment.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "events/coins/UserDataActivityTurnTableMoment.h"
#include "events/collection/UserDataActivityCollectPiece.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "events/minor/SmallEventRecords.h"
#include "events/minor/UserDataActivityNine.h"
#include "events/minor/UserDataActivityRandGift.h"
#include "events/minor/UserDataActivityRebornPromotion.h"
#include "events/race/TreatRecord.h"
#include "events/race/UserDataActivityChase.h"
#include "events/race/UserDataActivityCooking.h"
#include "events/savings/OfferRecords.h"
#include "events/savings/UserDataActivityDailyTasks.h"
#include "events/savings/UserDataActivityLuckyBalloon.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DebugSwitches.h"
#include "storage/DataSave.h"
#include "storage/PlayerInfo.h"

using namespace ui;
using engine::Button;

namespace DebugPages {

namespace {

struct Goods {
    const char *label, *key;
};
// The order matters. Index 0 is energy, which the timer functions treat apart, the first
// kTimedGoods entries get timer rows, and timerText passes the index on as the kind of goods.
constexpr Goods DebugInfoGoodsList[] = {
    {"体力", "Energy"},      {"彩球", "Goods_1"},     {"步数5", "Goods_2"},    {"爆炸+条纹", "Goods_3"},
    {"交换道具", "Goods_4"}, {"锤子道具", "Goods_5"}, {"洗牌道具", "Goods_6"}, {"十字消道具", "Goods_7"}};
constexpr size_t kTimedGoods = 4; // the first of them can be unlimited for a while

struct Operation {
    const char* label;
    float amount; // pieces or hours; 0 clears
};
using Operations = Operation[4];
constexpr Operations kCountOperations = {{"+1", 1}, {"+10", 10}, {"+100", 100}, {"清零", 0}};
// Amounts are hours here, so 1/60 is one minute and 1/6 is ten.
constexpr Operations kTimerOperations = {{"+1m", 1.0f / 60}, {"+10m", 1.0f / 6}, {"+1h", 1}, {"清零", 0}};

struct DebugInfoActivity {
    int id;
    const char* name;
    // Null for an event that can be switched but has no record to reset here.
    StrDataBase* record = nullptr;
};
// The id goes into the settings key and into the name of the button, so it must be unique and stay
// the same. The order of the rows is only the order on the page.
const DebugInfoActivity DebugInfoActivityList[] = {
    {2, "横竖消集排行榜", &DataCollectedLine},
    {3, "多档位增长促销", &DataFestivalDiscount},
    {4, "复活节收集", &DataRedeemWithCL},
    {5, "通用内购活动", &DataDiscountCommon},
    {6, "分国家双重礼包", &DataDiscountHalloween},
    {7, "消耗活动（Sorbel大餐）", &DataSorbelTreat},
    {8, "用户行为礼包", &DataActitvityEight},
    {9, "小女孩与小狗的推关活动", &DataActivityNine},
    {10, "小猪存钱罐", &DataActivityPiggyBank},
    {11, "收集开宝箱活动-新！", &DataActivityCollectPiece},
    {12, "看视频复活"},
    {14, "Sorbel币赚取活动", &DataActivitySorbelCoinTask},
    {15, "亚马逊实物兑换活动", &DataActivityMoment},
    {16, "复活充值礼包", &DataActivityRebornPromotion},
    {17, "付费唤醒礼包", &DataActivityFlippedGifts},
    {18, "Buff活动加强版(幸运气球)", &DataActivityLuckyBalloon},
    {19, "登陆获得额外步数", &DataOfflineStep},
    {20, "Sorbel币转盘活动", &DataTurnTableMoment},
    {21, "FireBase预测活动", &DataPreventLoss},
    {23, "Sorbel币兑换道具", &DataMomentProps},
    {25, "黄金通行证"},
    {27, "每日任务", &DataDailyTasks},
    {29, "每日挑战", &DataDailyChallenge},
    {28, "排行榜-横竖消"},
    {30, "排行榜-彩色棋子"},
    {31, "排行榜-奖牌"},
    {32, "关内看广告得道具"},
    {33, "看广告得限时道具", &DataRandGift},
    {34, "烹饪活动", &DataCooking},
    {35, "拼图活动", &DataJigsaw},
    {36, "追逐活动", &DataChase},
};
constexpr TextStyle kOff = kText.colored(0xF33636FF);

CDataSave& save() {
    return *CDataSave::getInstance();
}

// Clearing takes away as many as there are: with 37 in the save, 37 are subtracted.
void changeCount(size_t goods, float amount) {
    const std::string key = DebugInfoGoodsList[goods].key;
    if (amount > 0)
        save().increaseFixedIdGoods(key, int(amount), true);
    else
        save().decreaseFixedIdGoods(key, save().getFixedIdGoodsCount(key), true);
}

std::string countText(size_t goods) {
    return std::to_string(save().getFixedIdGoodsCount(DebugInfoGoodsList[goods].key));
}

// Energy keeps its end in a field of its own, the other goods in a map, so adding and clearing
// each have two forms. An amount of 0 clears.
void changeTimer(size_t goods, float hours) {
    if (goods == 0 && hours > 0) {
        save().increaseEnergyUnlimitTime(hours);
    } else if (goods == 0) {
        save().getPlayerInfo().unlimitenergyend = 0;
        save().checkUnLimitConsume(); // finds it over, and stores that
    } else if (hours > 0) {
        save().increaseUnlimitGoodsTime(DebugInfoGoodsList[goods].key, hours);
    } else {
        // This writes straight into the player's data, so the sync must follow to store it.
        save().getPlayerInfo().unlimitGoods[DebugInfoGoodsList[goods].key] = {};
        save().syncUnlimitGoodsInDB();
    }
}

std::string timerText(size_t goods) {
    // Brings the remaining time of energy up to date before it is read in the next line.
    if (goods == 0) save().checkUnLimitConsume();
    const int seconds = goods == 0 ? Energy_UnLimitRemain : save().checkUnlimitGoodsRemaining(int(goods));
    return Common::Time::NormalizeTimeString(seconds, "H");
}

void addGoodsRow(Ui<Node> row, size_t goods, std::string (*value)(size_t), const Operations& operations,
                 void (*change)(size_t, float)) {
    row.label(plain(DebugInfoGoodsList[goods].label), kText.sized(44)).anchor(0, 1).at(50, 0);
    const auto shown = row.label(plain(value(goods)), kText).named("value").anchor(0, 1).at(340, 0).fit(205);
    // With an interval of 0 the label is refreshed each frame, so a tap on a button needs no
    // refresh of its own and a timer is seen running down.
    shown->every(0, "refresh", [=](float) { shown->setString(value(goods)); });
    float x = 560;
    for (const Operation operation : operations) {
        addChoice(
            row, {x, 0}, [=] { return operation.label; }, [=] { change(goods, operation.amount); },
            kChoice.sized(44))
            .named(operation.label);
        x += 130;
    }
}

// The name under which showState finds a button again; id 12 gives activity_12.
std::string switchName(int id) {
    return filled("activity_%d", id);
}

std::string stateText(int id) {
    return Debug::checkActivityEnable(id) ? "开启" : "关闭";
}

// Sets the text and the colour from the stored state. The button must already be in the list under
// its name. A tap through addChoice renews only the text, so the colour depends on this.
void showState(const Node* list, int id) {
    UiUtils::updateLabel(titleOf(list->child(switchName(id))), plain(stateText(id)),
                         Debug::checkActivityEnable(id) ? kChoice : kOff);
}

// The setting is written first, because showState reads it back.
void setEnabled(const Node* list, int id, bool on) {
    engine::Settings::setInt(Debug::activityKey(id), on);
    showState(list, id);
}

} // namespace

Ui<Node> addChoice(const Parent& parent, Vec2 place, std::function<std::string()> text, Call tap,
                   const TextStyle& style) {
    const auto button = parent.add(make<Button>()).anchor(0, 1).at(place);
    const auto label = button.label(plain(text()), style).named(UiUtils::ButtonTitle).anchor(0, 0);
    // The button is as large as its text, so its size is set again whenever the text changes. The
    // text is asked after the tap has run, so that it shows the new state. Without a tap the
    // button is a mere caption.
    button.sized(label->contentSize())->setHandler([=](Button*, Button::Event event) {
        if (event != Button::Event::Released || !tap) return;
        tap();
        label->setString(text());
        button.sized(label->contentSize());
    });
    return button;
}

// The content is at least as high as the screen. The answered node sits at the top, so rows are
// placed at negative heights: with a content height of 2950 on a lower screen, a row at -50 lies
// at 2900.
Ui<Node> addList(const Parent& page, float viewHeight, float contentHeight) {
    const Size screen = VisibleRect::getVisibleSize();
    const auto list = page.add(make<ScrollView>(Size{screen.width, viewHeight})).named("list").anchor(0, 0);
    list->setInnerSize({screen.width, std::max(screen.height, contentHeight)});
    list->jumpToPercent(0);
    return list.group().at(0, list->innerSize().height);
}

void showItemsLayer(Ui<Node> page) {
    const auto row = [&](size_t line, const char* kind, size_t goods) {
        return page.group()
            .named(filled(kind, DebugInfoGoodsList[goods].key))
            .at(0, VisibleRect::getVisibleSize().height - 300 - kRowStep * line);
    };
    for (size_t i = 0; i < std::size(DebugInfoGoodsList); ++i)
        addGoodsRow(row(i, "count_%s", i), i, countText, kCountOperations, changeCount);
    for (size_t i = 0; i < kTimedGoods; ++i)
        addGoodsRow(row(std::size(DebugInfoGoodsList) + 1 + i, "timer_%s", i), i, timerText, kTimerOperations,
                    changeTimer);
}

void showActivityLayer(Ui<Node> page, float topMargin) {
    const float height = VisibleRect::getVisibleSize().height;
    // The view ends 200 plus the margin below the top, which leaves room for the two buttons that
    // switch everything. The 31 events make the content 250 + 3100 = 3350 high.
    const auto list =
        addList(page, height - topMargin - 200, 250 + kRowStep * std::size(DebugInfoActivityList));
    float y = -50;
    for (const DebugInfoActivity& activity : DebugInfoActivityList) {
        list.label(plain(activity.name), kText).anchor(0, 1).at(50, y);
        const int id = activity.id;
        const auto flip = [=] { setEnabled(list, id, !Debug::checkActivityEnable(id)); };
        addChoice(list, {800, y}, [id] { return stateText(id); }, flip).named(switchName(id));
        // Called once right away, as addChoice gives each button the colour for on.
        showState(list, id);
        y -= kRowStep;
    }
    for (const bool on : {true, false}) {
        // Goes through setEnabled for each event, so the settings and the visible rows change
        // together.
        const auto setAll = [=] {
            for (const DebugInfoActivity& activity : DebugInfoActivityList)
                setEnabled(list, activity.id, on);
        };
        addChoice(
            page, {on ? 100.0f : 660, height - 80 - topMargin}, [on] { return on ? "一键全开" : "一键全关"; },
            setAll, on ? kChoice : kOff);
    }
}

// Resets the records of events that are switched off. Those that are on keep their data, and
// entries without a record are passed over.
void refreshActivitys() {
    for (const DebugInfoActivity& activity : DebugInfoActivityList)
        if (activity.record && !Debug::checkActivityEnable(activity.id)) activity.record->reset();
}

} // namespace DebugPages
