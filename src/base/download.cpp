#include "base/download.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <deque>
#include <filesystem>
#include <memory>
#include <mutex>
#include <set>
#include <unistd.h>

#include "base/files.h"
#include "base/frame.h"
#include "base/transfer.h"

namespace engine {

namespace {

constexpr size_t kAtOnce = 10;
constexpr int kSilentSeconds = 8, kWholeSeconds = 1200;
constexpr int64_t kMostBytes = 256 << 20;

// One file on its way. The body goes to a file beside the target, which takes the target's name at
// the end.
class Download : public std::enable_shared_from_this<Download> {
public:
    Download(Downloader::Job job, Downloader::Events events)
        : m_job(std::move(job))
        , m_events(std::move(events)) {}
    ~Download() { closeFile(); }

    const std::string& path() const { return m_job.path; }

    void start(std::function<void()> afterwards) {
        auto self = shared_from_this();
        Files::makeFolders(std::filesystem::path(m_job.path).parent_path().string());
        m_file = std::fopen(partPath().c_str(), "wb");

        auto transfer = std::make_unique<Transfer>();
        transfer->request.url = m_job.url;
        transfer->connectSeconds = kSilentSeconds;
        transfer->silentSeconds = kSilentSeconds;
        transfer->wholeSeconds = kWholeSeconds;
        transfer->mostBytes = kMostBytes;
        transfer->receive = [self](std::string_view piece) { return self->write(piece); };
        transfer->progress = [self](int64_t received, int64_t total) { self->tellProgress(received, total); };
        transfer->complete = [self] { return self->store(); };
        transfer->done = [self, afterwards = std::move(afterwards)](int status, const std::string& error) {
            self->finish(status, error);
            afterwards();
        };
        startTransfer(std::move(transfer));
    }

private:
    std::string partPath() const { return m_job.path + ".tmp"; }

    bool write(std::string_view piece) {
        return m_file && std::fwrite(piece.data(), 1, piece.size(), m_file) == piece.size();
    }

    // Before the file takes its name, or a power failure could leave the name without the contents. The disk
    // may take its time, which no frame has.
    bool store() { return m_file && std::fflush(m_file) == 0 && fsync(fileno(m_file)) == 0; }

    bool closeFile() { return m_file && std::fclose(std::exchange(m_file, nullptr)) == 0; }

    // The network thread reports much more often than a frame can show: one report waits at a time.
    void tellProgress(int64_t received, int64_t total) {
        m_total = total;
        if (m_received.exchange(received) == received || m_reporting.exchange(true)) return;
        post([self = shared_from_this()] {
            self->m_reporting = false;
            self->report();
        });
    }

    void report() {
        const int64_t received = m_received;
        if (m_ended || received == m_reported) return;
        m_reported = received;
        if (m_events.progress) m_events.progress(m_job, received, m_total);
    }

    void finish(int status, const std::string& error) {
        std::string reason = error;
        if (status >= 400) reason = "HTTP status " + std::to_string(status);
        const bool written = closeFile();
        if (reason.empty() && !(written && Files::rename(partPath(), m_job.path)))
            reason = "the file could not be written";
        if (reason.empty()) report();
        m_ended = true;
        if (reason.empty()) {
            if (m_events.success) m_events.success(m_job);
            return;
        }
        Files::remove(partPath());
        if (m_events.error) m_events.error(m_job, reason);
    }

    const Downloader::Job m_job;
    const Downloader::Events m_events;
    std::FILE* m_file = nullptr;
    std::atomic<int64_t> m_received = 0, m_total = 0;
    std::atomic<bool> m_reporting = false;
    int64_t m_reported = 0; // game thread, like m_ended
    bool m_ended = false;
};

// Lets ten run at once, and never two that write the same file.
class Queue {
public:
    static Queue& instance() {
        static auto* queue = new Queue(); // outlives the threads that ask for downloads
        return *queue;
    }

    void add(std::shared_ptr<Download> download) {
        {
            std::lock_guard lock(m_mutex);
            m_waiting.push_back(std::move(download));
        }
        startNext();
    }

private:
    void startNext() {
        while (auto download = takeNext())
            download->start([this, path = download->path()] {
                {
                    std::lock_guard lock(m_mutex);
                    m_running.erase(path);
                }
                startNext();
            });
    }

    std::shared_ptr<Download> takeNext() {
        std::lock_guard lock(m_mutex);
        if (m_running.size() >= kAtOnce) return nullptr;
        auto next =
            std::ranges::find_if(m_waiting, [&](const auto& d) { return !m_running.contains(d->path()); });
        if (next == m_waiting.end()) return nullptr;
        auto download = std::move(*next);
        m_waiting.erase(next);
        m_running.insert(download->path());
        return download;
    }

    std::mutex m_mutex;
    std::deque<std::shared_ptr<Download>> m_waiting;
    std::set<std::string> m_running; // by path
};

} // namespace

void Downloader::start(Job job, Events events) {
    Queue::instance().add(std::make_shared<Download>(std::move(job), std::move(events)));
}

} // namespace engine
