/*
 * Sends role events to the host through `report`, which checks the account platform first and puts
 * the platform's user name before the event's own arguments.
 */
#include "app/bridge/role_reports.h"

#include "app/bridge/channel_platform.h"
#include "app/bridge/logged_call.h"
#include "base/utf8.h"

namespace app {
namespace {

constexpr int kReportingPlatform = 8;

template <class... Arguments>
bool report(const char* method, const Arguments&... arguments)
{
    // Asked for each report; a host that can't tell gives 0, so nothing is sent.
    if (ChannelPlatformInterface_GetPlatformName() != kReportingPlatform)
        return false;
    callHost(java::kRoleReports, method, channelPlatformGetString(ChannelPlatformInterface_GetUserName), arguments...);
    // Says that the platform matched, not that the host had the method.
    return true;
}

} // namespace

void reportRoleCreated(int64_t roleId, const std::wstring& roleName, const std::wstring& schoolName)
{
    report("createRole", std::to_string(roleId), base::toUtf8(roleName), base::toUtf8(schoolName));
}

void reportRoleLogin(const std::wstring& roleName, int level)
{
    report("roleLogin", std::string(), base::toUtf8(roleName), level);
}

void reportRoleLogout(const std::wstring& roleName, int level, int secondsPlayed)
{
    // The cast puts a D in the Java signature; an int would look for a different method.
    if (report("roleLogout", std::string(), base::toUtf8(roleName), level, static_cast<double>(secondsPlayed)))
        logBridge("time = " + std::to_string(secondsPlayed) + "\n");
}

} // namespace app
