/*
 * Plays scripted battle demos on the staged battlers and checks that they come to an end and take
 * from everyone just the HP their results name. Most tests call begin(), build a script with
 * demo() and hit(), and hand it to lossesIn(), which compares HP before and after the play. Tests
 * of spells, special attacks and summons also subscribe to EventMagicWanted and start the magic
 * there themselves. The others follow HP or alpha frame by frame, or break off the battle in the
 * middle.
 */
#include "app/frame/game_state.h"
#include "app/script/calls.h"
#include "engine/world/iworld.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/demo/magic/normal_magic.h"
#include "tests/game/battlers/staged.h"

using namespace test;

namespace {

constexpr int kHp = eBattleResultHPChange;
/// Well below the time after which a demo that hangs is cut short.
constexpr int kLongestDemo = 5500;

struct Demonstration : Staged {
    // The flag for an HP change is always set and `bits` are added to it, so a caller passes only
    // what is special, such as eBattleResultRiseHalf.
    static stBattleDemoResult hit(int target, int bits = 0)
    {
        return {.TargetID = target, .HPChange = -10, .eTargetResult = kHp | bits};
    }

    // The hero is the attacker. The plain attacks below pass 0 as `skill`, and empty `results`
    // make a demo in which nobody is hit.
    static stBattleDemoScript demo(int operation, int skill, std::vector<stBattleDemoResult> results)
    {
        return {.stMagicCasting = {.AttackerID = kHero, .eBattleOperate = operation, .OperatorID = skill},
                .listResult = std::move(results)};
    }

