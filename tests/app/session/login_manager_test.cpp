/*
 * Takes a client through its login stage against sample servers: what follows the role list, how a
 * role is created, when the request to enter the world goes out, what the account file keeps, how
 * servers are probed for their load, and how long the login picture and music last. The scripts
 * only note their calls, and scriptCalls() returns and empties that list, so a check covers what
 * happened since the last one. Network results are awaited with waitUntil() or
 * waitForScriptCall(), while login().Run() moves the probes' clock by hand.
 */
#include "app/script/calls.h"
#include "platform/audio.h"
#include "tests/app/session/session_fixture.h"

namespace {

using namespace kestal::gsp;
using namespace testing;
using sample::GameServer;
using sample::makeRole;
using test::evaluate;
using State = CLoginManager::State;

using LoginManager = test::Session;

// A sole role is entered without asking, whichever role the account says was played last, and so
// is the role that is in a battle. Otherwise the player has to create or select one.
TEST_F(LoginManager, TheRoleListDecidesWhatComesNext)
{
    struct Case {
        const char* name;
        sample::Account account;
        std::string calls;
        State state;
        // The role id expected in the request to enter the world, or 0 where the player still has
        // to choose.
        int64_t entered;
        // The size of the role list and the role chosen in advance, in the form evaluate() gives
        // two values.
        std::string listed;
    };
    const RoleInfo ann = makeRole(7, L"Ann");
    const RoleInfo bo = makeRole(8, L"Bo");
    const Case cases[] = {
        {"none", {}, " createRole", State::CreatingRole, 0, "0, 0"},
        {"two", {{ann, bo}, 8}, " selectRole", State::SelectingRole, 0, "2, 8"},
        {"one", {{ann}, 7}, "", State::Idle, 7, "1, 7"},
        {"one, never played", {{ann}, 0}, "", State::Idle, 7, "1, 7"},
        {"one, and another played last", {{ann}, 8}, "", State::Idle, 7, "1, 7"},
        {"in a battle", {{ann, bo}, 8, true}, "", State::Idle, 8, "0, 0"},
        {"nobody in a battle", {{ann, bo}, 0, true}, " selectRole", State::SelectingRole, 0, "2, 0"},
    };
    start();
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        GameServer server;
        server.setAccount("player", c.account);
        // Does nothing, so the request stays unanswered and the checks below see the client before
        // it is in the world.
        server.on<CEnterWorld>([](sample::Player&, const CEnterWorld&) {});
        connectTo(server.port());
        ASSERT_TRUE(waitForScriptCall("loginClosed")) << log();

        EXPECT_EQ(scriptCalls(), "servers version ready loginClosed" + c.calls);
        EXPECT_EQ(login().GetLoginState(), c.state);
        // Only the role in a battle goes in straight from the login state: its list is "0, 0"
        // though 8 is entered. The account without roles also has "0, 0", but enters nothing and
        // so has reached the role list.
        EXPECT_EQ(state(), c.listed == "0, 0" && c.entered ? eGameStateLogin : eGameStateRoleList);
        EXPECT_EQ(evaluate("GetLoginManager():GetRoleList():size(), GetLoginManager():GetPreLoginRoleID()"), c.listed);
        EXPECT_EQ(game().IsShowLoginBar() && game().IsDrawingServantIntro(), c.entered != 0);
        if (c.entered != 0) {
            // The request may still be on its way when the script call is noted, and the next line
            // needs at least one element.
            ASSERT_TRUE(waitUntil([&] { return !server.received<CEnterWorld>().empty(); }));
            EXPECT_EQ(server.received<CEnterWorld>()[0].roleid, c.entered);
        }
        leave();
    }
}

