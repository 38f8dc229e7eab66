/*
 * Builds the SQL for one player's row out of column names and binds the values as parameters. A
 * read collects the row as text by position. A write reads first to choose between UPDATE and
 * INSERT, and in both statements the player's id fills the last placeholder.
 */
#include "events/EventRow.h"

#include <cstdlib>

#include "storage/DataSave.h"

namespace {

// The player's id is the statement's last value.
bool run(const std::string& sql, const EventRow::Columns& columns) {
    CDataSave& save = *CDataSave::getInstance();
    Common::SqlValues values;
    for (const auto& column : columns)
        values.push_back(column.second);
    values.push_back(save.getPlayerID());
    return save.execSQL(sql, values);
}

} // namespace

int EventRow::Stored::num(size_t column) const {
    return std::atoi(text(column).c_str());
}

EventRow::Stored EventRow::read(std::initializer_list<const char*> columns) const {
    std::string names;
    for (const char* column : columns)
        names += (names.empty() ? "" : ", ") + std::string(column);

    Stored stored;
    const auto take = [&stored](const Common::Row& row) {
        stored.found = true;
        for (int column = 0; column < row.count(); ++column)
            stored.values.push_back(row.text(column));
    };
    const CDataSave& save = *CDataSave::getInstance();
    Common::MySQLite* database = save.getSqliteDataSave();
    const std::string select = "SELECT " + names + " FROM " + m_table + " WHERE playerid = ? LIMIT 1";
    // A missing database counts as a failure too, so write can tell it from a row that isn't there
    // yet and won't try an INSERT.
    stored.failed = !database || !database->execSQL(select, {save.getPlayerID()}, take);
    return stored;
}

bool EventRow::write(const Columns& columns) const {
    const Stored stored = read({"playerid"});
    if (stored.failed) return false;
    if (stored.found) return update(columns);

    std::string names, marks;
    for (const auto& column : columns) {
        names += std::string(column.first) + ", ";
        marks += "?, ";
    }
    // For cycling and star this gives "(cycling, star, playerid) VALUES(?, ?, ?)": the ", " left
    // at the end of each list leads on to playerid.
    return run("INSERT INTO " + std::string(m_table) + "(" + names + "playerid) VALUES(" + marks + "?)",
               columns);
}

bool EventRow::update(const Columns& columns) const {
    std::string assignments;
    for (const auto& column : columns)
        assignments += (assignments.empty() ? "" : ", ") + std::string(column.first) + " = ?";
    // Needs at least one column, or SET would stand empty.
    return run("UPDATE " + std::string(m_table) + " SET " + assignments + " WHERE playerid = ?", columns);
}
