#include "level/elements/RocketShellControl.h"

#include "board/config/Tuning.h"
#include "board/items/Items.h"
#include "board/match/MatchControl.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"
#include "level/GameDirector.h"

#include <algorithm>

namespace {

constexpr int LevelAfterLaunch = 3;

} // namespace

void RocketShellControl::update(float dt) {
    for (BlockBase* block : m_pool->getElementList(EleRocketShell)) {
        auto* shell = static_cast<ItemRocketShell*>(block);
        if (shell->getRocketShellState() == EleRSReady || shell->decreaseCDTime(dt)) continue;
        if (shell->getRocketShellState() == EleRSLaunching) {
            strikeLuanch(shell);
            shell->setRocketShellState(EleRSRecharging);
            shell->setCutDownTime(Cof_RocketShellRecoverTime);
        } else {
            shell->setItemLevel(LevelAfterLaunch);
            shell->setRocketShellState(EleRSReady);
        }
    }
}

bool RocketShellControl::handleComplete() {
    return std::ranges::all_of(m_pool->getElementList(EleRocketShell), [](const BlockBase* shell) {
        return static_cast<const ItemRocketShell*>(shell)->getRocketShellState() == EleRSReady;
    });
}

void RocketShellControl::strikeLuanch(ItemRocketShell* shell) {
    MatchControl* matchControl = GameDirector::getInstance()->getMatchControl();
    if (!matchControl->takeObstacleStrike()) return;
    matchControl->eleStrikeMatch_RocketShell(shell);
    MsgStrikeLuanchRocketShell msg;
    msg.shell = shell;
    MsgDispatch::getInstance()->postMsg(msg);
}
