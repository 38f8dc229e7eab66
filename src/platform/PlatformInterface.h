#pragma once

#include <atomic>
#include <string>

// The stores that sell the app.
namespace IapChannel {
enum : int {
    AppStore = 0,
    GooglePlay = 1,
    Amazon = 2,
    Catappult = 3,
    ShareIt = 4,
    AriesAha = 5,
    AriesPs = 6,
    TaVik = 9, // the partner channel
    FLAG_Error = 10
};
}

// The store channel of this copy, as currentIapChannel() gives it; an error until checkIapChannel() has run.
extern std::atomic<int> G_IapChannel;

// The game's door to the app's Java side: facts about the device and things that only the platform can
// do. Each call asks one static Java method, on the calling thread; where that is missing, the log has a
// line and the caller gets false, 0 or "".
class PlatformInterface {
public:
    // Sets G_IapChannel from the store's name; once, at start-up. An unknown name leaves it as it was.
    static void checkIapChannel();
    static std::string getPlatform(); // the channel's short code for the game server, "Error" without one

    static bool nextWorkEnable();      // whether the device has a network
    static double getSystemRunTime();  // whole seconds, which count on in the background
    static void loadDataFromAndroid(); // the first step of the start-up

    static std::string getDeviceModle();
    static std::string getDeviceEmail(); // always empty
    static std::string getSystemVersion();
    static std::string getPackageName();
    static std::string getAppVersion();
    static std::string getCountry();
    static std::string getLanguage();
    static int getTimeZone();
    static int getDeviceHeight(); // pixels, like the notches
    static int getNotchTop();
    static int getNotchBottom();
    static int getTotalMemorySize(); // 0: not known

    // Ids of the attribution service. Empty until it has answered.
    static std::string getAdjustAdid();
    static std::string getAdjustGpsAdid();
    static std::string getAdjustIdfa(); // always empty

    static bool rateAvailable();
    static void gotoRate();
    static void gotoFacebookFanPage();
    static bool openApp(const std::string& package, const std::string& url); // whether it was opened
    static void gotoUrl(const std::string& url);
    static void Pasteboard(const std::string& text);
    static void removeLaunchImage();
    static void CloseApp();
};
