#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/bytes.h"

namespace engine {

// Reading by name along search paths, and safe writing. Look-ups are cached, misses too; what is
// written through this class is found at once. From any thread.
class Files {
public:
    // The package: a folder on the desktop, at first the current one; on the phone, a reader for the
    // files inside the app, which gives at most so many bytes from a file's start. Any thread may call it,
    // and it doesn't call Files.
    static void setPackageRoot(std::string folder);
    using PackageReader = std::function<std::optional<Bytes>(const std::string& name, size_t most)>;
    static void setPackageReader(PackageReader reader);

    // At first a folder of the user's that bears the program's name.
    static void setWritablePath(std::string folder);
    static std::string writablePath(); // ends in "/"; is not searched

    static void addSearchPath(std::string folder); // after the package root and those added before
    static std::vector<std::string> searchPaths();

    static std::string fullPath(std::string_view name); // "" when there is none; absolute names as they are
    static std::string readText(std::string_view name); // "" when missing
    static std::optional<Bytes> readBytes(std::string_view name, size_t most = SIZE_MAX); // from its start

    static bool exists(std::string_view name);
    static bool isFolder(std::string_view path);
    static int64_t size(std::string_view name);                    // -1 when missing
    static std::vector<std::string> list(std::string_view folder); // names in byte order

    static bool makeFolders(std::string_view path);
    static bool remove(std::string_view path); // file or whole folder; a missing one is no error
    static bool rename(std::string_view from, std::string_view to);
    // The file holds either the old contents or all of the new ones, whatever happens meanwhile.
    static bool write(std::string_view path, std::string_view contents);
    static bool write(std::string_view path, const Bytes& contents);

    static void forget(std::string_view path); // somebody else wrote there

    struct Counters {
        int64_t reads = 0, writes = 0;
    };
    static Counters counters();
};

} // namespace engine
