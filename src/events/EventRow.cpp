#include "events/EventRow.h"

#include <cstdlib>

#include "storage/DataSave.h"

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
    stored.failed = !database || !database->execSQL(select, {save.getPlayerID()}, take);
    return stored;
}

bool EventRow::write(const Columns& columns) const {
    CDataSave& save = *CDataSave::getInstance();
    std::string assignments, names, marks;
    Common::SqlValues values;
    for (const auto& [column, value] : columns) {
        assignments += (values.empty() ? "" : ", ") + std::string(column) + " = ?";
        names += std::string(column) + ", ";
        marks += "?, ";
        values.push_back(value);
    }
    values.push_back(save.getPlayerID());

    const Stored stored = read({"playerid"});
    if (stored.failed) return false;
    const std::string table = m_table;
    return save.execSQL(stored.found
                            ? "UPDATE " + table + " SET " + assignments + " WHERE playerid = ?"
                            : "INSERT INTO " + table + "(" + names + "playerid) VALUES(" + marks + "?)",
                        values);
}
