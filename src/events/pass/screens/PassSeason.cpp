// The two ends of a season: its announcement, and the handing out of what is left when it is over.

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "core/time/Days.h"
#include "core/time/Time.h"
#include "events/EventTime.h"
#include "events/pass/screens/PassLooks.h"
#include "map/scene/CSceneStage.h"
#include "net/RequestFacts.h"
#include "net/RequestKinds.h"
#include "platform/PlatformInterface.h"
#include "popups/awards/AwardStage.h"
#include "popups/awards/PopupLayerAwardCommon.h"
#include "ui/awards/UiAwardFactory.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using namespace seasonpass;

namespace {

// Seconds that a claim may take before the spinner shows, the same for both claims here.
constexpr float kSpinnerAfter = 0.5f;

// PassStatus_None counts as over too, though it leaves nothing to claim. The front page then shows
// its finished look and simply closes.
bool isOver(PassStatus status) {
    return status == PassStatus_None || status == PassStatus_GoldBoxLeft || status == PassStatus_AwardsLeft;
}

// The status must be exactly the one asked for, and there must be a server address and a network,
// so that no popup is opened for a claim that couldn't be sent.
bool canClaim(PassStatus what) {
    return state().getStatus() == what && !Url_HttpClient.empty() && PlatformInterface::nextWorkEnable();
}

// The error comes first, while the popup still has its parent. Leaving the parent may destroy the
// popup, so a caller has to return right after this.
void replaceWithError(Node* popup, ExceptionState why) {
    showError(popup, why);
    popup->leaveParent();
}

// The award popup calls this when its claim starts. Once the request is sent only the wait begins
// here, and the popup was given the message that reports success. If nothing was sent, an error
// takes the popup's place.
void claimAllAwards(Node* popup) {
    const auto start = state().claimAllAward();
    if (start == UserDataActivitySorbelPass::ClaimSent) return beginWait(popup, kSpinnerAfter);
    replaceWithError(popup, start == UserDataActivitySorbelPass::NothingToClaim ? ExceptionState_Data
                                                                                : ExceptionState_Network);
}

// Asked for after the front page closes and again after the gold box is granted. It does nothing
// without a parent, or if the status isn't PassStatus_AwardsLeft at that moment.
void offerAwardsLeft(Node* parent) {
    if (!parent || !canClaim(PassStatus_AwardsLeft)) return;
    parent->add(PopupLayerAwardCommon::create({.title = translated("Sorbelpass_039"),
                                               .subTitle = translated("Sorbelpass_026"),
                                               .award = state().getWaitClaimLeveAward(),
                                               .claimAction = claimAllAwards,
                                               .successMessage = Msg_SorbelPass_ClaimSuccess_All}),
                PopupLayerBase::kZ);
}

// The pass's front page. Every way out leads on: into the pass while it runs, and later to what is left.
class PopupLayerActSorbelPassPost : public PopupLayerBase {
public:
    bool init() override;
    void layerClose() override;

private:
    // The key under which init starts the timer and updateTimeUI stops it.
    static constexpr char kTimer[] = "time";
    void updateTimeUI();

    TimePlate m_time;
    Ui<Label> m_infoText, m_startTitle;
    Ui<Node> m_welcomePicture, m_finishPicture;
};

bool PopupLayerActSorbelPassPost::init() {
    makeFrame({.name = "PopupLayerActSorbelPassPost"});
    makePanel(Size{1024, 1688}).named("bgpanel").picture("single/ice_cream_bg.png").scale(0.95f).centred();
    makeTitle("Sorbelpass_002", kTitle.sized(100)).at(512, 1572);
    makeCloseButton().at(940, 1556);
    m_time = timePlate(m_panel);
    m_time.node.at(512, 1440).z(10);
    contentBox(m_panel, {897, 975}).at(512, 968);
    m_welcomePicture = m_panel.picture("single/sorbelpass_content_welcome.png").named("welcome").at(512, 966);
    looping(m_welcomePicture, "spine_sorbelpass_dengguang_3").centred();
    // Lies at the same place as the welcome picture. updateTimeUI swaps the two when the season is
    // over.
    m_finishPicture =
        m_panel.picture("single/sorbelpass_content_finish.png").named("finish").at(512, 966).shown(false);
    darkPlate(m_panel, {897, 132}).at(512, 406);
    m_infoText = m_panel.field("Sorbelpass_033", kCream.sized(110).edged(kBrown, 3, -5), {1680, 600});
    m_infoText.scale(0.5f).at(512, 408);
    const auto start = m_panel.button(kBigButton, [this] { layerClose(); }).named("startBtn").at(510, 222);
    m_startTitle = titleOf(start.title("button_paly", kBigButtonText, kBigButtonTitle));

    intoAnimate();
    every(0.5f, kTimer, [this](float) { updateTimeUI(); });
    // The timer first fires after half a second, so the time is filled in by hand here. This must
    // follow the start of the timer, because for a season already over the call stops it again.
    updateTimeUI();
    state().recordPostLayer();
    return true;
}

// Runs twice a second while the season lasts. At the first call after its end it swaps pictures
// and texts, then stops the timer, so the change is made once.
void PopupLayerActSorbelPassPost::updateTimeUI() {
    if (!isOver(state().getStatus())) {
        const int left = secondsLeft(DataSorbelPass.countdownId);
        // Less than a day is written in the "H" form: 3600 seconds left use it, 90000 use "D".
        return m_time.label->setString(
            Common::Time::NormalizeTimeString(left, left < dk::one_day_second ? "H" : "D"));
    }
    m_welcomePicture.shown(false);
    m_finishPicture.shown(true);
    m_infoText->setString(translated("Sorbelpass_032"));
    m_startTitle->setString(translated("currency_ok"));
    showCompleted(m_time, 180);
    stopTimer(kTimer);
}

// While the pass runs, the close button and the start button both lead to the main page. Later the
// gold box comes before the other awards, which the box popup offers in turn once it is granted.
void PopupLayerActSorbelPassPost::layerClose() {
    const PassStatus status = state().getStatus();
    if (!isOver(status)) return openInstead(PopupLayerEnum_ActSorbelPassMain);
    // Takes the status by value and not the popup, so nothing here depends on the popup after it
    // has closed. canClaim reads the status anew.
    closeThen([status] {
        if (status == PassStatus_None) return;
        CSceneStage* map = CSceneStage::getInstance();
        if (canClaim(PassStatus_GoldBoxLeft))
            PopupLayerManager::getInstance()->push(PopupLayerEnum_ActSorbelPassFinishBox, map, kZ);
        else
            offerAwardsLeft(map);
    });
}

// A safe flies in and opens on the gold that was collected behind the last level. A tap claims it.
class PopupLayerActSorbelPassFinishBox : public PopupLayerBase {
public:
    bool init() override;
    // Closing starts the claim as well, so the popup goes when the claim is granted or has failed.
    void layerClose() override { claimAward(); }

private:
    void showActions();
    void reveal();
    void claimAward();

