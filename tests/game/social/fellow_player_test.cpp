/*
 * Plays the client against the sample server with a second player, the Fellow, connected beside
 * it, and checks what the client's managers show of him. He acts by sending protocol messages over
 * his own connection, so a check has to wait with comesTrue or waitUntil until the server has
 * passed the news on. Three of the tests leave the world and enter again, to see what the server
 * kept for the player.
 */
#include "base/time_text.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/npcs/pet.h"
#include "game/social/friends/friends_manager.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/friends.h"
#include "protocol/move.h"
#include "protocol/msg.h"
#include "protocol/pet.h"
#include "protocol/team.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/role.h"
#include "tests/game/fixture/fellow.h"
#include "tests/game/social/in_company.h"

namespace {

using namespace testing;
using namespace kestal::gsp;
using test::Fellow;

struct FellowPlayer : test::InCompany {
    static const CCharacter* fellow() { return GetScene()->FindCharacterByID(Fellow::kId); }

    /// His name and title, and those of the pet beside him.
    static std::wstring looks()
    {
        // He may not be in sight yet when this is polled, so his absence gives an empty string
        // instead of a null dereference.
        if (!fellow())
            return {};
        const CPet* pet = GetScene()->FindPetByMasterID(Fellow::kId);
        return fellow()->GetName() + L", " + fellow()->GetTitle() + (pet ? L", " + pet->GetName() : L"");
    }

    // The friendship is awaited before leaving, and then a player count of 1, which means that the
    // Fellow alone is still connected. A failed ASSERT returns from this helper, but not from the
    // test that called it.
    void leaveAsHisFriend()
    {
        GetFriendsManager()->RequestAddFriend(Fellow::kId);
        ASSERT_TRUE(comesTrue([] { return GetFriendsManager()->isMyFriend(Fellow::kId); }));
        leave();
        ASSERT_TRUE(waitUntil([this] { return server.playerCount() == 1; }));
    }
};

TEST_F(FellowPlayer, IsMetTalksAndTravelsAlong)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server, 7);
    ASSERT_TRUE(comesTrue([] { return fellow() != nullptr; }));
    EXPECT_EQ(fellow()->GetName(), L"Bo Lin");

    // Copied before the walk is asked for. A step off this place is enough; he needn't arrive at
    // (40, 50).
    const Lorivane::CPOINT before = fellow()->GetLogicLocation();
    move::CRoleMove walk;
    walk.destpos = sample::cell(40, 50);
    walk.sceneid = sample::kVillage;
    other.send(walk);
    EXPECT_TRUE(comesTrue([&] { return fellow()->GetLogicLocation() != before; }));

    msg::CSendChatMsg line;
    line.msgtype = 1;
    line.msg = said(L"Well met, stranger!");
    other.send(line);
    EXPECT_TRUE(comesTrue([] { return textOf(kStrip).find("Well met, stranger!") != std::string::npos; }));

    GetFriendsManager()->RequestAddFriend(Fellow::kId);
    EXPECT_TRUE(comesTrue([] { return GetFriendsManager()->isFriendOnline(Fellow::kId); }));

    // The friendship is ended first, because isMyFriend() would otherwise be true already and his
    // own request below would prove nothing.
    GetFriendsManager()->RequestDelFriend(Fellow::kId);
    EXPECT_TRUE(comesTrue([] { return !GetFriendsManager()->isMyFriend(Fellow::kId); }));
    friends::CRequestAddFriend wish;
    wish.roleid = kRoleId;
    other.send(wish);
    EXPECT_TRUE(comesTrue([] { return GetFriendsManager()->isMyFriend(Fellow::kId); }));
    EXPECT_THAT(takeTips(), Contains("Bo Lin befriends you."));

    GetTeamManager()->RequestInviteToMyTeam(Fellow::kId);
    playFor(500);
    // An answer with agree left at its default counts as a refusal. It also clears the pending
    // invitation, which would otherwise make the client turn down the second one below.
    other.send(team::CRespondInvite());
    EXPECT_TRUE(comesTrue([] { return !GetTeamManager()->IsAlreadyInviteCharacter(Fellow::kId); }));
    playFor(100);
    EXPECT_THAT(takeTips(), Contains("Bo Lin declines."));
    GetTeamManager()->RequestInviteToMyTeam(Fellow::kId);
    playFor(500);
    team::CRespondInvite agreed;
    agreed.agree = 1;
    other.send(agreed);
    ASSERT_TRUE(comesTrue([] { return GetTeamManager()->GetMember(2) != nullptr; }));
    EXPECT_TRUE(isTeamLeader());
    EXPECT_LT(GetTeamManager()->GetMember(2)->HP, GetTeamManager()->GetMember(2)->MaxHP) << "a beginner is hurt";

    constexpr int kHisBoots = 6;
    GetChatManager()->HandleTipsLinkClick({.roleId = Fellow::kId,
                                           .type = msg::ShowInfo::SHOW_ITEM,
                                           .key = kHisBoots,
                                           .baseId = sample::kBoots,
                                           .counterId = item::BagTypes::BAG});
    // The lookup may give null or no bytes until the answer to the click has come in.
    EXPECT_TRUE(comesTrue([] {
        const GNET::Octets* tips =
            GetChatManager()->GetTipsOctes(Fellow::kId, msg::ShowInfo::SHOW_ITEM, kHisBoots, 0, item::BagTypes::BAG);
        return tips && tips->size() > 0;
    }));

    other.vanish();
    EXPECT_TRUE(comesTrue([] { return !fellow() && !isOnTeam(); }));
    EXPECT_FALSE(GetFriendsManager()->isFriendOnline(Fellow::kId));
}

