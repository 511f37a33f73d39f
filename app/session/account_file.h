#pragma once

// What the player last logged in with, kept from one run to the next. Passwords are read if the file has any, but
// never written.

#include <cstdint>
#include <string>
#include <vector>

namespace app {

inline constexpr char kAccountFile[] = "LastServerAccount.ini";

struct ServerChoice {
    std::wstring area;
    std::wstring server;
    std::wstring host;
    std::wstring port;

    bool isComplete() const { return !area.empty() && !server.empty() && !host.empty() && !port.empty(); }
};

struct Credentials {
    std::wstring account;
    std::wstring password;
};

struct RememberedLogin {
    ServerChoice server;
    Credentials current;
    std::vector<Credentials> history; ///< the latest first; the file holds five
};

/// What the server list can show of a role without asking its server.
struct RoleSummary {
    int64_t id = 0;
    int level = 0;
    int icon = 0;
};

/// What is missing stays empty.
RememberedLogin readAccountFile();
void writeAccountFile(const RememberedLogin& login);
/// The server that has let the player in, all but its port, and the address its host stood for.
void rememberReachedServer(const ServerChoice& server, const std::string& address);
/// Adds the server to those that the player has been on, unless it is there or the list is full.
void rememberVisitedServer(const std::wstring& area, const std::wstring& server);
/// One for each account and server: the role played last.
void rememberRole(const std::wstring& account, const std::wstring& server, const RoleSummary& role);

} // namespace app