TEST_F(LoginManager, ACreatedRoleEntersTheWorldAndARefusalIsShown)
{
    host.answer("getPlatformName", 8);
    start();
    GameServer server;
    connectTo(server.port());
    ASSERT_TRUE(waitForScriptCall("createRole"));
    // Drops the calls made up to here, so that the check after the role is created sees only what
    // closes the dialog.
    scriptCalls();
    // Builds the request by hand, as a script would: the name, then 11 for the school, which the
    // fixture's table calls Crane, and 3 for the shape checked below. The payload is marshalled
    // first because the frame holds it as octets behind the message type.
    RunScriptString(R"(
        function create(name)
            local payload, frame = GNET.OctetsStream(), GNET.OctetsStream()
            payload:marshal_wstring(name):marshal_int32(11):marshal_int32(3)
            frame:compact_uint32(0xC0003):marshal_octets(payload)
            GetNetConnection():luasend(frame)
        end)");

    SCreateRoleError error;
    // Code 4 has a text of its own, 6 and 7 share one, and 77 has no special case and is looked up
    // under its own number. The empty name sent afterwards brings the fifth tip, the same as for 6
    // and 7.
    for (const int code : {4, 6, 7, 77}) {
        error.errorcode = code;
        server.send(error);
    }
    RunScriptString("create ''");
    ASSERT_TRUE(waitUntil([&] { return tips.size() == 5; })) << log();
    EXPECT_THAT(tips, ElementsAre(L"text 140404", L"text 140403", L"text 140403", L"text 77", L"text 140403"));

    // The emoji lies outside the 16-bit range of Unicode, so the name also tests the conversions
    // on the way to the server, back into the role list and out to the host.
    RunScriptString("create '侠😀'");
    ASSERT_TRUE(waitUntil([] { return state() == eGameStateRunning; })) << log();
    // The dialog is fetched through getInstance once more in order to close it, and the fixture
    // notes that fetch as another "createRole".
    EXPECT_EQ(scriptCalls(), "createRole createRoleClosed");
    EXPECT_EQ(evaluate("GetLoginManager():GetRoleList()[0].rolename"), "侠😀");
    const int64_t id = login().GetPreLoginRoleID();
    EXPECT_EQ(login().GetRoleInfoByID(id)->shape, 3);
    EXPECT_EQ(login().GetRoleInfoByID(id + 1), nullptr);
    EXPECT_THAT(host.calls("createRole"), ElementsAre("createRole(player, " + std::to_string(id) + ", 侠😀, Crane)"));
}

// With a single role the client would enter at once, but while the tables are not ready it has to
// hold the request back and send it exactly once later.
TEST_F(LoginManager, TheRequestToEnterWaitsForTheTables)
{
    start();
    CGameApplication::m_bXmlBeanReady = false;
    GameServer server;
    server.setAccount("player", {.roles = {makeRole(7, L"Ann")}});
    connectTo(server.port());
    ASSERT_TRUE(waitUntil([&] { return game().IsWaitToEnterWorld(); }));

    game().AddAsyncLoadBeanTask();
    ASSERT_TRUE(waitUntil([] { return state() == eGameStateRunning; }));
    // Reporting the tables ready a second time must not send a second request. One would have gone
    // out before the message below, and ElementsAre with a single matcher would then fail.
    game().OnXmlBeanReady();
    GetNetConnection()->send(CUserOffline());
    ASSERT_TRUE(waitUntil([] { return state() == eGameStateLogin; }));
    // The 25 is what GetMaxDisplayPlayerNum returns in the fixture's main script.
    EXPECT_THAT(server.received<CEnterWorld>(),
                ElementsAre(AllOf(Field(&CEnterWorld::roleid, 7), Field(&CEnterWorld::rolesnum, 25))));
}

TEST_F(LoginManager, RemembersTheLastFiveAccountsAndNoPassword)
{
    // An entry without a password key is skipped, while one with an empty password counts. Reading
    // stops at the first missing number, so user4 is not found behind the absent user3.
    test::writeFile(accountFile(), "[Password]\nLastPassword=old\n[Host]\nhost=half.example\n[AccountList]\n"
                                   "user0=a\npassword0=kept\nuser1=lacks its password\nuser2=b\npassword2=\n"
                                   "user4=behind a gap\npassword4=\n");
    start();
    const auto history = [] {
        std::vector<std::string> accounts;
        // Runs one past either end of what can be filled, since an index out of range has to give
        // an empty string.
        for (int i = -1; i <= 6; ++i)
            accounts.push_back(login().GetHistoryAccount(i));
        return accounts;
    };
    EXPECT_THAT(history(), ElementsAre("", "a", "b", "", "", "", "", ""));
    EXPECT_EQ(login().GetHistoryPassword(0), "kept");
    EXPECT_EQ(login().GetPassword(), L"old");
    EXPECT_EQ(login().GetHost(), L"");

    // Each saved account moves to the front. The last one, b, is already in the list and must move
    // instead of appearing twice; the second has brackets and an equals sign, which mean something
    // in this file format.
    for (const wchar_t* account : {L"c", L"[侠]=😀", L"e", L"f", L"b"}) {
        login().SetAccountInfo(account);
        login().SetPassword(L"SECRET");
        login().SaveAccount();
    }
    EXPECT_THAT(history(), ElementsAre("", "b", "f", "e", "[侠]=😀", "c", "a", ""));
    // Saving also removes the passwords that were in the file before, not just the new one.
    EXPECT_THAT(test::readFile(accountFile()), Not(ContainsRegex("SECRET|kept|old")));

    leave();
    // Six accounts were listed until leave(); the oldest, a, is then gone and the latest five
    // remain.
    EXPECT_THAT(history(), ElementsAre("", "b", "f", "e", "[侠]=😀", "c", "", ""));
    EXPECT_EQ(login().GetAccount(), L"b");
}

