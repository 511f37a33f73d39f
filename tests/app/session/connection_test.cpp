/*
 * Plays whole sessions of the client against sample servers in the same process: login, entering
 * the world, changing servers, failures, silence and pauses. Time comes from a clock the tests
 * move by hand, network work is awaited by cycles, and messages and failures take effect when
 * `step` or `waitUntil` runs frames, so a test has to provide all three in the right order. The
 * outcome is read from what the server received, the scripts' notes, the tips shown and the
 * recorded exit reasons. The last two pile up over a test, so loops clear them before each round.
 */
#include "app/bridge/channel_platform.h"
#include "app/script/calls.h"
#include "app/session/awaited.h"
#include "app/session/send.h"
#include "net/login/login_protocols.h"
#include "net/protocol/handlers.h"
#include "platform/app.h"
#include "tests/app/session/session_fixture.h"
#include "tests/net/deaf_server.h"
#include "tests/net/network_cycle.h"
#include "tests/support/captured_log.h"

#include <semaphore>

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
        // The network gets a full cycle at the new time before the frame that reacts to it; the
        // other way round, the frame would miss what this period brought.
        clock.advance(5000);
        test::awaitNetworkCycle();
        step();
    }

    // Moves on second by second, with a frame each time, because one long jump would count as a
    // pause and not as waiting. It stops at the first exit, so the time asked for is an upper
    // bound.
    void watchFor(int seconds)
    {
        for (; seconds > 0 && exitReasons.empty(); --seconds) {
            clock.advance(1000);
            test::awaitNetworkCycle();
            step();
        }
    }
};

TEST_F(Connection, LeadsFromThePlatformsLoginIntoTheWorldAndBack)
{
    GameServer server({.passwords = {{"player", "SECRET"}}});
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    connectTo(server.port(), "localhost");
    // The device's data is the last thing awaited here: once the server has it, the login, the
    // role's entry and the scripts' notes can all be checked.
    ASSERT_TRUE(waitUntil([&] { return !server.received<CNotifyDeviceInfo>().empty(); })) << log();

    EXPECT_EQ(state(), eGameStateRunning);
    EXPECT_EQ(scriptCalls(), "servers version ready loginClosed");
    EXPECT_EQ(GetNetConnection()->GetUserID(), uint32_t{sample::kUserId});
    EXPECT_EQ(game().GetSeverNameInfo(), L"East--One");
    EXPECT_THAT(server.received<CEnterWorld>(),
                ElementsAre(AllOf(Field(&CEnterWorld::roleid, 7), Field(&CEnterWorld::rolesnum, 25))));
    EXPECT_THAT(host.calls("flurryEvent"), IsSupersetOf({"flurryEvent(LoginManager_SelectServersDialog, false)",
                                                         "flurryEvent(LoginManager_onAuthOk, false)"}));
    // The file keeps the address found for the host's name. The password must appear neither there
    // nor in the log.
    EXPECT_THAT(test::readFile(accountFile()), HasSubstr("localhost=127.0.0.1"));
    EXPECT_THAT(test::readFile(accountFile()) + log(), Not(HasSubstr("SECRET")));

    RunScriptString("GetNetConnection():send(kestal.gsp.CReturnToLogin())");
    // Both ends have to be finished: the client has dropped its connection and the server has
    // noticed it.
    ASSERT_TRUE(waitUntil([&] { return !GetNetConnection() && server.playerCount() == 0; })) << log();
    EXPECT_EQ(state(), eGameStateLogin);
    EXPECT_THAT(tips, IsEmpty());
    // After the return the login screen still knows the account, the area, the server and its
    // address, but the password is empty.
    EXPECT_EQ(evaluate("GetLoginManager():GetAccount(), GetLoginManager():GetPassword(), "
                       "GetLoginManager():GetSelectArea(), GetLoginManager():GetSelectServer(), "
                       "GetLoginManager():GetHost(), GetLoginManager():GetPort()"),
              "player, , East, One, localhost, " + server.port());
}

