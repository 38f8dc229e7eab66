package com.sorbelmatch.app;

public final class EasyPluginFacebook {
    static native void LoginSuccess(String userId);
    static native void LoginFailed(String message);
    static native void LoginDidCancel();
    static native void GetSelfDetailInfo(String json);
    static native void GetFriendsList(String json);
    static native void ShareDidSuccess();
    static native void ShareDidFailed(String message);
    static native void ShareDidCancel();
}
