package com.qelmar.ovra.vireon;

public final class AndroidSystemInfo {
    public static int getCpuCount() { return 4; }
    public static int getTotalMemSize() { return 2048; }
    public static int getFreeMemSize() { return 512; }
    public static int getMaxCpuFreq() { return 1500; }
    public static String getCpuName() { return "cpu"; }
    public static String getAppSrc() { return "shop"; }
    public static String getOSVersion() { return "4.4"; }
    public static String getProductModel() { return "phone"; }
    public static String getCurNetWorkType() { return "wifi"; }
    public static String getMacAddress() { return "00:1A:2B:3C:4D:5E"; }
    public static String getScreenWidthInfo() { return "960"; }
    public static String getScreenHeightInfo() { return "640"; }
    public static String getVersionName() { return "1.0"; }
    public static String getPhoneNumber() { return "5550100"; }
}
