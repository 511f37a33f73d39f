/*
 * Plays the queued demos of a round step by step and brings the battle data to what they say.
 * `Run` drives it: it sits out AI waits, advances the persist stages, and takes the first demo
 * through `beginDemo`, the run of its skill and `finishDemo`, one such step a call. When both
 * queues are empty it sends the play times and clears the round. `DoRoundClear` applies demos
 * still unplayed without showing them. Since a call out of here can empty the queues, steps hold
 * their own pointer to the demo and check that it is still the first before they go on.
 */
#include "game/battle/round/script_player.h"

#include "app/session/send.h"
#include "game/battle/battler/art_numbers.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/results.h"
#include "game/battle/field/world_effects.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/round/skill_builder.h"
#include "game/role/data/role_data.h"
#include "protocol/battle.h"

namespace {

void setAttributes(const Attributes& ofRole, const Attributes& ofPet)
{
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    // An empty map means that nothing was sent for that side, so its attributes stay as they are.
    if (!ofRole.empty())
        role.UpdateMainBattlerAttribute(ofRole);
    if (!ofPet.empty())
        role.UpdateMainPetAttribute(ofPet);
}

/// The rage bar listens to changes, not to the attributes.
void reportRage(const Attributes& attributes)
{
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    // The bar gets a difference, so this must run before the new attributes are set: going from 40
    // to 65 reports 25, but afterwards the new value would be compared with itself.
    if (const auto rage = attributes.find(AttrType::SP); rage != attributes.end())
        role.UpdateSpChange(
            truncated(static_cast<double>(rage->second) - role.GetMainCharacterData().GetValue(AttrType::SP)));
}

} // namespace

base::Maybe<CBattleScriptPlayer> GetBattleScriptPlayer()
{
    // Empty while there is no battle manager, as the player belongs to it.
    return GetBattleManager() ? &GetBattleManager()->scriptPlayer() : nullptr;
}

void CBattleScriptPlayer::setFinalAttributes(std::map<int, int> role, std::map<int, int> pet)
{
    m_finalRoleAttributes = std::move(role);
    m_finalPetAttributes = std::move(pet);
}

void CBattleScriptPlayer::Play()
{
    // A demo that is under way plays on when more are sent.
    if (!m_skill)
        m_demoTime = 0;
    // Allows one more report; `reportRound` sets the flag, and clearing the round leaves it set.
    m_reported = false;
}

void CBattleScriptPlayer::Run(int now, int delta)
{
    // A wait stops persist stages and demos alike and doesn't count as play time. The call that
    // uses it up still plays nothing: a wait of 40 with calls of 16 goes 24, 8, -8, and the fourth
    // call plays on.
    if (m_aiWait > 0) {
        m_aiWait -= delta;
        return;
    }
    runPersistStage(now, delta);
    if (m_demos.empty()) {
        // Without the flag, an idle player would send a report at each call.
        if (m_persistStages.empty() && !m_reported)
            reportRound();
        return;
    }
    m_demoTime += delta;
    // One that fails is over, but its results count: the round must end.
    const DemoPtr demo = m_demos.front();
    if (!base::survive([=, this] { runDemo(now, delta); }) && takeOff(demo)) {
        // The demo has been taken off already, so a second failure here can't bring it back, and
        // the AI actions after it still run.
        base::survive([&] { ProcessDataChangeOnly(*demo); });
        m_aiWait = DealAIAfterDemoExecute();
    }
}

void CBattleScriptPlayer::runDemo(int now, int delta)
{
    // The local pointer keeps the skill alive when something it runs clears the round and with it
    // `m_skill`.
    if (const auto skill = m_skill; !skill)
        beginDemo();
    else if (!skill->IsComplete())
        skill->Run(now, delta);
    else
        finishDemo();
}

int CBattleScriptPlayer::playingAttacker() const
{
    return m_skill && !m_demos.empty() ? m_demos.front()->stMagicCasting.AttackerID : 0;
}

