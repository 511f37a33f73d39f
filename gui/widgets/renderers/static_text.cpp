/*
 * Lays out a window's text, fits scroll bars to it and draws it. The layout is kept in
 * m_formatted; whatever changes the text, font, alignment or style drops it through
 * invalidateFormatting(), and updateFormatting() makes it anew when render() or textExtent() next
 * needs it. That same step shows or hides the bars, since they change the room for the text.
 * textOrigin() reads the finished layout and the bars, so it may only be called after
 * updateFormatting().
 */
#include "gui/widgets/renderers/static_text.h"

#include "gui/resources/old_formats.h"
#include "gui/widgets/painter.h"
#include "gui/widgets/widget_property.h"
#include "gui/window/window_extras.h"

#include <CEGUI/CentredRenderedString.h>
#include <CEGUI/JustifiedRenderedString.h>
#include <CEGUI/LeftAlignedRenderedString.h>
#include <CEGUI/RenderedStringWordWrapper.h>
#include <CEGUI/RightAlignedRenderedString.h>

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

using Horizontal = CEGUI::FalagardXMLHelper<CEGUI::HorizontalTextFormatting>;
using Vertical = CEGUI::FalagardXMLHelper<CEGUI::VerticalTextFormatting>;
using Formatted = std::unique_ptr<CEGUI::FormattedRenderedString>;

constexpr CEGUI::argb_t kDefaultText = 0xFF6EE6FF, kDefaultBorder = 0xFF003454;
constexpr CEGUI::argb_t kTitleText = 0xFF132842, kTitleBorder = 0xFFA6E3FF;
constexpr char kTitleFont[] = "hkhb-14";
constexpr CEGUI::Event::Group kFirstToHear = 0; // the other subscribers may ask for the text's extent

template <class Aligned>
Formatted aligned(const CEGUI::RenderedString& text, bool wraps)
{
    // The wrapper breaks the text into lines and aligns each with the same class that serves
    // unwrapped text.
    if (wraps)
        return std::make_unique<CEGUI::RenderedStringWordWrapper<Aligned>>(text);
    return std::make_unique<Aligned>(text);
}

Formatted formatterFor(CEGUI::HorizontalTextFormatting formatting, const CEGUI::RenderedString& text)
{
    using namespace CEGUI;
    // Relies on the order of the library's enumeration, where the wrapping kinds come last,
    // beginning with the left aligned one.
    const bool wraps = formatting >= HTF_WORDWRAP_LEFT_ALIGNED;
    switch (formatting) {
    case HTF_RIGHT_ALIGNED:
    case HTF_WORDWRAP_RIGHT_ALIGNED: return aligned<RightAlignedRenderedString>(text, wraps);
    case HTF_CENTRE_ALIGNED:
    case HTF_WORDWRAP_CENTRE_ALIGNED: return aligned<CentredRenderedString>(text, wraps);
    case HTF_JUSTIFIED:
    case HTF_WORDWRAP_JUSTIFIED: return aligned<JustifiedRenderedString>(text, wraps);
    // Takes both left aligned kinds; the flag tells them apart.
    default: return aligned<LeftAlignedRenderedString>(text, wraps);
    }
}

} // namespace

