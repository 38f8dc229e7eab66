#pragma once

#include <string>

// Opens the customer-support screens, which belong to an SDK on the Java side, with what support wants to
// know about the player.
class AIHelp {
public:
    static std::string getLanguage(); // the SDK's code of the game's language
    static void updateLanguage();     // when the player has picked another one

    static void showHelp();
    static void showFeedback();
    static void showMoment();

    static bool checkExchageGoods(); // whether the player could exchange coins for something now
};
