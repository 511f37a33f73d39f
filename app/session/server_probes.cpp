/*
 * Keeps the load of the listed servers up to date by opening a short-lived connection to each and
 * renewing it about once a minute. Each entry of m_probes owns its connection and remembers the
 * target, so it can be started again without the caller. An answer comes in through SetServerLoad,
 * which stores it and tells the server dialog; ageProbes uses the same way to report silence.
 */
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"

namespace {

constexpr int kProbePeriodMs = 60'000;
constexpr int8_t kNoAnswer = -1;

} // namespace

void CLoginManager::CheckLoad(const std::string& host, const std::string& port, int serverId, int connectType,
                              const std::string& gatewayHost, const std::string& gatewayPort)
{
    change([=](CLoginManager& manager) {
        manager.startProbe(serverId, {host, port, connectType, gatewayHost, gatewayPort});
    });
}

// The target comes by value because ageProbes passes the one inside the very entry that is erased
// first.
void CLoginManager::startProbe(int serverId, ProbeTarget target)
{
    m_probes.erase(serverId);
    // Whatever isn't CT_TGW is treated as a normal connection.
    const auto connectType =
        target.connectType == authc::Login::CT_TGW ? authc::Login::CT_TGW : authc::Login::CT_NORMAL;
    auto connection = std::make_unique<ZVOR::CNetConnection>(target.host, target.port, serverId, connectType,
                                                             target.gatewayHost, target.gatewayPort);
    m_probes[serverId] = {std::move(target), kProbePeriodMs, false, std::move(connection)};
}

void CLoginManager::SetServerLoad(int serverId, const authc::Login::ServerInfo& info)
{
    if (const auto probe = m_probes.find(serverId); probe != m_probes.end())
        probe->second.answered = true;
    m_serverInfos[serverId] = info;
    CallScriptFunction("SelectServersDialog.SetServerLoad", serverId, int{info.load}, 0, 0);
}

void CLoginManager::ClearConnections()
{
    m_probes.clear();
}

/// One probe a frame is renewed, which spreads a long server list over many frames.
void CLoginManager::ageProbes(int delta)
{
    for (auto& [id, probe] : m_probes) {
        probe.remainingMs -= delta;
        if (probe.remainingMs >= 0)
            continue;

        // A copy, since the script called below may erase the entry that `id` refers to.
        const int serverId = id;
        const base::LifeToken self = token();
        if (!probe.answered)
            SetServerLoad(serverId, {.load = kNoAnswer});
        // The script that was told may have ended the probes, or the login.
        if (self.alive() && m_probes.contains(serverId))
            startProbe(serverId, m_probes[serverId].target);
        // The loop can't go on: the map it walks has just been changed.
        return;
    }
}
