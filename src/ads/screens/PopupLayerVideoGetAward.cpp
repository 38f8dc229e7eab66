#include <algorithm>
#include <cstdlib>

#include "ads/AdsControler.h"
#include "ads/AdsItemFreeGift.h"
#include "ads/VideoGifts.h"
#include "ads/screens/PopupLayerActFinishTips.h"
#include "core/Constants.h"
#include "core/time/Time.h"
#include "net/NetDataAdsControl.h"
#include "net/RequestKinds.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/AwardStage.h"
#include "popups/awards/PopupLayerFullScreenAward.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/notices/PopupLayerAwardPreview.h"
#include "ui/widgets/Bar.h"

using namespace ui;

namespace {

// What sets the two offers apart.
struct VideoKind {
    AdsControler::AdType adType;
    const char* funnelButton;
    GA_Type_Enum startEvent;
    void (*claim)();
    int number; // of its picture and its nodes
    const char* word;
};
constexpr VideoKind kEnergy{AdsControler::FreeEnergy,    "_TiLi", GA_StartAwardVideoEnergy,
                            VideoGifts::claimFreeEnergy, 1,       "Energy"};
constexpr VideoKind kGold{AdsControler::FreeGold,    "_JinBi", GA_StartAwardVideoGold,
                          VideoGifts::claimFreeGold, 2,        "Gold"};

constexpr TextStyle kOnCell = TextStyle{.size = 52}.outlined(0x3B1458FF, 4);
const Rect kWellMiddle{55, 55, 66, 33};
constexpr float kFull = 100, kBarStep = 0.8f; // percent
constexpr int kAwardZ = 100;

AdsItemFreeGift& offer() {
    return *AdsItemFreeGift::getInstance();
}

float packagePercent() {
    const int size = offer().getGiftCountMax();
    return size > 0 ? std::min(offer().getGiftCountCur() * kFull / size, kFull) : 0;
}

Text goldText() {
    const std::string award = offer().getGoldAward();
    const size_t sign = award.find('=');
    const int gold = sign == std::string::npos ? 0 : std::atoi(&award[sign + 1]);
    return plain(translated("video.award.label.2", std::max(gold, 1)));
}

TextStyle descriptionStyle() {
    if (Texts::CurLanguage == Texts::EN || Texts::CurLanguage == Texts::ZH_CN)
        return TextStyle{.size = 50, .color = 0x9A2A08FF}.shadowed(0xEE8923CC, -2);
    return TextStyle{.size = 50}.outlined(0x9A2A08FF, 4);
}

// One offer: its video button, or the time until there is one again.
struct Cell {
    const VideoKind* kind = nullptr;
    Ui<WbxButton> button;
    Ui<Label> readyTitle, loadingTitle, pauseText, pauseTime;

    void show(bool paused, int seconds) const {
        pauseText.shown(paused);
        pauseTime.shown(paused)->setString(Common::Time::NormalizeTimeString(std::max(seconds, 0), "H"));
        const bool ready = button->m_bEnable = AdsControler::getInstance()->checkEnableShowAd(kind->adType);
        if (readyTitle->visible() != ready) button.tinted(ready ? Color3B{255, 255, 255} : engine::kGrey);
        button.shown(!paused);
        readyTitle.shown(ready);
        loadingTitle.shown(!ready);
    }
};

} // namespace

// Energy and gold for videos. Each video also fills a bar, at whose end a gift package opens. The server's
// reply grants all of it.
class PopupLayerVideoGetAward : public PopupLayerBase {
public:
    bool init() override;

private:
    void initUI();
    Cell addCell(Ui<Node> parent, const VideoKind& kind, const Text& reward);
    void initPackage();
    void updateWholeUI();
    void updateAdsStatusControl();
    void checkRefreshEveryDay();
    void updateGiftPackageStatus();
    void onClickBtnVideo(const VideoKind& kind);
    void awardVideoPlayComplete();
    void showReply(const VideoGiftResult& result);
    void startIncreasing();
    void updatePackageIncreasing();
    void progressIncreaseOver();
    void openPackage(const std::string& award);

