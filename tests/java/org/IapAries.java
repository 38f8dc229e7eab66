package org;

public final class IapAries {
    public static native void CallbackCurrency(String channelName, String currency);
    public static native void PurchaseSuccessAries(String orderId, String identifier);
    public static native void PurchaseFailedAries(String a, String b, String c);
}
