/*
 * Loops one animation at a location and tells whether a point hits it. Drawing turns the engine's
 * tick into a share of the pass and that into a frame number, which hit testing reuses, so a pick
 * is judged by the frame chosen at the last draw. The animation is held only weakly, and drawing
 * fetches it again by path when it has gone.
 */
#include "engine/world/immovable_obj.h"

#include "engine/anim/ani_manager.h"
#include "engine/base/bounded.h"
#include "engine/base/milliseconds.h"
#include "engine/core/engine_base.h"
#include "engine/render/renderer.h"
#include "engine/world/sprite/ani_frame.h"

namespace Lorivane {

ImmovableObj::ImmovableObj(EngineBase* engine, const std::wstring& name, QZCOLOR color, float timeScale)
    : IImmovableObj(engine), m_path(name + L".xap"), m_color(color),
      m_ani(engine->GetAniManager()->GetAni(m_path, false)), m_passStart(engine->GetTick())
{
    if (const XHardRef<XAni> ani = m_ani.lock())
        m_period = toInt(ani->playOnceTime * timeScale);
}

float ImmovableObj::advance()
{
    const int now = GetEngineBase()->GetTick();
    // A late tick starts the new pass at 0 and drops the excess. Exactly at the period the old
    // pass still counts, so the result can be 1.
    if (elapsedBetween(m_passStart, now) > m_period)
        m_passStart = now;
    return m_period > 0 ? static_cast<float>(elapsedBetween(m_passStart, now)) / m_period : 0;
}

void ImmovableObj::RenderEntity(Canvas* canvas)
{
    EngineBase& engine = *GetEngineBase();
    const float progress = advance();
    XHardRef<XAni> ani = m_ani.lock();
    if (!ani || ani->state == XAni::PackLoading) {
        m_ani = engine.GetAniManager()->GetAni(m_path, false);
        ani = m_ani.lock();
    }
    if (!ani)
        return;

    // With 8 frames, progress 0.5 gives frame 4, while 1 would give 8 and is cut to 7. The outer
    // bound turns the -1 of an animation without frames into 0.
    m_frame = std::max(std::min(toInt(progress * ani->frameCount), ani->frameCount - 1), 0);
    if (!ani->TestDir(GetDirection()) || ani->state == XAni::Failed || ani->state == XAni::FirstPictureReady)
        return;
    engine.GetAniManager()->SyncLoadAni(ani);
    ani->lastUsed = engine.GetTick();
    drawAniFrame(*this, *ani,
                 {.direction = GetDirection(),
                  .frame = m_frame,
                  .location = GetLocation(),
                  .scale = engine.GetWorldScale(),
                  .blend = ani->blendMode(),
                  .color = m_color},
                 canvas);
}

bool ImmovableObj::TestPoint(CPOINT point, int tolerance, float alpha)
{
    if (isHitEverywhere() || TestTitleAlpha(point, tolerance))
        return true;
    const XHardRef<XAni> ani = m_ani.lock();
    return ani && ani->TestDir(GetDirection()) &&
           ani->TestPoint(GetDirection(), m_frame, point - GetLocation(), GetMouseTestMode(),
                          GetEngineBase()->GetRenderer(), tolerance, alpha);
}

CPOINT ImmovableObj::GetTitleLocation() const
{
    const XHardRef<XAni> ani = m_ani.lock();
    return GetLocation() + CPOINT(0, ani ? ani->relBox.top : 0);
}

} // namespace Lorivane
