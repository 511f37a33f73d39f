#pragma once

#include <string>

/// What the host knows of the device. Each query asks it anew; what it cannot tell is 0 or empty. GL thread only.
class CDeviceInfo {
public:
    static int GetCpuFrequency() { return 800; }
    static int GetCpuCount();
    static int GetTotalMemSize();
    static int GetFreeMemSize();
    static int GetMaxCpuFreq();
    static std::string GetCpuName();
    static std::string GetAppSrc();
    static std::string GetOSVersion();
    static std::string GetProductModel();
    static std::string GetCurNetWorkType();
    /// Without colons.
    static std::string GetMacAddress();
    static std::string GetScreenWidthInfo();
    static std::string GetScreenHeightInfo();
    static std::string GetVersionName();
    /// Empty, and the host is not asked, unless the game's texts switch it on.
    static std::string GetPhoneNumber();

    /// Runs every query.
    static void InitDeviceInfo();
    /// From the last queries, once they have given an answer.
    static void GetDeviceInfo(int& frequency, int& count, int& memory);
    /// Reports the device to the game server, if there is a connection.
    static void SendSystemInfo();

    // The same on every Android device.
    static int GetDeviceType() { return 2; }
    static std::string GetCurDeviceName() { return "android"; }
    static std::string GetIOSDevInfoFromGivenName(const std::string&) { return "Android"; }
    static int GetIOSDevInfoFromGivenType(int) { return 100; }
};
