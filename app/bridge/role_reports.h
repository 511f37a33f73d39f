#pragma once

#include <cstdint>
#include <string>

// Reports about the played role, for the one account platform that wants them; on the others they do nothing.
namespace app {

void reportRoleCreated(int64_t roleId, const std::wstring& roleName, const std::wstring& schoolName);
void reportRoleLogin(const std::wstring& roleName, int level);
void reportRoleLogout(const std::wstring& roleName, int level, int secondsPlayed);

} // namespace app
