/*
 * Reads, writes, lists and copies files, mostly for the writable directory, and decides which
 * incoming names may be stored. No state is kept between calls. Failure comes back as false, an
 * empty result or, from one reader, an exception. A failed save also goes to Logger, whose dumps
 * are themselves saved here.
 */
#include "core/FileOperation.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <stdexcept>

#include "base/files.h"
#include "base/log.h"
#include "core/Logger.h"

namespace Common {

using engine::Files;
using engine::logLine;
namespace fs = std::filesystem;

namespace {

// How the names begin of what the game itself writes and relies on.
constexpr const char* kOwnFiles[] = {"data/sorbelmatch_save", "settings.", "manifest/", "MD5"};

} // namespace

bool FileOperation::SaveFile(const std::string& path, const std::string& text) {
    const bool written = Files::write(path, text);
    if (!written) Logger::log_error("FileOperation::SaveFile:fopen failed to open %s!", path.c_str());
    return written;
}

std::string FileOperation::GetStringFromFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    if (!file) throw std::runtime_error("Load File Error");
    return {std::istreambuf_iterator<char>(file), {}};
}

// An empty path gives an empty string without a log line; an empty file is logged like an
// unreadable one.
std::string FileOperation::getData(const std::string& path, bool) {
    if (path.empty()) return {};
    std::string data = Files::readText(path);
    if (data.empty()) logLine("Get data from file(%s) failed!", path.c_str());
    return data;
}

bool FileOperation::isFileExistInWRDir(const char* relativePath) {
    return relativePath && std::ifstream(Files::writablePath() + relativePath).is_open();
}

std::string FileOperation::getPathInWRDir(std::string relativePath) {
    if (relativePath.starts_with('/')) relativePath.erase(0, 1);
    return Files::writablePath() + relativePath;
}

std::vector<std::string> FileOperation::getDirAllFiles(const std::string& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // With the error code passed in, a folder that can't be opened gives an empty list instead of
    // an exception.
    for (const auto& entry : fs::directory_iterator(folder, error)) {
        if (entry.is_regular_file(error)) names.push_back(entry.path().filename());
    }
    return names;
}

bool FileOperation::mayArrive(const std::string& name, const std::string& folder) {
    if (name.empty() || name[0] == '/' || name[0] == '\\' || name.find(':') != std::string::npos)
        return false;
    // The slashes at both ends let one search catch a climbing part anywhere: "a/.." becomes
    // "/a/../". The last one also makes a bare "manifest" match the "manifest/" entry.
    std::string path = "/" + name + "/";
    std::replace(path.begin(), path.end(), '\\', '/');
    if (path.find("/../") != std::string::npos) return false;

    // Both sides are normalised because joining can double a slash, and the prefix test compares
    // plain characters.
    const auto plain = [](const std::string& path) { return fs::path(path).lexically_normal().string(); };
    const std::string target = plain(folder + path);
    return std::ranges::none_of(
        kOwnFiles, [&](const char* own) { return target.starts_with(plain(getPathInWRDir(own))); });
}

bool FileOperation::copyData(const std::string& file, const std::string& folder) {
    const auto bytes = Files::readBytes(folder + "/" + file);
    const std::string target = Files::writablePath() + folder;
    // The folder is made only once there are bytes for it; an empty resource counts as a failure.
    const bool copied =
        bytes && !bytes->empty() && Files::makeFolders(target) && Files::write(target + "/" + file, *bytes);
    logLine("Copy %s to WRDir %s!", file.c_str(), copied ? "Compeleted" : "Failed");
    return copied;
}

} // namespace Common
