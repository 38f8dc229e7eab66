/*
 * Sorts a swap by what its two pieces are, and works out from a chain's pieces where its score
 * shows and which balloon it aims at. The swap questions change nothing and answer false when a
 * piece they need is null. The chain keeps two results, the recorded cells and the score position,
 * while clearPiecesStatus ends its hold on the pieces.
 */
#include "board/model/Cells.h"

#include <algorithm>

namespace {

bool isColor(const Pieces* piece) {
    return piece && piece->getPiecesEffectType() == EffectColor;
}

} // namespace

bool MatchSwap::isSamePiecesType() const {
    const Pieces* first = firstPieces;
    const Pieces* second = secondPieces;
    return first && second && first->getPiecesType() == second->getPiecesType() &&
           first->getPiecesEffectType() == second->getPiecesEffectType();
}

bool MatchSwap::isBothEffectPiecesSwapMatch() const {
    const Pieces* first = firstPieces;
    const Pieces* second = secondPieces;
    return first && second && first->couldSwapMatchDirectly() && second->couldSwapMatchDirectly();
}

bool MatchSwap::isDoubleClickEffect() const {
    const Pieces* first = firstPieces;
    const Pieces* second = secondPieces;
    // A double click is a swap with just one side filled. With both sides empty, single is null
    // and the answer is false.
    if (first && second) return false;
    const Pieces* single = first ? first : second;
    return single && single->isNormalEffectPieces();
}

bool MatchSwap::isContainColorPieces() const {
    return isColor(firstPieces) || isColor(secondPieces);
}

bool MatchSwap::isColorEffectWithNormalEffect() const {
    const Pieces* first = firstPieces;
    const Pieces* second = secondPieces;
    if (!first || !second) return false;
    return (isColor(first) && second->isNormalEffectPieces()) ||
           (isColor(second) && first->isNormalEffectPieces());
}

bool MatchSwap::isColorEffectWithNormalPieces() const {
    const Pieces* first = firstPieces;
    const Pieces* second = secondPieces;
    if (!first || !second) return false;
    // isCouldNormalMatchType looks at the kind alone, so a bomb that kept its colour passes here
    // and in isColorEffectWithNormalEffect too.
    return (isColor(first) && second->isCouldNormalMatchType()) ||
           (isColor(second) && first->isCouldNormalMatchType());
}

bool MatchSwap::isColorEffectWithColorEffect() const {
    return isColor(firstPieces) && isColor(secondPieces);
}

bool MatchChain::isPiecesExist(const Pieces* piece) const {
    return std::ranges::find(piecesList, piece) != piecesList.end();
}

void MatchChain::recordPiecesPos() {
    piecesPosList.clear();
    for (const Pieces* piece : piecesList)
        piecesPosList.push_back(piece->getCell());
}

CoordinateInt MatchChain::getShowScorePos() {
    // Once found, the position is kept, so the score stays put even if the pieces move later.
    if (showScorePos.column != -1 && showScorePos.row != -1) return showScorePos;
    for (const Pieces* piece : piecesList) {
        const CoordinateInt cell = piece->getCell();
        // The highest row wins, then the leftmost column: from (4, 6), (2, 6) and (3, 5) it picks
        // (2, 6). An empty chain leaves the position as it was.
        const bool higher = cell.row > showScorePos.row;
        if (piece == piecesList.front() || higher ||
            (cell.row == showScorePos.row && cell.column < showScorePos.column))
            showScorePos = cell;
    }
    return showScorePos;
}

Pieces* MatchChain::getTargetBalloonPieces() const {
    if (getChainPiecesType() != PiecesBalloon) return nullptr;
    if (getCombineEffectPieces()) return getCombineEffectPieces();
    Pieces* nearest = nullptr; // to the lower left corner
    for (Pieces* piece : piecesList) {
        // A piece whose match has not begun is passed over, so the result can be null.
        if (piece->isMatchStateNone()) continue;
        if (piece->getCombineFirst()) return piece;
        // Column plus row measures the distance: (1, 4) with 5 beats (4, 2) with 6. On a tie the
        // earlier piece stays.
        if (!nearest || piece->getColumn() + piece->getRow() < nearest->getColumn() + nearest->getRow())
            nearest = piece;
    }
    return nearest;
}

bool MatchChain::existMovingPieces() const {
    return std::ranges::any_of(piecesList, [](const Pieces* piece) { return !piece->isDropStateNone(); });
}

void MatchChain::clearPiecesStatus() {
    // The marks are reset before the list is emptied, as the list is the way to the pieces. A
    // piece that survived would otherwise carry them into its next chain.
    for (Pieces* piece : piecesList) {
        piece->setMatchCompleteMission(false);
        piece->setMatchCompleteCurtainCollectID(0);
        piece->setChainMatchBeResist(false);
    }
    piecesList.clear();
}
