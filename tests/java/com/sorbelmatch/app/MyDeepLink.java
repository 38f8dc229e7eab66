package com.sorbelmatch.app;

public final class MyDeepLink {
    static native void SetDeeplinkData(String code, String channel);
}
