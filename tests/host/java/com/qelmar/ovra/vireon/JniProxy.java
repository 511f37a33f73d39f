package com.qelmar.ovra.vireon;

import standin.Calls;

/** An account platform that lacks hasFeedback, and whose isGuest fails. */
public final class JniProxy {
    private static volatile boolean loggedIn;
    public static volatile String serverAddress = "127.0.0.1:1";

    public static native void nativeOnLogined(int result);
    public static native void nativeOnGuestRegistered(int result);
    public static native void nativeOnLogout();

    public static void login() {
        Calls.note("login");
        new Thread(() -> {
            loggedIn = true;
            nativeOnLogined(0);
        }).start();
    }

    public static String getServerAddress() { return serverAddress; }
    public static boolean isLogined() { return loggedIn; }
    public static boolean isGuest() { throw new IllegalStateException("SECRET"); }
    public static String getUserID() { return "player"; }
    public static String getUserName() { Calls.note("getUserName"); return "龙😀"; }
    public static String getSessionId() { return "SECRET"; }
    public static String getPlatformID() { return null; }
    public static int getPlatformName() { return 8; }
    public static boolean supportFeature(int feature) { return feature == 3; }

    public static void purchase(String order, int item, String name, int count, float price, int service, String a,
                                String role, String b, String c) {
        Calls.note("purchase", order, item, name, count, price, service, a, role, b, c);
    }
}
