/*
 * Keeps the pages in memory and mirrors them to an SQLite table. The constructor loads the whole
 * table; from then on reads are served from the map, and `change` hands out a page for writing and
 * notes its place. `commit` writes the noted places in one transaction, which the destructor also
 * does before closing. A page that is null counts as absent: it is skipped among the owners and
 * deleted from the file.
 */
#include "standin/Books.h"

#include <functional>
#include <stdexcept>

#include <sqlite3.h>

namespace standin {

namespace {

std::string columnText(sqlite3_stmt* row, int column) {
    const unsigned char* text = sqlite3_column_text(row, column);
    return text ? reinterpret_cast<const char*>(text) : "";
}

bool run(sqlite3* file, const char* sql, const std::vector<std::string>& values = {},
         const std::function<void(sqlite3_stmt*)>& onRow = {}) {
    sqlite3_stmt* statement = nullptr;
    if (sqlite3_prepare_v2(file, sql, -1, &statement, nullptr) != SQLITE_OK) return false;
    int place = 0, result = 0;
    // SQLITE_STATIC means that no copy is taken, so the values must stay alive until the statement
    // is finalized. Places count from 1.
    for (const std::string& value : values)
        sqlite3_bind_text(statement, ++place, value.data(), static_cast<int>(value.size()), SQLITE_STATIC);
    while ((result = sqlite3_step(statement)) == SQLITE_ROW)
        if (onRow) onRow(statement);
    sqlite3_finalize(statement);
    return result == SQLITE_DONE;
}

} // namespace

// The books outlive a killed process, but don't wait for the disk: nobody's money is in them.
Books::Books(const std::string& file) {
    const auto load = [this](sqlite3_stmt* row) {
        // Goes to the map directly, since `change` would mark the loaded pages for writing.
        m_pages[{columnText(row, 0), columnText(row, 1)}] = Json::parse(columnText(row, 2));
    };
    if (sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &m_file) == SQLITE_OK &&
        run(m_file, "PRAGMA synchronous = OFF") &&
        run(m_file, "CREATE TABLE IF NOT EXISTS page(owner, name, json, PRIMARY KEY(owner, name))") &&
        run(m_file, "SELECT owner, name, json FROM page", {}, load))
        return;
    const std::string reason = sqlite3_errmsg(m_file);
    sqlite3_close(m_file);
    throw std::runtime_error("The books in " + file + " can't be used: " + reason);
}

Books::~Books() {
    commit();
    sqlite3_close(m_file);
}

const Json& Books::read(const std::string& owner, const std::string& name) const {
    static const Json none;
    const auto page = m_pages.find({owner, name});
    return page == m_pages.end() ? none : page->second;
}

Json& Books::change(const std::string& owner, const std::string& name) {
    // Noted before the caller has written anything; the commit stores what the page holds by then.
    // The reference survives the adding of other pages, as map nodes don't move.
    m_changed.insert({owner, name});
    return m_pages[{owner, name}];
}

void Books::forget(const std::string& owner) {
    // Emptied rather than erased, so that the commit still finds them and deletes their rows.
    for (auto& [place, page] : m_pages)
        if (place.first == owner) change(place.first, place.second) = {};
}

std::vector<std::string> Books::owners() const {
    std::vector<std::string> owners;
    // The map is sorted by owner, so one owner's pages lie together and comparing with the last
    // name is enough.
    for (const auto& [place, page] : m_pages)
        if (place.first != kHouse && !page.isNull() && (owners.empty() || owners.back() != place.first))
            owners.push_back(place.first);
    return owners;
}

bool Books::commit() {
    if (m_changed.empty()) return true;
    bool good = run(m_file, "BEGIN");
    for (const Place& place : m_changed) {
        const auto& [owner, name] = place;
        const Json& page = m_pages[place];
        if (page.isNull())
            good = good && run(m_file, "DELETE FROM page WHERE owner = ? AND name = ?", {owner, name});
        else
            good = good && run(m_file, "REPLACE INTO page VALUES(?, ?, ?)", {owner, name, page.write()});
    }
    if (!good || !run(m_file, "COMMIT")) {
        // The notes stay after a failure, so the next commit tries the same pages again.
        run(m_file, "ROLLBACK");
        return false;
    }
    m_changed.clear();
    return true;
}

Json rowsOfScript(const std::string& script, const char* query) {
    Json rows = Json::list();
    const auto take = [&rows](sqlite3_stmt* found) {
        Json row;
        for (int column = 0; column < sqlite3_column_count(found); ++column) {
            // Integers stay numbers; anything else, fractions included, becomes text.
            const bool whole = sqlite3_column_type(found, column) == SQLITE_INTEGER;
            row[sqlite3_column_name(found, column)] =
                whole ? Json(sqlite3_column_int64(found, column)) : Json(columnText(found, column));
        }
        rows.push(std::move(row));
    };
    sqlite3* scratch = nullptr;
    // A script that fails yields an empty list, not an error.
    if (sqlite3_open(":memory:", &scratch) == SQLITE_OK &&
        sqlite3_exec(scratch, script.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK)
        run(scratch, query, {}, take);
    sqlite3_close(scratch);
    return rows;
}

} // namespace standin
