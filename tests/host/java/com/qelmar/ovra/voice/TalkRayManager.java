package com.qelmar.ovra.voice;

import standin.Calls;

public final class TalkRayManager {
    public static native void onStartRecord(String file, int result);
    public static native void onStopRecord(int result);
    public static native void onDownloadAudio(String address, String file, int result);
    public static native void onUploadAudio(String file, String address, int result);
    public static native void onConvertAudio(String file, int result);
    public static native void onPlayAudioFinished(String file, int result);

    public static void initTalkRay(String roleId) { Calls.note("initTalkRay", roleId); }
    public static void downloadAudio(String address, String file) { Calls.note("downloadAudio", address, file); }
    public static void setPlayBackVolume(float volume) { Calls.note("setPlayBackVolume", volume); }
    public static int getVolume(int scale) { return scale / 2; }
}
