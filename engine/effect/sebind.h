#pragma once

#include "engine/base/ref.h"
#include "engine/effect/effect_clip.h"

#include <map>

namespace Lorivane {

/// Moves an effect in step with a sprite's animation: a clip for each direction and action.
class Sebind {
public:
    /// Always answers 1; what cannot be used is left out.
    int Load(const XMLIO::CINode& root, int flags);

    /// Null when there is none.
    EffectClip* GetActionClip(QZDIRECTION direction, std::wstring_view action);

    /// Places and updates `effect`. Answers 0, and leaves it alone, when there is no clip; otherwise 1.
    int Update(QZDIRECTION direction, std::wstring_view action, float frame, FPOINT origin, Effect* effect,
               unsigned delta);

    /// The same for whatever `sprite` is doing. A template, because sprites are built on effects.
    template <class Sprite>
    int Update(Sprite* sprite, Effect* effect, unsigned delta)
    {
        const std::wstring& action = sprite->GetCurActionName();
        const auto update = [&](std::wstring_view name) {
            return Update(sprite->GetDirection(), name, sprite->GetCurrentFrame(), sprite->GetLocation(), effect,
                          delta);
        };
        return action.empty() ? update(sprite->GetDefaultAction()) : update(action);
    }

private:
    std::array<std::map<std::wstring, EffectClip, std::less<>>, kDirectionCount> m_clips;
};

class SebindManager {
public:
    explicit SebindManager(EngineBase* engine) : m_engine(engine) {}

    /// Reads the file the first time. Empty when it is missing or damaged.
    XHardRef<Sebind> GetSebind(const std::wstring& path);
    /// Drops the bindings that nobody else holds. Files that failed stay known as such.
    void ClearUnuseSebind();

private:
    EngineBase* m_engine;
    std::map<std::wstring, XHardRef<Sebind>> m_bindings;
};

} // namespace Lorivane
