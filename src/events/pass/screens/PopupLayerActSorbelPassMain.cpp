/*
 * Shows the pass as a track of award rows, sends the claims for them and leads a new player
 * through the first steps. After init has built the page, messages drive it: a tapped award, the
 * end of the help or a finished purchase. A granted claim and the help also call guideOn, which
 * turns the guidance to its next step. While m_isGuiding is set the page can't be closed and its
 * rows aren't refreshed, and the first row sits on the page instead of in the track. A failed
 * claim ends the guidance.
 */
#include "events/pass/screens/PopupLayerActSorbelPassMain.h"

#include "core/Constants.h"
#include "core/PopupLayerEnum.h"
#include "events/pass/screens/LoopListSorbelPassItem.h"
#include "net/RequestKinds.h"
#include "ui/notices/PopupLayerException.h"
#include "ui/popup/PopupLayerManager.h"

using namespace ui;
using seasonpass::state;

POPUP_MAKER(PopupLayerActSorbelPassMain)

bool PopupLayerActSorbelPassMain::init() {
    // The frame and initUI come first, because intoAnimate already moves the track.
    makeFrame({.name = "PopupLayerActSorbelPassMain", .sheet = seasonpass::kSheet});
    initUI();
    intoAnimate();
    // When the time is over the front page takes this one's place and shows the finished season.
    seasonpass::countDown(m_time, [this] { leaveFor(PopupLayerEnum_ActSorbelPassPost); });
    everyFrame(true);
    state().recordPostLayer();
    refreshLayer();

    // A tap on a gold award moves the guidance on at once. A free one doesn't, since it has to be
    // claimed first and showClaimed then moves on.
    listen(this, Msg_SorbelPass_ClickAwardItem, [this](void* isFree) {
        if (isFree && !*static_cast<bool*>(isFree)) guideOn();
    });
    listen(this, Msg_SorbelPass_HelpEnd, [this] { guideOn(); });
    listen(this, Msg_SorbelPass_Purchased, [this] { showPurchased(); });
    listen(this, Msg_ActivityUpdate, [this] {
        // A row may have no widget at the moment, so a null is skipped.
        for (int index = 0; !m_isGuiding && index < DataSorbelPass.levelCount(); ++index)
            if (LoopListSorbelPassItem* row = m_track->row(index)) row->refreshUI();
    });
    return true;
}

void PopupLayerActSorbelPassMain::intoAnimate(Call then) {
    beginWait(this, kNoSpinner);
    // Picks where the track stands before the replay: at 100 percent for level 0, at 0 percent if
    // level 1 was shown last, and otherwise at the shown level itself, so 7 jumps to index 7.
    if (DataSorbelPass.level == 0)
        m_track->jumpToPercent(100);
    else if (DataSorbelPass.shownLevel == 1)
        m_track->jumpToPercent(0);
    else
        m_track->jumpToIndex(DataSorbelPass.shownLevel);
    play(this, {0.25, [this] { beginReplay(); }, std::move(then)});
}

// Does nothing during the guidance. Otherwise it may lead to the offer of all items, but only if
// that was asked for, the gold track isn't bought and the event still runs.
void PopupLayerActSorbelPassMain::layerClose() {
    if (m_isGuiding) return;
    if (m_showAwardsOnClose && !DataSorbelPass.purchased && state().checkInActivityTime())
        leaveFor(PopupLayerEnum_ActSorbelPassAllItems);
    else
        closeThen({});
}

void PopupLayerActSorbelPassMain::leaveFor(PopupLayerEnum next) {
    closeThen([this, next] { PopupLayerManager::getInstance()->push(next, parent(), kZ); });
}

// ---- buttons

void PopupLayerActSorbelPassMain::onClickBtnPurchase() {
    PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSorbelPassPurchase, parent(), z());
}

void PopupLayerActSorbelPassMain::onClickBtnHelp() {
    PopupLayerManager::getInstance()->show(PopupLayerEnum_ActSorbelPassHelp, parent(), z());
    // Turns to the step that hides the guidance layer, so the help can be seen.
    // Msg_SorbelPass_HelpEnd then turns to the step that shows it again.
    guideOn();
}

void PopupLayerActSorbelPassMain::onClickBtnGoldBox() {
    perform(m_goldBox, "click", "brearh");
    perform(m_lock, "click", "breath");
}

// Unlocks the track and plays the lock's opening. The wait on the lock ends after 1 second, and
// the lock is hidden half a second later.
void PopupLayerActSorbelPassMain::showPurchased() {
    if (!DataSorbelPass.purchased) return;
    setPurchased(true);
    m_track->actUnlock();
    perform(m_lock, "in");
    beginWait(m_lock, kNoSpinner);
    play(m_lock, {1, [this] { endWait(m_lock); }, 0.5, [this] { m_lock.shown(false); }});
}

