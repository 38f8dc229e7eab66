/*
 * Ties a view to the board's messages: init registers it, and both cleanup and the destructor take
 * it off, so that no message reaches a dead view.
 */
#include "boardview/GIItemBase.h"

GIItemBase::~GIItemBase() {
    MsgDispatch::getInstance()->removeMsgReceive(this);
}

bool GIItemBase::init() {
    MsgDispatch::getInstance()->registMsgReceive(this);
    return true;
}

void GIItemBase::cleanup() {
    MsgDispatch::getInstance()->removeMsgReceive(this);
    Node::cleanup();
}