void CBattleScriptPlayer::runPersistStage(int now, int delta)
{
    if (m_persistStages.empty())
        return;
    m_persistStages.front()->Run(now, delta);
    if (m_persistStages.front()->m_bIsStageComplete)
        m_persistStages.pop_front();
}

void CBattleScriptPlayer::beginDemo()
{
    // Actions before the demo may clear the round, hence the look at the queue right after. A wait
    // set here delays the first run of the skill, not its building.
    m_aiWait = DealAIBeforeDemoExecute();
    if (m_demos.empty())
        return;
    const DemoPtr demo = m_demos.front();
    auto skill = BuildSkill(demo);
    if (!skill) {
        // Nothing is to be shown, so the demo ends here: no play time is noted for it, and its
        // wait adds to the one from before the demo, which hasn't been sat out yet.
        GetBattleMagicControl()->ShowNewBattler();
        if (takeOff(demo))
            m_aiWait += DealAIAfterDemoExecute();
    } else if (!m_demos.empty() && m_demos.front() == demo) {
        // Building may have ended the round too; a skill kept then would belong to a demo that is
        // gone.
        m_skill = std::move(skill);
    }
}

void CBattleScriptPlayer::finishDemo()
{
    const DemoPtr demo = m_demos.front();
    // Noted first, because `takeOff` sets the time back to 0.
    m_playTimes.push_back(m_demoTime);
    OnDemoEnd();
    if (takeOff(demo))
        m_aiWait = DealAIAfterDemoExecute();
}

bool CBattleScriptPlayer::takeOff(const DemoPtr& demo)
{
    // Compares pointers, so a demo pushed after a clear isn't mistaken for the one that was
    // playing.
    if (m_demos.empty() || m_demos.front() != demo)
        return false;
    m_demos.pop_front();
    m_skill.reset();
    m_demoTime = 0;
    return true;
}

void CBattleScriptPlayer::reportRound()
{
    kestal::gsp::battle::CSendRoundPlayEnd report;
    report.playtimes.assign(m_playTimes.begin(), m_playTimes.end());
    // Must come before `OnScriptFinished`, which clears the play times.
    Send(report);
    m_reported = true;
    OnScriptFinished();
}

void CBattleScriptPlayer::OnDemoEnd()
{
    if (m_demos.empty())
        return;
    const DemoPtr demo = m_demos.front();
    payCosts(demo->stMagicCasting);
    // Takes the buffs out of the demo, so that they can't be applied a second time.
    applyBuffs(std::exchange(demo->stMagicCasting.listBuff, {}));
    reportRage(demo->roleAttributes);
    setAttributes(demo->roleAttributes, demo->petAttributes);
    ProcessResultOnly(*demo);
}

void CBattleScriptPlayer::ProcessResultOnly(stBattleDemoScript& demo)
{
    for (stBattleDemoResult& result : demo.listResult) {
        // Results with this flag are passed over, as in `CResultStage`; what is left here includes
        // those of stage groups that no stage has shown.
        if (result.bgeneresult)
            continue;
        applyResult(result, demo.stMagicCasting.AttackerID);
        if (result.eTargetResult == eBattleResultRunaway)
            m_battle.RemoveBattler(result.TargetID);
    }
    GetBattleMagicControl()->ShowNewBattler();
}

// Unlike `OnDemoEnd`, leaves the demo's role and pet attributes alone; the final ones follow when
// the round is cleared.
void CBattleScriptPlayer::ProcessDataChangeOnly(stBattleDemoScript& demo)
{
    payCosts(demo.stMagicCasting);
    applyBuffs(std::exchange(demo.stMagicCasting.listBuff, {}));
    ProcessResultOnly(demo);
}

void CBattleScriptPlayer::ProcessRoundEndScript(stBattleDemoScript& demo)
{
    GetArtTextManager()->stacksNumbers = true;
    for (stBattleDemoResult& result : demo.listResult)
        if (m_battle.FindBattlerByID(result.TargetID))
            applyResult(result, 0);
    GetArtTextManager()->ClearTempBattlerHpOffsetMap();

    reportRage(demo.roleAttributes);
    // Rage has gone out as a change just above, so it is kept out of the attributes that are set
    // next.
    demo.roleAttributes.erase(AttrType::SP);
    setAttributes(demo.roleAttributes, demo.petAttributes);
}

