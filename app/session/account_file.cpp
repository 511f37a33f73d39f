/*
 * Reads and writes the account file: the last login and server, a short history of accounts, the
 * servers visited and the roles on them. Each writing function hands an edit to change, and the
 * edit works on the content it is given, not on an earlier read. Lists are kept as numbered keys:
 * the history counts from 0, the others from 1, and a missing number ends a list.
 */
#include "app/session/account_file.h"

#include "app/settings/ini_manager.h"
#include "base/utf8.h"

#include <algorithm>
#include <optional>

namespace app {
namespace {

constexpr size_t kAccountsInFile = 5;
constexpr int kMostVisitedServers = 29;
constexpr char kHistory[] = "AccountList";

// Holds views only, so the strings must outlive it. A key put together inside a call, such as
// "user" + number, lives until that whole expression ends, which is long enough for read and
// write.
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

using Content = CIniManager::Content;

// Nullopt means a missing key, which the numbered lists take as their end.
std::optional<std::wstring> read(const Content& file, const Place& place)
{
    const auto value = file.find(place.section, place.key);
    return value ? std::optional(base::toWide(*value)) : std::nullopt;
}

void write(Content& file, const Place& place, std::wstring_view value)
{
    file.set({std::string(place.section), std::string(place.key), base::toUtf8(value)});
}

/// In one write: a crash can't leave one server's host with another's port, another client can't come between, and the
/// frame waits for the disk once.
void change(const std::function<void(Content&)>& edit)
{
    CIniManager(kAccountFile).change([&](Content& file) {
        edit(file);
        return true;
    });
}

// The port is not among these keys; writeAccountFile sets it separately.
void writeServer(Content& file, const ServerChoice& server)
{
    write(file, kArea, server.area);
    write(file, kServer, server.server);
    write(file, kHost, server.host);
}

std::vector<Credentials> readHistory(const Content& file)
{
    std::vector<Credentials> history;
    for (size_t i = 0; i < kAccountsInFile; ++i) {
        const auto account = read(file, {kHistory, "user" + std::to_string(i)});
        // A missing user ends the list, while a user without a password is only passed over.
        if (!account)
            break;
        if (const auto password = read(file, {kHistory, "password" + std::to_string(i)}))
            history.push_back({*account, *password});
    }
    return history;
}

/// Finds `value` among the entries 1 to the number at `count`, or adds it as a new one. Its number.
int findOrAdd(Content& file, const Place& count, auto placeOf, const std::wstring& value)
{
    // A missing count or one that is no number gives 0, so the loop is skipped and the value
    // becomes entry 1.
    const long known = std::wcstol(read(file, count).value_or(L"").c_str(), nullptr, 10);
    int number = 1;
    for (; number <= known; ++number) {
        const auto [section, key] = placeOf(std::to_string(number));
        const auto stored = read(file, {section, key});
        if (stored == value)
            return number;
        if (!stored) // the count is damaged
            break;
    }
    const auto [section, key] = placeOf(std::to_string(number));
    // After a full search of 2 entries this makes the count 3. If the count said 5 but entry 3 was
    // missing, the value becomes entry 3 and the count drops to 3, so entries 4 and 5 no longer
    // count.
    write(file, count, std::to_wstring(number));
    write(file, {section, key}, value);
    return number;
}

} // namespace

RememberedLogin readAccountFile()
{
    const Content file = CIniManager(kAccountFile).content();
    const auto text = [&](const Place& place) { return read(file, place).value_or(L""); };
    return {.server = {text(kArea), text(kServer), text(kHost), text(kPort)},
            .current = {text(kAccount), text(kPassword)},
            .history = readHistory(file)};
}

void writeAccountFile(const RememberedLogin& login)
{
    change([&](Content& file) {
        // Another client may have added to the file since this one read it.
        std::vector<Credentials> accounts = {login.current};
        for (const auto& earlier : {readHistory(file), login.history}) {
            // Searches accounts while it grows, so the first entry of an account wins, even within
            // one history. With B current, A and B in the file, and C and A in the login, the
            // result is B, A, C.
            std::ranges::copy_if(earlier, std::back_inserter(accounts), [&](const Credentials& one) {
                return std::ranges::find(accounts, one.account, &Credentials::account) == accounts.end();
            });
        }
        // The current account is at index 0, so the limit of 5 cuts off the later ones and never
        // this one.
        for (size_t i = 0; i < std::min(accounts.size(), kAccountsInFile); ++i) {
            write(file, {kHistory, "user" + std::to_string(i)}, accounts[i].account);
            write(file, {kHistory, "password" + std::to_string(i)}, L""); // a user counts only with both
        }
        write(file, kAccount, login.current.account);
        write(file, kPassword, L"");
        write(file, kPort, login.server.port);
        writeServer(file, login.server);
    });
}

void rememberReachedServer(const ServerChoice& server, const std::string& address)
{
    change([&](Content& file) {
        // The address is filed under the host, and this happens for a server without a name too.
        file.set({"Address", base::toUtf8(server.host), address});
        // Where a match brings players of many servers together has no name, and nobody logs in there.
        if (!server.server.empty())
            writeServer(file, server);
    });
}

void rememberVisitedServer(const std::wstring& area, const std::wstring& server)
{
    if (server.empty())
        return;
    change([&](Content& file) {
        // Ends at the first free number or at the server itself. When all 29 numbers hold other
        // servers, nothing is added. Only the server's name is compared, not its area.
        for (int number = 1; number <= kMostVisitedServers; ++number) {
            const std::string suffix = std::to_string(number);
            const auto visited = read(file, {"ServerList", "server" + suffix});
            if (!visited) {
                write(file, {"AreaList", "area" + suffix}, area);
                write(file, {"ServerList", "server" + suffix}, server);
            }
            if (!visited || *visited == server)
                return;
        }
    });
}

void rememberRole(const std::wstring& account, const std::wstring& server, const RoleSummary& role)
{
    change([&](Content& file) {
        const auto userOf = [](const std::string& number) { return std::pair("Account" + number, "username"); };
        // The account's number comes first, because its section holds the account's own list of
        // servers. For account 2 and its server 3 the section is "Account2" and the keys are
        // "server3name", "server3lvl", "server3icon" and "server3roleid".
        const std::string section =
            "Account" + std::to_string(findOrAdd(file, {"AccountInfo", "num"}, userOf, account));
        const auto nameOf = [&](const std::string& number) { return std::pair(section, "server" + number + "name"); };
        const std::string prefix = "server" + std::to_string(findOrAdd(file, {section, "servernum"}, nameOf, server));

        // The first pair is spelt out so that the list's type can be deduced from it. The values
        // are set on each call, so a role already in the file is brought up to date.
        for (const auto& [key, value] :
             {std::pair("lvl", int64_t{role.level}), {"icon", role.icon}, {"roleid", role.id}})
            file.set({section, prefix + key, std::to_string(value)});
    });
}

} // namespace app
