#include "ads/AdsControler.h"
#include "ads/VideoGifts.h"
#include "events/Announcements.h"
#include "gamedata/AppRecords.h"
#include "net/RequestWait.h"
#include "net/ServerDataManager.h"
#include "platform/StatisticManager.h"
#include "platform/analytics/GameAnalyticsManager.h"
#include "popups/awards/AwardStage.h"
#include "social/SorbelFacebookManager.h"
#include "storage/AwardKinds.h"
#include "ui/awards/AwardRows.h"
#include "ui/awards/HiddenAwards.h"
#include "ui/nodes/PrizeWheel.h"
#include "ui/popup/PopupLayerBase.h"

using namespace ui;

namespace {

constexpr TextStyle kButton = kButtonText.sized(60);

bool spinIsFree() {
    return DataSpin.state == 1;
}

// Not after a spin without an answer, until the server has told whether the wheel has turned.
bool spinIsCertain() {
    return DataSpin.spinEnable;
}

bool videoIsReady() {
    return AdsControler::getInstance()->checkEnableShowAd(AdsControler::TurnTable);
}

// The server may name an amount of gold that has no picture of its own.
Node* getAward(const std::string& award) {
    const Awards awards = awardsOf(award);
    if (awards.empty()) return make<Node>();
    UiAwardCommon* widget = UiAwardFactory::create(AwardPage_TurnTable, awards[0].type, awards[0].count);
    const std::string heap = filled("turntable_icon_gold_%d.png", wholeAmount(awards[0].count));
    if (awards[0].type == AwardType_Gold && engine::Frames::find(heap)) widget->changeImage(heap);
    return widget;
}

void requestSpin() {
    VideoGifts::logVideo(AwardVideoPTType::PrizeWheel);
    ServerDataManager::getInstance()->requestSpinTurnTable();
}

} // namespace

// The daily prize wheel. A video buys a spin; the server draws the prize, its reply grants it, and the wheel
// is then brought to rest on it.
class PopupLayerTurnTable : public PopupLayerBase {
public:
    bool init() override;
    void update(float dt) override;
    void layerClose() override;

private:
    enum Phase { Offering, Spinning, Revealed, Over };

    void initUI();
    void setPhase(Phase phase);
    void updateStopBtnWithAd();
    void endWhenSpun();
    void onClickStop();
    void spinEnded();
    void spinOver();
    void onClickClaim();
    Ui<Node> showComeBack();

    Phase m_phase = Offering;
    PrizeWheel m_wheel;
    RequestWait m_spinRequest;
    std::string m_award;
    Ui<WbxButton> m_closeButton, m_stopButton, m_loadingButton, m_waitingButton, m_claimButton;
    Ui<engine::CheckBox> m_shareBox;
    Ui<Node> m_prize;
};
POPUP_MAKER(PopupLayerTurnTable)

bool PopupLayerTurnTable::init() {
    initUI();
    intoAnimate();
    offerVideo(this, "ZhuanPan");
    setPhase(Offering);
    everyFrame(true);
    endWhenSpun();
    DailyWheel::recordPostLayer();
    return true;
}

void PopupLayerTurnTable::initUI() {
    const auto panel = makeFrame({.name = "PopupLayerTurnTable",
                                  .sheet = "turntable_#0",
                                  .panel = "turntable_0.png",
                                  .panelName = "panel"});
    panel.at(VisibleRect::center() + Vec2{0, 100});
    panel.picture("turntable_decorate_1.png").anchor(0, 1).atShare(0, 1).z(-1);
    panel.picture("turntable_decorate_2.png").anchor(0, 1).atShare(0, 1).z(1);
    m_wheel.build(panel, getAward);
    m_wheel.updateTableAward(DataSpin.list);
    m_closeButton = makeCloseButton().named("btnClose").layout("closeButton");

    const auto videoButton = [&](Name colour, const char* title, Call click) {
        const auto button =
            panel.button(filled("common_btn_%s_7.png", colour), click).title(title, kButton, {260, 80});
        titleOf(button).fit(0.6f * button->contentSize().width);
        button.picture(filled("common_flag_ad_%s_1.png", colour)).at(88, 80);
        button->m_bEnable = bool(click);
        return button;
    };
    m_stopButton = videoButton("green", "gamepause_stop", [this] { onClickStop(); }).layout("stopButton");
    m_loadingButton = videoButton("gray", "free_LOADING", nullptr).named("loadingButton");
    m_waitingButton = panel.button("common_btn_gray_7.png", nullptr).named("waitingButton");
    m_waitingButton.title("turntable_running", kButton, {210, 80})->m_bEnable = false;
    titleOf(m_waitingButton).fit(0.8f * m_waitingButton->contentSize().width);
    m_claimButton = panel.button("common_btn_green_7.png", [this] { onClickClaim(); }).named("claimButton");
    m_claimButton.title("claim_currency", kButton, {210, 80});
    m_shareBox = shareCheckBox(panel).layout("shareCheckBox").shown(false);
    applyLayout("PopupLayerTurnTable");

    m_wheel.settle();
    for (const auto button : {m_loadingButton, m_waitingButton, m_claimButton})
        button.at(m_stopButton->position());
}

