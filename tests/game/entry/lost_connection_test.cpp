/*
 * Ends the connection at many moments of play and checks that the client comes out of each in
 * order. The fixture keeps a table of moments, each with a function that brings the game there;
 * three tests walk through it and then cut the connection, report a platform login or move on to a
 * second server. Each round enters the world anew in the same process, so what one round leaves in
 * a singleton can show in the next. The other two tests let handlers on the server throw, and let
 * a second client log in to the same account.
 */
#include "app/bridge/channel_platform.h"
#include "app/frame/game_state.h"
#include "app/services/operate_state.h"
#include "app/session/login_manager.h"
#include "app/session/net_connection.h"
#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/npc/talk/speech_dialogs.h"
#include "game/role/items/item_manager.h"
#include "game/ui/cells/float_item_dialog.h"
#include "game/ui/input/input_dialog.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "protocol/common.h"
#include "protocol/npc.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/goods.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/in_world.h"
#include "tests/net/client.h"
#include "tests/support/captured_log.h"

namespace {

using namespace testing;

class LostConnection : public test::InWorld {
protected:
    // Returns as soon as the server has given the order, without waiting for the arrival, so that
    // the connection can be cut on the way.
    void goToHills()
    {
        server.forEachPlayer(
            [](sample::Player& player) { sample::sendTo(player, sample::kHills, sample::cell(44, 54)); });
    }

    void watchCutScene()
    {
        kestal::gsp::SStartPlayCG start;
        start.movieid = sample::kHillsCutScene;
        receive(start);
    }

    // A failed ASSERT leaves only this function, and the calling test goes on after it.
    void fight()
    {
        server.forEachPlayer(sample::startFight);
        ASSERT_TRUE(playUntil([&] { return shows("CharacterOperateDlg"); }));
    }

