package com.sorbelmatch.app;

import java.util.function.BooleanSupplier;

/** Launches the whole game as the app does, and reports a purchase from a thread of Java's. */
public final class Launch {
    // launch.cpp
    private static native int play(String writableFolder);
    private static native String scene();
    private static native void logIn();
    private static native int gold();
    private static native void quit();

    private static void await(String what, BooleanSupplier done) throws InterruptedException {
        for (int tenths = 0; !done.getAsBoolean(); ++tenths) {
            if (tenths == 1200) {
                System.out.println("Waited in vain for " + what);
                Runtime.getRuntime().halt(1);
            }
            Thread.sleep(100);
        }
    }

    public static void main(String[] arguments) throws InterruptedException {
        System.load(arguments[0]);
        System.load(arguments[1]);
        Thread game = new Thread(null, () -> play(arguments[2]), "game", 16 << 20);
        game.start();
        await("the home scene", () -> scene().equals("HomeScene"));
        logIn();
        await("the login", () -> gold() >= 0);

        int before = gold();
        AppActivity.PurchaseSuccessTaVik("order.1", "sorbel_gold_1");
        await("the gold", () -> gold() == before + 500);
        quit();
        game.join();
    }
}
