/*
 * Follows an effect from its registration to the crack it leaves, in two lists. AddBattleEffect
 * enters it in m_causes and listens to it; at its end RemoveBattleEffect takes the entry out, lets
 * leavePrint put a crack into m_prints, then removes the effect. The round update ages the cracks.
 * Entries drop out of their list before an effect is removed on purpose, so that a late notice
 * finds nothing to act on.
 */
#include "game/battle/demo/magic/prints.h"

#include "game/battle/demo/magic/staged_skills.h"
#include "game/battle/field/world_effects.h"

#include <algorithm>
#include <utility>

std::wstring effectForSide(std::wstring name, bool byFriend)
{
    // Without the "3d" prefix, an underscore marks a name drawn per side: "a_" becomes "a_3" for a
    // friend and "a_1" for an enemy, while "a" stays. With the prefix, a friend's name that has an
    // "A" anywhere gets its last letter replaced by "B".
    if (!name.starts_with(L"3d"))
        return name.find(L'_') == name.npos ? name : name + (byFriend ? L"3" : L"1");
    if (byFriend && name.find(L'A') != name.npos)
        name.back() = L'B';
    return name;
}

void BattlePrints::AddBattleEffect(Lorivane::IEffect* effect, int magic, bool byFriend)
{
    if (!effect)
        return;
    // Forgetting it first keeps one entry and one listener for an effect that is added twice.
    OnDeleteEffect(effect);
    effect->AddNotify(this);
    m_causes.push_back({effect, magic, byFriend});
}

void BattlePrints::RemoveBattleEffect(Lorivane::IEffect* effect)
{
    const auto found = std::ranges::find(m_causes, effect, [](const Cause& cause) { return cause.effect.get(); });
    if (!effect || found == m_causes.end())
        return;
    // A copy, because OnDeleteEffect erases the entry that `found` points to. The crack is laid
    // before the removal, as it needs the effect's location.
    Cause cause = *found;
    OnDeleteEffect(effect);
    leavePrint(cause);
    battle_ground::remove(cause.effect);
}

void BattlePrints::leavePrint(const Cause& cause)
{
    constexpr int kRounds = 3, kFlatPrintLift = 200;
    constexpr int kDragonMagic = 321, kDragonCrackMagic = 13032;

    const std::wstring& crack = magicRow(cause.magic == kDragonMagic ? kDragonCrackMagic : cause.magic).crack;
    const Lorivane::CPOINT point = cause.effect->GetLocation();
    const auto same = std::ranges::find_if(m_prints, [&](const Print& print) {
        return print.effect && print.magic == cause.magic && print.causedAt == point;
    });
    // The same magic at the same point renews its crack to three rounds instead of laying a second
    // one on top.
    if (same != m_prints.end()) {
        same->roundsLeft = kRounds;
    } else if (!crack.empty()) {
        // A flat crack is laid 200 higher than its cause. The print still stores the unshifted
        // point, which the search above compares.
        const Lorivane::CPOINT lift(0, crack.find(L"3d") == crack.npos ? kFlatPrintLift : 0);
        m_prints.push_back(
            {battle_ground::lay(effectForSide(crack, cause.byFriend), Lorivane::QZEL_BATTLE_LOW, point - lift),
             cause.magic, point, kRounds});
    }
}

void BattlePrints::UpdateBattleEffectPrintLife()
{
    // A crack laid with 3 survives two calls and goes at the third.
    for (Print& print : m_prints)
        if (--print.roundsLeft <= 0)
            battle_ground::remove(print.effect);
    std::erase_if(m_prints, [](const Print& print) { return !print.effect; });
}

void BattlePrints::DeleteAllBattleEffectPrint()
{
    for (Cause& cause : std::exchange(m_causes, {})) {
        if (cause.effect)
            cause.effect->RemoveNotify(this);
        battle_ground::remove(cause.effect);
    }
    for (Print& print : std::exchange(m_prints, {}))
        battle_ground::remove(print.effect);
}

void BattlePrints::OnDeleteEffect(Lorivane::IEffect* effect)
{
    if (effect)
        effect->RemoveNotify(this);
    std::erase_if(m_causes, [effect](const Cause& cause) { return !cause.effect || cause.effect.get() == effect; });
}

void BattlePrints::OnDeletePrintEffect(Lorivane::IEffect* effect)
{
    std::erase_if(m_prints, [effect](const Print& print) { return print.effect.get() == effect; });
}

void BattlePrints::ClearAllWorldEffectOnChangeMap()
{
    // This ends even if the last handle is empty, since OnDeleteEffect also erases entries without
    // an effect.
    while (!m_causes.empty())
        OnDeleteEffect(m_causes.back().effect.get());
    m_prints.clear();
}
