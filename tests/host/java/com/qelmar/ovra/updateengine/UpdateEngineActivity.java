package com.qelmar.ovra.updateengine;

public final class UpdateEngineActivity {
    public static volatile String storage;

    public static String getAssetsOutDir() { return storage; }
    public static String getApkDir() { return ""; }
}
