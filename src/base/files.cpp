#include "base/files.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>

#include "base/log.h"

namespace engine {

namespace fs = std::filesystem;

namespace {

// Stands before the names of files that only the package reader can open.
constexpr std::string_view kPackaged = "package:";

struct Places {
    std::mutex lock;
    std::string packageRoot = "./";
    Files::PackageReader packageReader;
    std::string writable;
    std::vector<std::string> searchPaths;
    std::unordered_map<std::string, std::string> found; // name to full path, "" for a miss
};

Places& places() {
    static Places& all = *new Places;
    return all;
}

std::atomic<int64_t> reads = 0, writes = 0;

std::string asFolder(std::string path) {
    if (path.empty() || path.back() != '/') path += '/';
    return path;
}

// One spelling for each name, so that the cache knows it again.
std::string plainName(std::string_view name) {
    const bool odd = name.starts_with("./") || name.find("//") != std::string_view::npos ||
                     name.find("/./") != std::string_view::npos || name.find("..") != std::string_view::npos;
    return odd ? fs::path(name).lexically_normal().string() : std::string(name);
}

bool isAbsolute(std::string_view name) {
    return name.starts_with('/') || name.starts_with(kPackaged);
}

bool isFile(const std::string& path) {
    struct stat state{};
    return stat(path.c_str(), &state) == 0 && S_ISREG(state.st_mode);
}

// The folders to look in, in order; relative ones lie in the package.
std::vector<std::string> roots(const Places& all) {
    std::vector<std::string> folders = {all.packageRoot};
    for (const std::string& path : all.searchPaths)
        folders.push_back(isAbsolute(path) ? path : all.packageRoot + path);
    return folders;
}

std::string lookUp(const Places& all, const std::string& name) {
    for (const std::string& root : roots(all))
        if (isFile(root + name)) return root + name;
    if (!all.packageReader) return "";
    if (all.packageReader(name, 0)) return std::string(kPackaged) + name;
    for (const std::string& path : all.searchPaths)
        if (!isAbsolute(path) && all.packageReader(path + name, 0))
            return std::string(kPackaged) + path + name;
    return "";
}

std::optional<Bytes> readPackaged(std::string_view path, size_t most = SIZE_MAX) {
    Files::PackageReader reader;
    {
        const std::lock_guard guard(places().lock);
        reader = places().packageReader;
    }
    return reader ? reader(std::string(path.substr(kPackaged.size())), most) : std::nullopt;
}

template <class Contents>
std::optional<Contents> readFile(std::string_view name, size_t most = SIZE_MAX) {
    const std::string path = Files::fullPath(name);
    if (path.empty()) return std::nullopt;
    ++reads;
    if (path.starts_with(kPackaged)) {
        const auto bytes = readPackaged(path, most);
        return bytes ? std::optional<Contents>(std::in_place, bytes->begin(), bytes->end()) : std::nullopt;
    }
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0) return std::nullopt;
    struct stat state{};
    Contents contents;
    if (fstat(file, &state) == 0 && S_ISREG(state.st_mode))
        contents.resize(std::min(static_cast<size_t>(state.st_size), most));
    size_t have = 0;
    ssize_t part = 0;
    while (have < contents.size() && (part = read(file, contents.data() + have, contents.size() - have)) > 0)
        have += static_cast<size_t>(part);
    close(file);
    if (part < 0 || !S_ISREG(state.st_mode)) return std::nullopt;
    contents.resize(have);
    return contents;
}

bool writeAll(int file, std::string_view contents) {
    while (!contents.empty()) {
        const ssize_t part = ::write(file, contents.data(), contents.size());
        if (part < 0 && errno == EINTR) continue;
        if (part <= 0) return false;
        contents.remove_prefix(static_cast<size_t>(part));
    }
    return true;
}

void syncFolderOf(const std::string& path) {
    const int folder = open(fs::path(path).parent_path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);
    close(folder);
}

std::string ownFolderOfUser() {
    const char* data = std::getenv("XDG_DATA_HOME");
    const char* home = std::getenv("HOME");
    const std::string base = data && *data   ? data
                             : home && *home ? std::string(home) + "/.local/share"
                                             : "/tmp";
    return base + "/" + program_invocation_short_name + "/";
}

bool failed(const char* what, std::string_view path, const char* why) {
    logLine("Files: cannot %s \"%.*s\": %s", what, static_cast<int>(path.size()), path.data(), why);
    return false;
}

} // namespace

void Files::setPackageRoot(std::string folder) {
    const std::lock_guard guard(places().lock);
    places().packageRoot = asFolder(std::move(folder));
    places().found.clear();
}

void Files::setPackageReader(PackageReader reader) {
    const std::lock_guard guard(places().lock);
    places().packageReader = std::move(reader);
    places().found.clear();
}

void Files::setWritablePath(std::string folder) {
    folder = asFolder(std::move(folder));
    makeFolders(folder);
    const std::lock_guard guard(places().lock);
    places().writable = std::move(folder);
}

