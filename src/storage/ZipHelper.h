#pragma once

#include <string>

namespace Common {

// Unpacks zip archives next to themselves.
class ZipHelper {
public:
    static ZipHelper* getInstance();

    static std::string basename(const std::string& path); // the folder part, without the separator

    // False at the first entry that fails; what was written until then stays. `lasting`: it waits until the
    // files are on the disk.
    bool decompressZip(const std::string& zipPath, const std::string& password, bool lasting = false);
};

} // namespace Common
