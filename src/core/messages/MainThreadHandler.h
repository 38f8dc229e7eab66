#pragma once

#include <deque>
#include <functional>
#include <string>

#include "base/ref.h"
#include "core/Singleton.h"

// Spreads heavy work over the frames: one task at a time, in the order of arrival, at most one in a
// tenth of a second. Reached through Singleton<MainThreadHandler>::getInstance(); game thread only.
class MainThreadHandler : public engine::Ref {
public:
    struct TaskData {
        std::function<void()> work;
        std::function<void(std::string)> done; // called after the work, with the argument
        std::string argument;
    };

    // The argument names the task. Work and done may both be empty.
    void newTask(const std::function<void()>& work, std::string argument,
                 std::function<void(std::string)> done);

    void starTask();
    void stopTask();
    void update(float dt);

private:
    friend class Singleton<MainThreadHandler>;
    MainThreadHandler() = default;
    ~MainThreadHandler() override { stopTask(); }

    bool m_scheduled = false;
    float m_time = -1; // the first task of a process lets a whole second of frames pass
    std::deque<TaskData> m_tasks;
};
