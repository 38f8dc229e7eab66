/*
 * Turns a level's text into a JSON tree and reads bounded whole numbers from it, with fallbacks
 * for bad input.
 */
#include "level/LevelDocument.h"

#include <algorithm>

LevelDocument::LevelDocument(const std::string& text) {
    if (!engine::json::parse(text, m_document, "level document")) m_document.SetNull();
}

int LevelDocument::getInt(const char* key, int otherwise) const {
    const Value& value = get(key);
    int number = otherwise;
    // A missing key gives the fallback silently; an unusable value gives it too, with a log line,
    // as toNumber leaves its output untouched on failure.
    if (!value.IsNull() && !toNumber(value, number)) skipped(key, 0);
    return number;
}

bool LevelDocument::toNumber(const Value& value, int& out, int largest) {
    if (!value.IsInt() || value.GetInt() > largest || value.GetInt() < -largest) return false;
    out = value.GetInt();
    return true;
}

int LevelDocument::bounded(const Value& value) {
    return std::clamp(engine::json::toInt(value), -MaxNumber, MaxNumber);
}

void LevelDocument::skipped(const char* key, size_t index) {
    engine::logLine("level document: bad entry %zu of \"%s\" skipped", index, key);
}
