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

/// Finds `value` among the entries 1 to the number at `count`, or adds it to `changes` as a new one. Its number.
int findOrAdd(const Place& count, auto placeOf, const std::wstring& value, std::vector<CIniManager::Entry>& changes)
{
    const long known = std::wcstol(read(count).value_or(L"").c_str(), nullptr, 10);
    int number = 1;
    for (; number <= known; ++number) {
        const auto [section, key] = placeOf(std::to_string(number));
        const auto stored = read({section, key});
        if (stored == value)
            return number;
        if (!stored) // the count is damaged
            break;
    }
    const auto [section, key] = placeOf(std::to_string(number));
    changes.insert(changes.end(), {entry(count, std::to_wstring(number)), entry({section, key}, value)});
    return number;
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
    const CIniManager::Entry reached{"Address", base::toUtf8(server.host), address};
    // Where a match brings players of many servers together has no name, and nobody logs in there.
    if (server.server.empty())
        CIniManager(kAccountFile).WriteValues({&reached, 1});
    else
        writeWithServer({reached}, server);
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

void rememberRole(const std::wstring& account, const std::wstring& server, const RoleSummary& role)
{
    std::vector<CIniManager::Entry> changes;
    const auto userOf = [](const std::string& number) { return std::pair("Account" + number, "username"); };
    const std::string section = "Account" + std::to_string(findOrAdd({"AccountInfo", "num"}, userOf, account, changes));
    const auto nameOf = [&](const std::string& number) { return std::pair(section, "server" + number + "name"); };
    const std::string prefix = "server" + std::to_string(findOrAdd({section, "servernum"}, nameOf, server, changes));

    changes.insert(changes.end(), {{section, prefix + "lvl", std::to_string(role.level)},
                                   {section, prefix + "icon", std::to_string(role.icon)},
                                   {section, prefix + "roleid", std::to_string(role.id)}});
    CIniManager(kAccountFile).WriteValues(changes);
}

} // namespace app
