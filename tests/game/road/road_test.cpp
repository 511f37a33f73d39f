/*
 * Plays the sample game from the first login to a second one by taps and typing, once for each
 * screen size. The steps share one hero and one server and depend on their order: quests, money,
 * team and level left by one step are what the next one starts from. Traveller's helpers wait for
 * windows to appear and tips to fade before they tap, and throw when a place is not reached.
 * Marks, bag and texts are checked on the way.
 */
#include "app/frame/game_state.h"
#include "game/battle/battle.h"
#include "game/battle/battler/battler.h"
#include "game/battle/live/battle_manager.h"
#include "game/npc/guide/guide_manager.h"
#include "game/npc/quests/task_manager.h"
#include "game/social/team/team.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/goods.h"
#include "tests/game/road/traveller.h"

using namespace sample;
using namespace testing;

namespace {

class Road : public test::Traveller {
protected:
    static CTaskManager& tasks() { return *GetTaskManager(); }
    static int markOf(int npc) { return sceneNpcOfBase(npc)->GetQuestState(); }
    static int level() { return mainRoleAttribute(AttrType::LEVEL); }

    // The cut scenes are taught to the server before play begins. The hero's name matters later:
    // the guide's talk and the chat are searched for it.
    void createHero()
    {
        teachCutScenes(server);
        play();
        station("login");
        tapOn("loginquicksimple/LoginBtn1");
        station("servers");
        tapOn("SelectServers/enter");
        ASSERT_TRUE(waitFor("CreateRole"));
        tapOn("CreateRole/school2");
        typeInto("CreateRole/name", "Autumn Reed");
        station("new_hero");
        tapOn("CreateRole/create");
        ASSERT_TRUE(waitFor("Place"));
        playFor(1500);
        EXPECT_EQ(level(), 1);
    }

    void followTheGuide()
    {
        ASSERT_TRUE(GetNewRoleGuideManager()->NeedLockScreen());
        // The marks follow the quest: the elder's goes from 6 to 5 after the first talk and to 0
        // after the second, when the healer's becomes 4.
        EXPECT_EQ(markOf(kElder), 6);
        station("guide");

        followList();
        // The guide holds the screen until its errand is done; choosing the menu's first line must
        // release it, or the later taps would not get through.
        EXPECT_FALSE(GetNewRoleGuideManager()->NeedLockScreen());
        EXPECT_THAT(textOf("npcsceneaniback/BottomPanel/content"), HasSubstr("Autumn Reed of the"));
        station("talk");
        hearOut();
        EXPECT_EQ(markOf(kElder), 5);

        followList();
        EXPECT_EQ(markOf(kElder), 0);
        EXPECT_EQ(markOf(kHealer), 4);
        followList();
        hearOut();
    }

    void buyAPotion()
    {
        EXPECT_EQ(markOf(kHealer), 2);
        EXPECT_EQ(textOf("TaskTracingDialog/entry1/aim"), "Buy it: Merchant Qian");
        // Compared as differences, so the step does not depend on what the hero already owns.
        const int potions = bagItemCount(kPotion);
        const int64_t money = packMoney();
        followList();
        EXPECT_THAT(textOf("NpcSellItem/sellDialog/shuoming/main"), HasSubstr("closes wounds"))
            << "the potion is described";
        station("shop");
        use("NpcSellItem/buyBtn");
        EXPECT_EQ(bagItemCount(kPotion), potions + 1);
        EXPECT_EQ(packMoney(), money - 50);
        close("NpcSellItem");
        // Having the potion turns the healer's mark from 2 back to 4, before anyone has talked to
        // her.
        EXPECT_EQ(markOf(kHealer), 4);
        followList();
        hearOut();
    }

    void gatherAHerb()
    {
        // The entry leads to a herb here, not to an NPC. followList would wait in vain for a menu.
        use(kQuestEntry);
        await("the herb", [] { return tasks().GetQuestState(kHerbQuest) == eQuestReady; });
        station("herb");
        followList();
        hearOut();
        // The talk does not finish this quest at once. The wolves' quest follows by itself, so it
        // is awaited, not fetched.
        EXPECT_TRUE(tasks().GetScenarioQuest(kHerbQuest)) << "the herb is still being ground";
        await("the wolves' quest", [] { return tasks().GetScenarioQuest(kWolvesQuest); });
    }

