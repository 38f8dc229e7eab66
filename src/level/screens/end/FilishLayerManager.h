#pragma once

#include <cstddef>

// Between the end of a level and its last popup, the events get their turn on the screen: the piggy bank
// after a win, one warning before a loss. This walks their two lists; whoever starts a walk resets its index.
class FilishLayerManager {
public:
    static FilishLayerManager* getInstance();

    void resetWinLayerIndex() { m_winIndex = 0; }
    void resetFaildLayerIndex() { m_faildIndex = 0; }
    void showWinLayer();   // the next layer that has something to show, or else the popup of the win
    void showFaildLayer(); // the first warning; without one, and on every later call, the popup of the loss

private:
    size_t m_winIndex = 0, m_faildIndex = 0; // of the next layer to ask
};

// A layer of the win list. It has a `static bool checkShowWinLayer()`, true when that has shown it.
class IFilishLayerWin {
public:
    static void showNextWinLayer() { FilishLayerManager::getInstance()->showWinLayer(); }
};

// A layer of the fail list. It has a `static bool checkShowFaildLayer()`, true when that has shown it.
class IFilishLayerFaild {
public:
    static void showNextFaildLayer() { FilishLayerManager::getInstance()->showFaildLayer(); }
    static void selectGiveUp(); // fails the challenges of all events, whichever has warned
    static void selectContinue() {}
};
