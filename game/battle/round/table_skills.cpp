/*
 * Turns the recorded results of one cast into the stages that a skill plays. The plan comes first:
 * it sorts table rows into groups and writes a stage group into each result of the demo. Each row
 * then makes its stage from the results whose group equals the row's `stagenum`, so stages made
 * before the plan would find the wrong targets. The finished stages go to the skill in the order
 * of the groups.
 */
#include "base/log.h"
#include "config/npc.h"
#include "config/rules/battle_script.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/round/skill_builder.h"
#include "game/battle/round/stages.h"

namespace {

using kestal::gsp::battle::CStageInfo;
using Place = CEffectStage::Place;

// The values of a row's `stagetype`, `movetype` and `postype`.
enum StageType { kActionStage, kMoveStage, kEffectStage, kTeleportStage, kResultStage };
// Value 1 has no name here, and such a row makes no stage.
enum MoveType { kRunToTarget = 0, kRunHome = 2 };
// The gap matters: `kOnOtherSide` is 2 and `kInMiddle` is 4, so a row with 3 makes no effect.
enum EffectPosition { kOnCaster, kOnOwnSide, kOnOtherSide, kInMiddle = 4, kOnTargets, kBeforeCaster, kAtTopRight };

constexpr int kLastAction = 45;

// In milliseconds.
constexpr int kGroupLife = 3000;
constexpr int kRunLife = 1000;
constexpr int kAccompaniedLife = 1000;
constexpr int kEffectLife = 200;
constexpr int kSoundLife = 100;
constexpr int kSoundDelay = 100;

// The delay is set on the sound itself. `buildTableSkill` overwrites the delay of the stage that a
// row returns, so this one lasts only because the callers wrap the sound in a parallel stage.
StagePtr lateSound(const std::wstring& path)
{
    auto sound = std::make_shared<CSoundEffectStage>(L"sound/" + path + L".mp3", kSoundLife);
    sound->m_iDelayTicks = kSoundDelay;
    return sound;
}

StagePtr together(std::vector<StagePtr> stages)
{
    return std::make_shared<CParallelSkillStage>(kAccompaniedLife, std::move(stages));
}

/// Makes the stage of one row; null when there is none to make.
struct StageMaker {
    StagePtr make() const
    {
        switch (row.stagetype) {
        case kActionStage: return action();
        case kMoveStage: return move();
        // Effects on targets add their sound themselves, once for the whole group, so they don't
        // go through `withSound`.
        case kEffectStage: return row.postype == kOnTargets ? effectsOnTargets() : withSound(singleEffect());
        case kTeleportStage:
            return std::make_shared<CTeleportStage>(row.teleportlimittime, caster.GetBattleID(),
                                                    sidePoint(caster.isFriendly()));
        case kResultStage: return std::make_shared<CResultStage>(row.resultlimittime, row.stagenum, demo);
        }
        return nullptr;
    }

    /// Of the row's stage group.
    std::vector<int> targets() const
    {
        // Keeps the order of the results and any duplicates: a target with two results in this
        // group is listed twice and gets two effects.
        std::vector<int> found;
        for (const stBattleDemoResult& result : demo->listResult)
            if (result.stageGroup == row.stagenum)
                found.push_back(result.TargetID);
        return found;
    }

    StagePtr action() const
    {
        // Guards the cast to `enumActionType` below; 0 and 45 still pass.
        if (row.actiontype < 0 || row.actiontype > kLastAction)
            return nullptr;
        // The action aims at the first target of its group, or gets 0 when the group has no
        // result.
        const std::vector<int> aimedAt = targets();
        StagePtr stage = std::make_shared<CActionStage>(row.actionlimittime, caster.GetBattleID(),
                                                        aimedAt.empty() ? 0 : aimedAt.front(),
                                                        static_cast<enumActionType>(row.actiontype), demo);
        // Only this action has a sound of its own, named by the table row of the caster's shape.
        if (row.actiontype != eActionMagic1)
            return stage;
        const auto& shape = kestal::gsp::npc::GetCNpcShapeTableInstance().getRecorder(caster.GetShapeID());
        return together({stage, lateSound(L"monster/" + shape.magic)});
    }

    StagePtr move() const
    {
        if (row.movetype == kRunHome)
            return std::make_shared<CMoveStage>(kRunLife, caster.GetBattleID(), 0, true);
        // Takes the first target that isn't the caster, who can't run to itself. If there is no
        // other, the row makes no stage.
        if (row.movetype == kRunToTarget)
            for (const int target : targets())
                if (target != caster.GetBattleID())
                    return std::make_shared<CMoveStage>(kRunLife, caster.GetBattleID(), target, false);
        return nullptr;
    }

