#pragma once

#include "game/scene/objects/npcs/npc.h"

/// Herbs, ore and the like. It glows while it can be gathered, and then cools down for a time that the role's data
/// remembers, so that leaving and coming back gains nothing.
class CFossickNpc : public CNpc {
public:
    bool SetAttribute(const stNpcData* data) override;
    void Run(int now, int delta) override;

    bool CanFossick() const override;
    bool IsCooling() const override { return m_coolsUntil.has_value(); }
    /// The glow, if it can be gathered; else that goes out.
    void AddEffect() override;
    bool IsGlowing() const { return static_cast<bool>(m_glow); }

    // The server's answers to a visit.
    void BeginFossick(int key);
    void FinishOneFossick(int result);

    void BeginCooling();
    /// A quest for points of that row has changed: one that cools down is ready again, any other stops glowing.
    void EndCoolingState(int baseId) override;

private:
    /// Until that time by `base::nowMs`; with none it is ready.
    void setCooling(std::optional<int64_t> until);

    kestal::gsp::npc::CCaiJiNpcConfig m_yield{};
    std::optional<int64_t> m_coolsUntil;
    EffectHandle m_glow;
};
