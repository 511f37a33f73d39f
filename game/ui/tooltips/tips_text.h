#pragma once

#include "gui/richtext/rich_editbox.h"

#include <string>

/// Writes the lines of a tooltip into a rich-text box. Colours are AARRGGBB.
///
///     TipsText(*m_box).blank().separator().line(StringText(kLevel) + level).markup(row.describe);
class TipsText {
public:
    static constexpr uint32_t kGreen = 0xFF96F3A4, kWhite = 0xFFFFFFFF, kCream = 0xFFFFFF99, kCyan = 0xFF00FFFF,
                              kGrey = 0xFF696969, kGold = 0xFFFFC000, kLime = 0xFFCCFF33, kRed = 0xFFFF0000,
                              kWarning = 0xFFCD5C5C;

    explicit TipsText(gui::RichEditbox& box) : m_box(box) {}

    /// Shown as it is, so it may be what a player wrote.
    TipsText& part(std::wstring_view text, uint32_t colour = kGreen);
    TipsText& endLine();
    TipsText& line(std::wstring_view text, uint32_t colour = kGreen) { return part(text, colour).endLine(); }
    /// A line that is a row of the strings, or begins with one.
    TipsText& line(int label, const std::wstring& value = {}, uint32_t colour = kGreen);
    TipsText& line(int label, int64_t number, uint32_t colour = kGreen);
    TipsText& blank(int lines = 1);
    /// A line that is one of the game's texts: mark-up if it has a "<T" and can be read, else plain in that colour.
    TipsText& markup(const std::wstring& text, uint32_t colour = kCream);
    /// Nothing right below another one.
    TipsText& separator();
    TipsText& shortSeparator();
    /// One of "MainControl".
    TipsText& picture(const gui::String& name);

protected:
    gui::RichEditbox& m_box;

private:
    bool m_isSeparated = false;
};

/// The strings for a time that is left, of which each place has its own.
struct TimeLeftStrings {
    int underAnHour;
    int days;
    int hours;
};
/// "3 days 5 hours", "5 hours", or the words for less than one.
std::wstring daysAndHours(int64_t hours, TimeLeftStrings strings);

/// Makes the box one that only shows a tooltip's text, and lets touches through.
void makeTipsBox(gui::RichEditbox& box);
/// Shows what was written and makes the box as large as that, `margin` higher, and at least 200 wide.
void fitTipsBox(gui::RichEditbox& box, float margin = 10);

/// How far a tooltip keeps from the corner of what it explains.
struct TipsGap {
    float after;  ///< to the right and below
    float before; ///< to the left, where the screen ends on the right
};
inline constexpr TipsGap kBesideItem{77, 0}, kBesideSkill{38, -38};

/// Where a tooltip's corner goes: below and to the right of the point, or on the other side where the screen ends.
gui::Vector2f placeBeside(gui::Vector2f point, gui::Sizef tooltip, gui::Sizef screen, TipsGap gap);
/// The same for a window on the sheet; it isn't moved.
gui::Vector2f placeBeside(gui::Vector2f point, const gui::Window& tooltip, TipsGap gap);
gui::Vector2f placeInCentre(const gui::Window& tooltip);
