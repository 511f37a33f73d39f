#include "app/session/send.h"
#include "game/battle/battle.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"
#include "protocol/common.h"
#include "protocol/xiake.h"
#include "samples/server/game/fight/course.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"
#include "tests/game/fight/sample_fight.h"
#include "tests/net/client.h"

using namespace test;
using namespace testing;

namespace {

struct Company : SampleFight {
    static constexpr int64_t kFriend = 4711;
    static constexpr int kFriendsPlace = 2;

    void teamUp(const std::vector<int64_t>& members)
    {
        if (!GetBattleManager())
            enterWorld();
        server.setMute(false);
        server.forEachPlayer([&](const sample::Player& player) { sample::teamOf(player).members = members; });
    }

    void sendCompanionsIntoBattle()
    {
        namespace xiake = kestal::gsp::xiake;
        server.forEachPlayer([](const sample::Player& player) { sample::giveYuanbao(player, 100); });
        xiake::CClickXiakeJiuguan order;
        order.useyuanbao = true;
        xiake::CChangeXiakeBattleList ready;
        for (order.clicktype = 1; order.clicktype <= 3; ++order.clicktype) {
            Send(order);
            Send(order);
        }
        for (int id = 601; id <= 607; ++id)
            ready.myxiakebattlelist.push_back(id);
        Send(ready);
        exchange();
    }

    static std::vector<int> places()
    {
        std::vector<int> found;
        battle().forEachBattler([&](const CBattler& one) { found.push_back(one.GetBattleID()); });
        std::ranges::sort(found);
        return found;
    }
};

TEST_F(Company, TravellersAndCompanionsStandBesideThePlayer)
{
    teamUp({kRoleId, sample::kFirstTraveller});
    sendCompanionsIntoBattle();
    begin();
    playFor(1000);
    EXPECT_THAT(places(), ElementsAre(kHero, 2, kFox, 11, 12, 13, 14, kWolf, kBoar, kToadstool, 18, 19));
    savePicture("fight_company");
    const int hp = hpOf(kWolf);
    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    EXPECT_FALSE(battle().FindBattlerByID(kWolf) && hpOf(kWolf) == hp) << "they fight";
}

TEST_F(Company, WhoHasFallenStillCommandsHisPet)
{
    teamUp({kRoleId, sample::kFirstTraveller});
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{sample::AttrType::HP, 1}}); });
    begin();
    tapBattler(kWolf);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(hurryUntil([] { return battle().GetRoundCount() == 2 && shows("PetOperateDlg"); }));
    EXPECT_TRUE(battle().mainCharacter()->IsGeneralDie());
    EXPECT_FALSE(shows(kBar));
    savePicture("fight_fallen");
    tapOn("PetOperateDlg/auto");
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    exchange();
    EXPECT_EQ(bagItemCount(sample::kPelt), 5) << "the others have won";
    EXPECT_EQ(currentMapId(), sample::kVillage);
}

TEST_F(Company, AnotherPlayerIsWaitedForAndFightsOnAlone)
{
    server.setAccount("friend", {.roles = {sample::makeRole(kFriend, L"Bo Lin", 24)}});
    enterWorld();
    server.setMute(false);
    Client other({.host = "127.0.0.1", .port = server.port(), .account = "friend", .password = "friend"});
    ASSERT_THAT(other.next(), StartsWith("ok"));
    other.login->send(kestal::gsp::CEnterWorld(kFriend, 30));
    ASSERT_TRUE(comesTrue([this] { return server.findPlayer(kFriend) != nullptr; }));
    teamUp({kRoleId, kFriend});
    begin();
    const std::vector<int> all{kHero, kFriendsPlace, kFox, kFox + 1, kWolf, kBoar, kToadstool};
    EXPECT_EQ(places(), all);

    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    playFor(2000);
    EXPECT_EQ(battle().GetBattleState(), eBattleStateWait) << "the friend is still choosing";
    kestal::gsp::battle::CSendAction defence;
    defence.operation.operatetype = eDefenceOperate;
    other.login->send(defence);
    defence.ischaracter = true;
    other.login->send(defence);
    ASSERT_TRUE(comesTrue([] { return battle().GetBattleState() == eBattleStateDemo; }));

    other.login->send(kestal::gsp::battle::CSendRoundPlayEnd());
    server.findPlayer(kRoleId)->link.hangUp();
    ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
    enterWorld();
    server.setMute(false);
    EXPECT_TRUE(isInBattle()) << "the fight has gone on meanwhile";
    ASSERT_TRUE(hurryUntil([] { return shows("BattleAutoFightDlg"); }));
    EXPECT_EQ(places(), all);
    tapOn("BattleAutoFightDlg/stop");
    ASSERT_TRUE(awaitBar());
    EXPECT_GT(battle().GetRoundCount(), 1);

    tapOn(kEscape);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(hurryUntil([] { return !isInBattle(); }));
    EXPECT_TRUE(sample::isFighting(*server.findPlayer(kFriend)));
    EXPECT_TRUE(GetScene()->FindCharacterByID(kFriend)->IsSetCharacterState(eCharacterStateBattle));
    EXPECT_EQ(bagItemCount(sample::kPelt), 4);
}

} // namespace
