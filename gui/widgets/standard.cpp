#include "gui/widgets/standard.h"

#include "gui/system/system.h"
#include "gui/widgets/widget_property.h"
#include "gui/window/internals.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <cstdio>

namespace gui {

CEGUI::NamedElement* GUISheet::getChildByNamePath_impl(const String& path) const
{
    for (size_t index = 0; isAutoWindow() && index < getChildCount(); ++index)
        if (getChildAtIdx(index)->getName() == path)
            return getChildAtIdx(index);
    return Captioned::getChildByNamePath_impl(path);
}

void GUISheet::onDragMove(const Vector2f& delta)
{
    Window* parent = getParent();
    if (!parent)
        return;
    if (m_isHandle) {
        if (parent->getType() == WidgetTypeName)
            of(parent).offsetPixelPosition(delta);
    } else if (handlesDragMove()) {
        offsetPixelPosition(delta);
    } else {
        of(parent).onDragMove(delta);
    }
}

void FrameWindow::onDragMove(const Vector2f& delta)
{
    if (isDragMovingEnabled())
        WindowPlacement::offsetPixelPosition(delta);
}

void Titlebar::onMouseMove(MouseEventArgs& e)
{
    Extended::onMouseMove(e);
    if (isDragged() && getParent())
        of(getParent()).CheckLeftTopPos();
}

void Titlebar::onCaptureLost(WindowEventArgs& e)
{
    // The library expects a capture only while dragging, and would confine the pointer to an area it never noted.
    if (!isDragged())
        d_oldCursorArea = getGUIContext().getMouseCursor().getConstraintArea();
    Extended::onCaptureLost(e);
}

TabControl::TabControl(const String& type, const String& name) : Extended(type, name)
{
    static WidgetProperty<TabControl> position(
        "TabPanePosition", "Top", [](TabControl& tabs) { return String(tabs.sideOfTabs()); },
        &TabControl::setSideOfTabs, "Where the tabs stand. Value is either \"Top\", \"Bottom\" or \"Left\".");
    removeProperty(position.getName());
    addProperty(&position);
}

const char* TabControl::sideOfTabs() const
{
    if (m_hasTabsAtLeft)
        return "Left";
    return getTabPanePosition() == Bottom ? "Bottom" : "Top";
}

void TabControl::setSideOfTabs(const String& side)
{
    m_hasTabsAtLeft = side == "Left";
    setTabPanePosition(side == "Bottom" ? Bottom : Top);
}

void TabControl::initialiseComponents()
{
    Extended::initialiseComponents();
    getTabPane()->subscribeEvent(EventChildRemoved, [this](const EventArgs& args) {
        const auto* removal = dynamic_cast<const CEGUI::ElementEventArgs*>(&args); // scripts fire events too
        if (!isDying(*this))
            dropLostTabs(removal ? removal->element : nullptr);
        return true;
    });
}

void TabControl::selectTab_impl(Window* page)
{
    dropLostTabs();
    Extended::selectTab_impl(page);
}

void TabControl::removeButtonForTabContent(Window* page)
{
    dropLostTabs(page);
}

/// The library finds the tab of a page by the page's name, which may have changed, and doesn't learn at all of a page
/// that is destroyed or moved elsewhere. It would go on showing that for a tap on its tab.
void TabControl::dropLostTabs(const CEGUI::Element* removed)
{
    const auto isPage = [removed](const Window* page) { return page != removed && isWindow(page); };
    const auto lost = std::ranges::stable_partition(
        d_tabButtonVector, [&](CEGUI::TabButton* tab) { return tab->getParent() && isPage(tab->getTargetWindow()); });
    if (lost.empty())
        return;
    const std::vector<CEGUI::TabButton*> tabs(lost.begin(), lost.end());
    d_tabButtonVector.erase(lost.begin(), lost.end());
    std::erase_if(d_eventConnections, [&](const auto& entry) { return !isPage(entry.first); });
    const bool wasSelected = std::ranges::any_of(tabs, &CEGUI::TabButton::isSelected);
    for (CEGUI::TabButton* tab : tabs)
        CEGUI::WindowManager::getSingleton().destroyWindow(tab);
    if (wasSelected && !d_tabButtonVector.empty())
        setSelectedTabAtIndex(0);
    performChildWindowLayout(false, false);
}

void TabControl::performChildWindowLayout(bool nonClientSized, bool clientSized)
{
    // The library scrolls back until the last tab stands at the edge: for ever, if a number is none or huge.
    constexpr float kLongestRow = 1e6f;
    const CEGUI::UDim& padding = getTabTextPadding();
    const float sum = std::abs(d_firstTabOffset) + std::abs(getPixelSize().d_width) + std::abs(padding.d_scale) +
                      std::abs(padding.d_offset);
    if (!(sum < kLongestRow))
        d_firstTabOffset = 0;
    Extended::performChildWindowLayout(nonClientSized, clientSized);
    if (m_hasTabsAtLeft)
        standTabsAtLeft();
}

void TabControl::standTabsAtLeft()
{
    float width = 0;
    for (const CEGUI::TabButton* tab : d_tabButtonVector)
        width = std::max(width, tab->getPixelSize().d_width);
    getTabButtonPane()->setArea({{0, 0}, {0, 0}}, {{0, width}, {1, 0}});
    getTabPane()->setArea({{0, width}, {0, 0}}, {{1, -width}, {1, 0}});

    const float height = CEGUI::CoordConverter::asAbsolute(getTabHeight(), getPixelSize().d_height);
    float top = 0;
    for (CEGUI::TabButton* tab : d_tabButtonVector) {
        tab->setArea({{0, 0}, {0, top}}, {{1, 0}, {0, height}});
        tab->show();
        top += height;
    }
    for (const String& arrow : {ButtonScrollLeft, ButtonScrollRight})
        if (isChild(arrow))
            getChild(arrow)->hide();
}

String Spinner::getTextFromValue() const
{
    if (getTextInputMode() != FloatingPoint)
        return Extended::getTextFromValue();

    const bool isHuge = !(std::abs(getCurrentValue()) <= INT_MAX);
    char digits[32];
    std::snprintf(digits, sizeof digits, isHuge ? "%e" : "%.9f", getCurrentValue());
    std::string text = digits;
    if (!isHuge) {
        text.erase(text.find_last_not_of('0') + 1);
        if (text.back() == '.')
            text.pop_back();
    }
    return text;
}

GridLayoutContainer::GridLayoutContainer(const String& type, const String& name) : Extended(type, name)
{
    using Size = CEGUI::PropertyHelper<Sizef>;
    static const auto get = [](const Window& window) {
        return Size::toString(static_cast<const GridLayoutContainer&>(window).getGrid());
    };
    static const auto set = [](Window& window, const String& value) {
        const Sizef size = Size::fromString(value);
        if (!(size.d_width * size.d_height <= kMostCells))
            throw CEGUI::InvalidRequestException("a grid cannot have " + value + " cells");
        static_cast<GridLayoutContainer&>(window).setGrid(size);
    };
    static WindowProperty gridSize("GridSize", "w:0 h:0", get, set);
    removeProperty(gridSize.getName());
    addProperty(&gridSize);
}

void GridLayoutContainer::removeChild_impl(CEGUI::Element* element)
{
    if (isChild(element))
        Extended::removeChild_impl(element);
}

template <class Base>
void SequentialLayoutContainer<Base>::layout()
{
    using CEGUI::CoordConverter;
    constexpr bool isRow = std::derived_from<Base, CEGUI::HorizontalLayoutContainer>;
    const Sizef area = this->getChildContentArea().get().getSize();
    CEGUI::USize size({0, 0}, {0, 0});
    CEGUI::UDim& length = isRow ? size.d_width : size.d_height;
    CEGUI::UDim& breadth = isRow ? size.d_height : size.d_width;
    const float room = isRow ? area.d_height : area.d_width;
    for (size_t index = 0; index < this->getChildCount(); ++index) {
        Window& child = *this->getChildAtIdx(index);
        const CEGUI::UVector2 taken = this->getBoundingSizeForWindow(&child);
        CEGUI::UVector2 corner = this->getOffsetForWindow(&child);
        (isRow ? corner.d_x : corner.d_y) += length;
        length += isRow ? taken.d_x : taken.d_y;
        const CEGUI::UDim& across = isRow ? taken.d_y : taken.d_x;
        if (CoordConverter::asAbsolute(breadth, room) < CoordConverter::asAbsolute(across, room))
            breadth = across;
        child.setPosition(corner);
    }
    this->setSize(size);
}

template <class Base>
void Menu<Base>::onChildRemoved(CEGUI::ElementEventArgs& e)
{
    const bool hadPopup = this->d_popupItem;
    Extended<Base>::onChildRemoved(e);
    if (!hadPopup || this->d_popupItem || !isTelling())
        return;
    // The library may be about to ask it for its popup.
    if (!m_standIn)
        m_standIn = std::make_unique<MenuItem>(MenuItem::WidgetTypeName, "");
    this->d_popupItem = m_standIn.get();
}

template <class Base>
void Menu<Base>::onPopupOpened(WindowEventArgs& e)
{
    if (e.window)
        return Extended<Base>::onPopupOpened(e);
    this->d_popupItem = nullptr;
}

template <class Base>
void Menu<Base>::onPopupClosed(WindowEventArgs& e)
{
    if (e.window)
        Extended<Base>::onPopupClosed(e);
}

template class SequentialLayoutContainer<CEGUI::HorizontalLayoutContainer>;
template class SequentialLayoutContainer<CEGUI::VerticalLayoutContainer>;
template class Menu<CEGUI::Menubar>;
template class Menu<CEGUI::PopupMenu>;

Tooltip::Tooltip(const String& type, const String& name) : Extended(type, name)
{
    d_inPositionSelf = true; // keeps the library's own placing from running
}

void Tooltip::positionSelf()
{
    const Vector2f pointer = system().pointerPosition();
    const auto before = [](float end, float size) { return end >= size ? end - size : end; };
    setPosition(pixels({before(pointer.d_x, getPixelSize().d_width), before(pointer.d_y, getPixelSize().d_height)}));
}

void Tooltip::updateSelf(float elapsed)
{
    if (!isWindow(d_target)) // a window lets go only of its own tip
        d_target = nullptr;
    Extended::updateSelf(elapsed);
}

void Tooltip::destroy()
{
    // The windows that it was set for would go on showing it.
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        if (auto& tooltip = *windows.getCurrentValue().*&internals::Opened::d_customTip; tooltip == this)
            tooltip = nullptr;
    Extended::destroy();
}

void Tooltip::onShown(WindowEventArgs& e)
{
    positionSelf();
    Extended::onShown(e);
}

void Tooltip::onTextChanged(WindowEventArgs& e)
{
    guarded([&] { Extended::onTextChanged(e); }); // in a touch on the window that it tells about
    positionSelf();
}

} // namespace gui