TEST_F(Connection, AVisitToAnotherServerLeavesThePlayersOwnRemembered)
{
    GameServer server;
    enterWorldOn(server);
    // The visit uses the name 'localhost', while the player's own login was made with 127.0.0.1.
    // The new name joins the known addresses, but the remembered host, server and area remain
    // those of the player's own choice.
    RunScriptString("local game = GetGameApplication() game:ExitGame(eExitToLoginTypeChangeLogin) "
                    "game:CreateCrossConnection('player', 'SECRET', 'localhost', '" +
                    server.port() + "', authc.Login.AT_AUANY)");
    step();
    ASSERT_TRUE(waitUntil([] { return GetNetConnection() && GetNetConnection()->GetUserID() != 0; })) << log();
    EXPECT_THAT(test::readFile(accountFile()), AllOf(HasSubstr("localhost=127.0.0.1"), HasSubstr("\nhost=127.0.0.1"),
                                                     HasSubstr("\nserver=One"), HasSubstr("\narea=East")));
}

TEST_F(Connection, NothingOfOneServerReachesTheNext)
{
    constexpr uint32_t kVersion = 4243;
    // Replaces the script's version message by one of type 4243 with an empty content, so that the
    // server can count how often it was sent.
    RunScriptString("function SendClientVersion() GetNetConnection():luasend("
                    "GNET.OctetsStream():compact_uint32(4243):marshal_octets(GNET.OctetsStream())) end");
    CDeleteRole request;
    request.roleid = 7;
    // Tries three ways of sending and is true as soon as one of them accepts the request.
    const auto reachesServer = [&] {
        ZVOR::CNetConnection& connection = *GetNetConnection();
        return Send(request) || connection.send(request) || connection.luasend(request.encode());
    };
    // The next server is reached both directly out of the running game and after an explicit exit.
    for (const char* leave : {"", "game:ExitGame(eExitToLoginTypeChangeLogin) "}) {
        SCOPED_TRACE(leave);
        GameServer first;
        GameServer second;
        second.setAccount("player", {.roles = {sample::makeRole(8, L"Bo")}, .lastPlayed = 8, .inBattle = true});
        enterWorldOn(first);
        EXPECT_TRUE(Send(request));
        // What has come, but waits for the next frame.
        GetNetConnection()->dispatch(nullptr, 0, std::make_unique<SReturnLogin>());
        GetNetConnection()->dispatch(nullptr, 0, aio::LuaProtocol{4242});
        RunScriptString("ZVOR.CProtocolLuaFunManager:GetInstance():RegisterLuaProtocolHandler(function(message) "
                        "if message.type == 4242 then noting 'old'() end end) local game = GetGameApplication() " +
                        std::string(leave) + "game:CreateCrossConnection('player', 'SECRET', '127.0.0.1', '" +
                        second.port() + "', authc.Login.AT_AUANY)");
        game().OnFrameStart();
        ASSERT_TRUE(waitUntil([&] {
            // Tried again on each poll: while the client counts as in the game but the new
            // connection has not entered yet, no request may be accepted, since it was meant for
            // the former server.
            EXPECT_TRUE(GetNetConnection()->hasEntered() || !app::isInGame() || !reachesServer());
            return GetNetConnection()->hasEntered();
        })) << log();
        EXPECT_THAT(exitReasons, IsEmpty());
        EXPECT_THAT(scriptCalls(), Not(HasSubstr("old")));
        // `*leave` is the first character of the text, which is zero for the empty one. So one
        // version message is expected on the direct way and none after an exit.
        EXPECT_THAT(second.received(kVersion), SizeIs(*leave ? 0 : 1)) << "the login manager has it sent";
        EXPECT_TRUE(Send(request));
        // The loop's variable hides the fixture's method of the same name, hence the full name.
        test::ClientFixture::leave();
        exitReasons.clear();
    }
}

