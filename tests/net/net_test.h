#pragma once

#include <algorithm>

#include "base/clock.h"
#include "core/Constants.h"
#include "gamedata/AppRecords.h"
#include "net/ServerDataManager.h"
#include "tests/rig/state_test.h"

// A phone whose app-wide messages are written down.
class NetTest : public StateTest, public dk::MessageObserver {
protected:
    NetTest() { dk::MessageCenter::getInstance()->addObserver(this, ""); }
    ~NetTest() override { dk::MessageCenter::getInstance()->removeObserver(this); }

    static ServerDataManager& net() { return *ServerDataManager::getInstance(); }

    // From now on the server says this to the kind, and books nothing.
    void answer(RequestNetEnum kind, std::string body, int status = 200) {
        server().setFault(kind, Fault::answers(std::move(body), status));
    }
    // One request of the kind, until this reply has been read.
    void exchange(RequestNetEnum kind, std::string body, Parameters parameters = {}) {
        server().setFault(kind, Fault::answers(std::move(body)).once());
        ASSERT_EQ(net().requestNetData(kind, &parameters), ServerDataManager::Sent);
        finish(kind);
    }
    void finish(RequestNetEnum kind) {
        ASSERT_TRUE(runUntil([kind] { return !net().existFixedTypeRequest(kind); }));
    }
    // The phone's clock is set; the server's goes on.
    void setClock(int64_t secondsAhead) {
        const int64_t ahead = secondsAhead * 1000;
        engine::Clock::shiftWall(ahead - std::exchange(m_aheadMs, ahead));
        carrier = [this, ahead](const std::string& path, const std::string& body) {
            engine::Clock::shiftWall(-ahead);
            const standin::Reply reply = server().handle(path, body);
            engine::Clock::shiftWall(ahead);
            return reply;
        };
    }
    int sent(RequestNetEnum kind) { return static_cast<int>(server().heard(kind).size()); }

    int posted(const char* name) const { return static_cast<int>(std::ranges::count(messages, name)); }
    // Keeps what the latest message of that name carries.
    template <class Data>
    void keepDataOf(const char* name, Data& kept) {
        m_keepers[name] = [&kept](const void* data) { kept = *static_cast<const Data*>(data); };
    }

    std::vector<std::string> messages;

private:
    int64_t m_aheadMs = 0;
    void handleMessage(std::string name, dk::MessageBase* message) override {
        if (m_keepers.contains(name)) m_keepers[name](message->data);
        messages.push_back(std::move(name));
    }

    std::map<std::string, std::function<void(const void*)>> m_keepers;
};
