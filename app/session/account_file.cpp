#include "app/session/account_file.h"

#include "app/settings/ini_manager.h"
#include "base/utf8.h"

#include <optional>

namespace app {
namespace {

constexpr size_t kAccountsInFile = 5;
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

void write(const Place& place, std::wstring_view value)
{
    CIniManager(kAccountFile).WriteValueByName(place.section, place.key, base::toUtf8(value));
}

void writeNamesAndHost(const ServerChoice& server)
{
    write(kArea, server.area);
    write(kServer, server.server);
    write(kHost, server.host);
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
    write(kAccount, login.current.account);
    write(kPassword, L"");
    write(kPort, login.server.port);
    writeNamesAndHost(login.server);

    std::vector<CIniManager::Entry> history;
    for (size_t i = 0; i < std::min(login.history.size(), kAccountsInFile); ++i) {
        history.emplace_back("user" + std::to_string(i), base::toUtf8(login.history[i].account));
        history.emplace_back("password" + std::to_string(i), ""); // an entry counts only with both keys
    }
    CIniManager(kAccountFile).WriteValues(kHistory, history);
}

void rememberReachedServer(const ServerChoice& server, const std::string& address)
{
    write({"Address", base::toUtf8(server.host)}, base::toWide(address));
    writeNamesAndHost(server);
}

} // namespace app
