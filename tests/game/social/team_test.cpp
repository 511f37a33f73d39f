/*
 * Checks the team manager from both sides: as a player uses it through windows and scripts, and as
 * the server's messages change it. Tests that unmute the server play whole stories with its
 * travellers, who join, lead, follow and leave. The others build a team with form(), inject
 * messages with receive() and compare the member order, the tips and the requests sent. Time-outs
 * are reached either by playing on or by calling Run() on the manager with a large step.
 */
#include "game/role/role.h"
#include "game/social/friends/friends_manager.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/common.h"
#include "protocol/team.h"
#include "samples/server/game/roles.h"
#include "tests/game/social/in_company.h"
#include "tests/support/files.h"
#include "ui/boxes/message_manager.h"

namespace {

using namespace testing;
using namespace kestal::gsp::team;

struct Team : test::InCompany {
    static CTeamManager& team() { return *GetTeamManager(); }

    // The team has to exist before its members are added. The first id becomes the leader, so a
    // list that starts with kRoleId makes the player lead and another makes the player follow.
    // Names are markup built from the id, such as <T t="11"/>, and levels stay at their default,
    // which later tests rely on.
    void form(std::initializer_list<int64_t> ids)
    {
        SCreateTeam created;
        created.teamid = 77;
        receive(created);
        SAddTeamMember added;
        for (const int64_t id : ids) {
            TeamMemberBasic& member = added.members.emplace_back();
            member.roleid = id;
            member.rolename = L"<T t=\"" + std::to_wstring(id) + L"\"/>";
            member.state = eTeamMemberNormal;
            member.sceneid = sample::kVillage;
        }
        receive(added);
    }
    // For messages that have a roleid; their other fields keep their defaults.
    template <class Message>
    void receiveAbout(int64_t role)
    {
        Message message;
        message.roleid = role;
        receive(message);
    }
    void setState(int64_t role, int state)
    {
        SUpdateMemberState change;
        change.roleid = role;
        change.state = state;
        receive(change);
    }
    // Members are numbered from 1 here, while the requests to swap, expel or set a leader count
    // from 0.
    static std::vector<int64_t> order()
    {
        std::vector<int64_t> ids;
        for (int number = 1; number <= team().GetMemberNum(); ++number)
            ids.push_back(team().GetMember(number)->id);
        return ids;
    }

    // Box windows carry a name with a varying front part, so they are found by its end. The first
    // match wins, and no match gives an empty string.
    static std::string nameEndingWith(const std::string& end)
    {
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each)
            if (const std::string name = gui::toUtf8(each.getCurrentValue()->getName()); name.ends_with(end))
                return name;
        return {};
    }
};

TEST_F(Team, ATravellerIsInvitedFromTheChatAndFollows)
{
    openChat();
    server.setMute(false);
    hear({1, kWillow, L"Willow Song", said(L"Hello")});
    tapAt(placeOf(kLines, gui::ComponentKind::NameLink));
    savePicture("contact");
    tapOn("ContactRole/invite");
    tapOn("chatoutsimple");
    playFor(100);
    EXPECT_THAT(order(), ElementsAre(kRoleId, kWillow));
    EXPECT_TRUE(isTeamLeader());

    hero().ActiveMoveTo(cell(58, 52));
    finishWalk();
    playFor(8000);
    EXPECT_LT(sceneCharacter(kWillow)->distanceTo(hero().GetLogicLocation()), 100);
    tapOn("TeamList/member2");
    savePicture("team");
    tapOn("TeamDialog/member2/expel");
    playFor(500);
    savePicture("team_expel");
    // The tap has so far just opened a question; the member goes after OK. That leaves the player
    // alone, which ends the team as well.
    EXPECT_TRUE(isOnTeam());
    tapOn(nameEndingWith("MessageBox/OK"));
    playFor(100);
    EXPECT_FALSE(isOnTeam());
    EXPECT_FALSE(shows("TeamList/member1"));
}

