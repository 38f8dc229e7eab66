#pragma once

#include <string>

// The analytics services behind the app's Java side. Calls go out at once, on the calling thread, and
// tell nothing back; which event goes out when is decided by the managers beside this file.

class DKGameAnalytics {
public:
    static void addDesignEventWithEventId(const std::string& eventId);
    static void addDesignEventWithEventId(const std::string& eventId, int value);
    static void addBusinessEventWithCurrency(const std::string& currency, int amount,
                                             const std::string& itemType, const std::string& itemId,
                                             const std::string& cartType, const std::string& receipt);
    static void addCustomDimensionsSpend(const std::string& value);
    static void addCustomDimensionsChurn(const std::string& value);
    static void addLevelStart(const std::string& progression, const std::string& level);
    static void addLevelComplete(const std::string& progression, const std::string& level, int score);
    static void addLevelFail(const std::string& progression, const std::string& level);
    static std::string getRemoteConfigsValueAsString(const std::string& key, const std::string& defaultValue);
};

// Silent on the Amazon store channel.
class DKFirebase {
public:
    static void Event_IapSuccess(double amount); // US dollars, as in the other two
    static void LogEvent(const std::string& name);
    static void setUserProperty(const std::string& name, const std::string& value);
    static void setLevelUp(int level);
    static void setEarnVirtualCurrency(const std::string& currency, int amount);
    static void setSpendVirtualCurrency(const std::string& currency, int amount);
    static void setTutorialBegin();
    static void setTutorialComplete();
    static void setSignUp();
    static void setLogin();
};

class DKAdjust {
public:
    static void Event_IapSuccess(double amount);
    static void LogEvent(const std::string& token); // an empty one too
};

class DKFacebookEvent {
public:
    static void IapSuccess(const std::string& productId, double amount);
};
