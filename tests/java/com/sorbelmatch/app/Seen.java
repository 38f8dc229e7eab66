package com.sorbelmatch.app;

import java.util.ArrayList;
import java.util.List;

/** What the game has called on the Java side, in order. */
public final class Seen {
    private static final List<String> calls = new ArrayList<>();

    public static synchronized void call(String method, Object... arguments) {
        StringBuilder line = new StringBuilder(method).append('(');
        for (int i = 0; i < arguments.length; ++i)
            line.append(i == 0 ? "" : ", ").append(arguments[i]);
        calls.add(line.append(')').toString());
    }

    static synchronized List<String> take() {
        List<String> taken = new ArrayList<>(calls);
        calls.clear();
        return taken;
    }
}
