/*
 * Loads the garden's scenes from three files and answers which levels have one. Places come first,
 * then the lines that point to places, then the scenes that point to lines; each step looks up
 * what the one before has stored. The maps own these records and the pointers lead into them, so
 * loading again makes every scene handed out before invalid. Texts are fetched apart from this and
 * follow the game's language at each getSceneInfo.
 */
#include "events/minor/DataStoryGarden.h"

#include <algorithm>
#include <cstdlib>

#include "base/log.h"
#include "core/text/Text.h"
#include "events/EventJson.h"
#include "gamedata/Texts.h"

namespace json = engine::json;

void DataStoryGarden::loadData() {
    constexpr int kUpright = 1, kMirrored = 2;

    sceneByLevel.clear();
    dialogueById.clear();
    coordById.clear();
    storyLanguage = 0;
    tryLoadLanguage();

    for (CoordInfo& coord : loadDataCoord("StoryGarden_coord.json")) {
        // A file may leave the direction at 0, and then the side decides: a figure placed from the
        // left edge stands upright, one from the right is mirrored.
        if (coord.direction == 0) coord.direction = coord.x > 0 ? kUpright : kMirrored;
        coordById[coord.id] = coord;
    }
    for (DialoguesInfo& line : loadDataDialogues("StoryGarden_dialogues.json"))
        addLine(std::move(line));
    for (SceneInof& scene : loadDataScene("StoryGarden_scene.json"))
        addScene(std::move(scene));
}

void DataStoryGarden::tryLoadLanguage() {
    const bool chinese = Texts::CurLanguage == Texts::ZH_CN || Texts::CurLanguage == Texts::TW;
    // The story's own texts are used in Chinese and English only. In other languages the English
    // ones are loaded, and textOf prefers the game's texts to them where it finds any.
    loadTexts("StoryGarden", chinese ? Texts::CurLanguage : Texts::EN);
}

const BaseSceneInof* DataStoryGarden::getSceneInfo(int level) {
    tryLoadLanguage();
    const auto scene = sceneByLevel.find(level);
    return scene == sceneByLevel.end() ? nullptr : &scene->second;
}

std::vector<int> DataStoryGarden::getStoryInLevel() const {
    std::vector<int> levels;
    for (const auto& [level, scene] : sceneByLevel)
        levels.push_back(level);
    return levels;
}

int DataStoryGarden::checkShowStoryWithLevel(int level) const {
    // Level and id are different numbers: the map is searched by level, and the id is what names
    // the scene's lines.
    return sceneByLevel.contains(level) ? sceneByLevel.at(level).id : 0;
}

int DataStoryGarden::checkChangeBgWithLevel(int level) const {
    return sceneByLevel.contains(level) ? sceneByLevel.at(level).changebg : 0;
}

std::vector<DataStoryGarden::SceneInof> DataStoryGarden::loadDataScene(const std::string& fileName) {
    std::vector<SceneInof> scenes;
    const json::Document list = readList(fileName);
    for (const json::Value& entry : list.GetArray()) {
        SceneInof& scene = scenes.emplace_back();
        readField(entry, "id", scene.id);
        readField(entry, "level", scene.level);
        readField(entry, "changebg", scene.changebg);
        readField(entry, "dialogues", scene.dialogues);
    }
    return scenes;
}

std::vector<DataStoryGarden::DialoguesInfo> DataStoryGarden::loadDataDialogues(const std::string& fileName) {
    constexpr uint32_t kOpaque = 0xFF;

    std::vector<DialoguesInfo> lines;
    const json::Document list = readList(fileName);
    for (const json::Value& entry : list.GetArray()) {
        DialoguesInfo& line = lines.emplace_back();
        readField(entry, "id", line.id);
        readField(entry, "dialogbox", line.dialogbox);
        readField(entry, "bgm", line.bgm);
        readField(entry, "npc", line.npc);
        // The file has a colour without alpha, so it moves up a byte: 0xFFCC00 becomes 0xFFCC00FF.
        // Without a usable number the colour stays 0.
        if (const json::Value& color = json::member(entry, "textcolor"); color.IsUint())
            line.textcolor = color.GetUint() << 8 | kOpaque;
    }
    return lines;
}

std::vector<DataStoryGarden::CoordInfo> DataStoryGarden::loadDataCoord(const std::string& fileName) {
    std::vector<CoordInfo> coords;
    const json::Document list = readList(fileName);
    for (const json::Value& entry : list.GetArray()) {
        CoordInfo& coord = coords.emplace_back();
        readField(entry, "id", coord.id);
        readField(entry, "x", coord.x);
        readField(entry, "y", coord.y);
        readField(entry, "direction", coord.direction);
    }
    return coords;
}

// "1_3+2_5" puts figure 1 at place 3 and figure 2 at place 5. A figure whose place is missing or
// unknown is logged and dropped, but the line itself stays. coordById must be complete by now, as
// the pointers lead into it.
void DataStoryGarden::addLine(DialoguesInfo line) {
    std::vector<std::string> figures;
    dk::split(line.npc, figures, "+");
    for (const std::string& figure : figures) {
        std::string number, place;
        dk::split(figure, number, place, "_");
        const auto coord = coordById.find(std::atoi(place.c_str()));
        if (place.empty() || coord == coordById.end())
            engine::logLine("Garden line %s: figure %s has no place", line.id.c_str(), figure.c_str());
        else
            line.npcCoords.emplace_back(std::atoi(number.c_str()), &coord->second);
    }
    // A second line with the same id replaces the first.
    dialogueById[line.id] = line;
}

// A scene without a line is left out: whoever opened it would wait for its end in vain.
void DataStoryGarden::addScene(SceneInof scene) {
    const int count = std::min(scene.dialogues, kMostLines);
    for (int n = 1; n <= count; ++n) {
        // Lines belong to a scene by their id alone: scene 4 with three lines takes "4_1", "4_2"
        // and "4_3". One that is missing is passed over and the rest close up.
        const auto line = dialogueById.find(std::to_string(scene.id) + "_" + std::to_string(n));
        if (line != dialogueById.end()) scene.lines.push_back(&line->second);
    }
    // Compared with the number in the file, not with the capped count, so a scene cut at
    // kMostLines is logged too.
    if (scene.lines.empty() || std::ssize(scene.lines) < scene.dialogues)
        engine::logLine("Garden scene %d: lines are missing", scene.id);
    // Of two scenes for one level, the later in the file stays.
    if (!scene.lines.empty()) sceneByLevel[scene.level] = scene;
}
