/*
 * Keeps the account, the chosen server and the earlier accounts while the player logs in. A login
 * on the platform arrives in onLogined, which stores the credentials and opens the scripts' choice
 * of server; SetSelectServerInfo stores that choice, and LoginIn has the scripts send the client
 * version. Setters go through change, because this manager may be about to give way to the next
 * one.
 */
#include "app/session/login_manager.h"

#include "app/bridge/channel_platform.h"
#include "app/frame/application.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/net_connection.h"
#include "app/settings/game_config.h"
#include "base/log.h"
#include "base/utf8.h"
#include "platform/audio.h"

namespace {

// Works through the application and not through its argument, so it needs no living manager.
void androidOnLogout(void*)
{
    GetGameApplication()->ExitGame(eExitToLoginTypeLogout, kExitReasonOther);
}

void traceLogin(int step)
{
    base::log(base::LogPriority::Debug, "main", "CAndroidLoginDialog::onLogined " + std::to_string(step));
}

} // namespace

CLoginManager::CLoginManager()
{
    if (GetGameConfigManager() && GetGameConfigManager()->isPlayBackMusic())
        CGameApplication::PlayBackGroundMusicUtil("/sound/music/dengluqu.mp3", true);
    // A remembered server that lacks even one of its four parts, such as the port, is dropped
    // whole.
    if (!m_login.server.isComplete())
        m_login.server = {};
    ChannelPlatformInterface_SetCallbackSelf(this);
    ChannelPlatformInterface_SetOnLogout(androidOnLogout);
}

CLoginManager::~CLoginManager()
{
    ChannelPlatformInterface_SetCallbackSelf(nullptr);
    Clear();
}

void CLoginManager::Init()
{
    m_state = State::Started;
    m_roles.clear();
}

// The destructor calls this too, so it must bear being run a second time.
void CLoginManager::Clear()
{
    if (CGameConfigManager* settings = GetGameConfigManager())
        settings->SetBackMusicBootState(1);
    plat::audio().stop_music(false);
    m_background.reset();
    m_state = State::Idle;
    ClearConnections();
    m_serverInfos.clear();
}

// `delta` is in milliseconds and the hook takes seconds: 16 becomes 0.016.
void CLoginManager::Run(int /*now*/, int delta)
{
    ageProbes(delta);
    app::hooks().fadeInAccountDialog(static_cast<float>(delta) / 1000);
}

void CLoginManager::Draw()
{
    if (m_state != State::Started && m_state != State::ChoosingServer)
        return;
    // Clear drops the background, so it is made again when a login screen is next drawn.
    if (!m_background)
        m_background.emplace();
    m_background->draw();
}

void CLoginManager::onLogined()
{
    traceLogin(1);
    m_sessionId = base::toWide(channelPlatformGetString(ChannelPlatformInterface_GetSessionId));
    // Stored before the server dialog opens, so that its script can already ask for the account.
    m_login.current = {base::toWide(channelPlatformGetString(ChannelPlatformInterface_GetUserID)), m_sessionId};
    traceLogin(2);
    ToServerChoose(GetSelectArea(), GetSelectServer());
    traceLogin(3);
    app::hooks().closePlatformLoginDialog();
    traceLogin(4);
}

void CLoginManager::change(std::function<void(CLoginManager&)> how)
{
    CGameApplication& game = *GetGameApplication();
    // This comes before the move below, which leaves `how` empty.
    if (game.isLeaving())
        how(*this);
    // Looks the manager up when it runs instead of keeping `this`, which may be gone by then. With
    // no manager the change is dropped.
    game.onceLeft([how = std::move(how)] {
        if (const auto manager = GetLoginManager())
            how(*manager);
    });
}

void CLoginManager::SetAccountInfo(const std::wstring& account)
{
    // The text is captured by value, since the change may run after the caller's string has gone.
    change([=](CLoginManager& manager) { manager.m_login.current.account = account; });
}

void CLoginManager::SetPassword(const std::wstring& password)
{
    change([=](CLoginManager& manager) { manager.m_login.current.password = password; });
}

const CLoginManager::HistoryAccountInfo* CLoginManager::historyAt(int index) const
{
    return index >= 0 && index < std::ssize(m_login.history) ? &m_login.history[index] : nullptr;
}

std::string CLoginManager::GetHistoryAccount(int index) const
{
    return historyAt(index) ? base::toUtf8(historyAt(index)->account) : std::string();
}

std::string CLoginManager::GetHistoryPassword(int index) const
{
    return historyAt(index) ? base::toUtf8(historyAt(index)->password) : std::string();
}

void CLoginManager::SaveAccount()
{
    // With a history of A, B, C and B as the current account, the result is B, A, C; B's earlier
    // password goes with its old entry.
    std::erase_if(m_login.history,
                  [this](const HistoryAccountInfo& earlier) { return earlier.account == GetAccount(); });
    m_login.history.insert(m_login.history.begin(), m_login.current);
    app::writeAccountFile(m_login);
}

void CLoginManager::ToServerChoose(const std::wstring& /*area*/, const std::wstring& /*server*/)
{
    VARQ_UTILS::flurryEvent(L"LoginManager_SelectServersDialog");
    m_state = State::ChoosingServer;
    app::setGameState(eGameStateLogin);
    app::hooks().finishGuiSetup();
    CallScriptFunction("SelectServersDialog.getInstanceAndShow");
}

void CLoginManager::SetSelectServerInfo(const std::wstring& area, const std::wstring& server, const std::wstring& host,
                                        const std::wstring& port, int hostType)
{
    change([=](CLoginManager& manager) {
        manager.m_login.server = {area, server, host, port};
        manager.m_hostType = hostType;
    });
}

void CLoginManager::LoginIn()
{
    VARQ_UTILS::flurryEvent(L"LoginManager_onAuthOk");
    CallScriptFunction("SendClientVersion");
}
