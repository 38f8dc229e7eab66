// Every popup of the table, opened for the first time where a player meets it.

#include <chrono>
#include <set>
#include <thread>

#include "app/PopupTable.h"
#include "base/log.h"
#include "core/PopupLayerEnum.h"
#include "engine/late_textures.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "ui/popup/PopupLayerBase.h"
#include "watched_game.h"

using namespace engine;

namespace bench {

namespace {

constexpr int kPopupZ = 4;
constexpr int kFramesASecond = 60;

// These are opened on the full board, all other rows of the table on the map.
const std::set<PopupLayerEnum> kOfTheLevel{PopupLayerEnum_SelectContinue, PopupLayerEnum_SelectContinueAd,
                                           PopupLayerEnum_ActCLConfirmQuit, PopupLayerEnum_ActSTConfirmQuit};

struct Opening {
    // The first frame includes making the popup and adding it. The time of the last picture stays
    // 0 if no texture is late after that frame.
    double longestFrameMs = 0, lastPictureMs = 0;
};
using Tell = std::function<void(const std::string& popup, const Opening&)>;

// The first second, at the pace of a screen until the last picture shows.
Opening watchOpening(WatchedGame& game, const std::function<Node*()>& make, std::string& name) {
    using namespace std::chrono;
    Opening opening;
    const auto start = steady_clock::now();
    opening.longestFrameMs = milliseconds([&] {
        Node* popup = make();
        if (!popup) return;
        // The name stays empty when nothing was made, which is how openOne() knows.
        name = TestKit::kindOf(*popup);
        game.scene()->add(popup, kPopupZ);
    });
    opening.longestFrameMs += game.shownFrame();
    // Frame 0 is the one above, so 60 are watched in all.
    for (int frame = 1; frame < kFramesASecond; ++frame) {
        // Asked before the frame, so that the frame which brings the last picture still sets the
        // time below.
        const bool complete = LateTextures::none();
        if (!complete) std::this_thread::sleep_until(start + frame * seconds(1) / kFramesASecond);
        opening.longestFrameMs = std::max(opening.longestFrameMs, game.shownFrame());
        if (!complete)
            opening.lastPictureMs = duration<double, std::milli>(steady_clock::now() - start).count();
    }
    return opening;
}

// With all that it has opened, and the textures that only they have used.
void takeAway(const std::vector<Ptr<Node>>& stay, WatchedGame& game) {
    PopupLayerManager::getInstance()->clear();
    for (const Ptr<Node>& child : game.scene()->children())
        if (std::ranges::find(stay, child) == stay.end()) child->leaveParent();
    game.run(0);
    // Only after the popup has gone, as its textures are in use until then. The next popup thus
    // has to load its own again, whatever was opened before it.
    Textures::removeUnused();
}

// False when it has nothing to show to this player.
bool openOne(WatchedGame& game, const std::function<Node*()>& make, const Tell& tell) {
    // Taken before the popup comes, so that takeAway() can tell what was there already.
    const std::vector<Ptr<Node>> before = game.scene()->children();
    std::string name;
    const Opening opening = watchOpening(game, make, name);
    // Drops the namespace: "app::Shop" becomes "Shop". Without a colon npos + 1 wraps to 0 and the
    // whole name stays.
    if (!name.empty()) tell(name.substr(name.rfind(':') + 1), opening);
    takeAway(before, game);
    return !name.empty();
}

void openAll(WatchedGame& game, const Tell& tell) {
    const auto openRows = [&](bool ofTheLevel) {
        // The first drawing of the scene beneath would otherwise be charged to the first popup.
        game.draw();
        for (const PopupRow& row : popupTable())
            if (kOfTheLevel.contains(row.type) == ofTheLevel && !openOne(game, row.make, tell))
                logLine("Popup %d doesn't open, and is not measured", row.type);
    };
    game.startWithAllEvents();
    game.toQuietMap();
    openRows(false);
    // Made here with a level and a stage type, apart from the rows of the table.
    openOne(game, [] { return PopupLayerStageInfo::create(WatchedGame::kLevel, StageType_Normal); }, tell);
    game.toFullBoard();
    openRows(true);
}

} // namespace

void popups(WatchedGame& game, Figures& figures) {
    openAll(game, [&](const std::string& popup, const Opening& opening) {
        // The popup's name serves as which, so the slowest popup is reported, and all others that
        // miss the target.
        figures.time("longest frame", opening.longestFrameMs, 8, popup);
        figures.time("until its last picture shows", opening.lastPictureMs, 100, popup);
    });
    figures.count("textures, MB", game.mostTextureMegabytes(), 150);
}

} // namespace bench
