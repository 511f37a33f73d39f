package org.qerro2dx.lib;

import standin.Calls;

public final class Qerro2dxRenderer {
    public native void nativeInit(int width, int height);
    public native boolean nativeRender();
    public native void nativeOnPause();
    public native void nativeOnResume();
    public native void nativeTouchBegin(float x, float y);
    public native void nativeTouchMove(float x, float y);
    public native void nativeTouchEnd(float x, float y);
    public native void nativeTouchCancel(float x, float y);
    public native void nativeSetText(String line);
    public native void nativeEnter();

    public static void setAnimationInterval(double seconds) { Calls.note("setAnimationInterval", seconds); }
    public static void openKeyboard(boolean open, String line) { Calls.note("openKeyboard", open, line); }
}
