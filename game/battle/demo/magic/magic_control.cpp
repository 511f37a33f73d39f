/*
 * Runs one battle demo at a time as a growing list of magics, one of which is the current one.
 * InitMagic clears the last demo; BeginMagic, called from it or by a script, loads casting and
 * results, links the battlers, pays the costs and executes. Run then advances the magics, which
 * add their followers to the same list, until IsCurrentDemoEnd is satisfied by the finished flag,
 * the caster and the state of the magics. The list holds weak links, while magics created by make
 * are owned here and outlive DeleteAllBattleMagic until the next Run.
 */
#include "game/battle/demo/magic/magic_control.h"

#include "config/texts.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/attack_magic.h"
#include "game/battle/demo/magic/normal_magic.h"
#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/field.h"
#include "game/battle/field/results.h"
#include "game/battle/field/world_effects.h"
#include "game/social/chat/chat.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kUsualAllowance = 7000;

// Gives the time a demo may take before it is overdue, in the units of Run's delta. A great palm
// with 3 results gets 2200 * 3 + 4000 = 10600. For an ordinary skill the floor of 7000 holds up to
// 2 results (2200 * 2 + 2500 = 6900), and from 3 on the sum wins with 9100.
int allowanceFor(int skill, int results)
{
    constexpr int kTimePerResult = 2200;

    if (staged::isGreatPalm(skill))
        return kTimePerResult * results + 4000;
    if (skill == staged::kFlurry)
        return results == 2 ? 8000 : 6000;
    const int named = staged::isElephantCharge(skill) && results > 4 ? 10000 : kUsualAllowance;
    return std::max(named, kTimePerResult * results + 2500);
}

/// It is dead, but still on its way off the field.
bool isLeaving(const CBattler* battler)
{
    return battler && (battler->IsFlyOut() || battler->IsDieVanish()) && !battler->IsDisappear();
}

} // namespace

CBattleMagicControl::CBattleMagicControl() : m_allowance(kUsualAllowance) {}
CBattleMagicControl::~CBattleMagicControl() noexcept = default;

CBattler* CBattleMagicControl::FindBattlerByID(int index)
{
    // Index 0 stands for nobody, which is also what attackerIndex gives for a magic without a
    // casting.
    return BattleField::current() && index != 0 ? BattleField::current()->FindBattlerByID(index) : nullptr;
}

int CBattleMagicControl::GetRoundNum()
{
    return BattleField::current() ? BattleField::current()->GetRoundCount() : 0;
}

void CBattleMagicControl::RemoveBattlerHpEffect(Lorivane::IEffect* effect)
{
    if (BattleField* field = BattleField::current())
        field->RemoveBattlerHpEffect(effect);
}

void CBattleMagicControl::DeleteBattlerHpEffect(Lorivane::IEffect* effect)
{
    if (BattleField* field = BattleField::current())
        field->DeleteBattlerHpEffect(effect);
}

// Those who join and leave

void CBattleMagicControl::setNewBattlers(std::vector<stBattlerData> battlers)
{
    m_newBattlers = std::move(battlers);
    m_newBattlersAdded = false;
}

void CBattleMagicControl::AddNewBattler()
{
    constexpr int kArrivalMagic = 7;

    m_newBattlersAdded = true;
    // By place: a script that hears of their buffs may end the battle, which empties the list.
    for (size_t place = 0; place < m_newBattlers.size() && BattleField::current(); ++place) {
        // The copy keeps the data alive should the call empty the list.
        if (CBattler* battler = BattleField::current()->AddBattler(stBattlerData(m_newBattlers[place]))) {
            battler->SetAlpha(0);
            battler->playBattleEffect(magicRow(kArrivalMagic).effectname);
        }
    }
}

void CBattleMagicControl::ShowNewBattler()
{
    if (!m_newBattlersAdded)
        AddNewBattler();
    for (const stBattlerData& data : std::exchange(m_newBattlers, {})) {
        CBattler* battler = FindBattlerByID(data.iBattleID);
        if (!battler)
            continue;
        battler->ShowHpBar(true);
        if (battler == BattleField::current()->mainPet())
            BattleField::current()->onMainPetSummoned();
    }
}

void CBattleMagicControl::DeleteRemoveBattler()
{
    constexpr int kLeavingEffect = 10235;

    for (const int index : std::exchange(m_leavingBattlers, {})) {
        if (CBattler* battler = FindBattlerByID(index)) {
            battle_ground::playOnce(VARQ_UTILS::GetEffectPath(kLeavingEffect), Lorivane::QZEL_BATTLE_MID,
                                    battler->GetLocation());
            battler->SetDisappear();
        }
    }
}

// Beginning a demo

