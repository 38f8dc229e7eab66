/*
 * Passes a shell to the match engine and then posts its launch message; fire narrows the charger
 * to a rocket shell, relying on the constructor having bound this control to EleRocketShell.
 */
#include "level/elements/RocketShellControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "level/GameDirector.h"

RocketShellControl::RocketShellControl(MatchDataPool* pool)
    : ChargerControl(pool, EleRocketShell, 3, Cof_RocketShellRecoverTime) {}

void RocketShellControl::fire(ItemCharger* item) {
    strikeLuanch(static_cast<ItemRocketShell*>(item));
}

void RocketShellControl::strikeLuanch(ItemRocketShell* shell) {
    GameDirector::getInstance()->getMatchControl()->eleStrikeMatch_RocketShell(shell);
    MsgStrikeLuanchRocketShell msg;
    msg.shell = shell;
    MsgDispatch::getInstance()->postMsg(msg);
}
