#include <algorithm>

#include "core/Constants.h"
#include "events/race/screens/EventScreens.h"
#include "events/race/screens/TreasurePanel.h"
#include "net/RequestKinds.h"
#include "ui/notices/AutoRemoveTipsLayer.h"
#include "ui/widgets/UiClock.h"

using namespace ui;

namespace {

constexpr int kSlots = 3;
constexpr int kChanging = -1; // as the shown index, while a claim is being shown

UserDataActivityEndlessTreasure& treasures() {
    return *UserDataActivityEndlessTreasure::getInstance();
}

Vec2 slotPlace(int slot) {
    return {VisibleRect::getVisibleSize().width / 2, float(1220 - 480 * slot)};
}

} // namespace

// The chain of treasures, three at a time: the next one can be claimed or bought, the later ones are locked.
// It has no panel, so it comes and goes at once.
class PopupLayerActEndlessTreasure : public PopupLayerBase {
public:
    bool init() override;

private:
    void initUI();
    void makeTreasureList(int current);
    AwardPanel* makeSinglePanel(int position, int slot); // null when the chain has no such treasure

    void onClickBtnClaim(int position);
    void claimFailed(ExceptionState state);
    void claimSucceeded();
    void showClaimEffect(int position);
    void showPanelsMove(int claimed);
    void showUnlockEffect(int position);

    Ui<Node> m_list;                     // it also runs the steps of a claim, so that a new list ends them
    std::map<int, AwardPanel*> m_panels; // by position in the chain
    int m_shownIndex = 0;
};

bool PopupLayerActEndlessTreasure::init() {
    makeFrame({.name = "PopupLayerActEndlessTreasure", .sheet = "activity_endless_treasure_#0"});
    initUI();
    makeTreasureList(DataEndlessTreasure.cur_index);
    listen(this, Msg_EndlessTreasure_ClaimSuccess, [this] { claimSucceeded(); });
    listen(this, Msg_ActivityUpdate, [this] {
        if (m_shownIndex != kChanging) makeTreasureList(DataEndlessTreasure.cur_index);
    });
    treasures().recordPostLayer();
    return true;
}

void PopupLayerActEndlessTreasure::initUI() {
    const float w = VisibleRect::getVisibleSize().width,
                top = VisibleRect::getVisibleSize().height - topOffset();
    const auto page = self().shade(180);
    page.group()
        .scale(0.78f)
        .at(w - 100, top - 100)
        .button("common_res_close_btn.png", [this] { layerClose(); })
        .named("closeBtn");
    timePlate(page, {.left = timeLeftOf(DataEndlessTreasure.countdown),
                     .every = 0.5f,
                     .atZero = [this] { layerClose(); }})
        .node.at(160, top - 100)
        .z(10);
    const auto hoard = page.picture("wjbz_jbd.png").at(w / 2, top - 220).z(1);
    perform(hoard.skeleton("spine_tx_treasure_glow").centred(), "", "breath");
    page.label("Endless_treasure", treasureText(176, 0xFFE839FF, 10))
        .fit(w - 40, 0.5f)
        .at(w / 2, top - 330)
        .z(2);
    page.label("free_rewards", treasureText(96, 0xFFF39AFF, 10)).fit(w - 40, 0.5f).at(w / 2, top - 410).z(2);
    m_list = page.group({w, 1480}).anchor(0.5f, 1).at(w / 2, top - 440).z(20);
}

// The current treasure is the top one, until the end of the chain comes into sight.
void PopupLayerActEndlessTreasure::makeTreasureList(int current) {
    m_list->stopAll();
    m_list->removeChildren();
    m_panels.clear();
    m_shownIndex = current;
    const int first = std::max(std::min(current, int(DataEndlessTreasure.treasure_list.size()) - kSlots), 0);
    for (int position = first; position < first + kSlots; ++position) {
        AwardPanel* panel = makeSinglePanel(position, position - first);
        if (!panel) break;
        panel->setPanelClaimed(position < current);
        panel->setPanelUnlock(position == current);
    }
}

