#pragma once

// What the player last logged in with, kept from one run to the next. Passwords are read if the file has any, but
// never written.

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

/// What is missing stays empty.
RememberedLogin readAccountFile();
void writeAccountFile(const RememberedLogin& login);
/// The server that has let the player in, all but its port, and the address its host stood for.
void rememberReachedServer(const ServerChoice& server, const std::string& address);
/// Adds the server to those that the player has been on, unless it is there or the list is full.
void rememberVisitedServer(const std::wstring& area, const std::wstring& server);

} // namespace app
