/*
 * Finds which numbered area of a window was hit and reports taps under an event name made for that
 * area. A screen point becomes a grid cell, and the cell map gives the area, so SetAreaInf must
 * come before any area can respond. The button variant keeps one hovered area and one pressed
 * flag, from which draw picks each area's picture. The figure variant takes a tapped area as its
 * target, and updateSelf runs the clock until the turn is added to the resting angle.
 */
#include "gui/widgets/special/irregular.h"

#include "gui/system/system.h"
#include "gui/widgets/widget_property.h"

#include <cmath>

namespace gui {
namespace {

constexpr float kGridStep = 5;
constexpr int kSectorCount = 7;
constexpr float kDegreesPerSecond = 160;

} // namespace

IrregularWindow::IrregularWindow(const String& type, const String& name, const char* eventNamespace)
    : Extended(type, name), m_eventNamespace(eventNamespace)
{
}

void IrregularWindow::SetAreaInf(int gridWidth, int gridHeight, const std::map<int, int>& cells)
{
    m_columns = gridWidth;
    m_rows = gridHeight;
    m_cells = cells;
}

int IrregularWindow::GetAreaIDByScreenPos(const Vector2f& point) const
{
    // With 10 columns, the local point (12, 7) becomes (2.4, 1.4), which is row 1, column 2 and so
    // index 12.
    const Vector2f place = CEGUI::CoordConverter::screenToWindow(*this, point) / kGridStep;
    if (!Rectf(0, 0, m_columns, m_rows).isPointInRect(place))
        return 0;
    // Computed in 64 bits because a large grid could overflow an int; an index that the map's int
    // keys cannot hold counts as no area.
    const int64_t index = static_cast<int64_t>(place.d_y) * m_columns + static_cast<int64_t>(place.d_x);
    const auto cell = index <= INT_MAX ? m_cells.find(index) : m_cells.end();
    return cell == m_cells.end() ? 0 : cell->second;
}

void IrregularWindow::subscribeAreaClickEvent(int area, const CEGUI::SubscriberSlot& handler)
{
    // Removing the event drops all its subscribers, so a tap calls one handler and not the earlier
    // ones too.
    removeEvent(clickEventOf(area));
    subscribeEvent(clickEventOf(area), handler);
}

void IrregularWindow::tellOfClick(int area, MouseEventArgs& tap)
{
    fireEvent(clickEventOf(area), tap, m_eventNamespace);
}

void IrregularWindow::onMouseButtonUp(MouseEventArgs& e)
{
    Extended::onMouseButtonUp(e);
    if (e.button == CEGUI::LeftButton)
        releaseInput();
    ++e.handled;
}

IrregularButton::IrregularButton(const String& type, const String& name)
    : IrregularWindow(type, name, "IrregularButton")
{
    using Self = IrregularButton;
    static WidgetProperty<Self> properties[] = {
        {"ImageSetName", "CartoonBtn", &Self::m_imageset, &Self::SetImageSetName, "The imageset of the areas."},
        {"ImageName", "", &Self::m_imageName, &Self::SetImageName, "How the names of the areas' pictures begin."},
    };
    addProperties(*this, properties);
}

void IrregularButton::SetAreaInf(int gridWidth, int gridHeight, const std::map<int, int>& cells)
{
    IrregularWindow::SetAreaInf(gridWidth, gridHeight, cells);
    // Cells of area 0 or below get no entry, so isAreaEnable does not start accepting presses
    // beside the areas.
    for (const auto& [cell, area] : cells)
        if (area > 0)
            m_isEnabled[area] = true;
    invalidate();
}

void IrregularButton::SetAreaEnableState(int area, bool on)
{
    m_isEnabled[area] = on;
    invalidate();
}

void IrregularButton::draw(const Painter& painter) const
{
    if (m_imageName.empty())
        return;
    const Rectf place = painter.area("IrregularButtonRenderingArea");
    for (const auto& [area, isEnabled] : m_isEnabled) {
        // Disabled wins over hovering, and only the hovered area can look pushed. The map runs in
        // rising order, so higher numbers are painted over lower ones.
        const char* state = !isEnabled ? "Disable" : area != m_hovered ? "Normal" : m_isPressed ? "Pushed" : "Hover";
        painter.atOwnSize(findImage(m_imageset, m_imageName + "Area" + std::to_string(area) + state),
                          place.getPosition(), painter.faded(kOpaqueWhite), &place);
    }
}

void IrregularButton::hover(int area, EventArgs& cause)
{
    // The pressed flag belongs to the hovered area: moving to another one drops it, while moving
    // within the same one keeps it.
    if (setAndRedraw(*this, m_hovered, area))
        m_isPressed = false;
    ++cause.handled;
}

void IrregularButton::onMouseEnters(MouseEventArgs& e)
{
    IrregularWindow::onMouseEnters(e);
    hover(0, e);
}

void IrregularButton::onMouseLeaves(MouseEventArgs& e)
{
    IrregularWindow::onMouseLeaves(e);
    hover(0, e);
}

void IrregularButton::onCaptureLost(WindowEventArgs& e)
{
    IrregularWindow::onCaptureLost(e);
    hover(0, e);
}

void IrregularButton::onMouseMove(MouseEventArgs& e)
{
    IrregularWindow::onMouseMove(e);
    hover(GetAreaIDByScreenPos(e.position), e);
}

void IrregularButton::onMouseButtonDown(MouseEventArgs& e)
{
    IrregularWindow::onMouseButtonDown(e);
    const int area = GetAreaIDByScreenPos(e.position);
    if (e.button != CEGUI::LeftButton || !isAreaEnable(area))
        return;
    // Must come before the flag is set, since a change of area clears it.
    hover(area, e); // a finger comes down without having moved there
    setAndRedraw(*this, m_isPressed, true);
    system().PlayUISound("button.mp3");
}

void IrregularButton::onTap(MouseEventArgs& e)
{
    if (const int area = GetAreaIDByScreenPos(e.position); e.button == CEGUI::LeftButton && isAreaEnable(area))
        tellOfClick(area, e);
}

void IrregularButton::onMouseButtonUp(MouseEventArgs& e)
{
    if (e.button == CEGUI::LeftButton)
        setAndRedraw(*this, m_isPressed, false);
    IrregularWindow::onMouseButtonUp(e);
}

// A target of 0 means rest, so a second target is refused until updateSelf has finished the turn.
bool IrregularFigure::SetRotationTarget(int area)
{
    if (m_target || area <= 0)
        return false;
    m_target = area;
    return true;
}

// Takes the shorter way round: areas 1 to 3 turn forward, 3 by about 154.3 degrees, and 4 to 6
// backward, 4 by (4 - 7) * 360 / 7, about -154.3. Other numbers give no turn.
float IrregularFigure::GetAngleByClickAreaID(int area)
{
    if (area < 1 || area >= kSectorCount)
        return 0;
    return (area <= kSectorCount / 2 ? area : area - kSectorCount) * 360.f / kSectorCount;
}

// The resting angle plus the part already turned: half a second towards area 4 gives m_angle - 80.
// At rest the added part is 0.
float IrregularFigure::GetAngle() const
{
    return m_angle + std::copysign(kDegreesPerSecond * m_turningFor, GetAngleByClickAreaID(m_target));
}

void IrregularFigure::draw(const Painter& painter) const
{
    painter.atOwnSize(m_background, painter.area("IrregularFigureRenderingArea").getPosition(),
                      painter.faded(kOpaqueWhite));
}

void IrregularFigure::updateSelf(float elapsed)
{
    const float turn = GetAngleByClickAreaID(m_target);
    // The clock runs only while there is a target. For area 1 the turn ends after more than 51 /
    // 160 = 0.32 seconds; then the full 51.43 degrees are added, so the cut fraction does not
    // build up as an error.
    if (m_target && (m_turningFor += elapsed) > std::abs(std::trunc(turn)) / kDegreesPerSecond) {
        m_angle += turn;
        m_turningFor = 0;
        m_target = 0;
    }
    IrregularWindow::updateSelf(elapsed);
}

void IrregularFigure::onTap(MouseEventArgs& e)
{
    // The target is set before the event goes out, so a handler already finds the figure turning.
    // Taps during a turn fire nothing.
    if (e.button == CEGUI::LeftButton && SetRotationTarget(GetAreaIDByScreenPos(e.position)))
        tellOfClick(m_target, e);
}

} // namespace gui
