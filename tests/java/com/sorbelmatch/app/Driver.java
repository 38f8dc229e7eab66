package com.sorbelmatch.app;

/** The game's side of the test (driver.cpp). The thread that calls frame() is the game thread. */
final class Driver {
    static native void start(String writableFolder);
    static native void frame();
    /** What the rooms of the game have been told since the last look. */
    static native String[] told();
    /** Calls every method of the Java side, from a thread that Java doesn't know; its answers. */
    static native String[] callOut();

    /** Takes each kind of argument that the game can pass. */
    public static String shapes(String[] texts, java.util.Map<String, String> map, boolean flag, double number) {
        return String.join("+", texts) + " " + new java.util.TreeMap<>(map) + " " + flag + " " + number;
    }
}
