/*
 * Builds a tooltip's text in a rich-text box, then sizes and places it. `TipsText` appends
 * straight to the box and returns itself so that calls can be chained; the one thing it remembers
 * is whether a separator was written last. A box is prepared once by `makeTipsBox`, and
 * `fitTipsBox` comes after the text, because it measures what was appended. The placing functions
 * only work out a corner and leave the move to the caller.
 */
#include "game/ui/tooltips/tips_text.h"

#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

gui::Sizef displaySize()
{
    return gui::system().context().getSurfaceSize();
}

} // namespace

TipsText& TipsText::part(std::wstring_view text, uint32_t colour)
{
    m_isSeparated = false;
    m_box.AppendText(gui::fromWide(text), gui::Colour(colour));
    return *this;
}

TipsText& TipsText::endLine()
{
    m_box.AppendBreak();
    return *this;
}

TipsText& TipsText::line(int label, const std::wstring& value, uint32_t colour)
{
    return line(StringText(label) + value, colour);
}

TipsText& TipsText::line(int label, int64_t number, uint32_t colour)
{
    return line(label, std::to_wstring(number), colour);
}

TipsText& TipsText::blank(int lines)
{
    for (; lines > 0; --lines)
        line(L" ", kWhite);
    return *this;
}

// A text that looks like mark-up but can't be parsed falls back to plain text, so it isn't lost.
TipsText& TipsText::markup(const std::wstring& text, uint32_t colour)
{
    m_isSeparated = false;
    if (!ui::isRichText(text) || !m_box.AppendParseText(gui::fromWide(text)))
        part(text, colour);
    return endLine();
}

TipsText& TipsText::separator()
{
    if (m_isSeparated)
        return *this;
    picture("TipsSeparator").endLine();
    // Has to come after `picture`, which clears the flag.
    m_isSeparated = true;
    return *this;
}

TipsText& TipsText::shortSeparator()
{
    return picture("TipsSeparatorShort").endLine();
}

TipsText& TipsText::picture(const gui::String& name)
{
    m_isSeparated = false;
    m_box.AppendImage("MainControl", name);
    return *this;
}

std::wstring daysAndHours(int64_t hours, TimeLeftStrings strings)
{
    // Whole days are split off only from 24 hours on: 53 gives 2 days and 5 hours, 24 gives 1 and
    // 0, and 5 has no days at all.
    if (hours == 0)
        return StringText(strings.underAnHour);
    return (hours >= 24 ? std::to_wstring(hours / 24) + StringText(strings.days) : L"") + std::to_wstring(hours % 24) +
           StringText(strings.hours);
}

void makeTipsBox(gui::RichEditbox& box)
{
    box.SetLineSpace(3);
    box.setMousePassThroughEnabled(true);
    box.setAlwaysOnTop(true);
    box.setReadOnly(true);
    box.SetForceHideVerscroll(true);
}

void fitTipsBox(gui::RichEditbox& box, float margin)
{
    constexpr float kLeastWidth = 200;
    // Starts from the same small size on every call, not from what an earlier text left behind.
    box.setSize({{0, kLeastWidth}, {0, 30}});
    box.Refresh();
    const gui::Sizef text = box.GetExtendSize();
    // The look's border takes room too; without it the last line would be cut.
    const gui::Sizef outer = box.getPixelSize(), inner = box.getTextRenderArea().getSize();
    // With a border of 16, a text 170 wide needs 186 and still gets 200. In height the margin and
    // the border don't add up; the larger one counts.
    box.setSize({{0, std::max(text.d_width + outer.d_width - inner.d_width, kLeastWidth)},
                 {0, text.d_height + std::max(margin, outer.d_height - inner.d_height)}});
    box.HandleTop();
}

gui::Vector2f placeBeside(gui::Vector2f point, gui::Sizef tooltip, gui::Sizef screen, TipsGap gap)
{
    gui::Vector2f place(point.d_x + gap.after, point.d_y + gap.after);
    // A negative `before` lets the tooltip reach past the point: with {38, -38}, a point at 900, a
    // width of 200 and a screen of 960, 938 doesn't fit and 738 is taken.
    if (place.d_x + tooltip.d_width > screen.d_width)
        place.d_x = point.d_x - gap.before - tooltip.d_width;
    // Moves up by its own height if that stays on the screen, else lies against the lower edge: at
    // 300, with a height of 400 on a screen of 640, it goes to 240.
    if (place.d_y + tooltip.d_height > screen.d_height)
        place.d_y = (place.d_y > tooltip.d_height ? place.d_y : screen.d_height) - tooltip.d_height;
    return place;
}

gui::Vector2f placeBeside(gui::Vector2f point, const gui::Window& tooltip, TipsGap gap)
{
    const gui::Sizef size = tooltip.getPixelSize(), screen = displaySize();
    gui::Vector2f place = placeBeside(point, size, screen, gap);
    // Beside a point near the lower edge, its buttons would lie below the screen.
    place.d_y = std::min(place.d_y, screen.d_height - size.d_height);
    return place;
}

gui::Vector2f placeInCentre(const gui::Window& tooltip)
{
    const gui::Sizef size = tooltip.getPixelSize(), screen = displaySize();
    return {(screen.d_width - size.d_width) / 2, (screen.d_height - size.d_height) / 2};
}
