#pragma once

#include <string>

namespace Common {

// Unpacks zip archives next to themselves.
class ZipHelper {
public:
    static ZipHelper* getInstance();

    static std::string basename(const std::string& path); // the folder part, without the separator

    // False at the first entry that fails; what was written until then stays.
    bool decompressZip(const std::string& zipPath, const std::string& password);
};

} // namespace Common
