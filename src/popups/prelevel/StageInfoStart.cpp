// The pre-level popup's boosters, the tutorial for those with free use, and the start of the level.

#include <algorithm>
#include <array>

#include "ads/AdsControler.h"
#include "base/settings.h"
#include "core/PopupLayerEnum.h"
#include "events/Moments.h"
#include "events/minor/UserDataActivityNine.h"
#include "gamedata/GameConfigManager.h"
#include "gamedata/PlayedLevel.h"
#include "gamedata/SorbelMatchCommon.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "platform/analytics/PlayerMilestones.h"
#include "popups/guide/NewGuideLayer.h"
#include "popups/guide/NoviceGuideManager.h"
#include "popups/prelevel/LevelEntry.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "storage/Boosters.h"
#include "storage/DataSave.h"
#include "store/BuyItem.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/notices/FullStorage.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/widgets/UITimekeepingLabel.h"

using namespace ui;

namespace {

constexpr std::array kBoosters{GoodsType_Color, GoodsType_BoomLine, GoodsType_AddStep};
constexpr char kGuideOfferedKey[] = "PopupLayerStageInfo_KEY_UNLIMITGOODS_NOVICEGUIDE";
constexpr int kGuideNeedsSeconds = 10; // less would run out while it is read
constexpr TextStyle kStock = TextStyle{.size = 72}.outlined(0x7A1020FF, 6);
constexpr TextStyle kFreeTime = TextStyle{.size = 34}.outlined(0x4A1470FF, 3);

// Any result above 0 counts as free use running. The callers ask anew each time, because the time
// can run out while the popup is open.
int freeSeconds(int goodsType) {
    return CDataSave::getInstance()->checkUnlimitGoodsRemaining(goodsType);
}

// A booster is chosen while this shows.
Node* checkMarkOf(const Node* button) {
    return button->child("selectedSprite");
}

// Shared by the real buttons and by the tutorial's holes, so that a hole has the outline of a
// button together with its time frame.
Ui<Sprite> addTimeFrame(Ui<Node> button) {
    return button.picture("common_frame_1.png").scale(0.9).atShare(0.5, 0.1);
}

} // namespace

// --- Boosters ---

bool PopupLayerStageInfo::isUsable(int goodsType) const {
    // Only normal levels lock a booster. In the other modes the level number isn't compared with
    // the unlock level at all.
    return m_stageType != StageType_Normal ||
           m_level >= GameConfigManager::getInstance()->getPropUnlockLevel(goodsType);
}

std::string PopupLayerStageInfo::pictureOf(int goodsType) const {
    // The lock comes first, so a locked booster looks the same on a timed level. A level without a
    // configuration counts as untimed.
    if (!isUsable(goodsType)) return SorbelMatchCommon::getLockedItemBgNameWithItemType(goodsType);
    const SStageConfig* level = stage();
    const bool timed = level && level->timeLimit > 0;
    return timed && goodsType == GoodsType_AddStep ? "level_start_powerup_addtime_bg.png"
                                                   : SorbelMatchCommon::geItemBgNameWithItemType(goodsType);
}

void PopupLayerStageInfo::initPropsUI(Ui<Node> row) {
    for (const int type : kBoosters) {
        const bool usable = isUsable(type);
        const auto button = row.button(pictureOf(type), nullptr);
        // Stored before it is placed: the step below needs the first button's width, and size() -
        // 1 is the index of this one, so 0 for the first and 2 for the last.
        m_propButtons.push_back(button.named(filled("ItemStartBtn%d", type)).tagged(type));
        const float step = 1.18f * m_propButtons.front()->contentSize().width;
        const auto [width, height] = row->contentSize();
        button.at(rowX(m_propButtons.size() - 1, kBoosters.size(), step, width / 2), height / 2);
        const auto mark = button.picture("common_res_check_sign_1.png").named("selectedSprite");
        // A booster in free use starts out chosen. A locked one has the mark too, but hidden,
        // since makePlayedLevel looks at the mark of each button in the list.
        mark.atShare(0.5, 0.65).scale(0.6).z(10).shown(usable && freeSeconds(type) > 0);

        if (!usable) {
            // A locked button gets no stock label and no click handler, so updatePropsNumber must
            // be ready to find no label on it.
            button.still().scale(0.869)->m_bEnable = false;
            continue;
        }
        addStockLabel(button);
        button->onClick([this, button] { onClickBtnSelectItem(button); });
    }
}

