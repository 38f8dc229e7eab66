#pragma once

#include "base/json.h"
#include "base/log.h"

#include <array>
#include <string>

// A level document, read with care: it may have come from outside. What has the wrong type, length or
// magnitude is skipped with a line in the log, and the rest is read.
class LevelDocument {
public:
    using Value = engine::json::Value;

    explicit LevelDocument(const std::string& text);

    bool isObject() const { return m_document.IsObject(); }
    const Value& get(const char* key) const { return engine::json::member(m_document, key); }
    bool has(const char* key) const { return !get(key).IsNull(); }
    int getInt(const char* key, int otherwise = 0) const;

    // A thousand of the largest, one for each cell of a board, still add up within an int.
    static constexpr int MaxNumber = 1'000'000;
    static bool toNumber(const Value& value, int& out, int largest = MaxNumber);
    static int bounded(const Value& value); // 0 for what is no number
    static void skipped(const char* key, size_t index);

    // A flat list in groups of `Size` numbers: visit(index of the group, the group).
    template <size_t Size, class Visit>
    static void eachGroup(const Value& list, const char* key, Visit visit, int largest = MaxNumber) {
        const size_t length = engine::json::size(list);
        for (size_t start = 0; start < length; start += Size) {
            std::array<int, Size> group{};
            bool complete = start + Size <= length;
            for (size_t i = 0; complete && i < Size; ++i)
                complete = toNumber(engine::json::element(list, start + i), group[i], largest);
            if (complete)
                visit(start / Size, group);
            else
                skipped(key, start / Size);
        }
    }
    template <size_t Size, class Visit>
    void eachGroup(const char* key, Visit visit) const {
        eachGroup<Size>(get(key), key, visit);
    }

    // The entries of a list: visit(index, value).
    template <class Visit>
    void each(const char* key, Visit visit) const {
        const Value& list = get(key);
        for (size_t i = 0; i < engine::json::size(list); ++i)
            visit(i, engine::json::element(list, i));
    }

private:
    engine::json::Document m_document;
};
