#pragma once

#include <string>
#include <vector>

namespace Common {

// Files beside the engine's own look-up: the writable directory, and copying packaged resources there.
class FileOperation {
public:
    static bool SaveFile(const std::string& path, const std::string& text);
    static std::string GetStringFromFile(const std::string& path); // throws std::runtime_error when missing
    // The bytes of a resource; as in every std::string, a NUL follows them that the size does not count.
    static std::string getData(const std::string& path, bool asText);

    static bool isFileExistInWRDir(const char* relativePath);
    static bool isFileExistInWRDir(const std::string& path) { return isFileExistInWRDir(path.c_str()); }
    static std::string getPathInWRDir(std::string relativePath);
    static std::vector<std::string> getDirAllFiles(const std::string& folder);

    // Whether a download or an archive may put a file of this name into a folder, at first the writable
    // directory: not when the name is absolute or climbs out, and not where the game keeps its own data.
    static bool mayArrive(const std::string& name, const std::string& folder = getPathInWRDir(""));

    // Copies the packaged `folder`/`file` to the same place in the writable directory: whole or not at all.
    static bool copyData(const std::string& file, const std::string& folder);
};

} // namespace Common