    void chatAndTeamUp()
    {
        const std::string lines = "ChatOutput/ChatOutputBox";
        use("chatoutsimple");
        typeInto("BackImage/InputBox", "Who comes to the hills with me?");
        use("ChatInputDlgBackGround/SendBtn");
        // The pattern wants the hero's own line first and Willow Song after it, so an older line
        // of hers would not do.
        await("an answer", [&] { return Value(textOf(lines), ContainsRegex("Autumn ReedWho comes.*Willow Song")); });
        station("chat");

        gui::Vector2f lastName;
        // Later links overwrite earlier ones, which leaves the last name in the box: that of the
        // player who answered, not the hero's.
        for (const gui::ComponentPtr& component : richBox(lines).document().components())
            if (component->GetType() == gui::ComponentKind::NameLink)
                lastName = richBox(lines).GetCpnScreenPos(component.get());
        tapAt(lastName + gui::Vector2f(16, 12));
        station("contact");
        use("ContactRole/invite");
        use("chatoutsimple");
        await("TeamList/member2");
        EXPECT_TRUE(isTeamLeader());
        use("Hud/team/button");
        station("team");
        use("TeamDialog/close");
    }

    void fightTheWolves()
    {
        constexpr int kWolf = 15;
        use(kQuestEntry);
        await("SceneMovieNpcSpeak");
        station("hills_at_first");
        tapOn("SceneAniBack/TopPanel/btn");
        playFor(2000);
        // Taken after the cut scene was skipped. Tapping the entry again has to carry the hero
        // further towards greater x, where the wolves are.
        const int onTheWay = GetMainCharacter()->GetLogicLocation().x;
        use(kQuestEntry);
        playFor(500);
        EXPECT_GT(GetMainCharacter()->GetLogicLocation().x, onTheWay) << "it leads back";
        await("CharacterOperateDlg");
        playFor(1000);
        EXPECT_FALSE(shows(kQuestEntry));
        station("battle");

        // The reference is good while the battle lasts; after the victory below it is not used
        // again. The hit points are read before the order is given, so any blow shows as a drop.
        const CBattler& wolf = *GetBattleManager()->FindBattlerByID(kWolf);
        const int hp = wolf.GetBattlerData().Hp;
        tapAt(gui::Vector2f(wolf.GetScreenPosition().x, wolf.GetScreenPosition().y - 30));
        // The hero's target alone does not start the round; the pet gets its order as well.
        use("PetOperateDlg/defend");
        await("the blow", [&] { return wolf.GetBattlerData().Hp < hp; });
        station("blow");

        use("CharacterOperateDlg/back/cancel"); // the rest goes automatically
        // Both are needed: the battle may be left before the quest has moved on.
        await("victory", [] { return !isInBattle() && tasks().GetScenarioQuest(kThanksQuest); });
        playFor(1500);
        station("hills");
    }

    void takeTheReward()
    {
        followList();
        hearOut();
        EXPECT_EQ(textOf("NpcTipsDialog/back/taskinfo/name2"), "500");
        EXPECT_EQ(textOf("NpcTipsDialog/back/taskinfo/name3"), "Azure Sword");
        station("reward");

        // Read before the reward is taken, as the experience in it raises the level.
        const int before = level();
        use("NpcTipsDialog/back/taskinfo/ok");
        playFor(300);
        EXPECT_EQ(textOf("npcsceneaniback/BottomPanel/name"), "Elder Wen");
        hearOut();
        EXPECT_THAT(tips(), Contains("Willow Village is safe again."));
        EXPECT_EQ(bagItemCount(kAzureSword), 1);
        EXPECT_GT(level(), before);
        // The team list keeps its own copy of the level on screen and must follow the hero's.
        EXPECT_EQ(textOf("TeamList/member1/level"), std::to_string(level()));
        EXPECT_EQ(tasks().GetCurTaskNum(), 0);
        EXPECT_FALSE(shows(kQuestEntry));
        station("new_level");
    }

    void lookAtHeroAndBag()
    {
        use("UserPeticon/userIcon");
        EXPECT_EQ(textOf("CharacterPropertyDlg/level"), std::to_string(level()));
        station("hero");
        close("CharacterPropertyDlg");
        use("Hud/bag/button");
        station("bag");
        close("MainPackDlg");
    }

    static std::vector<std::string> petValues()
    {
        std::vector<std::string> values;
        for (const char* name : {"hp", "mp", "damage", "defence", "speed", "agile", "neifang"}) {
            const std::string text = textOf(std::string("PetPropertyDlg/") + name);
            // Keeps what follows the last bracket or slash: "80/120" gives "120". In a plain "35"
            // nothing is found, and npos + 1 wraps to 0, so the whole text is kept.
            values.push_back(text.substr(text.find_last_of("]/") + 1));
        }
        return values;
    }