    Cell m_energy, m_gold;
    Ui<engine::ProgressSprite> m_bar;
    Ui<Label> m_progress;
    Ui<Node> m_giftBox, m_receivedMark;
    std::string m_pendingPackage; // until the bar has got to it
};
POPUP_MAKER(PopupLayerVideoGetAward)

bool PopupLayerVideoGetAward::init() {
    initUI();
    updateWholeUI();
    every(1, "update_1s", [this](float) {
        updateAdsStatusControl();
        checkRefreshEveryDay();
    });
    listen(this, Msg_FullScreenAwardClaim, [this] { startIncreasing(); });
    intoAnimate();
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ShowStageAwardAdLayer);
    offerVideo(this, "MianFei", {kEnergy.funnelButton, kGold.funnelButton});
    offer().recordShowLayer();
    return true;
}

void PopupLayerVideoGetAward::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerVideoGetAward",
                                  .sheet = "popup_video_award_#0",
                                  .panel = "single/level_information_box.png"});
    makeTitle("title.videoaward").layout("titlLabel");
    makeCloseButton().named("btnClose").layout("closeButton");
    const auto content = panel.slice("common_res_bg_5.png", kWellMiddle, {810, 605}).layout("contentPanel");
    m_energy = addCell(content, kEnergy, "video.award.label.1");
    m_gold = addCell(content, kGold, goldText());
    initPackage();
    applyLayout("PopupLayerVideoGetAward");

    const float titleWidth =
        m_gold.button->contentSize().width * (Texts::CurLanguage == Texts::TH ? 0.6f : 0.48f);
    for (const auto title :
         {m_energy.readyTitle, m_energy.loadingTitle, m_gold.readyTitle, m_gold.loadingTitle})
        title.fit(titleWidth);
}

Cell PopupLayerVideoGetAward::addCell(Ui<Node> parent, const VideoKind& kind, const Text& reward) {
    const auto ground = parent.picture(filled("single/free_bg%d.png", kind.number));
    ground.layout(filled("awardPanel_%d", kind.number));
    const std::string name = filled("btn_Video_%s", kind.word),
                      pause = filled("label_%s_Countdown_", kind.word);
    Cell cell{&kind};
    cell.button = ground.button("btn_award_video.png", [this, &kind] { onClickBtnVideo(kind); }).layout(name);
    const TextStyle title = kButtonText.sized(56);
    cell.readyTitle = cell.button.label("currency_free", title).named("labTitle1").layout(name + "_title1");
    cell.loadingTitle =
        cell.button.label("free_processing", title).named("labTitle2").layout(name + "_title2");
    ground.label(reward, kOnCell).layout(filled("award_label_%d", kind.number));
    cell.pauseText =
        ground.field("video.award.label.countdown", kOnCell.sized(34), {330, 150}).layout(pause + "1");
    cell.pauseTime = ground.label(plain(""), kOnCell.colored(0xFFF07AFF)).layout(pause + "2");
    return cell;
}

void PopupLayerVideoGetAward::initPackage() {
    const auto row = m_panel.slice("common_res_bg_5.png", kWellMiddle, {810, 143}).layout("contentPanel_2");
    const auto groove = row.picture("free_bar_bg1.png").layout("progressBg");
    m_bar = addBar(groove, "free_bar_bg2.png").layout("m_ProgressTimer");
    m_progress = groove.label(plain(""), kOnCell.sized(44)).layout("label_box_progress");
    const std::string description = UiUtils::replaceString(translated("des.popup.videogetaward"), "{0}",
                                                           std::to_string(offer().getGiftCountMax()));
    m_panel.field(plain(description), descriptionStyle(), {800, 150}).layout("label_des");

    const auto box = row.button("video_award_gift.png", [this] {
        PopupLayerAwardPreview::show({.position = m_giftBox->parent()->toWorld(m_giftBox->position()),
                                      .anchorSize{0, 80},
                                      .award = offer().getGiftAward()});
    });
    box.still()->setTouchScaleEnable(false);
    m_giftBox = box.layout("btn_Gift_Box");
    m_receivedMark = row.picture("com_getaward.png").layout("comAwardSprite");
}

