#pragma once

#include "engine/anim/ani.h"
#include "engine/base/ref.h"

namespace Lorivane {

class EngineBase;

/// A weak hold on an animation under "/effect/", which fetches it again when the cache has let it go.
class EffectAni {
public:
    EffectAni() = default;
    /// Asks the cache for the pack.
    EffectAni(EngineBase* engine, const std::wstring& name, bool async);

    /// False when made without a name.
    explicit operator bool() const { return m_engine; }
    const std::wstring& path() const { return m_path; }

    /// The animation as it is; null when it is gone.
    XHardRef<XAni> peek() const { return m_ani.lock(); }
    /// With its pack read, or failed; null only when made without a name.
    XHardRef<XAni> CheckHardAni();

private:
    EngineBase* m_engine = nullptr;
    std::wstring m_path;
    XWeakRef<XAni> m_ani;
};

} // namespace Lorivane
