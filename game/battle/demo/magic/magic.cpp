/*
 * Holds what the steps of a battle demo have in common: the casting, the results, and weak links
 * to sender, target and illusion. A magic first gets its casting and results, by copy or handed on
 * from another magic, then looks up its battlers from them, then executes. What is handed on is
 * shared rather than copied, so a mark that one magic sets on a result is seen by the others
 * holding it.
 */
#include "game/battle/demo/magic/magic.h"

#include "config/item.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/field/field.h"
#include "game/social/chat/chat.h"

#include <utility>

CBattleMagic::~CBattleMagic()
{
    // A virtual call from a destructor reaches no override, so a subclass's own cleanup has to
    // come from an earlier Release.
    CBattleMagic::Release();
}

void CBattleMagic::SetMagicCasting(const stBattleDemoAttack& casting)
{
    m_casting = std::make_shared<stBattleDemoAttack>(casting);
}

void CBattleMagic::AddMagicResult(const stBattleDemoResult& result)
{
    m_results.push_back(std::make_shared<stBattleDemoResult>(result));
}

void CBattleMagic::Release()
{
    m_casting.reset();
    m_results.clear();
    if (m_illusion &&
        (m_illusion->GetIllusionType() == eIllusionKangLong || m_illusion->GetIllusionType() == eIllusionARXH))
        m_illusion->SetFadeOut();
}

void CBattleMagic::SetRelevantBattler()
{
    // An environment demo has no sender, whatever its attacker index says.
    m_sender = operation() == eEnvironmentDemo ? nullptr : CBattleMagicControl::FindBattlerByID(attackerIndex());
    if (!m_results.empty())
        m_target = firstTarget();
}

void CBattleMagic::SetTargetFinishResult()
{
    m_targetFinished = true;
    ClearTarget();
}

CBattler* CBattleMagic::GetSender() const
{
    return m_sender.get();
}

CBattler* CBattleMagic::GetTarget() const
{
    return m_target.get();
}

CBattler* CBattleMagic::firstTarget() const
{
    return m_results.empty() ? nullptr : CBattleMagicControl::FindBattlerByID(m_results.front()->TargetID);
}

void CBattleMagic::unlink(base::Weak<CBattler>& battler)
{
    // The link is emptied before the battler is told, so it is already null if the battler calls
    // back.
    if (CBattler* linked = std::exchange(battler, {}).get())
        linked->forgetMagic(*this);
}

void CBattleMagic::handOn(CBattleMagic& next, std::span<const Results::value_type> results) const
{
    next.m_casting = m_casting;
    next.m_results.assign(results.begin(), results.end());
}

void CBattleMagic::launch(CBattleMagic& next)
{
    GetBattleMagicControl()->AddBattleMagic(&next);
    next.SetRelevantBattler();
    next.Execute();
}

CBattleIllusion* CBattleMagic::copyOfSender(eBattleIllusionType type) const
{
    if (!m_sender || !BattleField::current())
        return nullptr;
    CBattleIllusion* illusion =
        BattleField::current()->AddBattleIllusion(m_sender->GetBattlerData(), m_sender->GetScale());
    illusion->SetParentsBattler(m_sender.get());
    illusion->SetLocation(m_sender->GetLocation());
    illusion->SetDirection(m_sender->sideDirection());
    illusion->SetIllusionType(type);
    return illusion;
}

void CBattleMagic::explainMissedItem(const stBattleDemoResult& result) const
{
    const BattleField* field = BattleField::current();
    // Speaks up only when the main battler used an item and the dodge bit is set. A msgid of 0
    // means there is no tip.
    if (operation() != eItemOperate || !(result.eTargetResult & eBattleResultDodge) || !field ||
        !field->isMainBattler(attackerIndex()))
        return;
    if (const int tip = kestal::gsp::item::GetCItemBuffTableInstance().getRecorder(GetMagicOperateID()).msgid; tip != 0)
        ChatTip(tip);
}
