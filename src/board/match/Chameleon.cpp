/*
 * Recolours the chameleons of the match zone and announces them. picesChameleon picks the rule by
 * Cof_ChameleonType, the rule sets the colours and lists the pieces, and the list goes out in one
 * message. The result tells whether there was a chameleon at all. The pieces are recoloured one
 * after another, so a later one already meets the new colours of those before it.
 */
#include "board/config/Tuning.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

#include <array>

// Chameleons change their colour once a turn, by one of two rules.

namespace {

constexpr int ColorAttempts = 1000; // beyond this the level has no other colour to offer

// The chameleons that change, from the top row down.
template <class Change>
void eachChameleon(const MatchDataPool& pool, Change change) {
    for (int row = MZ_EndRow; row >= MZ_StartRow; --row)
        for (int column = MZ_StartColumn; column <= MZ_EndColumn; ++column) {
            Pieces* piece = pool.getPiecesWithPos(column, row);
            if (piece && piece->getPiecesEffectType() == EffectChameleon &&
                pool.isMatchValidAtColumnRow(column, row))
                change(piece);
        }
}

// Gives `present` back when no other colour turned up, so a caller must not count on a change.
PiecesType drawOtherKind(const MatchDataPool& pool, PiecesType present) {
    for (int i = 0; i < ColorAttempts; ++i) {
        const PiecesType kind = pool.randomGetPiecesType(false);
        if (kind == PiecesNone) break;
        if (kind != present) return kind;
    }
    return present;
}

} // namespace

bool MatchControl::picesChameleon() {
    MsgChameleonEffect msg;
    if (Cof_ChameleonType == 1)
        piecesChameleonType_1(msg.pieces);
    else
        piecesChameleonType_2(msg.pieces);
    if (msg.pieces.empty()) return false;
    if (Cof_ChameleonType == 1) setMatchBonus(0);
    MsgDispatch::getInstance()->postMsg(msg);
    return true;
}

// Back and forth between two colours.
void MatchControl::piecesChameleonType_1(std::vector<Pieces*>& changed) {
    eachChameleon(*m_pool, [&](Pieces* piece) {
        std::vector<PiecesType>& history = piece->colorHistory;
        if (history.empty()) history.push_back(piece->getPiecesType());
        // A piece that starts red and draws blue has the history red, blue. The next turn takes
        // the last but one, red, and the turn after that blue again.
        const PiecesType next =
            history.size() < 2 ? drawOtherKind(*m_pool, piece->getPiecesType()) : history[history.size() - 2];
        piece->setPiecesType(next);
        history.push_back(next);
        changed.push_back(piece);
    });
}

// Any other colour of the level, if possible one that makes no run.
void MatchControl::piecesChameleonType_2(std::vector<Pieces*>& changed) {
    eachChameleon(*m_pool, [&](Pieces* piece) {
        std::array<PiecesType, NormalPiecesTypeOrder.size()> candidates;
        int count = 0;
        for (const PiecesType kind : NormalPiecesTypeOrder)
            if (kind != PiecesBalloon && kind != piece->getPiecesType() && m_pool->enabledColors[kind])
                candidates[static_cast<size_t>(count++)] = kind;
        while (count > 0) {
            const auto drawn = candidates.begin() + MatchDataPool::RandomInt(0, count - 1);
            piece->setPiecesType(*drawn);
            if (!hasChainAtColumnRow(piece->getColumn(), piece->getRow())) break;
            // Draws without putting back: if the second of three makes a run, the third moves into
            // its place and count falls to 2. When all of them make a run, the last one tried
            // stays.
            std::copy(drawn + 1, candidates.begin() + count--, drawn);
        }
        changed.push_back(piece);
    });
}
