package com.sorbelmatch.app;

public final class LaunchImage {
    public static void RemoveStartImage() { Seen.call("RemoveStartImage"); }
}
