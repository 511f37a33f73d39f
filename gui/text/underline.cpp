#include "gui/text/underline.h"

namespace gui {

// The font's underscore has the right place and weight, and shares the text's texture. Its ends are soft, so it is
// stretched far beyond the text and cut.
void drawUnderline(const CEGUI::Font& font, CEGUI::GeometryBuffer& buffer, const Vector2f& position, float width,
                   const Rectf* clip, const ColourRect& colours)
{
    const CEGUI::FontGlyph* stroke = font.getGlyphData('_');
    if (!stroke)
        return;
    const Rectf under(position, Sizef(width, 2 * font.getFontHeight()));
    const Rectf visible = clip ? under.getIntersection(*clip) : under;
    const Rectf stretched(position + Vector2f(-width, font.getBaseline()), Sizef(3 * width, stroke->getHeight(1)));
    stroke->getImage()->render(buffer, stretched, &visible, colours);
}

} // namespace gui
