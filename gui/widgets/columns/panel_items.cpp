/*
 * Draws the entries of a panel as a background plate with an icon and centred lines of text.
 * PanelItem::draw does the common part and asks the derived class for its lines: a closed entry
 * shows the first two, an open one the whole set. The classes below differ in texts, colours and
 * heights, and PanelChengJiuItem also adds its own layers and sorting order.
 */
#include "gui/widgets/columns/panel_items.h"

#include <cmath>

namespace gui {
namespace {

// The corners run top left, top right, bottom left, bottom right, so names shade from the first
// colour at the top to the other at the bottom.
const ColourRect kNameColours(0xFFFFEF42, 0xFFFFEF42, 0xFFFFBB05, 0xFFFFBB05);
const Colour kIntroColour(0xFF00B3FE), kTipsColour(0xFF0DB900), kUnfinishedColour(0xFF7A7A7A);
constexpr CEGUI::argb_t kNameOutline = 0xFF5F4100, kIntroOutline = 0xFF082143, kTipsOutline = 0xFF00103C,
                        kUnfinishedOutline = 0xFF131A21;
constexpr char kPanelImageset[] = "MainControl15";

} // namespace

const CEGUI::Image* PanelItem::plate(const char* look) const
{
    // "Hover" for an open entry gives "AchievementHoverBig".
    return findImage(kPanelImageset, String("Achievement") + look + (m_isOpen ? "Big" : "Small"));
}

Sizef PanelItem::getSize() const
{
    // A hidden entry, like one without a background, takes up no room.
    const CEGUI::Image* image = isHidden ? nullptr : background();
    return image ? image->getRenderedSize() : Sizef(0, 0);
}

void PanelItem::draw(const Painter& painter, const Rectf& area, const Rectf& clip, bool) const
{
    const ColourRect white = painter.faded(kOpaqueWhite);
    painter.stretched(background(), area, white, &clip);
    painter.atOwnSize(icon, area.getPosition() + Vector2f(10, 2), white, &clip);
    const std::vector<Line> all = lines();
    // lines() must therefore return at least two, with those for the closed state in front.
    for (const Line& line : std::span(all).first(m_isOpen ? all.size() : 2)) {
        // A text 100 wide in an area of 300 starts 100 from the left; rounding keeps that offset
        // whole.
        const Vector2f corner(std::round((area.getWidth() - painter.widthOf(line.text)) / 2), line.top);
        // An outline of 0 means none.
        painter.text(line.text, area.getPosition() + corner, clip, painter.faded(line.colours),
                     line.outline ? std::optional<Colour>(line.outline) : std::nullopt);
    }
}

PanelChengJiuItem::PanelChengJiuItem(Texts texts, bool hasProgress, int value, int64_t finishTime, unsigned id,
                                     void* userData)
    : PanelItem(std::move(texts), id, userData), m_hasProgress(hasProgress), m_value(value), m_finishTime(finishTime)
{
}

bool PanelChengJiuItem::operator<(const PanelItem& other) const
{
    const auto* achievement = dynamic_cast<const PanelChengJiuItem*>(&other);
    // As soon as one of the two is achieved, the greater finish time sorts first: 200 comes before
    // 100. Two unachieved entries, or one of another kind, use the common order.
    if (achievement && (isAchieved() || achievement->isAchieved()))
        return m_finishTime > achievement->m_finishTime;
    return PanelItem::operator<(other);
}

void PanelChengJiuItem::draw(const Painter& painter, const Rectf& area, const Rectf& clip, bool isHovered) const
{
    // Goes first, so that the hover plate, the disabled mark and the badge lie on top.
    PanelItem::draw(painter, area, clip, isHovered);
    const ColourRect white = painter.faded(kOpaqueWhite);
    if (isHovered)
        painter.stretched(plate("Hover"), area, white, &clip);
    // The badge takes its size from the icon, so without an icon there is neither mark nor badge.
    if (!icon)
        return;
    if (!isAchieved())
        painter.atOwnSize(findImage(kPanelImageset, "AchievementDisable"), area.getPosition() + Vector2f(7, 2), white,
                          &clip);
    const Sizef size = icon->getRenderedSize();
    // Stands at the right edge in the icon's size: with an area 300 wide and an icon of 40, it
    // starts at 255.
    painter.stretched(badge, {{area.right() - size.d_width - 5, area.top() + 2}, size}, white, &clip);
}

std::vector<PanelItem::Line> PanelChengJiuItem::lines() const
{
    // Three lines without the details. The tips stand at 50, or at 70 when there is progress.
    if (!isAchieved())
        return {{m_texts.name, 5, kUnfinishedColour, kUnfinishedOutline},
                {m_texts.intro, 25, kUnfinishedColour, kUnfinishedOutline},
                {m_texts.tips, m_hasProgress ? 70.f : 50.f, kUnfinishedColour, kUnfinishedOutline}};
    // Name and intro must stay in front, as they are what a closed entry shows.
    return {{m_texts.name, 5, kNameColours, kNameOutline},
            {m_texts.intro, 25, kIntroColour, kIntroOutline},
            {m_texts.details, 50, kTipsColour, kTipsOutline},
            {m_texts.tips, 70, kTipsColour, kTipsOutline}};
}

std::vector<PanelItem::Line> PanelChengWeiItem::lines() const
{
    return {{m_texts.name, 5, kNameColours, kNameOutline},
            {m_texts.intro, 25, kIntroColour, kIntroOutline},
            {m_texts.details, 45, kTipsColour, kTipsOutline},
            {m_texts.tips, 65, kTipsColour, kTipsOutline}};
}

std::vector<PanelItem::Line> PanelQiYuanItem::lines() const
{
    const Colour tips(0xFF08BA00);
    // The details and tips have 0 as their outline, so they are drawn without one.
    return {{m_texts.name, 5, kNameColours, kNameOutline},
            {m_texts.intro, 25, Colour(0xFF00B2FF), 0xFF3030E0},
            {m_texts.details, 45, tips, 0},
            {m_texts.tips, 70, tips, 0}};
}

} // namespace gui
