/*
 * Builds the testers' panel and the ways to open it. A row is a text function and a tap, and the
 * text is asked again after the tap, so it shows what the tap has changed. Most rows write to the
 * settings or to a flag at once, and applySettings carries speed, ads and server address over into
 * the running game. The number fields of the season pass are different: they are checked when
 * editing ends, but take effect only when the panel closes. A further page hides the main one, and
 * closing leads back to it first.
 */
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <numeric>

#include "app/Navigation.h"
#include "core/Constants.h"
#include "engine/app.h"
#include "engine/widgets/edit_box.h"
#include "events/pass/UserDataActivitySorbelPass.h"
#include "events/race/UserDataActivityEndlessTreasure.h"
#include "gamedata/DataGame.h"
#include "gamedata/DebugSwitches.h"
#include "net/BuildAddresses.h"
#include "net/RequestFacts.h"
#include "net/ServerDataManager.h"
#include "popups/debug/DebugPages.h"
#include "popups/debug/DebugPanel.h"
#include "social/AntiAddictionManager.h"
#include "storage/DataSave.h"
#include "storage/SkipLevels.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;
using namespace DebugPages;
using engine::EditBox, engine::Settings;

namespace {

constexpr char kSpeedKey[] = "PopupLayerDebugInfo_gameTimeScale";
constexpr char kAdModeKey[] = "PopupLayerDebugInfo_ADItem";
// The values index kAdModeTexts, and kAdModes is their count. A new mode needs a text in the same
// place, and the upper bound in adMode must follow.
enum AdMode { NoAds, AllAds, UsualAds, kAdModes };
constexpr const char* kAdModeTexts[kAdModes] = {"广告控制：全关", "广告控制：全开", "广告控制：默认"};

StrDataSorbelPass& pass = DataSorbelPass;

// The format must suit the type of the number. Output beyond the buffer is cut off by snprintf and
// does not overrun it.
template <class Number>
std::string printed(const char* format, Number number) {
    char text[64];
    std::snprintf(text, sizeof text, format, number);
    return text;
}

// ---- what the rows set

float speed() {
    return Settings::getFloat(kSpeedKey, 1);
}

// A stored value outside the modes is brought to the nearest one, so that it can index the texts;
// 7 would become 2.
int adMode() {
    return std::clamp<int>(Settings::getInt(kAdModeKey), NoAds, UsualAds);
}

// Reads everything back from the settings, so a change must be stored before this is called. In
// the mode UsualAds both ad flags are off.
void applySettings() {
    engine::App::get()->setTimeScale(speed());
    Switch_ForceClose_Ads = adMode() == NoAds;
    Switch_Game_AlwaysAds = adMode() == AllAds;
    Url_HttpClient = Debug::getUrl(serviceAddresses().gameServer);
}

void nextSpeed() {
    // Runs from 0.5 to 3 in steps of 0.5 and then starts over. 2.5 goes to 3, which is below the
    // limit of 3.1, while 3 would give 3.5 and so wraps to 0.5.
    const float faster = speed() + 0.5f;
    Settings::setFloat(kSpeedKey, faster >= 3.1f ? 0.5f : faster);
    applySettings();
}

void nextAdMode() {
    Settings::setInt(kAdModeKey, (adMode() + 1) % kAdModes);
    applySettings();
}

// A stored text that is neither of the two groups counts as the default.
std::string levelGroupText() {
    const std::string group = Settings::getText(Debug::kLevelGroupKey);
    return "AB关卡：" + (group == TestAB_A || group == TestAB_B ? group : "默认");
}

// Goes from A to B, then to the empty text for the default, then to A again. The group is stored
// before the levels are reloaded and the rest of the game is told.
void nextLevelGroup() {
    const std::string group = Settings::getText(Debug::kLevelGroupKey);
    Settings::setText(Debug::kLevelGroupKey, group == TestAB_A   ? TestAB_B
                                             : group == TestAB_B ? ""
                                                                 : TestAB_A);
    reloadLevels();
    dk::post(Msg_SyncLevelGetNewLevel);
}

// Only an empty field gives whenEmpty. Text without a number gives 0, and 12ab gives 12. The
// bounds make the result fit an int, however many digits are typed.
int numberIn(const EditBox* field, int whenEmpty = 0) {
    if (field->string().empty()) return whenEmpty;
    return std::clamp(std::strtoll(field->string().c_str(), nullptr, 10), -999'999'999LL, 999'999'999LL);
}

// Writes the checked number back with four digits, so 7 becomes 0007. A negative limit is raised
// to 0, because std::clamp needs its upper bound not to lie below the lower one.
void limitField(EditBox* field, int whenEmpty, int most) {
    field->setString(printed("%04d", std::clamp(numberIn(field, whenEmpty), 0, std::max(most, 0))));
}

// The testers' panel: switches that the rest of the game reads, the server's address, the player's level and
// the season pass, and two further pages.
class PopupLayerDebugInfo final : public PopupLayerBase, engine::EditBoxDelegate {
public:
    bool init() override;
    void layerClose() override; // a further page first
    void setHandle(Node* handle) { m_handle = Ui{handle}.shown(false).get(); }

private:
    void initDebugInfo();
    void initServerRow();
    void initPassRows();
    Ui<Node> addRow(std::function<std::string()> text, Call tap);
    void addRow(const char* text, Call tap) {
        addRow([text] { return text; }, std::move(tap));
    }
    void addSwitch(const char* format, const Debug::Switch& stored, const char* on = "开",
                   const char* off = "关", Call then = {});
    void addFlag(const char* format, bool& flag);
    Ui<EditBox> addField(Node* row, Name name, float width);
    Ui<EditBox> addNumberField(const char* text, Name name, int value);
    Ui<Node> openPage();