void CBattleMagicControl::InitMagic(stBattleDemoScript& script)
{
    // This has to come before setNewBattlers, because it empties that list too.
    DeleteAllBattleMagic();
    m_targetEffect.clear();
    setNewBattlers(script.listBattler);
    const stBattleDemoAttack& casting = script.stMagicCasting;
    if (casting.eBattleOperate == eCatchOperate)
        BeginMagic(&make<CBattleAttackMagic>(), script);
    else if (casting.eBattleOperate == eAttackOperate)
        beginAttack(script);
}

void CBattleMagicControl::beginAttack(stBattleDemoScript& script)
{
    const stBattleDemoAttack& casting = script.stMagicCasting;
    CBattler* attacker = FindBattlerByID(casting.AttackerID);
    CBattleAttackMagic& magic = make<CBattleAttackMagic>();
    if (attacker && casting.OperatorID == 0) {
        // Only a plain attack, with no skill id, is split into hits or treated as a bow shot. The
        // split works on the script's own result list, so it has to precede the watchdog and
        // BeginMagic, which both count that list.
        splitIntoHits(script.listResult, *attacker, GetRoundNum());
        magic.SetBowing(wieldsBow(*attacker));
    }
    if (magic.IsBowing() || staged::isGreatPalm(casting.OperatorID))
        magic.SetAttackStage(eStageAttack);
    if (attacker) {
        attacker->ClearHitBack();
        if (casting.msgid != 0 && BattleField::current()->isMainBattler(casting.AttackerID))
            ChatTip(casting.msgid);
    }
    // Two results after the split give 2000 * 2 + 2500 = 6500 before the magics log what they wait
    // for.
    m_watchdog = 2000 * static_cast<int>(script.listResult.size()) + 2500;
    BeginMagic(&magic, script);
}

void CBattleMagicControl::BeginMagic(CBattleMagic* magic, const stBattleDemoScript& script)
{
    if (!magic)
        return;
    stBattleDemoAttack casting = script.stMagicCasting;
    magic->SetMagicCasting(casting);
    for (const stBattleDemoResult& result : script.listResult)
        magic->AddMagicResult(result);
    AddBattleMagic(magic);
    // Set before Execute, where a normal magic compares itself with the current one to choose its
    // countdowns.
    m_current = magic;
    // Cleared before SetRelevantBattler, which may already set it again for a normal magic with a
    // single result.
    m_finished = false;
    m_elapsed = 0;
    m_allowance = allowanceFor(casting.OperatorID, static_cast<int>(script.listResult.size()));
    magic->SetRelevantBattler();
    payCosts(casting);
    // Paying the costs can end or replace the demo, and then this magic must not be executed.
    if (m_current.get() != magic)
        return;

    CBattler* attacker = FindBattlerByID(casting.AttackerID);
    if (attacker)
        attacker->SetBattleAttackFinish(true);
    // These two skills open with a move of the caster, so Execute is not called here for them. A
    // normal magic that has not started neither runs nor counts as spent, which keeps the demo
    // open meanwhile. Without an attacker the magic executes at once.
    if (attacker && casting.OperatorID == staged::kLongCall)
        attacker->PlayAction(eActionMagicEx, 1, false);
    else if (attacker && casting.OperatorID == staged::kFromTheMiddle)
        attacker->DushTo(BattleField::GetBattleCenter() +
                         (attacker->isFriendly() ? Lorivane::CPOINT(-40, 110) : Lorivane::CPOINT(40, 60)));
    else
        return magic->Execute();
    attacker->setPreludeOf(magic);
}

void CBattleMagicControl::AddBattleMagic(CBattleMagic* magic)
{
    if (magic && std::ranges::count(m_magics, magic, &base::Weak<CBattleMagic>::get) == 0)
        m_magics.push_back(magic);
}

void CBattleMagicControl::DeleteAllBattleMagic()
{
    // Covers the scripts' magics, which are only listed. The loop below also reaches owned magics
    // that were made but not added, so one that is in both lists is released twice and Release has
    // to bear that.
    forEachMagic([](CBattleMagic& magic) { magic.Release(); });
    for (auto& magic : std::exchange(m_owned, {})) {
        magic->Release();
        magic->endLife();
        m_retired.push_back(std::move(magic));
    }
    m_magics.clear();
    m_newBattlers.clear();
    m_current = {};
    m_finished = false;
    m_elapsed = 0;
    m_allowance = kUsualAllowance;
    m_watchdog = -1;
}

// While it plays

void CBattleMagicControl::forEachMagic(auto visit) const
{
    // Goes by index and reads the size afresh each round, because a visit may append followers or
    // clear the list. A follower added during Run therefore gets its first Run in the same frame.
    for (size_t place = 0; place < m_magics.size(); ++place)
        if (CBattleMagic* magic = m_magics[place].get())
            visit(*magic);
}

