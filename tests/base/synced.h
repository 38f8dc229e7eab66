#pragma once

#include <mutex>
#include <set>
#include <string>

#include <sys/stat.h>
#include <sys/syscall.h>
#include <unistd.h>

// Notes which files were brought to the disk. It stands in for the system's function, so one file of a test
// program includes it.
namespace synced {

inline std::mutex lock;
inline std::set<ino_t> files;

inline bool has(const std::string& path) {
    const std::lock_guard guard(lock);
    struct stat state{};
    return stat(path.c_str(), &state) == 0 && files.contains(state.st_ino);
}

} // namespace synced

extern "C" int fsync(int file) {
    struct stat state{};
    if (fstat(file, &state) == 0) {
        const std::lock_guard guard(synced::lock);
        synced::files.insert(state.st_ino);
    }
    return static_cast<int>(syscall(SYS_fsync, file));
}
