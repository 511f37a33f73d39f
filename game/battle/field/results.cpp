/*
 * Brings what a demo record says to the battlers it names, as calls on CBattler. applyResult marks
 * the record, copies it and works from the copy alone, through buffs, target, protecter and
 * attacker in that order; payCosts empties the record before the attacker is told. Battlers are
 * found by index for each call, so no pointer is held across a call that may remove its battler.
 */
#include "game/battle/field/results.h"

#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"

#include <utility>

namespace {

/// Looks the battler up anew: whatever went before may have removed it.
void affect(int index, const stBattleDemoResult& result, int bits, int hp, int mp = 0, int limit = 0, int sp = 0,
            bool returned = false)
{
    if (CBattler* battler = CBattleMagicControl::FindBattlerByID(index))
        battler->ProcessResultAction(result, bits, hp, mp, limit, sp, returned);
}

void affectAttacker(int attacker, const stBattleDemoResult& result, Aftermath aftermath)
{
    if (result.StealHPEffect != 0)
        affect(attacker, result, eBattleResultHPChange, result.StealHPEffect);
    if (result.StealMPEffect != 0)
        affect(attacker, result, eBattleResultMPChange, 0, result.StealMPEffect);

    // The attacker's bits go with the last blow that it takes.
    const bool struckBack = result.AttackBackEffect != 0;
    // With -30 returned and -50 struck back, atOnce makes two calls: the first carries only the HP
    // bit and -30, the second eAttackerResult, -50 and the change of the HP limit. With byCaller
    // the second call is left out, and those bits and the limit with it.
    if (result.ReturnHurtEffect != 0)
        affect(attacker, result, struckBack ? eBattleResultHPChange : result.eAttackerResult, result.ReturnHurtEffect,
               0, struckBack ? 0 : result.ReturnHurtMaxHP, 0, true);
    if (struckBack && aftermath == Aftermath::atOnce)
        affect(attacker, result, result.eAttackerResult, result.AttackBackEffect, 0, result.ReturnHurtMaxHP, 0, true);
}

} // namespace

void applyResult(stBattleDemoResult& original, int attacker, Aftermath aftermath)
{
    // Marked before anything runs, so a script that leads back here with the same record finds it
    // applied.
    if (std::exchange(original.bgeneresult, true))
        return;
    const stBattleDemoResult result = original;
    const auto settle = [aftermath](int index) {
        if (CBattler* battler = CBattleMagicControl::FindBattlerByID(index); battler && aftermath == Aftermath::atOnce)
            battler->ProcessSpecialAction();
    };

    applyBuffs(result.listBuff);
    affect(result.TargetID, result, result.eTargetResult, result.HPChange, result.MPChange, result.MaxHPChange,
           result.SPChange);
    settle(result.TargetID);
    affect(result.ProtecterID, result, result.eProtecterResult, result.ProtectHPChange, 0, result.ProtectMaxHPChange);
    settle(result.ProtecterID);
    affectAttacker(attacker, result, aftermath);
    settle(attacker);
}

void applyBuffs(std::list<stBattleBuffResult> buffs)
{
    for (const stBattleBuffResult& buff : buffs)
        if (CBattler* battler = CBattleMagicControl::FindBattlerByID(buff.battleid))
            battler->ProcessBuffChange(buff);
}

void payCosts(stBattleDemoAttack& casting)
{
    // The costs leave the record even when the attacker is no longer there to pay them.
    stBattleDemoAttack costs;
    costs.HPConsume = std::exchange(casting.HPConsume, 0);
    costs.MPConsume = std::exchange(casting.MPConsume, 0);
    costs.SPConsume = std::exchange(casting.SPConsume, 0);
    if (CBattler* attacker = CBattleMagicControl::FindBattlerByID(casting.AttackerID))
        attacker->ProcessAttackAction(&costs);
}