TEST_F(Connection, AScriptMayLeaveAndConnectAnewAtOnce)
{
    GameServer server;
    server.setAccount("other", {.roles = {sample::makeRole(8, L"Bo")}});
    enterWorldOn(server);
    const std::string leave = "GetGameApplication():ExitGame(eExitToLoginTypeLogout) ";
    const std::string connect = "connect('127.0.0.1', '" + server.port() + "') ";
    // The exit, the new account and the new connection all happen within one script call, with no
    // frame between them. The exit must therefore not take the later connection down with it when
    // it is carried out.
    RunScriptString(leave + "GetLoginManager():SetAccountInfo('other') " + connect);
    ASSERT_TRUE(waitUntil([&] { return server.received<CEnterWorld>().size() == 2; })) << log();
    EXPECT_EQ(server.received<CEnterWorld>().back().roleid, 8);
    EXPECT_EQ(evaluate("GetLoginManager():GetAccount(), GetLoginManager():GetSelectServer()"), "other, One");

    // The last request counts: after leaving, connecting and leaving again there must be no
    // connection.
    RunScriptString(leave + connect + leave);
    step();
    EXPECT_EQ(GetNetConnection(), nullptr);
}

TEST_F(Connection, EveryFailureLeadsBackToAWorkingLoginScreen)
{
    // One way to fail: the rules its server starts with, the action that brings the failure about,
    // and the exit reason and tips the player must get.
    struct Case {
        const char* name;
        sample::GateRules rules;
        std::function<void(GameServer&)> provoke;
        int exitReason;
        std::vector<std::wstring> tips;
    };
    const auto logIn = [this](GameServer& server) { connectTo(server.port()); };
    // Wraps an action so that it happens after the player has entered the world; `logIn` covers
    // the failures that occur on the way there.
    const auto inWorld = [this](std::function<void(GameServer&)> then) {
        return [=, this](GameServer& server) {
            enterWorldOn(server);
            then(server);
        };
    };
    // The detail holds format specifiers on purpose. It has to reach the log as plain text, which
    // the check after the loop looks for.
    const auto serverError = [&](int code) {
        return inWorld([=](GameServer& server) { server.send(102, sample::Writer().int32(code).octets("%s%n")); });
    };
    // The connection is a local variable that expects version 2 from a server announcing 1.
    // Waiting for the tip keeps it alive until it has reported the failure.
    const auto expectingVersion2 = [this](GameServer& server) {
        ZVOR::CNetConnection connection("player", "", "127.0.0.1", server.port(), true, 2, {}, {}, {}, {}, {}, {});
        waitUntil([this] { return !tips.empty(); }); // the exit that follows ends only the game's own connection
    };
    // Reason 1 goes with a line that breaks or carries unreadable data, always with tip 1136.
    // Reason 2 covers the rest: nobody to connect to, a refused login, a server error, or being
    // sent back.
    const Case cases[] = {
        {"nobody listens", {}, [&](GameServer& s) { connectTo(s.port(), "127.0.0.2"); }, 2, {L"text 1135"}},
        {"wrong password", {.passwords = {{"player", "other"}}}, logIn, 2, {L"text 140471"}},
        {"wrong version", {.version = 1}, expectingVersion2, 2, {L"text 1137"}},
        {"steps out of order",
         {.misbehaviour = Misbehaviour::KeysBeforeChallenge},
         logIn,
         2,
         {L"text 1140ProcessKeyExchange"}},
        {"no keys",
         {.misbehaviour = Misbehaviour::AnnounceWithoutKeys},
         logIn,
         2,
         {L"text 1140OnlineAnnounce 0x6E is not enciphered"}},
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
    // One client goes through all the cases in turn, each with a server of its own, so a login
    // that works here also proves that the failure before it left nothing behind.
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        tips.clear();
        exitReasons.clear();
        GameServer server(c.rules);
        c.provoke(server);
        ASSERT_TRUE(waitUntil([&] { return !exitReasons.empty() && server.playerCount() == 0; })) << log();
        // A further cycle and two frames give a second report of the same failure the time to
        // arrive; the check below allows exactly one exit.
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
    // Both script functions destroy the connection that is just calling them. The first server
    // provokes this with the version message during a good login, the second with a refused
    // password.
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
    const test::CapturedLog verbose;
    GameServer server;
    enterWorldOn(server);
    // The client's own handler has to go first, so that the one below is the message's native
    // handler.
    ProtocolHandlers::instance().remove(SRoleList::PROTOCOL_TYPE);
    ProtocolHandlers::instance().on<SRoleList>([](const SRoleList& list) {
        if (list.gacdon == 4)
            throw GNET::Marshal::Exception();
        CallScriptFunction("native", list.gacdon);
    });
    // Each number tries another path: 1 and 5 pass the script and reach native code, 2 is kept by
    // the script, 3 fails in the script and is not passed on, and 4 fails in the native handler.
    // That 5 still arrives shows that neither failure ends the session.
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
            assert(frame.type ~= 4243)
        end))");
    for (SRoleList list; ++list.gacdon <= 5;)
        server.send(list);
    server.send(4242, sample::Writer().int32(9));

    ASSERT_TRUE(waitForScriptCall("classless")) << log();
    EXPECT_EQ(scriptCalls(),
              "script(1) native(1) script(2) script(3) error script(4) script(5) native(5) classless(4242,9)");
    EXPECT_THAT(log(), HasSubstr("the handler of message SRoleList 0xC0002 failed: GNET::Marshal::Exception"));

    // Without its native handler, a message the script lets through has nobody left to take it.
    ProtocolHandlers::instance().remove(SRoleList::PROTOCOL_TYPE);
    server.send(SRoleList());
    server.send(4243, sample::Writer().int32(9));
    // The numbers are those of the messages without a class: 0x1092 is 4242 and 0x1093 is 4243.
    // The first counts as known to nobody although the script handler ran, because it returned
    // nothing.
    for (const char* fate :
         {"SRoleList 0xC0002: handled", "SRoleList 0xC0002: its handler failed", "SRoleList 0xC0002: taken by a script",
          "SRoleList 0xC0002: the scripts' handler failed", "SRoleList 0xC0002: known to nobody",
          "message 0x1092: known to nobody", "message 0x1093: the scripts' handler failed"})
        EXPECT_TRUE(waitUntil([&] { return verbose.text().find(fate) != std::string::npos; })) << fate;
}

