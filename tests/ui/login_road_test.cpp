/*
 * Plays the way from the first screen through server choice, role list and role creation into the
 * world, against a game server that runs within the test. Taps and typed text go in at one end;
 * windows, tips, the login manager and the messages received by the server are examined at the
 * other. The platform's answers and the server's accounts must be set before the step that asks
 * for them, mostly before play(). Network answers take some frames, so the tests wait for a screen
 * before they go on. Some tests start on an empty screen instead and open a login dialog directly.
 */
#include "app/bridge/channel_platform.h"
#include "app/frame/game_state.h"
#include "app/frame/hooks.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "base/random.h"
#include "base/utf8.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "gui/resources/logger.h"
#include "platform/input/keyboard.h"
#include "protocol/common.h"
#include "samples/server/game/roles.h"
#include "tests/support/captured_log.h"
#include "tests/ui/ui_fixture.h"
#include "ui/login/account_dialog.h"
#include "ui/login/quick_dialog.h"

namespace {

using namespace testing;
using kestal::gsp::CDeleteRole;
using kestal::gsp::CEnterWorld;

constexpr char kLoginButton[] = "loginquicksimple/LoginBtn1";

struct LoginRoad : test::Player {
    LoginRoad()
    {
        // The platform names the server's address, so every login that goes through the server
        // list ends at the local server.
        host.answer("getServerAddress", "127.0.0.1:" + server.port());
        server.setAccount("player", sample::veteranAccount());
        // This account is never logged in; its role only makes the name Bo Lin taken.
        server.setAccount("friend", {.roles = {sample::makeRole(4711, L"Bo Lin")}});
    }

    void goToRoleList()
    {
        play();
        tapOn(kLoginButton);
        tapOn("SelectServers/enter");
        // A failed ASSERT leaves only this helper, not the test that called it, and it needs a
        // function that returns void.
        ASSERT_TRUE(waitFor("SelectRole"));
    }

    void chooseSampleServer() const
    {
        // For tests that open a login dialog on an empty screen, where no server list has made the
        // choice.
        GetLoginManager()->SetSelectServerInfo(L"East", L"One", L"127.0.0.1", base::toWide(server.port()), 0);
    }

    /// The width of a label's text as it is drawn, and as it would be with every character shown.
    static std::pair<float, float> widths(const std::string& label, const std::string& plain)
    {
        // If a name were read as markup, its tags would be missing from the rendered string and
        // the first width would fall short of the second.
        const gui::Window& shown = window(label);
        return {shown.getRenderedString().getHorizontalExtent(&shown), shown.getFont()->getTextExtent(plain)};
    }

