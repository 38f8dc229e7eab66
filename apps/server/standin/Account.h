#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "standin/Books.h"

namespace standin {

// "Gold=100+EnergyTime=0.5" as pairs; and two awards as one, either of which may be empty.
std::vector<std::pair<std::string, double>> splitAward(std::string_view award);
std::string joinAwards(const std::string& first, const std::string& second);

// One player's pages in the books. A handle, as cheap as the id; it may name nobody.
class Account {
public:
    Account(Books& books, std::string id)
        : m_books(&books)
        , m_id(std::move(id)) {}

    const std::string& id() const { return m_id; }
    bool exists() const { return read("account").has("key"); }

    const Json& read(const std::string& page) const { return m_books->read(m_id, page); }
    Json& change(const std::string& page) { return m_books->change(m_id, page); }

    // Goods. Only what the game grants without logging it is given here; the rest comes with its uploads.
    int count(const std::string& key) const { return read("goods")[key].number(); }
    void give(std::string_view award);
    bool pay(const std::string& key, int price); // false, and nothing is taken, when there is too little

    // Progress and profile, as last uploaded.
    int level() const; // the highest that is unlocked
    int stars() const;
    std::string name() const;
    std::string head() const; // "head_icon..." or an address
    bool privileged() const;  // has bought the season pass that runs: a frame round the head

private:
    Books* m_books;
    std::string m_id;
};

} // namespace standin
