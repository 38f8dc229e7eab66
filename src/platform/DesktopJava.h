#pragma once

#include <functional>
#include <string>

// Stands for the app's Java side where there is none: a phone with a network, whose store sells
// everything, whose ads always play, and whose owner has a Facebook account with a few friends. For the game
// on the desktop and for tests, which can steer every answer. Store, ads and Facebook: game thread only.
class DesktopJava {
public:
    struct Device {
        std::string store = "GooglePlay"; // or "Amazon", "ShareIt", "AriesAha", "AriesPs", "TaVik"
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
        // The file in which the store keeps this buyer's orders; two devices of one buyer name the same.
        // "": one in the writable folder.
        std::string storeBooks;
        bool storeWaits = false;              // at a start it reports nothing before deliverPurchases()
        std::string price;                    // of each product, in Google's store; "": as in the catalogue
        std::string facebookId = "fb_player"; // whose friends are "fb_friend_1" to "fb_friend_5"
    };
    enum class Purchases {
        Succeed,
        Cancelled,
        Failed,
        Unanswered,
        ReportedTwice,
        PaidUnreported, // the game hears of it at its next start, or from deliverPurchases()
    };
    enum class Videos {
        Rewarded,
        RewardedLate,    // 0.2 s after the video has closed
        RewardedTooLate, // 2 s after it
        ClosedEarly,
        Silent,    // it starts, and nothing more is heard of it
        NoneReady, // and no interstitial either
    };
    enum class Dialogs { Succeed, Cancelled, Failed, Unanswered }; // Facebook's login and share

    static void install(const Device& device); // fills the JavaTable; every answer is the first of its kind
    static void onCloseApp(std::function<void()> end); // else the game's wish to end is ignored
    static void setNetwork(bool available);
    static void setPurchases(Purchases answer);
    static void deliverPurchases(); // those paid and not taken by the game; also done at each start
    static void setVideos(Videos answer);
    static void setFacebook(Dialogs answer);
};