void CBattleScriptPlayer::DoRoundClear()
{
    // The newcomers of a demo that has begun are known already.
    bool begun = std::exchange(m_skill, nullptr) != nullptr;
    // Emptied before anything is applied: a nested call then finds no demos and can't apply them
    // twice.
    const std::deque<DemoPtr> unplayed = std::exchange(m_demos, {});
    m_demoIndex = 0;

    // The demos are no longer stepped through one by one, so the AI actions of all of them run in
    // two blocks around the loop.
    m_aiActions.perform(m_battle, RoundAiActions::kAnyDemo, stBattleAIAction::kBeforeDemo);
    for (const DemoPtr& demo : unplayed) {
        if (!std::exchange(begun, false))
            GetBattleMagicControl()->setNewBattlers(demo->listBattler);
        ProcessDataChangeOnly(*demo);
    }
    m_aiActions.perform(m_battle, RoundAiActions::kAnyDemo, stBattleAIAction::kAfterDemo);

    // Taken out before `ClearBattleDemoScript` empties them, and set last so that they prevail
    // over what the demos have changed.
    const Attributes ofRole = std::move(m_finalRoleAttributes);
    const Attributes ofPet = std::move(m_finalPetAttributes);
    ClearBattleDemoScript();
    setAttributes(ofRole, ofPet);
}

// Ground effects outlast `DoRoundClear`; they go only here or when removed by themselves.
void CBattleScriptPlayer::DoBattleClear()
{
    DoRoundClear();
    ClearGroundEffect();
}

// AI actions, ground effects and `m_reported` are left as they are; the first have their own
// `ClearRoundAIAction`.
void CBattleScriptPlayer::ClearBattleDemoScript()
{
    m_skill.reset();
    m_demos.clear();
    m_persistStages.clear();
    m_playTimes.clear();
    m_demoIndex = m_aiWait = m_demoTime = 0;
    setFinalAttributes({}, {});
}

void CBattleScriptPlayer::AddGroundEffect(Lorivane::IEffect* effect)
{
    // The same effect is kept once, however often it is added.
    if (effect && !std::ranges::count(m_groundEffects, effect, &Lorivane::EffectHandle::get))
        m_groundEffects.emplace_back(effect);
}

void CBattleScriptPlayer::RemoveGroundEffect(Lorivane::IEffect* effect)
{
    if (const auto kept = std::ranges::find(m_groundEffects, effect, &Lorivane::EffectHandle::get);
        kept != m_groundEffects.end())
        battle_ground::remove(*kept);
}

void CBattleScriptPlayer::ClearGroundEffect()
{
    for (Lorivane::EffectHandle& effect : std::exchange(m_groundEffects, {}))
        battle_ground::remove(effect);
}

void CBattleScriptPlayer::DealAIAction(const stBattleAIAction& action)
{
    m_battle.DealAIAction(action);
}

int CBattleScriptPlayer::DealAIBeforeDemoExecute()
{
    return performAiAround(stBattleAIAction::kBeforeDemo);
}

int CBattleScriptPlayer::DealAIAfterDemoExecute()
{
    const int wait = performAiAround(stBattleAIAction::kAfterDemo);
    // Counted last, so that the actions before, during and after a demo are looked up under the
    // same index.
    ++m_demoIndex;
    return wait;
}

int CBattleScriptPlayer::performAiAround(int executeTime)
{
    m_battle.beginPlayback();
    return m_aiActions.perform(m_battle, m_demoIndex, executeTime) ? CBattleManager::kAiActionTime : 0;
}

void CBattleScriptPlayer::DealAIActionWhileBattlerDie(int index)
{
    // `index` goes where the others pass before or after the demo, so it picks the actions filed
    // under that number.
    m_aiActions.perform(m_battle, m_demoIndex, index);
}
