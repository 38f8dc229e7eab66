#pragma once

#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "standin/Json.h"

struct sqlite3;

namespace standin {

// All that the server remembers: named pages of JSON, each of an owner, kept in an SQLite file.
class Books {
public:
    static constexpr char kHouse[] = ""; // owns what belongs to no account

    explicit Books(const std::string& file); // "": in memory only. Throws when the file can't be used
    Books(const Books&) = delete;
    Books& operator=(const Books&) = delete;
    ~Books();

    const Json& read(const std::string& owner, const std::string& name) const; // null when there is none
    Json& change(const std::string& owner, const std::string& name);           // until the next commit
    void forget(const std::string& owner);
    std::vector<std::string> owners() const; // without the house

    bool commit(); // writes the pages that were changed, all or none

private:
    using Place = std::pair<std::string, std::string>;

    sqlite3* m_file = nullptr;
    std::map<Place, Json> m_pages;
    std::set<Place> m_changed;
};

// The rows that `query` finds after `script` has run on an empty database, as objects.
Json rowsOfScript(const std::string& script, const char* query);

} // namespace standin
