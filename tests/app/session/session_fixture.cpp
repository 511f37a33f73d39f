/*
 * Sets up a client whose main script is replaced by stubs that note their calls in the Lua table
 * `calls`, and whose tables hold just the texts and the school the tests need. The constructor
 * does not start the client, so a test can still write files or set host answers before it calls
 * start(). After that, connectTo() or enterWorldOn() brings it to a server, and
 * waitForScriptCall() and scriptCalls() read the notes.
 */
#include "tests/app/session/session_fixture.h"

#include "app/entry.h"
#include "app/script/calls.h"
#include "app/session/session.h"

namespace test {
namespace {

// `noting` returns a function that appends its name and arguments to `calls`, as in
// "load(1,40,0,0)", or the bare name if there are none. `dialog` notes each fetch and returns an
// object whose DestroyDialog notes the name with "Closed". Reading tables from binary is turned
// off because writeTable() writes XML.
constexpr char kMainScript[] = R"lua(
    CGameApplication.m_bReadXmlFromBinary = false

    calls = {}
    function noting(name)
        return function(...)
            local values = select("#", ...) > 0 and "(" .. table.concat({...}, ",") .. ")" or ""
            table.insert(calls, name .. values)
        end
    end
    local function dialog(name)
        return function() noting(name)() return {DestroyDialog = function() noting(name .. "Closed")() end} end
    end

    SelectServersDialog = {getInstanceAndShow = noting "servers", SetServerLoad = noting "load"}
    LoginWaitingDialog = {DestroyDialog = noting "ready"}
    LoginDialog = {DestroyDialog = noting "loginClosed"}
    AdvanSettingDlg = {GetMaxDisplayPlayerNum = function() return 25 end}
    BattleAutoFightDlg = {CSetVisible = function(visible) noting "autoFight"(tostring(visible)) end}
    LuaErrorDialog = {showError = noting "error"}
    SendClientVersion = noting "version"
    OnAuthError = noting "failed"
    package.loaded["ui.selectroledialog"] = {getInstanceAndShow = dialog "selectRole"}
    package.loaded["ui.createroledialog"] = {getInstance = dialog "createRole"}

    function connect(host, port)
        local login = GetLoginManager()
        login:SetSelectServerInfo("East", "One", host, port, 0)
        GetGameApplication():CreateConnection(login:GetAccount(), login:GetPassword(), host, port, true, "One", "East",
                                              authc.Login.AT_AUANY)
    end
)lua";

void composeShell()
{
    app::registerShell();
    app::registerSession();
}

// For example, 77 becomes a record with id 77 and the message "text 77", so a shown tip tells
// which id was looked up.
std::string textsOf(std::initializer_list<int> ids)
{
    std::string records;
    for (const int id : ids)
        records += "<record id='" + std::to_string(id) + "' msg='text " + std::to_string(id) + "'/>";
    return records;
}

} // namespace

Session::Session() : ClientFixture(960, 640, composeShell)
{
    replaceMainScript(kMainScript);
    writeTable("message.cstringres", textsOf({1135, 1136, 1137, 1140}));
    writeTable("message.cmessagetip", textsOf({77, 140403, 140404, 140471, 144808}));
    writeTable("role.schoolinfo", "<record id='11' name='Crane'/>");
    host.answer("getSessionId", std::string("SECRET"));

    app::Hooks& hooks = app::hooks();
    // These hooks would open the login, show tips and leave for the login screen. Here the first
    // does nothing, and the others record what they are given for the tests to compare.
    hooks.showLogin.replace([](bool, bool) {});
    hooks.addMessageTip.replace([this](const std::wstring& text, app::TipEcho) { tips.push_back(text); });
    hooks.exitGuiToLogin.replace([this](int reason) { exitReasons.push_back(reason); });
}

void Session::writeTable(const std::string& name, const std::string& records) const
{
    storage.write("/config/autoconfig/kestal.gsp." + name + ".xml", "<data>" + records + "</data>");
}

void Session::connectTo(const std::string& port, const std::string& serverHost)
{
    // Stands in for the login that the replaced showLogin hook never performs. It comes first
    // because the script's connect() reads the account and password from the login manager.
    // Nothing here waits for the connection; that is left to the caller.
    login().onLogined();
    RunScriptString("connect('" + serverHost + "', '" + port + "')");
}

void Session::enterWorldOn(sample::GameServer& server)
{
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    // Resets the clock, so that a time left from an earlier server cannot satisfy the wait below
    // at once. If that wait fails, the ASSERT ends only this helper and not the calling test.
    game().SetTime(0);
    connectTo(server.port());
    // The server's clock is the last thing it sends.
    ASSERT_TRUE(waitUntil([this] { return game().GetServerTimeSafe() > 1'000'000'000; })) << log();
    // Discards the calls of the login, so the test starts with an empty list.
    scriptCalls();
}

std::string Session::scriptCalls()
{
    const std::string calls = evaluate("table.concat(calls, ' ')");
    RunScriptString("calls = {}");
    return calls;
}

bool Session::waitForScriptCall(const std::string& call)
{
    // Looks for a part of the text and leaves the list as it is. A call noted earlier therefore
    // counts at once, and "createRole" is also found in "createRoleClosed"; empty the list with
    // scriptCalls() first where that matters.
    return waitUntil([&] { return evaluate("table.concat(calls, ' ')").find(call) != std::string::npos; });
}

} // namespace test