// How many the player has, or how long their free use lasts.
void PopupLayerStageInfo::addStockLabel(Ui<WbxButton> button) {
    // Two displays are built at the same spot, a plate for the count and a frame for the time. The
    // timekeeping label gets both, with the text label that belongs to each.
    const auto plate =
        button.picture("level_start_powerup_number_btn.png").named("numberPanel").atShare(0.5, 0.1);
    const auto count = plate.label(plain(""), kStock).named("numberLabel").centred();
    const auto frame = addTimeFrame(button);
    const auto time = frame.label(plain(""), kFreeTime).atShare(0.5, 0.6);
    frame.picture("common_flag_infinity.png").scale(0.6).at(92, 76);

    const auto stock =
        button.add(UITimekeepingLabel::create(button->tag(), count, time)).named("timekeepingLabel");
    stock->setCountFormat("%d", "+");
    stock->setCountScale(0.4);
    stock->setRelevanceRNodes({plate}, {frame});
    stock->refreshUI();
    // Set after the first refresh, which therefore can't call updateUnlimitGoodsLabel while the
    // row is still being built.
    stock->setCallback([this, button](const std::string&, TimekeepingLabelType from, TimekeepingLabelType to,
                                      int, int) { updateUnlimitGoodsLabel(button, from, to); });
}

void PopupLayerStageInfo::onClickBtnSelectItem(WbxButton* button) {
    selectItem(button);
    // The tap itself completes the guide, even if it only led to the shop or to the tip.
    NoviceGuideManager::getInstance()->tryCompleteGuide(CompleteGuide_Booster);
}

// Nothing is used up here; a tap only changes the mark. With no free time and a stock of 0 the
// shop opens, with a stock of 3 the mark goes on or off, and with free time a mark that is on
// stays on and a tip appears.
void PopupLayerStageInfo::selectItem(WbxButton* button) {
    const int type = button->tag();
    const bool free = freeSeconds(type) > 0;
    Node* mark = checkMarkOf(button);
    if (!free && CDataSave::getInstance()->getFixedTypePropCount(type) <= 0) {
        // The shop isn't passed the type as an argument, so this global has to be set before it
        // opens.
        Show_BuyItemType = type;
        openChild(PopupLayerEnum_ItemShop);
    } else if (free && mark->visible()) {
        AutoRemoveTipsLayer::show(translated("infinite_text_1"));
    } else {
        mark->setVisible(!mark->visible());
    }
}

void PopupLayerStageInfo::updatePropsNumber() {
    for (const WbxButton* button : m_propButtons) {
        // The cast relies on addStockLabel, which gives this name to a UITimekeepingLabel.
        auto* stock = static_cast<UITimekeepingLabel*>(button->child("timekeepingLabel"));
        if (!stock) continue;
        stock->setAutoRefresh(true);
        stock->refreshUI();
    }
}

void PopupLayerStageInfo::updateUnlimitGoodsLabel(WbxButton* button, TimekeepingLabelType from,
                                                  TimekeepingLabelType to) {
    // A mark set during free use must not outlive it, or makePlayedLevel would take the booster
    // along as a counted one, even with none in stock.
    if (from == TimekeepingLabel_Timed && to == TimekeepingLabel_Counted)
        checkMarkOf(button)->setVisible(false);
    // The tutorial stays as long as one booster still has free time. The layer is tested first
    // because removeUnlimitGuide needs it to exist.
    if (m_unlimitGuideLayer &&
        std::ranges::none_of(kBoosters, [](int type) { return freeSeconds(type) > 0; }))
        removeUnlimitGuide();
}

Vec2 PopupLayerStageInfo::getFixedPropWorldPos(int goodsType) const {
    // Looks the button up by its tag. Its position is relative to the row, hence the conversion
    // through the parent. Before initPropsUI has run the list is empty and nothing is found.
    const auto button = std::ranges::find(m_propButtons, goodsType, &Node::tag);
    return button == m_propButtons.end() ? Vec2{} : (*button)->parent()->toWorld((*button)->position());
}

// --- Tutorials ---

void PopupLayerStageInfo::checkUnlimitGoodsNoviceGuide() {
    // Must run before initNoviceGuideLayer, which builds nothing while m_unlimitGuideGoods is -1.
    // With 10 seconds left a booster doesn't qualify, with 11 it does. The setting is written as
    // soon as one is found, so later popups stop at this line.
    if (engine::Settings::getBool(kGuideOfferedKey)) return;
    const auto booster = std::ranges::find_if(
        kBoosters, [this](int type) { return isUsable(type) && freeSeconds(type) > kGuideNeedsSeconds; });
    if (booster == kBoosters.end()) return;
    engine::Settings::setBool(kGuideOfferedKey, true);
    m_unlimitGuideGoods = *booster;
}

// Built while the panel still stands where it will land; until then it is hidden, and nothing can be touched.
void PopupLayerStageInfo::initNoviceGuideLayer() {
    // A guide of the level's own takes precedence over this one.
    if (m_unlimitGuideGoods < 0 ||
        NoviceGuideManager::getInstance()->getNoviceGuideInfo(NoviceGuide_StageInfo, m_level))
        return;
    const auto guide = self().add(make<NewGuideLayer>(), 999).shown(false);
    m_unlimitGuideLayer = guide.get();
    guide->hideSkipButton();
    // One hole for each usable booster in free use, however little time it has left, not just for
    // the one that prompted the tutorial. The positions come from the buttons, so initPropsUI must
    // have run.
    for (const int type : kBoosters) {
        if (!isUsable(type) || freeSeconds(type) <= 0) continue;
        Sprite* hole = Sprite::fromFrame("level_start_powerup_color_bg.png");
        addTimeFrame(hole);
        guide->addHighLightRegion(hole, getFixedPropWorldPos(type));
    }
    // Covers the whole visible screen above the guide, so a tap anywhere ends the tutorial.
    guide.touchArea(VisibleRect::getVisibleSize(), [this] { removeUnlimitGuide(); })
        .at(VisibleRect::center())
        .z(1000);
    beginWait(guide, kNoSpinner);
}