bool CBattleMagicControl::allMagics(auto test) const
{
    return std::ranges::all_of(m_magics, [&](const auto& magic) { return !magic || test(*magic.get()); });
}

CBattleMagic* CBattleMagicControl::GetMainBattleMagic() const
{
    return m_current.get();
}

CBattler* CBattleMagicControl::GetDemoMagicSender() const
{
    return m_current ? m_current->GetSender() : nullptr;
}

int CBattleMagicControl::GetDemoMagicSenderID() const
{
    return m_current ? m_current->attackerIndex() : 0;
}

void CBattleMagicControl::SetAllMagicSenderNull()
{
    forEachMagic([](CBattleMagic& magic) { magic.ClearSender(); });
}

void CBattleMagicControl::Run(int now, int delta)
{
    m_retired.clear();
    m_elapsed += delta;
    // A negative watchdog is off. PrintLog sets it back to -1, so running out logs once rather
    // than every frame.
    if (m_watchdog >= 0 && (m_watchdog -= delta) < 0)
        PrintLog();
    forEachMagic([&](CBattleMagic& magic) { magic.Run(now, delta); });
    // Only a current magic of the normal kind raises the flag here; a demo led by another kind
    // relies on the conditions in IsCurrentDemoEnd.
    if (!m_current || m_current->GetAttackOrMagic() != CBattleMagic::kNormal ||
        !allMagics(std::mem_fn(&CBattleMagic::isSpent)))
        return;
    m_finished = true;
    if (CBattler* caster = GetDemoMagicSender(); caster && !isAtRest(caster) && !caster->IsMoving())
        caster->RunBack();
}

bool CBattleMagicControl::isAtRest(const CBattler* battler)
{
    // A missing battler counts as at rest, so a caster who is gone cannot hold up the end of a
    // demo.
    return !battler || battler->IsDisappear() || battler->IsGeneralDie() || battler->IsOnBattlePosition();
}

bool CBattleMagicControl::IsCurrentDemoEnd() const
{
    if (!m_current)
        return m_finished;
    switch (m_current->operation()) {
    case eSummonOperate:
    case eRecallOperate:
    case eRunawayOperate: return m_finished;
    case eAttackOperate:
    case eCatchOperate:
        // An attack or catch may also end without the flag: the caster is at rest, the magics are
        // spent and no first target is still on its way off the field.
        return m_finished || (isAtRest(GetDemoMagicSender()) && allMagics([](const CBattleMagic& magic) {
                                  const stBattleDemoResult* result = magic.GetMagicResult();
                                  return magic.isSpent() && !(result && isLeaving(FindBattlerByID(result->TargetID)));
                              }));
    default:
        // Other demos need the flag and a resting caster together, and their targets must have
        // finished with the results.
        return m_finished && isAtRest(GetDemoMagicSender()) &&
               allMagics([](const CBattleMagic& magic) { return magic.IsTargetFinishResult() && magic.isSpent(); });
    }
}

void CBattleMagicControl::SetMagicGeneNext()
{
    if (!m_current || m_current->IsAlreadyGeneResult())
        return;
    if (auto* normal = dynamic_cast<CBattleNormalMagic*>(m_current.get()))
        normal->GenerateMagic();
    else if (auto* attack = dynamic_cast<CBattleAttackMagic*>(m_current.get());
             attack->GetSpecialAttack() == eShenGuiLuanWu)
        attack->ContinueShenGuiList();
}

void CBattleMagicControl::GeneSpecialMagicResult(int index)
{
    for (const auto& listed : m_magics) {
        auto* magic = dynamic_cast<CBattleNormalMagic*>(listed.get());
        // The index is the place of a result counted from 1, as GenerateMagic assigns it. The
        // first match alone is applied.
        if (magic && staged::strikesByIllusions(magic->GetMagicOperateID()) && magic->GetSpecialMagicindex() == index)
            return magic->GenerateResult();
    }
}

void CBattleMagicControl::GeneAllResultQuickly()
{
    ProcessAttackBuffChange();
    // GetResultList returns a copy, so the loop and its shared results survive if applying one of
    // them ends the demo.
    for (const auto& result : m_current ? m_current->GetResultList() : CBattleMagic::Results()) {
        joinHits(*result);
        applyResult(*result, GetDemoMagicSenderID());
    }
}

void CBattleMagicControl::ProcessAttackBuffChange()
{
    if (const stBattleDemoAttack* casting = m_current ? m_current->GetMagicCasting() : nullptr)
        applyBuffs(casting->listBuff);
}

void CBattleMagicControl::PrintLog()
{
    m_watchdog = -1;
    forEachMagic([](const CBattleMagic& magic) { magic.PrintLog(); });
}