FalagardStaticText::FalagardStaticText(const String& type)
    : FalagardStatic(type), m_textColours(Colour(kDefaultText)), m_borderColour(kDefaultBorder)
{
    using Text = FalagardStaticText;
    // Makes the property for either bar; the pointer to member says which.
    const auto bar = [](const char* name, Bar Text::*member) {
        return WidgetProperty<Text>(
            name, "False", [member](Text& text) { return (text.*member).isAllowed; },
            [member](Text& text, bool on) {
                (text.*member).isAllowed = on;
                // The bar itself comes or goes only at the next layout, in Bar::fit().
                text.invalidateFormatting();
            },
            "Whether a scroll bar comes when the text doesn't fit.");
    };
    // Reading one of these lays the text out if need be, so the value is never that of an outdated
    // layout. Writing does nothing.
    const auto extent = [](const char* name, float Sizef::*side) {
        return WidgetProperty<Text>(
            name, "0", [side](Text& text) { return text.textExtent().*side; }, [](Text&, float) {},
            "The pixels that the text takes. It can only be read.");
    };
    static WidgetProperty<Text> properties[] = {
        {"TextColours", "tl:FF6EE6FF tr:FF6EE6FF bl:FF6EE6FF br:FF6EE6FF", &Text::m_textColours, &Text::setTextColours,
         "The colours of the text's four corners."},
        {"HorzFormatting", "LeftAligned", [](Text& text) { return Horizontal::toString(text.m_horizontal); },
         &Text::setHorizontalFormatting, "How the lines are aligned, and whether they wrap."},
        {"VertFormatting", "CentreAligned", [](Text& text) { return Vertical::toString(text.m_vertical); },
         &Text::setVerticalFormatting, "Where the text stands between top and bottom."},
        bar("VertScrollbar", &Text::m_verticalBar),
        bar("HorzScrollbar", &Text::m_horizontalBar),
        {"BorderEnable", "False", &Text::m_hasBorder, &Text::SetBorderEnable, "Whether the text has an outline."},
        {"BorderColour", "FF543100", &Text::m_borderColour, &Text::SetBorderColour, "The colour of the outline."},
        {"DefaultColourEnable", "False", &Text::m_hasDefaultColour, &Text::SetDefaultColorEnable,
         "Whether the text has the skin's usual colour."},
        {"DefaultBorderEnable", "False", &Text::m_hasDefaultBorder, &Text::SetDefaultBorderEnable,
         "Whether the text has the skin's usual outline."},
        {"Title", "False", &Text::m_isTitle, &Text::SetTitleEnable, "Whether the text has the style of a title."},
    };
    static WidgetProperty<Text> extents[] = {extent("HorzExtent", &Sizef::d_width),
                                             extent("VertExtent", &Sizef::d_height)};
    for (auto& property : properties)
        registerProperty(&property);
    // The flag keeps these out of the XML that the library writes, as a measured size is no
    // setting.
    for (auto& property : extents)
        registerProperty(&property, true);
}

// unique_ptr needs the complete type of the formatted text to delete it, and it is known here.
FalagardStaticText::~FalagardStaticText() = default;

void FalagardStaticText::onLookNFeelAssigned()
{
    // Fills m_subscriptions in order: three text events, the wheel and up to two bars, six in all.
    // The array has just that size, so another subscription here needs a larger one.
    auto next = m_subscriptions.begin();
    for (const String* event : {&Window::EventTextChanged, &Window::EventFontChanged, &Window::EventTextParsingChanged})
        *next++ = d_window->subscribeEvent(*event, kFirstToHear, CEGUI::Event::Subscriber([this](const EventArgs&) {
            invalidateFormatting();
            return false;
        }));
    *next++ = d_window->subscribeEvent(Window::EventMouseWheel, [this](const EventArgs& e) {
        // The wheel moves the vertical bar if it shows, otherwise the horizontal one. With a step
        // of 12, a wheel change of 1 takes position 40 to 28.
        const Bar& bar = m_verticalBar.isShown() ? m_verticalBar : m_horizontalBar;
        if (bar.isShown())
            bar.window->setScrollPosition(bar.window->getScrollPosition() -
                                          bar.window->getStepSize() *
                                              static_cast<const MouseEventArgs&>(e).wheelChange);
        // Without a bar the wheel counts as unhandled, so a plain label doesn't claim it.
        return bar.isShown();
    });

    for (auto [bar, name] :
         {std::pair(&m_verticalBar, "__auto_vscrollbar__"), {&m_horizontalBar, "__auto_hscrollbar__"}}) {
        // getChild() throws for an unknown name, hence the question first. A child of another type
        // leaves the pointer null, and the bar is then treated as absent.
        bar->window = d_window->isChild(name) ? dynamic_cast<CEGUI::Scrollbar*>(d_window->getChild(name)) : nullptr;
        if (!bar->window)
            continue;
        // Hidden until a layout finds that the text doesn't fit.
        bar->window->hide();
        *next++ = bar->window->subscribeEvent(CEGUI::Scrollbar::EventScrollPositionChanged, [this](const EventArgs&) {
            // Scrolling changes only where the text is drawn, which textOrigin() works out each
            // time, so the layout can stay.
            d_window->invalidate();
            return true;
        });
    }
}

