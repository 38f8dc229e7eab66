#include "level/screens/end/GameLoseLayer.h"

#include "ads/AdsControler.h"
#include "events/Announcements.h"
#include "events/Moments.h"
#include "events/race/TreatRecord.h"
#include "gamedata/ActivityManager.h"
#include "gamedata/DataGame.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/end/MissedTargets.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "storage/DataSave.h"
#include "storage/LevelEnergy.h"
#include "ui/Sounds.h"
#include "ui/popup/PopupLayerManager.h"
#include "ui/resources/VoiceControl.h"

using namespace ui;

namespace {

constexpr int kLoseSound = 40;
constexpr float kSlideSeconds = 0.4f;
constexpr MissedTargetsLook kTargets{.rowY = 0.7f,
                                     .step = 1.6f,
                                     .countSize = 45,
                                     .countOutline = 3,
                                     .countScale = 1,
                                     .markBelow = 1.15f,
                                     .scoreY = 0.6f,
                                     .scoreSize = 54,
                                     .scoreMarkBelow = 0.25f};

} // namespace

bool GameLoseLayer::init(int level, int score, bool movesLeft) {
    const bool costsEnergy = levelCostsEnergy();
    CDataSave::getInstance()->handleConsumeEnergy();
    g_ChallengeResult = ChallengeResult_Lost;
    Moments::levelLost();
    LimitedOffer::recordLoss();

    const AdsControler::AdType placement = movesLeft ? AdsControler::LevelQuit : AdsControler::LevelLost;
    const bool adReady = AdsControler::getInstance()->checkEnableShowAd(placement);
    initResult("LoseLayer", level, kLoseSound, GA_ShowAdsGameFailed);
    m_openSoundId = kPopupSound;
    initUI(score);
    m_bubble.shown(costsEnergy);
    intoAnimate([this, adReady, placement] {
        if (adReady && !closing()) AdsControler::getInstance()->showAd(placement);
    });
    return true;
}

void GameLoseLayer::initUI(int score) {
    self().shade(150);
    const auto panel = makePanel("single/level_information_box.png").named("losePanel");
    panel.label(plain("Lv.%d", m_level), {.font = Font_TTF_FZCY, .size = 72, .outline{0x961101FF, 5}})
        .layout("levelLabel");
    resourceLoad("", "failed_fatgirl_#0.webp");
    const auto girl = panel.skeleton("failed_fatgirl").layout("failSprite");
    perform(girl, {}, "breath");
    m_bubble = panel.skeleton("spine_ui_qipao").z(1).layout("spine_energy");
    perform(m_bubble, {}, "Animation_1");
    const auto targets = panel.picture("game_defeat_target_panel.png").layout("missionPanel");
    makeCloseButton().named("close_btn").layout("backButton");
    panel.button("common_btn_green_4.png", [this] { replayCallback(); })
        .title("loesout_continue", kButtonText, {323, 115})
        .named("retry_btn")
        .layout("replayButton");
    showMissedTargets(targets, score, kTargets);
    makeRankPanel("fb_connect_btn");

    if (hasRanking()) {
        applyLayout("LayerLose");
        girl.scale(0.65f);
    } else {
        const bool plain = Play_StageType == StageType_Normal || Play_StageType == StageType_Daily;
        applyLayout(plain ? "LayerLose_norank" : "LayerLose_norank_energy");
    }
    fillRankPanel();
}

Vec2 GameLoseLayer::overScreen(float panelShare) const {
    return VisibleRect::top() + Vec2{0, panelShare * m_panel->contentSize().height};
}

void GameLoseLayer::intoAnimate(Call then) {
    const bool raised = currentIapChannel() >= 0 && currentIapChannel() <= kLastChannelWithRanking &&
                        isOnMainRoad(Play_StageType);
    const Vec2 rest = VisibleRect::center() + Vec2{0, raised ? 100.0f : 0};
    setPanelPos(overScreen(0.5f));
    intoWith(ease(BackOut, moveTo(kSlideSeconds, rest)), [this, then = std::move(then)] {
        perform(m_bubble, "Animation_2", "Animation_3");
        play(this, {0.3, then});
    });
}

void GameLoseLayer::outAnimate(Call then) {
    outWith(ease(BackIn, moveTo(kSlideSeconds, overScreen(0.8f))), std::move(then));
}

void GameLoseLayer::layerClose() {
    closeThen([this] {
        stopJingle();
        leaveParent();
        if (PopupLayerManager::getInstance()->tryShowPopupLayerAtGameFailedClose()) return;
        CSceneGame::jumpToStageLevelSelect();
    });
}

void GameLoseLayer::replayCallback() {
    closeThen([this] {
        if (stopJingle()) VoiceControl::shared()->resumeMusic();
        if (ActivityManager::getInstance()->checkSorbelTreatEnable() && DataSorbelTreat.stage_dropped)
            CSceneGame::getInstance()->showActSorbelTreatLayer();
        else
            CSceneGame::getInstance()->showSectionInfoLayer();
    });
}
