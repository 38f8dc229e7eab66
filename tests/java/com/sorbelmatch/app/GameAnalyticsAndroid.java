package com.sorbelmatch.app;

public final class GameAnalyticsAndroid {
    public static void addDesignEventWithEventId(String id) { Seen.call("addDesignEventWithEventId", id); }
    public static void addDesignEventWithEventId(String id, int value) {
        Seen.call("addDesignEventWithEventId", id, value);
    }
    public static void addBusinessEventWithCurrency(String currency, int amount, String type, String id,
                                                    String cart, String receipt) {
        Seen.call("addBusinessEventWithCurrency", currency, amount, type, id, cart, receipt);
    }
    public static void addCustomDimensionsSpend(String value) { Seen.call("addCustomDimensionsSpend", value); }
    public static void addCustomDimensionsChurn(String value) { Seen.call("addCustomDimensionsChurn", value); }
    public static void addLevelStart(String name, String level) { Seen.call("addLevelStart", name, level); }
    public static void addLevelComplete(String name, String level, int score) {
        Seen.call("addLevelComplete", name, level, score);
    }
    public static void addLevelFail(String name, String level) { Seen.call("addLevelFail", name, level); }
    public static String getRemoteConfigsValueAsString(String key, String otherwise) {
        Seen.call("getRemoteConfigsValueAsString", key, otherwise);
        return "B";
    }
}
