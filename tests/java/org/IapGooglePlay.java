package org;

public final class IapGooglePlay {
    public static native void PurchaseSuccess(String identifier, String orderId, String receipt);
    public static native void PurchaseFailed(String identifier, int code, String message);
    public static native void RestoreSuccess(String identifier, String orderId, String receipt);
    public static native void RestoreFaild();
    public static native void UpdateToken(String identifier, String token);
    public static native void HoldonRecover();
    public static native void RequestProductSuccess();

    public static String GetLocalizePrice(String identifier) { return identifier + " for 4,99 €"; }
}