TEST_F(FellowPlayer, IsSeenToWalkOnWhileHeFights)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server);
    ASSERT_TRUE(comesTrue([] { return fellow() != nullptr; }));
    move::CRoleMove walk;
    walk.destpos = sample::cell(58, 52);
    walk.sceneid = sample::kVillage;
    other.send(walk);
    // The fight has to start in mid-walk, so his first movement is awaited before it.
    ASSERT_TRUE(comesTrue([] { return fellow()->IsMoving(); }));
    server.forEachPlayer([](sample::Player& player) {
        if (player.role().roleid == Fellow::kId)
            sample::startFight(player);
    });
    EXPECT_TRUE(playUntil([&] { return fellow()->GetLogicLocation() == cell(58, 52); }));
    EXPECT_TRUE(fellow()->IsSetCharacterState(eCharacterStateBattle));
}

TEST_F(FellowPlayer, MayEndAFriendshipWhileTheOtherIsAway)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server);
    leaveAsHisFriend();
    friends::CBreakOffRelation farewell;
    farewell.roleid = kRoleId;
    other.send(farewell);
    // The server must have the farewell before the player enters again, or the login could still
    // bring the old friendship.
    ASSERT_TRUE(waitUntil([this] { return !server.received<friends::CBreakOffRelation>().empty(); }));
    enterWorld();
    EXPECT_FALSE(GetFriendsManager()->isMyFriend(Fellow::kId));
}

TEST_F(FellowPlayer, WritesLettersThatWaitForWhoeverIsAway)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server);
    leaveAsHisFriend();
    // Taken before the server's clock moves on by 60 * 60'000 below, so the lines have to carry
    // the time of writing and not that of delivery.
    const std::string head = "Bo Lin  " + base::toUtf8(StringCover::int64_tToPrecisionTime(server.time() / 1000));
    friends::CSendMessageToRole letter;
    letter.roleid = kRoleId;
    for (const wchar_t* words : {L"Where are you?", L"I wait at the gate."}) {
        letter.msg = said(words);
        other.send(letter);
    }
    ASSERT_TRUE(waitUntil([this] { return server.received<friends::CSendMessageToRole>().size() == 2; }));
    server.tick(60 * 60'000);
    enterWorld();
    EXPECT_EQ(textOf("Hud/friends/button/text"), "News!");
    tapOn("Hud/friends/button");
    EXPECT_EQ(textOf("FriendChat/lines"), head + "Where are you?" + head + "I wait at the gate.");
    savePicture("letters_kept");
    leave();
    enterWorld();
    EXPECT_EQ(GetFriendsManager()->GetNotReadMsgNum(), 0) << "each comes once";
}

TEST_F(FellowPlayer, LooksAlikeToWhoeverSeesTheChangeAndWhoeverComesLater)
{
    enterWorld();
    server.setMute(false);
    Fellow other(server);
    ASSERT_TRUE(comesTrue([] { return looks() == L"Bo Lin, "; })) << "his pet fights, but doesn't walk with him";

    int fox = 0;
    server.forEachPlayer([&](const sample::Player& player) {
        if (player.role().roleid == Fellow::kId)
            fox = sample::recordOf(player).fightingPet;
    });
    // Checks the new looks as they change before the player's eyes, and again after a new login.
    // The second time they are compared as soon as he appears, without polling, so title and pet
    // have to arrive together with him. Changes add up: a call starts from the looks the one
    // before it left, so the calls below can't be reordered without changing the expected strings.
    const auto change = [&](const std::function<void()>& ask, const std::wstring& expected) {
        ask();
        EXPECT_TRUE(comesTrue([&] { return looks() == expected; })) << base::toUtf8(looks());
        leave();
        enterWorld();
        server.setMute(false);
        EXPECT_TRUE(comesTrue([] { return fellow() != nullptr; }));
        EXPECT_EQ(looks(), expected) << "after a new login";
    };
    constexpr uint32_t kWearTitle = 0xC2EE1;
    change([&] { other.send(pet::CShowPet(fox)); }, L"Bo Lin, , Fox");
    pet::CModPetName baptism;
    baptism.petkey = fox;
    baptism.petname = L"Ember";
    change([&] { other.send(baptism); }, L"Bo Lin, , Ember");
    change(
        [&] {
            other.send(GNET::Octets(sample::frameBytes(kWearTitle, sample::Writer().raw(base::Bytes{0, 0, 0, 1}))));
        },
        L"Bo Lin, Wandering Blade, Ember");
    change([&] { other.send(pet::CFreePet(fox)); }, L"Bo Lin, Wandering Blade");
}

} // namespace
