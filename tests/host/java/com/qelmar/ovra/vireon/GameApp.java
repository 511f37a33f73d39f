package com.qelmar.ovra.vireon;

public final class GameApp {
    public static native void setUpBreakpad(String folder);
}