AwardPanel* PopupLayerActEndlessTreasure::makeSinglePanel(int position, int slot) {
    const auto* treasure = treasures().getTreasure(position);
    if (!treasure) return nullptr;
    const Call claim = [this, position] { onClickBtnClaim(position); };
    return m_panels[position] = m_list.add(make<AwardPanel>(*treasure, position, claim)).at(slotPlace(slot));
}

// ---- claiming

// A purchase is covered by the store, which knows when it has ended.
void PopupLayerActEndlessTreasure::onClickBtnClaim(int position) {
    if (position != DataEndlessTreasure.cur_index) {
        m_panels.at(position)->shakeLock();
        AutoRemoveTipsLayer::show(translated("Claim_unlock"));
        return;
    }
    switch (treasures().tryClaim(position)) {
    case UserDataActivityEndlessTreasure::NoSuchTreasure:
        return showError(this, ExceptionState_Data);
    case UserDataActivityEndlessTreasure::NotSent:
        return showError(this, ExceptionState_Network);
    case UserDataActivityEndlessTreasure::Sent:
        return claim(this, {.request = RequestNet_EndlessTreasureClaim,
                            .reply = Msg_EndlessTreasure_ClaimSuccess,
                            .good = anyReply,
                            .spinnerAfter = 0.5f,
                            .failed = [this](ExceptionState state) { claimFailed(state); }});
    }
}

// A refusal may have told that the chain stands elsewhere.
void PopupLayerActEndlessTreasure::claimFailed(ExceptionState state) {
    if (m_shownIndex != DataEndlessTreasure.cur_index) makeTreasureList(DataEndlessTreasure.cur_index);
    showError(this, state);
}

// The screen locks itself: after a purchase the store takes the waiting layer away, whoever waits under it.
void PopupLayerActEndlessTreasure::claimSucceeded() {
    const int claimed = std::max(DataEndlessTreasure.cur_index, 0) - 1;
    if (m_shownIndex != claimed) makeTreasureList(claimed);
    m_shownIndex = kChanging;
    lockTouches(this);
    play(m_list, {0.01, [this, claimed] { showClaimEffect(claimed); }});
}

void PopupLayerActEndlessTreasure::showClaimEffect(int position) {
    if (!m_panels.contains(position)) return showUnlockEffect(position + 1);
    play(m_list, {m_panels[position]->showClaim(), [this, position] {
                      if (treasures().getTreasure(position + kSlots)) return showPanelsMove(position);
                      m_panels[position]->setPanelClaimed(true);
                      showUnlockEffect(position + 1);
                  }});
}

void PopupLayerActEndlessTreasure::showPanelsMove(int claimed) {
    AwardPanel* gone = m_panels.extract(claimed).mapped();
    gone->shrinkToTop();
    int slot = 0;
    for (const auto& [position, panel] : m_panels)
        panel->run(moveTo(AwardPanel::kMoveSeconds, slotPlace(slot++)));
    AwardPanel* coming = makeSinglePanel(claimed + kSlots, kSlots - 1);
    coming->setPanelClaimed(false);
    coming->growFromBottom();
    play(m_list, {AwardPanel::kMoveSeconds, [this, gone, claimed] {
                      gone->leaveParent();
                      showUnlockEffect(claimed + 1);
                  }});
}

void PopupLayerActEndlessTreasure::showUnlockEffect(int position) {
    const auto end = [this] {
        unlockTouches(this);
        makeTreasureList(DataEndlessTreasure.cur_index); // the list may have come anew meanwhile
    };
    if (!m_panels.contains(position)) return end();
    m_panels[position]->openLock();
    play(m_list, {1.5, end});
}

POPUP_MAKER(PopupLayerActEndlessTreasure)
