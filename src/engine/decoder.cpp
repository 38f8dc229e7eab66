/*
 * Reads pictures on up to four threads that share one queue under one lock. A job keeps its place
 * in the queue while a thread works on it without the lock, and only a ready job at the front is
 * given out, which keeps the order of asking.
 */
#include "engine/decoder.h"

#include <algorithm>

#include <SDL_thread.h>

namespace engine {

namespace {
constexpr unsigned kMostThreads = 4;
constexpr size_t kMostBegun = 2 * kMostThreads;
} // namespace

Decoder::~Decoder() {
    {
        const std::lock_guard lock(m_mutex);
        m_stopped = true;
    }
    m_wake.notify_all();
    for (std::thread& thread : m_threads)
        thread.join();
}

void Decoder::ask(const std::string& path) {
    const std::lock_guard lock(m_mutex);
    if (std::ranges::any_of(m_jobs, [&](const Job& job) { return job.picture.path == path; })) return;
    m_jobs.push_back({.picture = {.path = path, .image = {}}});
    // The count of processors may be reported as 0, hence the lower bound of 1. Each new job
    // starts at most one more thread.
    const size_t threads = std::clamp(std::thread::hardware_concurrency(), 1u, kMostThreads);
    if (m_threads.size() < threads) m_threads.emplace_back([this] { work(); });
    m_wake.notify_one();
}

std::optional<Decoder::Picture> Decoder::take() {
    const std::lock_guard lock(m_mutex);
    if (m_jobs.empty() || !m_jobs.front().ready) return std::nullopt;
    return takeFirst();
}

std::optional<Decoder::Picture> Decoder::await() {
    std::unique_lock lock(m_mutex);
    if (m_jobs.empty()) return std::nullopt;
    m_ready.wait(lock, [this] { return m_jobs.front().ready; });
    return takeFirst();
}

bool Decoder::idle() {
    const std::lock_guard lock(m_mutex);
    return m_jobs.empty();
}

Decoder::Picture Decoder::takeFirst() {
    Picture picture = std::move(m_jobs.front().picture);
    m_jobs.pop_front();
    // The front job was among those begun, so one place is free for a waiting thread.
    --m_begun;
    m_wake.notify_one();
    return picture;
}

void Decoder::work() {
    std::unique_lock lock(m_mutex);
    while (true) {
        m_wake.wait(lock, [this] { return m_stopped || m_begun < std::min(m_jobs.size(), kMostBegun); });
        if (m_stopped) break;
        // The reference outlasts the unlocked part: a deque's other elements stay put when jobs
        // join at the back or leave the front, and this one cannot leave before it is ready.
        Job& job = m_jobs[m_begun++]; // stays in its place until it is ready
        lock.unlock();
        Ptr<Image> image = Image::read(job.picture.path);
        if (image) image->premultiply();
        lock.lock();
        job.picture.image = std::move(image);
        job.ready = true;
        m_ready.notify_one();
    }
    SDL_TLSCleanup(); // where the picture library keeps this thread's errors
}

} // namespace engine
