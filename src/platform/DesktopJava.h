#pragma once

#include <string>

// Stands for the app's Java side where there is none: a phone with a network, whose store sells
// everything and whose ads always play. For the game on the desktop and for tests.
class DesktopJava {
public:
    struct Device {
        std::string store = "GooglePlay";
        std::string packageName = "com.sorbelmatch.app";
        std::string version = "1.0.0";
        std::string model = "Desktop";
        std::string systemVersion = "0";
        std::string country = "US";
        std::string language = "en";
        std::string identity; // "": the game makes one up
        int height = 1920;
        int notch = 0;
        bool network = true;
    };
    enum class Purchases { Succeed, Cancelled, Unanswered };
    enum class Videos { Rewarded, ClosedEarly, NoneReady };

    static void install(const Device& device); // fills the JavaTable
    static void setNetwork(bool available);
    static void setPurchases(Purchases answer);
    static void setVideos(Videos answer);
};
