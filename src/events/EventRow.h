#pragma once

#include <initializer_list>
#include <string>
#include <utility>
#include <vector>

#include "storage/MySQLite.h"

// The current player's row in an event's table of the save. It keeps progress that the server may not have
// heard of yet.
//
//     constexpr EventRow kRow("activity_jigsaw");
//     const auto stored = kRow.read({"cycling", "star"});
//     kRow.write({{"cycling", cycling}, {"star", star}});
class EventRow {
public:
    using Columns = std::vector<std::pair<const char*, Common::SqlValue>>;

    // What a read gave, by the position of the column. What is not there reads as 0 and "".
    struct Stored {
        bool failed = false; // the file refused: the row may hold progress, so don't write over it
        bool found = false;
        std::vector<std::string> values;

        int num(size_t column) const;
        std::string text(size_t column) const { return column < values.size() ? values[column] : ""; }
        bool isOfCycle(int cycle) const { return found && num(0) == cycle; } // the first column names it
    };

    constexpr explicit EventRow(const char* table)
        : m_table(table) {}

    Stored read(std::initializer_list<const char*> columns) const;
    bool write(const Columns& columns) const;  // makes the row when the player has none
    bool update(const Columns& columns) const; // in one statement, for a row that is known to be there

private:
    const char* m_table;
};
