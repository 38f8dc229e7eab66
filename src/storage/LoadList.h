#pragma once

#include <string>
#include <utility>

#include "storage/MySQLite.h"

namespace Common {

// Fills a list from a table, in row order. When the table can't be read the list keeps what it held.
template <class List>
void loadList(MySQLite* database, List& list, const std::string& table, const std::string& sql,
              MySQLite::RowCallback row) {
    List before = std::exchange(list, {});
    if (!loadTable(database, table, sql, row)) list = std::move(before);
}

} // namespace Common
