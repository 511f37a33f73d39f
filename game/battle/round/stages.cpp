/*
 * Carries out stages on the live battle: actions, moves, results, effects, sounds, tips, teleports
 * and fading in. Most do their work in `OnStageBegin`, and their life only sets how long the skill
 * waits. Action and move stages also listen to their battler and set the trigger when it reports
 * the end of an attack or a run, with the life as the upper limit. Battlers are looked up by index
 * at each step instead of being kept, because they can leave the battle between two calls.
 */
#include "game/battle/round/stages.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "base/utf8.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine.h"
#include "game/battle/field/results.h"
#include "game/battle/field/world_effects.h"
#include "game/battle/live/battle_manager.h"
#include "game/battle/round/script_player.h"
#include "game/role/data/attributes.h"
#include "game/social/chat/chat.h"

using namespace Lorivane;

namespace {

constexpr int kStrikingDistance = 96;
constexpr int kEffectReach = 100;
// Added to the upper right corner of the view: a corner at (1280, 0) gives (1000, 250).
constexpr CPOINT kFromTopRight{-280, 250};
constexpr int kTeleportTime = 900;
constexpr int kTeleportBlurTime = 150;
constexpr int kSummonEffect = 10414;

} // namespace

CBattler* liveBattler(int index)
{
    return GetBattleManager()->FindBattlerByID(index);
}

ListeningStage::ListeningStage(int life, int actor, int target) : CSkillStage(life), m_actor(actor), m_target(target)
{
    // From here on the stage ends at the first notice it accepts, or when its life is up if none
    // comes.
    awaitTrigger();
}

void ListeningStage::listenTo(CBattler& battler)
{
    // Leaves the former battler first, so that the stage is registered with one at a time.
    stopListening();
    m_heard = &battler;
    battler.RegistListener(this);
}

void ListeningStage::stopListening()
{
    // The weak reference is empty once the battler is gone, and then there is nothing to
    // unregister from. The destructor comes here too, so no battler keeps a pointer to a dead
    // stage.
    if (m_heard)
        m_heard->UnregistListener(this);
    m_heard = {};
}

void CActionStage::OnStageBegin()
{
    CBattler* actor = liveBattler(m_actor);
    if (!actor)
        return;
    actor->NewPlayAction(m_action);
    // The side of the target sets the direction, and only indices of the two sides, up to twice
    // `kPerSide`, are considered.
    if (m_action == eActionAttack && liveBattler(m_target) && m_target <= 2 * battle_index::kPerSide)
        actor->SetDirection(battle_index::isFriendly(m_target) ? QZDIR_BOTTOMRIGHT : QZDIR_TOPLEFT);
    listenTo(*actor);
    // Costs are taken as the action starts, and only if the stage was given a demo; those from
    // `BuildNormalAttackSkill` have none.
    if (m_paidDemo && (m_action == eActionAttack || m_action == eActionMagic1))
        payCosts(m_paidDemo->stMagicCasting);
}

void CActionStage::OnUpdateAction(QZUSA_TYPE notice, enumActionType currentAction)
{
    CBattler* actor = liveBattler(m_actor);
    // Other actions never set the trigger, so their stages last their whole life.
    if (actor && currentAction == eActionAttack &&
        (notice == QZUSAT_PLAYACTIONFINISH || notice == QZUSAT_DEFAULTACTIONFINISH)) {
        actor->NewPlayAction(eActionBattleStand);
        m_bIsTriggered = true;
    }
}

void CMoveStage::OnStageBegin()
{
    CBattler* mover = liveBattler(m_actor);
    const CBattler* target = liveBattler(m_target);
    // Who has fallen on the way lies there.
    if (!mover || mover->IsGeneralDie() || !(target || m_runsBack)) {
        // With no run to wait for, the trigger lets the stage end at once instead of holding up
        // the skill for its full life.
        m_bIsTriggered = true;
        return;
    }
    listenTo(*mover);
    if (m_runsBack)
        mover->RunBack();
    else
        mover->RunTo(target->GetAttackerPosition(kStrikingDistance));
}

void CMoveStage::OnUpdateAction(QZUSA_TYPE notice, enumActionType)
{
    CBattler* mover = liveBattler(m_actor);
    if (!mover || notice != QZUSAT_MOVEINFLEXION)
        return;
    // Facing and stance are put right before the trigger, as the next stage may start another
    // action.
    mover->TurnTo(liveBattler(m_target));
    mover->NewPlayAction(eActionBattleStand);
    m_bIsTriggered = true;
}

