package com.qelmar.ovra.voice;

import standin.Calls;

public final class IFlyTekManager {
    public static native void onRecognize(String file, String text, int result);

    public static void startVoiceRecognize(String file) { Calls.note("startVoiceRecognize", file); }
}
