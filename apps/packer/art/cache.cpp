/*
 * Looks a description up as a file in a folder, and makes and stores the bytes only when that file
 * isn't there.
 */
#include "cache.h"

#include <unistd.h>

namespace fs = std::filesystem;

namespace art {

namespace {

std::string digest(const std::string& text) {
    return std::to_string(std::hash<std::string>{}(text)) + "-" + std::to_string(text.size());
}

} // namespace

Cache::Cache(fs::path folder)
    : m_folder(std::move(folder))
    , m_program(PAINTER_VERSION) {}

std::string Cache::get(const std::string& description, const std::function<std::string()>& make) {
    const fs::path file = m_folder / m_program / digest(description);
    // This lock covers just the lookup. Entries of a map never move, so the reference outlives it,
    // and slow work on different descriptions can overlap.
    std::unique_lock all(m_mutex);
    std::mutex& making = m_making[file];
    all.unlock();

    const std::lock_guard own(making);
    if (fs::exists(file)) return readFile(file);
    std::string bytes = make();
    ++m_made;
    const fs::path unfinished = file.string() + "." + std::to_string(getpid());
    writeFile(unfinished, bytes);
    fs::rename(unfinished, file); // others see all of it or nothing
    return bytes;
}

} // namespace art
