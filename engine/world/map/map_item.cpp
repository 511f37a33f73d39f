/*
 * Draws the single pictures and effects of a map. A PicEle outside the view is skipped; otherwise
 * toScreen and colorInPass prepare it for the renderer. A MapEffect passes drawing and time on to
 * the Effect it owns, which is started and stopped through Streamed.
 */
#include "engine/world/map/map_item.h"

#include "engine/base/bounded.h"
#include "engine/core/config_manager.h"
#include "engine/core/engine_base.h"
#include "engine/effect/effect.h"
#include "engine/render/renderer.h"
#include "engine/world/map/map_picture.h"

namespace Lorivane {

FRECT toScreen(const EngineBase& engine, const FRECT& onMap)
{
    const CRECT view = engine.GetViewport();
    const float scale = engine.GetWorldScale();
    // The view's corner is taken off before scaling: with the view's left at 100 and a scale of 2,
    // x = 150 lands at 100.
    return {(onMap.left - view.left) * scale, (onMap.top - view.top) * scale, (onMap.right - view.left) * scale,
            (onMap.bottom - view.top) * scale};
}

QZCOLOR MapItem::colorInPass(QZCOLOR color, bool mid) const
{
    return mid ? color.withAlpha(toInt(color.a() * GetEngineBase()->GetConfigManager()->GetMaskAlpha())) : color;
}

bool PicEle::Render(Canvas*, bool mid)
{
    EngineBase& engine = *GetEngineBase();
    const FRECT view = engine.GetViewport();
    // A picture that merely touches the view's edge counts as outside. The answer is still true,
    // since nothing visible was left out.
    if (m_rect.right <= view.left || m_rect.left >= view.right || m_rect.bottom <= view.top ||
        m_rect.top >= view.bottom)
        return true;

    const FRECT rect = toScreen(engine, m_rect);
    Corners colors = m_colors;
    for (QZCOLOR& color : colors)
        color = colorInPass(color, mid);
    return engine.GetRenderer()->LazyDrawPicture(
        {.handle = m_picture.handle(), .pRect = &rect, .pColor = colors.data(), .colorCount = 4});
}

// The base class reads the engine from `effect` before the member takes it over, so `effect` must
// not be null.
MapEffect::MapEffect(std::unique_ptr<Effect> effect)
    : MapItem(effect->GetEngineBase(), Kind::Effect), m_effect(std::move(effect))
{
}

MapEffect::~MapEffect() = default;

void MapEffect::animate(int milliseconds)
{
    m_effect->Update(milliseconds);
}

bool MapEffect::Render(Canvas* canvas, bool)
{
    return m_effect->GetPlayState() != QZEPS_NOT_LOADED && m_effect->Render(canvas);
}

void MapEffect::load(bool async)
{
    if (m_effect->AssureResource(async) == Readiness::Ready)
        m_effect->Play();
}

void MapEffect::unload()
{
    m_effect->Stop();
    m_effect->Release();
}

} // namespace Lorivane
