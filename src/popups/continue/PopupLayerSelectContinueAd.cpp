/*
 * Offers a continue of a lost level for a watched video, with a countdown that starts once the
 * panel has slid in. A tap on the button stops the countdown and shows the video, and a reward
 * closes the offer and resumes the level. Running out of time, closing and a failed video all meet
 * in layerClose, which brings up the offer for gold. The grant works without the popup: it posts a
 * message that the offer for gold listens to.
 */
#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "core/PopupLayerEnum.h"
#include "core/messages/MessageCenter.h"
#include "engine/particles.h"
#include "events/coins/UserDataActivitySorbelCoinTask.h"
#include "gamedata/PlayedLevel.h"
#include "level/screens/scene/CSceneGame.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/continue/ContinueOffer.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;

namespace {

constexpr float kSecondsToDecide = 5.5f;

void recordVideo() {
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComAwardVideoContinue);
    VideoGifts::logVideo(AwardVideoPTType::Reborn);
    UserDataActivitySorbelCoinTask::getInstance()->completeTask(SorbelCoinTask_ContinueAfterAd);
    VideoGifts::countVideo();
}

// Offers to go on with a lost level for a video, for a few seconds. Every other way out leads to the offer
// for gold.
class PopupLayerSelectContinueAd : public ContinueOffer {
public:
    bool init() override;
    void layerClose() override;

private:
    void initUI();
    void makeOfferLine(Ui<Node> line);
    void startCountdown();
    void continueAdCallback();

    Ui<WbxButton> m_reviveButton;
    Ui<Node> m_stage; // runs the timer
    Ui<Skeleton> m_countdown;
};

// The countdown is handed over as the end of the slide, so the sliding does not eat into the time
// to decide.
bool PopupLayerSelectContinueAd::init() {
    initUI();
    intoAnimate([this] { startCountdown(); });
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowAwardVideoContinue);
    offerVideo(this, "FuHuo");
    return true;
}

void PopupLayerSelectContinueAd::initUI() {
    const auto panel = makeFrame({.name = "SelectContinueLayerAd",
                                  .sheet = kSheet,
                                  .panel = "single/confirmbuy_bg.png",
                                  .title = "free_revive",
                                  .titleAt{540, 1190},
                                  .closeName = "btnClose",
                                  .closeAt{985, 1168}});
    m_reviveButton = panel.button("common_btn_green_9.png", [this] { continueAdCallback(); })
                         .title("thk_revive", kPlayOn, {230, 90})
                         .named("btnRevive")
                         .at(530, 190);
    titleOf(m_reviveButton).fit(0.6f * m_reviveButton->contentSize().width);
    m_reviveButton.picture("selectcontinue_ad2.png").at(480, 90);

    m_stage = panel.picture("selectcontinue_stage.png").at(530, 810);
    m_stage.particles("par_brivane_freerevive.plist").centred();
    // Stays hidden until startCountdown shows it and plays its animation.
    m_countdown = m_stage.skeleton("spine_brivane_daojishi").named("daoJiShi").at(175, 195).shown(false);
    makeOfferLine(panel.group().at(530, 444));
}

// The background is one half picture used twice, the second time mirrored. The mirrored half is
// shifted by 1 so that the two overlap and no seam shows.
void PopupLayerSelectContinueAd::makeOfferLine(Ui<Node> line) {
    constexpr char kHalfBox[] = "selectcontinue_item_box2.png";
    line.picture(kHalfBox).anchor(1, 0.5f);
    line.picture(kHalfBox).flippedX().anchor(0, 0.5f).at(-1, 0);
    line.field("free_revive_video", {.size = 48, .color = 0xFFEBD4FF, .shadow{0x490C0CFF, -10}}, {580, 180})
        .anchor(0, 0.5f)
        .at(-380, 0);
    (offersTime() ? secondsSign(line) : line.picture("selectcontinue_step_3.png")).at(320, 0);
}

// The timer runs on the stage and not on the popup, so that a tap can stop it with stopAll there.
// When it ends, the offer closes just as by the close button.
void PopupLayerSelectContinueAd::startCountdown() {
    perform(m_countdown.shown(true), "animation");
    play(m_stage, {kSecondsToDecide, [this] { layerClose(); }});
}

void PopupLayerSelectContinueAd::continueAdCallback() {
    // A tap during the closing slide must not start a video.
    if (closing()) return;
    m_reviveButton->m_bEnable = false;
    // A timer left running would close the offer while the video plays. The countdown picture is
    // frozen along with it.
    m_stage->stopAll();
    m_countdown->setTimeScale(0);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartAwardVideoContinue);
    const auto goOn = [] { CSceneGame::getInstance()->continueGameWithType(RebornType_Video); };
    // Type and level are copied at the tap, since another level may be played when the grant
    // comes. A video begun in level 12 and granted in level 13 is still recorded, but posts no
    // message. The popup is not captured, so the grant does not need it alive.
    const auto grant = [type = Play_StageType, level = Play_LevelID] {
        recordVideo();
        if (Play_StageType == type && Play_LevelID == level)
            dk::MessageCenter::getInstance()->postMessage(Msg_ContinueVideoPaid);
    };
    showVideo(this, {.adType = AdsControler::Reborn,
                     .grant = grant,
                     .rewarded = [this, goOn] { closeThen(goOn); },
                     .failed = [this] { layerClose(); }});
}

// The offer for gold takes over under the same parent and at the same z, once this one has closed.
void PopupLayerSelectContinueAd::layerClose() {
    closeThen([this] {
        setNeedNotificationWhenExit(false); // what waits comes after the offer for gold
        PopupLayerManager::getInstance()->show(PopupLayerEnum_SelectContinue, parent(), z());
    });
}

} // namespace

POPUP_MAKER(PopupLayerSelectContinueAd)
