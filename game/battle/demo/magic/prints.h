#pragma once

#include "engine/effect/effect_handle.h"

#include <string>
#include <vector>

/// Of an effect that is drawn once for each side, the one for that caster.
std::wstring effectForSide(std::wstring name, bool byFriend);

/// World effects of magics, and the cracks that they leave in the ground for three rounds.
class BattlePrints : private Lorivane::IEffectNotify {
public:
    ~BattlePrints() override { DeleteAllBattleEffectPrint(); }

    /// The looping `effect` is removed after its first pass, and leaves the crack of that row of the magics.
    void AddBattleEffect(Lorivane::IEffect* effect, int magic, bool byFriend);
    void RemoveBattleEffect(Lorivane::IEffect* effect);
    /// Once a round.
    void UpdateBattleEffectPrintLife();
    void DeleteAllBattleEffectPrint();

    // What the world deletes is forgotten by itself; these forget it sooner, and leave it where it is.
    void OnDeleteEffect(Lorivane::IEffect* effect);
    void OnDeletePrintEffect(Lorivane::IEffect* effect);
    void ClearAllWorldEffectOnChangeMap();

private:
    struct Cause {
        Lorivane::EffectHandle effect;
        int magic;
        bool byFriend;
    };

    struct Print {
        Lorivane::EffectHandle effect;
        int magic;
        Lorivane::CPOINT causedAt;
        int roundsLeft;
    };

    void OnEnd(Lorivane::IEffect* effect) override { RemoveBattleEffect(effect); }
    void leavePrint(const Cause& cause);

    std::vector<Cause> m_causes;
    std::vector<Print> m_prints;
};
