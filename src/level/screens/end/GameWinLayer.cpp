#include "level/screens/end/GameWinLayer.h"

#include "ads/AdsControler.h"
#include "app/Navigation.h"
#include "base/log.h"
#include "base/settings.h"
#include "engine/particles.h"
#include "events/StoredWin.h"
#include "events/savings/UserDataActivityPiggyBank.h"
#include "gamedata/ConfigRecords.h"
#include "gamedata/DebugSwitches.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/system/PopupLayerAppTrackingTransparency.h"
#include "social/SorbelFacebookManager.h"
#include "storage/DataSave.h"
#include "ui/notices/FullStorage.h"

using namespace ui;
using engine::logLine;

namespace {

constexpr int kWinSound = 39, kFirstStarSound = 3;
constexpr float kEntrySeconds = 0.4333f;

// From far in front of the screen into its place.
void flyIn(Ui<Node> node, float wait, Call then = {}) {
    play(
        node.scale(4).opacity(0),
        {wait, together({fadeIn(kEntrySeconds), ease(BackOut, scaleTo(kEntrySeconds, 1))}), std::move(then)});
}

void flyInButton(Ui<WbxButton> button, float wait) {
    flyIn(button.still(), wait, [button] {
        logLine("====== GameWinLayer::WbxButton");
        button.scale(1)->setBounceEnable(true);
    });
}

ActionInterval* starLanding(float scale) {
    constexpr float kSeconds = 1.0f / 3;
    const auto swing = [](float seconds, float degrees) { return ease(SineIn, rotateBy(seconds, degrees)); };
    return together({fadeIn(kSeconds), ease(BackOut, scaleTo(kSeconds, scale)),
                     steps({swing(0, 20), swing(1.0f / 6, -40), swing(0.11f, 30), swing(0.0567f, -10)})});
}

} // namespace

bool GameWinLayer::init(int level, int stars, int score) {
    logLine("====== GameWinLayer::init");
    logLine("this->star = %d", stars);
    g_ChallengeResult = ChallengeResult_Won;
    s_bDestory = false;
    const bool adAllowed = AdsControler::getInstance()->checkEnableShowAd(AdsControler::LevelWon);
    initResult("WinLayer", level, kWinSound, GA_ShowAdsGameWin);
    initUI(stars, score);
    listen(this, Msg_StarAddedToWin, [this](void* win) { // the piggy bank's video has paid late
        if (const auto& won = *static_cast<const WonLevel*>(win); won.isOf(Play_StageType, m_level))
            for (int i = 0; i < won.stars; ++i)
                if (!m_stars[i]->visible()) landStar(i, 0);
    });
    if (Debug::VictoryScore.isOn())
        self()
            .label(plain("胜利时得分：%d", score), {.font = Font_TTF_FZCY})
            .anchor(1, 1)
            .at(VisibleRect::rightTop());
    intoAnimate([adAllowed] {
        if (adAllowed && !s_bDestory) AdsControler::getInstance()->showAd(AdsControler::LevelWon);
    });
    return true;
}

void GameWinLayer::initUI(int stars, int score) {
    constexpr TextStyle kFigures{.font = Font_TTF_FZCY};
    const auto panel = makePanel("single/victory_box_fb.png").layout("winPanel");
    m_title = panel.label("title_victory", kTitle).layout("labTitle");
    m_closeButton = makeCloseButton().named("close_btn").layout("backButton");
    const std::string level =
        UiUtils::replaceString(translated("common.level.1"), "[I]", std::to_string(m_level));
    panel.label(plain(level), kFigures.sized(55).colored(0x60290EFF)).layout("levelLabel");
    panel.label("common.score.1", kFigures.sized(70).outlined(0x632606FF, 4)).layout("scoreTitle");
    panel.label(plain(score), kFigures.sized(110).outlined(0x7A2D24FF, 6)).layout("scoreLabel");
    m_nextButton = panel.button("common_btn_green_2.png", [this] { nextLevelCallback(); })
                       .title("next_btn", kButtonText, {185, 116})
                       .named("next_btn")
                       .layout("netLevelButton");
    const auto share = [] {
        logLine("====== GameWinLayer::replayCallback");
        SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_LevelWin);
    };
    m_shareButton = panel.button("common_btn_blue_2.png", share)
                        .title("popup_award_share", kButtonText, {185, 110})
                        .named("retry_btn")
                        .layout("replayButton");
    makeStars(stars);
    makeRankPanel("btnFbConnect");
    makeRateButtons();
    arrange();
}

// The layout numbers them from the left; the big one in the middle is earned last.
void GameWinLayer::makeStars(int earned) {
    constexpr int kOrder[] = {0, 2, 1};
    constexpr float kTilts[] = {-12, 0, 12};
    for (int i = 0; i < 3; ++i)
        m_stars[kOrder[i]] = m_panel.picture("star_yellow.png")
                                 .rotated(kTilts[i])
                                 .shown(kOrder[i] < earned)
                                 .layout(filled("starSpr_%d", i + 1));
}

