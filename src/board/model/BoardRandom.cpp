// The part of the pool that draws: the board's random stream and the weighted choices from it. The order
// of the draws is behaviour: the same level, seed and moves give the same game.

#include "base/random.h"
#include "board/model/MatchDataPool.h"

#include <algorithm>

namespace {

// One stream for the whole program, not one per pool: a draw anywhere moves it on for all.
uint64_t streamState = 1102448343;
bool fixedSeed = false;

} // namespace

int MatchDataPool::Random() {
    streamState = streamState * 1103515245 + 12345;
    // Takes bits 16 to 30 of the new state, so results run from 0 to 32767.
    return static_cast<int>(streamState >> 16 & 0x7fff);
}

// Both ends can be drawn and may come in either order: RandomInt(5, 2) has 4 values, and a
// Random() of 7 gives 2 + 7 % 4 = 5. A draw is used up even when both ends are equal.
int MatchDataPool::RandomInt(int a, int b) {
    const auto [lowest, highest] = std::minmax(a, b);
    // Counted in 64 bits because the span between two ints may not fit in an int.
    const int64_t count = int64_t{highest} - lowest + 1;
    return lowest + static_cast<int>(Random() % count);
}

// The general generator serves the few draws that stay out of the stream; it starts from the same seed.
void MatchDataPool::setChessBoardSeed(uint64_t seed) {
    streamState = seed;
    engine::Random::seed(static_cast<uint32_t>(seed));
}

void MatchDataPool::setFixedSeed(bool fixed) {
    fixedSeed = fixed;
}

bool MatchDataPool::getFixedSeed() {
    return fixedSeed;
}

PiecesType MatchDataPool::randomGetPiecesType(bool useWeights) const {
    if (useWeights)
        for (const std::vector<int>& entry : colorWeights) {
            // The first number of an entry is compared with getMoveStep(), the rest are weights.
            // The first entry in the list that passes is the one drawn from, so their order
            // matters.
            if (entry.empty() || entry[0] > getMoveStep()) continue;
            int sum = 0;
            for (size_t i = 1; i < entry.size(); ++i)
                sum += entry[i];
            // With weights 10, 30 and 60, a drawn 35 passes 10 and stops at 40, which is the
            // second kind, yellow.
            const int drawn = RandomInt(1, sum);
            int reached = 0;
            for (size_t i = 1; i < entry.size() && i <= NormalPiecesTypeOrder.size(); ++i) {
                reached += entry[i];
                if (reached >= drawn) return NormalPiecesTypeOrder[i - 1];
            }
        }

    // Without a weighted result, the enabled kinds are equally likely. If none is enabled,
    // PiecesNone comes back and the stream does not move.
    std::array<PiecesType, NormalPiecesTypeOrder.size()> candidates;
    int count = 0;
    for (const PiecesType kind : NormalPiecesTypeOrder)
        if (enabledColors[kind]) candidates[static_cast<size_t>(count++)] = kind;
    return count == 0 ? PiecesNone : candidates[static_cast<size_t>(RandomInt(0, count - 1))];
}

int MatchDataPool::randomGetLevelWithConfig(const std::vector<std::pair<int, int>>& levels) const {
    // A single level is returned without a draw; drawing here would shift all later results.
    if (levels.size() == 1) return levels.front().first;
    int sum = 0;
    for (const auto& [level, weight] : levels)
        sum += weight;
    const int drawn = RandomInt(1, sum);
    int reached = 0;
    for (const auto& [level, weight] : levels) {
        reached += weight;
        if (reached >= drawn) return level;
    }
    return -1;
}

MissionTypeEnum MatchDataPool::randomGetMissionCollectType() const {
    const auto countIn = [](const std::map<int, int>& counts, int type) {
        const auto found = counts.find(type);
        return found == counts.end() ? 0 : found->second;
    };
    std::vector<MissionTypeEnum> candidates;
    for (const MissionTypeEnum type : {MissionCollectA, MissionCollectB}) {
        const bool asked = missionTargets.contains(type);
        // What already lies on the board counts as collected, so with a target of 10, 6 collected
        // and 4 on the board the type is no longer offered.
        if (asked &&
            countIn(missionCollected, type) + countIn(collectOnBoard, type) < countIn(missionTargets, type))
            candidates.push_back(type);
    }
    if (candidates.empty()) return MissionNone;
    return candidates[static_cast<size_t>(RandomInt(0, static_cast<int>(candidates.size()) - 1))];
}
