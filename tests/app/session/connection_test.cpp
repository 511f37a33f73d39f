#include "app/bridge/channel_platform.h"
#include "app/script/calls.h"
#include "net/protocol/handlers.h"
#include "tests/app/session/session_fixture.h"
#include "tests/net/network_cycle.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using sample::GameServer;
using sample::Misbehaviour;
using test::evaluate;

struct Connection : test::Session {
    Connection() { start(); }

    void passKeepAlivePeriod()
    {
        clock.advance(5000);
        test::awaitNetworkCycle();
        step();
    }
};

TEST_F(Connection, LeadsFromThePlatformsLoginIntoTheWorldAndBack)
{
    GameServer server({.passwords = {{"player", "SECRET"}}});
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    connectTo(server.port(), "localhost");
    ASSERT_TRUE(waitUntil([&] { return !server.received<CNotifyDeviceInfo>().empty(); })) << log();

    EXPECT_EQ(state(), eGameStateRunning);
    EXPECT_EQ(scriptCalls(), "servers version ready loginClosed");
    EXPECT_EQ(GetNetConnection()->GetUserID(), uint32_t{sample::kUserId});
    EXPECT_EQ(game().GetSeverNameInfo(), L"East--One");
    EXPECT_THAT(server.received<CEnterWorld>(),
                ElementsAre(AllOf(Field(&CEnterWorld::roleid, 7), Field(&CEnterWorld::rolesnum, 25))));
    EXPECT_THAT(host.calls("flurryEvent"), IsSupersetOf({"flurryEvent(LoginManager_SelectServersDialog, false)",
                                                         "flurryEvent(LoginManager_onAuthOk, false)"}));
    EXPECT_THAT(test::readFile(accountFile()), HasSubstr("localhost=127.0.0.1"));
    EXPECT_THAT(test::readFile(accountFile()) + log(), Not(HasSubstr("SECRET")));

    RunScriptString("GetNetConnection():send(kestal.gsp.CReturnToLogin())");
    ASSERT_TRUE(waitUntil([&] { return !GetNetConnection() && server.playerCount() == 0; })) << log();
    EXPECT_EQ(state(), eGameStateLogin);
    EXPECT_THAT(tips, IsEmpty());
    EXPECT_EQ(evaluate("GetLoginManager():GetAccount(), GetLoginManager():GetPassword(), "
                       "GetLoginManager():GetSelectArea(), GetLoginManager():GetSelectServer(), "
                       "GetLoginManager():GetHost(), GetLoginManager():GetPort()"),
              "player, , East, One, localhost, " + server.port());
}

TEST_F(Connection, AVisitToAnotherServerLeavesThePlayersOwnRemembered)
{
    GameServer server;
    enterWorldOn(server);
    RunScriptString("local game = GetGameApplication() game:ExitGame(eExitToLoginTypeChangeLogin) "
                    "game:CreateCrossConnection('player', 'SECRET', 'localhost', '" +
                    server.port() + "', authc.Login.AT_AUANY)");
    step();
    ASSERT_TRUE(waitUntil([] { return GetNetConnection() && GetNetConnection()->GetUserID() != 0; })) << log();
    EXPECT_THAT(test::readFile(accountFile()), AllOf(HasSubstr("localhost=127.0.0.1"), HasSubstr("\nhost=127.0.0.1"),
                                                     HasSubstr("\nserver=One"), HasSubstr("\narea=East")));
}

TEST_F(Connection, AScriptMayLeaveAndConnectAnewAtOnce)
{
    GameServer server;
    server.setAccount("other", {.roles = {sample::makeRole(8, L"Bo")}});
    enterWorldOn(server);
    const std::string leave = "GetGameApplication():ExitGame(eExitToLoginTypeLogout) ";
    const std::string connect = "connect('127.0.0.1', '" + server.port() + "') ";
    RunScriptString(leave + "GetLoginManager():SetAccountInfo('other') " + connect);
    ASSERT_TRUE(waitUntil([&] { return server.received<CEnterWorld>().size() == 2; })) << log();
    EXPECT_EQ(server.received<CEnterWorld>().back().roleid, 8);
    EXPECT_EQ(evaluate("GetLoginManager():GetAccount(), GetLoginManager():GetSelectServer()"), "other, One");

    RunScriptString(leave + connect + leave);
    step();
    EXPECT_EQ(GetNetConnection(), nullptr);
}

