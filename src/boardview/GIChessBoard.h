#pragma once

#include "boardview/BoardShow.h"

// The view of what happens to the board as a whole: swaps, shuffles, pieces that are given an effect
// (GIChessBoard.cpp), and what a turn has earned (GIChessBoardFeedback.cpp).
class GIChessBoard : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override;
    static void prepareShouts();

private:
    static void handlePiecesSwap(const MsgSwapPieces& swap);
    static void handlePiecesSwapBeObstruct(const MsgPiecesSwapBeObstruct& refusal);
    static void handleTransmitOver(ObjectId copy);
    static void handleStepToEffect(const Pieces* piece);
    static void handleShuffle(const MsgShuffle& shuffle);
    void handleRandomChangeToEffectPieces(const MsgRandomChangeToEffectPieces& change);
    bool tryFlyInFromGift(PiecesSprite* sprite);

    static void handleScoreUpdate(const MsgScoreUpdate& update);
    static void handleMissionComplete(const MsgMissionUpdate& update);
    static void handleEncourage(int combo);
};
