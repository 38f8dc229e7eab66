package com.sorbelmatch.app;

public final class MyAdjust {
    public static String getAdjustAdid() { return "adid"; }
    public static String getAdjustGpsAdid() { return "gps"; }
    public static void AdjustEventIapSuccess(String token, double amount) {
        Seen.call("AdjustEventIapSuccess", token, amount);
    }
    public static void AdjustLogEvent(String token) { Seen.call("AdjustLogEvent", token); }
}
