/*
 * Gives lists of self-drawn entries their common frame: the areas of the look, the scroll bar and
 * the events, while derived classes supply sizes and drawing. contentTop turns the bar's position
 * into the place of the first entry. The bar is set up again before the entries are drawn and,
 * with clamping, when the contents or the size change. Caption parses an entry's text on demand
 * and keeps the result.
 */
#include "gui/widgets/columns/column.h"

#include "gui/text/markup.h"

namespace gui {
namespace {

constexpr char kColumnBar[] = "__auto_vscrollbar__";

} // namespace

Column::Column(const String& type, const String& name, const char* eventNamespace)
    : Extended(type, name), m_eventNamespace(eventNamespace)
{
}

Scrollbar* Column::getVertScrollbar() const
{
    // getChild throws for an unknown name, so isChild is asked first.
    return isChild(kColumnBar) ? dynamic_cast<Scrollbar*>(getChild(kColumnBar)) : nullptr;
}

Rectf Column::getListRenderArea() const
{
    if (getLookNFeel().empty())
        return {0, 0, 0, 0};
    const Painter painter(const_cast<Column&>(*this));
    const Rectf whole = painter.area("ItemRenderingArea");
    const Scrollbar* bar = getVertScrollbar();
    return bar && bar->isVisible() ? painter.areaOr("ItemRenderingAreaVScroll", whole) : whole;
}

void Column::initialiseComponents()
{
    if (Scrollbar* bar = getVertScrollbar()) {
        bar->hide();
        bar->subscribeEvent(Scrollbar::EventScrollPositionChanged, [this](const EventArgs&) {
            invalidate();
            return true;
        });
    }
    configureScrollbars(true);
    performChildWindowLayout();
}

void Column::draw(const Painter& painter)
{
    painter.enabledOrDisabled();
    // Must come before the entries are drawn, because their place depends on the bar's position.
    configureScrollbars(false);
    drawItemList(painter, getListRenderArea());
}

float Column::contentTop() const
{
    const Scrollbar* bar = getVertScrollbar();
    // An area that starts at 10 and a position of 30 put the first entry at -20, above the visible
    // part.
    return getListRenderArea().top() - (bar ? bar->getScrollPosition() : 0);
}

void Column::tell(const String& event, WindowEventArgs&& args)
{
    invalidate();
    fireEvent(event, args, m_eventNamespace);
}

void Column::onListContentsChanged()
{
    configureScrollbars(true);
    tell(EventListContentsChanged, WindowEventArgs(this));
}

void Column::onSized(CEGUI::ElementEventArgs& e)
{
    Extended::onSized(e);
    configureScrollbars(true);
}

void Column::onMouseWheel(MouseEventArgs& e)
{
    Extended::onMouseWheel(e);
    // A wheel change of 1 with a step of 20 goes from 50 to 30.
    if (Scrollbar* bar = getVertScrollbar(); bar && bar->isVisible())
        bar->setScrollPosition(bar->getScrollPosition() - e.wheelChange * bar->getStepSize());
    ++e.handled;
}

const CEGUI::Font* Caption::getFont() const
{
    if (m_font)
        return m_font;
    return m_list && !m_isInGroup ? m_list->getFont()
                                  : CEGUI::System::getSingleton().getDefaultGUIContext().getDefaultFont();
}

const CEGUI::RenderedString& Caption::rendered() const
{
    // change() clears m_parsedWith, so a new text or outline is parsed at the next use; so is the
    // same text once getFont gives another font.
    if (const CEGUI::Font* font = getFont(); std::exchange(m_parsedWith, font) != font) {
        const String outline =
            m_outline.getARGB() ? "[border='" + CEGUI::PropertyHelper<Colour>::toString(m_outline) + "']" : "";
        m_rendered = font ? markupParser().parse(outline + m_text, font, nullptr) : CEGUI::RenderedString();
    }
    return m_rendered;
}

Sizef Caption::getPixelSize() const
{
    return getFont() ? Sizef(rendered().getHorizontalExtent(m_list), rendered().getVerticalExtent(m_list))
                     : Sizef(0, 0);
}

} // namespace gui
