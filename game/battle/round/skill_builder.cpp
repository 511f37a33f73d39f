/*
 * Turns a demo into a queue of stages that the script player then runs. `BuildSkill` registers the
 * newcomers and chooses by operation: item, summoning and escape have their own builders, while
 * others take the stages of the skill table, bare results or a normal attack. Failures and round
 * ends are dealt with on the spot and give no skill. A builder that finds no live battler leaves
 * the skill empty, which counts as complete, so the player goes straight to the end of the demo
 * and applies the results there.
 */
#include "game/battle/round/skill_builder.h"

#include "config/battle.h"
#include "config/npc.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/round/script_player.h"
#include "game/battle/round/stages.h"
#include "game/social/chat/chat.h"
#include "script/binding_support.h"

namespace {

// How long stages last at most, in milliseconds.
constexpr int kDeedLife = 1000;
// Short, because a result stage does all its work when it begins.
constexpr int kResultLife = 20;
constexpr int kNoticeLife = 10;
constexpr int kSummonLife = 600;
constexpr int kFlightOfTwoLife = 2000;
// Counted from the first run of the blow's stages, and within `kDeedLife`, which would otherwise
// cut the results off.
constexpr int kBlowFallsAfter = 300;

constexpr int kEscapeFailedTip = 144760;

int firstTargetOf(const stBattleDemoScript& demo)
{
    return demo.listResult.empty() ? 0 : demo.listResult.front().TargetID;
}

StagePtr firstResults(const DemoPtr& demo, int delay = 0)
{
    // Only group 1 is applied by this stage; results of other groups wait for another stage or the
    // end of the demo.
    auto stage = std::make_shared<CResultStage>(kResultLife, 1, demo);
    // The delay may exceed the life of 20: age is looked at only once the delay is over, so the
    // stage begins and ends in the same call.
    stage->m_iDelayTicks = delay;
    return stage;
}

void buildItemUse(CSkill& skill, const DemoPtr& demo)
{
    const int user = demo->stMagicCasting.AttackerID;
    if (!liveBattler(user))
        return;
    skill.push(std::make_shared<CActionStage>(kDeedLife, user, 0, eActionAttack));
    skill.push(firstResults(demo));
}

void buildSummon(CSkill& skill, const DemoPtr& demo)
{
    // The summoned must be in the battle before the stages run, since these find battlers by
    // index.
    GetBattleMagicControl()->AddNewBattler();
    skill.push(firstResults(demo));
    // An instant summoning only waits for the time that the other one spends fading the first
    // newcomer in.
    if (demo->stMagicCasting.eBattleOperate == eSummonInstant)
        skill.push(std::make_shared<CSkillStage>(kSummonLife));
    else if (!demo->listBattler.empty())
        skill.push(std::make_shared<CPetSummonStage>(kSummonLife, demo->listBattler.front().iBattleID));
}

void buildEscape(CSkill& skill, const DemoPtr& demo)
{
    CBattler* runner = liveBattler(demo->stMagicCasting.AttackerID);
    if (!runner)
        return;
    const auto flight = [&](CBattler& battler) -> StagePtr {
        // Both flee the way of the runner's side; the pet's own side isn't asked.
        if (runner->isFriendly() || runner->isEnemy())
            battler.SetDirection(runner->isFriendly() ? Lorivane::QZDIR_BOTTOMRIGHT : Lorivane::QZDIR_TOPLEFT);
        return std::make_shared<CActionStage>(kDeedLife, battler.GetBattleID(), firstTargetOf(*demo), eActionRunaway);
    };
    // Running away doesn't trigger an action stage, so each flight takes its full 1000; side by
    // side they fit well within the 2000.
    if (CBattler* pet = runner->pet())
        skill.push(std::make_shared<CParallelSkillStage>(kFlightOfTwoLife, std::vector{flight(*runner), flight(*pet)}));
    else
        skill.push(flight(*runner));
    skill.push(firstResults(demo));
    // A first result of 0 means that the escape has failed, and the tip follows the results.
    if (!demo->listResult.empty() && demo->listResult.front().eTargetResult == 0)
        skill.push(std::make_shared<CMessageTipStage>(kNoticeLife, kEscapeFailedTip));
}

bool isNoBlow(int operation)
{
    // Operations that show only their results; the skill table is asked first, so these count only
    // without an entry there.
    constexpr int kQuietOperations[] = {eDefenceOperate, eProtectOperate, eRecallOperate,
                                        eRestOperate,    eSpecialOperate, eEscapeInstant};
    return std::ranges::count(kQuietOperations, operation) > 0;
}

bool hasStagesInTable(int skill)
{
    // Skill 0 is no skill; for an unknown one the table answers with a record whose id is `kNoId`.
    return skill != 0 && kestal::gsp::battle::GetCSkillInfoTableInstance().getRecorder(skill).id != XMLCONFIG::kNoId;
}

} // namespace

