#pragma once

#include "base/walk_list.h"

#include <vector>

enum MsgDispatchType : int; // board/messages/BoardMessages.h

// Base of the board messages. A message lives on its poster's stack and is gone after the post.
struct MsgBase {
    MsgBase() = default;
    explicit MsgBase(int type, void* about = nullptr)
        : msgType(type)
        , data(about) {}
    virtual ~MsgBase() = default;

    int msgType = 0; // a MsgDispatchType
    void* data = nullptr;
};

class MsgDispatchDelegate {
public:
    virtual void receiveMsg(int id, MsgBase* msg) = 0;

protected:
    ~MsgDispatchDelegate() = default;
};

// How the board tells its views what happens: each message is delivered at once, and in order.
class MsgDispatch {
public:
    static MsgDispatch* getInstance();
    static void destroyInstance();

    void registMsgReceive(MsgDispatchDelegate* receiver);
    void removeMsgReceive(MsgDispatchDelegate* receiver);
    void clearMsgReceive();

    // Of the ids 1 to 96, only these pass; an empty list lets all pass.
    void setMsgDispatchLimit(std::vector<MsgDispatchType> ids);
    void clearMsgDispatchLimit();

    void postMsg(int id, MsgBase* msg);
    void postMsg(MsgBase& msg) { postMsg(msg.msgType, &msg); }

    // Would a message with this id reach anybody? Saves building one for nobody.
    bool isMsgWanted(int id) const;

private:
    MsgDispatch() = default;
    bool passes(int id) const;

    std::vector<MsgDispatchType> limit;
    engine::WalkList<MsgDispatchDelegate*> receivers;
};
