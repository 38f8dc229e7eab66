/*
 * Passes posted messages to the registered receivers through one shared instance, unless a limit
 * holds the number back. Receivers are kept as bare pointers, so each must be removed before it is
 * destroyed.
 */
#include "board/messages/MsgDispatch.h"

#include <algorithm>

namespace {

constexpr int firstLimitedID = 1;
constexpr int lastLimitedID = 96;

} // namespace

MsgDispatch* MsgDispatch::getInstance() {
    static MsgDispatch dispatch;
    return &dispatch;
}

void MsgDispatch::destroyInstance() {
    // Only empties the instance; the static object lives on and can be used again.
    getInstance()->clearMsgReceive();
    getInstance()->clearMsgDispatchLimit();
}

void MsgDispatch::registMsgReceive(MsgDispatchDelegate* receiver) {
    // A second registration is ignored, so a receiver gets each message once.
    if (!receivers.find([&](const MsgDispatchDelegate* other) { return other == receiver; }))
        receivers.add(receiver);
}

void MsgDispatch::removeMsgReceive(MsgDispatchDelegate* receiver) {
    receivers.remove(receiver);
}

void MsgDispatch::clearMsgReceive() {
    receivers.removeIf([](const MsgDispatchDelegate*) { return true; });
}

void MsgDispatch::setMsgDispatchLimit(std::vector<MsgDispatchType> ids) {
    limit = std::move(ids);
}

void MsgDispatch::clearMsgDispatchLimit() {
    limit.clear();
}

void MsgDispatch::postMsg(int id, MsgBase* msg) {
    if (passes(id)) receivers.walk([&](MsgDispatchDelegate* receiver) { receiver->receiveMsg(id, msg); });
}

bool MsgDispatch::isMsgWanted(int id) const {
    return passes(id) && !receivers.empty();
}

bool MsgDispatch::passes(int id) const {
    // An empty limit lets everything pass. With a limit of 2 and 7, number 3 is dropped while 7
    // and 97 go through.
    if (limit.empty() || id < firstLimitedID || id > lastLimitedID) return true;
    return std::ranges::find(limit, id) != limit.end();
}
