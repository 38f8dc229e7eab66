#include "level/elements/RocketShellControl.h"

#include "board/config/Tuning.h"
#include "board/items/TimedItems.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "level/GameDirector.h"

RocketShellControl::RocketShellControl(MatchDataPool* pool)
    : ChargerControl(pool, EleRocketShell, 3, Cof_RocketShellRecoverTime) {}

void RocketShellControl::fire(ItemCharger* item) {
    GameDirector::getInstance()->getMatchControl()->eleStrikeMatch_RocketShell(
        static_cast<ItemRocketShell*>(item));
    MsgStrikeLuanchRocketShell msg;
    msg.shell = item;
    MsgDispatch::getInstance()->postMsg(msg);
}
