// Every popup of the table, opened for the first time where a player meets it.

#include <set>

#include "app/PopupTable.h"
#include "base/log.h"
#include "popups/prelevel/PopupLayerStageInfo.h"
#include "ui/popup/PopupLayerBase.h"
#include "watched_game.h"

using namespace engine;

namespace bench {

namespace {

constexpr double kSlideSeconds = 0.5; // until it stands, and has what it loads in the background
constexpr int kPopupZ = 4;

const std::set<PopupLayerEnum> kOfTheLevel{PopupLayerEnum_SelectContinue, PopupLayerEnum_SelectContinueAd,
                                           PopupLayerEnum_ActCLConfirmQuit, PopupLayerEnum_ActSTConfirmQuit};

using Tell = std::function<void(const std::string& popup, double ms)>;

// With all that it has opened, and the textures that only they have used.
void takeAway(const std::vector<Ptr<Node>>& stay, WatchedGame& game) {
    PopupLayerManager::getInstance()->clear();
    for (const Ptr<Node>& child : game.scene()->children())
        if (std::ranges::find(stay, child) == stay.end()) child->leaveParent();
    game.run(0);
    Textures::removeUnused();
}

// False when it has nothing to show to this player.
bool openOne(WatchedGame& game, const std::function<Node*()>& make, const Tell& tell) {
    const std::vector<Ptr<Node>> before = game.scene()->children();
    std::string name;
    const double ms = milliseconds([&] {
        Node* popup = make();
        if (!popup) return;
        name = TestKit::kindOf(*popup);
        game.scene()->add(popup, kPopupZ);
        game.run(kSlideSeconds);
        game.draw();
    });
    if (!name.empty()) tell(name.substr(name.rfind(':') + 1), ms);
    takeAway(before, game);
    return !name.empty();
}

void openAll(WatchedGame& game, Decoding decoding, const Tell& tell) {
    const auto openRows = [&](bool ofTheLevel) {
        game.draw();
        Textures::setDecoding(decoding);
        for (const PopupRow& row : popupTable())
            if (kOfTheLevel.contains(row.type) == ofTheLevel && !openOne(game, row.make, tell))
                logLine("Popup %d doesn't open, and is not measured", row.type);
    };
    game.startWithAllEvents();
    game.toQuietMap();
    openRows(false);
    openOne(
        game, [] { return PopupLayerStageInfo::create(WatchedGame::kLevel, StageType_Normal); }, tell);
    game.toFullBoard();
    openRows(true);
}

} // namespace

void popupsInAll(WatchedGame& game, Figures& figures) {
    openAll(game, Decoding::AtOnce,
            [&](const auto& popup, double ms) { figures.time("opening", ms, 60, popup); });
}

void popupsWithoutDecoding(WatchedGame& game, Figures& figures) {
    openAll(game, Decoding::WhenDrawn,
            [&](const auto& popup, double ms) { figures.time("opening", ms, 16, popup); });
    figures.count("textures, MB", game.mostTextureMegabytes(), 150);
}

} // namespace bench
