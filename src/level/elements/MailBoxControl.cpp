/*
 * Closes the mailboxes in two steps: checkMailBoxClose marks them closed once the mission count
 * reaches its target, and update posts one message for them when the delay has run out. Until then
 * handleComplete is false.
 */
#include "level/elements/MailBoxControl.h"

#include "board/config/Tuning.h"
#include "board/items/LayeredBlockers.h"
#include "board/messages/BoardMessages.h"
#include "board/model/MatchDataPool.h"

void MailBoxControl::update(float dt) {
    if (m_closeStage != Stage::Closing) return;
    m_closeDelayTime -= dt;
    if (m_closeDelayTime > 0) return;
    MsgMailBoxClose msg;
    for (BlockBase* box : m_pool->getElementList(EleMailBox))
        msg.items.push_back(static_cast<ItemBase*>(box));
    MsgDispatch::getInstance()->postMsg(msg);
    m_closeStage = Stage::Closed;
}

void MailBoxControl::checkMailBoxClose() {
    const auto target = m_pool->missionTargets.find(MissionMailBox);
    if (m_closeStage != Stage::Open || target == m_pool->missionTargets.end() ||
        m_pool->missionCollected[MissionMailBox] < target->second)
        return;
    const auto& boxes = m_pool->getElementList(EleMailBox);
    // With no mailbox listed the stage stays Open, so a later call can still start the closing.
    if (boxes.empty()) return;
    for (BlockBase* box : boxes)
        static_cast<ItemMailBox*>(box)->setIsClosed(true);
    m_closeStage = Stage::Closing;
    m_closeDelayTime = Cof_Time_MailBox_DelayClose;
}
