/*
 * Turns an effect's name into a pack path and its weak reference into a hard one, reading the pack
 * on the spot if need be.
 */
#include "engine/anim/effect_ani.h"

#include "engine/anim/ani_manager.h"
#include "engine/core/engine_base.h"

namespace Lorivane {

EffectAni::EffectAni(EngineBase* engine, const std::wstring& name, bool async)
    : m_engine(engine), m_path(L"/effect/" + name + L".xap"), m_ani(engine->GetAniManager()->GetAni(m_path, async))
{
}

XHardRef<XAni> EffectAni::CheckHardAni()
{
    XHardRef<XAni> ani = peek();
    // A failed animation is returned as it is.
    if (m_engine && (!ani || ani->state == XAni::PackLoading)) {
        m_ani = m_engine->GetAniManager()->GetAni(m_path, false);
        ani = peek();
    }
    return ani;
}

} // namespace Lorivane
