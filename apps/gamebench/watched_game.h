#pragma once

#include <cstdint>
#include <functional>

#include "figures.h"
#include "tests/rig/screens/game.h"

namespace bench {

// What some frames have cost the game thread. Times are without drawing.
struct Cost {
    int frames = 0;
    double ms = 0, worstMs = 0;
    int mostDrawCalls = 0;
    int64_t fileReads = 0, diskWaits = 0, statements = 0, javaCalls = 0;
};

// The game on a phone's screen of 1080 by 1920, with a watch on its frames. Drawing ends at the list of draw
// calls: what a desktop's driver makes of them says nothing about a phone.
class WatchedGame : public rig::Game {
public:
    static constexpr int kLevel = 1250; // in a chapter of 150

    explicit WatchedGame(bool times);
    bool times() const { return m_times; } // false: only counts are asked for

    void startWithAllEvents();
    void toQuietMap();   // past the popups that greet a player there
    void toFullBoard();  // with obstacles, at the player's first turn
    double draw();       // milliseconds, with the glyphs that are new
    double shownFrame(); // milliseconds of a frame that is drawn, without waiting for pictures
    Cost watch(const std::function<void()>& play); // draws after each frame

    double launchMs() const { return m_launchMs; }
    // Of the latest scene: the frame in which it was made and has entered, and its first drawing. The loading
    // screen has brought its textures by then; what it loads by itself counts.
    double buildMs() const { return m_buildMs; }
    double mostTextureMegabytes() const; // since the launch

protected:
    void launch() override;
    void frame(float seconds) override;

private:
    bool m_times;
    Cost* m_cost = nullptr; // while watched
    double m_launchMs = 0, m_buildMs = 0;
    int64_t m_mostTextureBytes = 0;
};

// The scenes. Each starts the game and measures.
void firstLaunch(WatchedGame& game, Figures& figures);
void laterLaunch(WatchedGame& game, Figures& figures);
void mapChapter(WatchedGame& game, Figures& figures);
void fullBoard(WatchedGame& game, Figures& figures);
void praise(WatchedGame& game, Figures& figures);
void rounds(WatchedGame& game, Figures& figures);
void popups(WatchedGame& game, Figures& figures);
void requests(WatchedGame& game, Figures& figures);

} // namespace bench
