/*
 * Draws an entity's body and then its title, and works out the title's box on the map for the
 * canvas and for hit tests. A title number of 0 yields no manager, which ends drawing and testing
 * early.
 */
#include "engine/world/sprite/entity.h"

#include "engine/core/engine_base.h"

namespace Lorivane {

bool EntitativeObj::Render(Canvas* canvas)
{
    if (m_visible && m_entityVisible)
        RenderEntity(canvas);
    if (m_visible && m_titleVisible)
        RenderTitle(canvas);
    return true;
}

CRECT EntitativeObj::titleRect() const
{
    // At location (100, 50) a title of 40 by 10 covers (80, 40) to (120, 50) when above, and (80,
    // 50) to (120, 60) when below.
    const auto [width, height] = m_title.size;
    return CRECT(0, 0, width, height) + (GetTitleLocation() - CPOINT(width / 2, isTitleAbove() ? height : 0));
}

EntitativeTitleManager* EntitativeObj::titleManager() const
{
    return m_title.id != 0 ? GetEngineBase()->GetEntitativeTitleManager() : nullptr;
}

void EntitativeObj::RenderTitle(Canvas* canvas)
{
    EntitativeTitleManager* titles = titleManager();
    if (!titles)
        return;
    const CRECT view = GetEngineBase()->GetViewport();
    CPOINT onScreen = GetTitleLocation() - CPOINT(view.left, view.top);
    titles->RenderTitle(m_title.id, onScreen *= GetEngineBase()->GetWorldScale());
    if (canvas)
        canvas->elements.push_back({this, titleRect()});
}

bool EntitativeObj::TestTitleAlpha(CPOINT point, int tolerance) const
{
    const EntitativeTitleManager* titles = titleManager();
    if (!titles)
        return false;
    const CRECT rect = titleRect();
    // The manager is only asked about points within the box, here taken one pixel larger at the
    // right and bottom.
    return CRECT(rect.left, rect.top, rect.right + 1, rect.bottom + 1).PtInRect(point) &&
           titles->TestTitle(m_title.id, point, tolerance);
}

} // namespace Lorivane
