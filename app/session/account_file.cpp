#include "app/session/account_file.h"

#include "app/settings/ini_manager.h"
#include "base/utf8.h"

#include <array>
#include <optional>

namespace app {
namespace {

constexpr size_t kAccountsInFile = 5;
constexpr int kMostVisitedServers = 29;
constexpr char kHistory[] = "AccountList";

struct Place {
    std::string_view section;
    std::string_view key;
};

constexpr Place kAccount{"Account", "LastAccount"};
constexpr Place kPassword{"Password", "LastPassword"};
constexpr Place kArea{"ServerArea", "area"};
constexpr Place kServer{"Server", "server"};
constexpr Place kHost{"Host", "host"};
constexpr Place kPort{"Port", "port"};

std::optional<std::wstring> read(const Place& place)
{
    std::string value;
    if (!CIniManager(kAccountFile).GetValueByName(place.section, place.key, value))
        return std::nullopt;
    return base::toWide(value);
}

CIniManager::Entry entry(const Place& place, std::wstring_view value)
{
    return {std::string(place.section), std::string(place.key), base::toUtf8(value)};
}

/// In one write: a crash can't leave one server's host with another's port, and the frame waits for the disk once.
void writeWithServer(std::vector<CIniManager::Entry> entries, const ServerChoice& server)
{
    entries.insert(entries.end(),
                   {entry(kArea, server.area), entry(kServer, server.server), entry(kHost, server.host)});
    CIniManager(kAccountFile).WriteValues(entries);
}

} // namespace

RememberedLogin readAccountFile()
{
    const auto text = [](const Place& place) { return read(place).value_or(L""); };
    RememberedLogin login{.server = {text(kArea), text(kServer), text(kHost), text(kPort)},
                          .current = {text(kAccount), text(kPassword)}};
    for (size_t i = 0; i < kAccountsInFile; ++i) {
        const auto account = read({kHistory, "user" + std::to_string(i)});
        if (!account)
            break;
        if (const auto password = read({kHistory, "password" + std::to_string(i)}))
            login.history.push_back({*account, *password});
    }
    return login;
}

void writeAccountFile(const RememberedLogin& login)
{
    std::vector entries{entry(kAccount, login.current.account), entry(kPassword, L""), entry(kPort, login.server.port)};
    for (size_t i = 0; i < std::min(login.history.size(), kAccountsInFile); ++i) {
        entries.push_back(entry({kHistory, "user" + std::to_string(i)}, login.history[i].account));
        entries.push_back(entry({kHistory, "password" + std::to_string(i)}, L"")); // a user counts only with both
    }
    writeWithServer(std::move(entries), login.server);
}

void rememberReachedServer(const ServerChoice& server, const std::string& address)
{
    writeWithServer({{"Address", base::toUtf8(server.host), address}}, server);
}

void rememberVisitedServer(const std::wstring& area, const std::wstring& server)
{
    if (server.empty())
        return;
    for (int number = 1; number <= kMostVisitedServers; ++number) {
        const std::string suffix = std::to_string(number);
        const auto visited = read({"ServerList", "server" + suffix});
        if (!visited) {
            const std::array entries{entry({"AreaList", "area" + suffix}, area),
                                     entry({"ServerList", "server" + suffix}, server)};
            CIniManager(kAccountFile).WriteValues(entries);
        }
        if (!visited || *visited == server)
            return;
    }
}

} // namespace app
