/*
 * Measures and draws the text of a list's item, and keeps count of the items that flash. Measuring
 * and drawing share one parsed text, which is made when first needed and again after the library
 * has declared it invalid. The padding that getPixelSize adds to the height is the one that
 * drawText leaves above the text.
 */
#include "gui/widgets/lists/list_item.h"

#include "gui/text/markup.h"
#include "gui/widgets/lists/brush.h"
#include "gui/widgets/painter.h"
#include "gui/window/window_extras.h"

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

constexpr float kPadding = 8; // above the text, and below it
constexpr float kLeastBrushHeight = 29;

template <class List>
bool holds(const Window* owner, const CEGUI::ListboxItem& item)
{
    const auto* list = dynamic_cast<const List*>(owner);
    return list && list->isListboxItemInList(&item);
}

} // namespace

void ListboxTextItem::StartFlash()
{
    // The count goes up once per item, however often this is called; otherwise one StopFlash could
    // not undo it.
    if (!std::exchange(m_flashing, true))
        ++s_flashingItems;
}

void ListboxTextItem::StopFlash()
{
    if (std::exchange(m_flashing, false))
        --s_flashingItems;
    m_flashTime = 0;
}

bool ListboxTextItem::Updata(float elapsed)
{
    if (m_flashing)
        m_flashTime += elapsed;
    return m_flashing;
}

const CEGUI::RenderedString& ListboxTextItem::renderedText() const
{
    if (!std::exchange(d_renderedStringValid, true)) {
        auto& parser = d_textParsingEnabled ? markupParser() : plainTextParser();
        d_renderedString = parser.parse(getTextVisual(), getFont(), &d_textCols);
    }
    return d_renderedString;
}

Sizef ListboxTextItem::getPixelSize() const
{
    if (!getFont())
        return {0, 0};
    const CEGUI::RenderedString& text = renderedText();
    // A text 20 high gives an item 36 high.
    return {text.getHorizontalExtent(d_owner), text.getVerticalExtent(d_owner) + 2 * kPadding};
}

void ListboxTextItem::draw(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const
{
    if (d_selected || m_mouseOn) {
        // Reaches 3 to the left and 1 to the right of the item. One from 100 to 120 gets a brush
        // down to 129, the least height.
        const Rectf brush(area.left() - 3, area.top(), area.right() + 1,
                          std::max(area.top() + kLeastBrushHeight, area.bottom()));
        // The clip grows too, or it would cut off what the brush has beyond the item.
        kSelectionBrush.draw(buffer, brush, alpha,
                             clip ? Rectf(clip->left() - 3, clip->top(), clip->right() + 1, clip->bottom() + 1) : area);
    }
    drawText(buffer, area, alpha, clip);
}

void ListboxTextItem::drawText(CEGUI::GeometryBuffer& buffer, const Rectf& area, float alpha, const Rectf* clip) const
{
    const CEGUI::Font* font = getFont();
    if (!font)
        return;
    Vector2f origin = area.getPosition();
    // A text 80 wide in an area of 200 moves by 60 when centred, and by 80 when shifted by its own
    // width. Any other format leaves it at the left.
    if (m_format == Centred)
        origin.d_x += (area.getWidth() - getPixelSize().d_width) / 2;
    else if (m_format == ShiftedByOwnWidth)
        origin.d_x += getPixelSize().d_width;
    // With a line spacing of 24 and a font height of 20, the text starts 8 + 2 below the top.
    origin.d_y += kPadding + std::round((font->getLineSpacing() - font->getFontHeight()) / 2);
    drawLines(renderedText(), d_owner, buffer, origin, faded(Colour(kOpaqueWhite), alpha), clip);
}

bool isInList(const CEGUI::ListboxItem& item)
{
    // The library leaves an item that outlives its list with the address of that.
    const Window* owner = item.getOwnerWindow();
    // The address has to be checked before the casts, which read the object. As a new window may
    // lie at an old address, the list is then asked for the item itself.
    return isWindow(owner) && (holds<CEGUI::Listbox>(owner, item) || holds<CEGUI::MultiColumnList>(owner, item));
}

} // namespace gui