    Ui<Node> m_prompt, m_gold;
    Ui<Skeleton> m_safe;
    // Set at the end of reveal. Until then a tap on the panel does nothing.
    bool m_claimable = false;
};

bool PopupLayerActSorbelPassFinishBox::init() {
    constexpr TextStyle kHeadline = kYellow.sized(180).edged(0x58130AFF, 10, -10);
    const Size screen = VisibleRect::getVisibleSize();
    const Vec2 middle = VisibleRect::center();
    makeFrame({.name = "PopupLayerActSorbelPassFinishBox"});
    makePanel(screen).named("panel").z(10).shade(200);
    onTap(m_panel, [this] {
        if (m_claimable) claimAward();
    });
    m_title = m_panel.field("Sorbelpass_034", kHeadline, {1600, 400}).scale(0).at(middle + Vec2{0, 680}).z(1);
    m_prompt = m_panel.group().named("claimNode").scale(0).at(middle - Vec2{0, 640}).z(2);
    claimPrompt(m_prompt);
    m_safe = looping(m_panel, "spine_ui_battlepass_safebox", "brearh").scale(0).at(screen.width, 0);
    // Starts 80 below the middle, inside the safe, and reveal lifts it by 500 to 420 above the
    // middle.
    m_gold = m_panel.group().named("gold").scale(0).at(middle + Vec2{0, 420 - 500});
    m_gold.add(
        UiAwardFactory::create(AwardPage_AwardCommon, AwardType_Gold, float(state().getWaitClaimGold())));
    showActions();
    return true;
}

// After 0.2 seconds the safe flies in an arc from the lower right corner to the middle and grows
// on the way. Then it opens, and the "open" event of that animation calls reveal, so the gold
// keeps time with the lid.
void PopupLayerActSorbelPassFinishBox::showActions() {
    const Vec2 middle = VisibleRect::center();
    const auto flight = bezierTo(0.6f, {m_safe->position().x, 1200}, middle + Vec2{0, 1000}, middle);
    const auto open = [this] { perform(m_safe, "open", "open_breath", {{"open", [this] { reveal(); }}}); };
    play(m_safe, {0.2, together({flight, scaleTo(0.6f, 1)}), open});
}

// The gold rises within 0.2 seconds, the title and the prompt grow from 0.3 to 0.5, and taps count
// from 0.6, when everything stands still. The title ends at 0.5 because it is drawn at twice its
// size.
void PopupLayerActSorbelPassFinishBox::reveal() {
    const auto grow = [](float scale) { return ease(BackOut, scaleTo(0.2f, scale)); };
    m_gold->run(together({ease(BackOut, moveBy(0.2f, {0, 500})), grow(1)}));
    play(m_title, {0.3, grow(0.5f)});
    play(m_prompt, {0.3, grow(1)});
    play(this, {0.6, [this] { m_claimable = true; }});
}

void PopupLayerActSorbelPassFinishBox::claimAward() {
    // Keeps the popup alive to the end of this method, even if replaceWithError takes it from its
    // parent before then.
    const Ptr<Node> alive(this);
    // After a change of account it would be another player's box, which may still be filling.
    if (state().getStatus() != PassStatus_GoldBoxLeft) return replaceWithError(this, ExceptionState_Data);
    state().claimGoldBox();
    // The next offer needs parent(), so it has to be made before leaveParent.
    const auto granted = [this](void*) {
        dk::MessageCenter::getInstance()->postMessage(Msg_UpdateGoldNum);
        offerAwardsLeft(parent());
        leaveParent();
    };
    claim(this, {.request = RequestNet_SorbelPass_BoxAward,
                 .reply = Msg_SorbelPass_ClaimSuccess_GoldBox,
                 .spinnerAfter = kSpinnerAfter,
                 .granted = granted,
                 .failed = [this](ExceptionState) { replaceWithError(this, ExceptionState_Network); }});
}

} // namespace

POPUP_MAKER(PopupLayerActSorbelPassPost)
POPUP_MAKER(PopupLayerActSorbelPassFinishBox)