void GameWinLayer::makeRateButtons() {
    m_panel.button("victory_but_like.png", [this] { onClickBtnRateLevel(true); })
        .title("victory_like", {.size = 48, .outline{0x0258A1FF, 5}}, {231, 72})
        .shown(false)
        .layout("likeBtn");
    m_panel.button("victory_but_dislike.png", [this] { onClickBtnRateLevel(false); })
        .title("victory_but_dislike", {.size = 48, .outline{0x830D07FF, 5}}, {231, 72})
        .shown(false)
        .layout("dislikeBtn");
}

void GameWinLayer::arrange() {
    ui::applyLayout(this, hasRanking() ? "LayerWin" : "LayerWin_norank");
    fillRankPanel();
    if (!hasRanking() && (Play_StageType == StageType_Normal || boundToOtherService())) {
        m_shareButton.shown(false);
        m_nextButton.at(m_panel->contentSize().width / 2, m_nextButton->position().y);
    }
    m_panel.at(VisibleRect::center() + Vec2{0, hasRanking() ? 180.0f : 0});
}

// ---- the way in

void GameWinLayer::intoAnimate(Call then) {
    logLine("====== GameWinLayer::intoAnimate");
    logLine("====== GameWinLayer::normalUIAnimate");
    UiUtils::deepCascadeOpacityEnabled(m_panel); // else its texts fill the screen before it shows
    flyIn(m_panel, 0);
    flyIn(m_title, 1.0f / 15);
    playStarAnimate(0.5f);

    const auto light =
        m_panel.picture("game_victory_light.png").scale(4).centred().opacity(0).z(-1).additive();
    play(light, {0.5, fadeIn(1)});
    play(light, {0.5, [light] { light->run(forever(rotateBy(4, 360))); }});

    flyInButton(m_nextButton, 0.1f);
    flyInButton(m_shareButton, 0.1667f);

    const Vec2 rest = m_closeButton->position();
    play(m_closeButton.at(rest.x, 1.2f * contentSize().height), {0.3667, ease(BackOut, moveTo(0.2333f, rest)),
                                                                 [this] {
                                                                     if (!s_bDestory) unlockTouches(this);
                                                                 },
                                                                 0.3, std::move(then)});
    lockTouches(this);
}

void GameWinLayer::playStarAnimate(float delay) {
    for (int i = 0; i < 3 && m_stars[i]->visible(); ++i, delay += 1.0f / 6)
        landStar(i, delay);
}

void GameWinLayer::landStar(int index, float delay) {
    const auto star = m_stars[index];
    const auto sparkle = [this, star, index] {
        m_panel.flash("star01_", 1, 6, 1.0f / 15).scale(index == 1 ? 5 : 4).at(star->position()).z(10);
        logLine("====== GameWinLayer::particleEffect");
        m_panel.burst("star01_par.plist").at(star->position()).z(11);
        logLine("====== GameWinLayer::voiceSprite %d", index);
        playSound(kFirstStarSound + index);
    };
    play(star, {delay, sparkle, starLanding(star->scale())});
    star.shown(true).opacity(0).scale(0);
}

// ---- on the stage

void GameWinLayer::onEnter() {
    logLine("====== GameWinLayer::onEnter");
    GameResultLayer::onEnter();
}

void GameWinLayer::onExit() {
    logLine("====== GameWinLayer::onExit");
    GameResultLayer::onExit();
}

void GameWinLayer::handleMessage(std::string, dk::MessageBase*) {
    logLine("====== GameWinLayer::handleMessage");
}

// ---- the ways out

void GameWinLayer::outAnimate(Call then) {
    lockTouches(this);
    play(this, {0.1, std::move(then)});
}

void GameWinLayer::layerClose() {
    logLine("====== GameWinLayer::bDestory=%d", s_bDestory);
    if (std::exchange(s_bDestory, true)) return;
    outAnimate([this] {
        stopJingle();
        if (!PopupLayerAppTrackingTransparency::checkPostLayer()) return CSceneGame::jumpToStageLevelSelect();
        parent()->add(PopupLayerAppTrackingTransparency::create(CSceneGame::jumpToStageLevelSelect), z() + 1);
    });
}

void GameWinLayer::nextLevelCallback() {
    logLine("====== GameWinLayer::nextLevelCallback");
    const int next = Play_LevelID + 1; // a login may have brought the player further
    if (!playedLevel.arriveNextLevel || next != CDataSave::getInstance()->getCurrentMaxUnlockLevel())
        return layerClose();
    if (!hasRoomToSave(this)) return;
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_EnterGame);
    CDataSave::getInstance()->consumeEnergy();
    playedLevel = {.stageType = Play_StageType, .levelID = next};
    shownMap = {.stageType = Play_StageType, .levelID = next};
    s_bDestory = true;
    changeScene(GoToGameScene());
}

void GameWinLayer::onClickBtnRateLevel(bool liked) {
    logLine("====== GameWinLayer::onClickBtnRateLevel");
    StatisticManager::getInstance()->statisticLevelRate(m_level, liked);
    for (const char* button : {"likeBtn", "dislikeBtn"})
        m_panel->child(button)->setVisible(false);
    engine::Settings::setBool(filled("levelRate_%d", m_level), true);
}
