#pragma once

#include <vector>

#include "boardview/ItemShow.h"

// Shows pieces that match: they vanish or gather into a special, specials fire, and two that were swapped
// into each other go off together.
class GIPiecesMatch : public GIItemBase {
public:
    void receiveMsg(int id, MsgBase* msg) override;

private:
    // --- Matches and single specials (GIPiecesMatch.cpp) ---

    static void handleNormalMatchChain(const MsgPiecesNormalMatch& msg);
    static void handleNormalMatchShowWithCombie(const MatchChain& chain);
    static void animateNoneEffectPieces(const Pieces* piece);
    static void handleHorizontalMatch(const MsgHorizontalMatch& msg);
    static void handleVerticalMatch(const MsgVerticalMatch& msg);
    static void handleBombMatch(const MsgBombMatch& msg);

    // --- The colour piece, and combinations (GIPiecesMatchCombinations.cpp) ---

    static void handleColorMatch(const MsgColorMatch& msg);
    static void handleColorMatchInProcess(const MsgColorMatchInProcess& msg);
    static void handleColorMatchEnd(const MsgColorMatchEnd& msg);
    static void handleLineWithLineMatch(const MsgLineWithLineMatch& msg);
    static void handleBombWithLineMatch(const MsgBombWithLineMatch& msg);
    static void handleBombWithBombMatch(const MsgBombWithBombMatch& msg);
    static void handleColorWithNormalEffectMatch(const MsgColorWithNormalEffectMatch& msg);
    static void handleColorWithNormalEffectMatchInProcess(const MsgColorWithNormalEffectMatchInProcess& msg);
    static void handleColorWithColorMatch(const MsgColorWithColorMatch& msg);
};