void PopupLayerVideoGetAward::updateWholeUI() {
    updateAdsStatusControl();
    checkRefreshEveryDay();
    updateGiftPackageStatus();
}

void PopupLayerVideoGetAward::updateAdsStatusControl() {
    VideoGifts::loadVideoEnergyCD(); // a new rule has forgotten it
    m_energy.show(offer().getEnergyTimeRecover() >= 1, offer().getEnergyTimeRecover());
    m_gold.show(offer().isGoldAdTimeFull(), offer().getGoldTimeRecover());
}

void PopupLayerVideoGetAward::checkRefreshEveryDay() {
    if (offer().getGoldTimeRecover() <= 0) offer().resetAdTimes();
}

void PopupLayerVideoGetAward::updateGiftPackageStatus() {
    const bool claimed = offer().isGiftClaimed();
    const int size = offer().getGiftCountMax();
    m_progress->setString(filled("%d/%d", claimed ? size : offer().getGiftCountCur(), size));
    m_bar->setPercent(claimed ? kFull : packagePercent());
    m_giftBox.shown(!claimed);
    m_receivedMark.shown(claimed);
}

// --- From the button to the reward ---

void PopupLayerVideoGetAward::onClickBtnVideo(const VideoKind& kind) {
    GameAnalyticsManager::getInstance()->gaCommonEvent(kind.startEvent);
    AdsControler::getInstance()->setLayerEx(kind.funnelButton);
    showVideo(this,
              {.adType = kind.adType, .grant = kind.claim, .rewarded = [this] { awardVideoPlayComplete(); }});
}

void PopupLayerVideoGetAward::awardVideoPlayComplete() {
    claim(this, {.request = RequestNet_GetAwardVideoGiftData,
                 .reply = Msg_UpdateVideoAward,
                 .granted = [this](void* result) { showReply(*static_cast<VideoGiftResult*>(result)); },
                 .failed = [this](ExceptionState state) { closeWithError(state); }});
}

void PopupLayerVideoGetAward::showReply(const VideoGiftResult& result) {
    if (!offer().checkActivityEnable()) {
        closeThen([this] { parent()->add(make<PopupLayerActFinishTips>(), z()); });
        return;
    }
    if (result.requestType != "2" && result.requestType != "3") return closeWithError(ExceptionState_Data);

    updateAdsStatusControl();
    if (!result.giftPackage.empty()) {
        hideAward(this, m_pendingPackage = result.giftPackage);
        GameAnalyticsManager::getInstance()->gaCommonEvent(GA_CliamVideoPackage);
    }
    if (result.requestType == "3" && result.award.empty())
        startIncreasing();
    else
        add(PopupLayerFullScreenAward::create(result.award), kAwardZ);
}

void PopupLayerVideoGetAward::startIncreasing() {
    if (m_bar->percent() >= packagePercent() - 0.001f) return updateGiftPackageStatus();
    addSwallowTouchLayer();
    every(0.01f, "update_1f", [this](float) { updatePackageIncreasing(); });
}

void PopupLayerVideoGetAward::updatePackageIncreasing() {
    m_bar->setPercent(m_bar->percent() + kBarStep);
    if (m_bar->percent() >= packagePercent()) progressIncreaseOver();
}

void PopupLayerVideoGetAward::progressIncreaseOver() {
    stopTimer("update_1f");
    if (!m_pendingPackage.empty()) openPackage(std::exchange(m_pendingPackage, ""));
    updateGiftPackageStatus();
    removeSwallowTouchLayer();
}

void PopupLayerVideoGetAward::openPackage(const std::string& award) {
    const auto shade = self().shade(150).z(998);
    const auto show = [this, shade, award] {
        shade->leaveParent();
        revealAwards(this);
        add(PopupLayerFullScreenAward::create(award), kAwardZ);
    };
    dropGiftBox(this, show).z(999);
}
