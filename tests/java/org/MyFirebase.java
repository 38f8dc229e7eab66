package org;

import com.sorbelmatch.app.Seen;

public final class MyFirebase {
    public static native void FirebaseRemoteConfigCallback(String key, String value);

    public static void FirebaseEventIapSuccess(String name, double amount) {
        Seen.call("FirebaseEventIapSuccess", name, amount);
    }
    public static void FirebaseLogEvent(String name) { Seen.call("FirebaseLogEvent", name); }
    public static void setUserProperty(String name, String value) { Seen.call("setUserProperty", name, value); }
    public static void setLevelUp(int level) { Seen.call("setLevelUp", level); }
    public static void setEarnVirtualCurrency(String name, int amount) {
        Seen.call("setEarnVirtualCurrency", name, amount);
    }
    public static void setSpendVirtualCurrency(String name, int amount) {
        Seen.call("setSpendVirtualCurrency", name, amount);
    }
    public static void setTutorialBegin() { Seen.call("setTutorialBegin"); }
    public static void setTutorialComplete() { Seen.call("setTutorialComplete"); }
    public static void setSignUp() { Seen.call("setSignUp"); }
    public static void setLogin() { Seen.call("setLogin"); }
}
