#pragma once

#include <map>
#include <memory>
#include <string>
#include <unordered_set>
#include <vector>

namespace Lorivane {

class Effect;
class EffectManager;
class IEffect;

/// The effects that the engine keeps for the game outside the world; `IEngine` describes the operations.
/// Effects that aren't these are ignored.
class ScreenEffects {
public:
    explicit ScreenEffects(EffectManager& manager);
    ~ScreenEffects();

    IEffect* create(const std::wstring& name, bool async);
    void draw(IEffect* effect);
    void release(IEffect* effect);
    /// Deletes those that have been released, then advances the others, oldest first.
    void update(unsigned delta);

    void hold(const std::wstring& name);
    void letGo(const std::wstring& name);

private:
    using Effects = std::vector<std::unique_ptr<Effect>>;

    EffectManager& m_manager;
    Effects m_playing; ///< A released one leaves a null until the next update, which may be walking the list.
    std::unordered_set<const IEffect*> m_unreleased; ///< Tells whether a pointer from the game is still good.
    Effects m_released;
    std::map<std::wstring, std::unique_ptr<Effect>> m_held;
};

} // namespace Lorivane
