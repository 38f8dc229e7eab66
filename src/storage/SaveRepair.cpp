#include "storage/SaveRepair.h"

#include <sqlite3.h>

#include "base/log.h"
#include "storage/MySQLite.h"
#include "storage/Transaction.h"

using Common::MySQLite;

namespace {

// Of the statements since the last question. A page that doesn't decipher shows as a plain error.
SaveHealth healthOf(MySQLite& save) {
    const int code = save.takeError();
    if (code == SQLITE_OK) return SaveHealth::Sound;
    const bool damaged = code == SQLITE_CORRUPT || code == SQLITE_NOTADB || code == SQLITE_ERROR;
    return damaged ? SaveHealth::Damaged : SaveHealth::Unavailable;
}

// Dropping a table reads its pages; renaming it doesn't.
void renew(MySQLite& save, const std::string& table, const std::string& definition,
           const MySQLite::Rows& rows) {
    engine::logLine("The save's table %s is damaged; %zu rows are kept", table.c_str(), rows.size());
    const size_t number = save.query("SELECT name FROM sqlite_master").size();
    Transaction whole(&save);
    save.execSQL("ALTER TABLE " + table + " RENAME TO damaged_" + std::to_string(number) + "_" + table);
    save.execSQL(definition);
    for (const auto& row : rows) {
        std::string places = "?";
        for (size_t i = 1; i < row.size(); ++i)
            places += ", ?";
        save.execSQL("INSERT INTO " + table + " VALUES(" + places + ")",
                     Common::SqlValues(row.begin(), row.end()));
    }
    whole.commit();
    save.takeError(); // what is refused now is tried again at the next start
}

SaveHealth examineTables(MySQLite& save) {
    const MySQLite::Rows tables = save.query("SELECT name, sql FROM sqlite_master WHERE type = 'table' AND "
                                             "name NOT GLOB 'sqlite_*' AND name NOT GLOB 'damaged_*'");
    if (const SaveHealth health = healthOf(save); health != SaveHealth::Sound) return health;
    for (const auto& table : tables) {
        const std::string& name = table[0];
        const MySQLite::Rows rows = save.query("SELECT * FROM " + name);
        const SaveHealth health = healthOf(save);
        if (health == SaveHealth::Sound) continue;
        if (health == SaveHealth::Unavailable || name == "player" || name == "databaseinfo") return health;
        renew(save, name, table[1], rows);
    }
    save.execSQL("SELECT count(*) FROM stage WHERE playerid > ''"); // reads the one index
    return healthOf(save);
}

} // namespace

SaveHealth examineSave(MySQLite& save) {
    if (!save.openDB()) return SaveHealth::Unavailable;
    // SQLite finds nothing wrong with a file of a few bytes: to it that is an empty database.
    const bool sound = save.query("PRAGMA quick_check") == MySQLite::Rows{{"ok"}} &&
                       !save.query("SELECT name FROM sqlite_master LIMIT 1").empty();
    save.takeError();
    return sound ? SaveHealth::Sound : examineTables(save);
}