    StagePtr singleEffect() const
    {
        const bool friendly = caster.isFriendly();
        switch (row.postype) {
        case kOnCaster: return effect(caster, nameFor(friendly), Place::onBattler);
        case kOnOwnSide:
        case kOnOtherSide:
            // In an environment demo the sides don't count, and the effect goes to the middle
            // under its plain name.
            if (demo->stMagicCasting.eBattleOperate != eEnvironmentDemo) {
                // Own and other side are relative to the caster. With `kOnOtherSide`, a friendly
                // caster gives true == false, so the enemy's side; an enemy caster gives false ==
                // false, so the player's side.
                const bool playersSide = friendly == (row.postype == kOnOwnSide);
                return effect(caster, nameFor(playersSide), row.hastrail == 1 ? Place::onGround : Place::atPoint,
                              sidePoint(playersSide));
            }
            [[fallthrough]];
        case kInMiddle:
            return row.effectname.empty()
                       ? nullptr
                       : effect(caster, row.effectname, Place::atPoint, BattleField::GetBattleCenter());
        case kBeforeCaster: return effect(caster, nameFor(friendly), Place::beforeBattler);
        case kAtTopRight: return effect(caster, nameFor(friendly), Place::topRight);
        }
        return nullptr;
    }

    StagePtr effectsOnTargets() const
    {
        std::vector<StagePtr> stages;
        // Targets that are no longer live are skipped. The form of the effect follows the side of
        // each target, not that of the caster.
        for (const int index : targets())
            if (const CBattler* target = liveBattler(index))
                stages.push_back(effect(*target, nameFor(target->isFriendly()), Place::onBattler));
        // Must come before the sound is added, or a group without live targets would still be
        // heard.
        if (stages.empty())
            return nullptr;
        stages.push_back(sound());
        return together(std::move(stages));
    }

    StagePtr sound() const { return row.effectsound.empty() ? nullptr : lateSound(L"skill/" + row.effectsound); }

    StagePtr withSound(StagePtr stage) const
    {
        // A row whose effect could not be made stays null, so its sound isn't played alone.
        return stage && !row.effectsound.empty() ? together({sound(), stage}) : stage;
    }

    /// An effect with a direction comes in one form for each side.
    std::wstring nameFor(bool playersSide) const
    {
        // The suffix needs both a non-zero `youfangxiang` and an underscore in the name: "a_b"
        // becomes "a_b2" for the player's side and "a_b1" for the other, while "ab" stays as it
        // is.
        if (row.youfangxiang == 0 || row.effectname.find(L'_') == std::wstring::npos)
            return row.effectname;
        return row.effectname + (playersSide ? L'2' : L'1');
    }

    static StagePtr effect(const CBattler& battler, std::wstring name, Place place, Lorivane::CPOINT point = {})
    {
        return std::make_shared<CEffectStage>(kEffectLife, battler.GetBattleID(), std::move(name), place, point);
    }

    static Lorivane::CPOINT sidePoint(bool playersSide)
    {
        return GetBattleManager()->GetSkillStagePosition(playersSide);
    }

    // References only: a maker must not outlive the row, the battler and the demo pointer it was
    // given.
    const CStageInfo& row;
    const CBattler& caster;
    const DemoPtr& demo;
};

// Steps are matched to results by their place in the list, so `planSkill` may change a step but
// must not reorder them.
std::vector<rules::StageGroup> planFor(stBattleDemoScript& demo)
{
    std::vector<rules::ResultStep> steps;
    for (const stBattleDemoResult& result : demo.listResult)
        steps.push_back({result.TargetID, result.stageGroup});
    auto groups = rules::planSkill(demo.stMagicCasting.OperatorID, steps);
    for (size_t place = 0; place < steps.size(); ++place)
        demo.listResult[place].stageGroup = steps[place].step;
    return groups;
}

} // namespace

void buildTableSkill(CSkill& skill, const DemoPtr& demo)
{
    const CBattler* caster = liveBattler(demo->stMagicCasting.AttackerID);
    // Without a live caster the skill gets no stages, and the demo keeps its stage groups.
    if (!caster)
        return;
    for (const rules::StageGroup& group : planFor(*demo)) {
        std::vector<StagePtr> stages;
        for (const CStageInfo* row : group.stages) {
            // A failed row is logged but keeps its place in the list as null. The delay belongs to
            // the outermost stage, and a negative one counts as 0.
            if (const StagePtr& stage = stages.emplace_back(StageMaker{*row, *caster, demo}.make()))
                stage->m_iDelayTicks = std::max(row->delay, 0);
            else
                base::logVerbose("fail load stage:%d", row->id);
        }
        // A group that isn't parallel gives only its first stage, so it must have at least one
        // row.
        skill.push(group.parallel ? std::make_shared<CParallelSkillStage>(kGroupLife, std::move(stages))
                                  : stages.front());
    }
}