    void trainThePet()
    {
        use("Hud/pets/button");
        EXPECT_EQ(textOf("PetPropertyDlg/Points/free"), "14") << "the fight has made it stronger";
        use("PetPropertyDlg/Points/recommend");
        station("pet");
        // Read while the recommended points are merely a proposal. Confirming them must give
        // exactly the values that were shown.
        const auto values = petValues();
        use("PetPropertyDlg/Points/confirm");
        EXPECT_EQ(petValues(), values) << "as promised";
        close("PetPropertyDlg");
    }

    void sitAnExam()
    {
        use("TeamList/member1"); // an exam is sat alone, and not by beginners
        use("TeamDialog/quit");
        use("TeamDialog/close");
        EXPECT_FALSE(isOnTeam());
        talkTo(kHerald);
        station("herald");
        choose("any news");
        EXPECT_THAT(talk(), HasSubstr("The wolves are beaten!"));
        close("NpcDialog/back");
        talkTo(kHerald);
        choose("sit an exam");
        choose("school me");
        EXPECT_EQ(level(), 30);
        playFor(5000);
        station("schooled");

        talkTo(kHerald);
        choose("sit an exam");
        choose("county");
        // Worked out once, before the loop, since the button may be gone after the first tap. The
        // second tap falls on the same spot of the exam and must not be taken for an answer.
        const gui::Vector2f accept = gui::of(*buttonWith("Accept")).GetScreenPosOfCenter();
        for (int taps = 0; taps < 2; ++taps)
            tapAt(accept), playFor(200);
        EXPECT_TRUE(server.received<kestal::gsp::npc::CSendKejuAnswer>().empty()) << "by a double tap";
        station("exam");
        for (const char* right : {"The inkstone", "Rice", "The plum"})
            answer("Examine1", right), playFor(750);
        playFor(750);
        EXPECT_EQ(textOf("Examine1/info/num1"), "2");
        station("exam_result");
        close("Examine1");
        awaitNoTips();
        station("village");
    }

    void leaveAndComeBack()
    {
        // Called once before leaving and again after the return, so it reads the role anew and the
        // two results can be compared as a whole.
        const auto hero = [] {
            return std::tuple(mainRole().strName, level(), mainRole().exp, packMoney(), bagItemCount(kAzureSword),
                              tasks().GetCurTaskNum());
        };
        const auto before = hero();
        const Lorivane::CPOINT place = GetMainCharacter()->GetLogicLocation();
        use("Hud/leave/button");
        ASSERT_TRUE(answerBox("Leave"));
        ASSERT_TRUE(waitFor("loginquicksimple/LoginBtn1"));
        EXPECT_FALSE(app::isInGame());

        // The second login goes the long way, through the server list to the account dialog, where
        // the first one went straight on.
        tapOn("loginquicksimple/LoginBtn1");
        EXPECT_THAT(textOf("SelectServers/player"), HasSubstr("as player"));
        tapOn("SelectServers/account");
        station("quick_login");
        tapOn("loginquick/LoginBtn1");
        advance(2000);
        station("account");
        tapOn("LoginDialog/LoginBtn");
        ASSERT_TRUE(waitFor("Place"));
        playFor(1500);
        EXPECT_EQ(hero(), before);
        // Near is enough: the place need not match to the unit.
        EXPECT_LT(GetMainCharacter()->distanceTo(place), 32);
        station("back_again");
        use("Hud/pets/button");
        // Not the 14 from before the training: the points spent then must have been kept by the
        // server.
        EXPECT_EQ(textOf("PetPropertyDlg/Points/free"), "2");
    }
};

TEST_P(Road, LeadsFromTheLoginThroughTheGameAndBackToTheSameHero)
{
    // These two steps use fatal assertions, which by themselves would return from the step alone.
    // The steps after them stop by an exception from await, and the last one has nothing after it
    // to protect.
    ASSERT_NO_FATAL_FAILURE(createHero());
    ASSERT_NO_FATAL_FAILURE(followTheGuide());
    buyAPotion();
    gatherAHerb();
    chatAndTeamUp();
    fightTheWolves();
    takeTheReward();
    lookAtHeroAndBag();
    trainThePet();
    sitAnExam();
    leaveAndComeBack();
}

// Three shapes of screen, 16:9, 20:9 and 5:3. The pictures are named by width, so a further size
// needs a width of its own or it would overwrite another's.
INSTANTIATE_TEST_SUITE_P(Phones, Road,
                         Values(test::Screen{1280, 720}, test::Screen{1920, 864}, test::Screen{800, 480}));

} // namespace