void FalagardStaticText::onLookNFeelUnassigned()
{
    // The handlers hold a pointer to this renderer and use the bars, so they go before the
    // pointers to the bars do.
    for (auto& subscription : m_subscriptions)
        subscription.disconnect();
    m_verticalBar.window = m_horizontalBar.window = nullptr;
    m_formatted.reset();
}

void FalagardStaticText::setTextColours(const ColourRect& colours)
{
    const auto corners = [](const ColourRect& c) {
        return std::tie(c.d_top_left, c.d_top_right, c.d_bottom_left, c.d_bottom_right);
    };
    // The exchanged old value is a temporary that lives to the end of the condition, long enough
    // for the references that corners() takes. Colours are handed over at drawing, so a change
    // needs no new layout.
    if (corners(std::exchange(m_textColours, colours)) != corners(colours) && d_window)
        d_window->invalidate();
}

void FalagardStaticText::setHorizontalFormatting(const String& name)
{
    const auto formatting = Horizontal::fromString(currentFormattingName(name));
    if (std::exchange(m_horizontal, formatting) != formatting)
        invalidateFormatting();
}

void FalagardStaticText::setVerticalFormatting(const String& name)
{
    const auto formatting = Vertical::fromString(currentFormattingName(name));
    if (std::exchange(m_vertical, formatting) != formatting)
        invalidateFormatting();
}

void FalagardStaticText::SetBorderEnable(bool on)
{
    // A value that comes while the default border is on is dropped, not kept for later:
    // m_hasBorder stays as it was.
    if (!m_hasDefaultBorder)
        restyle(m_hasBorder, on);
}

void FalagardStaticText::applyStyle()
{
    if (!d_window)
        return;
    // The title's style goes before the default border, and that before the colour that was set.
    // Any of the three switches is enough for an outline.
    const Colour border = m_isTitle            ? Colour(kTitleBorder)
                          : m_hasDefaultBorder ? Colour(kDefaultBorder)
                                               : m_borderColour;
    of(d_window).SetBorderInf(m_isTitle || m_hasDefaultBorder || m_hasBorder, border);
    // Brings on a new drawing too, and with it updateFormatting(), which gives a title its font.
    invalidateFormatting();
}

ColourRect FalagardStaticText::shownColours() const
{
    return m_isTitle ? Colour(kTitleText) : m_hasDefaultColour ? Colour(kDefaultText) : m_textColours;
}

void FalagardStaticText::invalidateFormatting()
{
    // An empty pointer is the mark for "lay out again". The work waits for the next use, so
    // several setters in a row cost one layout.
    m_formatted.reset();
    if (d_window)
        d_window->invalidate();
}

bool FalagardStaticText::handleFontRenderSizeChange(const CEGUI::Font* font)
{
    invalidateFormatting(); // mark-up may name any font
    FalagardStatic::handleFontRenderSizeChange(font);
    return true;
}

Rectf FalagardStaticText::getTextRenderArea() const
{
    String name = d_frameEnabled ? "WithFrameTextRenderArea" : "NoFrameTextRenderArea";
    // Without a frame and with the vertical bar shown, the name is "NoFrameTextRenderAreaVScroll";
    // with a frame and both bars, "WithFrameTextRenderAreaHVScroll". A look that lacks the name
    // gets the framed area without bars.
    if (m_horizontalBar.isShown() || m_verticalBar.isShown())
        name.append(m_horizontalBar.isShown() ? "H" : "").append(m_verticalBar.isShown() ? "V" : "").append("Scroll");
    return Painter(*d_window).area(getLookNFeel().isNamedAreaDefined(name) ? name : "WithFrameTextRenderArea");
}

bool FalagardStaticText::Bar::fit(float document, float page) const
{
    if (!window)
        return false;
    // A tenth of the page, but at least a pixel: 20 for a page of 200, 1 for a page of 5.
    const float step = std::max(1.f, page / 10);
    window->setConfig(&document, &page, &step, nullptr, nullptr);
    const bool wasShown = isShown();
    // Text that fills the page exactly needs no bar.
    window->setVisible(isAllowed && document > page);
    return isShown() != wasShown;
}

