#include <memory>

#include "ads/AdsControler.h"
#include "ads/AdsItemBase.h"
#include "ads/VideoGifts.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/prelevel/LevelEntry.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

constexpr TextStyle kButton = kButtonText.sized(60);
constexpr TextStyle kSpeech{.font = Font_SYS_ArialBoldMT, .size = 42, .color = 0xE59040FF};
constexpr int kAwardSound = 87;
constexpr float kGuideSeconds = 0.3f;

} // namespace

// Offers a video for a random gift in the level that is about to start. Every way out starts that level.
class PopupLayerAdsGift : public PopupLayerBase {
public:
    bool init() override;
    void layerClose() override;

private:
    void initUI();
    void initGuide();
    Ui<Label> addSpeech();
    void onWatchAdCallback();
    void openGetGift(int gift);
    void startGame();

    Ui<Skeleton> m_gift, m_guide, m_bubble;
    Ui<WbxButton> m_watchButton, m_playButton;
    bool m_started = false;
};
POPUP_MAKER(PopupLayerAdsGift)

bool PopupLayerAdsGift::init() {
    initUI();
    initGuide();
    intoAnimate();
    AdsControler::getAdsItem(AdsControler::LevelStart)->recordAdOffer();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowVideoStep);
    return true;
}

void PopupLayerAdsGift::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerAdsGift",
                                  .sheet = "popup_ads_gift_#0",
                                  .panel = "single/confirmbuy_bg.png",
                                  .panelName = "game_popup_new_gift_bg",
                                  .title = "energy_video",
                                  .titleStyle{.size = 88, .color = 0xFBD42BFF, .outline{0x7F0D01FF, 5}},
                                  .titleAt{540, 1190},
                                  .closeName = "closeBtn",
                                  .closeAt{985, 1168}});
    panel.at(VisibleRect::center() + Vec2{0, 120});

    m_watchButton =
        panel.button("common_btn_green_12.png", [this] { onWatchAdCallback(); }).named("watchBtn");
    m_watchButton.at(540, 220).label("game_popup", kButton).at(380, 108).fit(400);
    m_watchButton.picture("popup_ads_ad_icon.png").at(110, 108);
    m_playButton = panel.button("common_btn_green_12.png", [this] { startGame(); }).named("playBtn");
    m_playButton.at(540, 220).shown(false).label("game_popupplay", kButton).at(312, 108).fit(560);

    const auto frame = panel.picture("popup_ads_content.png").at(540, 680);
    m_gift = frame.skeleton("spine_ui_guanqianguanggaodaoju").atShare(0.5, 0.42);
    perform(m_gift, "", "breath");
}

// She comes up from below the screen, and then speaks.
void PopupLayerAdsGift::initGuide() {
    const Vec2 bottom = VisibleRect::bottom();
    m_guide = self().skeleton("help_fatgirl", "help_#0.atlas").at(bottom + Vec2{-300, -520}).scale(0.9);
    m_guide.opacity(0).z(100);
    m_bubble =
        self().skeleton("spine_ui_guanqianguanggaoduihuakuang", "spine_ui_guanqiandaojuduihuakuang_#0.atlas");
    m_bubble.at(bottom + Vec2{-100, 100}).z(100).shown(false);
    const auto speech = addSpeech().scale(0.2, 0.2).opacity(0); // one factor would make its glyphs small

    const auto beginToSpeak = [this] {
        perform(m_guide, "", "breath");
        perform(m_bubble.shown(true), "in", "breath");
    };
    play(m_guide,
         {together({ease(BackOut, moveBy(kGuideSeconds, {0, 500})), fadeIn(kGuideSeconds)}), beginToSpeak,
          0.2, [speech] { speech->run(together({scaleTo(kGuideSeconds, 1), fadeIn(kGuideSeconds)})); }});
}

// A sentence with a gap, in which a word stands out.
Ui<Label> PopupLayerAdsGift::addSpeech() {
    const float gapStart = UiUtils::createLabel("gat_a_reward_1", kSpeech)->contentSize().width;
    const Text sentence = plain("%s          %s", translated("gat_a_reward_1"), translated("gat_a_reward_2"));
    const auto speech = m_bubble.label(sentence, kSpeech).at(333, 188);
    speech->setMaxLineWidth(490);
    speech->setPassOpacity(true);
    speech.label("gat_a_reward_80%", kSpeech.sized(46).colored(0xD5592AFF))
        .at(gapStart + 56, speech->contentSize().height - 25);
    return speech;
}

void PopupLayerAdsGift::onWatchAdCallback() {
    VideoGifts::countVideo();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_StartVideoStep);
    lockTouches(this);
    play(this, {3, [this] { unlockTouches(this); }});

    const auto gift = std::make_shared<int>();
    showVideo(this, {.adType = AdsControler::LevelStart,
                     .grant = [gift] { *gift = VideoGifts::drawLevelStartGift(); },
                     .rewarded = [this, gift] { openGetGift(*gift); },
                     .failed = [this] { startGame(); }});
}

void PopupLayerAdsGift::openGetGift(int gift) {
    m_watchButton.shown(false);
    m_playButton.shown(true);
    m_bubble.shown(false); // it offered the video
    perform(m_gift, filled("control_%d", gift), filled("xuanzhong_%d", gift),
            {{"award", [] { playSound(kAwardSound); }}});
    play(this, {2, [this] { unlockTouches(this); }});
}

void PopupLayerAdsGift::layerClose() {
    for (Node* figure : {m_guide.get(), m_bubble.get()})
        figure->run(together({ease(BackIn, moveBy(kGuideSeconds, {0, -500})), fadeOut(kGuideSeconds)}));
    startGame();
}

void PopupLayerAdsGift::startGame() {
    if (!std::exchange(m_started, true)) enterLevelFrom(this);
}