std::shared_ptr<CSkill> BuildSkill(const DemoPtr& demo)
{
    const stBattleDemoAttack& casting = demo->stMagicCasting;
    // Done ahead of the choice, so that demos without a skill have their newcomers registered too
    // when the player shows them.
    GetBattleMagicControl()->setNewBattlers(demo->listBattler);

    auto skill = std::make_shared<CSkill>(demo);
    switch (casting.eBattleOperate) {
    case eItemOperate: buildItemUse(*skill, demo); break;
    case eSummonOperate:
    case eSummonInstant: buildSummon(*skill, demo); break;
    case eRunawayOperate: buildEscape(*skill, demo); break;
    case eOperateFailure:
        // For a failure, `OperatorID` holds the number of the tip, not of a skill. Only the
        // player's own battler is told.
        if (GetBattleManager()->isMainBattler(casting.AttackerID))
            ChatTip(casting.OperatorID);
        return nullptr;
    case eEnvironmentChange: return nullptr;
    // Applied while building; the player then takes the demo off without an `OnDemoEnd`, which
    // would apply its attributes again.
    case eRoundEndDemo: GetBattleScriptPlayer()->ProcessRoundEndScript(*demo); return nullptr;
    default:
        if (hasStagesInTable(casting.OperatorID))
            buildTableSkill(*skill, demo);
        else if (isNoBlow(casting.eBattleOperate))
            skill->push(firstResults(demo));
        else
            BuildNormalAttackSkill(*skill, demo);
    }
    return skill;
}

int pushSkill(lua_State* state, const stBattleDemoScript& demo)
{
    // Whatever building marks or erases in the demo happens to the copy, not to the script's own.
    const auto skill = BuildSkill(std::make_shared<stBattleDemoScript>(demo));
    skill ? script::pushCopy(state, *skill, "CSkill") : lua_pushnil(state);
    return lua_gettop(state);
}

void BuildNormalAttackSkill(CSkill& skill, const DemoPtr& demo)
{
    const stBattleDemoAttack& casting = demo->stMagicCasting;
    const int attacker = casting.AttackerID;
    const CBattler* battler = liveBattler(attacker);
    if (!battler)
        return;
    if (casting.msgid != 0 && GetBattleManager()->isMainBattler(attacker))
        skill.push(std::make_shared<CMessageTipStage>(kNoticeLife, casting.msgid));

    const int target = firstTargetOf(*demo);
    const std::wstring& cry = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(battler->GetShapeID()).attack;
    // Without a cry the first entry is null, which the parallel stage drops.
    std::vector<StagePtr> blow{
        cry.empty() ? nullptr : std::make_shared<CSoundEffectStage>(L"sound/monster/" + cry + L".mp3", kNoticeLife),
        std::make_shared<CActionStage>(kDeedLife, attacker, target, eActionAttack),
        firstResults(demo, kBlowFallsAfter)};

    // Settled once for both ways: whoever is sent to the target gets a run back, even if the
    // target is gone by then.
    const bool runs = liveBattler(target);
    if (runs)
        skill.push(std::make_shared<CMoveStage>(kDeedLife, attacker, target, false));
    // Ends when swing, sound and results are all done, or after 1000 at the latest.
    skill.push(std::make_shared<CParallelSkillStage>(kDeedLife, std::move(blow)));
    // Running back needs no target, hence the 0.
    if (runs)
        skill.push(std::make_shared<CMoveStage>(kDeedLife, attacker, 0, true));
}