    /// Who has lost how much in the demo, which must end by itself and leave the hero on its place.
    std::map<int, int> lossesIn(const stBattleDemoScript& script)
    {
        std::map<int, int> losses;
        // The map first holds the HP before the play, and the second pass takes off the HP after
        // it: 500 - 490 leaves 10. Someone who disappears meanwhile would keep the whole HP as a
        // loss, and a newcomer would show up with a negative one, so neither goes unnoticed.
        show->forEachBattler([&](CBattler& one) { losses[one.GetBattleID()] = one.GetBattlerData().Hp; });
        EXPECT_LT(playDemo(script), kLongestDemo);
        show->forEachBattler([&](CBattler& one) { losses[one.GetBattleID()] -= one.GetBattlerData().Hp; });
        // Whoever lost nothing is dropped, so the expected maps name just those whose HP changed.
        std::erase_if(losses, [](const auto& loss) { return loss.second == 0; });
        EXPECT_TRUE(battler(kHero).IsVisiable());
        return losses;
    }
};

using Losses = std::map<int, int>;

TEST_F(Demonstration, OfTheSamplePlaysToItsEnd)
{
    enterWorld();
    RunScriptString("require('battlers.demonstration').play()");
    // Hides the fixture's hpOf(), which reads `show`. Here a script starts the demo and begin()
    // isn't called, so `show` stays empty and the battlers have to come from the global manager.
    const auto hpOf = [](int index) { return GetDemoShowManager()->FindBattlerByID(index)->GetBattlerData().Hp; };
    // Gives up after 600 frames, which are 24 seconds at 40 ms each. The last call of done() tells
    // a condition that was met from a loop that ran out.
    const auto tickUntil = [this](auto done) {
        for (int frame = 0; frame < 600 && !done(); ++frame)
            tick();
        return done();
    };
    frameTime = 40;

    ASSERT_TRUE(tickUntil([&] { return hpOf(kWolf) == 114; }));
    // The wait ends at the frame in which the HP changes. These 5 * 40 = 200 ms let the scene move
    // on before the picture is taken, as do the ticks before the other two.
    tick(5);
    savePicture("demonstration_blow");
    ASSERT_TRUE(tickUntil([] { return GetBattleMagicControl()->GetBattleMagicListSize() == 3; }));
    tick(14);
    savePicture("demonstration_spell");
    EXPECT_EQ(hpOf(kHero), 253);
    ASSERT_TRUE(tickUntil([&] { return hpOf(kBoar) == 0; }));
    tick(4);
    savePicture("demonstration_burst");

    ASSERT_TRUE(tickUntil(app::isInGame));
    EXPECT_EQ(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL);
    EXPECT_NE(BattleField::current(), GetDemoShowManager().get());
}

TEST_F(Demonstration, AttacksEndByThemselvesWithEveryResultOnce)
{
    // Changes a copy, since `result` is taken by value, and answers that copy.
    const auto with = [](stBattleDemoResult result, auto change) { return change(result), result; };
    const auto guarded =
        with(hit(kWolf), [](auto& r) { r.ProtecterID = kBoar, r.ProtectHPChange = -20, r.eProtecterResult = kHp; });
    const auto guardedByWolf =
        with(hit(kBoar), [](auto& r) { r.ProtecterID = kWolf, r.ProtectHPChange = -20, r.eProtecterResult = kHp; });
    const auto assisted = with(hit(kWolf), [](auto& r) { r.AssisterID = kFriend; });
    // The attacker pays for both effects, so each avenged blow costs the hero 7 + 2 = 9.
    const auto avenged =
        with(hit(kWolf), [](auto& r) { r.AttackBackEffect = -7, r.ReturnHurtEffect = -2, r.eAttackerResult = kHp; });
    // Losses add up over the whole list, in whatever role they were suffered. "flying dragon,
    // avenged" takes 4 * 10 from the wolf, 20 as guard and 10 as target from the boar, and 2 * 9
    // from the hero. Nobody stands at 25, so a blow at it must cost nothing and must not hold up
    // the results after it.
    const struct {
        const char* name;
        stBattleDemoScript demo;
        Losses losses;
    } cases[] = {
        {"plain", demo(eAttackOperate, 0, {hit(kWolf)}), {{kWolf, 10}}},
        {"three", demo(eAttackOperate, 0, {hit(kWolf), hit(kWolf), hit(kBoar)}), {{kWolf, 20}, {kBoar, 10}}},
        {"dodged", demo(eAttackOperate, 0, {{.TargetID = kWolf, .eTargetResult = eBattleResultDodge}}), {}},
        {"no reaction", demo(eAttackOperate, 0, {{.TargetID = kWolf, .eTargetResult = eBattleResultImmunity}}), {}},
        {"guarded", demo(eAttackOperate, 0, {guarded}), {{kWolf, 10}, {kBoar, 20}}},
        {"assisted", demo(eAttackOperate, 0, {assisted}), {{kWolf, 10}}},
        {"avenged", demo(eAttackOperate, 0, {avenged}), {{kWolf, 10}, {kHero, 9}}},
        {"risen", demo(eAttackOperate, 0, {hit(kWolf, eBattleResultRiseHalf)}), {{kWolf, 10}}},
        {"not caught", demo(eCatchOperate, 0, {{.TargetID = kWolf}}), {}},
        {"nobody there", demo(eAttackOperate, 0, {hit(25), hit(kBoar)}), {{kBoar, 10}}},
        {"no results", demo(eAttackOperate, 0, {}), {}},
        {"great palm", demo(eAttackOperate, 130602, {hit(kWolf), hit(kBoar)}), {{kWolf, 10}, {kBoar, 10}}},
        {"elephant", demo(eAttackOperate, 130202, {hit(kWolf), hit(kWolf)}), {{kWolf, 20}}},
        {"proud dragon", demo(eAttackOperate, 120201, {hit(kWolf), hit(kWolf)}), {{kWolf, 20}}},
        {"flying dragon",
         demo(eAttackOperate, 120302, {hit(kWolf), hit(kBoar), hit(kOgre)}),
         {{kWolf, 10}, {kBoar, 10}, {kOgre, 10}}},
        {"flying dragon, one has gone",
         demo(eAttackOperate, 120302, {hit(25), hit(kWolf), hit(kBoar)}),
         {{kWolf, 10}, {kBoar, 10}}},
        {"flying dragon, one target", demo(eAttackOperate, 120302, {hit(kWolf), hit(kWolf)}), {{kWolf, 20}}},
        {"flying dragon, six blows",
         demo(eAttackOperate, 120302, {hit(kWolf), hit(kBoar), hit(kWolf), hit(kBoar), hit(kWolf), hit(kBoar)}),
         {{kWolf, 30}, {kBoar, 30}}},
        {"flying dragon, avenged",
         demo(eAttackOperate, 120302, {avenged, hit(kWolf), guarded, avenged, hit(kBoar)}),
         {{kWolf, 40}, {kBoar, 30}, {kHero, 18}}},
        {"flying dragon, avenged by a guard",
         demo(eAttackOperate, 120302, {avenged, guardedByWolf}),
         {{kWolf, 30}, {kBoar, 10}, {kHero, 9}}},
        {"flying dragon, avenged by the risen",
         demo(eAttackOperate, 120302, {avenged, hit(kWolf, eBattleResultRiseHalf)}),
         {{kWolf, 20}, {kHero, 9}}},
    };

    // One battle serves all cases, so HP runs down from case to case: the wolf loses 280 of its
    // 500 in total. Added cases must leave everyone above zero.
    begin();
    for (const auto& [name, script, losses] : cases) {
        SCOPED_TRACE(name);
        EXPECT_EQ(lossesIn(script), losses);
        // The next case starts with the same wolf, so it has to be alive and back at its normal
        // size, also after the case in which it rises.
        EXPECT_FALSE(battler(kWolf).IsGeneralDie());
        EXPECT_FLOAT_EQ(battler(kWolf).GetScale(), 1);
    }
}

TEST_F(Demonstration, SpecialAttacksThatAScriptChoosesEndToo)
{
    begin();
    // The handler below holds this by reference and reads it when the event fires, so it must be
    // set before the demo is played.
    eSpecialAttack special = eSpecialNull;
    const base::Life listener;
    show->EventMagicWanted.subscribe(listener, [&] {
        auto& magic = GetBattleMagicControl()->make<CBattleAttackMagic>();
        magic.SetSpecialAttack(special);
        // A copy, so only the magic is told of an ordinary attack while the demo itself stays a
        // special one.
        stBattleDemoScript script = show->GetCurrentDemo();
        script.stMagicCasting.eBattleOperate = eAttackOperate;
        GetBattleMagicControl()->BeginMagic(&magic, script);
    });
    for (const eSpecialAttack chosen : {eJuJianJumpAttack, eAssistRoundAttack, eShenGuiLuanWu}) {
        // The assignment inside the trace is what hands the choice to the handler; it is not just
        // for the message.
        SCOPED_TRACE(special = chosen);
        stBattleDemoResult result = hit(kWolf);
        result.AssisterID = chosen == eAssistRoundAttack ? kFriend : 0;
        EXPECT_EQ(lossesIn(demo(eSpecialOperate, 0, {result})), (Losses{{kWolf, 10}}));
    }
}

TEST_F(Demonstration, EachHitOfAnAttackShowsItsShare)
{
    begin();
    stBattleDemoScript script = demo(eAttackOperate, 1, {hit(kWolf)});
    // The first two of the three hits take EveryHitHP and the last takes HPChange: 500 - 33 = 467,
    // 467 - 33 = 434, 434 - 10 = 424.
    script.listResult[0].hitnum = 3;
    script.listResult[0].EveryHitHP = -33;
    show->PushDemoScript(1, script);
    show->NextDemo();
    std::set<int> seen;
    // HP is read once before each frame, so a step is seen only if no other hit lands in the same
    // frame. Hence the short frames.
    for (frameTime = 30; show->IsInBattleDemo(); tick())
        seen.insert(hpOf(kWolf));
    EXPECT_EQ(seen, (std::set{500, 467, 434, 424}));
}

TEST_F(Demonstration, APlainAttackIsSplitIntoTheHitsOfItsModelAlsoWithABow)
{
    // fighter() gives the hero shape 1 and the friend shape 6, the ids used in the first table.
    // The ids of the third join shape and item type: 1 and 1800 make 11800, 6 and 1288 make 61288.
    setRows("role.CreateRoleConfig", "<r id='1' weapon='1'/><r id='6' weapon='2'/>");
    setRows("item.CItemAttr", "<r id='1' itemtypeid='1800'/><r id='2' itemtypeid='1288'/>");
    setRows("npc.CAttackTime", "<r id='11800' attack1='3'/><r id='61288' attack1='3'/>");
    begin();
    // Each attacker has a target of its own, so both series start from the full 500.
    for (const auto& [attacker, target] : {std::pair{kHero, kWolf}, {kFriend, kBoar}}) {
        stBattleDemoScript script = demo(eAttackOperate, 0, {hit(target)});
        script.stMagicCasting.AttackerID = attacker;
        script.listResult[0].HPChange = -100;
        const int round = show->GetRoundCount();
        show->PushDemoScript(round, script);
        // Gives the show a next round to go on to, in which the second attacker then has its turn.
        show->PushRoundStartData(round + 1, {});
        show->NextDemo();

        std::set<int> seen;
        bool moved = false;
        int time = 0;
        for (frameTime = 20; show->IsInBattleDemo(); tick(), time += frameTime) {
            seen.insert(hpOf(target));
            moved |= !battler(attacker).IsOnBattlePosition();
        }
        // 100 split into three hits is 33, 33 and the remaining 34, so nothing is lost by
        // rounding.
        EXPECT_EQ(seen, (std::set{500, 467, 434, 400})) << attacker;
        // The hero strikes from its place, while the friend has to leave its own for the blow.
        EXPECT_EQ(moved, attacker == kFriend);
        EXPECT_LT(time, kLongestDemo);
    }
}

TEST_F(Demonstration, SpellsEndByThemselvesWithEveryResultOnce)
{
    begin();
    const base::Life listener;
    show->EventMagicWanted.subscribe(listener, [&] {
        auto& magic = GetBattleMagicControl()->make<CBattleNormalMagic>();
        magic.SetMagicInfo(1);
        GetBattleMagicControl()->BeginMagic(&magic, show->GetCurrentDemo());
    });
    for (const int skill : {1, 100007, 100008, 110201, 140201, 150302, 160101, 170302, 180101, 190302}) {
        SCOPED_TRACE(skill);
        // The wolf is named twice and loses 20. Nobody stands at 27, and its result must not keep
        // the spell from ending.
        EXPECT_EQ(lossesIn(demo(eSkillOperate, skill, {hit(kWolf), hit(kBoar), hit(kWolf), hit(27)})),
                  (Losses{{kWolf, 20}, {kBoar, 10}}));
    }
    EXPECT_EQ(lossesIn(demo(eSkillOperate, 160101, {})), Losses());
}

TEST_F(Demonstration, GoesOnAfterAMagicThatFails)
{
    struct Broken : CBattleNormalMagic {
        void Run(int, int) override { throw std::runtime_error("out of order"); }
        void Release() override
        {
            // The flag is set before the throw, so only the first Release() fails and a second one
            // gets through, while Run() fails each time.
            if (!std::exchange(hasFailed, true))
                throw std::runtime_error("out of order");
        }
        bool hasFailed = false;
    };
    allowError("out of order");
    begin();
    const base::Life listener;
    show->EventMagicWanted.subscribe(listener, [&] {
        GetBattleMagicControl()->BeginMagic(&GetBattleMagicControl()->make<Broken>(), show->GetCurrentDemo());
    });
    // Only the end matters here. It may come later than kLongestDemo, but well before the 20,000
    // ms at which playDemo() gives up.
    EXPECT_LT(playDemo(demo(eSkillOperate, 1, {hit(kWolf)})), 10'000);
    EXPECT_EQ(lossesIn(demo(eAttackOperate, 0, {hit(kBoar)})), (Losses{{kBoar, 10}}));
}

TEST_F(Demonstration, WhoeverIsSummonedFadesInOnce)
{
    begin();
    const base::Life listener;
    show->EventMagicWanted.subscribe(listener, [&] {
        auto& magic = GetBattleMagicControl()->make<CBattleNormalMagic>();
        magic.SetMagicInfo(1);
        GetBattleMagicControl()->BeginMagic(&magic, show->GetCurrentDemo());
    });
    // The first index after the ogre's. fighter() makes a monster of it, as it is not below kWolf.
    constexpr int kNewcomer = 18;
    auto summon = demo(eSummonOperate, 0, {hit(kWolf)});
    summon.listBattler = {fighter(kNewcomer)};
    show->PushDemoScript(show->GetRoundCount(), summon);
    show->PushRoundStartData(show->GetRoundCount() + 1, {});
    show->NextDemo();
    int seen = 0;
    for (int time = 0; time < 3000; time += frameTime, tick()) {
        const CBattler* newcomer = show->FindBattlerByID(kNewcomer);
        // Zero stands for a newcomer who isn't there yet. As alpha may not fall from one frame to
        // the next, one who vanishes again or starts a second fade fails the check below.
        const int alpha = newcomer ? newcomer->GetAlpha() : 0;
        EXPECT_GE(alpha, seen);
        seen = alpha;
    }
    EXPECT_EQ(seen, 255);
}

TEST_F(Demonstration, AScriptMayEndItInTheMiddleOfAResult)
{
    begin();
    // The script ends the battle from within the wolf's result, which also bears a death and
    // stolen HP, with the boar's result still in the list. It notes its arguments in `seen`: the
    // wolf's 15, the effectKey 7 and 0 for `friendly`.
    RunScriptString("function PlayBattleEffect(battler, key, friendly) seen = battler:GetBattleID() .. ' ' .. key .. ' "
                    "' .. friendly; "
                    "GetDemoShowManager():EndBattleScene() end");
    stBattleDemoResult result = hit(kWolf, eBattleResultScriptEffect | eBattleResultDeath);
    result.effectKey = 7;
    result.StealHPEffect = 5;
    playDemo(demo(eAttackOperate, 0, {result, hit(kBoar)}));
    step(3);
    EXPECT_EQ(evaluate("seen"), "15 7 0");
    EXPECT_FALSE(show->IsInBattle());
    EXPECT_FALSE(show->FindBattlerByID(kHero));
}

TEST_F(Demonstration, EndsWhenTheGameIsLeft)
{
    begin();
    show->PushDemoScript(1, demo(eAttackOperate, 130602, {hit(kWolf)}));
    show->NextDemo();
    // The game is left 3 * 60 = 180 ms after the demo was started, while it is still under way.
    tick(3);
    GetGameApplication()->ExitGame(eExitToLoginTypeLogout);
    step(3);
    EXPECT_FALSE(GetDemoShowManager());
    EXPECT_FALSE(BattleField::current());
}

} // namespace
