#include "level/LevelDocument.h"

LevelDocument::LevelDocument(const std::string& text) {
    if (!engine::json::parse(text, m_document, "level document")) m_document.SetNull();
}

int LevelDocument::getInt(const char* key, int otherwise) const {
    const Value& value = get(key);
    int number = otherwise;
    if (!value.IsNull() && !toNumber(value, number)) skipped(key, 0);
    return number;
}

bool LevelDocument::toNumber(const Value& value, int& out) {
    if (!value.IsInt()) return false;
    out = value.GetInt();
    return true;
}

void LevelDocument::skipped(const char* key, size_t index) {
    engine::logLine("level document: bad entry %zu of \"%s\" skipped", index, key);
}