// ---- claims

void PopupLayerActSorbelPassMain::requestClaim(int index, bool isFree) {
    if (UiUtils::checkShowWaitingLayer()) return; // a button that the guidance has lifted lies over it
    const auto start = state().claimLevelAward(index, isFree);
    if (start == UserDataActivitySorbelPass::NothingToClaim) return failClaim(ExceptionState_Data, false);
    if (start == UserDataActivitySorbelPass::ClaimNotSent) return failClaim(ExceptionState_Network, false);
    claim(this, {.request = RequestNet_SorbelPass_LevelAward,
                 .reply = Msg_SorbelPass_ClaimSuccess_Level,
                 .spinnerAfter = 0.5f,
                 .granted = [this](void* result) { showClaimed(*static_cast<StrClaimResult*>(result)); },
                 .failed = [this](ExceptionState why) { failClaim(why, true); }});
}

// The guidance goes on even if the row has no widget to animate.
void PopupLayerActSorbelPassMain::showClaimed(const StrClaimResult& result) {
    if (LoopListSorbelPassItem* row = m_track->row(result.level))
        row->showClaimAward(result.isFree, !m_isGuiding);
    guideOn();
}

void PopupLayerActSorbelPassMain::failClaim(ExceptionState why, bool wasSent) {
    constexpr int kOverAllPopups = 7;
    // Cleared first, because layerClose refuses to close the page as long as it is set.
    m_isGuiding = false;
    if (m_guidanceLayer) m_guidanceLayer->stop();
    if (wasSent) return showError(this, why);
    PopupLayerException* error = PopupLayerException::create(why);
    error->setNeedNotificationWhenExit(false);
    engine::Stage::scene()->add(error, kOverAllPopups);
}

// ---- the guidance

// It can't be left, so it doesn't begin unless each of its steps can be done.
void PopupLayerActSorbelPassMain::guidance() {
    // Without a first row there is no guidance. levelAwards.front() is read only when the level is
    // above 0.
    LoopListSorbelPassItem* row = m_track->row(0);
    m_isGuiding = row && DataSorbelPass.level > 0 && !DataSorbelPass.levelAwards.front().freeClaimed &&
                  !DataSorbelPass.purchased;
    if (!m_isGuiding) return;

    // Out of the track, a finger on the row's buttons can't drag it away.
    const Vec2 home = row->position(), onScreen = row->parent()->toWorld(home);
    const auto moveRow = [row](Node* to, Vec2 place, int z) {
        // Holds the row between its two parents, when nothing else may own it.
        const Ptr<Node> moving(row);
        row->leaveParent(false);
        Ui{to}.add(row, z).at(place);
    };
    moveRow(this, toLocal(onScreen), m_track->z());

    const auto pointAt = [](Node* target, const char* hint, float hintAbove, float handBelow,
                            Call begin = {}) {
        // A negative hintAbove puts the hint below its target, as the -560 of the key button does.
        const Vec2 place = target->parent()->toWorld(target->position());
        return LayerGuidance::GuidanceInfo{.targets = {target},
                                           .hintText = translated(hint),
                                           .hintWidth = 820,
                                           .hintPosition{VisibleRect::center().x, place.y + hintAbove},
                                           .handPosition{place.x, place.y - handBelow},
                                           .beginAction = std::move(begin)};
    };
    // m_guidanceLayer is read when the step begins, not now, as it is set only after the layer has
    // been created.
    const auto showLayer = [this](bool on) { return [this, on] { m_guidanceLayer->setVisible(on); }; };
    // Holds the popup weakly, since it may be gone when the guidance ends. Otherwise the row goes
    // back to its old place in the track.
    const auto finish = [popup = Weak(this), moveRow, home] {
        if (!popup) return;
        moveRow(popup->m_track, home, 1);
        popup->m_isGuiding = false;
    };
    // Four steps: claim the free award, open the help, wait while it shows, then tap the gold
    // award.
    LayerGuidance* layer =
        LayerGuidance::create({pointAt(row->getAwardBtn(true), "Sorbelpass_036", 300, 100),
                               pointAt(m_keyButton, "Sorbelpass_037", -560, 30),
                               {.beginAction = showLayer(false)}, // while the help shows
                               pointAt(row->getAwardBtn(false), "Sorbelpass_038", 300, 100, showLayer(true))},
                              finish);
    // Must be set before startStep, because guideOn and the steps' actions work through it.
    m_guidanceLayer = self().add(layer, 1000).get();
    layer->startStep(0);
}

void PopupLayerActSorbelPassMain::guideOn() {
    // Callers needn't ask whether a guidance is running: without a layer nothing happens.
    if (m_guidanceLayer) m_guidanceLayer->nextStep();
}
