/*
 * Builds two SQLite databases under the writable path from SQL files: the template of the save,
 * opened with a pass phrase, and the configuration, which ends up in an encrypted zip archive. The
 * configuration is filled in one transaction: the levels go into a temporary table first, then the
 * SQL files run and can draw on it. It must be committed and closed before it is zipped, and the
 * plain file is removed last. The first step that fails ends the work with false.
 */
#include "pack.h"

#include <zip.h>

#include "base/files.h"
#include "base/log.h"
#include "storage/BuildKeys.h"
#include "storage/MySQLite.h"

namespace fs = std::filesystem;
using Common::MySQLite;
using engine::Files;

namespace {

constexpr char kSave[] = "data/sorbelmatch_save.sqlite";
constexpr char kConfiguration[] = "data/sorbelmatch_game.sqlite";
constexpr char kArchive[] = "data/sorbelmatch_game.db";

// Writing an empty file first drops whatever an earlier database left there; SQLite takes an empty
// file for a new database.
bool create(MySQLite& database, const std::string& path) {
    return Files::write(Files::writablePath() + path, "") && database.openDB();
}

bool runFile(MySQLite& database, const fs::path& file) {
    const std::string sql = Files::readText(file.string());
    if (!sql.empty() && database.execSQL(sql)) return true;
    engine::logLine("packer: %s failed", file.c_str());
    return false;
}

// The documents stand in a table of their own while the SQL spreads them over the levels.
bool addDocuments(MySQLite& database, const std::vector<Level>& levels) {
    // A temporary table vanishes with the connection, so it does not reach the shipped file.
    if (!database.execSQL("CREATE TEMP TABLE source(name TEXT PRIMARY KEY, document, star1, star2, star3)")) {
        return false;
    }
    for (const auto& [name, document, stars] : levels) {
        if (!database.execSQL("INSERT INTO source VALUES(?, ?, ?, ?, ?)",
                              {name, document, stars[0], stars[1], stars[2]})) {
            return false;
        }
    }
    return true;
}

bool pack(const std::string& file, const std::string& archive, const char* password) {
    zip_t* target = zip_open(archive.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    if (!target) return false;
    zip_source_t* source = zip_source_file(target, file.c_str(), 0, 0);
    const zip_int64_t index = zip_file_add(target, fs::path(file).filename().c_str(), source, 0);
    const bool added =
        index >= 0 && zip_file_set_encryption(target, index, ZIP_EM_TRAD_PKWARE, password) == 0;
    // libzip reads the source file only while closing, so the plain database must exist until
    // then. A failed close leaves the archive open, which is why it is still discarded below.
    if (added && zip_close(target) == 0) return true;
    engine::logLine("packer: %s: %s", archive.c_str(), zip_strerror(target));
    zip_discard(target);
    return false;
}

} // namespace

bool writeSaveTemplate(const fs::path& sql) {
    MySQLite save(kSave, SavePassPhrase);
    return create(save, kSave) && runFile(save, sql);
}

bool writeConfiguration(const fs::path& sqlFolder, const std::vector<Level>& levels) {
    MySQLite configuration(kConfiguration, "");
    if (!create(configuration, kConfiguration) || !configuration.beginTransaction() ||
        !addDocuments(configuration, levels)) {
        return false;
    }
    for (const std::string& name : Files::list(sqlFolder.string())) {
        if (!runFile(configuration, sqlFolder / name)) return false;
    }
    if (!configuration.commitTransaction()) return false;
    configuration.closeDB();

    const std::string plain = Files::writablePath() + kConfiguration;
    return pack(plain, Files::writablePath() + kArchive, ArchivePassword) && Files::remove(plain);
}
