/*
 * Follows battles from the scene into the fight and back, with server messages fed in by hand. A
 * round is opened by startRound(), filled by sendScript() with the actions to show, and played out
 * by finishRound(); SSendBattleEnd closes the battle. Around this course the tests place what may
 * cross it: watching, a stretch without frames, late messages, interruptions, a change of pet, the
 * opening animation and a duel box that runs out. scriptCalls() and commands() yield what has
 * gathered since they were last read.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/session/message_tasks.h"
#include "engine/world/iworld.h"
#include "game/battle/battle.h"
#include "game/battle/live/duel_answers.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "protocol/common.h"
#include "protocol/pet.h"
#include "protocol/team.h"
#include "tests/game/live_battle/fight.h"
#include "ui/boxes/message_manager.h"

using namespace test;
using namespace testing;

namespace {

struct Way {
    bool secondSide;
    int width;
    int height;
};

struct WholeFight : Fight, WithParamInterface<Way> {
    // GetParam() is static and set before the fixture is built, so it can already supply the size
    // to the base class.
    WholeFight() : Fight(GetParam().width, GetParam().height) {}
};

TEST_P(WholeFight, GoesFromTheSceneAndBack)
{
    // The pictures get distinct names this way, such as battle_720_commands and
    // battle_640_second_commands.
    const std::string name = "battle_" + std::to_string(GetParam().height) + (GetParam().secondSide ? "_second" : "");
    begin(GetParam().secondSide);
    EXPECT_TRUE(isInBattle());
    EXPECT_NE(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL);
    EXPECT_EQ(battle().GetMainBattlePetID(), kFox) << "it came before its owner";

    startRound();
    tapBattler(kBoar);
    finishReads();
    savePicture(name + "_commands");
    tapBattler(kWolf);
    EXPECT_THAT(commands(), ElementsAre("hero 1 " + std::to_string(onWire(kBoar)) + " 0",
                                        "pet 1 " + std::to_string(onWire(kWolf)) + " 0"));
    EXPECT_THAT(scriptCalls(), EndsWith("Battle.EnterBattle() LuaBattleUIManager.ChangeBattleRound(1) "
                                        "PetOperateDlg.GetSingletonDialogAndShowIt()"));

    sendScript({demo(kHero, eAttackOperate, {damage(kBoar, 120)}), demo(kWolf, eAttackOperate, {damage(kFox, 35)})});
    // Stops at the moment of the blow, when the hero must stand at the boar's side, within 2 of
    // the attacker's place.
    ASSERT_TRUE(playUntil([] { return hpOf(kBoar) == kFullHp - 120; }));
    EXPECT_LE(Lorivane::distance(battler(kHero).GetLocation(), battler(kBoar).GetAttackerPosition(96)), 2);
    playFor(130);
    savePicture(name + "_blow");
    // One number comes back for each of the two actions.
    EXPECT_THAT(finishRound(), ElementsAre(AllOf(Gt(1200), Lt(2400)), AllOf(Gt(1200), Lt(2400))));
    EXPECT_EQ(hpOf(kFox), kFullHp - 35);
    EXPECT_TRUE(battler(kHero).IsOnBattlePosition());
    EXPECT_EQ(battler(kWolf).GetDirection(), Lorivane::QZDIR_BOTTOMRIGHT);

    receive(wire::SSendBattleEnd());
    EXPECT_FALSE(isInBattle());
    EXPECT_EQ(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL);
    EXPECT_EQ(scriptCalls(), "Battle.EndBattle()");
}

INSTANTIATE_TEST_SUITE_P(, WholeFight, Values(Way{false, 1280, 720}, Way{true, 960, 640}, Way{false, 1920, 1080}),
                         [](const auto& test) {
                             // Test names must be unique and without special characters; these
                             // become 720, 640second and 1080.
                             return std::to_string(test.param.height) + (test.param.secondSide ? "second" : "");
                         });

using Course = Fight;

TEST_F(Course, AWatcherCommandsNobodyAndLeavesByTheButton)
{
    enter();
    wire::SSendWatchBattleStart start;
    // Watching from side 1 swaps the sides: the enemy formation 3 becomes the friendly one, and
    // fighter 1 of the message is found at 15.
    start.enemyside = 1;
    start.battletype = 61;
    start.enemyformation = 3;
    // Wider than 32 bits, so an id cut short on its way back would show up as 0.
    start.watchid = 1LL << 40;
    receive(start);
    EXPECT_EQ(battle().GetFriendFormation(), 3);
    wire::SSendAddFighters joining;
    joining.fighters = {fighter(1, eBattlerCreeps, 301), fighter(31, eBattlerCharacter, kRoleId),
                        fighter(41, eBattlerCreeps, 301)};
    receive(joining);
    step(5);
    EXPECT_TRUE(battle().FindBattlerByID(15) && battle().FindBattlerByID(31) && !battle().FindBattlerByID(41));

    startRound({}, 1);
    // A watcher's command is ignored, and letting the one second run out sends nothing either.
    battle().SendBattleCommand(15, eAttackOperate);
    playFor(1100);
    EXPECT_EQ(battle().GetBattleState(), eBattleStateWait);
    EXPECT_THAT(commands(), IsEmpty());

    const gui::Vector2f button{80, 0.6f * 640 + 30};
    // The point is (80, 414), since 0.6 of 640 is 384.
    tapAt(button);
    EXPECT_THAT(sent<wire::CEndWatchCrossBattle>(),
                ElementsAre(Field(&wire::CEndWatchCrossBattle::watchid, 1LL << 40)));
    // The count of the root's children shows that exactly one window, the button, is removed.
    const size_t windows = manager().GetRootWindow()->getChildCount();
    battle().RemoveExitWatchBtn();
    EXPECT_EQ(manager().GetRootWindow()->getChildCount(), windows - 1);
    receive(wire::SSendBattleEnd());
    EXPECT_FALSE(battle().isOnBattleWatch());
}

TEST_F(Course, WhatComesWhileNoFramesRunFindsTheSameTimeLeft)
{
    begin();
    frameTime = 100;
    const base::Life connection;
    // Queues the message as a task instead of handling it on the spot, so that it waits until
    // frames run again.
    const auto arrive = [&]<class Message>(const Message& message) {
        Lorivane::GetEngine()->PutTask(
            std::make_unique<ZVOR::CMessageTask>(connection.token(), std::make_unique<Message>(message), nullptr, 0));
    };
    struct End {
        int64_t clock;
        enumBattleState state;
        int timeToAnswer;
    };
    // Plays the same schedule with either way of passing time. The server's time arrives 27
    // seconds before the end and the 30 second round 15 seconds before it. When no frames run, all
    // of it is handled late, in the one step() at the end; unless the time of arrival counted, the
    // clock would stand near noon and the round would seem just begun.
    const auto play = [&](const std::function<void(int)>& pass) {
        constexpr int64_t kNoon = 1'000'000'000'000;
        sendScript({});
        finishRound();
        wire::SSendRoundStart round;
        round.operatetime = 30;
        kestal::gsp::SGameTime time;
        time.servertime = kNoon;
        pass(10'000);
        arrive(time);
        pass(12'000);
        arrive(round);
        engine().PutTask([] { battle().EndAutoOperate(); }); // which began because nobody touches the screen
        arrive(kestal::gsp::team::SInviteJoinTeam());
        pass(15'000);
        step();
        return End{GetServerTime() - kNoon, battle().GetBattleState(),
                   GetMessageManager()->GetMessageList().back()->life};
    };
    // The first play runs frames as time passes, the second moves the clock alone.
    const End usual = play([this](int time) { advance(time); }),
              paused = play([this](int time) { clock.advance(time); });
    EXPECT_EQ(usual.state, eBattleStateOperateChar);
    EXPECT_EQ(paused.state, usual.state);
    // Two frames of 100 are allowed as the difference.
    EXPECT_NEAR(paused.clock, usual.clock, 2 * frameTime);
    EXPECT_NEAR(paused.timeToAnswer, usual.timeToAnswer, 2 * frameTime);
}

TEST_F(Course, WhatComesAfterTheEndStartsNothing)
{
    begin();
    receive(wire::SSendBattleEnd());
    // Drops the calls made so far, so that the last check sees just those caused by late messages.
    scriptCalls();
    startRound();
    sendScript({demo(kHero, eAttackOperate, {damage(kBoar, 1)})});
    receive(wire::SSendBattleEnd());
    EXPECT_FALSE(isInBattle());
    EXPECT_EQ(scriptCalls(), "");
}

TEST_F(Course, AnythingMayEndASkillInItsMiddle)
{
    setRows("battle.CSkillInfo", "<r id='7' stagelist='1,2,3'/>");
    setRows("battle.CStageInfo", "<r id='1' stagenum='1' stagetype='1'/>"
                                 "<r id='2' stagenum='1' executetype='1' actiontype='8' actionlimittime='900'/>"
                                 "<r id='3' stagenum='1' executetype='1' stagetype='4' delay='100'/>");
    // Starts a fresh fight and plays until the hero's skill deals its damage. The script function
    // called at that point is replaced, so onDamage runs inside the call, while event runs after
    // it. The 20 frames that follow give leftovers of the skill a chance to act. An event has to
    // end its battle, since the next call begins another.
    const auto interrupt = [this](const std::string& onDamage, const std::function<void()>& event) {
        begin();
        RunScriptString("hit = false; function LuaBattleUIManager.SetTotalDamage() hit = true; " + onDamage + " end");
        startRound();
        sendScript(
            {demo(kHero, eSkillOperate, {damage(kWolf, 50)}, 7), demo(kFox, eAttackOperate, {damage(kBoar, 70)})});
        ASSERT_TRUE(playUntil([] { return evaluate("hit") == "true"; }));
        event();
        step(20);
    };

    interrupt("", [this] {
        // A new round arrives while the first action is under way. The wolf's 50 must not be taken
        // again, and the boar's 70, from the action not yet shown, must be taken at once. The
        // broken-off round reports no end.
        startRound();
        EXPECT_EQ(hpOf(kWolf), kFullHp - 50) << "shown already, and not taken twice";
        EXPECT_EQ(hpOf(kBoar), kFullHp - 70);
        step(20);
        EXPECT_TRUE(battler(kHero).IsOnBattlePosition());
        EXPECT_THAT(sent<wire::CSendRoundPlayEnd>(), IsEmpty());
        receive(wire::SSendBattleEnd());
    });
    interrupt("", [this] { receive(wire::SSendBattleEnd()); });
    // Here the scene ends from within the damage call itself, while the skill is still being
    // carried out.
    interrupt("GetBattleManager():EndBattleScene()", [] { EXPECT_FALSE(isInBattle()); });
    // Fighter 1 is the one using the skill. Even with him gone and another map loaded, both
    // actions must be accounted for.
    interrupt("GetBattleManager():RemoveBattler(1)", [this] {
        engine().GetWorld()->LoadMap(L"flat", L"flat/maze.dat", nullptr, false);
        EXPECT_THAT(finishRound(), SizeIs(2));
        receive(wire::SSendBattleEnd());
    });
    // Stands last, because it takes the battle manager away.
    interrupt("", [this] { game().SetConnectionLost(); });
    EXPECT_FALSE(GetBattleManager());
}

TEST_F(Course, TheFightingPetChangesWhenTheRoundShowsIt)
{
    begin();
    startRound();
    // The message alone changes nothing yet; the pet's key is taken over once the round has shown
    // the summoning.
    kestal::gsp::pet::SSetFightPet next;
    next.petkey = 77;
    receive(next);
    EXPECT_NE(mainRole().fightpet, 77);

    auto summon = demo(kHero, eSummonOperate, {result(kFox, {{bits, eBattleResultSummon}})});
    summon.newfighters = {fighter(kFox, eBattlerPet, 201, L"Ember")};
    sendScript({summon});
    finishRound();
    EXPECT_EQ(mainRole().fightpet, 77);
    EXPECT_EQ(battle().mainPet()->GetName(), L"Ember");
    EXPECT_EQ(battler(kFox).GetAlpha(), 255);

    // Rest is put off too: the key stays 77 until the battle ends.
    receive(kestal::gsp::pet::SSetFightPetRest());
    EXPECT_EQ(mainRole().fightpet, 77);
    receive(wire::SSendBattleEnd());
    EXPECT_EQ(mainRole().fightpet, 0);
}

TEST_F(Course, ASummonedFighterFadesInOnce)
{
    begin();
    // The plus turns the enumerator into an int, so that both elements of the list have one type.
    for (const int outcome : {0, +eBattleResultSummon}) {
        startRound();
        auto summon = demo(kHero, eSummonOperate, {result(kFox, {{bits, outcome}})});
        summon.newfighters = {fighter(kFox, eBattlerPet, 201, L"Ember")};
        sendScript({summon});
        // Counts sudden drops of more than 100 in alpha from one check to the next. The old pet
        // giving way to the transparent new one is such a drop, while fading in only rises. A
        // second fade would make the count 2.
        int before = 255, vanished = 0;
        playUntil([&] {
            const int alpha = battler(kFox).GetAlpha();
            vanished += alpha < before - 100;
            before = alpha;
            return !server.received<wire::CSendRoundPlayEnd>().empty();
        });
        EXPECT_EQ(vanished, 1) << "the one whose place it takes; outcome " << outcome;
        EXPECT_EQ(before, 255);
    }
}

TEST_F(Course, TheSnapshotGivesWayByEachCutOut)
{
    enter();
    // Red is the lowest byte, the one the checks below take with & 0xFF.
    constexpr uint32_t red = 0xFF0000FF;
    storage.write("/image/red.png", plainPng(8, 8, red));
    begin();

    struct Case {
        eBattelStartAniType type;
        Lorivane::CPOINT covered;
        Lorivane::CPOINT free;
    };
    // After 1200 ms; the sector has then a fifth left, from the top to the left.
    for (const Case& c : {Case{eBattleStartAniType_FourConer, {200, 150}, {480, 60}},
                          Case{eBattelStartAniType_HorHalf, {480, 60}, {100, 320}},
                          Case{eBattelStartAniType_ZoomIn, {700, 180}, {150, 100}},
                          Case{eBattelStartAniType_Sector, {300, 150}, {650, 150}}}) {
        battle().BeginStartBattleAni(c.type);
        // Without a snapshot the bare battle is drawn, which gives the colours to compare with.
        battle().SetWorldBufferPicHandle(0);
        step();
        const uint32_t underCovered = pixel(c.covered.x, c.covered.y), underFree = pixel(c.free.x, c.free.y);

        // A small target painted red all over stands in for the picture of the world.
        const int target = renderer().CreateRenderTarget(64, 64, Lorivane::QZTEXFMT_A8R8G8B8);
        renderer().PushRenderTarget(target);
        renderer().DrawPicture(renderer().LoadPicture(L"/image/red.png"), {0, 0, 2000, 2000});
        renderer().PopRenderTarget();
        battle().SetWorldBufferPicHandle(target);
        step();
        EXPECT_GE(pixel(c.free.x, c.free.y) & 0xFF, 250) << c.type;

        // The three steps of this case make up the rest, so the picture is taken at 1200. By then
        // the free point must show the battle exactly as before, while the covered one is still
        // clearly redder.
        battle().UpdataStartBattleAni(1200 - 3 * frameTime);
        step();
        EXPECT_GT(pixel(c.covered.x, c.covered.y) & 0xFF, (underCovered & 0xFF) + 40) << c.type;
        EXPECT_EQ(pixel(c.free.x, c.free.y), underFree) << c.type;
        // This brings the total to 2001, past the end of the animation, which must have released
        // the target it was given.
        battle().UpdataStartBattleAni(801);
        EXPECT_FALSE(renderer().GetPictureInfo(target));
    }
}

TEST_F(Course, ADuelIsRefusedWhenItsBoxRunsOut)
{
    enter();
    // The box lives for 100 and nobody touches it, so running out must send the refusal, with the
    // inviter's id 9001.
    GetMessageManager()->AddMessageBox(L"Duel", L"?", HandleAcceptPK, HandleRefusePK, eMessagePK, 100, 9001);
    playFor(200);
    EXPECT_THAT(sent<wire::CSendAgreePK>(),
                ElementsAre(AllOf(Field(&wire::CSendAgreePK::inviterid, 9001), Field(&wire::CSendAgreePK::agree, 0))));
}

} // namespace
