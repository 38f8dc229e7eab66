#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "engine/image.h"

namespace engine {

// Decodes pictures on threads of its own, several at a time, and gives them out in the order in which they
// were asked for. Few lie ready at once, however slowly they are taken.
class Decoder {
public:
    ~Decoder();

    struct Picture {
        std::string path;
        Ptr<Image> image; // premultiplied; null when the file is missing or broken
    };
    void ask(const std::string& path); // once for all who ask before it is taken
    std::optional<Picture> take();     // the next one, if it is ready
    std::optional<Picture> await();    // the next one, if any was asked for
    bool idle();

private:
    struct Job {
        Picture picture;
        bool ready = false;
    };
    void work();
    Picture takeFirst();

    std::mutex m_mutex;
    std::condition_variable m_wake, m_ready;
    std::deque<Job> m_jobs;
    size_t m_begun = 0; // the first of them, which threads have taken on
    std::vector<std::thread> m_threads;
    bool m_stopped = false;
};

} // namespace engine
