#pragma once

#include "engine/effect/effect.h"

#include <memory>
#include <vector>

namespace Lorivane {

class SebindManager;
struct QZFontEffectParam;

/// The one place where effects are made. They must not outlive the engine's other managers. GL thread only.
class EffectManager {
public:
    explicit EffectManager(EngineBase* engine);
    ~EffectManager();

    /// The path's first letters choose the kind: "ani" an animation, "par" a particle system, "geffect" or
    /// "character" a composite. The effect is not loaded yet. Null for any other path, and when the description of a
    /// particle system or a composite is missing or damaged.
    std::unique_ptr<Effect> CreateEffect(const std::wstring& path, bool loop);

    /// A particle effect that emits along the line between two points, for `life` seconds a pass, or without a break
    /// when that is negative.
    std::unique_ptr<Effect> CreateLinkedEffect(const std::wstring& path, CPOINT from, CPOINT to, float life);

    /// Plays `begin`, then `middle` as often as it takes to fill `totalTime` milliseconds, then `end`; any of them may
    /// be empty or fail. The list is playing already, or else not loaded and tells its listeners when it is. Null when
    /// it is plain at once that there is nothing to play.
    std::unique_ptr<Effect> CreateListEffect(const std::wstring& begin, const std::wstring& middle,
                                             const std::wstring& end, int totalTime, bool loop, bool async,
                                             bool noAudio);

    /// There are no font effects.
    std::unique_ptr<Effect> CreateFontEffect(int, const QZFontEffectParam&) { return nullptr; }

    SebindManager& sebindManager() { return *m_bindings; }

    /// For an effect that is still telling its listeners: it lives until the next `OnTick`.
    void deleteLater(std::unique_ptr<IEffect> effect) { m_discarded.push_back(std::move(effect)); }
    /// Once a frame.
    void OnTick();

private:
    std::unique_ptr<Effect> createComposite(const std::wstring& path);

    EngineBase* m_engine;
    std::unique_ptr<SebindManager> m_bindings;
    std::vector<std::unique_ptr<IEffect>> m_discarded;
    std::vector<std::wstring> m_openComposites; ///< Those being read, the outermost first.
    int m_nestedComposites = 0;                 ///< How many the outermost has asked for so far.
};

/// How listeners that know no engine reach `deleteLater`.
struct EffectGC {
    /// Null while there is no manager.
    static inline EffectManager* pEffectMan = nullptr;
};

} // namespace Lorivane
