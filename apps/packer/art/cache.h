#pragma once

#include <atomic>
#include <functional>
#include <mutex>

#include "script.h"

namespace art {

// Keeps what took long to make in a folder, by a description of it. Any number of threads and packers
// may share the folder, and it may be emptied between runs. A changed packer starts afresh.
class Cache {
public:
    explicit Cache(std::filesystem::path folder);

    std::string get(const std::string& description, const std::function<std::string()>& make);
    int made() const { return m_made; } // how often the folder didn't have it

private:
    const std::filesystem::path m_folder;
    const std::string m_program;
    std::mutex m_mutex;
    std::map<std::string, std::mutex> m_making; // equal things are made once, also by two threads
    std::atomic<int> m_made = 0;
};

} // namespace art
