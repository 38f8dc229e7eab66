/*
 * Builds the overlay of a map and keeps it current in two ways: a refresh each second asks the
 * game's state, and messages update single parts in between. The nodes are made first, since both
 * the message handlers and the timer write to them. Whenever a side button appears or vanishes,
 * the columns are laid out again. The rate button exists on one sales channel only, so the code
 * that updates it copes with its absence.
 */
#include "map/overlay/StageConstantUI.h"

#include <cmath>

#include "base/settings.h"
#include "core/Constants.h"
#include "events/EventTime.h"
#include "events/collection/UserDataActivityJigsaw.h"
#include "gamedata/AppRecords.h"
#include "gamedata/DataGame.h"
#include "gamedata/SorbelMatchDirector.h"
#include "map/scene/MapPopups.h"
#include "platform/PlatformInterface.h"
#include "popups/awards/PopupLayerReward.h"
#include "social/AntiAddictionManager.h"
#include "storage/DataSave.h"
#include "ui/nodes/Lettering.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr OnceMark kRateClosed("RateGuide_ClosedDay");

} // namespace

StageConstantUI::~StageConstantUI() {
    // A newer overlay may have registered itself before this one is destroyed, and its entry must
    // stay.
    if (s_instance == this) s_instance = nullptr;
}

bool StageConstantUI::init() {
    if (!Layer::init()) return false;
    setName("StageConstantUI");
    // Set before the nodes are built, so that code called while building can already find the
    // overlay.
    s_instance = this;
    PopupLayerManager::getInstance()->forgetBreakActs();
    initUI();
    hearMessages();
    every(1, "refresh", [this](float) { refresh(); });
    return true;
}

void StageConstantUI::cleanup() {
    clearLanguageLabels();
    Layer::cleanup();
}

// ---- building

void StageConstantUI::initUI() {
    m_parentOfBtn = Ui<Node>{this}.group().named("parentOfBtn");
    makeTopBar();
    const auto right = m_parentOfBtn.group().named("rightColumn");
    // The vectors may move their elements as they grow, so a row's `dress` must not keep the
    // SideButton reference it is given.
    for (const SideButtonRow& row : rightSideButtons())
        m_rightButtons.emplace_back(row, right, *this);
    const auto left = m_parentOfBtn.group().named("leftColumn");
    for (const SideButtonRow& row : leftSideButtons())
        m_leftButtons.emplace_back(row, left, *this);
    // Comes after both columns, so that its listening node is added above them.
    letNewestLevelThrough();
    makeTreasureBar();
    makePlayTimePanel();

    // Needs the top bar and the treasure bar, whose nodes it writes to. The layout after it is
    // called in any case, because refresh skips it when no button has changed, and the parent
    // would then have no place yet.
    refresh();
    updateSideButtonPosition();
    updateMissionTips();
    updateGoldNum();
    // Comes after the layout, because the button's place is worked out from the parent's position.
    if (currentIapChannel() == IapChannel::TaVik) makeRateButton();
}

void StageConstantUI::makeRateButton() {
    m_rateButton = m_parentOfBtn.button("stageselect_icon_btn_5star.png",
                                        [] { SorbelMatchDirector::getInstance()->gotoRate(); });
    const Size size = m_rateButton->contentSize();
    // Half the button's size in from the corner: one of 200 by 100 has its middle 100 to the left
    // and 50 up. Taking off the parent's position below cancels the shift for a notch.
    const Vec2 inCorner = VisibleRect::rightBottom() + Vec2{-size.width, size.height} / 2;
    m_rateButton.named("rateButton").at(inCorner - m_parentOfBtn->position());

    m_rateButton.button("stageselect_icon_btn_5star_close.png", [this] { onClickBtnCloseRate(); })
        .named("closeRateBtn")
        .atShare(0.8f, 0.9f);
    updateRateGuideVisiable();
}

void StageConstantUI::makePlayTimePanel() {
    m_playTimePanel = m_parentOfBtn.piecePanel("single/panel_scale9_4.png", {500, 160}, {60, 60, 17, 22});
    m_playTimePanel.named("playTimePanel").anchor(0.5f, 1).shown(false);
    m_playTimePanel.at(VisibleRect::getVisibleSize().width / 2, -170);

    const auto addLine = [this](const char* key, float y) {
        // Divided by the language's scale to make up for it: at 0.8 the size becomes 30.
        const int size = int(std::round(24 / languageScale())); // any smaller, nobody reads it
        const TextStyle style{.font = Font_TTF_FZCY, .size = size, .color = 0xAD513CFF};
        const auto line = m_playTimePanel.piecePanel("single/panel_scale9_5.png", {460, 60}, {30, 22, 5, 8});
        const auto title = line.at(250, y).label(key, style).anchor(0, 0.5f).at(20, 35);
        // The time follows right after the title, which starts at 20: a title 200 wide puts it at
        // 220.
        const auto time = line.label(plain(""), style.colored(0xF9842EFF));
        return time.anchor(0, 0.5f).at(title->contentSize().width + 20, 30);
    };
    m_playTimeSpentLabel = addLine("realname_playtime_today", 116);
    m_playTimeLeftLabel = addLine("realname_playtime_remain", 52);
}