    // The functions capture the fixture, so a copy of the table must not outlive it. "at rest"
    // stands first because TheNextServersWorldTakesNothingOver takes the requests of its first
    // round as the measure for the rest.
    const std::vector<std::pair<const char*, std::function<void()>>> m_moments = {
        {"at rest", [] {}},
        {"in a fight", [this] { fight(); }},
        {"while a target is chosen", [] { GetGameOperateState()->SetOperateState(eCursorStateSkill); }},
        {"in a cut-scene", [this] { watchCutScene(); }},
        {"on the way to another map", [this] { goToHills(); }},
        {"while a pet is renamed", [] { GetInPutDialoig()->SetEvent(CInPutDialog::eChangePetName, 1); }},
        {"while an item is dragged",
         [] { CFloatItemDlg::Carry(*GetRoleItemManager()->GetItemByBaseID(sample::kPotion), 1); }},
        {"at work",
         [] {
             CReadTimeProgressBarDlg::GetSingletonDialogAndShowIt()->Start(L"", CReadTimeProgressBarDlg::kDigging, 9,
                                                                           1);
         }},
        {"while typing", [this] { tapOn("chatoutsimple"), tapOn("BackImage/InputBox"); }},
        {"at a question", [this] { tapOn("Hud/leave/button"); }},
    };
};

TEST_F(LostConnection, LeavesNothingOfItsMomentBehind)
{
    for (const auto& [moment, begin] : m_moments) {
        SCOPED_TRACE(moment);
        enterWorld();
        server.setMute(false);
        begin();
        playFor(500);
        server.disconnectAll();
        ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
        // A modal window takes all input for itself, so one left over from the lost world would
        // make the login screen deaf.
        EXPECT_EQ(gui::system().getModalTarget(), nullptr);

        // The second entry shows what the first screen cannot: a fight, a cursor state or a dialog
        // that survived the loss would now stand in the way of the bag.
        enterWorld();
        playFor(500);
        EXPECT_TRUE(app::isInGame() && !isInBattle());
        tapOn("Hud/bag/button");
        EXPECT_TRUE(shows("MainPackDlg"));
        leave();
    }
}

TEST_F(LostConnection, DoesNotComeOfMistakesInTheServer)
{
    enterWorld();
    server.setMute(false);
    // Has to exist before the first mistake happens, as its text is compared at the end.
    const test::CapturedLog told;
    // Looking up a missing key with at() throws std::out_of_range, which gives the "map::at"
    // expected below.
    server.on<kestal::gsp::npc::CVisitNpc>([](auto&, auto&) { std::map<int, int>().at(1); });
    server.on<kestal::gsp::CDeleteRole>([](sample::Player& player, auto&) { player.send(kestal::gsp::SDeleteRole()); });
    server.onTick.emplace_back([](auto&, int) { throw std::runtime_error("late"); });
    server.onLeave.emplace_back([](auto&) { throw std::runtime_error("forgotten"); });

    Send(kestal::gsp::npc::CVisitNpc());
    kestal::gsp::CDeleteRole request;
    request.roleid = 7;
    Send(request);
    // A request with a body of no bytes: reading its first field already fails, before any handler
    // could be called.
    GetNetConnection()->luasend(GNET::Octets(sample::frameBytes(kestal::gsp::npc::CNpcService::PROTOCOL_TYPE, {})));
    playFor(100);
    // By now the three bad requests and the throwing tick have had their time, and the player must
    // still be in the world. The handler in onLeave has its turn only after leave().
    EXPECT_TRUE(app::isInGame());
    leave();
    // The player has to be removed although onLeave throws, and the log is read only after that,
    // so that "failed: forgotten" can be in it.
    EXPECT_TRUE(waitUntil([&] { return server.playerCount() == 0; }));
    for (const char* words :
         {"message CVisitNpc 0xC2329 failed: map::at",
          "message CDeleteRole 0xC0028 failed: a field of SDeleteRole 0xC0029 fails its check",
          "message CNpcService 0xC232B failed: marshal::pop_byte", "failed: late", "failed: forgotten"})
        EXPECT_THAT(told.text(), HasSubstr(words));
}

TEST_F(LostConnection, ComesOfALaterLoginToTheSameAccount)
{
    allowError("onServerError");
    enterWorld();
    server.setMute(false);
    test::Client later({.host = "127.0.0.1", .port = server.port(), .account = "player", .password = "player"});
    // The login must be answered before the client may ask to enter the world.
    ASSERT_THAT(later.next(), StartsWith("ok"));
    later.login->send(kestal::gsp::CEnterWorld(kRoleId, 30));

    ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
    EXPECT_THAT(tips(), Contains("You have logged in elsewhere."));
    EXPECT_EQ(textOf("loginquicksimple/reason"), "You have logged in elsewhere.");
    // The role is found again because the later client has entered with the same id. One player in
    // the count below means that it replaced the earlier one and did not join it.
    EXPECT_TRUE(waitUntil([&] { return server.findPlayer(kRoleId) != nullptr; }));
    EXPECT_EQ(server.playerCount(), 1);
}

TEST_F(LostConnection, ComesOfALoginThatThePlatformReportsWithoutALogout)
{
    // A copy, because two more moments are needed here and the table is const.
    auto moments = m_moments;
    moments.emplace_back("in a conversation", [] { CNewSceneNpcSpeakDlg::GetSingletonDialogAndShowIt(); });
    moments.emplace_back("before the world comes", [this] {
        // The request to enter gets a handler that answers nothing, so the login bar stays up. The
        // handler remains for the rest of the test, which is why this moment has to be the last
        // one.
        server.on(kestal::gsp::CEnterWorld::PROTOCOL_TYPE, [](auto&, auto&) {});
        leave();
        logIn();
        ASSERT_TRUE(waitUntil([&] { return game().IsShowLoginBar(); }));
    });
    for (const auto& [moment, begin] : moments) {
        SCOPED_TRACE(moment);
        enterWorld();
        server.setMute(false);
        begin();
        playFor(500);
        // Comes without a logout before it, so the client itself has to give up the connection,
        // the world and the login bar.
        app::platformLoggedIn(0);
        ASSERT_TRUE(waitFor("SelectServers/enter"));
        EXPECT_FALSE(GetNetConnection() || app::isInGame() || game().IsShowLoginBar());
        EXPECT_FALSE(shows("loginquicksimple/LoginBtn1"));
        // Back to the login button, from where the next round can enter the world again.
        tapOn("SelectServers/back");
        ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
    }
}

TEST_F(LostConnection, TheNextServersWorldTakesNothingOver)
{
    sample::GameServer away;
    away.setAccount("player", {.roles = {sample::makeRole(2, L"Guest", 30)}});
    // Empty until the first round has filled it. value_or() then compares that round with itself,
    // and each later one with the round before.
    std::optional<size_t> usualRequests;
    const GNET::Octets ofThisWorld = kestal::gsp::CReturnToLogin().encode();
    for (const auto& [moment, begin] : m_moments) {
        SCOPED_TRACE(moment);
        enterWorld();
        server.setMute(false);
        begin();
        playFor(500);
        GetLoginManager()->SetAccountInfo(L"player");
        // Read before the new connection is made, so that the difference below counts the requests
        // of this round alone. Forgetting the requests keeps received() from finding the
        // CAfterEnterWorld of an earlier round.
        const size_t before = away.requestCount();
        game().CreateCrossConnection("player", "session", "127.0.0.1", away.port(), authc::Login::AT_AUANY);
        away.forgetRequests();
        ASSERT_TRUE(waitUntil([&] {
            ZVOR::CNetConnection& connection = *GetNetConnection();
            // Between the two worlds the game may still count as in the old one while the new
            // connection has not entered. Only then does the || chain reach luasend(), which must
            // refuse a request meant for the old world.
            EXPECT_TRUE(connection.hasEntered() || !app::isInGame() || !connection.luasend(ofThisWorld));
            return !away.received<kestal::gsp::CAfterEnterWorld>().empty();
        })) << log();
        playFor(500);
        const size_t requests = away.requestCount() - before;
        EXPECT_EQ(requests, usualRequests.value_or(requests));
        usualRequests = requests;
        EXPECT_TRUE(app::isInGame() && !isInBattle());
        EXPECT_EQ(gui::system().getModalTarget(), nullptr);
        EXPECT_EQ(test::evaluate("GetLoginManager():GetAccount()"), "player");
        tapOn("Hud/bag/button");
        EXPECT_TRUE(shows("MainPackDlg"));
        leave();
    }
}

} // namespace
