/*
 * Checks what the task manager makes of the server's messages: the mark on each NPC, the trace
 * list, the counts, deadlines and texts. Quests come in through receive() or straight through the
 * manager's methods, and markOf() then tells which mark an NPC wears, 0 being none. An NPC can
 * have several quests and offers at once, so many tests are about which of them wins and what is
 * left when it goes. Tasks enters the world first and changes single rows afterwards; the tests on
 * RareQuests and CountedOffers set their rows and enter after that.
 */
#include "app/frame/application.h"
#include "game/npc/quests/quest_rows.h"
#include "game/role/bag/bag_dialog.h"
#include "gui/widgets/columns/group_button_item.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/quests/with_quests.h"

#include <random>

using namespace sample;
using quests::Id;
using quests::Step;

namespace {

class Tasks : public test::WithQuests {
protected:
    void SetUp() override { enterWorld(); }

    // Gives the row itself, so a change counts from the next time the manager reads it. A mark
    // already worked out may need a new message first.
    static auto& mission(int id) { return edit(test::task::GetCMainMissionInfoTableInstance(), id); }

    // A family's quest: the step goes into questtype. A key of 0 leaves open which NPC with that
    // id is meant.
    static test::special::SRefreshSpecialQuest specialQuest(int family, int step, int state, int npc, int64_t key = 0)
    {
        test::special::SRefreshSpecialQuest quest;
        quest.questid = family;
        quest.questtype = step;
        quest.queststate = state;
        quest.dstnpcid = npc;
        quest.dstnpckey = key;
        return quest;
    }
    static test::special::SRefreshActiveQuest receivedQuest(int id, int state, int npc, int64_t key = 0)
    {
        test::special::SRefreshActiveQuest quest;
        quest.questdata.questid = id;
        quest.questdata.queststate = state;
        quest.questdata.dstnpcid = npc;
        quest.questdata.dstnpckey = key;
        return quest;
    }
    // The keys of values pick the fields to change. As used below, 1 is the state, 3 the NPC's id,
    // 5 dstx, 8 the count of errands and 12 the step; fields without a key stay as they are.
    void setData(int quest, std::map<int, int64_t> values)
    {
        test::special::SRefreshQuestData change;
        change.questid = quest;
        change.datas = std::move(values);
        receive(change);
    }
};

TEST_F(Tasks, EachKindOfQuestMarksItsNpcUntilItEnds)
{
    // own is the key of the farmer in the scene, twin that of some other NPC with his id. Steps
    // differ in how they treat it: Rescue marks the farmer without a key but not with twin, Mail
    // marks him even with twin, and QingLiMenPai wants his own key.
    const int64_t own = npcKeyOf(kFarmer), twin = 77;
    const struct {
        int id, step, state;
        int64_t key;
        int mark;
    } cases[] = {
        {Id::schoolquestid, Step::Rescue, State::UNDONE, 0, 3},
        {Id::schoolquestid, Step::Rescue, State::UNDONE, twin, 0},
        {Id::schoolquestid, Step::Mail, State::UNDONE, twin, 4},
        {Id::schoolquestid, Step::QingLiMenPai, State::UNDONE, 0, 0},
        {Id::schoolquestid, Step::QingLiMenPai, State::UNDONE, own, 3},
        {Id::schoolquestid, Step::BuyItem, State::UNDONE, 0, 2},
        {Id::tianzunquestid, Step::TZFight, State::UNDONE, own, 3},
        {Id::tianzunquestid, Step::TZFindNpc, State::UNDONE, 0, 4},
        {Id::tianzunquestid, Step::TZWaBao, State::DONE, twin, 4},
        {Id::wujuelingtask1, 0, State::FAIL, 0, 4},
        {Id::zhiyuanqianxianid, 0, State::FAIL, 0, 0},
        {Id::qiongtubixianid, 0, State::DONE, 0, 0},
        {Id::qiongtubixianid, 0, State::UNDONE, own, 3},
        {Id::yabiaoquestid, 0, State::UNDONE, 0, 4},
        {Id::huangyeshiyiid, 0, State::UNDONE, 0, 1},
        {Id::dadangjiaid, 0, State::UNDONE, own, 3},
        {700001, 0, State::UNDONE, 0, 2},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(&one - cases);
        // A case with a step goes out as a special quest, one with step 0 as a received quest.
        one.step ? receive(specialQuest(one.id, one.step, one.state, kFarmer, one.key))
                 : receive(receivedQuest(one.id, one.state, kFarmer, one.key));
        EXPECT_EQ(markOf(kFarmer), one.mark);
        EXPECT_TRUE(tasks().IsQuestInTraceList(one.id));
        // Ends the quest and names another NPC in the same message. The farmer's mark must go all
        // the same, and nothing may be left over for the next case.
        setData(one.id, {{1, State::RECYCLE}, {3, kHerald}});
        EXPECT_EQ(markOf(kFarmer), 0);
        EXPECT_EQ(tasks().GetCurTaskNum(), 0);
        EXPECT_FALSE(tasks().IsQuestInTraceList(one.id));
    }
}

TEST_F(Tasks, TheStoryOutranksAnOfferAndAFightOutranksTheStory)
{
    // The marks in turn: 5 for the offer, 6 once the story quest is accepted, 3 when that quest is
    // a fight, 5 again when it is given up, and 0 when the offers are gone.
    EXPECT_EQ(markOf(kElder), 5);
    accept(kSummonsQuest, State::UNDONE);
    EXPECT_EQ(markOf(kElder), 6);
    EXPECT_EQ(tasks().GetQuestState(kSummonsQuest), eQuestRunning);
    mission(kSummonsQuest).MissionType = 40;
    // The type was changed behind the manager's back, so the state is sent once more to have the
    // mark worked out anew.
    setState(kSummonsQuest, State::UNDONE);
    EXPECT_EQ(markOf(kElder), 3);
    EXPECT_EQ(tasks().GetQuestState(kSummonsQuest), eQuestReady);
    setState(kSummonsQuest, quests::kGivenUp);
    EXPECT_EQ(markOf(kElder), 5);
    // An empty list takes back what was on offer.
    receive(test::task::SRequestQuestCanAccept());
    EXPECT_EQ(markOf(kElder), 0);
}

TEST_F(Tasks, AQuestThatNamesItsNpcByKeyKeepsItsMarkAmongOthers)
{
    // The NPC's id is 0 here, so the elder can be found by the key alone.
    receive(receivedQuest(Id::qiongtubixianid, State::UNDONE, 0, npcKeyOf(kElder)));
    EXPECT_EQ(markOf(kElder), 5) << "an offer comes first";
    receive(test::task::SRequestQuestCanAccept());
    EXPECT_EQ(markOf(kElder), 3);
    // Puts a story quest on the elder too. The mark must stay 3, so the quest known by its key
    // still counts when the others are gone through.
    mission(kWolvesQuest).DisPlayNPCID = {kElder};
    accept(kWolvesQuest, State::UNDONE);
    EXPECT_EQ(markOf(kElder), 3);
}

TEST_F(Tasks, TheDaysErrandsAreCountedAlsoWhenNoneIsHeld)
{
    // Step 0 means that no errand is held. The message still carries the day's count, which must
    // be kept and announced while GetSpecialQuest() goes on finding nothing.
    auto none = specialQuest(Id::schoolquestid, 0, State::UNDONE, 0);
    none.sumnum = 10;
    const base::Life listener;
    int changed = 0;
    tasks().EventUpdateLastQuest.subscribe(listener, [&](int quest) { changed = quest; });
    receive(none);
    EXPECT_EQ(changed, Id::schoolquestid);
    EXPECT_EQ(tasks().GetSchoolQuestTime(), 10);
    EXPECT_FALSE(tasks().GetSpecialQuest(Id::schoolquestid));
}

TEST_F(Tasks, NewDataMovesTheMarkAndTheDeadline)
{
    auto quest = specialQuest(Id::schoolquestid, Step::Mail, State::UNDONE, kFarmer);
    // 61 seconds are a little over a minute and show as 2, since minutes are rounded up.
    quest.validtime = GetServerTime() + 61'000;
    receive(quest);
    EXPECT_EQ(tasks().GetTaskLeftTimeStr(Id::schoolquestid), L"Time left: 2 min");
    // Moves the quest to the herald and makes it another step, with a new count and place. The
    // deadline has no key in this message and must survive.
    setData(Id::schoolquestid, {{3, kHerald}, {5, 12}, {8, 7}, {12, Step::Tame}});
    EXPECT_EQ(markOf(kFarmer), 0);
    EXPECT_EQ(markOf(kHerald), 3);
    EXPECT_EQ(tasks().GetSchoolQuestTime(), 7);
    EXPECT_EQ(tasks().GetSpecialQuest(Id::schoolquestid)->dstx, 12);
    EXPECT_EQ(tasks().GetTaskLeftTimeStr(Id::schoolquestid), L"Time left: 2 min");

    // This quest comes without a validtime, so its time counts as over.
    receive(receivedQuest(Id::baotuquestid, State::UNDONE, kFarmer));
    EXPECT_EQ(tasks().GetTaskLeftTimeStr(Id::baotuquestid), L"Out of time");
}

TEST_F(Tasks, AFamilyCountsItsMembersAndALabelShowsTheCount)
{
    receive(receivedQuest(Id::xinyoulingxiid, State::UNDONE, kFarmer));
    // The same quest comes again, now done. The family's count must be 1 and not 2.
    receive(receivedQuest(Id::xinyoulingxiid, State::DONE, kFarmer));
    EXPECT_EQ(tasks().GetTaskTimes(Id::fuqitask), 1);
    // The allowance depends on the quest: 10 uses up the school's, while 99 is not enough for this
    // one.
    EXPECT_FALSE(CTaskManager::IsAcceptQuestFinished(Id::veskatask, 99));
    EXPECT_TRUE(CTaskManager::IsAcceptQuestFinished(Id::schoolquestid, 10));

    gui::GroupBtnItem item("");
    EXPECT_FALSE(tasks().AppendAcceptQuestName(1234, &item));
    EXPECT_TRUE(tasks().AppendAcceptQuestName(kHealerQuest, &item));
    EXPECT_EQ(item.getText(), "Trouble in the Hills");
}

TEST_F(Tasks, TheServersTraceListIsTrustedOnlyInAnInstanceZone)
{
    // 401005 isn't held yet. The list may set the time of the potion quest, which is held, but
    // mustn't bring in a quest the hero doesn't have.
    test::task::STrackedQuests list;
    list.trackedquests[kPotionQuest].acceptdate = 5;
    list.trackedquests[401005].acceptdate = 6;
    accept(kPotionQuest, State::UNDONE);
    receive(list);
    EXPECT_EQ(tasks().GetQuestTraceTime(kPotionQuest), 5);
    EXPECT_FALSE(tasks().IsQuestInTraceList(401005));

    // With 401005 held the list is read in another way: the herb quest gets in with its 7 although
    // it isn't held, while 401005 keeps the time of its own acceptance and not the 6 from the
    // list.
    accept(401005, State::UNDONE);
    const int64_t entered = tasks().GetQuestTraceTime(401005);
    list.trackedquests[kHerbQuest].acceptdate = 7;
    receive(list);
    EXPECT_EQ(tasks().GetQuestTraceTime(401005), entered);
    EXPECT_EQ(tasks().GetQuestTraceTime(kHerbQuest), 7);
}

TEST_F(Tasks, WalkingIntoItsAreaCommitsAQuest)
{
    auto& area = mission(kWolvesQuest);
    area.MissionType = 56;
    area.ActiveInfoMapID = kVillage;
    // The area reaches from 48 to 54 across and from 50 to 58 down, so cell(50, 54) lies inside.
    std::tie(area.ActiveInfoLeftPos, area.ActiveInfoTopPos) = std::pair(48, 50);
    std::tie(area.ActiveInfoRightPos, area.ActiveInfoBottomPos) = std::pair(54, 58);
    accept(kWolvesQuest, State::UNDONE);
    // Gives the manager time to look while the hero is still outside; a commit sent too early
    // would show in the next line.
    playFor(2200);
    EXPECT_THAT(sent<test::task::CCommitScenarioQuest>(), testing::IsEmpty());
    hero().ActiveMoveTo(cell(50, 54));
    finishWalk();
    ASSERT_THAT(sent<test::task::CCommitScenarioQuest>(), testing::Not(testing::IsEmpty()));
    EXPECT_EQ(sent<test::task::CCommitScenarioQuest>()[0].questid, kWolvesQuest);
}

TEST_F(Tasks, ScriptsHearOfTracesAndGetCopies)
{
    // traced is a global of the script, so the second script can read what the observer has put
    // there.
    RunScriptString("observer = LuaTaskTraceStateChangeNotify(function(id) traced = id end)");
    accept(kPotionQuest, State::UNDONE);
    // The result is 0 only if the asserts in the script hold. The last one wants nil for a quest
    // that isn't held.
    EXPECT_EQ(RunScriptString(R"(
        local all = std.vector_kestal__gsp__task__ScenarioQuestInfo_()
        GetTaskManager():GetScenarioQuestListForLua(all)
        assert(traced == 200002 and all[0].queststatus == 4 and eBranchQuest == 200000)
        assert(GetTaskManager():GetSpecialQuest(801000) == nil))"),
              0);
}

TEST_F(Tasks, TheBagOpensWhereAQuestsItemIsToBeUsed)
{
    auto& area = mission(kWolvesQuest);
    area.MissionType = 22;
    area.ActiveInfoMapID = kVillage;
    std::tie(area.ActiveInfoLeftPos, area.ActiveInfoTopPos) = std::pair(48, 50);
    std::tie(area.ActiveInfoRightPos, area.ActiveInfoBottomPos) = std::pair(54, 58);
    accept(kWolvesQuest, State::UNDONE);
    // Outside the area the answer is no. Inside it is yes, and the call itself opens the bag.
    EXPECT_FALSE(tasks().CheckUseItemQuest());
    hero().InitPosition(cell(50, 54), false);
    EXPECT_TRUE(tasks().CheckUseItemQuest());
    EXPECT_TRUE(CMainPackDlg::GetSingleton()->IsVisible());
}

using RareQuests = test::WithQuests;

TEST_F(RareQuests, TheEndOfAChainLeadsToWhoeverHandsOutTheNext)
{
    const auto mission = [](int id, const std::string& next) {
        return "<record id='" + std::to_string(id) + "' ActiveInfoNpcID='0'><PostMissionList>" + next +
               "</PostMissionList></record>";
    };
    // Both quests lead to 300099, but the first one also to 300101.
    setRows("task.CMainMissionInfo",
            mission(300001, "<int>300099</int><int>300101</int>") + mission(300002, "<int>300099</int>"));
    setRows("npc.CNPCConfig", "<record id='10073' name='Go-between' modelID='101' mapid='1001' xPos='60' yPos='50'/>");
    enterWorld();
    // The order matters: the hero must stay where he is after 300001, which couldn't be seen if he
    // were already walking because of 300002.
    for (const int quest : {300001, 300002}) {
        accept(quest, State::UNDONE);
        setState(quest, State::SUCCESS);
        playFor(300);
        EXPECT_EQ(hero().hasPath(), quest == 300002);
    }
}

TEST_F(RareQuests, AFamilyPutsItsStepsInManyWays)
{
    const std::string named = "$parameter1$", both = "$parameter2$ for $parameter1$";
    std::string tips;
    // Forty rows get one of two patterns, the middle twenty the one with both names. So the words
    // don't depend on which row of a range is used for a step.
    for (int id = 140060; id < 140100; ++id)
        tips += "<record id='" + std::to_string(id) + "' type='1' msg='" +
                (id >= 140070 && id < 140090 ? both : named) + "'/>";
    setRows("message.CMessageTip", tips);
    enterWorld();
    test::special::SRefreshSpecialQuest quest;
    quest.questid = Id::tianzunquestid;
    quest.queststate = State::UNDONE;
    quest.dstnpcid = kHealer;
    const struct {
        int step, object;
        const wchar_t* words;
    } cases[] = {{Step::TZFindNpc, 0, L"Healer Su"},
                 {Step::TZBuyItem, kPotion, L"Red Potion for Healer Su"},
                 {Step::TZCatchPet, 500001, L"Fox for Healer Su"},
                 {Step::TZFight, 0, L"Healer Su"},
                 {Step::TZXunLuo, 0, L""}};
    // The same quest is sent again with another step, and its text must follow. dstitemid holds an
    // item or a pet, depending on the step.
    for (const auto& one : cases) {
        quest.questtype = one.step;
        quest.dstitemid = one.object;
        receive(quest);
        EXPECT_EQ(tasks().GetQuestMsg(Id::tianzunquestid), one.words);
    }
    // A quest that isn't held has no words.
    EXPECT_EQ(tasks().GetQuestMsg(Id::schoolquestid), L"");
}

using CountedOffers = test::WithQuests;

TEST_F(CountedOffers, TheGiversMarkFollowsTheMemberAndTheAllowance)
{
    setRows("task.CAcceptableTask", "<record id='808000' name='As a Pair' destnpcid='105'/>");
    enterWorld();
    // 8 is still under the allowance, so the offer shows as 5 on its giver.
    tasks().RefreshAccecptableQuestTimes({{Id::fuqitask, 8}});
    tasks().AddAcceptableQuest({Id::fuqitask});
    EXPECT_EQ(markOf(kFarmer), 5);

    CTaskManager::ReceivedQuest member;
    member.questid = Id::sidingzhongshenid;
    member.queststate = State::UNDONE;
    member.dstnpcid = kHealer;
    // The quest held is another id of the same family and sends the hero to the healer, yet it
    // turns the giver's own mark from 5 to 2. With the count at 10 even that goes.
    tasks().AddReceiveQuest(member);
    EXPECT_EQ(markOf(kFarmer), 2);
    tasks().RefreshAccecptableQuestTimes({{Id::fuqitask, 10}});
    EXPECT_EQ(markOf(kFarmer), 0);
}

/// Whatever the server says, in any order.
TEST_F(CountedOffers, NoMarkGoesStale)
{
    const int residents[] = {kElder, kMerchant, kHerald, kHealer, kFarmer};
    const int families[] = {Id::schoolquestid, Id::tianzunquestid, Id::zhenshouquestid, Id::factiondailyquestid};
    const int offers[] = {Id::schoolquestid, Id::tianzunquestid, Id::zhenshouquestid, Id::demonslayerquestid,
                          Id::fuqitask,      Id::veskatask,      Id::wujuelingtask,   Id::mingdongjianghu};
    const int steps[] = {0,
                         Step::Mail,
                         Step::BuyItem,
                         Step::Tame,
                         Step::QingLiMenPai,
                         Step::ZhenShou,
                         Step::TZFindNpc,
                         Step::TZUseItem,
                         Step::FactionMaze};
    std::string rows, story;
    // Eight offers go round five residents, so the sixth is the elder's again and some residents
    // have two. Marks thus compete for the same NPC.
    for (size_t index = 0; index < std::size(offers); ++index)
        rows += "<record id='" + std::to_string(offers[index]) + "' destnpcid='" +
                std::to_string(residents[index % std::size(residents)]) + "'/>";
    // The remainder spreads the stories too: 300001 goes to the merchant, 300002 to the herald and
    // 300003 to the healer.
    for (int quest = 300001; quest < 300004; ++quest)
        story += "<record id='" + std::to_string(quest) + "' MissionType='10' ActiveInfoNpcID='" +
                 std::to_string(residents[quest % std::size(residents)]) + "'/>";
    setRows("task.CAcceptableTask", rows);
    setRows("task.CMainMissionInfo", story);
    setRows("role.SchoolMasterSkillInfo", "<record id='11' masterid='105'/><record id='12' masterid='105'/>");
    enterWorld();

    // The fixed seed gives the same play in each run, so a turn named in a failure can be reached
    // again.
    std::mt19937 random(7);
    const auto oneOf = [&](const auto& list) { return list[random() % std::size(list)]; };
    const auto npc = [&] { return oneOf(residents); };
    const auto state = [&] { return 1 + static_cast<int>(random() % 6); };
    std::vector<int> received{Id::demonslayerquestid, Id::yuanjiuquestid, Id::techanquestid, 808007, 810004};
    for (const quests::Traits& traits : quests::allTraits())
        received.push_back(traits.id);
    // Each change makes one call that a message from the server could lead to, with values drawn
    // at random. None of them undoes the one before.
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a special quest",
         [&] {
             stSpecialQuest quest{};
             quest.questid = oneOf(families);
             quest.questtype = oneOf(steps);
             quest.queststate = state();
             quest.dstnpcid = npc();
             // Half the quests name their NPC by key as well, the others by id alone.
             quest.dstnpckey = random() % 2 ? npcKeyOf(quest.dstnpcid) : 0;
             tasks().RefreshSpecialQuest(quest);
         }},
        {"a received quest",
         [&] {
             CTaskManager::ReceivedQuest quest;
             quest.questid = oneOf(received);
             quest.queststate = state();
             quest.dstnpcid = npc();
             quest.dstnpckey = random() % 2 ? npcKeyOf(quest.dstnpcid) : 0;
             // These fields get ids and a key of residents, whatever their names say, so that a
             // quest that takes its NPC from one of them finds somebody who is there.
             quest.dstx = npc();
             quest.dsty = npc();
             quest.sumnum = npc();
             quest.rewardexp = npcKeyOf(npc());
             tasks().AddReceiveQuest(quest);
         }},
        {"a quest's state",
         [&] { tasks().RefreshQuestState(random() % 2 ? oneOf(families) : oneOf(received), state()); }},
        {"a quest's data",
         [&] {
             tasks().RefreshQuestData(oneOf(received), {{3, npc()}, {5, npc()}});
         }},
        {"a story's state", [&] { tasks().RefreshQuestState(300001 + random() % 3, 2 + random() % 3); }},
        {"a story",
         [&] {
             CTaskManager::ScenarioQuest quest;
             quest.questid = 300001 + random() % 3;
             // Gives 3 or 4, for one of the three stories that have a row above.
             quest.queststatus = 3 + random() % 2;
             tasks().AddScenarioQuest(quest);
         }},
        {"offers",
         [&] {
             // Each offer is in or out by chance. The list may be empty, which takes back what was
             // offered before.
             std::list<int> offered;
             for (const int quest : offers)
                 if (random() % 2)
                     offered.push_back(quest);
             tasks().AddAcceptableQuest(offered);
         }},
        {"the day's counts",
         [&] {
             std::map<int, int> times;
             // Counts from 0 to 11 lie on both sides of 10, which uses up the pair's allowance in
             // the test above.
             for (const int quest : offers)
                 if (random() % 2)
                     times[quest] = static_cast<int>(random() % 12);
             tasks().RefreshAccecptableQuestTimes(times);
         }},
    };
    // What the turns do adds up, so a failure may need the turns before it. The loop ends at the
    // first one, as later turns would tell nothing new.
    for (int turn = 0; turn < 5000 && !HasFailure(); ++turn) {
        const auto& [name, change] = oneOf(changes);
        SCOPED_TRACE(std::to_string(turn) + ' ' + name);
        change();
        // The mark isn't compared with anything here, so a check on it has to come from markOf()
        // itself.
        for (const int resident : residents)
            markOf(resident);
    }
}

TEST_F(CountedOffers, ASchoolsMasterIsMarkedWhileHisQuestIsOnOffer)
{
    // The row names no NPC. The giver has to be found through the school's masterid, which is the
    // farmer's.
    setRows("task.CAcceptableTask", "<record id='801000' name='For the School'/>");
    std::string masters;
    // Three schools share one master, so the result doesn't depend on which of them the hero
    // belongs to.
    for (const int school : {11, 12, 13})
        masters += "<record id='" + std::to_string(school) + "' masterid='105'/>";
    setRows("role.SchoolMasterSkillInfo", masters);
    enterWorld();
    tasks().RefreshAccecptableQuestTimes({{Id::schoolquestid, 1}});
    tasks().AddAcceptableQuest({Id::schoolquestid});
    EXPECT_EQ(markOf(kFarmer), 5);
    // An empty list must take the mark away, and so must the removal of this one offer below.
    tasks().AddAcceptableQuest({});
    EXPECT_EQ(markOf(kFarmer), 0);
    tasks().AddAcceptableQuest({Id::schoolquestid});
    tasks().RemoveAcceptQuest(Id::schoolquestid);
    EXPECT_EQ(markOf(kFarmer), 0);
}

} // namespace
