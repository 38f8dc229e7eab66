#pragma once

#include "level/LevelDocument.h"

#include <map>
#include <string>
#include <vector>

class MatchDataPool;
enum MyElement : int;

// Reads level documents: the whole of one into the board model, or only what a popup and the preloading
// of pictures want to know. A bad entry is logged and skipped.
class LevelDataLoader {
public:
    explicit LevelDataLoader(MatchDataPool* pool)
        : m_pool(pool) {}

    // When the level can't be played, the board model's levelFault says why.
    void loadLevelFromDataString(const std::string& text);

    // Raises or sets the count of each element kind that the level holds or may bring.
    void loadElementTypeWithData(const std::string& text, std::map<int, int>& out) const;
    // Mission targets as shown before the level.
    void loadMissionWithData(const std::string& text, std::map<int, int>& out) const;

    static int getElementOptionPropertyCount(MyElement element, int version);

private:
    using Value = LevelDocument::Value;
    struct ElementRecord {
        int element;
        int level;
        int options[4];
    };

    // Settings: LevelDataLoader.cpp
    bool readBoardSize(const LevelDocument& document);
    void parseColorEnable(const LevelDocument& document);
    void parseColorProbability(const LevelDocument& document);
    void parseFishFixedTargetData(const LevelDocument& document);
    void parseRefillRules(const LevelDocument& document);
    void parseNumbers(const LevelDocument& document);
    void parseMissionData(const LevelDocument& document);
    void parseFocusData(const LevelDocument& document);
    void parseRandomElementData(const LevelDocument& document);
    void parseCollectExpectData(const LevelDocument& document);
    void parseRandomBearData(const LevelDocument& document);
    void parseGiftRandomData(const LevelDocument& document);
    void parseMultiRandomElementData(const LevelDocument& document);
    void parseMagicboxPriorityData(const LevelDocument& document);
    void parseFixedDropData(const LevelDocument& document);
    void parseMissionLimitData(const LevelDocument& document);
    void parseSkillFixedReleasePos(const LevelDocument& document);

    // What stands on the cells: LevelCellLoader.cpp
    void parseColorData(const LevelDocument& document);
    void presetPieces(int column, int row, int kind, int value);
    void parseElementData(const LevelDocument& document);
    void placeElement(int column, int row, const ElementRecord& record);
    bool isPlaceable(int column, int row, const ElementRecord& record) const;
    bool isLayerFree(int column, int row, MyElement element) const;
    void dropBuriedPieces();
    void parseTransmitData(const LevelDocument& document);
    void parseCurtainData(const LevelDocument& document);

    static std::vector<ElementRecord> readRecords(const Value& cell, int version);
    static void loadElementCountOnChessBoardWithData(const Value& grid, std::map<int, int>& counts,
                                                     int version);

    MatchDataPool* m_pool;
    int m_version = 0; // of the last document that named one
};
