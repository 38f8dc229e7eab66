#pragma once

#include <string>
#include <utility>
#include <vector>

namespace engine {
class Node;
class TouchListener;
} // namespace engine

// Helpers that all screens and the player's data share: names of pictures, lists, the account on
// this device. Static functions only; one source file for each subject.
class SorbelMatchCommon {
public:
    // --- Lists of pairs as the configuration and the save write them: "1=3+2=0" ---

    // Appends the pairs of `text` to `out`; a number that can't be read is 0, an item without the
    // inner separator is an empty pair.
    static void parseConfigData(std::string text, std::vector<std::pair<int, int>>& out, std::string itemSep,
                                std::string kvSep);
    static void parseConfigData(std::string text, std::vector<std::pair<std::string, std::string>>& out,
                                std::string itemSep, std::string kvSep);
    static void parseConfigData(std::string text, std::vector<std::pair<std::string, int>>& out,
                                std::string itemSep, std::string kvSep);

    static std::string wrapConfigData(const std::vector<std::pair<int, int>>& pairs, std::string itemSep,
                                      std::string kvSep);
    static std::string wrapConfigData(const std::vector<std::pair<std::string, int>>& pairs,
                                      std::string itemSep, std::string kvSep);

    // --- Names of pictures and map resources; "" when there is none ---

    static std::string getMissionIconFileName(int missionType, int colour);
    static std::string getGoodsIconFileName(int propType);
    static std::string getFileNameWithAwardString(const std::string& key);
    static std::string getSmalllFileWithAwardString(const std::string& key);
    static int getItemTypeWithGoodsStr(const std::string& key); // booster type of a goods key, or 0
    static std::string geItemBgNameWithItemType(int propType);
    static std::string getLockedItemBgNameWithItemType(int propType);
    static std::string getMapBgWithID(int mapId);
    static void getMapSpineWithID(int mapId, std::string& json, std::string& atlas);
    static std::vector<std::string> getResourceWithMapID(int mapId);
    static std::vector<std::string> getResourceWithChapter(int chapter);

    // --- The account on this device ---

    static bool deleteAccount(); // clears the player's data and closes the app

    // --- Nodes ---

    static void switchNodeParent(engine::Node* node, engine::Node* newParent); // stays where it is on screen
    static engine::TouchListener* addTouchSwallow(engine::Node* layer);        // no touch goes further down
};
