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
    // The last archive that failed may be good: its files could not be written.
    bool diskRefused() const { return m_diskRefused; }

private:
    bool m_diskRefused = false;
};

} // namespace Common
