/*
 * Leads from the first screen to the login manager by way of the account platform. The button and
 * an automatic login both call Login, which asks the platform only if it doesn't know the player
 * yet. Its answer arrives later in androidOnLogin, and success there joins the direct path in
 * onLogined.
 */
#include "ui/login/platform_dialogs.h"

#include "app/bridge/channel_platform.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/session/login_manager.h"
#include "base/log.h"
#include "gui/system/system.h"

namespace {

constexpr int kPlatformWithOwnLayout = 32;
constexpr int kPlatformWithOwnButton = 14;

void trace(std::string_view text)
{
    base::log(base::LogPriority::Debug, "main", text);
}

/// The platform may have switched the account without a word, at any time. Whoever played until then has to leave.
void onLogined()
{
    CGameApplication& game = *GetGameApplication();
    if (app::isInGame() || game.GetNetConnection())
        game.ExitGame(eExitToLoginTypeLogout);
    // The login manager is looked up when the callback runs, not while the old game is still being
    // left.
    game.onceLeft([] {
        if (const auto manager = GetLoginManager())
            manager->onLogined();
    });
}

} // namespace

CAndroidLoginDialog::CAndroidLoginDialog()
    : CSingletonDialog(ChannelPlatformInterface_GetPlatformName() == kPlatformWithOwnLayout
                           ? "loginquicksimpleforkakao.layout"
                           : "loginquicksimple.layout")
{
}

void CAndroidLoginDialog::OnCreate()
{
    // A player who is already logged in keeps the button, as it leads on from here.
    if (ChannelPlatformInterface_GetPlatformName() == kPlatformWithOwnButton && !ChannelPlatformInterface_IsLogined())
        m_login->hide();
}

void CAndroidLoginDialog::ShowLogin(bool autoLogin, bool platformLogin)
{
    if (!gui::isRunning())
        return;
    GetSingletonDialogAndShowIt();
    // `autoLogin` wins if both are set, and then a player whom the platform knows isn't asked
    // again.
    if (autoLogin)
        Login();
    else if (platformLogin)
        ChannelPlatformInterface_Login(androidOnLogin);
}

void CAndroidLoginDialog::HandleLogin()
{
    trace("CAndroidLoginDialog::HandleLogin");
    Login();
}

void CAndroidLoginDialog::Login()
{
    trace("CAndroidLoginDialog::Login 1");
    trace("CAndroidLoginDialog::Login 2");
    if (ChannelPlatformInterface_IsLogined())
        return onLogined();
    trace("CAndroidLoginDialog::Login 3");
    ChannelPlatformInterface_Login(androidOnLogin);
}

void androidOnLogin(void* /*context*/, int result)
{
    // Any other result is dropped, and the game stays where it was.
    if (result == 0)
        onLogined();
}