void FalagardStaticText::updateFormatting()
{
    auto& fonts = CEGUI::FontManager::getSingleton();
    // Has to come before the layout is looked at: setFont() raises EventFontChanged, whose handler
    // drops m_formatted. Comparing the names keeps this from happening at each drawing. The window
    // must have a font here, which both callers check.
    if (m_isTitle && d_window->getFont()->getName() != kTitleFont && fonts.isDefined(kTitleFont))
        d_window->setFont(kTitleFont);

    const CEGUI::RenderedString& text = shownText();
    // A resized window is noticed here, by its other area, and not through an event.
    if (m_formatted && m_formattedArea == getTextRenderArea())
        return;
    // The formatted text refers to the rendered string and doesn't copy it, so it mustn't be used
    // once the text has changed.
    m_formatted = formatterFor(m_horizontal, text);
    // A bar that comes takes room from the text, which may call for the other one.
    for (int round = 0; round < 3; ++round) {
        // Say bars are 12 thick, and a text of 95 by 60 meets an area of 100 by 50. The first
        // round brings the vertical bar, which leaves a width of 88; the second brings the
        // horizontal one; the third lays out for 88 by 38 and changes nothing. The limit also ends
        // the loop should the bars keep changing.
        m_formattedArea = getTextRenderArea();
        m_formatted->format(d_window, m_formattedArea.getSize());
        // Kept in a variable so that both bars are fitted in each round; a single condition could
        // skip the second.
        const bool vertical = m_verticalBar.fit(m_formatted->getVerticalExtent(d_window), m_formattedArea.getHeight());
        if (!m_horizontalBar.fit(m_formatted->getHorizontalExtent(d_window), m_formattedArea.getWidth()) && !vertical)
            break;
    }
}

Sizef FalagardStaticText::textExtent()
{
    if (!d_window->getFont())
        return {0, 0};
    // May show or hide the bars, even when the caller only wants to read the size.
    updateFormatting();
    return {m_formatted->getHorizontalExtent(d_window), m_formatted->getVerticalExtent(d_window)};
}

Vector2f FalagardStaticText::textOrigin(const Rectf& area) const
{
    using namespace CEGUI;
    Vector2f origin = area.getPosition();
    if (m_horizontalBar.isShown()) {
        // Aligned text that is too wide begins left of the area.
        const float overhang = m_formatted->getHorizontalExtent(d_window) - area.getWidth();
        // The share undoes that shift. In an area of 200, a right aligned text of 300 begins at
        // -100, so the whole overhang of 100 is added; a centred one begins at -50 and gets half.
        // The other kinds begin at the left edge. Scrolled by 30, the right aligned text then has
        // its origin at 70.
        const float share = m_horizontal == HTF_RIGHT_ALIGNED ? 1 : m_horizontal == HTF_CENTRE_ALIGNED ? 0.5f : 0;
        origin.d_x += overhang * share - m_horizontalBar.window->getScrollPosition();
    }

    // Negative if the text is too tall and no bar is allowed; centred text then sticks out at both
    // ends. Centring moves by whole pixels: 17 to spare gives 9. While the vertical bar shows, its
    // position alone counts.
    const float spare = area.getHeight() - m_formatted->getVerticalExtent(d_window);
    if (m_verticalBar.isShown())
        origin.d_y -= m_verticalBar.window->getScrollPosition();
    else if (m_vertical == VTF_CENTRE_ALIGNED)
        origin.d_y += std::round(spare / 2);
    else if (m_vertical == VTF_BOTTOM_ALIGNED)
        origin.d_y += spare;
    return origin;
}

void FalagardStaticText::render()
{
    FalagardStatic::render();
    if (!d_window->getFont())
        return;
    updateFormatting();
    const ColourRect colours = faded(shownColours(), d_window->getEffectiveAlpha());
    // The area is also the clipping rectangle. getOffset() moves the text but not the area, so
    // what is moved out of it is cut off.
    m_formatted->draw(d_window, d_window->getGeometryBuffer(), textOrigin(m_formattedArea) + getOffset(), &colours,
                      &m_formattedArea);
}

} // namespace gui
