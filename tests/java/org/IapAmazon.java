package org;

public final class IapAmazon {
    public static native void NativeReturnUserIdAmazon(String userId, int value);
    public static native void NativePurchaseSuccessAmazon(String orderId, String identifier, String userId,
                                                          String receipt, int sandbox);
    public static native void NativePurchaseFailedAmazon(String a, String b);
    public static native void NativeRestoreSuccessAmazon(String orderId, String identifier, String userId,
                                                         String receipt, int sandbox);
    public static native void NativeRestoreFaildAmazon();
}
