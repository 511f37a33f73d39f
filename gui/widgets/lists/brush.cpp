/*
 * Draws a bar from three pictures side by side, of which the ends keep their own width and the
 * middle fills the rest.
 */
#include "gui/widgets/lists/brush.h"

#include "gui/widgets/painter.h"

namespace gui {

void Brush::draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf& clip) const
{
    const CEGUI::Image* parts[] = {findImage(imageset, left), findImage(imageset, middle), findImage(imageset, right)};
    if (!parts[0] || !parts[1] || !parts[2])
        return;
    // For an area from 10 to 110 and ends 12 wide, the edges are 10, 22, 98 and 110.
    const float edges[] = {area.left(), area.left() + parts[0]->getRenderedSize().d_width,
                           area.right() - parts[2]->getRenderedSize().d_width, area.right()};
    for (size_t i = 0; i < std::size(parts); ++i)
        parts[i]->render(buffer, Rectf(edges[i], area.top(), edges[i + 1], area.bottom()), &clip,
                         faded(Colour(kOpaqueWhite), alpha));
}

} // namespace gui