    // While a field is edited the panel can't be closed, so the text is checked before layerClose
    // uses it.
    void editBoxEditingDidBegin(EditBox*) override { m_closeButton->m_bEnable = false; }
    void editBoxEditingDidEnd(EditBox* field) override;
    void refreshSelectUrl();
    void onEditBoxUrl();
    void onEditBoxLevel();
    void applyPassFields();

    Weak<Node> m_handle; // what was tapped to open the panel; hidden meanwhile
    Ui<WbxButton> m_closeButton;
    Ui<Node> m_mainPage, m_rows, m_subPage;
    Ui<EditBox> m_url, m_level, m_passLevel, m_passScore, m_passGold, m_passAddScore;
    float m_topMargin = 0, m_nextRowY = -50;
};

bool PopupLayerDebugInfo::init() {
    makeFrame({.name = "PopupLayerDebugInfo"});
    m_maskLayer.opacity(230);
    setNeedNotificationWhenExit(false); // it lies over a screen that stays
    const Size screen = VisibleRect::getVisibleSize();
    m_topMargin = UiUtils::getNotchTopWithFactor() / 2;
    makePanel(screen).named("bgpanel");
    // The z keeps the button above the further pages, which are added to the panel later.
    m_closeButton = makeCloseButton().at(screen.width - 120, screen.height - m_topMargin - 120).z(10);
    m_mainPage = m_panel.group();
    // The rows start 50 below the top and take 100 each, so the present 26 end at 2650. Many more
    // rows would need a greater height.
    m_rows = addList(m_mainPage, screen.height - m_topMargin, 2950);
    initDebugInfo();
    return true;
}

void PopupLayerDebugInfo::initDebugInfo() {
    initServerRow();
    m_level =
        addNumberField("关卡解锁：", "levelField", CDataSave::getInstance()->getCurrentMaxUnlockLevel());
    addSwitch("设置页面显示debug：%s", Debug::ButtonInSettings, "是", "否");
    addSwitch("速通按钮：%s", Debug::ShowSkip, "显示", "隐藏");
    addSwitch("战斗页UI：%s", Debug::BattleUi, "显示", "隐藏");
    addRow([] { return printed("游戏速度：%.2f", speed()); }, nextSpeed);
    addSwitch("复活方式：%s", Debug::RebornNoNet, "不联网", "要联网");
    addSwitch("复活后：%s", Debug::RebornNoItem, "不加道具", "要加道具");
    addRow([] { return kAdModeTexts[adMode()]; }, nextAdMode);
    addRow("修改道具", [this] { showItemsLayer(openPage()); });
    addRow("活动开关", [this] { showActivityLayer(openPage(), m_topMargin); });
    addSwitch("防沉迷：%s", Debug::AntiAddiction);
    addRow("防沉迷账号清除", AntiAddictionManager::clearUserInfo);
    addSwitch("统计颜色棋子：%s", Debug::ColorsStatistics);
    addSwitch("统计胜利时得分：%s", Debug::VictoryScore);
    addRow("删除账号", [] { ServerDataManager::getInstance()->requestDeleteAccount(); });
    addSwitch("热更地址切换：%s", Debug::UpdateTest, "测试", "默认");
    addRow(levelGroupText, nextLevelGroup);
    addSwitch("测试每日挑战：%s", Debug::DailyChallenge, "开", "关",
              [] { dk::post(Msg_Test_DailyChallenge_ChangeMap); });
    addSwitch("收集翻倍：%s", Debug::DoubleCollect);
    addFlag("无尽宝藏跳过购买：%s", UserDataActivityEndlessTreasure::s_skipPurchase);
    initPassRows();
}

void PopupLayerDebugInfo::initServerRow() {
    const auto row = addRow([] { return Debug::usesCustomServer() ? "网络地址：自定义" : "网络地址：内网"; },
                            [this] {
                                Settings::setInt(Debug::kServerChoiceKey, !Debug::usesCustomServer());
                                refreshSelectUrl();
                            });
    m_url = addField(row, "urlField", 470);
    // The width is measured with the text for the custom server, since the field is shown only
    // then. The row begins at 100, so 120 leaves a gap of 20.
    m_url.at(120 + UiUtils::createLabel(plain("网络地址：自定义"), kChoice)->contentSize().width,
             row->position().y);
    // Replaces the limit of 10 that addField sets, which is too short for an address.
    m_url->setMaxLength(200);
    m_url->setPlaceholder("请输入服务器地址");
    refreshSelectUrl();
}

void PopupLayerDebugInfo::initPassRows() {
    addFlag("通行证激活：%s", pass.purchased);
    m_passLevel = addNumberField("通行证等级：", "passLevelField", pass.level);
    m_passScore = addNumberField("通行证分数：", "passScoreField", pass.score);
    m_passGold = addNumberField("通行证设置金币：", "passGoldField", pass.gold);
    m_passAddScore = addNumberField("通行证添加分数：", "passAddScoreField", 0);
}

// The exchange hands out the current height and moves the next one down by a step: the first row
// gets -50, the second -150. So the order of the calls is the order on the screen.
Ui<Node> PopupLayerDebugInfo::addRow(std::function<std::string()> text, Call tap) {
    return addChoice(m_rows, {100, std::exchange(m_nextRowY, m_nextRowY - kRowStep)}, std::move(text),
                     std::move(tap));
}

// The tap stores the opposite of what is stored at that moment, then calls what was asked for,
// which can therefore already read the new value.
void PopupLayerDebugInfo::addSwitch(const char* format, const Debug::Switch& stored, const char* on,
                                    const char* off, Call then) {
    addRow([=] { return filled(format, stored.stored() ? on : off); },
           [=] {
               Settings::setBool(stored.key, !stored.stored());
               if (then) then();
           });
}

// The flag is kept by reference and must outlive the panel. The tap changes the variable itself
// and writes nothing to the settings.
void PopupLayerDebugInfo::addFlag(const char* format, bool& flag) {
    addRow([format, &flag] { return filled(format, flag ? "开" : "关"); }, [&flag] { flag = !flag; });
}

// The field is a neighbour of the row, not its child, so it is placed in the list's coordinates
// just right of the caption.
Ui<EditBox> PopupLayerDebugInfo::addField(Node* row, Name name, float width) {
    const auto field =
        m_rows.add(make<EditBox>(Size{width, 60}, EditBox::Pictures::fromFrames("common_bar_1.png")));
    field.named(name).anchor(0, 1).at(row->position() + Vec2{row->contentSize().width, 0});
    field->setFont(Font_SYS_ArialBoldMT, 52);
    field->setPlaceholderFont(Font_SYS_ArialBoldMT, 52);
    field->setTextColor({0, 0, 0, 255});
    field->setPlaceholderColor({140, 140, 140, 255});
    field->setMaxLength(10);
    field->setDelegate(this);
    return field;
}

// The current value is only the placeholder and the field stays empty, so numberIn can tell an
// untouched field from one where 0 was typed. The caption has no tap.
Ui<EditBox> PopupLayerDebugInfo::addNumberField(const char* text, Name name, int value) {
    const auto field = addField(addRow([text] { return text; }, {}), name, 300);
    field->setPlaceholder(printed("%04d", value));
    return field;
}

Ui<Node> PopupLayerDebugInfo::openPage() {
    m_mainPage.shown(false);
    return m_subPage = m_panel.group();
}

void PopupLayerDebugInfo::editBoxEditingDidEnd(EditBox* field) {
    m_closeButton->m_bEnable = true;
    if (field == m_url) onEditBoxUrl();
    if (field == m_level) onEditBoxLevel();
    if (field == m_passLevel) limitField(field, pass.level, pass.levelCount());
    // Gold is allowed only when the stored pass level is the last one; at any other the limit is
    // 0. This looks at the stored level, not at the one typed above.
    if (field == m_passGold) limitField(field, pass.gold, pass.level == pass.levelCount() ? pass.maxGold : 0);
    if (field == m_passAddScore) limitField(field, 0, 6);
    if (field == m_passScore) {
        // The score must stay one below what the level asks for: at 20 the most is 19. The typed
        // level counts here, so it should be filled in first. Past the end of the awards
        // levelScore applies. A negative level has already been raised to 0 by limitField, so the
        // unsigned type holds it.
        const size_t level = numberIn(m_passLevel, pass.level);
        limitField(field, pass.score,
                   (level < pass.levelAwards.size() ? pass.levelAwards[level].score : pass.levelScore) - 1);
    }
}

void PopupLayerDebugInfo::refreshSelectUrl() {
    applySettings();
    m_url.shown(Debug::usesCustomServer())->setString(Settings::getText(Debug::kCustomServerKey));
}

void PopupLayerDebugInfo::onEditBoxUrl() {
    std::string url = m_url->string();
    // Lower case lets the test for the prefix work however it was typed. The cast is needed
    // because tolower is undefined for negative values, which a plain char can have.
    for (char& letter : url)
        letter = std::tolower(static_cast<unsigned char>(letter));
    // A bare host gets the plain prefix, while an empty text stays empty.
    if (!url.empty() && url.find("http://") == url.npos && !url.starts_with("https://"))
        url = "http://" + url;
    Settings::setText(Debug::kCustomServerKey, url);
    refreshSelectUrl();
}

// Nothing typed, a number below 1 or the present level only clears the field, which brings the
// placeholder back.
void PopupLayerDebugInfo::onEditBoxLevel() {
    const int wanted = numberIn(m_level), newest = CDataSave::getInstance()->getCurrentMaxUnlockLevel();
    if (wanted < 1 || wanted == newest) return m_level->setString("");
    // Not beyond the last level there is: chapters of 20, 20 and 30 levels allow 70 at most.
    const int target =
        std::min(wanted, std::accumulate(NumberInChapterList.begin(), NumberInChapterList.end(), 0));
    // The second argument tells whether the move goes forward. If the move is refused, the field
    // is cleared and neither the game nor the server is told.
    if (!moveProgressTo(target, wanted > newest)) return m_level->setString("");
    dk::post(Msg_SyncLevelGetNewLevel);
    ServerDataManager::getInstance()->uploadLevelData();
    m_level->setPlaceholder(printed("%04d", target));
    m_level->setString(printed("%04d", target));
}

// Carries the pass fields over into the pass; an empty one keeps the stored value. The level comes
// first, because the steps after it build on it.
void PopupLayerDebugInfo::applyPassFields() {
    if (pass.levelAwards.empty()) return; // no pass is loaded, and its zeros must not replace the stored one
    UserDataActivitySorbelPass& rules = *UserDataActivitySorbelPass::getInstance();
    pass.level = std::clamp(numberIn(m_passLevel, pass.level), 0, pass.levelCount());
    pass.score = numberIn(m_passScore, pass.score);
    pass.gold = numberIn(m_passGold, pass.gold);
    // Awards from the new level on count as unclaimed again. At level 3 the entries 0 to 2 keep
    // their marks and those from 3 on lose them.
    for (int i = pass.level; i < pass.levelCount(); ++i)
        pass.levelAwards[i].freeClaimed = pass.levelAwards[i].goldClaimed = false;
    rules.refresuOldDataAll();
    if (pass.level == 0) pass.shownLevel = -1;
    rules.checkAward();
    // The pass is saved here only if addScore answers false. An empty field adds 0.
    if (!rules.addScore(numberIn(m_passAddScore))) rules.saveData();
}

void PopupLayerDebugInfo::layerClose() {
    if (!m_closeButton->m_bEnable) return;
    if (m_subPage) {
        // The member is emptied as the page is removed, so the next close gets past this branch
        // and closes the panel itself.
        std::exchange(m_subPage, {})->leaveParent();
        m_mainPage.shown(true);
        return;
    }
    // There is no handle when the panel was opened from the button in a popup, and the weak
    // reference is empty once the mark is gone.
    if (m_handle) m_handle->setVisible(true);
    refreshActivitys();
    applyPassFields();
    // Comes last, after the fields have been read, because the panel may not outlive its removal.
    leaveParent();
}

} // namespace

