/*
 * Works out where a window lies among its siblings, on the display, and where a window that
 * follows it goes. A position is a fraction of the parent plus pixels; the sums are done in
 * pixels, and the result is written back as a fraction or as plain pixels. A window is fitted to
 * the display at most once when it comes onto the sheet, and later changes reach it through
 * onDisplaySizeChange() of its parent. Moving a window can lead back into this code, so two flags
 * stop the calls that would go round in circles.
 */
#include "gui/window/placement.h"

#include "gui/system/system.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

#include <algorithm>
#include <cmath>

namespace gui {
namespace {

using CEGUI::UDim;

constexpr char kMessageTipType[] = "TaharezLook/MessageTip";
constexpr char kTooltipType[] = "TaharezLook/Tooltip";
constexpr float kScaleTolerance = 0.01f;

float inPixels(const UDim& value, float whole)
{
    return value.d_scale * whole + value.d_offset;
}

UDim asFraction(float value, float whole)
{
    // 50 of 200 becomes the fraction 0.25. Without a size to divide by, the value stays in pixels.
    return whole > 0 ? UDim(value / whole, 0) : UDim(0, value);
}

UDim keepingDistanceFromCentre(const UDim& position, float display, float factor)
{
    // `display` is the size after the change. If it grew by 1.25 to 1000, it was 800, and a
    // position of 100 lay 300 before the centre at 400. Half the growth is added, which gives 200,
    // again 300 before the new centre at 500, stored as 0.2.
    const float oldDisplay = display / factor;
    return asFraction(inPixels(position, oldDisplay) + (display - oldDisplay) / 2, display);
}

UDim keptOnDisplay(const UDim& position, float size, float display)
{
    const float start = inPixels(position, display);
    // The far edge goes first, so a window of 1200 on a display of 1000 is moved to -200. It then
    // ends at 1000, and the next pass would take the other branch and move it to 0.
    if (start + size > display)
        return asFraction(display - size, display);
    return start < 0 ? UDim(0, 0) : position;
}

/// Sets the position on the axes where it counts from the top or the left. On the others the window's alignment
/// already holds it in place.
void setUnalignedPosition(Window& window, const UDim& x, const UDim& y)
{
    window.setPosition({window.getHorizontalAlignment() == CEGUI::HA_LEFT ? x : window.getXPosition(),
                        window.getVerticalAlignment() == CEGUI::VA_TOP ? y : window.getYPosition()});
}

} // namespace

void WindowPlacement::setTopMost(bool on)
{
    const Window* sheet = system().getGUISheet();
    Window* topLevel = &m_window;
    while (topLevel->getParent() && topLevel->getParent() != sheet)
        topLevel = topLevel->getParent();

    WindowExtras& top = of(*topLevel);
    if (top.m_topMost == on)
        return;
    // The loop ends at a root or right below the sheet, so a window with a parent is on the sheet
    // here.
    if (topLevel->getParent()) {
        // Set before changeLayer(), which reads it through layer().
        top.m_topMost = on;
        top.setAllowModalState(on);
        top.changeLayer();
    }
    internals::fire(m_window, EventTopMostChanged);
}

void WindowPlacement::setAlwaysOnBottom(bool on)
{
    // Without a parent there is no drawing order to change, and the flag is just kept for layer()
    // to read later.
    if (std::exchange(m_alwaysOnBottom, on) != on && m_window.getParent())
        changeLayer();
}

// The first test that holds wins, so a message tip stays above top-most windows, and being always
// on top outweighs being at the bottom. The enumerators are compared by value and have to stay in
// order from lowest to highest.
WindowPlacement::Layer WindowPlacement::layer() const
{
    if (m_window.getType() == kMessageTipType)
        return Layer::MessageTip;
    if (m_topMost)
        return Layer::TopMost;
    if (m_window.isAlwaysOnTop())
        return Layer::AlwaysOnTop;
    return m_alwaysOnBottom ? Layer::Bottom : Layer::Normal;
}

void WindowPlacement::changeLayer()
{
    // The list is put in order before the change is announced.
    settleInLayer(true);
    (m_window.*&internals::Opened::onZChange_impl)();
}

void WindowPlacement::settleInLayer(bool toFront)
{
    if (!m_window.getParent())
        return;
    auto& siblings = internals::drawList(*m_window.getParent());
    auto place = std::ranges::find(siblings, &m_window);
    if (place == siblings.end())
        return;
    // The library adds a new child also if that was raised as it was laid out, as a modal one is.
    siblings.erase(std::remove(place + 1, siblings.end(), &m_window), siblings.end());

    const Layer own = layer();
    const auto start = place;
    // To the front means above the siblings of the same layer too; otherwise the window stays
    // below those that follow it.
    const auto belongsBelow = [&](Window* other) {
        return toFront ? of(*other).layer() <= own : of(*other).layer() < own;
    };
    // Swapping with one neighbour at a time keeps the others in their order. In a list of Normal,
    // this Normal window, Normal and TopMost, raising it passes the third and stops before the
    // fourth.
    for (; place + 1 != siblings.end() && belongsBelow(place[1]); ++place)
        std::iter_swap(place, place + 1);
    // Takes the window down past siblings of higher layers, as when it has just lost its own high
    // layer. After a move upwards this does nothing, since the neighbour below is then no higher.
    for (; place != siblings.begin() && of(*place[-1]).layer() > own; --place)
        std::iter_swap(place, place - 1);
    if (place != start)
        m_window.getGUIContext().markAsDirty();
}

void WindowPlacement::onAddedToSheet()
{
    if (m_window.getType() == kTooltipType)
        return;
    // The mark for having been fitted is set below even when nothing is scaled, so a window that
    // leaves the sheet and returns is not scaled later.
    m_displaySizeManaged = true;
    // Only a window fresh from its layout has the measures of the base display.
    if (!std::exchange(m_fittedToDisplay, true) && m_displaySizeChangePos && system().scalesToDisplay) {
        const Vector2f factor = system().GetDisplayFactByBase();
        FixWndSize(factor.d_x, factor.d_y);
    }
}

void WindowPlacement::SetInParentCenter(bool on)
{
    // Factors of 1 keep the size and place in pixels, so the call serves to centre the window and
    // bring it onto the display. Turning this off does not bring back the earlier position.
    if (std::exchange(m_inParentCentre, on) != on)
        FixWndSize(1, 1);
}

void WindowPlacement::FixWndSize(float factorX, float factorY)
{
    if (factorX <= 0 || factorY <= 0)
        return;
    const Sizef display = m_window.getRootContainerSize();
    CEGUI::USize size = m_window.getSize();
    // Just the fractions need adapting, as pixel offsets do not grow with the display: half of 800
    // is 400, and after a growth by 1.25 the fraction 0.4 of 1000 is 400 again.
    size.d_width.d_scale /= factorX;
    size.d_height.d_scale /= factorY;
    setUnalignedPosition(m_window, keepingDistanceFromCentre(m_window.getXPosition(), display.d_width, factorX),
                         keepingDistanceFromCentre(m_window.getYPosition(), display.d_height, factorY));
    m_window.setSize(size);
    // Centring comes after the new size, which it is worked out from, and replaces the position
    // set above.
    if (m_inParentCentre && m_window.getParent()) {
        MoveToHorzCenter();
        MoveToVertCenter();
    }
    CheckWndPos();
}

void WindowPlacement::onDisplaySizeChange(const Vector2f& factor)
{
    // Visits direct children alone. A managed child that does not adapt its position keeps its
    // size and is merely brought back onto the display.
    for (size_t i = 0; i < m_window.getChildCount(); ++i) {
        WindowPlacement& child = of(*m_window.getChildAtIdx(i));
        if (child.m_displaySizeManaged && child.m_displaySizeChangePos)
            child.FixWndSize(factor.d_x, factor.d_y);
        else if (child.m_displaySizeManaged)
            child.CheckWndPos();
    }
}

void WindowPlacement::CheckWndPos()
{
    if (std::exchange(m_isComingOnDisplay, true)) // a window larger than the display would never rest
        return;
    const Sizef display = m_window.getRootContainerSize();
    const Sizef size = m_window.getPixelSize();
    setUnalignedPosition(m_window, keptOnDisplay(m_window.getXPosition(), size.d_width, display.d_width),
                         keptOnDisplay(m_window.getYPosition(), size.d_height, display.d_height));
    // Cleared by the outer call; a nested one has returned above and leaves the flag as it is.
    m_isComingOnDisplay = false;
}

void WindowPlacement::CheckLeftTopPos()
{
    const Window* sheet = system().getGUISheet();
    if (!sheet || m_window.getParent() != sheet)
        return;
    const auto withinReach = [](float start, float size, float whole) {
        // With a width of 200 on a sheet of 1000, the start stays between -170 and 970, so that 30
        // pixels can still be seen at either side.
        return std::max(std::min(start, whole - s_fMinOffset), s_fMinOffset - size);
    };
    const Vector2f now = GetScreenPos();
    const Vector2f allowed(withinReach(now.d_x, m_window.getPixelSize().d_width, sheet->getPixelSize().d_width),
                           withinReach(now.d_y, m_window.getPixelSize().d_height, sheet->getPixelSize().d_height));
    // Adding the difference to the position as set leaves the alignment out of the sum, since it
    // shifts both places alike.
    if (allowed != now)
        m_window.setPosition(pixels(GetTopLeftPosOnParent() + allowed - now));
}

void WindowPlacement::offsetPixelPosition(const Vector2f& delta)
{
    m_window.setPosition(m_window.getPosition() + pixels({std::round(delta.d_x), std::round(delta.d_y)}));
    CheckLeftTopPos();
}

void WindowPlacement::SetAlignWindow(Window* window, WindowAlignType type)
{
    if (window != m_alignedWindow || !m_alignedWindowLife.alive()) {
        m_alignedWindow = window;
        // The token is asked before the pointer is used, as the other window may be destroyed
        // first.
        m_alignedWindowLife = window ? of(window).life.token() : base::LifeToken();
        m_alignType = type;
    }
    RefreshAlignWindowPos();
}

void WindowPlacement::RefreshAlignWindowPos()
{
    if (!m_alignedWindow || !m_alignedWindowLife.alive() || m_alignType == WindowAlignType::None)
        return;
    if (std::exchange(m_isMovingAlignedWindow, true)) // two windows that follow each other would never rest
        return;
    const Sizef size = m_window.getPixelSize();
    // Indexed by WindowAlignType, so the entries have to follow the order of its enumerators. With
    // Right, a window 200 wide at (100, 50) sends its follower to (300, 50).
    const Vector2f offsets[] = {{0, 0}, {size.d_width, 0}, {0, size.d_height}, {-size.d_width, 0}, {0, -size.d_height}};
    of(m_alignedWindow).setTopLeftPosOnParent(GetScreenPos() + offsets[static_cast<int>(m_alignType)]);
    m_isMovingAlignedWindow = false;
}

Vector2f WindowPlacement::centredOffset() const
{
    const Sizef parent = m_window.getParentPixelSize();
    const Sizef own = m_window.getPixelSize();
    return {(parent.d_width - own.d_width) / 2, (parent.d_height - own.d_height) / 2};
}

Vector2f WindowPlacement::alignmentOffset() const
{
    static_assert(CEGUI::HA_CENTRE == 1 && CEGUI::HA_RIGHT == 2 && CEGUI::VA_CENTRE == 1 && CEGUI::VA_BOTTOM == 2);
    // The alignment values serve as factors. In a parent 1000 wide, a window of 200 is centred at
    // 400: aligned left it gets 0 times that, centred 400, and right 800, which is 1000 less 200.
    return centredOffset() * Vector2f(m_window.getHorizontalAlignment(), m_window.getVerticalAlignment());
}

void WindowPlacement::setTopLeftPosOnParent(const Vector2f& corner)
{
    // The library adds the alignment's offset again, so it is taken off first.
    m_window.setPosition(pixels(corner - alignmentOffset()));
}

void WindowPlacement::CenterInParent()
{
    setTopLeftPosOnParent(centredOffset());
}

void WindowPlacement::MoveToHorzCenter()
{
    // A window aligned to the centre gets 0, as both offsets are equal. One aligned right gets 400
    // less 800, or -0.4 of a parent 1000 wide.
    m_window.setXPosition(asFraction((centredOffset() - alignmentOffset()).d_x, m_window.getParentPixelSize().d_width));
}

void WindowPlacement::MoveToVertCenter()
{
    m_window.setYPosition(
        asFraction((centredOffset() - alignmentOffset()).d_y, m_window.getParentPixelSize().d_height));
}

void WindowPlacement::SetWndCenterInParentXPos(float x)
{
    // `x` is where the middle goes: for 500 and a width of 200 the left edge belongs at 400, and
    // the alignment's offset comes off that.
    m_window.setXPosition({0, x - m_window.getPixelSize().d_width / 2 - alignmentOffset().d_x});
}

void WindowPlacement::SetWndCenterInParentYPos(float y)
{
    m_window.setYPosition({0, y - m_window.getPixelSize().d_height / 2 - alignmentOffset().d_y});
}

Vector2f WindowPlacement::GetScreenPosOfCenter() const
{
    const Sizef size = m_window.getPixelSize();
    return GetScreenPos() + Vector2f(size.d_width / 2, size.d_height / 2);
}

Vector2f WindowPlacement::offsetFromParent() const
{
    const Window* parent = m_window.getParent();
    // Measured between the places on the screen, so the alignment is included. Without a parent it
    // is the screen position itself.
    return parent ? GetScreenPos() - parent->getPixelPosition() : GetScreenPos();
}

Vector2f WindowPlacement::GetTopLeftPosOnParent() const
{
    const Sizef parent = m_window.getParentPixelSize();
    // The position as it was set, without what the alignment adds; CheckLeftTopPos() relies on
    // that when it writes the sum back.
    return {inPixels(m_window.getXPosition(), parent.d_width), inPixels(m_window.getYPosition(), parent.d_height)};
}

bool WindowPlacement::isMouseOnThisWnd() const
{
    if (!m_window.getParent() && !system().getGUISheet())
        return true;
    // Unclipped, so a point over a piece that the parent cuts off counts as well.
    return m_window.getUnclippedOuterRect().get().isPointInRect(system().pointerPosition());
}

void WindowPlacement::setScale(const CEGUI::Vector3f& scale)
{
    // An unchanged scale causes no redrawing.
    if (std::exchange(m_scale, scale) == scale)
        return;
    m_window.notifyScreenAreaChanged();
    m_window.invalidate();
}

bool WindowPlacement::isScaled() const
{
    // A scale of 1.005 still counts as none, and the third axis is not looked at.
    return std::abs(m_scale.d_x - 1) > kScaleTolerance || std::abs(m_scale.d_y - 1) > kScaleTolerance;
}

void WindowPlacement::SetWidthClip(float fraction)
{
    m_widthClip = fraction;
    m_window.invalidate();
}

} // namespace gui
