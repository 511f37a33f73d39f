#pragma once

#include <cstdint>
#include <string>

namespace ZVOR {

/// The account platform as the game and its scripts use it. GL thread only.
class ChannelManager {
public:
    static void ChangeUserLogin();
    static void LogoutAndRelogin();
    static bool SupportFeature(int feature);
    /// Buys game currency.
    static void StartBuyYuanbao(int64_t orderNumber, const std::wstring& itemName, int itemId, int count, double price,
                                int serviceId);

    static void EnterPlatformCenter();
    static void EnterBBS();
    static void UserFeedBack();
    static bool HasPlatformCenter();
    static bool HasPlatformForum();
    static bool HasFeedback();
    static std::wstring GetPlatformCenterName();
    static std::wstring GetPlatformForumName();
    static std::wstring GetPlatformFeedbackName();

    /// The platform's id; it may be empty.
    static std::wstring GetPlatformLoginSuffix();
    static bool IsKorea();
    /// The analytics service's application key: "FlurryId" in section "Analytics" of the settings file, else empty.
    static std::wstring GetFlurryId();

    // The same on every Android device.
    static bool IsTrdPlatform() { return true; }
    static bool IsAndroid() { return true; }
    static std::wstring GetCur3rdPlatform() { return {}; }
    static int GetLoginType() { return -1; }
    static bool FacebookInvite(const auto&...) { return true; }
    static bool CommonShare(const auto&...) { return true; }
    static void RemoveRCPFiles(const auto&...) {}
    static void EnterCustomerService(const auto&...) {}
    static void EnterGameHelp(const auto&...) {}
    static void CommonInterface(const auto&...) {}
    static void VelkuChargeHelp(const auto&...) {}
};

} // namespace ZVOR
