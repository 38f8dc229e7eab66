package com.sorbelmatch.app;

public final class MyAiHelper {
    public static void updateLanguage(String language) { Seen.call("updateLanguage", language); }
    public static void showHelp(String a, String b, String c, String d, String e, String f, String g) {
        Seen.call("showHelp", a, b, c, d, e, f, g);
    }
    public static void showFeedback(String a, String b, String c, String d, String e, String f, String g) {
        Seen.call("showFeedback", a, b, c, d, e, f, g);
    }
    public static void showMoment(String a, String b, String c, String d, String e, String f, String g) {
        Seen.call("showMoment", a, b, c, d, e, f, g);
    }
}