void PopupLayerStageInfo::startTutorials() {
    // The weak pointer is empty if no tutorial was built or if it has gone since. The level's own
    // guide is tried in either case.
    if (auto* guide = static_cast<NewGuideLayer*>(m_unlimitGuideLayer.get())) {
        endWait(guide);
        guide->addTextWithPanel("infinite_text", VisibleRect::center() + Vec2{0, 600});
        guide->setClickAnyWhereContinue(true);
        guide->setVisible(true);
    }
    NoviceGuideManager::getInstance()->tryStartNoviceGuide(NoviceGuide_StageInfo, m_level);
}

void PopupLayerStageInfo::removeUnlimitGuide() {
    // Needs a living layer. The wait is ended here too, because the free time can run out before
    // startTutorials has done so.
    endWait(m_unlimitGuideLayer);
    m_unlimitGuideLayer->leaveParent();
    m_unlimitGuideLayer = {};
}

// --- The start ---

void PopupLayerStageInfo::onClickStartGame() {
    // A second tap while the popup is leaving would otherwise use up energy again.
    if (closing()) return;
    if (m_stageType == StageType_ActivityNine && !UserDataActivityNine::getInstance()->isOpen(m_level))
        return layerClose(); // the popup lay open when the event ended
    if (!hasRoomToSave(this)) return;
    // Comes after the other checks because consumeEnergy has an effect. A daily level never
    // reaches that call and so costs no energy. If it fails, the popup stays open beneath the
    // energy shop.
    if (m_stageType == StageType_Daily || CDataSave::getInstance()->consumeEnergy())
        closeThen([this] { enterGame(); });
    else
        openChild(PopupLayerEnum_EnergyShop);
}

void PopupLayerStageInfo::enterGame() {
    using enum AdsControler::AdType;
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_EnterGame);
    // Done before the branch below, as both ways lead into the level.
    makePlayedLevel();

    AdsControler& ads = *AdsControler::getInstance();
    for (const AdsControler::AdType placement : {LevelStart, LevelInGift, Reborn, LevelWon})
        ads.recordAdCd(placement);
    // This answer only decides about joinLayer; whether the gift popup comes is asked separately
    // below.
    if (ads.checkNeedShowAd(LevelStart)) ads.joinLayer("GuanQian");

    if (ads.checkEnableShowAd(LevelStart)) // that popup comes when this one has left, and starts the level
        PopupLayerManager::getInstance()->push(PopupLayerEnum_AdsGift, parent(), z());
    else
        enterLevelFrom(this);
}

// What the level's scene will play, and where the map will stand afterwards. A replay has the same place.
void PopupLayerStageInfo::makePlayedLevel() const {
    const CDataSave& save = *CDataSave::getInstance();
    PlayedLevel next{.stageType = m_stageType, .levelID = m_level, .dailyMapID = m_dailyMapID};
    // The new record replaces the old one as a whole, so whatever is to survive has to be copied
    // over.
    next.giftAddAward = playedLevel.giftAddAward; // its video paid when the level before was over
    for (const WbxButton* button : m_propButtons) {
        // The mark is the only record of what the player chose. Each marked booster is taken once;
        // after that, the free time left at this moment decides whether it is noted as timed or
        // reported as an item used.
        if (!checkMarkOf(button)->visible()) continue;
        next.selectItemTakeInGame(button->tag(), 1);
        if (freeSeconds(button->tag()) > 0)
            next.recordLimittimeGoods(button->tag());
        else
            BrivaneFirebaseManager::getInstance()->recordUseItem();
    }
    if (!isLevelSceneRunning()) {
        if (m_stageType == StageType_Daily && m_level == 1)
            GameAnalyticsManager::getInstance()->gaCommonEvent(GA_DailyStage_Challenge);
        const int newest = save.getCurrentMaxUnlockLevel();
        // Normal level 37 leaves the map at 37, an Unlimit level leaves it at the newest unlocked
        // level, and the other types use DefaultShow_LevelID.
        shownMap = {.stageType = m_stageType,
                    .levelID = m_stageType == StageType_Normal    ? m_level
                               : m_stageType == StageType_Unlimit ? newest
                                                                  : DefaultShow_LevelID};
        Moments::levelChosen(m_stageType, m_level);
    }
    // Replaced last: until here playedLevel still describes the level before, and giftAddAward was
    // read from it.
    playedLevel = std::move(next);
}