TEST_F(LoginManager, ProbesReportTheLoadAndAreRenewedOneAFrame)
{
    start();
    // Silences two functions that would otherwise mix "failed" and "ready" into the load calls
    // compared below.
    RunScriptString("function OnAuthError() end LoginWaitingDialog.DestroyDialog = OnAuthError");
    // This server expects the preface, which names the host and port given to the third probe. The
    // first probe reaches the same port without it and gets no load.
    GameServer gateway({.load = 90, .preface = "tgw_l7_forward\r\nHost:far.example:1\r\n\r\n"});
    GameServer confused({.misbehaviour = sample::Misbehaviour::KeysBeforeChallenge});
    RunScriptString("GetLoginManager():CheckLoad('127.0.0.2', " + gateway.port() + ", 1)");
    login().CheckLoad("127.0.0.1", confused.port(), 2);
    login().CheckLoad("far.example", "1", 3, authc::Login::CT_TGW, "127.0.0.1", gateway.port());
    ASSERT_TRUE(waitForScriptCall("load")) << log();
    ASSERT_TRUE(waitUntil([&] { return log().find("a=5") != std::string::npos; }));
    EXPECT_EQ(scriptCalls(), "load(3,90,0,0)");
    login().Run(0, 10); // the waiting may have taken no frame at all

    // A probe without an answer is reported with a load of -1 when it is renewed. Although more
    // than a minute has passed for all three, this frame reports only the first; the second
    // follows after another 1,000 + 58,999 ms.
    login().Run(0, 60'001);
    EXPECT_EQ(scriptCalls(), "load(1,-1,0,0)");
    login().Run(0, 1'000);
    EXPECT_EQ(scriptCalls(), "");
    login().Run(0, 58'999);
    EXPECT_EQ(scriptCalls(), "load(2,-1,0,0)");

    // The third has answered, so it is renewed in silence, and through its gateway again.
    login().CheckLoad("127.0.0.2", gateway.port(), 1);
    login().Run(0, 59'500);
    ASSERT_TRUE(waitForScriptCall("load"));
    EXPECT_EQ(scriptCalls(), "load(3,90,0,0)");
    // A failed probe must not send the player back to the login screen.
    EXPECT_THAT(exitReasons, IsEmpty());
}

// The script that receives a load may clear the connections or leave the game while the login
// manager is still in the middle of reporting to it.
TEST_F(LoginManager, TheServerListMayEndTheProbesWhenItHearsOfOne)
{
    start();
    GameServer server;
    for (const std::string end : {"GetLoginManager():ClearConnections()", "GetGameApplication():ExitGame(0, 2)"}) {
        RunScriptString("function SelectServersDialog.SetServerLoad(...) noting 'load'(...) " + end + " end");
        login().CheckLoad("127.0.0.1", server.port(), 1);
        ASSERT_TRUE(waitForScriptCall("load(1,40,0,0)"));
        step();

        scriptCalls();
        login().CheckLoad("127.0.0.1", server.port(), 2);
        login().Run(0, 60'001);
        step();
        // Another minute brings no further report, because the script ended the probe during the
        // first one.
        login().Run(0, 60'001);
        EXPECT_EQ(scriptCalls(), "load(2,-1,0,0)");
    }
}

TEST_F(LoginManager, PictureAndMusicLastUntilTheWorldIsEntered)
{
    constexpr uint32_t kGreen = 0xFF00FF00;
    const std::string picture = "/image/login/zhongnanshan.jpg";
    storage.write(picture, test::plainPng(8, 8, kGreen));
    storage.write("/sound/music/dengluqu.mp3", "music");
    start();
    game().SetUIDrawing(false);
    // Reading the picture again would cost a frame.
    storage.write(picture, "damaged");
    step(61);
    EXPECT_EQ(pixel(1, 1), kGreen);
    // The file has to be whole again before the context is lost, as the texture is then rebuilt
    // from it.
    storage.write(picture, test::plainPng(8, 8, kGreen));
    loseContext();
    step();
    EXPECT_EQ(pixel(1, 1), kGreen);
    // Close to the far corner of the 960 by 640 screen, so the 8 by 8 picture must have been
    // stretched over all of it.
    EXPECT_EQ(pixel(958, 638), kGreen);
    EXPECT_THAT(plat::recording_audio().record().music, EndsWith("artres/sound/music/dengluqu.mp3"));

    game().StartGame();
    step();
    EXPECT_NE(pixel(1, 1), kGreen);
    EXPECT_FALSE(plat::audio().music_playing());
}

} // namespace