    sample::GameServer server;
};

TEST_F(LoginRoad, LeadsFromTheFirstScreenIntoTheWorldAndBack)
{
    play();
    const gui::Vector2f button = centreOf(kLoginButton);
    // 110 pixels left of the centre is on the button but beside its caption. Red is the lowest
    // byte and blue the third, and red must be more than twice as strong.
    const uint32_t lacquer = pixel(button.d_x - 110, button.d_y);
    EXPECT_GT(lacquer & 0xFF, 2 * (lacquer >> 16 & 0xFF)) << "the button is drawn, in red";

    tapOn(kLoginButton);
    EXPECT_FALSE(shows(kLoginButton));
    // The load is filled in only after the server has been asked, so the text has to be waited
    // for.
    ASSERT_TRUE(waitUntil([] { return textOf("SelectServers/server2/load").ends_with("Quiet"); }));
    tapOn("SelectServers/server2");
    tapOn("SelectServers/enter");

    ASSERT_TRUE(waitFor("SelectRole"));
    EXPECT_EQ(game().GetSeverNameInfo(), L"River Lands--Misty Ferry");
    EXPECT_EQ(textOf("SelectRole/role2/about"), "Level 9 · Iron Tiger");
    EXPECT_FALSE(shows("SelectRole/role3"));
    tapOn("SelectRole/create");

    // Blanks alone do not count as a name, and Bo Lin belongs to another account, so names are
    // unique over the whole server. After each refusal the screen stays open for the next try.
    for (const auto& [name, refusal] :
         {std::pair("   ", "Names have 1 to 12 letters."), {"Bo Lin", "That name is taken."}}) {
        typeInto("CreateRole/name", name);
        tapOn("CreateRole/create");
        ASSERT_TRUE(waitUntil([&] { return Value(tips(), Contains(refusal)); })) << refusal;
    }

    tapOn("CreateRole/school3");
    typeInto("CreateRole/name", "小云");
    tapOn("CreateRole/create");
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_EQ(mainRole().strName, L"小云");
    EXPECT_EQ(mainRole().schoolName, L"Drifting Cloud");
    EXPECT_TRUE(app::isInGame() && manager().IsGameStarted());
    EXPECT_FALSE(game().IsShowLoginBar());

    // A new hero's guide locks the screen for ten seconds.
    const int usualFrameTime = std::exchange(frameTime, 500);
    // 26 frames of 500 ms are 13 seconds, which outlasts the lock in few steps. The usual frame
    // time comes back before the next taps.
    step(26);
    frameTime = usualFrameTime;
    tapOn("Hud/leave/button");
    tapOn(inBox("Cancel"));
    EXPECT_TRUE(app::isInGame());
    tapOn("Hud/leave/button");
    tapOn(inBox("OK"));
    ASSERT_TRUE(waitFor(kLoginButton));
    EXPECT_FALSE(shows("Place") || app::isInGame() || manager().IsGameStarted());

    // The second time round the new role is on the list, and the server is remembered.
    tapOn(kLoginButton);
    // No server is tapped this time; the name checked below must come from the earlier choice.
    tapOn("SelectServers/enter");
    ASSERT_TRUE(waitFor("SelectRole/role3"));
    EXPECT_EQ(game().GetSeverNameInfo(), L"River Lands--Misty Ferry");
    tapOn("SelectRole/role2");
    tapOn("SelectRole/enter");
    ASSERT_TRUE(waitFor("Place"));
    // The list of received messages also covers the first visit, so only the last one tells which
    // role was chosen now.
    EXPECT_EQ(server.received<CEnterWorld>().back().roleid, 1002);
    EXPECT_EQ(mainRole().strName, L"Stone Lantern");

    EXPECT_THAT(log(), Not(HasSubstr("LUA ERROR")));
    EXPECT_EQ(guiLog(), "");
}

TEST_F(LoginRoad, EveryScreenHasAWayBack)
{
    goToRoleList();
    tapOn("SelectRole/create");
    tapOn("CreateRole/back");
    tapOn("SelectRole/back");
    // Leaving the role list must also drop the connection, or the next login would start with an
    // old one.
    EXPECT_EQ(GetNetConnection(), nullptr);
    tapOn(kLoginButton);
    tapOn("SelectServers/back");
    EXPECT_TRUE(shows(kLoginButton));
    EXPECT_FALSE(shows("CreateRole") || shows("SelectRole") || shows("SelectServers") || !tips().empty());
}

TEST_F(LoginRoad, ARoleIsDeletedWithACodeAndTheLastOneEntersByItself)
{
    goToRoleList();
    tapOn("SelectRole/role2");
    tapOn("SelectRole/delete");
    savePicture("delete_role");
    // The code is read from the dialog itself, as the player would do it.
    typeInto("FreePet/codeedit", textOf("FreePet/code"));
    tapOn("FreePet/OK");
    // With one of two roles gone, the remaining one is not offered for choice but enters directly.
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_EQ(server.received<CDeleteRole>().size(), 1);
    EXPECT_EQ(mainRole().strName, L"Autumn Reed");
    EXPECT_FALSE(shows("SelectRole") || shows("FreePet"));
}

TEST_F(LoginRoad, AnAnswerThatComesLateLeavesNoScreenOverTheWorld)
{
    goToRoleList();
    tapOn("SelectRole/create");
    typeInto("CreateRole/name", "Mei");
    // While the server is mute the request to create a role stays unanswered, which gives the
    // player time to go back to the list. The answer is then sent by hand and must still lead into
    // the world, and close the list that is open by now.
    server.setMute(true);
    tapOn("CreateRole/create");
    tapOn("CreateRole/back");
    ASSERT_TRUE(shows("SelectRole"));
    server.setMute(false);
    kestal::gsp::SCreateRole created;
    created.newinfo = sample::makeRole(1001, L"Mei");
    server.send(created);
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_FALSE(shows("SelectRole"));

    leave();
    tapOn(kLoginButton);
    tapOn("SelectServers/enter");
    ASSERT_TRUE(waitFor("SelectRole"));
    tapOn("SelectRole/create");
    // The same from the other side: the creation screen is open when a deletion and a list with a
    // single role arrive. That role enters by itself, so the creation screen has to go.
    kestal::gsp::SRoleList rest;
    rest.roles = {sample::makeRole(1002, L"Mei")};
    kestal::gsp::SDeleteRole deleted;
    deleted.roleid = 1001;
    server.send(deleted);
    server.send(rest);
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_FALSE(shows("CreateRole"));
}

TEST_F(LoginRoad, ATypedAccountStaysChosenUntilAnotherIs)
{
    server.setAccount("mei", {.roles = {sample::makeRole(7, L"Mei")}});
    play();
    tapOn(kLoginButton);
    EXPECT_THAT(textOf("SelectServers/player"), HasSubstr("as player."));
    tapOn("SelectServers/account");
    tapOn("loginquick/LoginBtn1");
    // The account dialog fades in over two seconds; 2100 ms brings it to its end before anything
    // is typed.
    advance(2100);
    typeInto("LoginDialog/nameEdit__auto_editbox__", "mei");
    // Tapping the server's name leads back to the server screen and takes the typed account along.
    tapOn("LoginDialog/servername");
    EXPECT_THAT(textOf("SelectServers/player"), HasSubstr("as mei."));
    tapOn("SelectServers/enter");
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_EQ(mainRole().strName, L"Mei");

    // The platform still reports player, the user known before, so the typed mei stays. Only a
    // different user, ann, replaces it.
    for (const char* platformAccount : {"player", "ann"}) {
        host.answer("getUserID", platformAccount);
        leave();
        tapOn(kLoginButton);
        // One side has to be a std::string, since two character pointers would be compared by
        // address.
        const std::string expected = platformAccount == std::string("player") ? "mei" : platformAccount;
        EXPECT_THAT(textOf("SelectServers/player"), HasSubstr("as " + expected + "."));
        tapOn("SelectServers/back");
    }
}

TEST_F(LoginRoad, ACorrectedPasswordIsKeptWhileAServerIsChosen)
{
    play();
    tapOn(kLoginButton);
    // The second password is the beginning of the first, so letters left over from the longer one,
    // or an appended secret12secret, would be noticed.
    for (const std::string password : {"secret12", "secret"}) {
        tapOn("SelectServers/account");
        tapOn("loginquick/LoginBtn1");
        advance(2100);
        typeInto("LoginDialog/keyEdit", password);
        tapOn("LoginDialog/servername");
        EXPECT_EQ(base::toUtf8(GetLoginManager()->GetPassword()), password);
    }
}

TEST_F(LoginRoad, ALostConnectionLeadsBackAndSaysSo)
{
    goToRoleList();
    tapOn("SelectRole/create");
    // The name box opens the phone's keyboard, which has to close together with the screen when
    // the connection is lost.
    tapOn("CreateRole/name");
    ASSERT_TRUE(plat::keyboard().is_open());

    server.disconnectAll();
    ASSERT_TRUE(waitForTip());
    EXPECT_THAT(tips(), testing::Contains("The connection to the server was lost."));
    EXPECT_TRUE(shows(kLoginButton));
    EXPECT_FALSE(shows("CreateRole") || shows("chatinsimpleshow") || plat::keyboard().is_open());
    // The tip goes away by itself after about four seconds.
    advance(4100);
    EXPECT_THAT(tips(), testing::IsEmpty());
}

TEST_F(LoginRoad, ARefusedLoginLeadsBackAndSaysWhy)
{
    allowError("wrong password");
    // This server expects another password for player than the platform supplies, so it answers
    // but refuses. The second address leads to a host where nothing listens on that port.
    sample::GameServer guarded({.passwords = {{"player", "another token"}}});
    const std::pair<std::string, const char*> cases[] = {
        {"127.0.0.1:" + guarded.port(), "Wrong account or password."},
        {"127.0.0.2:" + guarded.port(), "The server cannot be reached."}};
    play();
    for (const auto& [address, reason] : cases) {
        host.answer("getServerAddress", address);
        tapOn(kLoginButton);
        tapOn("SelectServers/enter");
        ASSERT_TRUE(waitFor(kLoginButton));
        EXPECT_THAT(tips(), testing::Contains(reason));
        // A modal window left behind would swallow the tap that begins the next round.
        EXPECT_EQ(gui::system().getModalTarget(), nullptr);
    }
}

TEST_F(LoginRoad, ServersThatCannotBeReachedAreClosed)
{
    allowError("");
    host.answer("getServerAddress", "127.0.0.2:" + server.port());
    play();
    tapOn(kLoginButton);
    for (const char* load : {"SelectServers/server1/load", "SelectServers/server2/load", "SelectServers/server3/load"})
        EXPECT_TRUE(waitUntil([&] { return textOf(load).ends_with("Closed"); })) << load;
}

TEST_F(LoginRoad, AnOnlyRoleEntersTheWorldAtOnce)
{
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    play();
    tapOn(kLoginButton);
    tapOn("SelectServers/enter");
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_EQ(mainRole().strName, L"Ann");
}

TEST_F(LoginRoad, ThePlatformsNewsLeadsToTheSameScreenAtOnceOrOverManyFrames)
{
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann")}});
    play();
    // Five facts describe where the player is, so two runs can be compared without saying which
    // screen is right for each series of news.
    const auto screen = [&] {
        return std::array{shows(kLoginButton), shows("SelectServers/enter"), shows("Place"), app::isInGame(),
                          GetNetConnection() != nullptr};
    };
    // Each run enters the world anew, so the runs do not depend on each other. In the news, o is a
    // logout and i a login; with 0 frames between them they all arrive before the next frame.
    const auto reportInWorld = [&](std::string_view news, int framesBetween) {
        leave();
        tapOn(kLoginButton);
        tapOn("SelectServers/enter");
        // ASSERT cannot be used here because the lambda returns a value.
        EXPECT_TRUE(waitFor("Place"));
        for (const char each : news) {
            each == 'o' ? app::platformLoggedOut() : app::platformLoggedIn(0);
            step(framesBetween);
        }
        step(5);
        return screen();
    };
    for (const char* news : {"o", "oi", "oo", "oio", "oioi"})
        EXPECT_EQ(reportInWorld(news, 0), reportInWorld(news, 3)) << news;

    // The last series was oioi. Ending with a login, it leaves the server screen open and skips
    // the first screen, and from there the world can be entered again.
    ASSERT_TRUE(shows("SelectServers/enter") && !shows(kLoginButton));
    tapOn("SelectServers/enter");
    ASSERT_TRUE(waitFor("Place"));
    EXPECT_FALSE(shows(kLoginButton));
}

TEST_F(LoginRoad, NamesFromOutsideAreShownAsTheyAreWritten)
{
    // Read as markup, the first 19 of these 23 characters would be a colour tag and the backslash
    // an escape, which would leave only [x], and that invisible. Two roles are given so that the
    // list is shown at all.
    const std::string name = "[colour='00000000']\\[x]";
    server.setAccount("player", {.roles = {sample::makeRole(1, base::toWide(name)), sample::makeRole(2, L"B")}});
    goToRoleList();
    CLoginDialog& account = *CLoginDialog::GetSingletonDialog();
    account.SetSelectServerInfo(L"", base::toWide(name), L"", L"", 0);
    account.DisplaySystemMsg({true, base::toWide(name), base::toWide(name)});
    app::hooks().addMessageTip(base::toWide(name), app::TipEcho::none);
    step();
    EXPECT_THAT(tips(), testing::ElementsAre(name));
    EXPECT_EQ(textOf("loginBack/back/systemmsg"), name);

    for (const char* label :
         {"SelectRole/role1/name", "SelectRole/name", "LoginDialog/servername", "loginBack/back/systemmsg/title"}) {
        // The text alone proves little, as a label keeps its tags there; the drawn width shows
        // whether they were taken as tags.
        const auto [drawn, whole] = widths(label, name);
        EXPECT_NEAR(drawn, whole, 4) << label;
    }
}

TEST_F(LoginRoad, ThePlatformDecidesOnTheFirstScreen)
{
    // The caption is changed in one layout only, and before play() can load it, so it tells which
    // of the two layouts is in use.
    replaceInFile("/ui/layouts/loginquicksimpleforkakao.layout", "Log in", "Other");
    play();
    struct Case {
        int platform;
        bool loggedIn;
        bool hasButton;
        const char* caption;
    };
    for (const Case& each : {Case{0, false, true, "Log in"}, Case{32, false, true, "Other"},
                             Case{14, false, false, "Log in"}, Case{14, true, true, "Log in"}}) {
        host.answer("getPlatformName", each.platform);
        host.answer("isLogined", each.loggedIn);
        // The first screen is built anew on return and then follows the new answers. The caption
        // can be read even when the button is hidden, as in the third case.
        leave();
        EXPECT_EQ(shows(kLoginButton), each.hasButton) << each.platform;
        EXPECT_EQ(textOf(kLoginButton), each.caption) << each.platform;
    }
}

TEST_F(LoginRoad, TheQuickLoginWorksOnceForEachDialog)
{
    playOnEmptyScreen();
    chooseSampleServer();
    GetLoginManager()->SetAccountInfo(L"player");
    RunScriptString("CLoginQuickDialog:GetSingletonDialogAndShowIt()");
    // Without a password this press connects nothing, yet it uses up the dialog's one login: the
    // second press has a password and still does nothing. Only a new dialog logs in again.
    tapOn("loginquick/LoginBtn0");
    GetLoginManager()->SetPassword(L"token");
    tapOn("loginquick/LoginBtn0");
    EXPECT_EQ(GetNetConnection(), nullptr);

    tapOn("loginquick/LoginBtn1");
    EXPECT_FALSE(shows("loginquick"));
    EXPECT_TRUE(shows("LoginDialog"));

    CLoginQuickDialog::GetSingletonDialog();
    tapOn("loginquick/LoginBtn0");
    ASSERT_TRUE(waitFor("SelectRole"));
    EXPECT_FALSE(CLoginQuickDialog::GetSingleton() || CLoginDialog::GetSingleton());
}

TEST_F(LoginRoad, TheAccountDialogLogsInWithWhatIsTypedAndLogsNoneOfIt)
{
    const test::CapturedLog systemLog;
    // The file lists the accounts as new, old; the box shows them the other way round, old first.
    test::writeFile(storage.path() / app::kAccountFile,
                    "[AccountList]\nuser0=new\npassword0=\nuser1=old\npassword1=\n");
    sample::GameServer guarded({.passwords = {{"wanderer", "secret-password-"}}});
    playOnEmptyScreen();
    // The most talkative level, set before the dialog is created, so that a logged secret could
    // not go unnoticed at the end.
    gui::system().logger().setLoggingLevel(CEGUI::Insane);
    GetLoginManager()->SetSelectServerInfo(L"East", L"One", L"127.0.0.1", base::toWide(guarded.port()), 0);

    CLoginDialog::GetSingletonDialog();
    advance(1000);
    EXPECT_NEAR(window("loginBack").getAlpha(), 0.5, 0.01);
    advance(1100);
    EXPECT_EQ(window("loginBack").getAlpha(), 1);
    const auto& accounts = dynamic_cast<CEGUI::Combobox&>(window("LoginDialog/nameEdit"));
    ASSERT_EQ(accounts.getItemCount(), 2);
    EXPECT_EQ(accounts.getListboxItemFromIndex(0)->getText(), "old");

    // Each is typed in two goes: the phone has taken its keyboard away in between.
    const auto typeInParts = [this](const std::string& box, const std::string& first, const std::string& second) {
        for (const std::string& part : {first, second}) {
            tapOn(box);
            plat::keyboard().type(part);
        }
        plat::keyboard().enter();
    };
    typeInParts("LoginDialog/nameEdit__auto_editbox__", "wan", "derer");
    tapOn("LoginDialog/LoginBtn");
    EXPECT_THAT(tips(), testing::Contains("Enter account and password."));
    EXPECT_EQ(GetNetConnection(), nullptr);

    typeInParts("LoginDialog/keyEdit", "begun-", "secret-password-too-long"); // a secret is typed anew
    savePicture("account_login");
    tapOn("LoginDialog/LoginBtn");
    // The typed password is cut to 16 characters, which gives exactly the one this server expects.
    // The account has no roles, so the login leads straight to role creation.
    ASSERT_TRUE(waitFor("CreateRole"));
    EXPECT_EQ(GetLoginManager()->GetAccount(), L"wanderer");
    EXPECT_FALSE(shows("LoginDialog"));
    EXPECT_THAT(systemLog.text() + log() + guiLog(), Not(AnyOf(HasSubstr("secret"), HasSubstr("wanderer"))));
}

TEST_F(LoginRoad, APlatformsTokenPassesTheAccountDialogWhole)
{
    // At 29 characters the token is longer than the 16 that the password box takes. It must not be
    // read back from the box, neither on the way to the server list nor at login.
    const std::string token = "much longer than any password";
    sample::GameServer guarded({.passwords = {{"player", token}}});
    playOnEmptyScreen();
    GetLoginManager()->SetSelectServerInfo(L"East", L"One", L"127.0.0.1", base::toWide(guarded.port()), 0);
    GetLoginManager()->SetAccountInfo(L"player");
    GetLoginManager()->SetPassword(base::toWide(token));
    for (const char* button : {"LoginDialog/servername", "LoginDialog/LoginBtn"}) {
        // Two seconds of fading at once instead of waiting through the frames.
        CLoginDialog::GetSingletonDialog()->UpdateAlpha(2);
        tapOn(button);
        EXPECT_EQ(base::toUtf8(GetLoginManager()->GetPassword()), token);
    }
    EXPECT_TRUE(waitFor("CreateRole"));
}

TEST_F(LoginRoad, ThePasswordKeysTypeWhatTheyShowAndChangePlaces)
{
    // The keys are shuffled at random; a fixed seed keeps the run repeatable, which the pattern
    // below needs.
    base::seedRandom(1);
    playOnEmptyScreen();
    CLoginDialog::GetSingletonDialog()->UpdateAlpha(2);
    tapOn("LoginDialog/keyEdit/SoftkeyboradBT");
    tapOn("loginBack/softkeybroad/case");

    std::string expected;
    for (const char* key : {"letter0", "letter0", "digit3", "digit3", "underscore"}) {
        const std::string name = std::string("loginBack/softkeybroad/") + key;
        // The label has to be read before the tap, because the tap moves the letters: letter0
        // shows A first and another letter after it. The underscore stays where it is.
        expected += textOf(name);
        tapOn(name);
    }
    EXPECT_THAT(expected, MatchesRegex("A[B-Z]3[^3]_"));
    EXPECT_EQ(textOf("LoginDialog/keyEdit"), expected);

    // The call returns true both times, but after a press on the keys it leaves them open. Only
    // after a press elsewhere does it close them.
    EXPECT_TRUE(manager().TryCloseSoftkeybroad());
    EXPECT_TRUE(shows("loginBack/softkeybroad/background"));
    tapOn("LoginDialog/heading");
    EXPECT_TRUE(manager().TryCloseSoftkeybroad());
    EXPECT_FALSE(shows("loginBack/softkeybroad/background"));
    EXPECT_EQ(guiLog(), "");
}

TEST_F(LoginRoad, TheAccountDialogReadsTheOperatorsFiles)
{
    storage.write("/cfg/afficheaddr.xml", "<all><a name='notes' addr='n'/><a name='register' addr='r'/></all>");
    // The first area is empty and must not end the search for a server. Server One has two
    // addresses and ten ports from 100 on, Two a single one of each.
    storage.write("/cfg/serverconfig.xml", R"(<areas><area/><area>
        <server servername="One" ip="a" ip2="b" port="100" portnumber="10"/>
        <server servername="Two" ip="a" port="200"/></area></areas>)");
    playOnEmptyScreen();
    CLoginDialog& dialog = *CLoginDialog::GetSingletonDialog();
    EXPECT_THAT(dialog.GetWebAddresses(), FieldsAre(L"r", L"", L"n"));

    // One is found by its second address and yields 104, a port within its range. Two does not
    // have the address b, so it yields no port, as does an empty name.
    for (const auto& [name, address, port] :
         {std::tuple{L"One", L"b", L"104"}, {L"Two", L"a", L"200"}, {L"Two", L"b", L""}, {L"", L"", L""}}) {
        dialog.SetSelectServerInfo(L"", name, address, L"", 0);
        EXPECT_EQ(dialog.FindPortBuyHost(), port);
    }
}

} // namespace
