// What the whole game promises to be fast at: target and measured value of each, and 1 when one is missed.
//
//     gamebench [--counts] [SCENE...]
//
// Times are the game thread's own, the best of some runs, and hold in the release build; a phone is reckoned
// to be four times slower. With --counts they are left out, and fewer rounds are played.

#include <set>

#include "watched_game.h"

using namespace bench;

namespace {

const struct Scene {
    const char* name;
    const char* title;
    void (*measure)(WatchedGame&, Figures&);
    int runs;
    bool hasCounts;
} kScenes[] = {
    {"launch", "The first launch", firstLaunch, 3, false},
    {"launch", "A launch at level 1,250", laterLaunch, 3, false},
    {"map", "Map: a chapter of 150 levels, all events on", mapChapter, 5, true},
    {"level", "Level: a full board with obstacles", fullBoard, 5, true},
    {"level", "Level: the praise for a combo", praise, 1, true},
    {"popups", "Any popup while it opens, and in its first second", popups, 3, true},
    {"rounds", "50 rounds of map, level, map (10 for counts alone)", rounds, 1, true},
    {"requests", "Requests", requests, 3, false},
};

void measure(const Scene& scene, Report& report) {
    report.scene(scene.title);
    Figures figures;
    int failed = 0;
    for (int run = 0; run < (report.times() ? scene.runs : 1); ++run) {
        WatchedGame game(report.times());
        failed += !game.earlierRun([&] { scene.measure(game, figures); });
    }
    figures.tell(report);
    if (failed > 0) report.atMost("runs that broke off", failed, 0);
}

} // namespace

int main(int count, char** words) {
    std::set<std::string> names(words + 1, words + count);
    const bool times = names.erase("--counts") == 0;
    for (const std::string& name : names) {
        if (std::ranges::find(kScenes, name, &Scene::name) != std::end(kScenes)) continue;
        std::fputs("gamebench [--counts] [launch] [map] [level] [popups] [rounds] [requests]\n", stderr);
        return 2;
    }
    Report report(times);
    for (const Scene& scene : kScenes)
        if ((names.empty() || names.contains(scene.name)) && (times || scene.hasCounts))
            measure(scene, report);
    return report.good() ? 0 : 1;
}
