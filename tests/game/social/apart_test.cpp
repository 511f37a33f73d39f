/*
 * Checks what becomes of a team member who is on another map than his leader: he counts as absent,
 * walks by himself and follows again once he has returned. The tests move players on the server,
 * let the player join through a Fellow's invitation, and compare the client's team state and tips
 * with the company the server keeps. They also cover the ends of a team and a change of leader.
 */
#include "game/scene/scene.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/team.h"
#include "tests/game/fixture/fellow.h"
#include "tests/game/social/in_company.h"
#include "ui/boxes/message_manager.h"

namespace {

using namespace testing;
using namespace kestal::gsp;
using test::CPOINT;
using test::Fellow;

/// The player follows another one, and loses him.
struct Apart : test::InCompany {
    // Moves the player or a fellow, whichever has this role id, to a fixed cell: 50, 48 in the
    // village and 30, 50 on another map.
    void send(int64_t role, int map)
    {
        server.forEachPlayer([=](sample::Player& player) {
            if (player.role().roleid == role)
                sample::sendTo(player, map, map == sample::kVillage ? sample::cell(50, 48) : sample::cell(30, 50));
        });
        exchange();
    }
    int mapOf(int64_t role) { return sample::whereIs(*server.findPlayer(role)).map; }
    std::vector<int64_t> companyOf(int64_t role) { return sample::companyOf(*server.findPlayer(role)); }

    void follow(Fellow& leader)
    {
        team::CInviteJoinTeam invitation;
        invitation.roleid = kRoleId;
        leader.send(invitation);
        ASSERT_TRUE(comesTrue([] { return GetMessageManager()->HaveMessageBox(eMessageTeam); }));
        answerBox(true);
        exchange();
    }

    void expectFreedom()
    {
        playFor(200);
        EXPECT_EQ(ownTeamMember()->eMemberState, eTeamMemberAbsent);
        EXPECT_THAT(takeTips(), Contains("Your hero" + text(1269)));
        EXPECT_THAT(companyOf(kRoleId), ElementsAre(kRoleId));
        const CPOINT before = hero().GetLogicLocation();
        // A follower could not walk by himself. The check below asks for a change of place, not
        // for arrival at the exact target.
        EXPECT_TRUE(hero().ActiveMoveTo(before + CPOINT(0, 48)));
        finishWalk();
        EXPECT_NE(hero().GetLogicLocation(), before);
    }

    void returnToLeader()
    {
        tapOn("TeamList/member1");
        tapOn("TeamDialog/away");
        tapOn("TeamDialog/close");
        EXPECT_TRUE(playUntil(followsTeamLeader));
        EXPECT_EQ(currentMapId(), mapOf(Fellow::kId));
        EXPECT_TRUE(playUntil([] { return sceneCharacter(Fellow::kId) != nullptr; }));
        EXPECT_THAT(companyOf(Fellow::kId), Contains(kRoleId));
        // Drops the tips of the return, so that the next check starts without them.
        takeTips();
    }
};

TEST_F(Apart, WhoIsOnAnotherMapThanTheLeaderIsFreeUntilHeReturns)
{
    enterWorld();
    server.setMute(false);
    Fellow leader(server);
    send(Fellow::kId, sample::kHills);
    follow(leader);
    savePicture("apart");
    {
        SCOPED_TRACE("invited from afar");
        expectFreedom();
        EXPECT_THAT(companyOf(Fellow::kId), ElementsAre(Fellow::kId));
        returnToLeader();
    }
    {
        SCOPED_TRACE("taken home");
        send(kRoleId, sample::kVillage);
        expectFreedom();
        returnToLeader();
    }
    // Both are on the hills by now, and the player follows again. So he must change maps with the
    // leader, without a tap on his part.
    send(Fellow::kId, sample::kVillage);
    EXPECT_TRUE(playUntil([] { return currentMapId() == sample::kVillage; })) << "the leader takes him along";
    EXPECT_TRUE(followsTeamLeader());
}

TEST_F(Apart, EachEndOfATeamIsToldOnce)
{
    enterWorld();
    server.setMute(false);
    Fellow leader(server);
    team::CExpelMember expulsion;
    expulsion.roleid = kRoleId;
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"You are out of the team.", [&] { leader.send(expulsion); }},
        {"Bo Lin has left.", [&] { leader.send(team::CQuitTeam()); }},
        {"Bo Lin has left.", [&] { leader.vanish(); }}};
    for (const auto& [line, end] : ends) {
        follow(leader);
        ASSERT_TRUE(comesTrue(isOnTeam));
        takeTips();
        end();
        EXPECT_TRUE(comesTrue([] { return !isOnTeam(); }));
        // Gives a second message time to arrive: ElementsAre accepts exactly one line, so an end
        // that is told twice fails here.
        playFor(200);
        EXPECT_THAT(takeTips(), ElementsAre(line));
    }
}

TEST_F(Apart, ATravellerWhoIsGivenTheLeadWaitsInTheVillage)
{
    enterWorld();
    server.setMute(false);
    send(kRoleId, sample::kHills);
    // Ox joins the player on the hills. Once Ox has the lead he is gone from there, so the player
    // is now the one who is apart, and his return takes him to the village.
    GetTeamManager()->RequestInviteToMyTeam(kOx);
    ASSERT_TRUE(playUntil([] { return sceneCharacter(kOx) != nullptr; }));
    GetTeamManager()->RequestSetLeader(1);
    expectFreedom();
    EXPECT_FALSE(sceneCharacter(kOx));
    tapOn("TeamList/member1");
    tapOn("TeamDialog/away");
    EXPECT_TRUE(playUntil([] { return currentMapId() == sample::kVillage && followsTeamLeader(); }));
}

} // namespace