// From the tap on Stop until the prize is taken there is no way out.
void PopupLayerTurnTable::setPhase(Phase phase) {
    m_phase = phase;
    const bool closable = m_closeButton->m_bEnable = phase == Offering || phase == Over;
    m_closeButton->changeNormalButtonFrame(closable ? "common_res_close_btn.png"
                                                    : "common_res_close_btn_gray.png");
    m_waitingButton.shown(phase == Spinning);
    m_claimButton.shown(phase == Revealed);
    updateStopBtnWithAd();
}

void PopupLayerTurnTable::updateStopBtnWithAd() {
    m_stopButton.shown(m_phase == Offering && spinIsCertain() && videoIsReady());
    m_loadingButton.shown(m_phase == Offering && !m_stopButton->visible());
}

void PopupLayerTurnTable::update(float dt) {
    endWhenSpun();
    updateStopBtnWithAd();
    if (m_wheel.advance(dt)) spinOver();
}

// It may have been before the popup opened. Or the answer was lost, and the next count of goods brings the
// prize.
void PopupLayerTurnTable::endWhenSpun() {
    if (m_phase != Offering || spinIsFree()) return;
    everyFrame(false);
    setPhase(Over);
    m_wheel.turnTableGray();
    showComeBack();
}

void PopupLayerTurnTable::onClickStop() {
    if (m_phase != Offering || !spinIsCertain() || !videoIsReady()) return;
    setPhase(Spinning);
    const auto awaitSpin = [this] {
        setPhase(Spinning); // again, if the video had been given up
        m_spinRequest.start(RequestNet_SpinTurnTable, [this](RequestEnd) { spinEnded(); });
    };
    showVideo(this, {.adType = AdsControler::TurnTable,
                     .grant = requestSpin,
                     .rewarded = awaitSpin,
                     .failed = [this] { setPhase(Offering); }});
}

void PopupLayerTurnTable::spinEnded() {
    if (spinIsFree()) return setPhase(Offering); // no answer: perhaps it can be tried again
    m_award = std::exchange(DataSpin.award, "");
    if (m_award.empty()) { // refused
        closeThen({});
        return;
    }
    hideAward(this, m_award);
    GameAnalyticsManager::getInstance()->gaCommonEvent(GA_ComSpin);
    m_wheel.updateTableAward(DataSpin.list);
    m_wheel.spinSuccess(m_award);
}

void PopupLayerTurnTable::spinOver() {
    m_prize = m_wheel.popUp(m_award, [this] {
        setPhase(Revealed);
        m_shareBox.shown(sharingIsOffered());
    });
}

void PopupLayerTurnTable::onClickClaim() {
    m_claimButton->m_bEnable = false;
    revealAwards(this);
    play(m_prize, {scaleTo(PrizeWheel::kPopSeconds, 0), [this] {
                       setPhase(Over);
                       showComeBack().scale(0)->run(ease(BackOut, scaleTo(PrizeWheel::kPopSeconds, 1)));
                   }});
    if (m_shareBox->checked()) SorbelFacebookManager::getInstance()->showShareDialog(ShareDialog_TurnTable);
    m_shareBox.shown(false);
}

Ui<Node> PopupLayerTurnTable::showComeBack() {
    constexpr TextStyle kStyle = TextStyle{.size = 65}.outlined(0x3B1458FF, 6);
    return m_panel.field("turntable_text", kStyle, {780, 180})
        .named("comeBack")
        .at(m_wheel.centre())
        .z(PrizeWheel::kPrizeZ);
}

void PopupLayerTurnTable::layerClose() {
    if (m_closeButton->m_bEnable) PopupLayerBase::layerClose();
}
