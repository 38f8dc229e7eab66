#include "level/play/BoardText.h"

#include "board/model/MatchDataPool.h"

#include <cstdio>

namespace {

constexpr const char* PieceLetters = "?RYOBGP#12LWNSC";
constexpr const char* EffectMarks = " f|-o*cg";

std::string cellText(const MatchDataPool& pool, int column, int row) {
    if (!pool.getTile(column, row)) return "     ";
    std::string text = pool.isUnderCurtain(column, row) ? "~" : " ";
    const Pieces* piece = pool.getPiecesWithPos(column, row);
    text += piece ? PieceLetters[piece->getPiecesType()] : '.';
    text += piece ? EffectMarks[piece->getPiecesEffectType()] : ' ';
    const MatchItem* stack = pool.getItems(column, row);
    for (const ItemBase* item :
         {stack->getTopOrderItem(), stack->getPiecesOrderItem(), stack->getBottomOrderItem()})
        if (item) {
            char id[8];
            std::snprintf(id, sizeof id, "%2d", item->getElementType());
            return text + id;
        }
    return text + "  ";
}

} // namespace

std::string boardText(const MatchDataPool& pool) {
    std::string text;
    for (int row = S_EndRow; row >= S_StartRow; --row) {
        for (int column = S_StartColumn; column <= S_EndColumn; ++column)
            text += cellText(pool, column, row);
        text += '\n';
    }
    return text;
}

std::string progressText(const MatchDataPool& pool) {
    std::string text = pool.getMissionLimitType() == MissionLimitTime
                           ? std::to_string(static_cast<int>(pool.getRemainTime())) + " s left"
                           : std::to_string(pool.getRemainStep()) + " moves left";
    text += ", score " + std::to_string(pool.getCurrentScore());
    for (const auto& [mission, target] : pool.missionTargets) {
        const auto progress = pool.missionCollected.find(mission);
        const int reached = progress == pool.missionCollected.end() ? 0 : progress->second;
        text += ", mission " + std::to_string(mission) + ": " + std::to_string(reached) + " of " +
                std::to_string(target);
    }
    return text;
}