TEST_F(Connection, ARequestThatMayNotLeaveIsLoggedAndTheNextOneLeaves)
{
    GameServer server;
    enterWorldOn(server);
    // Two requests that must be refused on the client's side: one is too long, and the other still
    // has a default role that fails the check of its field. Neither may disturb the connection, so
    // the corrected request is the one the server gets.
    CNotifyDeviceInfo tooLong;
    tooLong.infos.emplace_back().value.resize(40'000);
    CDeleteRole request;
    EXPECT_FALSE(GetNetConnection()->send(tooLong));
    EXPECT_FALSE(GetNetConnection()->send(request));
    request.roleid = 7;
    EXPECT_TRUE(GetNetConnection()->send(request));

    ASSERT_TRUE(waitUntil([&] { return !server.received<CDeleteRole>().empty(); }));
    EXPECT_THAT(server.received<CDeleteRole>(), ElementsAre(Field(&CDeleteRole::roleid, 7)));
    EXPECT_THAT(log(), AllOf(HasSubstr("CNotifyDeviceInfo 0xC0052 is not sent: it is too long"),
                             HasSubstr("CDeleteRole 0xC0028 is not sent: a field")));
}

TEST_F(Connection, TheThirtyFirstUnansweredKeepAliveEndsTheGame)
{
    GameServer server({.misbehaviour = Misbehaviour::Silence});
    for (const bool inWorld : {false, true}) {
        SCOPED_TRACE(inWorld);
        tips.clear();
        exitReasons.clear();
        enterWorldOn(server);
        GetNetConnection()->setInWorld(inWorld);
        // Thirty periods of 5 seconds, 150 in all, pass without an answer and the game goes on;
        // the next one ends it. Being in the world changes the exit reason, not the limit or the
        // tip.
        for (int i = 0; i < 30; ++i)
            passKeepAlivePeriod();
        EXPECT_EQ(state(), eGameStateRunning);

        passKeepAlivePeriod();
        step(2);
        EXPECT_THAT(exitReasons, ElementsAre(inWorld ? kExitReasonOther : kExitReasonDisconnected));
        EXPECT_THAT(tips, ElementsAre(L"text 1136"));
    }
}

TEST_F(Connection, WhatIsSpentOnADeadLineIsAwaitedUntilTheServerHasGotIt)
{
    GameServer server({.misbehaviour = Misbehaviour::Silence});
    enterWorldOn(server);
    // Stands in for the silent server: it delivers a keep-alive carrying the time at which the
    // client would have sent it. Such an echo proves that whatever was sent before that time has
    // arrived too.
    const auto echo = [&](int64_t sentAt) {
        auto message = std::make_unique<gnet::KeepAlive>();
        message->value = static_cast<int32_t>(sentAt);
        GetNetConnection()->dispatch(nullptr, 0, std::move(message));
        step();
    };
    // A request sent at time t is still awaited after 20 seconds, because the echo of t - 3000
    // says nothing about it, so a second sending is refused. The echo of t + 2000 proves its
    // arrival and the wait for an answer starts there; 6 seconds later it is over. The second
    // round shows that the same object can be used again.
    app::Awaited order;
    for (int time = 0; time < 2; ++time) {
        const int64_t sentAt = base::nowMs();
        echo(sentAt);
        EXPECT_TRUE(order.sendWith(&CDeleteRole::roleid, 7));
        clock.advance(20'000);
        // What the server has said meanwhile comes first, and the request gets through some seconds later.
        echo(sentAt - 3000);
        EXPECT_FALSE(order.sendWith(&CDeleteRole::roleid, 7));
        echo(sentAt + 2000);
        EXPECT_TRUE(order.isWaiting()) << "the server has only just got it";
        clock.advance(6000);
        EXPECT_FALSE(order.isWaiting());
    }
    EXPECT_TRUE(order.sendWith(&CDeleteRole::roleid, 7));
    clock.advance(1000);
    echo(base::nowMs());
    EXPECT_TRUE(order.isWaiting()) << "the answer may take longer than an echo";
}

TEST_F(Connection, NobodyIsThrownOutWhileTheServerIsHeardWithoutFrames)
{
    GameServer server;
    enterWorldOn(server);
    GetNetConnection()->setInWorld(true);
    // The 500 seconds are far beyond the limit of 31 periods. No frame runs meanwhile, so the
    // echoes have to be counted when they reach the network side and not when a frame looks at
    // them.
    for (int i = 0; i < 100; ++i) {
        clock.advance(5000);
        test::awaitNetworkCycle();
        std::this_thread::sleep_for(std::chrono::milliseconds(1)); // for the echo
    }
    step(5);
    EXPECT_EQ(state(), eGameStateRunning);

    // A link that was down for a while, and is up again before anybody looks.
    game().SetConnectionLost();
    // The echo comes after the loss was noted but before the next frame, which must then find
    // nothing to report.
    GetNetConnection()->OnRecvKeepAlive(0, 0);
    step();
    EXPECT_EQ(state(), eGameStateRunning);
    EXPECT_THAT(tips, IsEmpty());
}

TEST_F(Connection, AServerThatDoesNotAnswerKeepsNobodyWaitingForEver)
{
    const test::DeafServer deaf;
    // Accepts the connection and reads, but never sends the challenge that begins a login.
    const sample::Listener dumb([](sample::Link& link) { link.receive(); });
    // It lets the player in, and says no more.
    const sample::Listener gate([](sample::Link& link) {
        sample::Gate gate(link, {});
        for (bool online = gate.admit(); online && gate.receive();) {
        }
    });
    GameServer server;
    // An empty handler takes the place of the server's usual one, so the request to enter the
    // world stays without an answer.
    server.on(CEnterWorld::PROTOCOL_TYPE, [](auto&, auto&) {});
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    struct Case {
        const char* name;
        std::string port;
        int exitReason = kExitReasonDisconnected;
        const wchar_t* tip = L"text 1136";
    };
    for (const Case& c :
         {Case{"no connection", deaf.port(), kExitReasonOther, L"text 1135"}, Case{"no challenge", dumb.port()},
          Case{"no role list", gate.port()}, Case{"no world", server.port()}}) {
        SCOPED_TRACE(c.name);
        tips.clear();
        exitReasons.clear();
        connectTo(c.port);
        // Goes on once the login is through or after 100 polls, because in the first two cases
        // there will never be a user. The result is ignored for that reason.
        waitUntil([&, frames = 0]() mutable { return GetNetConnection()->GetUserID() != 0 || ++frames == 100; });
        step(5);
        // Called to discard the notes made so far, so that the check below begins with the
        // failure.
        scriptCalls();
        clock.advance(3'600'000); // a pause is no waiting
        step();
        // The limit lies between 140 and 155 seconds of waiting, the hour that passed in a single
        // step not included.
        watchFor(140);
        EXPECT_THAT(exitReasons, IsEmpty());
        watchFor(15);
        step();
        EXPECT_THAT(exitReasons, ElementsAre(c.exitReason));
        EXPECT_THAT(tips, ElementsAre(c.tip));
        EXPECT_THAT(scriptCalls(), StartsWith("ready failed"));
        EXPECT_FALSE(game().IsShowLoginBar() || game().IsDrawingServantIntro());
    }

    // Two roles leave a choice to the player. Here the client waits for a person and not for the
    // server, so even ten minutes must not end the session.
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann"), sample::makeRole(8, L"Bo")}});
    exitReasons.clear();
    connectTo(server.port());
    ASSERT_TRUE(waitUntil([&] { return state() == eGameStateRoleList; }));
    watchFor(600);
    EXPECT_THAT(exitReasons, IsEmpty()) << "the choice of a role takes its time";
}

/// In a pocket the link may sleep too, and wakes with the player.
TEST_F(Connection, AfterAPauseTheServerHasTheTimeToBeHeard)
{
    // The order matters: moments before `game` belong to the login and those from `game` on to a
    // session that has entered.
    enum Moment { nowhere, handshake, entry, game, world };
    std::atomic<Moment> sleepsAt = nowhere;
    std::atomic<bool> isAsleep = false;
    std::binary_semaphore woken(0);
    // Makes a handler that puts the server to sleep if its moment is the one armed. The exchange
    // disarms it in the same step, so it sleeps once; `next` is a copy because a failed exchange
    // overwrites it. The blocked thread keeps the link silent until `woken` is released.
    const auto sleepAt = [&](Moment moment) {
        return [&, moment](const auto&...) {
            if (Moment next = moment; !sleepsAt.compare_exchange_strong(next, nowhere))
                return;
            isAsleep = true;
            woken.acquire();
        };
    };
    GameServer server({.beforeAnnounce = sleepAt(handshake)});
    server.beforeEntry.push_back(sleepAt(entry));
    server.on(CDeleteRole::PROTOCOL_TYPE, sleepAt(game));
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});

    // A request to the server to send back the frame inside it. That frame has type 4242, for
    // which there is no class, so it ends in the script handler that sets `heard`.
    const GNET::Octets echo(sample::frameBytes(sample::kEcho, sample::frameBytes(4242, {})));
    RunScriptString("ZVOR.CProtocolLuaFunManager:GetInstance():RegisterLuaProtocolHandler("
                    "function() heard = true return true end)");

    // Forty periods make 200 seconds, beyond the limit for silence, in which the network runs but
    // no frame does.
    const auto withoutFrames = [&] {
        for (int i = 0; i < 40; ++i) {
            clock.advance(5000);
            test::awaitNetworkCycle();
        }
    };
    // The other kind of pause: the app is paused, yet frames go on for up to 200 seconds, and
    // these must not count as waiting either.
    const auto undrawn = [&] {
        plat::app().pause();
        watchFor(200);
        EXPECT_THAT(exitReasons, IsEmpty());
        plat::app().resume();
    };
    const auto play = [&](Moment moment, const std::function<void()>& pause, bool wakes) {
        SCOPED_TRACE(testing::Message() << "moment " << moment << (wakes ? ", awake again" : ", gone for good"));
        exitReasons.clear();
        isAsleep = false;
        if (moment < game) {
            sleepsAt = moment;
            connectTo(server.port());
        } else {
            enterWorldOn(server);
            GetNetConnection()->setInWorld(moment == world);
            // Armed only after the entry is complete. Both `game` and `world` use the same
            // trigger, the request below, and differ just in the flag set above.
            sleepsAt = game;
            CDeleteRole request;
            request.roleid = 7;
            GetNetConnection()->send(request);
        }
        ASSERT_TRUE(waitUntil([&] { return isAsleep.load(); }));
        pause();
        step(2);
        EXPECT_THAT(exitReasons, IsEmpty());
        if (wakes) {
            woken.release();
            RunScriptString("heard = false");
            // Each poll sends another echo request through the comma expression and then looks
            // whether one has come back. A lost connection ends the wait too, and the check for
            // exits then tells of it.
            EXPECT_TRUE(waitUntil([&] {
                return !GetNetConnection() || (GetNetConnection()->luasend(echo), evaluate("heard") == "true");
            }));
            watchFor(30);
            EXPECT_THAT(exitReasons, IsEmpty()) << log();
        } else {
            // Nobody who only glances at it is kept from the login screen for ever.
            for (int glances = 0; glances < 10 && exitReasons.empty(); ++glances) {
                withoutFrames();
                step();
            }
            watchFor(155); // before the server has let the player in, no keep-alive tells that it is gone
            EXPECT_THAT(exitReasons, SizeIs(1));
            // The server's thread still sleeps in its handler and would stay blocked. Releasing it
            // also leaves the semaphore at zero for the next round.
            woken.release();
        }
        test::ClientFixture::leave();
    };
    // Four moments, two outcomes and two kinds of pause make sixteen sessions with the same client
    // and server.
    for (const Moment moment : {handshake, entry, game, world})
        for (const bool wakes : {true, false}) {
            play(moment, withoutFrames, wakes);
            play(moment, undrawn, wakes);
        }
}

TEST_F(Connection, PingsAreReportedInBatches)
{
    GameServer server;
    enterWorldOn(server);
    ZVOR::CNetConnection& connection = *GetNetConnection();
    connection.setInWorld(true);
    // Negative values are sent and never answered, which makes them the lost ones; the 120 from
    // zero on are answered. The game's time moves on by one with each sending, so a report's start
    // time has to be taken at the beginning of its batch.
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
    // In the first batch 20 of 140 are lost, 14 percent rounded down. Its longest ping is capped
    // at 32767, the most a signed 16-bit number holds, but the average uses the full value: (40000
    // + 119 * 10) / 120 = 343. In the second, (9 + 1190) / 120 is cut to 9, and its start is the
    // 555 set before it.
    EXPECT_THAT(reports, ElementsAre(ElementsAre(0, 32767, 10, 343, 14), ElementsAre(555, 10, 9, 9, 0)));
    EXPECT_THAT(exitReasons, IsEmpty());
}

} // namespace
