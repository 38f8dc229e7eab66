// Launch, map and level: what it costs to get there, and to be there.

#include <stdexcept>

#include "base/timers.h"
#include "board/messages/BoardMessages.h"
#include "core/messages/MessageCenter.h"
#include "core/messages/NotificationCenter.h"
#include "engine/counters.h"
#include "gamedata/Texts.h"
#include "tests/rig/screens/level_play.h"
#include "watched_game.h"

using namespace engine;
namespace level = rig::level;

namespace bench {

namespace {

// With a phone four times slower, 300 ms stand for 1.2 s there, and 50 ms for 0.2 s.
constexpr double kLaunchMs = 300, kBuildMs = 50, kMegabytes = 150;
// The events greet one by one, and the particles of their popups stay cached.
constexpr int kGreetedVisits = 25;
constexpr double kRestSeconds = 10; // in which the statistics look once for rows to send

void launch(WatchedGame& game, Figures& figures) {
    game.startAsPlayer();
    figures.time("to the home scene, with all its pictures", game.launchMs(), kLaunchMs);
}

// The first five seconds go unwatched, so that what a scene does on entering isn't taken for its
// rest.
Cost idle(WatchedGame& game) {
    game.run(5);
    return game.watch([&] { game.run(kRestSeconds); });
}

// `jobs`: what the state does by itself in the same time, on an empty scene.
void rest(WatchedGame& game, Figures& figures, const Cost& jobs) {
    const Cost cost = idle(game);
    figures.time("at rest: a frame without drawing", cost.ms / cost.frames, 0.2);
    figures.count("at rest: draw calls", cost.mostDrawCalls, 30);
    figures.count("at rest: files read", double(cost.fileReads), 0);
    figures.count("at rest: waits for the disk", double(cost.diskWaits), 0);
    // Both costs come from idle() and so span the same time: 14 statements here and 12 on the
    // empty scene leave 2, which misses the target.
    figures.count("at rest: SQL statements of screens", double(cost.statements - jobs.statements), 0);
    // A total over the ten seconds: 150 calls are 15 a second.
    figures.count("at rest: calls into Java a second", double(cost.javaCalls) / kRestSeconds, 20);
}

// Each step must end at the player's next turn, or the following swap would have no board to start
// from. The exception breaks off the run, which is then reported as failed.
void playOut(WatchedGame& game) {
    if (!level::awaitTurn(game)) throw std::runtime_error("The level is over too early.");
}

// What would grow if a scene left something behind.
struct Living {
    int64_t nodes = counters.liveNodes;
    int64_t observers = int64_t(dk::MessageCenter::getInstance()->observerCount() +
                                Common::NotificationCenter::getInstance()->observerCount());
    int64_t timers = int64_t(Timers::count());
    int64_t textureBytes = counters.textureBytes;
};

} // namespace

void firstLaunch(WatchedGame& game, Figures& figures) {
    launch(game, figures);
}

void laterLaunch(WatchedGame& game, Figures& figures) {
    // A process can start the game only once, so the first start happens in a child process and
    // this one is still free for the launch that is measured.
    if (!game.earlierRun([&] { game.startWithAllEvents(); }))
        throw std::runtime_error("The first run has failed.");
    launch(game, figures);
}

void mapChapter(WatchedGame& game, Figures& figures) {
    game.startWithAllEvents();
    // Before the map is entered, while the scene is still empty.
    const Cost jobs = idle(game);
    game.toQuietMap();
    figures.time("building it for the first time", game.buildMs(), kBuildMs);
    rest(game, figures, jobs);
    figures.count("textures, MB", game.mostTextureMegabytes(), kMegabytes);
}

void fullBoard(WatchedGame& game, Figures& figures) {
    game.startWithAllEvents();
    // Must come before the board is built, for rest() subtracts these jobs.
    const Cost jobs = idle(game);
    game.toFullBoard();
    figures.time("building it for the first time", game.buildMs(), kBuildMs);
    level::prolong();
    rest(game, figures, jobs);

    // Watched apart from the turns below, so that the worst frame and the draw calls belong to
    // this swap alone.
    const Cost blast = game.watch([&] {
        level::swapSpecials(game, EffectColor, EffectColor);
        playOut(game);
    });
    figures.time("two colour pieces swapped: worst frame without drawing", blast.worstMs, 2);
    figures.count("two colour pieces swapped: draw calls", blast.mostDrawCalls, 80);

    const Cost turns = game.watch([&] {
        for (const PiecesEffectType effect : {EffectBomb, EffectVertical}) {
            level::swapSpecials(game, EffectBomb, effect);
            playOut(game);
        }
        for (int turn = 0; turn < 3; ++turn)
            level::playTurn(game);
    });
    figures.count("in cascades: files read", double(blast.fileReads + turns.fileReads), 0);
    figures.count("in cascades: waits for the disk", double(blast.diskWaits + turns.diskWaits), 0);

    // Last of all, as meeting the targets ends the play on this board. Only waits of the game
    // thread count, because the counter is kept for each thread.
    const Cost win = game.watch([&] { level::meetTargets(game); });
    figures.count("the last target: waits for the disk", double(win.diskWaits), 0);
    figures.count("textures, MB", game.mostTextureMegabytes(), kMegabytes);
}

// The letters of the praise are the largest over the board, and are ready when the level begins.
void praise(WatchedGame& game, Figures& figures) {
    constexpr std::pair<const char*, int> kLanguages[] = {
        {"English", Texts::EN}, {"Chinese", Texts::ZH_CN}, {"Japanese", Texts::JP}, {"Thai", Texts::TH}};
    const auto measure = [&](const char* language) {
        game.start({.level = WatchedGame::kLevel});
        game.toFullBoard();
        // Draws the board first, so that its own new letters are made before the counter is read.
        game.draw();
        const uint64_t before = counters.newGlyphs;
        // Watched only because each frame is then drawn: undrawn praise would need no letters. The
        // cost itself is dropped.
        game.watch([&] {
            for (const int combo : {3, 5, 7, 9, 11}) {
                MsgEncourageMatchCombo message;
                message.combo = combo;
                MsgDispatch::getInstance()->postMsg(message);
                game.run(1);
            }
        });
        figures.count("letters drawn while it shows", double(counters.newGlyphs - before), 0, language);
    };
    for (const auto& [name, number] : kLanguages) {
        // Set before the child process starts, which takes it over. Each language needs a process
        // of its own, since each starts the game.
        game.language = number;
        if (!game.earlierRun([&] { measure(name); })) throw std::runtime_error("A language has failed.");
    }
}

void rounds(WatchedGame& game, Figures& figures) {
    const auto play = [&game](int count) {
        for (int round = 0; round < count; ++round) {
            game.toFullBoard();
            level::playTurn(game);
            game.toQuietMap();
        }
        // Gives what the last round has left running time to end before the snapshot.
        game.run(5);
        Textures::removeUnused(); // those of the loading screen, whose tips differ
        return Living{};
    };
    game.startWithAllEvents();
    for (int visit = 0; visit < kGreetedVisits; ++visit)
        game.toQuietMap();
    // The first is complete before the second begins, which makes 50 rounds, or 10 for counts
    // alone. One node left behind in each round would show as 48 or 8.
    const Living early = play(2), late = play(game.times() ? 48 : 8);
    figures.count("nodes more than after round 2", double(late.nodes - early.nodes), 0);
    figures.count("observers more", double(late.observers - early.observers), 0);
    figures.count("timers more", double(late.timers - early.timers), 0);
    figures.count("bytes of textures more", double(late.textureBytes - early.textureBytes), 0);
    figures.count("textures, MB", game.mostTextureMegabytes(), kMegabytes);
}

} // namespace bench
