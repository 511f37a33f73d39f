/*
 * Translates between the game's types and the C functions of the account platform: wide strings
 * become UTF-8 on the way out, and the platform's texts become wide on the way in. The functions
 * here keep no state, so names, flags and the suffix are asked for anew on each call. Changing the
 * account and logging out also drive the game itself, through the application hooks and the game
 * application.
 */
#include "app/bridge/channel_manager.h"

#include "app/bridge/channel_platform.h"
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/settings/game_config.h"
#include "app/settings/ini_manager.h"
#include "base/utf8.h"

#include <algorithm>

namespace ZVOR {
namespace {

// channelPlatformGetString supplies the buffer that `textFunction` fills, so a text reaches the
// game with at most 1023 bytes of UTF-8.
std::wstring wideText(void (*textFunction)(char*))
{
    return base::toWide(channelPlatformGetString(textFunction));
}

} // namespace

void ChannelManager::ChangeUserLogin()
{
    app::hooks().showLogin(false, false);
    // The new login comes back through onPlatformLogin in a later frame, not from this call.
    ChannelPlatformInterface_ChangeAccount(app::hooks().onPlatformLogin);
}

void ChannelManager::LogoutAndRelogin()
{
    ChannelPlatformInterface_LogoutPlatform();
    // The platform is only notified above; the game leaves without waiting for it to report the
    // logout.
    GetGameApplication()->ExitGame(eExitToLoginTypeLogout, kExitReasonOther);
}

bool ChannelManager::SupportFeature(int feature)
{
    return ChannelPlatformInterface_SupportFeature(feature);
}

void ChannelManager::StartBuyYuanbao(int64_t orderNumber, const std::wstring& itemName, int itemId, int count,
                                     double price, int serviceId)
{
    const std::string roleName = base::toUtf8(app::hooks().playedRole().value_or(app::PlayedRole{}).name);
    // The argument types choose the Java method: the price goes out as a float and the order
    // number as decimal text.
    ChannelPlatformInterface_Purchase(nullptr, std::to_string(orderNumber).c_str(), itemId,
                                      base::toUtf8(itemName).c_str(), count, static_cast<float>(price), serviceId, "0",
                                      roleName.c_str(), "0", "1");
}

void ChannelManager::EnterPlatformCenter()
{
    ChannelPlatformInterface_EnterPlatformCenter();
}

void ChannelManager::EnterBBS()
{
    ChannelPlatformInterface_EnterPlatformForum();
}

void ChannelManager::UserFeedBack()
{
    ChannelPlatformInterface_EnterPlatformFeedback();
}

bool ChannelManager::HasPlatformCenter()
{
    return ChannelPlatformInterface_HasPlatformCenter();
}

bool ChannelManager::HasPlatformForum()
{
    return ChannelPlatformInterface_HasPlatformForum();
}

bool ChannelManager::HasFeedback()
{
    return ChannelPlatformInterface_HasFeedback();
}

std::wstring ChannelManager::GetPlatformCenterName()
{
    return wideText(ChannelPlatformInterface_GetPlatformCenterName);
}

std::wstring ChannelManager::GetPlatformForumName()
{
    return wideText(ChannelPlatformInterface_GetPlatformForumName);
}

std::wstring ChannelManager::GetPlatformFeedbackName()
{
    return wideText(ChannelPlatformInterface_GetPlatformFeedbackName);
}

std::wstring ChannelManager::GetPlatformLoginSuffix()
{
    return wideText(ChannelPlatformInterface_GetPlatformID);
}

bool ChannelManager::IsKorea()
{
    static constexpr std::wstring_view kSuffixes[] = {L"krgp", L"krts", L"krnv", L"krlg", L"kris"};
    // The whole suffix must match, case included. An empty one, as when the host gives no answer,
    // is not Korean.
    return std::ranges::count(kSuffixes, GetPlatformLoginSuffix()) != 0;
}

std::wstring ChannelManager::GetFlurryId()
{
    std::wstring key;
    CIniManager(CGameConfigManager::kFileName).GetValueByName(L"Analytics", L"FlurryId", key);
    return key;
}

} // namespace ZVOR