TEST_F(Team, ATravellerWhoLooksForMembersLeadsThePlayer)
{
    openChat();
    server.setMute(false);
    hear({.channel = talk::kRecruit, .roleId = kOx, .name = L"Ox", .markup = said(L"Come along!"), .recruitKind = 1});
    tapAt(placeOf(kLines, gui::ComponentKind::LinkText));
    tapOn("chatoutsimple");
    ASSERT_TRUE(playUntil(followsTeamLeader, 3000));
    EXPECT_THAT(order(), ElementsAre(kOx, kRoleId));
    const auto isWithLeader = [] { return sceneCharacter(kOx)->distanceTo(hero().GetLogicLocation()) < 100; };
    playFor(25'000);
    EXPECT_TRUE(isWithLeader());

    const std::function<void()> ownWays[] = {[&] { tapOnMap(hero().GetLogicLocation() + test::CPOINT(48, 32)); },
                                             [&] { tapOn("Place/travel"); },
                                             [&] { tapOn("TaskTracingDialog/entry1"); }};
    for (const auto& setOut : ownWays) {
        // Drops tips left from before, so that exactly the one refusal of this attempt is
        // compared.
        takeTips();
        setOut();
        EXPECT_THAT(takeTips(), ElementsAre(HasSubstr("Tap 'Team' to step away")));
    }

    tapOn("TeamList/member1");
    savePicture("team_led");
    tapOn("TeamDialog/away");
    tapOn("TeamDialog/close");
    playFor(100);
    EXPECT_FALSE(followsTeamLeader());
    hero().ActiveMoveTo(cell(70, 50));
    ASSERT_TRUE(playUntil([] { return GetMessageManager()->HaveMessageBox(eMessageTeam); }, 60'000));
    // The player has to be far from the leader before accepting, or being near afterwards would
    // prove nothing.
    EXPECT_FALSE(isWithLeader());
    answerBox(true);
    ASSERT_TRUE(playUntil(followsTeamLeader));
    EXPECT_TRUE(isWithLeader());
    EXPECT_TRUE(playUntil(isTeamLeader, 60'000)) << "he tires of it";
}

TEST_F(Team, WhoReturnsFromAnotherMapIsTakenToTheLeader)
{
    enterWorld();
    server.setMute(false);
    team().RequestJoinOneTeam(kOx);
    ASSERT_TRUE(playUntil(followsTeamLeader, 3000));
    // The player steps away before being sent to the other map, so that coming back to the team is
    // a request of its own.
    team().RequestAbsentReturnTeam(true);
    server.forEachPlayer([](auto& player) { sample::sendTo(player, sample::kHills, sample::cell(11, 50)); });
    ASSERT_TRUE(playUntil([] { return currentMapId() == sample::kHills; }));
    team().RequestAbsentReturnTeam(false);
    ASSERT_TRUE(playUntil(followsTeamLeader));
    EXPECT_TRUE(playUntil([] { return currentMapId() == sample::kVillage && sceneCharacter(kOx); }));
}

TEST_F(Team, ALeadersRequestsAreSentWithTheirFields)
{
    enterWorld();
    form({kRoleId, 2, 3});
    const struct {
        const char* request;
        uint32_t type;
        const char* payload;
    } cases[] = {{"RequestCreateTeam()", CCreateTeam::PROTOCOL_TYPE, ""},
                 {"RequestDismissTeam()", CDismissTeam::PROTOCOL_TYPE, ""},
                 {"RequestQuitTeam()", CQuitTeam::PROTOCOL_TYPE, ""},
                 {"RequestInviteToMyTeam(4)", CInviteJoinTeam::PROTOCOL_TYPE, "0000000000000004"},
                 {"RequestAcceptToMyTeam(4)", CAcceptToTeam::PROTOCOL_TYPE, "0000000000000004 00000001"},
                 {"RequestRemoveTeamApply(4)", CAcceptToTeam::PROTOCOL_TYPE, "0000000000000004 00000000"},
                 {"RequestSwapMember(1, 2)", CSwapMember::PROTOCOL_TYPE, "00000001 00000002"},
                 {"RequestSetLeader(1)", CSetTeamLeader::PROTOCOL_TYPE, "0000000000000002"},
                 {"RequestExpelMember(2)", CExpelMember::PROTOCOL_TYPE, "0000000000000003"},
                 {"RequestCallbackMember()", CCallbackMember::PROTOCOL_TYPE, ""},
                 {"RequestSetTeamLevel(5, 9)", CRequestSetTeamLevel::PROTOCOL_TYPE, "00000005 00000009"},
                 {"RequestTeamListInfo()", CRequestTeamList::PROTOCOL_TYPE, "00"},
                 {"RequestSingleCharList()", CRequestTeamList::PROTOCOL_TYPE, "01"},
                 {"RequestSpecialQuestTeam(5)", summon::CJoinSummonMap::PROTOCOL_TYPE, "01 01 00000005"}};
    for (const auto& [request, type, payload] : cases) {
        // Without this the frames of earlier cases would still be there, and the match on a single
        // frame would fail.
        server.forgetRequests();
        test::evaluate(std::string("GetTeamManager():") + request);
        exchange();
        EXPECT_THAT(server.received(), ElementsAre(AllOf(Field(&sample::Frame::type, type),
                                                         Field(&sample::Frame::payload, test::fromHex(payload)))))
            << request;
    }
}

TEST_F(Team, RequestsThatCannotSucceedAreRefused)
{
    enterWorld();
    form({kRoleId, 11, 12, 13});
    // Prepares two of the refusals: position 3 is now an absent member, and role 50 has an
    // invitation pending.
    setState(13, eTeamMemberAbsent);
    receiveAbout<SInviteJoinSucc>(50);
    takeTips();
    const std::pair<const char*, std::string> cases[] = {
        {"RequestInviteToMyTeam(50)", tip(141204)}, {"RequestSwapMember(0, 1)", tip(143165)},
        {"RequestSwapMember(0, 3)", tip(141193)},   {"RequestSetLeader(-1)", tip(141194)},
        {"RequestSetLeader(0)", text(1277)},        {"RequestSetLeader(3)", tip(143164)},
        {"RequestExpelMember(0)", tip(143167)}};
    const size_t before = server.requestCount();
    for (const auto& [request, refusal] : cases) {
        test::evaluate(std::string("GetTeamManager():") + request);
        EXPECT_THAT(takeTips(), ElementsAre(refusal)) << request;
    }
    // Positions past the four members are dropped without a word. A tip from here would turn up in
    // the first comparison of the loop below, and a request would raise the final count.
    team().RequestSetLeader(4);
    team().RequestExpelMember(9);
    team().RequestSwapMember(1, 7);

    receiveAbout<SSetTeamLeader>(11);
    for (const char* request : {"RequestInviteToMyTeam(60)", "RequestAcceptToMyTeam(60)", "RequestRemoveTeamApply(60)",
                                "RequestSetLeader(2)", "RequestExpelMember(2)", "RequestCallbackMember()",
                                "RequestSetTeamLevel(1, 9)", "RequestZhenShouSummonTeam()"}) {
        test::evaluate(std::string("GetTeamManager():") + request);
        EXPECT_THAT(takeTips(), ElementsAre(tip(141206))) << request;
    }
    // Lets whatever was sent reach the server before the counts are compared.
    exchange();
    EXPECT_EQ(server.requestCount(), before);
}

TEST_F(Team, ScriptsLearnWhoseLevelIsTooLow)
{
    enterWorld();
    form({11, 12, 13});
    setState(13, eTeamMemberAbsent);
    // No level was set, so the members are below level 1. The first call leaves out 13, who is
    // absent, while the second lists that member too.
    EXPECT_EQ(test::evaluate("GetTeamManager():IsAllMyMemberAboveLevel(1, '')"), R"(false, <T t="11"/>,<T t="12"/>)");
    EXPECT_EQ(test::evaluate("GetTeamManager():GetTeamMemberNameBylevel('', 1)"),
              R"(<T t="11"/>, <T t="12"/>, <T t="13"/>)");
}

TEST_F(Team, NobodyComesOrGoesWhileThePlayerBows)
{
    setRows("npc.CSenceAnimation",
            "<record id='1' function='1' step='1' shape1='1' x1='44' y1='54' shape2='6' x2='44' y2='54'/>");
    enterWorld();
    form({kRoleId, 11, 12});
    // From here on even requests that a leader may normally make, such as RequestSetLeader(1),
    // have to be refused with the same tip.
    hero().DealBaiTangState(1);
    takeTips();
    const size_t before = server.requestCount();
    for (const char* request : {"RequestQuitTeam()", "RequestAcceptToMyTeam(60)", "RequestSetLeader(1)",
                                "RequestExpelMember(1)", "RequestAbsentReturnTeam(true)"}) {
        test::evaluate(std::string("GetTeamManager():") + request);
        EXPECT_THAT(takeTips(), ElementsAre(tip(144071))) << request;
    }
    exchange();
    EXPECT_EQ(server.requestCount(), before);
}

TEST_F(Team, TheOrderFollowsTheServerAndStrangersAreSkipped)
{
    enterWorld();
    // A team holds five, so 15 is left out, as the order further down shows.
    form({11, kRoleId, 12, 13, 14, 15});
    EXPECT_THAT(takeTips(), ElementsAre(tip(141203, {L"<T t=\"11\"/>"})));
    EXPECT_TRUE(followsTeamLeader());
    SAddTeamMember anew;
    anew.members.emplace_back().roleid = 12;
    anew.members.back().level = 31;
    receive(anew);
    EXPECT_EQ(teamMember(12)->level, 31) << "also in a full team";
    SMemberSequence sequence;
    // The listed ids are swapped into their own positions, and the unknown 99 leaves its position
    // alone. From 11, own, 12, 13, 14 the 14 swaps with own, then own with 13 and 12 with 13,
    // which gives 11, 14, 13, own, 12.
    sequence.roleids = {11, 14, 99, kRoleId, 12};
    receive(sequence);
    receiveAbout<SSetTeamLeader>(99);
    EXPECT_THAT(order(), ElementsAre(11, 14, 13, kRoleId, 12));
    sequence.roleids = {12};
    receive(sequence);
    receiveAbout<SSetTeamLeader>(kRoleId);
    EXPECT_THAT(takeTips(), ElementsAre(text(1265), tip(144806)));

    SRemoveTeamMember removed;
    // The player leads by now and is left alone, so the client itself asks once for the team to be
    // dismissed.
    removed.roleids = {11, 12, 13, 14, 99};
    receive(removed);
    EXPECT_EQ(sent<CDismissTeam>().size(), 1);
}

TEST_F(Team, MembersAreUpdatedAndScriptsHearOfIt)
{
    enterWorld();
    form({11, kRoleId, 12});
    setState(12, eTeamMemberAbsent);
    // The statements are wrapped in a function that is called at once, so that they can be
    // evaluated as one expression. The handlers append to a global, which records both the kind
    // and the order of the events.
    test::evaluate("(function() heard = '' for _, what in ipairs {'Component', 'Data', 'Level', 'HPMP', 'Pos'} do "
                   "GetTeamManager()['EventMember' .. what .. 'Change']:InsertScriptFunctor("
                   "function(id) heard = heard .. what .. id .. ' ' end) end end)()");
    SUpdateTeamMemberComponent dressed;
    dressed.roleid = 12;
    dressed.components = {{1, 10}, {2, 20}, {3, 30}};
    receive(dressed);
    SUpdateTeamMemberBasic basic;
    basic.member.roleid = 12;
    basic.member.state = eTeamMemberAbsent;
    // Components are merged by key: the 0 removes key 1, the 21 replaces 20, and key 3 stays. This
    // message raises the Data event but no Component event.
    basic.member.components = {{1, 0}, {2, 21}};
    receive(basic);
    SUpdateMemberHPMP hurt;
    hurt.roleid = 12;
    hurt.hp = 7;
    receive(hurt);
    receiveAbout<SUpdateMemberLevel>(12);
    receiveAbout<SUpdateMemberLevel>(99);
    SUpdateMemberPosition moved;
    moved.roleid = 11;
    // The map is the low half of the scene id, so the 5 in the upper 32 bits must not show in
    // iMapID. The leader's move takes the player's own entry along, but raises an event for the
    // leader alone.
    moved.sceneid = (int64_t{5} << 32) + sample::kHills;
    receive(moved);

    EXPECT_EQ(test::evaluate("heard"), "Component12 Data12 HPMP12 Level12 Pos11 ");
    EXPECT_THAT(teamMember(12)->components, ElementsAre(Pair(2, 21), Pair(3, 30)));
    EXPECT_EQ(teamMember(12)->HP, 7);
    EXPECT_EQ(ownTeamMember()->iMapID, sample::kHills);
    EXPECT_NE(teamMember(12)->iMapID, sample::kHills) << "an absent member stays behind";
}

TEST_F(Team, TheServersRefusalsReachTheirPlaces)
{
    openChat();
    form({kRoleId, 11});
    // Starts an offer of the lead to 11, which one of the errors below has to end.
    receiveAbout<SRequestSetLeaderSucc>(11);
    takeTips();
    const auto refuse = [&](int code) {
        STeamError error;
        error.errcode = code;
        receive(error);
        step();
        return takeTips();
    };
    EXPECT_THAT(refuse(32), IsEmpty());
    EXPECT_THAT(refuse(0), IsEmpty());
    EXPECT_THAT(textOf(kLines), HasSubstr(text(1291)));
    EXPECT_THAT(refuse(30), ElementsAre(text(1321)));
    EXPECT_THAT(refuse(28), ElementsAre(tip(141629)));
    // An offer still open would run out within this time and bring a tip, as it does in the test
    // of offers running out.
    team().Run(0, 31'000);
    EXPECT_THAT(takeTips(), IsEmpty()) << "the offer of the lead was answered";
}

TEST_F(Team, ASummonBoxThatRunsOutAnswersWithItsOwnId)
{
    enterWorld();
    const auto ask = [](int id, int life) {
        GetMessageManager()->AddMessageBox(std::to_wstring(id), L"Lead?",
                                           std::bind_front(&CTeamManager::HandleAcceptBeLeaderAndCreateTeam, &team()),
                                           std::bind_front(&CTeamManager::HandleRefuseBeLeaderAndCreateTeam, &team()),
                                           eMessageTeamSummon, life, id, 0, {}, L"Accept", L"Refuse");
    };
    // The box with id 6 runs out during the 1000 played and answers 0, while 5 is still open and
    // gets the tap. An answer that used the newest or the front box's id would mix them up.
    ask(5, 20'000);
    ask(6, 500);
    playFor(1000);
    answerBox(true);
    using Answer = summon::CAnswerCreateSummonTeam;
    const auto is = [](int id, int agree) { return AllOf(Field(&Answer::msgboxid, id), Field(&Answer::agree, agree)); };
    EXPECT_THAT(sent<Answer>(), ElementsAre(is(6, 0), is(5, 1)));
}

TEST_F(Team, OffersRunOutWhileAScriptClearsTheList)
{
    enterWorld();
    form({kRoleId, 11});
    SAddTeamApply applied;
    // Twenty apply, but the list keeps 15.
    for (int id = 20; id < 40; ++id)
        applied.applicants.emplace_back().roleid = id;
    receive(applied);
    receiveAbout<SInviteJoinSucc>(50);
    receiveAbout<SRequestSetLeaderSucc>(11);
    EXPECT_EQ(test::evaluate("GetTeamManager():GetApplicantList():size(), GetTeamManager():GetMember(2).eMemberState"),
              "15, 1");
    // Clears the list from within its own event while Run() is working on it, so the loop there
    // must survive the change. The flag is set before clearing, which keeps a nested event from
    // doing it again.
    test::evaluate("GetTeamManager().EventApplicantChange:InsertScriptFunctor(function() if not cleared then "
                   "cleared = true GetTeamManager():ClearTeamApplicantList() end end)");
    takeTips();
    // The three limits are passed one by one: the invitation is over at 20'001, the offer of the
    // lead at 30'001, and the applicants, still 15 by then, at 60'001 in total.
    team().Run(0, 20'001);
    EXPECT_THAT(takeTips(), ElementsAre(tip(141200)));
    team().Run(0, 10'000);
    EXPECT_THAT(takeTips(), ElementsAre(tip(141125)));
    EXPECT_EQ(team().GetApplicantNum(), 15);
    team().Run(0, 30'000);
    EXPECT_EQ(test::evaluate("cleared, GetTeamManager():GetApplicantNum()"), "true, 0");
}

TEST_F(Team, AnInvitationIsAcceptedOrRunsOut)
{
    enterWorld();
    SInviteJoinTeam invitation;
    invitation.invitername = said(L"Your guild master");
    receive(invitation);
    const gui::Window& question = GetMessageManager()->GetMessageList().front()->part(ui::Box::textWindow);
    EXPECT_THAT(textOf(gui::toUtf8(question.getName())), StartsWith("<T t=\"Your guild master\"></T> (level"));
    answerBox(true);
    // The second invitation gets no tap. When its time is up the client answers 0 by itself, and
    // the box is gone.
    receive(invitation);
    playFor(20'500);
    EXPECT_THAT(sent<CRespondInvite>(),
                ElementsAre(Field(&CRespondInvite::agree, 1), Field(&CRespondInvite::agree, 0)));
    EXPECT_FALSE(GetMessageManager()->HaveMessageBox(eMessageTeam));
}

TEST_F(Team, AnAbsentMemberWhoIsCalledWalksBack)
{
    enterWorld();
    form({kOx, kRoleId});
    setState(kRoleId, eTeamMemberAbsent);
    receiveAbout<SAskforCallBack>(kOx);
    // A repeated call must not open a second box.
    receiveAbout<SAskforCallBack>(kOx);
    EXPECT_EQ(GetMessageManager()->GetMessageList().size(), 1);
    answerBox(true);
    // Accepting just starts the walk to the leader. The return is sent on arrival, with absent 0.
    EXPECT_THAT(sent<CAbsentReturnTeam>(), IsEmpty());
    finishWalk();
    EXPECT_THAT(sent<CAbsentReturnTeam>(), ElementsAre(Field(&CAbsentReturnTeam::absent, 0)));
}

TEST_F(Team, ARecruitLinkInvitesOrApplies)
{
    openChat();
    // Kind 0 invites the speaker by role id, and kind 1 asks to join the speaker's team. The
    // second line has another role id, so the two requests can't be confused.
    for (const int kind : {0, 1}) {
        hear({.channel = talk::kRecruit,
              .roleId = kOx + kind,
              .name = L"Ox",
              .markup = said(L"Anyone?"),
              .recruitKind = kind});
        tapAt(placeOf(kLines, gui::ComponentKind::LinkText));
    }
    EXPECT_THAT(sent<CInviteJoinTeam>(), ElementsAre(Field(&CInviteJoinTeam::roleid, kOx)));
    EXPECT_THAT(sent<CRequestJoinTeam>(), ElementsAre(Field(&CRequestJoinTeam::targetid, kOx + 1)));
}

TEST_F(Team, TwoSummonQueuesAreKeptUntilATeamIsFormed)
{
    enterWorld();
    // There is room for two queues, so 5 and 6 are kept and 7 is ignored.
    for (const int map : {5, 6, 7}) {
        summon::SJoinSummonMap joined;
        joined.summonmapid = map;
        joined.roles.emplace_back().roleid = map * 10;
        receive(joined);
    }
    EXPECT_TRUE(team().FindWaitingTeamMemberByID(60, 6));
    EXPECT_FALSE(team().FindWaitingTeamMemberByID(70, 7));
    playFor(300);
    // The first queue has waited 300, and -1 marks the second as having no time running.
    EXPECT_EQ(std::pair(team().GetWaitingTime(), team().GetWaitingTime1()), std::pair(300, -1));
    team().RequestZhenShouSummonTeam();
    EXPECT_THAT(takeTips(), ElementsAre(tip(144433)));
    // Once a team is being formed the second queue is emptied, so its map id is 0.
    receive(summon::SAskToJoinSummonTeam());
    EXPECT_EQ(std::pair(team().GetJHSummonState(), team().GetWaitingSummonMapID1()),
              std::pair(eJHSummonTeamWaiting, 0));
    receive(summon::SCancelJoinSummonTeam());
    // The same request was refused while queues were open, and goes out now that they are
    // cancelled. The match on one message also proves that the refused one sent nothing.
    team().RequestZhenShouSummonTeam();
    EXPECT_THAT(sent<summon::CJoinSummonMap>(),
                ElementsAre(Field(&summon::CJoinSummonMap::summonmapids, ElementsAre(103001))));
}

TEST_F(Team, ALogoutWithEverythingOpenLeavesNothing)
{
    openChat();
    form({kOx, kRoleId});
    hear({5, kOx, L"Ox", said(L"secret")});
    takeTips();
    chooseTab(5);
    press("EmoteBtn");
    tapOn("insetdialog/GroupButton4");
    tapOn("0insetchatcell/picbutton");
    // Fills the places where one role's data could linger: contacts, an open question, a call from
    // the leader, the message pool and the unread letters.
    GetFriendsManager()->AddContact({.roleID = kOx, .name = L"Ox", .friendLevel = 1});
    GetFriendsManager()->RequestBreakFriendRelation(kOx);
    receiveAbout<SAskforCallBack>(kOx);
    GetChatManager()->AddMsgToPool(5, kOx, 0, 0, L"Ox", said(L"secret"));

    GetFriendsManager()->PushChatMsg({.roleID = kOx}, said(L"secret"));

    receive(kestal::gsp::SReturnLogin());
    // The account may be replaced only after the server has let the old player go. The new role
    // has another id, so nothing found below can be its own.
    ASSERT_TRUE(waitUntil([&] { return server.playerCount() == 0; }));
    server.setAccount("player", {.roles = {sample::makeRole(2, L"Stone Lantern", 24)}});
    openChat();
    ASSERT_EQ(mainRoleId(), 2);
    EXPECT_EQ(GetFriendsManager()->GetNotReadMsgNum(), 0);
    EXPECT_FALSE(isOnTeam());
    EXPECT_FALSE(GetFriendsManager()->isMyContactRole(kOx));
    EXPECT_THAT(textOf(kLines), Not(HasSubstr("secret")));
    // Tab 5 was chosen before the logout; the next role starts on the nearby channel again.
    EXPECT_EQ(chatWindow().GetInputChannel(), talk::kNearby);
}

} // namespace
