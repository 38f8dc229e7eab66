/*
 * Builds the fairy's scenes from a file that gives only kinds, levels and line counts, and hands
 * one out on request. loadData makes the lines and their ids, then fills the gaps between the
 * endings. getSceneInfo refreshes the language, draws a variant and, for an ending, puts the
 * number of catches into its first line. Scenes hold pointers into dialogueById, so the two maps
 * must be cleared and filled together.
 */
#include "events/minor/DataStoryChase.h"

#include <algorithm>

#include "base/random.h"
#include "core/text/Text.h"
#include "events/EventJson.h"
#include "events/race/UserDataActivityChase.h"
#include "gamedata/Texts.h"

namespace json = engine::json;

namespace {

constexpr int kFairy = 1;         // her figure
constexpr int kMostCatches = 999; // that a race can have

std::string keyOf(int type, int level) {
    return std::to_string(type) + "_" + std::to_string(level);
}

// Of each variant: 5, or "3+1".
std::vector<int> lineCounts(const json::Value& piece) {
    // Anything but a whole number or a string leaves the list empty, and the entry then gets no
    // scene.
    std::vector<int> counts;
    if (piece.IsInt()) counts.push_back(piece.GetInt());
    if (piece.IsString()) dk::split(piece.GetString(), counts, "+");
    return counts;
}

} // namespace

void DataStoryChase::loadData() {
    scenesByKey.clear();
    dialogueById.clear();
    lastVariant.clear();
    storyTexts.clear();
    // Makes loadTexts read the file again, which it would skip if the language had not changed.
    storyLanguage = 0;
    tryLoadLanguage();

    std::set<int> finishLevels;
    const json::Document list = readList("StoryChase_scene.json");
    for (const json::Value& entry : list.GetArray()) {
        int type = -1, level = -1, variants = -1;
        readField(entry, "type", type);
        if (readField(entry, "level", level) && type == Finish) finishLevels.insert(level);
        readField(entry, "rand", variants);
        const std::vector<int> counts = lineCounts(json::member(entry, "piece"));
        // The smaller of the two numbers decides: "rand" 3 with "3+1" gives two variants, of three
        // lines and of one.
        for (int variant = 1; variant <= std::min<int>(variants, counts.size()); ++variant)
            addVariant(keyOf(type, level), variant, counts[variant - 1]);
    }
    fillFinishScenes(finishLevels);
}

void DataStoryChase::tryLoadLanguage() {
    loadTexts("StoryChase", Texts::CurLanguage);
}

const BaseSceneInof* DataStoryChase::getSceneInfo(SceneType type, int level) {
    tryLoadLanguage();
    const std::string key = keyOf(type, std::max(level, 1));
    if (!scenesByKey.contains(key)) return nullptr;

    const SceneInof& scene = drawVariant(key);
    if (type == Finish) {
        DialoguesInfo& first = dialogueById.at(scene.lines.front()->id);
        // textOf prefers a line's own text, so the one from the last request must go first, or its
        // old number would stay. The line may also be shared by several numbers of catches, hence
        // the new text each time.
        first.text.clear();
        first.text = dk::replace_all_distinct(textOf(first), "%d", std::to_string(level));
    }
    return &scene;
}

void DataStoryChase::addVariant(const std::string& key, int variant, int lineCount) {
    for (int n = 1; n <= std::min(lineCount, kMostLines); ++n) {
        const std::string id = key + "_" + keyOf(variant, n);
        DialoguesInfo& line = dialogueById[id];
        line.id = id;
        line.npcCoords = {{kFairy, &fixedCoord}};
        // The variant comes into being with its first line, so a count of 0 leaves no empty scene
        // behind. Elements of a std::map keep their address, which is why the pointer stays good
        // as more lines are added.
        scenesByKey[key][variant].lines.push_back(&line);
    }
}

// A number of catches without an ending of its own shares that of the nearest lower one, or else the first.
void DataStoryChase::fillFinishScenes(const std::set<int>& written) {
    if (written.empty()) return;
    // With endings written for 3 and 7, numbers 1 and 2 take that of 3, and so do 4 to 6. Nothing
    // is filled in above 7. The copies point to the same lines as their model.
    for (int level = 1; level < std::min(*written.rbegin(), kMostCatches); ++level) {
        if (written.contains(level)) continue;
        // Never the end of the set, as level stays below the highest number written.
        const auto above = written.upper_bound(level);
        const auto model =
            scenesByKey.find(keyOf(Finish, above == written.begin() ? *above : *std::prev(above)));
        if (model != scenesByKey.end()) scenesByKey[keyOf(Finish, level)] = model->second;
    }
}

const DataStoryChase::SceneInof& DataStoryChase::drawVariant(const std::string& key) {
    const std::map<int, SceneInof>& variants = scenesByKey.at(key);
    // Starts at 0, which is no variant, so the first draw is open to all of them. A sole variant
    // leaves nothing to choose from the second time and is simply repeated.
    int& last = lastVariant[key];
    std::vector<int> others;
    for (const auto& [variant, scene] : variants)
        if (variant != last) others.push_back(variant);
    if (!others.empty()) last = others[engine::Random::below(others.size())];
    return variants.at(last);
}
