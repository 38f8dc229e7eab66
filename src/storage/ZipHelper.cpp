#include "storage/ZipHelper.h"

#include <cstdio>
#include <memory>
#include <unistd.h>

#include <zip.h>

#include "base/files.h"
#include "core/FileOperation.h"
#include "core/Logger.h"

namespace Common {

namespace {

template <class... Args>
bool fail(const char* format, Args... args) {
    Logger::log_error(format, args...);
    return false;
}

constexpr int64_t kMostBytes = 128 << 20; // of all entries together, unpacked

struct Close {
    void operator()(zip_t* archive) const { zip_discard(archive); }
    void operator()(zip_file_t* entry) const { zip_fclose(entry); }
};
using Archive = std::unique_ptr<zip_t, Close>;
using Entry = std::unique_ptr<zip_file_t, Close>;

// The target is replaced whole or not at all, should the app be killed meanwhile.
bool extract(zip_t* archive, zip_uint64_t index, const char* name, const std::string& target,
             const std::string& password, bool lasting, int64_t& room, bool& diskRefused) {
    const Entry entry(password.empty() ? zip_fopen_index(archive, index, 0)
                                       : zip_fopen_index_encrypted(archive, index, 0, password.c_str()));
    if (!entry) return fail("ZipHelper : can not extract file %s", name);

    const std::string part = target + ".part";
    std::FILE* const file = std::fopen(part.c_str(), "wb");
    bool written = file != nullptr;
    char buffer[8192];
    zip_int64_t count = 0;
    while (written && (count = zip_fread(entry.get(), buffer, sizeof buffer)) > 0 && (room -= count) >= 0)
        written = std::fwrite(buffer, 1, size_t(count), file) == size_t(count);
    if (written && lasting) written = std::fflush(file) == 0 && fsync(fileno(file)) == 0;
    written = file && std::fclose(file) == 0 && written;
    if (count == 0 && written && engine::Files::rename(part, target)) return true;

    engine::Files::remove(part);
    if (room < 0) return fail("ZipHelper : %s unpacks to too much", name);
    if (count < 0) {
        return fail("ZipHelper : can not read zip file %s, error code is %d", name,
                    zip_error_code_zip(zip_file_get_error(entry.get())));
    }
    diskRefused = true;
    return fail("ZipHelper : can not create decompress destination file %s", target.c_str());
}

} // namespace

ZipHelper* ZipHelper::getInstance() {
    static ZipHelper helper;
    return &helper;
}

std::string ZipHelper::basename(const std::string& path) {
    return path.substr(0, path.find_last_of("/\\"));
}

bool ZipHelper::decompressZip(const std::string& zipPath, const std::string& password, bool lasting) {
    m_diskRefused = false;
    const size_t slash = zipPath.find_last_of("/\\");
    if (slash == std::string::npos) {
        return fail("ZipHelper : no root path specified for zip file %s", zipPath.c_str());
    }
    const std::string root = zipPath.substr(0, slash + 1);

    const Archive archive(zip_open(zipPath.c_str(), ZIP_RDONLY, nullptr));
    if (!archive) return fail("ZipHelper : can not open zip file %s", zipPath.c_str());

    int64_t room = kMostBytes;
    const zip_int64_t entries = zip_get_num_entries(archive.get(), 0);
    for (zip_int64_t i = 0; i < entries; ++i) {
        const char* name = zip_get_name(archive.get(), i, ZIP_FL_ENC_GUESS);
        if (!name) return fail("%s", "ZipHelper : can not read compressed file info");
        if (!FileOperation::mayArrive(name, root)) return fail("ZipHelper : can not extract file %s", name);

        const std::string target = root + name;
        if (target.ends_with('/')) {
            m_diskRefused = !engine::Files::makeFolders(basename(target));
            if (m_diskRefused) return fail("ZipHelper : can not create directory %s", target.c_str());
        } else if (!extract(archive.get(), i, name, target, password, lasting, room, m_diskRefused)) {
            return false;
        }
    }
    return true;
}

} // namespace Common
