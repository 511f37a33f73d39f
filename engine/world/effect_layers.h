#pragma once

#include "engine/effect/effect.h"
#include "engine/effect/effect_wait.h"
#include "engine/world/owned_list.h"

#include <array>
#include <optional>

namespace Lorivane {

/// The effects that the game has put into the world.
class EffectLayers {
public:
    ~EffectLayers() { clear(); }

    /// Loads the effect, which may be null, and plays it once it is there. Null when that can't be.
    EffectHandle add(std::unique_ptr<Effect> effect, QZEFFECT_LAYER layer, bool async);
    void remove(IEffect* effect);
    /// Stops and deletes all.
    void clear();
    /// Deletes those that were removed, or failed to load.
    void sweep();

    /// Those that finish are deleted.
    void update(QZEFFECT_LAYER first, QZEFFECT_LAYER last, int milliseconds);
    void render(QZEFFECT_LAYER layer) const;

    void forEach(auto visit) const
    {
        for (const auto& layer : m_layers)
            layer.forEach([&](const Entry& entry) { visit(*entry.effect); });
    }

private:
    struct Entry {
        std::unique_ptr<Effect> effect;
        std::optional<EffectWait> wait;
        bool live = false;
    };

    static void retire(OwnedList<Entry>& layer, Entry& entry);

    std::array<OwnedList<Entry>, QZEL_BATTLE_HEIGHT + 1> m_layers;
};

} // namespace Lorivane
