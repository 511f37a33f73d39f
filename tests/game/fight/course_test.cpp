/*
 * Plays whole fights against the sample server, from the way to the wolf to the reward, the defeat
 * or the flight. Course offers the ways into a fight: walking up to the pack, visiting it by a
 * request, or asking the herald for a service. From there a test goes round by round: it waits for
 * the command bar, chooses for the player and then for the pet, and waits for the bar again, which
 * marks the end of the round. The first test plays its rounds on the server's model alone, and two
 * others start the demonstration, a fight without the server's course.
 */
#include "app/script/calls.h"
#include "app/session/send.h"
#include "engine/world/iworld.h"
#include "game/battle/battle.h"
#include "game/battle/demo/demo_show.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/scene.h"
#include "game/ui/reminders/warnings.h"
#include "gui/widgets/cells/item_table.h"
#include "protocol/npc.h"
#include "samples/server/game/fight/lineup.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fight/sample_fight.h"

using namespace test;
using namespace testing;

namespace {

struct Course : SampleFight {
    explicit Course(int width = 1280, int height = 720) : SampleFight(width, height) {}

    void goToTheHills()
    {
        server.setMute(false);
        server.forEachPlayer(
            [](sample::Player& player) { sample::sendTo(player, sample::kHills, sample::cell(50, 58)); });
        // The pack must be visible and the change of the map over before anybody can walk to it.
        ASSERT_TRUE(hurryUntil([] { return sceneNpcOfBase(sample::kWolfPack) && !isChangingMap(); }));
    }

    void meetTheWolf()
    {
        goToTheHills();
        // The target is given as cells times 16, so cell 58, 56 becomes 928, 896. The fight starts
        // because of the walk; no visit is sent by the test.
        RunScriptString("GetMainCharacter():GetMapWalker():SetTarget(58 * 16, 56 * 16, 1002)");
        ASSERT_TRUE(awaitBar());
    }

    // Sends the visit directly, without walking up to the pack first.
    static void visitTheWolf()
    {
        kestal::gsp::npc::CVisitNpc visit;
        visit.npckey = sample::npcKeyOf(sample::kWolfPack);
        Send(visit);
    }

    void askHerald(int service)
    {
        kestal::gsp::npc::CNpcService request;
        request.npckey = sample::npcKeyOf(sample::kHerald);
        request.serviceid = service;
        Send(request);
    }

