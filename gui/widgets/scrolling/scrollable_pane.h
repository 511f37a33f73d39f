#pragma once

#include "gui/widgets/scrolling/scrollbar.h"

#include <optional>
#include <unordered_map>
#include <vector>

namespace gui {

/// The content of a pane. Its hidden children take no room.
class ScrolledContainer : public Extended<CEGUI::ScrolledContainer> {
public:
    using Extended::Extended;

    Rectf getChildExtentsArea() const;
    /// Where a child lies in the content.
    Rectf areaOf(const Window& child) const;

protected:
    void onContentChanged(WindowEventArgs& e) override;
    void addChild_impl(CEGUI::Element* element) override;
};

/// Scrolls in one direction by a finger on any of its content. Its scroll bars never show.
class ScrollablePane : public Extended<CEGUI::ScrollablePane> {
public:
    /// A pull past the start or the end was let go. They carry the release's MouseEventArgs.
    static inline const String& EventPrePage = gui::EventPrePage;
    static inline const String& EventNextPage = gui::EventNextPage;

    ScrollablePane(const String& type, const String& name);

    void EnableHorzScrollBar(bool on);
    void EnableVertScrollBar(bool on) { EnableHorzScrollBar(!on); }
    /// Lets a drag on anything inside `window` scroll the pane. Adding a child does so for what it holds by then.
    /// A second call does no harm.
    void EnableAllChildDrag(Window* window);

    /// In this mode the content comes to rest with a whole child at the end of the view.
    void EnablePageScrollMode(bool on) { m_pageScrollMode = on; }
    bool getPageScrollMode() const { return m_pageScrollMode; }
    void setPageScrollTime(float seconds) { m_pageScrollTime = seconds; }
    float getPageScrollTime() const { return m_pageScrollTime; }
    void StartPageScroll();

    bool ExistNonAutoChildren() const { return getContentPane()->getChildCount() > 0; }
    void cleanupNonAutoChildren() override;
    /// Puts off the redrawing of children until they come into view.
    void UpdateChildsShow();

    /// The bar of the direction in which it scrolls.
    Scrollbar& drivingScrollbar() const { return inertial(m_horizontal ? getHorzScrollbar() : getVertScrollbar()); }
    using Extended::onMouseSlide;
    void onMouseSlide(MouseEventArgs& e) { inertial(getVertScrollbar()).onMouseSlide(e); }

    void initialiseComponents() override;
    void destroy() override;

protected:
    void addChild_impl(CEGUI::Element* child) override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onSized(CEGUI::ElementEventArgs& e) override;
    void onContentPaneChanged(WindowEventArgs& e) override;
    void onContentPaneScrolled(WindowEventArgs& e) override;
    void updateSelf(float elapsed) override;

private:
    struct Span {
        float start, end;
    };

    struct Snap {
        float target, speed;
        float elapsed = 0;
    };

    struct Subscriptions {
        CEGUI::Event::ScopedConnection drag, press;
    };

    ScrolledContainer& content() const { return static_cast<ScrolledContainer&>(*getScrolledContainer()); }
    bool hasLook() const { return d_contentChangedConn.isValid(); }
    /// Along the direction of scrolling, in the units of the bar.
    Span spanOf(const Window& child) const;
    void scrollByDragsOn(Window& window);
    bool HandleMouseDrag(const EventArgs& e);

    bool m_horizontal = false;
    bool m_pageScrollMode = false;
    float m_pageScrollTime = 0.2f;
    std::optional<Snap> m_snap;
    // The windows in these two are only compared, and may be gone.
    std::unordered_map<const Window*, Subscriptions> m_subscriptions;
    std::vector<const Window*> m_childrenInView;
};

} // namespace gui
