// The replay of new progress on the pass's main screen. First the bar of points runs all the way; then the
// track climbs level by level, and last the gold box fills. Only these two take a step as shown.

#include <algorithm>

#include "engine/particles.h"
#include "events/pass/screens/PopupLayerActSorbelPassMain.h"

using namespace ui;
using seasonpass::state;

namespace {

constexpr int kFastestKey = 6; // points a second; only those of the last win are replayed
constexpr float kRest = 0.1f;  // between two steps

StrDataSorbelPass& record = DataSorbelPass;

bool passesMilestone() {
    return std::ranges::any_of(record.tipsLevel,
                               [](int at) { return record.shownLevel <= at && at < record.level; }) ||
           std::ranges::any_of(record.tipsGold,
                               [](int at) { return record.shownGold < at && at <= record.gold; });
}

// Whether `value` is there. Without a speed it jumps, or the screen would stay locked for ever.
bool approach(float& value, int goal, int perSecond, float dt) {
    value = perSecond > 0 ? std::min(value + float(perSecond) * dt, float(goal)) : float(goal);
    return value >= float(goal);
}

Vec2 onScreen(const Node* node) {
    return node->parent()->toWorld(node->position());
}

} // namespace

void PopupLayerActSorbelPassMain::beginReplay() {
    m_keyLevel = record.shownLevel;
    m_keyValue = float(record.shownScore);
    m_boxValue = float(record.shownGold);
    m_showAwardsOnClose = passesMilestone();
    if (record.valid) {
        m_isGuiding = state().checkGuidance();
        state().recordGuidance();
    }
    refreshData();
}

void PopupLayerActSorbelPassMain::refreshData() {
    if (record.shownLevel == record.level && record.shownScore == record.score &&
        record.shownGold == record.gold)
        return endReplay();
    if (record.level == 0) return actJoin();
    if (m_keyLevel < record.level || m_keyValue != float(record.score) || m_boxValue < float(record.gold)) {
        m_animationMode = Animation::Key;
        return;
    }
    if (record.shownLevel < record.level) return actUpgrade(record.shownLevel + 1);

    record.shownScore = record.score;
    if (record.shownGold < record.gold) {
        m_boxValue = float(record.shownGold);
        m_animationMode = Animation::Box;
        return;
    }
    m_track->jumpToIndex(record.level);
    endReplay();
}

// A step that the pass refuses would be played again and again.
void PopupLayerActSorbelPassMain::showStep() {
    state().refresuOldDataStep() ? refreshData() : endReplay();
}

void PopupLayerActSorbelPassMain::endReplay() {
    endWait(this);
    if (m_isGuiding) guidance();
}

// The new player is shown all that there is to win, from the gold box up to the first row.
void PopupLayerActSorbelPassMain::actJoin() {
    m_track->jumpToPercent(100);
    play(this, {0.5, [this] { m_track->scrollToPercent(0, 2, false); }, 2.5, [this] { actUpgrade(1); }});
}

void PopupLayerActSorbelPassMain::actUpgrade(int level) {
    const auto times = m_track->actUpgrade(level);
    if (level == record.levelCount())
        play(this, {times.selectDelay, [this] { m_track->actSelectedBox(); },
                    times.endDelay - times.selectDelay, [this] { setBoxActivate(true); }});
    play(this, {times.endDelay, [this] { showStep(); }});
}

void PopupLayerActSorbelPassMain::update(float dt) {
    if (m_animationMode == Animation::Key) updateKey(dt);
    if (m_animationMode == Animation::Box) updateBox(dt);
}

void PopupLayerActSorbelPassMain::updateKey(float dt) {
    if (m_keyLevel < record.level) {
        const int full = needed(m_keyLevel);
        if (!fillKey(dt, full)) return;
        flashKey();
        ++m_keyLevel;
        m_keyValue = 0;
        play(this, {kRest, [this] { setKeyProgress(0, needed(m_keyLevel), m_keyLevel); },
                    [this] { refreshData(); }});
    } else if (m_boxValue < float(record.gold)) {
        if (fillKey(dt, record.levelScore)) finishGoldStep();
    } else if (fillKey(dt, record.score)) {
        play(this, {kRest, [this] { refreshData(); }});
    }
}

// One frame of the bar of points; true, and the end of the animation, when it is there.
bool PopupLayerActSorbelPassMain::fillKey(float dt, int upTo) {
    const int full = needed(m_keyLevel);
    const bool there = approach(m_keyValue, upTo, std::min(full, kFastestKey), dt);
    setKeyProgress(m_keyValue, full, m_keyLevel);
    if (there) m_animationMode = Animation::None;
    return there;
}

void PopupLayerActSorbelPassMain::flashKey() {
    perform(m_keyEffect.shown(true), "breath");
}

// One flight into the box stands for all the new gold.
void PopupLayerActSorbelPassMain::finishGoldStep() {
    flashKey();
    m_boxValue = float(record.gold);
    if (record.score != record.levelScore) m_keyValue = 0; // with the box full, the bar stays full too
    play(this, {0.3, [this] { setKeyProgress(m_keyValue, record.levelScore, m_keyLevel); }, 1,
                [this] { refreshData(); }});

    const Vec2 from = onScreen(m_goldBadge), to = onScreen(m_goldBox);
    const Vec2 over{0.3f * from.x + 0.7f * to.x, from.y + 200};
    play(self().particles("home_par03.plist").at(from).z(50),
         {bezierTo(0.5f, over, over, to), [this] { perform(m_goldBox, "click", "brearh"); }, 0.5,
          removeSelf()});
}

void PopupLayerActSorbelPassMain::updateBox(float dt) {
    const bool there = approach(m_boxValue, record.gold, record.levelGold, dt);
    setBoxProgress(m_boxValue);
    if (!there) return;
    m_animationMode = Animation::None;
    play(this, {kRest, [this] { showStep(); }});
}
