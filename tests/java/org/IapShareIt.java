package org;

public final class IapShareIt {
    public static native void PurchaseSuccessShareIt(String orderId, String identifier);
    public static native void PurchaseFailedShareIt(String a, String b, String c);
}
