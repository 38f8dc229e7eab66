// The player's row glides up to a better rank, past the rows between, and the list scrolls along.

#include <algorithm>

#include "social/WorldRank.h"
#include "social/screens/RankList.h"

using namespace ui;

namespace {

constexpr float kLiftSeconds = 0.5f, kMakeWaySeconds = 0.2f, kLiftedScale = 1.08f;
constexpr int kLatestEndTag = 1;

} // namespace

float RankList::scrollOf(int rank) const {
    const int row = rank >= 1 && rank <= length() ? rank : 1;
    const float view = contentSize().height, span = std::max(kCellHeight * float(length()) - view, 0.0f);
    // In a view 1339 high with 20 rows, rank 10 gives 2052 - 669.5 = 1382.5. Rank 1 would give a
    // negative value and is held at 0, so the ends of the list never leave the edges.
    return std::clamp(kCellHeight * (float(row) - 0.5f) - view / 2, 0.0f, span);
}

void RankList::jumpToOrder(int rank) {
    stopScrolling();
    setOffset({0, lowestOffset().y + scrollOf(rank)});
    for (RankRow* row : m_cellPool)
        row->setTag(kNoTag);
}

void RankList::scrollBetweenOrder(int from, int to) {
    // Only a better, smaller rank is animated.
    if (to >= from) return;
    m_movingCell = rowAt(from - 1);
    if (!m_movingCell) return endClimb();
    setTouchEnabled(false);
    // Longer climbs run faster up to a limit: 5 ranks go at 1400, and from 11 ranks on it is 2000.
    const float speed = float(std::min((from - to) * 100 + 900, 2000)); // units a second
    const float way = kCellHeight * float(from - to);
    const auto scroll = [=, this] {
        // Near the ends scrollOf() is clamped, so the list may scroll less than the row travels.
        // Dividing by the same speed keeps the two together while both move.
        scrollTo({0, lowestOffset().y + scrollOf(to)}, (scrollOf(from) - scrollOf(to)) / speed, false);
    };
    m_movingCell->setZ(1);
    play(m_movingCell, {scaleTo(kLiftSeconds, kLiftedScale), scroll, moveBy(way / speed, {0, way})});
    // After a very late frame the next row to pass may be out of view, and the climb would never end.
    play(this, {kLiftSeconds + way / speed + kMakeWaySeconds, [this] { endClimb(); }})->setTag(kLatestEndTag);
}

void RankList::updateMyRank() {
    if (!m_movingCell) return;
    const int index = m_movingCell->tag();
    if (index + 1 == targetRank()) return endClimb();
    RankRow* above = rowAt(index - 1);
    if (!above || m_movingCell->position().y < above->position().y - kCellHeight / 2) return;
    // The two rows swap indices as soon as the climber is within half a row of the one above: from
    // index 9 it takes 8 and shows rank 9, and the other takes 9 and shows 10.
    m_movingCell->setTag(index - 1);
    m_movingCell->refreshOrder(index);
    m_myBanner->refreshOrder(index);
    above->setTag(index);
    above->refreshOrder(index + 1);
    above->run(moveBy(kMakeWaySeconds, {0, -kCellHeight}));
}

void RankList::endClimb() {
    // The climb can end by reaching its rank or by the timer, so the timer is stopped first to
    // keep it from ending twice.
    stop(kLatestEndTag);
    WorldRank::moveToTarget(m_page);
    RankRow* row = std::exchange(m_movingCell, nullptr);
    if (row) Ui{row}.z(0)->run(scaleTo(kLiftSeconds, 1));
    // If the row is missing or stopped short of the rank, the list jumps there instead.
    if (!row || row->tag() + 1 != myRank()) {
        jumpToOrder(myRank());
        updateMyBannder();
    }
    play(this, {kLiftSeconds, [this] { setTouchEnabled(true); }});
}
