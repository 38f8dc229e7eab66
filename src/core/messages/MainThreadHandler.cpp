/*
 * Queues tasks and runs them from a per-frame callback, which is registered when a task arrives
 * and dropped once the queue is empty.
 */
#include "core/messages/MainThreadHandler.h"

#include <utility>

#include "base/timers.h"

namespace {

constexpr double kTaskInterval = 0.1;

} // namespace

void MainThreadHandler::newTask(const std::function<void()>& work, std::string argument,
                                std::function<void(std::string)> done) {
    m_tasks.push_back({work, std::move(done), std::move(argument)});
    starTask();
}

void MainThreadHandler::starTask() {
    if (m_scheduled) return;
    engine::Timers::everyFrame(this, [this](float dt) { update(dt); });
    m_scheduled = true;
}

void MainThreadHandler::stopTask() {
    if (!m_scheduled) return;
    engine::Timers::stopEveryFrame(this);
    m_scheduled = false;
}

void MainThreadHandler::update(float dt) {
    m_time += dt;
    if (m_time < kTaskInterval) return;
    // Starts again from zero, so time beyond the interval is not carried over and a long frame
    // still runs one task.
    m_time = 0;
    if (!m_tasks.empty()) {
        // It stays in the queue while it runs, so that a task queued meanwhile finds the queue busy.
        const TaskData& task = m_tasks.front();
        if (task.work) task.work();
        // The reference stays valid if the task queues another, since a deque's push_back moves no
        // elements.
        if (task.done) task.done(task.argument);
        m_tasks.pop_front();
    }
    if (m_tasks.empty()) stopTask();
}