    bool awaitEnd()
    {
        return hurryUntil([] { return !isInBattle(); });
    }
};

TEST_F(Course, TrainingMakesSkillsStrongerAndAPetsAreAlwaysAtWork)
{
    constexpr int kCranesBeak = 111101, kItsAcupoint = 1111, kThickHide = 200003;
    enterWorld();
    const sample::Player& player = *server.findPlayer(kRoleId);
    // Sets the level first, because the line-up takes its numbers from the record. The 10'000 hp
    // leave room for the whole wound, and wolfsHp refers into the melee, so after the round it
    // holds what is left: 9'900 would mean a wound of 100.
    const auto woundAtLevel = [&](int level) {
        sample::recordOf(player).acupoints[kItsAcupoint] = level;
        sample::Melee melee = sample::lineUpForHunt(player);
        auto& thrust = melee.fighters.front().command.emplace();
        thrust.operatetype = eSkillOperate;
        thrust.operateid = kCranesBeak;
        thrust.aim = kWolf;
        int& wolfsHp = std::ranges::find(melee.fighters, kWolf, &sample::Fighter::index)->hp = 10'000;
        playRound(server, melee);
        return 10'000 - wolfsHp;
    };
    EXPECT_GT(woundAtLevel(20), woundAtLevel(1));

    // Lines up anew at each call, so a skill learned in between is counted in the defence.
    const auto petsDefence = [&] {
        const sample::Melee melee = sample::lineUpForHunt(player);
        return std::ranges::find(melee.fighters, kFox, &sample::Fighter::index)->defence;
    };
    const int before = petsDefence();
    sample::recordOf(player).pets.front().skills.emplace_back(kThickHide, 0, 0);
    EXPECT_GT(petsDefence(), before);
}

TEST_F(Course, EachChoiceTellsAndVictoryIsRewarded)
{
    enterWorld();
    const int64_t experience = mainRole().exp;
    const int mp = mainRoleAttribute(AttrType::MP);
    meetTheWolf();
    playFor(1200);
    EXPECT_EQ(textOf("BattleScreen/round"), "Round 1");
    EXPECT_EQ(textOf("BattleScreen/seconds"), "29");
    savePicture("fight_commands");

    tapOn(kSkills);
    tapOn(kBox + "2");
    tapBattler(kBoar);
    savePicture("fight_pet_commands");
    tapOn("PetOperateDlg/defend");
    // The boar was the target, so only a blow that reaches the others can wound the toadstool.
    const int toadstool = hpOf(kToadstool);
    ASSERT_TRUE(playUntil([&] { return hpOf(kToadstool) < toadstool; })) << "the sweep reaches all";
    playFor(100);
    savePicture("fight_sweep");
    ASSERT_TRUE(awaitBar());
    EXPECT_EQ(mainRoleAttribute(AttrType::MP), mp - 10);

    tapOn("BattleScreen/items");
    savePicture("fight_bag");
    tapAt(gui::of(static_cast<gui::ItemTable&>(window("BattleBag/ItemTable")).GetCell(0)).GetScreenPosOfCenter());
    tapBattler(kHero);
    // Read after the potion is chosen but before the round is played. The tap on the wolf gives
    // the pet its command and so starts the round.
    const int hp = hpOf(kHero);
    tapBattler(kWolf);
    ASSERT_TRUE(awaitBar());
    EXPECT_EQ(bagItemCount(sample::kPotion), 4);
    EXPECT_GT(hpOf(kHero), hp);

    tapOn(kAuto);
    playFor(1500);
    // The potion of the last round is not what the automatic repeats; the player's last skill is.
    EXPECT_EQ(textOf("BattleAutoFightDlg/commands"), "Wing Sweep | Attack");
    savePicture("fight_automatic");
    ASSERT_TRUE(awaitEnd());
    playFor(300);
    savePicture("fight_won");
    EXPECT_GT(mainRole().exp, experience);
    EXPECT_GT(fightingPet()->curexp, 0);
    EXPECT_EQ(bagItemCount(sample::kPelt), 5);
    EXPECT_EQ(mainRoleAttribute(AttrType::HP), mainRoleAttribute(AttrType::MAX_HP)) << "the reserve has closed them";
    EXPECT_EQ(fightingPet()->GetValue(AttrType::HP), fightingPet()->GetValue(AttrType::MAX_HP));
    EXPECT_FALSE(GetWarningManager()->IsLit(ePetXuemaiWarning)) << "there is nothing that would put it out";
    EXPECT_TRUE(shows("Hud"));
    EXPECT_FALSE(shows("BattleAutoFightDlg") || shows("BattleScreen"));
    // The condition holds at its thirtieth call, so this simply lets a stretch of time go by. The
    // result does not matter.
    hurryUntil([left = 30]() mutable { return --left == 0; });
    EXPECT_FALSE(isInBattle()) << "who stays at the den is left alone";
    RunScriptString("GetMainCharacter():GetMapWalker():SetTarget(70 * 16, 56 * 16, 1002)");
    hurryUntil([left = 60]() mutable { return --left == 0; });
    tapOn("Place/travel");
    // Stops at a fight as well as at the arrival, so a fight on the way is found by the next line
    // and not by running out of time.
    EXPECT_TRUE(hurryUntil([] { return isInBattle() || currentMapId() == sample::kVillage; }));
    EXPECT_FALSE(isInBattle()) << "the way home leads through the den";
}

TEST_F(Course, RageIsSpentAndAnotherPetTakesOver)
{
    enterWorld();
    server.setMute(false);
    int wolf = 0;
    server.forEachPlayer([&](sample::Player& player) {
        // The key the server gives the new pet is kept, since fightpet must name it after the
        // change.
        wolf = sample::givePet(player, 500002, 20)->key;
        sample::setAttributes(player, {{AttrType::SP, 70}});
    });
    begin();
    const std::string rage = kBar + "/back/skill1", summon = kBar + "/back/skill4";
    const int hp = hpOf(kToadstool);
    tapOn(rage);
    tapOn("NuQiSkillOperateDlg/use");
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(playUntil([&] { return hpOf(kToadstool) < hp; }));
    ASSERT_TRUE(awaitBar());
    // 70 less 60 leaves 10, and blows add 30 each: 40, 70 or 100 all leave 10 when divided by 30,
    // however many blows there were.
    EXPECT_EQ(mainRoleAttribute(AttrType::SP) % 30, 10) << "60 spent, and 30 for each blow";

    tapOn(summon);
    tapOn("BattlePetSummonDlg/pet1");
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    EXPECT_EQ(mainRole().fightpet, wolf);
    // The new pet takes over the fox's place in the line, so the id kFox now finds a battler with
    // other data.
    EXPECT_EQ(battle().FindBattlerByID(kFox)->GetBattlerData().BattlerDataID, 500002);
    EXPECT_TRUE(battle().FindBattlerByID(kFox) == battle().mainPet());
    tapOn(summon);
    EXPECT_THAT(tips(), Contains(HasSubstr("No other pet"))) << "the fox has had its turn";
}

TEST_F(Course, AWeakBeastIsCaughtInANetAndComesAlongOnTheFlight)
{
    enterWorld();
    server.setMute(false);
    server.forEachPlayer([](sample::Player& player) {
        sample::giveItem(player, sample::kNet);
        sample::restore(player, 10'000, 0);
    });
    const auto throwNet = [this] {
        constexpr int kBehindAllElse = 8;
        tapOn("BattleScreen/items");
        auto& items = static_cast<gui::ItemTable&>(window("BattleBag/ItemTable"));
        tapAt(gui::of(*items.GetCell(kBehindAllElse)).GetScreenPosOfCenter());
        tapBattler(kWolf);
        tapOn("PetOperateDlg/defend");
    };
    begin();
    throwNet();
    // The net is refused while the wolf is strong, and it is not used up, as the second throw
    // needs it again.
    EXPECT_TRUE(playUntil([] { return !tips().empty() && tips().back().starts_with("Weaken it first"); }));
    ASSERT_TRUE(awaitBar());
    // The first tap is the player's attack, the second the pet's.
    tapBattler(kWolf);
    tapBattler(kWolf);
    ASSERT_TRUE(awaitBar());

    throwNet();
    // A weak pointer, because the caught wolf is removed during the show. The condition below
    // tests it before asking for the scale, which shrinks as the wolf is drawn in.
    const base::Weak<CBattler> wolf = battle().FindBattlerByID(kWolf);
    ASSERT_TRUE(playUntil([&] { return wolf && wolf->GetScale() < 0.8f; }));
    savePicture("fight_caught");
    ASSERT_TRUE(awaitBar());
    EXPECT_FALSE(battle().FindBattlerByID(kWolf));
    EXPECT_EQ(bagItemCount(sample::kNet), 0);
    tapOn(kEscape);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitEnd());
    exchange();
    // The flight brings no victory, but the wolf that was caught stays as the second pet.
    EXPECT_EQ(GetMainRoleDataManager()->GetPetNum(), 2);
}

TEST_F(Course, ANewRoleWinsByItself)
{
    enterWorld(1);
    meetTheWolf();
    tapOn(kAuto);
    ASSERT_TRUE(awaitEnd());
    exchange();
    EXPECT_EQ(bagItemCount(sample::kPelt), 5);
}

TEST_F(Course, TheSecondsRunOutAndTheFightGoesOnByItself)
{
    begin();
    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    // Hurries up to the last two seconds and then plays on at the normal pace, so that the moment
    // just before the automatic takes over can be checked.
    ASSERT_TRUE(hurryUntil([] { return textOf("BattleScreen/seconds") == "2"; }));
    EXPECT_FALSE(battle().IsAutoOperate());
    ASSERT_TRUE(playUntil([] { return battle().IsAutoOperate(); }, 2500));
    EXPECT_FALSE(shows("BattleScreen/turn"));
    EXPECT_TRUE(hurryUntil([] { return textOf("BattleScreen/round") == "Round 3"; }));
    // Defending in the first round has not become the automatic command; the plain skill stands
    // there instead.
    EXPECT_EQ(textOf("BattleAutoFightDlg/commands"), "Crane's Beak | Attack");
}

TEST_F(Course, TheSecondEscapeSucceedsAndBringsNothing)
{
    enterWorld();
    goToTheHills();
    RunScriptString("GetMainCharacter():GetMapWalker():SetTarget(63 * 16, 54 * 16, 1002, 301)");
    // The bar must come a second time, so the first attempt to escape has failed.
    for (int round = 1; round <= 2; ++round) {
        ASSERT_TRUE(awaitBar());
        tapOn(kEscape);
        tapOn("PetOperateDlg/defend");
    }
    ASSERT_TRUE(awaitEnd());
    exchange();
    EXPECT_EQ(bagItemCount(sample::kPelt), 4);
    // The target of the walk is still the pack. If it were kept after the fight, the player would
    // be led straight into the next one.
    EXPECT_FALSE(playUntil(isInBattle, 3000)) << "the walk to the wolf has led into this fight";
    visitTheWolf();
    EXPECT_TRUE(awaitBar()) << "a new challenge";
}

TEST_F(Course, WhoFallsWakesInTheVillage)
{
    enterWorld(12);
    server.forEachPlayer([](sample::Player& player) { sample::setAttributes(player, {{AttrType::HP, 1}}); });
    meetTheWolf();
    tapOn(kAuto);
    // Both together, because the fight is over before the way back to the village is done.
    ASSERT_TRUE(hurryUntil([] { return !isInBattle() && currentMapId() == sample::kVillage; }));
    EXPECT_GT(mainRoleAttribute(AttrType::HP), 1);
    ASSERT_TRUE(hurryUntil([] { return shows("warndialog"); })) << "with advice";
    savePicture("fight_lost");
}

TEST_F(Course, ADuelIsFoughtFromTheSecondSide)
{
    enterWorld();
    server.setMute(false);
    const int hp = mainRoleAttribute(AttrType::HP);
    askHerald(9023);
    ASSERT_TRUE(hurryUntil([] { return shownEnding("SpecialMessageBox/OK"); }));
    savePicture("fight_challenge");
    tapEnding("SpecialMessageBox/OK");
    ASSERT_TRUE(awaitBar());
    EXPECT_TRUE(battle().IsInPVPBattle());
    savePicture("fight_duel");
    // Leaves only this round's commands for the comparison below.
    server.forgetRequests();
    tapBattler(kWolf);
    tapOn("PetOperateDlg/defend");
    // The player sees himself on the near side but stands on the second one for the server, so the
    // tap on the wolf's place is sent as place 1. In a hunt, a tap on the boar is sent as 16.
    EXPECT_THAT(commands(), ElementsAre("1 1 0", "4 0 0"));
    ASSERT_TRUE(awaitBar());
    tapOn(kAuto);
    ASSERT_TRUE(awaitEnd());
    exchange();
    // The duel is fought on borrowed health: the player has as much afterwards as before.
    EXPECT_EQ(mainRoleAttribute(AttrType::HP), hp);
}

TEST_F(Course, ADuelIsWatchedUntilOneHasSeenEnough)
{
    enterWorld();
    server.setMute(false);
    askHerald(9022);
    // The test joins in the second round, so rounds go on without any command from the watcher,
    // who gets no bar.
    ASSERT_TRUE(hurryUntil([] { return isWatchingBattle() && textOf("BattleScreen/round") == "Round 2"; }));
    EXPECT_FALSE(shows(kBar));
    playFor(2000);
    savePicture("fight_watched");
    tapAt({80, 462});
    EXPECT_TRUE(awaitEnd());
}

TEST_F(Course, TheHeraldShowsTheDemonstration)
{
    enterWorld();
    RunScriptString("NpcServiceManager.DispatchHandler(0, 9020)");
    ASSERT_TRUE(hurryUntil([] { return GetDemoShowManager()->IsInBattleDemo(); }));
    playFor(900);
    savePicture("fight_demonstration");
    EXPECT_FALSE(shows("Hud"));
    // The hud comes back by itself at the end; nothing is tapped to stop the demonstration.
    EXPECT_TRUE(hurryUntil([] { return shows("Hud"); }));
}

TEST_F(Course, ARealFightEndsTheDemonstration)
{
    enterWorld();
    RunScriptString("NpcServiceManager.DispatchHandler(0, 9020)");
    ASSERT_TRUE(hurryUntil([] { return GetDemoShowManager()->IsInBattleDemo(); }));
    // The server's fight arrives while the demonstration is running and has to push it aside. The
    // world must stay in the fight's mode, though the demonstration has just been ended.
    begin();
    EXPECT_FALSE(GetDemoShowManager()->IsInBattle());
    EXPECT_NE(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL);
    EXPECT_FALSE(shows("Hud"));
    const int hp = hpOf(kWolf);
    tapBattler(kWolf);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    EXPECT_LT(hpOf(kWolf), hp);
}

// Wider than the usual 1280 by 720, so touches that are converted with the wrong scale or offset
// would miss the battlers.
struct OnAWidePhone : Course {
    OnAWidePhone() : Course(1600, 720) {}
};

TEST_F(OnAWidePhone, AVisitToTheWolfStartsAFightWhoseBattlersCanBeTouched)
{
    enterWorld();
    goToTheHills();
    visitTheWolf();
    ASSERT_TRUE(awaitBar());
    savePicture("fight_wide");
    tapOn(kSkills);
    tapOn(kBox + "3");
    tapBattler(kWolf); // refused, and the skill still waits
    tapBattler(kHero);
    tapBattler(kBoar);
    // The refused tap on the wolf has sent nothing. The first command is the skill on place 1, the
    // second the pet's attack on the boar in place 16.
    EXPECT_THAT(commands(), ElementsAre("2 1 111201", "1 16 0"));

    // Looks up the hero at each call, so it holds no pointer across the rounds.
    const auto isWarded = [] { return battle().FindBattlerByID(kHero)->IsSetBattleBuff(501001); };
    ASSERT_TRUE(awaitBar());
    EXPECT_TRUE(isWarded());
    savePicture("fight_warded");
    tapOn(kDefend);
    tapOn("PetOperateDlg/defend");
    ASSERT_TRUE(awaitBar());
    EXPECT_FALSE(isWarded()) << "after two rounds";
}

} // namespace
