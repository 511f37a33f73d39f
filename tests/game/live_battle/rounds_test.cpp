/*
 * Sends whole rounds to the client and checks what comes of them: hit points, places, tips, battle
 * states and the play times in the report. A typical test calls begin, startRound and sendScript,
 * stops at moments in between with playUntil or playFor, and lets finishRound wait for the report.
 * Each wait continues from where the last one stopped, so their order matters. The stage test
 * needs no battle and drives a CSkill by hand.
 */
#include "app/script/calls.h"
#include "engine/base/milliseconds.h"
#include "game/battle/battle.h"
#include "game/battle/round/skill.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "platform/audio.h"
#include "tests/game/live_battle/fight.h"

#include <cmath>

using namespace test;
using namespace testing;

namespace {

TEST(Stages, EndByTheirLifeOrTheirLastChild)
{
    const auto framesOf = [](const CSkillStage& stage) {
        CSkill skill{stBattleDemoScript()};
        skill.PushStageBack(stage);
        int frames = 0;
        while (!skill.IsComplete())
            skill.Run(100 * ++frames, 100);
        return frames;
    };
    const auto parallel = [](int life, int childLife) {
        CParallelSkillStage stage(life);
        stage.AddStage(CSkillStage(childLife));
        return stage;
    };
    CSkillStage delayed(20);
    delayed.m_iDelayTicks = 300;

    // A life of 1000 is ten ticks of 100, and the count comes out two higher. The delayed stage
    // adds three ticks for its 300 to one for its life of 20, again plus two: 6.
    EXPECT_EQ(framesOf(CSkillStage(1000)), 12);
    EXPECT_EQ(framesOf(delayed), 6);
    // The child of 800 ends the stage long before its own 3000. A child of 99000 is cut off when
    // the 3000 are over, after 30 ticks and the same two.
    EXPECT_EQ(framesOf(parallel(3000, 800)), 12);
    EXPECT_EQ(framesOf(parallel(3000, 99'000)), 32);
}

using Rounds = Fight;

TEST_F(Rounds, ASkillShowsItsHitsStepByStep)
{
    setRows("battle.CSkillInfo", "<r id='7' stagelist='1,2,3,4,5,6,7,8,9'/>");
    // Rows 7 and 8 allow 9000 each, yet the demo must report less than 4000: such a limit bounds a
    // stage and is not waited out.
    setRows("battle.CStageInfo", "<r id='1' stagenum='1' stagetype='1'/>"
                                 "<r id='2' stagenum='1' executetype='1' actiontype='8' actionlimittime='900'/>"
                                 "<r id='3' stagenum='1' executetype='1' stagetype='4' delay='200'/>"
                                 "<r id='4' stagenum='1' stagetype='2' postype='3' effectsound='x'/>"
                                 "<r id='5' stagenum='2' stagetype='3' teleportlimittime='1100'/>"
                                 "<r id='6' stagenum='2' stagetype='4' resultlimittime='20'/>"
                                 "<r id='7' stagenum='3' actiontype='9' actionlimittime='9000' delay='9000'/>"
                                 "<r id='8' stagenum='1' actiontype='46' actionlimittime='9000'/>"
                                 "<r id='9' stagenum='1' stagetype='1' movetype='2'/>");
    begin();
    startRound();
    auto skill = demo(kHero, eSkillOperate, {damage(kWolf, 30), damage(kWolf, 45)}, 7);
    // A signed change: the hero goes from 500 to 490, and the check after the round shows that it
    // is taken once.
    skill.execute.hpconsume = -10;
    sendScript({skill});
    scriptCalls();

    // Stops in the first frame in which the wolf is hurt, so 470 proves that the second hit has
    // not landed with the first.
    ASSERT_TRUE(playUntil([] { return hpOf(kWolf) < kFullHp; }));
    EXPECT_EQ(hpOf(kWolf), kFullHp - 30);
    EXPECT_EQ(hpOf(kHero), kFullHp - 10);
    ASSERT_TRUE(playUntil([] { return hpOf(kWolf) == kFullHp - 75; }));
    EXPECT_LE(Lorivane::distance(battler(kHero).GetLocation(), battle().GetSkillStagePosition(true)), 2);
    EXPECT_THAT(finishRound(), ElementsAre(Lt(4000)));
    EXPECT_EQ(hpOf(kHero), kFullHp - 10);
    EXPECT_TRUE(battler(kHero).IsOnBattlePosition());
    // Each hit is passed on by itself; the sum of -75 is not sent.
    EXPECT_EQ(scriptCalls(), "LuaBattleUIManager.SetTotalDamage(-30) LuaBattleUIManager.SetTotalDamage(-45)");
}

TEST_F(Rounds, EffectsPlayWhereTheirRowsSay)
{
    // A dark label high above its point, in the form for the player's side alone.
    storage.write("/effect/geffect/label_2.efct.lmx",
                  "<effect total_frames='12' fps='25' hasaudio='0' bbox_left='-100' bbox_top='-200' bbox_right='100' "
                  "bbox_bottom='60'><clip res_file='ani/battler/choosing' layer='1'/></effect>");
    storage.write("/sound/skill/whoosh.mp3", "sound");
    const Lorivane::CPOINT onLabel{-22, -122};
    // With youfangxiang the name ends at the underscore and the 2 is added in play; the plain rows
    // name the same effect in full.
    const std::string forSide = " effectname='geffect/label_' youfangxiang='1'",
                      plain = " effectname='geffect/label_2'";
    const std::string rows[] = {"postype='0'" + forSide,
                                "postype='6'" + forSide,
                                "postype='7'" + forSide,
                                "postype='4' effectsound='whoosh'" + plain,
                                "postype='5'" + plain,
                                "postype='2'" + plain,
                                "postype='2' hastrail='1'" + forSide};
    std::string skills, stages;
    for (size_t skill = 1; skill <= std::size(rows); ++skill) {
        const std::string id = "<r id='" + std::to_string(skill) + "' ";
        skills += id + "stagelist='" + std::to_string(skill) + "'/>";
        stages += id + "stagenum='1' stagetype='2' " + rows[skill - 1] + "/>";
    }
    setRows("battle.CSkillInfo", skills);
    setRows("battle.CStageInfo", stages);
    begin();

    const Lorivane::CPOINT corner = battler(kHero).GetLocation() - battler(kHero).GetScreenPosition();
    const Lorivane::CPOINT hero = battler(kHero).GetScreenPosition();
    // Goes in step with rows: the nth caster and place belong to the nth row, so a row added there
    // needs an entry here.
    const std::pair<int, Lorivane::CPOINT> castersAndPlaces[] = {
        {kHero, hero},
        {kHero, hero + Lorivane::CPOINT(0, -141)}, // the offset turns with the caster
        {kHero, {960 - 280, 250}},
        {kHero, {480, 320}},
        {kHero, battler(kBoar).GetScreenPosition()},
        {kHero, battle().GetSkillStagePosition(false) - corner},
        {kWolf, battle().GetSkillStagePosition(true) - corner}};
    std::function<bool()> isLabelShown;
    for (int skill = 0; const auto& [caster, place] : castersAndPlaces) {
        // The label has 12 frames at 25 a second, 480 milliseconds, so the previous one is gone
        // before the bare ground is read for the next.
        playFor(500);
        const Lorivane::CPOINT at = place + onLabel;
        isLabelShown = [this, at, ground = pixel(at.x, at.y)] { return pixel(at.x, at.y) != ground; };
        sendScript({demo(caster, eSkillOperate, {result(kBoar, {})}, ++skill)});
        EXPECT_TRUE(playUntil(isLabelShown, 400)) << rows[skill - 1];
        finishRound();
    }
    EXPECT_THAT(plat::recording_audio().record().effects, Contains(EndsWith("/sound/skill/whoosh.mp3")));
    // Well past the effect's 480 milliseconds: the row with hastrail keeps it until the next round
    // starts.
    playFor(1000);
    EXPECT_TRUE(isLabelShown()) << "the last one stays on the ground";
    startRound();
    step();
    EXPECT_FALSE(isLabelShown());
}

TEST_F(Rounds, EverybodyInAResultGetsTheirShare)
{
    begin(true);
    startRound();
    // result() turns the target alone. The protecter's index is a plain value to it and has to go
    // through onWire here, as does the buff's battleid below.
    auto blow = demo(kWolf, eAttackOperate,
                     {result(kHero, {{hp, -20},
                                     {bits, 1},
                                     {protecter, onWire(kFox)},
                                     {protecterHp, -60},
                                     {protecterBits, 1},
                                     {struckBack, -kFullHp},
                                     {attackerBits, 1 | eBattleResultDeath},
                                     {99, 1}})});
    auto defence = demo(kBoar, eDefenceOperate, {});
    defence.execute.hpconsume = -5;
    defence.execute.buffs.emplace_back().battleid = onWire(kBoar);
    defence.execute.buffs.back().buffid = 500059;
    auto poison = demo(0, eRoundEndDemo, {damage(kToadstool, 8)});
    // The fraction is cut off, not rounded, so 12.9 ends as 12; a value that is not a number
    // becomes 0.
    poison.roleattrs = {{AttrType::MP, 12.9f}, {AttrType::SPEED, NAN}};
    sendScript({blow, defence, poison});

    EXPECT_THAT(finishRound(), ElementsAre(Gt(900), Lt(300)));
    // From 500 each: the hero loses 20, the fox 60 for protecting him, the wolf all 500 to the
    // blow struck back, the boar 5 for its own defence, the toadstool 8.
    EXPECT_THAT((std::array{hpOf(kHero), hpOf(kFox), hpOf(kWolf), hpOf(kBoar), hpOf(kToadstool)}),
                ElementsAre(480, 440, 0, 495, 492));
    EXPECT_FALSE(battler(kWolf).IsOnBattlePosition()) << "it lies where it fell";
    EXPECT_TRUE(battler(kBoar).IsSetBattleBuff(500059));
    EXPECT_EQ(mainRoleAttribute(AttrType::MP), 12);
    EXPECT_EQ(mainRoleAttribute(AttrType::SPEED), 0);
}

TEST_F(Rounds, ItsLastAttributesReachThePortraits)
{
    begin();
    startRound();
    wire::SSendRoundScript script;
    script.roleattrs = {{AttrType::LEVEL, 31}};
    script.petattrs = {{AttrType::LEVEL, 30}};
    receive(script);
    finishRound();
    EXPECT_EQ(textOf("UserPeticon/UserBack/Level"), "31");
    EXPECT_EQ(textOf("UserPeticon/PetBack/Level"), "30");
}

TEST_F(Rounds, BattlersLeaveAndJoin)
{
    begin();
    startRound();
    auto call = demo(kToadstool, eRestOperate, {});
    call.newfighters = {fighter(18, eBattlerCreeps, 304)};
    // The first escape lacks the Runaway bit and fails, the last has it. In between the new
    // fighter 18 arrives, the boar is caught and the wolf is thrown out.
    sendScript({demo(kHero, eRunawayOperate, {result(kHero, {})}), call,
                demo(kFox, eCatchOperate, {result(kBoar, {{bits, eBattleResultSeized}})}),
                demo(kHero, eAttackOperate, {damage(kWolf, kFullHp, eBattleResultFlyOut)}),
                demo(kHero, eRunawayOperate, {result(kHero, {{bits, eBattleResultRunaway}})})});
    playFor(600);
    // The fox turns to flee with the hero and turns back when he fails.
    EXPECT_EQ(battler(kFox).GetDirection(), Lorivane::QZDIR_BOTTOMRIGHT);
    playFor(900);
    EXPECT_EQ(battler(kFox).GetDirection(), Lorivane::QZDIR_TOPLEFT);
    EXPECT_THAT(tips(), SizeIs(1)) << "the escape has failed";

    EXPECT_THAT(finishRound(), SizeIs(5));
    playFor(2500);
    std::vector<int> left;
    battle().forEachBattler([&](const CBattler& one) { left.push_back(one.GetBattleID()); });
    // The fox goes with its master, though no demo takes it away.
    EXPECT_THAT(left, ElementsAre(kToadstool, 18));
    EXPECT_TRUE(battler(18).IsVisiable());
}

TEST_F(Rounds, AiActionsPlayAtTheirMoments)
{
    std::string rows = "<r id='9' talkinfo='Say &quot;grr&quot;' appearchange='304'/>";
    for (const char* id : {"1", "2", "3", "4", "5"})
        rows += std::string("<r id='") + id + "' tipsinfo='ai" + id + "'/>";
    setRows("battle.CBattleAIConfig", rows);
    begin(true);

    startRound({{kWolf, 9}});
    EXPECT_EQ(battler(kWolf).GetModelID(), 304);
    // The talk holds the round back for about 400: not over at 390, over at 430.
    playFor(390);
    EXPECT_EQ(battle().GetBattleState(), eBattleStateAIBeforeOperate);
    savePicture("battle_talk");
    playFor(40);
    EXPECT_EQ(battle().GetBattleState(), eBattleStateOperateChar);

    const auto action = [](int demoIndex, int time, int id) {
        wire::AIAction made;
        made.demoindex = demoIndex;
        made.executetime = time;
        made.aiactionid = id;
        return made;
    };
    // Demo index 1 is the attack, counted from 0. Time -1 plays before it, a battler's wire index
    // when that battler is struck, 0 once the attacker is back. They are sent out of order, so the
    // times alone decide.
    sendScript(
        {demo(kBoar, eOperateFailure, {}), demo(kHero, eAttackOperate, {damage(kWolf, kFullHp, eBattleResultDeath)})},
        {action(1, 0, 3), action(1, onWire(kWolf), 2), action(1, -1, 1), action(1, onWire(kBoar), 4)});
    const auto lastTipIs = [](const char* words) { return [=] { return !tips().empty() && tips().back() == words; }; };
    ASSERT_TRUE(playUntil(lastTipIs("ai1"), 200));
    playFor(380);
    EXPECT_TRUE(battler(kHero).IsOnBattlePosition());
    ASSERT_TRUE(playUntil(lastTipIs("ai2")));
    EXPECT_FALSE(battler(kHero).IsOnBattlePosition());
    ASSERT_TRUE(playUntil(lastTipIs("ai3")));
    EXPECT_TRUE(battler(kHero).IsOnBattlePosition());
    EXPECT_THAT(finishRound(), SizeIs(1));

    wire::SSendBattleEnd end;
    end.aiactions = {{3, 5}};
    receive(end);
    playFor(1490);
    EXPECT_TRUE(lastTipIs("ai5")() && isInBattle());
    playFor(40);
    EXPECT_FALSE(isInBattle());
}

TEST_F(Rounds, NonsenseIsStillPlayedToItsEnd)
{
    begin();
    wire::SSendAddFighters odd;
    odd.fighters = {fighter(29, eBattlerCreeps, 301), fighter(-4, eBattlerCreeps, 301), fighter(2, 9, 301),
                    fighter(18, eBattlerCreeps, kRoleId), fighter(19, eBattlerCreeps, 301)};
    odd.fighters.back().fighterattrs = {};
    allowError("shape");
    receive(odd);
    startRound({{20, 12345}}, INT_MAX);
    EXPECT_EQ(battle().GetMainBattleCharID(), kHero);

    const Lorivane::CPOINT home = battler(kHero).GetLocation();
    // Absent targets and attackers, a skill without a row and an operation of -3. Each of the six
    // must still end with a play time, and the wolf still loses its 5.
    sendScript({demo(kHero, eSkillOperate, {damage(25, 1)}, 424242), demo(9, eAttackOperate, {damage(19, INT_MAX)}),
                demo(18, -3, {damage(kWolf, 5)}), demo(2, eSummonOperate, {}), demo(2, eItemOperate, {}),
                demo(-4, eRunawayOperate, {})});
    playFor(400);
    EXPECT_EQ(battler(kHero).GetLocation(), home) << "no target, no run";
    EXPECT_THAT(finishRound(), SizeIs(6));
    EXPECT_EQ(hpOf(kWolf), kFullHp - 5);

    startRound();
    auto farOff = demo(2, eSummonOperate, {});
    // The first side is played, so onWire leaves these extremes as they are. A character with the
    // role id takes over as the main one, which monster 18 did not.
    farOff.newfighters = {fighter(INT_MAX, eBattlerCharacter, kRoleId), fighter(INT_MIN, eBattlerPet, 201)};
    sendScript({farOff});
    finishRound();
    battler(INT_MIN).AddGossip(1);
    EXPECT_EQ(battle().GetMainBattleCharID(), INT_MAX);
}

TEST_F(Rounds, EndTheSameWhereverTheClockWraps)
{
    begin();
    const auto play = [this](int untilWrap) {
        // The subtraction is unsigned, so it holds even when the clock has passed its mark: the
        // clock then goes forward round the 32 bits. With untilWrap at 1000 a signed clock turns
        // negative one second into the play.
        clock.advance(uint32_t{INT_MAX} - untilWrap - Lorivane::GetMilliSeconds()); // too far to count as time played
        startRound();
        auto call = demo(kToadstool, eSummonOperate, {});
        call.newfighters = {fighter(18, eBattlerCreeps, 304)};
        sendScript({demo(kHero, eAttackOperate, {damage(kBoar, 1)}), call});
        return finishRound();
    };
    // Starts at about 2,847,000,000, far from both turns of the clock, and gives the measure for
    // the rest.
    const std::vector<int> usual = play(-700'000'000);
    // Twelve starts, from 0 to 2750. The boar takes 13 hits of 1 in all and stays on its feet, so
    // the plays remain alike.
    for (int untilWrap = 0; untilWrap < 3000 && !HasFailure(); untilWrap += 250)
        EXPECT_EQ(play(untilWrap), usual) << untilWrap;
}

TEST_F(Rounds, AScriptCanHoldTheReportBack)
{
    begin();
    sendScript({});
    // collectgarbage runs at once to prove that the stage outlives its Lua handle. Its 700 hold
    // back the report of an otherwise empty script, which is still missing at 650.
    RunScriptString("GetBattleScriptPlayer():AddPersistStage(CSkillStage:new_local(700)) collectgarbage()");
    playFor(650);
    EXPECT_THAT(sent<wire::CSendRoundPlayEnd>(), IsEmpty());
    finishRound();
}

TEST_F(Rounds, BetweenPlayersOnlyTheFoesBarsAreMissing)
{
    const auto shown = [](const std::string& type, const std::string& text) {
        const gui::Window& root = *manager().GetRootWindow();
        int count = 0;
        for (size_t index = 0; index < root.getChildCount(); ++index) {
            const gui::Window& child = *root.getChildAtIdx(index);
            count += child.isVisible() && child.getType() == type.c_str() && gui::toUtf8(child.getText()) == text;
        }
        return count;
    };
    // Type 11 leaves bars to the hero and the fox alone: 2 in place of 5.
    for (const auto& [type, bars] : {std::pair(10, 5), {11, 2}}) {
        begin(false, type);
        startRound();
        EXPECT_EQ(shown("TaharezLook/BattleProgressBar", ""), bars);
        EXPECT_EQ(shown("TaharezLook/StaticText", "12"), 3) << "the levels";
        receive(wire::SSendBattleEnd());
    }
}

} // namespace