TEST_F(Connection, EveryFailureLeadsBackToAWorkingLoginScreen)
{
    struct Case {
        const char* name;
        sample::GateRules rules;
        std::function<void(GameServer&)> provoke;
        int exitReason;
        std::vector<std::wstring> tips;
    };
    const auto logIn = [this](GameServer& server) { connectTo(server.port()); };
    const auto inWorld = [this](std::function<void(GameServer&)> then) {
        return [=, this](GameServer& server) {
            enterWorldOn(server);
            then(server);
        };
    };
    const auto serverError = [&](int code) {
        return inWorld([=](GameServer& server) { server.send(102, sample::Writer().int32(code).octets("%s%n")); });
    };
    const auto expectingVersion2 = [this](GameServer& server) {
        ZVOR::CNetConnection connection("player", "", "127.0.0.1", server.port(), true, 2, {}, {}, {}, {}, {}, {});
        waitUntil([this] { return !exitReasons.empty(); });
    };
    const Case cases[] = {
        {"nobody listens", {}, [&](GameServer& s) { connectTo(s.port(), "127.0.0.2"); }, 2, {L"text 1135"}},
        {"wrong password", {.passwords = {{"player", "other"}}}, logIn, 2, {L"text 140471"}},
        {"wrong version", {.version = 1}, expectingVersion2, 2, {L"text 1137"}},
        {"steps out of order",
         {.misbehaviour = Misbehaviour::KeysBeforeChallenge},
         logIn,
         2,
         {L"text 1140ProcessKeyExchange"}},
        {"no keys", {.misbehaviour = Misbehaviour::AnnounceWithoutKeys}, logIn, 2, {L"text 1140not enciphered"}},
        {"cut frame", {.misbehaviour = Misbehaviour::CutFrame}, logIn, 1, {L"text 1136"}},
        {"4 GiB", {.misbehaviour = Misbehaviour::HugeFrame}, logIn, 1, {L"text 1136"}},
        {"broken compression", {.misbehaviour = Misbehaviour::BrokenCompression}, logIn, 1, {L"text 1136"}},
        {"server error with a tip", {}, serverError(20), 2, {L"text 144808"}},
        {"server error without one", {}, serverError(21), 2, {}},
        {"disconnected", {}, inWorld([](GameServer& s) { s.disconnectAll(); }), 1, {L"text 1136"}},
        {"a message that fails its check",
         {},
         inWorld([](GameServer& s) { s.send(SDeleteRole::PROTOCOL_TYPE, base::Bytes(8)); }),
         1,
         {L"text 1136"}},
        {"sent back", {}, inWorld([](GameServer& s) { s.send(SReturnLogin()); }), 2, {}},
        {"the platform logs out", {}, inWorld([](GameServer&) { app::platformLoggedOut(); }), 2, {}},
        {"an unknown reason",
         {},
         inWorld([](GameServer&) { GetNetConnection()->onAuthError(authc::Action{7}, 0, ", why"); }),
         2,
         {L"text 1140, why"}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        tips.clear();
        exitReasons.clear();
        GameServer server(c.rules);
        c.provoke(server);
        ASSERT_TRUE(waitUntil([&] { return !exitReasons.empty() && server.playerCount() == 0; })) << log();
        test::awaitNetworkCycle();
        step(2);

        EXPECT_THAT(exitReasons, ElementsAre(c.exitReason));
        EXPECT_EQ(tips, c.tips);
        EXPECT_EQ(GetNetConnection(), nullptr);
        EXPECT_EQ(state(), eGameStateLogin);
        EXPECT_EQ(login().GetLoginState(), CLoginManager::State::Started);
        EXPECT_FALSE(game().IsShowLoginBar() || game().IsDrawingServantIntro());
    }
    EXPECT_THAT(log(), AllOf(HasSubstr("OnAuthError,a=1,e=3,detail=wrong password"),
                             HasSubstr("onServerError,e=21,detail=%s%n")));
}

TEST_F(Connection, AScriptMayDeleteItWhileItReportsAFailure)
{
    RunScriptString("function OnAuthError() GetGameApplication():DestroyGameNetConnection() end "
                    "SendClientVersion = OnAuthError");
    GameServer open;
    connectTo(open.port());
    ASSERT_TRUE(waitUntil([] { return !GetNetConnection(); }));
    EXPECT_EQ(game().GetSeverNameInfo(), L"East--One");

    GameServer shut({.passwords = {{"other", ""}}});
    connectTo(shut.port());
    ASSERT_TRUE(waitUntil([&] { return !tips.empty(); }));
}

TEST_F(Connection, MessagesGoToScriptsFirstAndSurviveFailingHandlers)
{
    GameServer server;
    enterWorldOn(server);
    ProtocolHandlers::instance().remove(SRoleList::PROTOCOL_TYPE);
    ProtocolHandlers::instance().on<SRoleList>([](const SRoleList& list) {
        if (list.gacdon == 4)
            throw GNET::Marshal::Exception();
        CallScriptFunction("native", list.gacdon);
    });
    RunScriptString(R"(
        native = noting "native"
        local handlers = ZVOR.CProtocolLuaFunManager:GetInstance()
        handlers:RegisterProtocolScriptHandler(0xC0002, function(message)
            local number = tolua.cast(message, "const kestal::gsp::SRoleList").gacdon
            noting "script"(number)
            assert(number ~= 3)
            return number ~= 2
        end)
        LuaErrorDialog.showError = function() noting "error"() end
        handlers:RegisterLuaProtocolHandler(function(frame)
            noting "classless"(frame.type, GNET.OctetsStream(frame.data):unmarshal_int32())
        end))");
    for (SRoleList list; ++list.gacdon <= 5;)
        server.send(list);
    server.send(4242, sample::Writer().int32(9));

    ASSERT_TRUE(waitForScriptCall("classless")) << log();
    EXPECT_EQ(scriptCalls(),
              "script(1) native(1) script(2) script(3) error script(4) script(5) native(5) classless(4242,9)");
    EXPECT_THAT(log(), HasSubstr("the handler of message 786434 failed: Marshal::Exception"));
}

TEST_F(Connection, ARequestThatMayNotLeaveIsLoggedAndTheNextOneLeaves)
{
    GameServer server;
    enterWorldOn(server);
    CNotifyDeviceInfo tooLong;
    tooLong.infos.emplace_back().value.resize(40'000);
    CDeleteRole request;
    EXPECT_FALSE(GetNetConnection()->send(tooLong));
    EXPECT_FALSE(GetNetConnection()->send(request));
    request.roleid = 7;
    EXPECT_TRUE(GetNetConnection()->send(request));

    ASSERT_TRUE(waitUntil([&] { return !server.received<CDeleteRole>().empty(); }));
    EXPECT_THAT(server.received<CDeleteRole>(), ElementsAre(Field(&CDeleteRole::roleid, 7)));
    EXPECT_THAT(log(), AllOf(HasSubstr("786514 is not sent"), HasSubstr("786472 is not sent")));
}

TEST_F(Connection, TheThirtyFirstUnansweredKeepAliveInTheWorldEndsTheGame)
{
    GameServer server({.misbehaviour = Misbehaviour::Silence});
    enterWorldOn(server);
    for (int i = 0; i < 40; ++i)
        passKeepAlivePeriod();
    GetNetConnection()->setInWorld(true);
    for (int i = 0; i < 30; ++i)
        passKeepAlivePeriod();
    EXPECT_EQ(state(), eGameStateRunning);

    passKeepAlivePeriod();
    step(2);
    EXPECT_THAT(exitReasons, ElementsAre(kExitReasonOther));
    EXPECT_THAT(tips, ElementsAre(L"text 1136"));
}

TEST_F(Connection, PingsAreReportedInBatches)
{
    GameServer server;
    enterWorldOn(server);
    ZVOR::CNetConnection& connection = *GetNetConnection();
    connection.setInWorld(true);
    const auto batch = [&](int lost, int firstPingMs) {
        for (int value = -lost; value < 120; ++value) {
            connection.OnSendKeepAlive(value);
            game().SetTime(game().GetServerTime() + 1);
            if (value >= 0)
                connection.OnRecvKeepAlive(value, value == 0 ? firstPingMs : 10);
        }
    };
    batch(20, 40'000);
    game().SetTime(555);
    batch(0, 9);

    ASSERT_TRUE(waitUntil([&] { return server.received<CPingStat>().size() == 2; }));
    std::vector<std::array<int64_t, 5>> reports;
    for (const CPingStat& report : server.received<CPingStat>())
        reports.push_back(
            {report.starttime, report.stat.maxping, report.stat.minping, report.stat.avgping, report.losspercent});
    EXPECT_THAT(reports, ElementsAre(ElementsAre(0, 32767, 10, 343, 14), ElementsAre(555, 10, 9, 9, 0)));
    EXPECT_THAT(exitReasons, IsEmpty());
}

} // namespace
