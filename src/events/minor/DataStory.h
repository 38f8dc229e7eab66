#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <utility>
#include <vector>

#include <rapidjson/fwd.h>

// A place for a figure on the dialogue box.
struct BaseCoordInfo {
    int id = -1;
    int x = 0;         // above 0: from the box's left edge, else from its right one
    int y = 0;         // from its top edge
    int direction = 0; // 2: mirrored
};

// One line of a scene.
struct BaseDialoguesInfo {
    std::string id;   // also the key of its text
    std::string text; // when not empty, it is shown in place of the story's text
    int dialogbox = -1;
    int bgm = -1;
    uint32_t textcolor = 0;                                      // 0xRRGGBBAA
    std::vector<std::pair<int, const BaseCoordInfo*>> npcCoords; // figure number and place
};

struct BaseSceneInof {
    int changebg = -1;                           // from 1: the decoration of the map that opens afterwards
    std::vector<const BaseDialoguesInfo*> lines; // never empty
};

// Scenes of dialogue for the story popup, with texts of their own; a line that these lack in the game's
// language stands among the game's texts, as "StoryGarden.1_1". A story lives as long as the process and its
// records never move, so a popup can borrow them.
class DataStory {
public:
    virtual void loadData() = 0;
    virtual void tryLoadLanguage() = 0; // makes the texts follow the language of the game

    std::string textOf(const BaseDialoguesInfo& line) const; // empty when there is none

    std::map<std::string, std::string> storyTexts;
    int storyLanguage = 0; // of the texts; 0: none are loaded

protected:
    static constexpr int kMostLines = 999; // of a scene; a file that names more is broken

    DataStory() = default;
    DataStory(const DataStory&) = delete;
    DataStory& operator=(const DataStory&) = delete;
    ~DataStory() = default;

    static rapidjson::Document readList(const std::string& fileName); // empty when missing or broken
    void loadTexts(const std::string& story, int language);           // unless they are loaded already

private:
    std::string m_name; // of its files
};
