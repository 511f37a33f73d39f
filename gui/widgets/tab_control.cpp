/*
 * Adds the left as a third side for the tabs, and keeps the tab list in step with the pages. For
 * the left, the library first lays the tabs out as for "Top", and standTabsAtLeft() then
 * rearranges the result. dropLostTabs() does the tidying when the pane reports a removed child,
 * before a page is selected, and when the library wants a page's button removed.
 */
#include "gui/widgets/tab_control.h"

#include "gui/widgets/widget_property.h"

#include <algorithm>
#include <cmath>

namespace gui {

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
    // Set before the call below, which lays the tabs out at once and so needs the flag. An unknown
    // word means "Top".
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
    // The removed page may still be a living window, so it is ruled out by its address.
    const auto isPage = [removed](const Window* page) { return page != removed && isWindow(page); };
    // The stable partition keeps the remaining tabs in their order. A tab without a parent counts
    // as lost too.
    const auto lost = std::ranges::stable_partition(
        d_tabButtonVector, [&](CEGUI::TabButton* tab) { return tab->getParent() && isPage(tab->getTargetWindow()); });
    if (lost.empty())
        return;
    // Copied, since the erase below invalidates the range. Once off the list, the tabs can't be
    // met again by a layout that their destruction sets off.
    const std::vector<CEGUI::TabButton*> tabs(lost.begin(), lost.end());
    d_tabButtonVector.erase(lost.begin(), lost.end());
    std::erase_if(d_eventConnections, [&](const auto& entry) { return !isPage(entry.first); });
    const bool wasSelected = std::ranges::any_of(tabs, &CEGUI::TabButton::isSelected);
    for (CEGUI::TabButton* tab : tabs)
        CEGUI::WindowManager::getSingleton().destroyWindow(tab);
    // Selecting leads back here through selectTab_impl(), but by then nothing is lost, and the
    // inner call returns at once.
    if (wasSelected && !d_tabButtonVector.empty())
        setSelectedTabAtIndex(0);
    performChildWindowLayout(false, false);
}

void TabControl::performChildWindowLayout(bool nonClientSized, bool clientSized)
{
    // The library scrolls back until the last tab stands at the edge: for ever, if a number is none or huge.
    constexpr float kLongestRow = 1e6f;
    const CEGUI::UDim& padding = getTabTextPadding();
    // Absolute values keep a huge negative from cancelling a huge positive. A NaN makes the whole
    // sum NaN, for which the negated test below holds.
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
    // The widths are read before the loop below stretches each tab to the column.
    float width = 0;
    for (const CEGUI::TabButton* tab : d_tabButtonVector)
        width = std::max(width, tab->getPixelSize().d_width);
    getTabButtonPane()->setArea({{0, 0}, {0, 0}}, {{0, width}, {1, 0}});
    // If the widest tab has 80 pixels in a control of 400, the pages get 320, from x 80 on.
    getTabPane()->setArea({{0, width}, {0, 0}}, {{1, -width}, {1, 0}});

    const float height = CEGUI::CoordConverter::asAbsolute(getTabHeight(), getPixelSize().d_height);
    float top = 0;
    for (CEGUI::TabButton* tab : d_tabButtonVector) {
        // Tabs 30 high stand at 0, 30, 60 and so on.
        tab->setArea({{0, 0}, {0, top}}, {{1, 0}, {0, height}});
        // The library hides tabs that its row has scrolled out of sight.
        tab->show();
        top += height;
    }
    // A look may lack the arrows, and getChild() throws for a missing child.
    for (const String& arrow : {ButtonScrollLeft, ButtonScrollRight})
        if (isChild(arrow))
            getChild(arrow)->hide();
}

} // namespace gui
