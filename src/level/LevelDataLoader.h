#pragma once

#include <map>
#include <string>

class MatchDataPool;
enum MyElement : int;

// Reads level documents: the whole of one into the board model, or only what a popup and the preloading
// of pictures want to know. A bad entry is logged and skipped.
class LevelDataLoader {
public:
    explicit LevelDataLoader(MatchDataPool* pool)
        : m_pool(pool) {}

    // False when the document can't be played; getError says why.
    bool loadLevelFromDataString(const std::string& text);
    const std::string& getError() const { return m_error; }

    // Raises or sets the count of each element kind that the level holds or may bring.
    void loadElementTypeWithData(const std::string& text, std::map<int, int>& out);
    // Mission targets as shown before the level.
    void loadMissionWithData(const std::string& text, std::map<int, int>& out);

    static int getElementOptionPropertyCount(MyElement element, int version);

private:
    MatchDataPool* m_pool;
    int m_version = 0; // of the last document that named one
    std::string m_error;
};
