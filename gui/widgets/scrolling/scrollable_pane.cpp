/*
 * A pane that is scrolled by dragging its content, with the bars kept out of sight. Drags on the
 * pane, its container or the windows inside arrive at HandleMouseDrag(), which hands them to the
 * driving scroll bar. In page mode the end of a drag starts a snap, which updateSelf() carries on
 * frame by frame until a press cancels it or the target is reached. ScrolledContainer measures the
 * content, and UpdateChildsShow() compares each child's span with the view after a scroll, a
 * resize or a change of content.
 */
#include "gui/widgets/scrolling/scrollable_pane.h"

#include "gui/widgets/widget_property.h"
#include "gui/window/internals.h"

#include <algorithm>

namespace gui {

Rectf ScrolledContainer::areaOf(const Window& child) const
{
    // Both positions are on the screen, so the difference is the place within the container: a
    // child at 130 in a container at 100 is at 30. The fresh rectangle avoids a cached one from
    // before a move.
    Rectf area = child.getUnclippedOuterRect().getFresh();
    area.offset(getPixelPosition() * -1);
    return area;
}

Rectf ScrolledContainer::getChildExtentsArea() const
{
    // Beginning at zero keeps the origin in the extents: a lone child from 30 to 80 gives 0 to 80.
    // Without visible children the area is empty.
    Rectf extents(0, 0, 0, 0);
    for (const Window* child : d_drawList) {
        if (!child->isVisible())
            continue;
        const Rectf area = areaOf(*child);
        extents = {std::min(extents.left(), area.left()), std::min(extents.top(), area.top()),
                   std::max(extents.right(), area.right()), std::max(extents.bottom(), area.bottom())};
    }
    return extents;
}

void ScrolledContainer::onContentChanged(WindowEventArgs& e)
{
    // Measured before the event, so that its subscribers find the new area.
    if (d_autosizePane)
        d_contentArea = getChildExtentsArea();
    fireEvent(EventContentChanged, e, EventNamespace);
}

void ScrolledContainer::addChild_impl(CEGUI::Element* element)
{
    const HandlersWait untilAllIsHeard;
    Extended::addChild_impl(element);
    auto* child = static_cast<Window*>(element);
    // Hidden children don't count in the extents, so showing or hiding one calls for a new
    // measurement, just as a move does. The connections join the library's own for the child,
    // which end when it is removed.
    const auto measureAgain = [this](const EventArgs& args) { return handleChildMoved(args); };
    for (const String* event : {&EventShown, &EventHidden})
        d_eventConnections.emplace(child, child->subscribeEvent(*event, measureAgain));
}

ScrollablePane::ScrollablePane(const String& type, const String& name) : Extended(type, name)
{
    static WidgetProperty<ScrollablePane> pageScrollMode(
        "PageScrollMode", "False", &ScrollablePane::m_pageScrollMode,
        "Property to get/set the setting whether enable pagescroll mode.  Value is either \"True\" or \"False\".");
    addProperty(&pageScrollMode);
    d_slideEnabled = true;
    EnableDrag(true);
    subscriberEventDrag({&ScrollablePane::HandleMouseDrag, this});
}

void ScrollablePane::initialiseComponents()
{
    // The hidden bars still hold the scroll position, which the code below reads and sets.
    inertial(getVertScrollbar()).keepHidden();
    inertial(getHorzScrollbar()).keepHidden();
    inertial(getHorzScrollbar()).setDragVertical(false);
    Extended::initialiseComponents();
    content().setMouseInputPropagationEnabled(false); // or the pane would take its touches half way through
    scrollByDragsOn(content());
}

void ScrollablePane::destroy()
{
    // The library would crash on a pane that never got a look.
    if (!putOffDestruction(*this))
        hasLook() ? CEGUI::ScrollablePane::destroy() : Window::destroy();
}

void ScrollablePane::EnableHorzScrollBar(bool on)
{
    m_horizontal = on;
    // The spans are now taken along the other axis, so other children may be in view.
    UpdateChildsShow();
}

void ScrollablePane::addChild_impl(CEGUI::Element* element)
{
    Extended::addChild_impl(element);
    auto& child = static_cast<Window&>(*element);
    // Parts of the look, such as the bars, are no content and mustn't scroll the pane when
    // dragged.
    if (child.isAutoWindow())
        return;
    // A window that is gone has lost its connections. Its entry is removed by that sign alone,
    // without touching the pointer, so the map doesn't grow as children come and go.
    std::erase_if(m_subscriptions, [](const auto& entry) { return !entry.second.drag.connected(); });
    scrollByDragsOn(child);
    EnableAllChildDrag(&child);
}

void ScrollablePane::EnableAllChildDrag(Window* window)
{
    if (!window)
        return;
    for (Window* child : internals::drawList(*window)) {
        // The container is a part of the look as well, but the content lies in it. Passing over it
        // would end the walk at once when it starts from the pane.
        if (child->isAutoWindow() && child != &content())
            continue;
        scrollByDragsOn(*child);
        EnableAllChildDrag(child);
    }
}

void ScrollablePane::scrollByDragsOn(Window& window)
{
    // It may be taken out of the pane again.
    const auto isInside = [this, &window] { return window.isAncestor(this); };
    auto& [drag, press] = m_subscriptions[&window];
    // Connected only once, however often the window is reached; a second connection would scroll
    // twice for one drag.
    if (!drag.connected()) {
        of(window).EnableDrag(true);
        drag = of(window)
                   .gestures()
                   .recognizer(Gesture::GestureRecognizerType::Pan)
                   .subscribeEvent(Recognizer::EventGestureRecognized,
                                   [=, this](const EventArgs& e) { return isInside() && HandleMouseDrag(e); });
    }
    if (!press.connected()) {
        press = window.subscribeEvent(EventMouseButtonDown, [=, this](const EventArgs&) {
            // A press on a child stops a running snap, as one on the pane itself does.
            if (isInside())
                m_snap.reset();
            return true;
        });
    }
}

bool ScrollablePane::HandleMouseDrag(const EventArgs& e)
{
    if (!hasLook() || !ExistNonAutoChildren())
        return true;
    Recognizer& pan = *static_cast<const GestureEventArgs&>(e).d_Recognizer;
    Scrollbar& bar = drivingScrollbar();
    bar.onMouseDrag(&pan);
    tellOfPagePull(*this, bar, pan, EventNamespace);

    // Snaps only between the two ends; at an end the content already rests against the edge. The
    // pane may be dying by now, since moving the bar raises events.
    if (pan.phase() == Gesture::Phase::Ended && m_pageScrollMode && !isDying(*this) && bar.getScrollPosition() > 0 &&
        bar.getScrollPosition() < bar.getMaxScrollPosition()) {
        // Ends the bar's own motion, so that the snap alone moves it.
        bar.Stop();
        StartPageScroll();
    }
    return true;
}

void ScrollablePane::onMouseButtonDown(MouseEventArgs& e)
{
    m_snap.reset();
    Extended::onMouseButtonDown(e);
}

ScrollablePane::Span ScrollablePane::spanOf(const Window& child) const
{
    Rectf area = content().areaOf(child);
    // Puts the span on the scale of the scroll position, where the content begins at 0 even if a
    // child lies at a negative place.
    area.offset(d_contentRect.getPosition() * -1);
    return m_horizontal ? Span{area.left(), area.right()} : Span{area.top(), area.bottom()};
}

void ScrollablePane::StartPageScroll()
{
    const float position = drivingScrollbar().getScrollPosition();
    const float viewEnd = position + drivingScrollbar().getPageSize();
    // Looks for the first visible child, in order of index, that ends beyond the view. If there is
    // none, the pane stays where it is.
    for (size_t i = 0; i < content().getChildCount(); ++i) {
        const Window& child = *content().getChildAtIdx(i);
        const auto [start, end] = spanOf(child);
        if (!child.isVisible() || end <= viewEnd)
            continue;
        // The child's middle decides. With the view from 100 to 300, a child from 220 to 340 is
        // more than half in view, so the pane goes on by 40 to 140. One from 250 to 400 is not, so
        // it goes back by 50 and the child leaves the view.
        const float way = (viewEnd > (start + end) / 2 ? end : start) - viewEnd;
        // Without a scroll time the speed is 0, and the next updateSelf() jumps to the target.
        m_snap = Snap{position + way, m_pageScrollTime > 0 ? way / m_pageScrollTime : 0};
        return;
    }
}

void ScrollablePane::updateSelf(float elapsed)
{
    Extended::updateSelf(elapsed);
    if (!m_snap || isDying(*this))
        return;
    Scrollbar& bar = drivingScrollbar();
    m_snap->elapsed += elapsed;
    if (m_snap->elapsed < m_pageScrollTime)
        bar.setScrollPosition(bar.getScrollPosition() + elapsed * m_snap->speed);
    else
        bar.setScrollPosition(std::exchange(m_snap, std::nullopt)->target);
}

void ScrollablePane::cleanupNonAutoChildren()
{
    content().cleanupNonAutoChildren();
}

void ScrollablePane::UpdateChildsShow()
{
    if (!hasLook() || isDying(*this))
        return;
    const float viewStart = drivingScrollbar().getScrollPosition();
    const float viewEnd = viewStart + drivingScrollbar().getPageSize();
    // The children now in view are appended behind the old entries, which are erased at the end.
    // With A and B known and B and C in view, the list grows to A, B, B, C and shrinks to B, C;
    // only C has arrived.
    const auto known = static_cast<std::ptrdiff_t>(m_childrenInView.size());
    std::vector<Window*> arrived;
    for (Window* child : internals::drawList(content())) {
        // A child that just touches the edge of the view counts as in it.
        if (const auto [start, end] = spanOf(*child); end < viewStart || start > viewEnd) {
            of(child).setNeedRender(false);
            continue;
        }
        if (std::count(m_childrenInView.begin(), m_childrenInView.begin() + known, child) == 0)
            arrived.push_back(child);
        m_childrenInView.push_back(child);
    }
    m_childrenInView.erase(m_childrenInView.begin(), m_childrenInView.begin() + known);
    for (Window* child : arrived) // a handler may change the content
        child->invalidate();
}

void ScrollablePane::onSized(CEGUI::ElementEventArgs& e)
{
    // The library sets up the bars for the new size first; the view is worked out from their page
    // size.
    Extended::onSized(e);
    UpdateChildsShow();
}

void ScrollablePane::onContentPaneChanged(WindowEventArgs& e)
{
    UpdateChildsShow();
    Extended::onContentPaneChanged(e);
}

void ScrollablePane::onContentPaneScrolled(WindowEventArgs& e)
{
    // The library calls this when a bar's position changes, so drags and snaps both lead here.
    Extended::onContentPaneScrolled(e);
    UpdateChildsShow();
}

} // namespace gui
