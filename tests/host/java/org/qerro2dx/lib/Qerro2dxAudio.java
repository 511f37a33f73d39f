package org.qerro2dx.lib;

import standin.Calls;

public final class Qerro2dxAudio {
    public static void playMusic(String path, boolean loop) { Calls.note("playMusic", path, loop); }
    public static void stopMusic(boolean release) { Calls.note("stopMusic", release); }
    public static void pauseMusic() { Calls.note("pauseMusic"); }
    public static void resumeMusic() { Calls.note("resumeMusic"); }
    public static boolean isMusicPlaying() { return false; }
    public static void setMusicVolume(float volume) {}
    public static void playEffect(String path) { Calls.note("playEffect", path); }
    public static void stopEffects() {}
    public static void resumeEffects() {}
    public static void setEffectsVolume(float volume) {}
}