// ---- keeping up to date

void StageConstantUI::hearMessages() {
    listen(this, Msg_UpdateMission, [this] { updateMissionTips(); });
    listen(this, Msg_ActivityUpdate, [this] {
        if (sideButton(SideButton_DailyStage).refresh()) updateSideButtonPosition();
    });
    listen(this, Msg_UpdateGoldNum, [this] { updateGoldNum(); });
    listen(this, Msg_RateSuccess, [this] { showRateReward(); });
    listen(this, Msg_UpdateEnergyNum, [this] { updateEnergyNum(); });
    listen(this, Msg_RefreshLanguageUI, [this] {
        refreshLanguageLabels();
        refresh(); // the countdowns have lost their texts
    });
    listen(this, Msg_AntiAddiction_Hart, [this] { updatePlayTime(); });
    listen(this, Msg_AntiAddiction_Over, [this] { m_playTimePanel.shown(false); });
    listen(this, Msg_SorbelCup_ResetData, [this] {
        // Hides the button at once, without waiting for the timer. If its row is still due, the
        // next refresh brings it back.
        sideButton(SideButton_SorbelCup).button.shown(false);
        updateSideButtonPosition();
    });
}

void StageConstantUI::refresh() {
    m_settingTip.shown(engine::Settings::getBool(UserDataActivityJigsaw_TipInfo));
    updateEnergyNum();
    bool changed = false;
    for (auto* column : {&m_leftButtons, &m_rightButtons})
        for (SideButton& side : *column)
            changed |= side.refresh();
    if (changed) updateSideButtonPosition();
    // `appeared` holds for a single refresh, so this runs at most once each time the button comes
    // up.
    if (sideButton(SideButton_TreasureBox).appeared && m_treasureText->string().empty())
        showCurrentTreasureBox();
}

void StageConstantUI::updateMissionTips() {
    sideButton(SideButton_Mission).tip.shown(CDataSave::getInstance()->checMissionkExistReceive());
}

void StageConstantUI::updateRateGuideVisiable() {
    // Messages about rating arrive here on channels without the button too.
    if (!m_rateButton) return;
    m_rateButton.shown(!engine::Settings::getBool("HadRate") && PlatformInterface::rateAvailable() &&
                       kRateClosed.isDueToday());
}

void StageConstantUI::onClickBtnCloseRate() {
    // The mark has to be written first, because the update reads it to decide whether the button
    // stays.
    kRateClosed.recordToday();
    updateRateGuideVisiable();
}

void StageConstantUI::updatePlayTime() {
    m_playTimePanel.shown(true);
    m_playTimeSpentLabel->setString(AntiAddictionManager::getInstance()->getSpendTimeStr());
    m_playTimeLeftLabel->setString(AntiAddictionManager::getInstance()->getLeftTimeStr());
}

// The director has granted it.
void StageConstantUI::showRateReward() {
    addToMap(
        PopupLayerReward::create(translated("common.congratulation.1"), "Goods_1=1+Goods_2=2+Goods_3=1"));
    updateRateGuideVisiable();
}

// Titles are set a little to the right, more so in the system's font. A frame later, as a new one has no
// place yet.
void StageConstantUI::refreshLabelAfter(LabelInfo& info) {
    constexpr float kWidestTitle = 184;
    // Titles are told from clocks and other labels by their outline colour, so a title styled with
    // another outline colour keeps its place and size.
    if (info.style.outline.color != overlay::kTitleStyle.outline.color) return;
    // Holds the label and not `info`, a reference that needn't last until the next frame.
    const auto place = [title = Ui{info.label.get()}] {
        const bool ownFont = UiUtils::CurLanguage == UiUtils::EN || UiUtils::CurLanguage == UiUtils::ZH_CN;
        title.at(ownFont ? 113 : 116, title->position().y).fit(kWidestTitle);
    };
    play(info.label.get(), {0, place});
}
