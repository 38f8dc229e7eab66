package com.sorbelmatch.app;

/** Stands for the app's activity: facts about a made-up phone. */
public final class AppActivity {
    static native void broadcastNotification(String name);
    static native String GetOpenUUID();
    static native void OpenQuitButtonExitGame();
    static native void PurchaseSuccessTaVik(String orderId, String identifier);
    static native void PurchaseFailedTaVik(String a, String b, String c);
    static native void ExchangeSuccessTaVik(String code, String productId);
    static native void ExchangeFailedTaVik(String code, String message);
    static native void onPaySucess();
    static native void onPayFailed();
    static native void musicOn();
    static native void musicOff();
    static native void provideItem(String item);

    public static void loadAfterOnCreate() { Seen.call("loadAfterOnCreate"); }
    public static void commentApp() { Seen.call("commentApp"); }
    public static void gotoFacebookFanPage() { Seen.call("gotoFacebookFanPage"); }
    public static void gotoUrl(String url) { Seen.call("gotoUrl", url); }
    public static void CloseApp() { Seen.call("CloseApp"); }
    public static void Pasteboard(String text) { Seen.call("Pasteboard", text); }
    public static void openQuitAlert() { Seen.call("openQuitAlert"); }
    public static void appUpdate(int a, int b) { Seen.call("appUpdate", a, b); }
    public static void ExchangeWithCode(String code) { Seen.call("ExchangeWithCode", code); }
    public static void IapSuccess(String id, double amount) { Seen.call("IapSuccess", id, amount); }
    public static boolean openApp(String name, String url) {
        Seen.call("openApp", name, url);
        return true;
    }

    public static int commentAvailable() { return 1; }
    public static int isNetworkAvailable() { return 1; }
    public static int getSystemRunTime() { return 4711; }
    public static int getTimeZone() { return -3; }
    public static int getDeviceHeight() { return 2400; }
    public static int getNotchHeight() { return 88; }

    public static String getDeviceModle() { return "Téléphone 手机 📱"; }
    public static String getSystemVersion() { return "14"; }
    public static String getIapChannel() { return "TaVik"; }
    public static String getCountry() { return "CN"; }
    public static String getLanguage() { return "zh"; }
    public static String getPackName() { return "com.sorbelmatch.app"; }
    public static String getVersionName() { return "1.2.3"; }
    public static String getChannelID() { throw new IllegalStateException("no channel"); }
    public static String getOpenUDID() { return null; }
}