// The mark appears for any of the five test switches, but the settings are applied and the mark
// can be tapped only with Switch_Game_Test.
void addTestBuildMark(Node* home) {
    if (!Switch_Game_Test && !Switch_Game_Log && !Switch_Game_UIEdit && !Switch_SetNewMap && !Switch_AutoPlay)
        return;
    const auto mark = Ui{home}.label(plain("测试版本"), kText.colored(0xF33636FF).outlined(0xFFFFFFFF, 4));
    mark.at(VisibleRect::leftTop() + Vec2{150, -70 - UiUtils::getNotchTopWithFactor()});
    mark->run(forever(steps({scaleTo(0.5f, 1.1f), scaleTo(0.5f, 1)})));
    if (!Switch_Game_Test) return;

    applySettings();
    const auto open = [mark] {
        // The mark is handed over as the handle, so it disappears while the panel is open and
        // returns when it closes.
        Ui{engine::Stage::scene()}.add(make<PopupLayerDebugInfo>(), 7)->setHandle(mark);
    };
    Ui{home}.touchArea(mark->contentSize(), open).named("btnDebug").at(mark->position());
}

// The panel becomes a child of the popup itself, with a z high enough to cover its other children.
void addDebugButton(Node* popup) {
    if (!Debug::ButtonInSettings.isOn()) return;
    Ui{popup}
        .button("common_btn_green_10.png", [popup] { popup->add(make<PopupLayerDebugInfo>(), 9'999'999); })
        .title(plain("Debug设置"), kButtonText.in(Font_TTF_FZCY).sized(48))
        .named("btnDebug")
        .at(VisibleRect::leftBottom() + Vec2{210, 100})
        .z(1);
}