std::string Files::writablePath() {
    {
        const std::lock_guard guard(places().lock);
        if (!places().writable.empty()) return places().writable;
    }
    std::string folder = ownFolderOfUser();
    setWritablePath(folder);
    return folder;
}

void Files::addSearchPath(std::string folder) {
    folder = asFolder(std::move(folder));
    const std::lock_guard guard(places().lock);
    std::vector<std::string>& paths = places().searchPaths;
    if (std::find(paths.begin(), paths.end(), folder) != paths.end()) return;
    paths.push_back(std::move(folder));
    places().found.clear();
}

std::vector<std::string> Files::searchPaths() {
    const std::lock_guard guard(places().lock);
    return places().searchPaths;
}

std::string Files::fullPath(std::string_view name) {
    if (name.empty() || isAbsolute(name)) return std::string(name);
    const std::string plain = plainName(name);
    const std::lock_guard guard(places().lock);
    Places& all = places();
    const auto known = all.found.find(plain);
    if (known != all.found.end()) return known->second;
    return all.found[plain] = lookUp(all, plain);
}

std::string Files::readText(std::string_view name) {
    return readFile<std::string>(name).value_or("");
}

std::optional<Bytes> Files::readBytes(std::string_view name, size_t most) {
    return readFile<Bytes>(name, most);
}

bool Files::exists(std::string_view name) {
    const std::string path = fullPath(name);
    return path.starts_with(kPackaged) || (!path.empty() && isFile(path));
}

bool Files::isFolder(std::string_view path) {
    std::error_code error;
    if (path.starts_with('/')) return fs::is_directory(path, error);
    std::vector<std::string> folders;
    {
        const std::lock_guard guard(places().lock);
        folders = roots(places());
    }
    return std::any_of(folders.begin(), folders.end(), [&](const std::string& root) {
        return fs::is_directory(root + std::string(path), error);
    });
}

int64_t Files::size(std::string_view name) {
    const std::string path = fullPath(name);
    if (path.starts_with(kPackaged)) {
        const auto bytes = readPackaged(path);
        return bytes ? static_cast<int64_t>(bytes->size()) : -1;
    }
    struct stat state{};
    return !path.empty() && stat(path.c_str(), &state) == 0 ? state.st_size : -1;
}

std::vector<std::string> Files::list(std::string_view folder) {
    std::vector<std::string> folders = {std::string(folder)};
    if (!folder.starts_with('/')) {
        const std::lock_guard guard(places().lock);
        folders = roots(places());
        for (std::string& root : folders)
            root += folder;
    }
    std::vector<std::string> names;
    for (const std::string& path : folders) {
        std::error_code error;
        for (fs::directory_iterator entry(path, error), end; !error && entry != end; entry.increment(error))
            names.push_back(entry->path().filename().string());
    }
    std::sort(names.begin(), names.end());
    names.erase(std::unique(names.begin(), names.end()), names.end());
    return names;
}

bool Files::makeFolders(std::string_view path) {
    std::error_code error;
    fs::create_directories(path, error);
    return !error || failed("make the folder", path, error.message().c_str());
}

bool Files::remove(std::string_view path) {
    std::error_code error;
    fs::remove_all(path, error);
    forget(path);
    return !error || failed("remove", path, error.message().c_str());
}

bool Files::rename(std::string_view from, std::string_view to) {
    std::error_code error;
    fs::rename(from, to, error);
    forget(from);
    forget(to);
    return !error || failed("rename", from, error.message().c_str());
}

bool Files::write(std::string_view path, std::string_view contents) {
    static std::atomic<unsigned> count = 0;
    const std::string target(path);
    const std::string fresh = target + ".new" + std::to_string(++count);
    const int file = open(fresh.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) return failed("write", path, std::strerror(errno));
    ++writes;
    bool done = writeAll(file, contents) && fsync(file) == 0;
    done = close(file) == 0 && done;
    done = done && std::rename(fresh.c_str(), target.c_str()) == 0;
    if (!done) {
        const int reason = errno;
        unlink(fresh.c_str());
        return failed("write", path, std::strerror(reason));
    }
    syncFolderOf(target);
    forget(path);
    return true;
}

bool Files::write(std::string_view path, const Bytes& contents) {
    return write(path, std::string_view(reinterpret_cast<const char*>(contents.data()), contents.size()));
}

// A name may lead to this path through any root, and a folder holds many names.
void Files::forget(std::string_view path) {
    const std::string plain = plainName(path);
    const std::lock_guard guard(places().lock);
    Places& all = places();
    for (const std::string& root : roots(all)) {
        const std::string start = plainName(root);
        if (plain.starts_with(start)) all.found.erase(plain.substr(start.size()));
    }
    all.found.erase(plain);
    const std::string inside = asFolder(plain);
    std::erase_if(all.found, [&](const auto& entry) { return entry.second.starts_with(inside); });
}

Files::Counters Files::counters() {
    return {reads, writes};
}

} // namespace engine
