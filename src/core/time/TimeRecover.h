#pragma once

#include <map>

#include "base/ref.h"
#include "core/Singleton.h"

// One countdown. The fields are read by nobody but the registry.
struct TimeRecoverStr {
    double remaining; // seconds
    double lastTime;  // running time of the device at the last update
    int tag;
};

// Every countdown of the game, by id. They run on the device's running time, so they go on while
// the app is in the background and a changed wall clock does not touch them. Game thread only.
class TimeRecover : public engine::Ref {
public:
    static constexpr int kAccountTag = 999; // belongs to the account: a switch of accounts drops it

    static TimeRecover* getInstance();

    // Starts a countdown, or restarts the one that `id` names; writes the id back and returns it.
    // Ids begin at 1 and are never used twice; 0 means "no countdown".
    int addRecover(int& id, int seconds, int tag);
    int getRemainTime(int id) const; // whole seconds; 0 when there is none
    void removeRecover(int& id);     // sets the id to 0 when there was one
    void removeRecoverWithTag(int tag);

    void start();
    void stop();
    void update(float dt);

private:
    friend class Singleton<TimeRecover>;
    TimeRecover() = default;
    ~TimeRecover() override { stop(); }

    bool m_started = false;
    int m_lastId = 0;
    std::map<int, TimeRecoverStr> m_countdowns;
};