void CMoveStage::OnStageEnd()
{
    // With no target to face, as after running back, the battler takes up its usual direction in
    // battle.
    if (CBattler* mover = liveBattler(m_actor); mover && !liveBattler(m_target))
        mover->SetBattleDirection();
    // The base must still be called: it ends the listening.
    ListeningStage::OnStageEnd();
}

void CResultStage::OnStageBegin()
{
    const stBattleDemoAttack& casting = m_demo->stMagicCasting;
    int hpChange = 0;
    for (stBattleDemoResult& result : m_demo->listResult) {
        // Results already marked are skipped, so a group isn't applied twice.
        if (result.stageGroup == m_group && !result.bgeneresult) {
            applyResult(result, casting.AttackerID);
            hpChange = boundedSum(hpChange, result.HPChange);
        }
    }
    // The total is shown only for a skill of the friendly side, and only if hit points were lost
    // on balance: changes of -120 and 30 pass -90.
    if (const CBattler* attacker = liveBattler(casting.AttackerID);
        attacker && attacker->isFriendly() && hpChange < 0 && casting.OperatorID != 0)
        CallScriptFunction("LuaBattleUIManager.SetTotalDamage", hpChange);
}

void CEffectStage::OnStageBegin()
{
    CBattler* battler = liveBattler(m_battler);
    if (!battler || m_effect.empty())
        return;
    switch (m_place) {
    case Place::onBattler: return battler->PlayEffect(m_effect, false, true, false);
    case Place::beforeBattler: {
        // Moves the effect diagonally off the battler: (100, -100) for an enemy, (-100, 100) for
        // others.
        const int reach = battler->isEnemy() ? kEffectReach : -kEffectReach;
        return battler->PlayEffect(m_effect, reach, -reach, 1, true, false, true, false);
    }
    case Place::atPoint: return battle_ground::playOnce(m_effect, QZEL_BATTLE_HEIGHT, m_point);
    case Place::onGround:
        // The handle from `lay` lives until the end of this statement, so the player has to make
        // its own from the pointer before then.
        return GetBattleScriptPlayer()->AddGroundEffect(
            battle_ground::lay(m_effect, QZEL_BATTLE_LOW, m_point, false).get());
    case Place::topRight:
        const CRECT view = GetEngine()->GetViewport();
        return battle_ground::playOnce(m_effect, QZEL_BATTLE_HEIGHT, CPOINT(view.right, view.top) + kFromTopRight);
    }
}

void CSoundEffectStage::OnStageBegin()
{
    // The sound setting is read when the stage begins, so a change during the battle takes effect
    // with the next sound.
    if (GetGameConfigManager()->isPlayEffect())
        CGameApplication::PlayEffectSoundUtil("/" + base::toUtf8(m_path));
}

void CMessageTipStage::OnStageBegin()
{
    ChatTip(m_tip);
}

void CTeleportStage::OnStageBegin()
{
    // Only starts the movement, which has its own 900 milliseconds; the life of the stage neither
    // shortens nor extends it.
    if (const CBattler* battler = liveBattler(m_battler); battler && battler->GetSprite())
        battler->GetSprite()->TeleportWithBlur(m_point, kTeleportTime, kTeleportBlurTime);
}

CBattler* CPetSummonStage::pet()
{
    CBattler* pet = liveBattler(m_battler);
    // A life of 1 makes the stage end at its next check of age. If the battler is missing from the
    // start, that is within the same call.
    if (!pet)
        m_iLifeTicks = 1;
    return pet;
}

void CPetSummonStage::OnStageBegin()
{
    if (CBattler* summoned = pet()) {
        summoned->playBattleEffect(kSummonEffect);
        summoned->SetAlpha(1);
        m_fullAlpha = summoned->GetTargetAlpha();
    }
}

void CPetSummonStage::OnStageTick(int now, int)
{
    if (CBattler* summoned = pet()) {
        // Grows evenly with age: 150 of 600 milliseconds at a full alpha of 200 gives 50.
        const float share = static_cast<float>(elapsedBetween(m_iBeginTick, now)) / static_cast<float>(m_iLifeTicks);
        // The cap matters on a late call: 630 of 600 would pass the full alpha and might not fit
        // into a byte.
        summoned->SetAlpha(static_cast<uint8_t>(m_fullAlpha * std::min(share, 1.0f)));
    }
}

void CPetSummonStage::OnStageEnd()
{
    // Asks for the target alpha again, since it may have changed during the fade.
    if (CBattler* summoned = pet())
        summoned->SetAlpha(summoned->GetTargetAlpha());
}
