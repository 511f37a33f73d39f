#pragma once

#include "gui/widgets/captioned.h"

#include <memory>

// The library's widgets that differ from it only in a point or two.

namespace gui {

/// The plain window, of the type "DefaultWindow".
class GUISheet : public Captioned<CEGUI::DefaultWindow> {
public:
    using Captioned::Captioned;

    /// Makes the window a handle that drags the plain window it lies in.
    void setDragMovingEnabled(bool on) { m_isHandle = on; }
    void onDragMove(const Vector2f& delta) override;

protected:
    /// A tab control asks its panes for pages by their names, in which the library would take "/" for a path.
    CEGUI::NamedElement* getChildByNamePath_impl(const String& path) const override;

private:
    bool m_isHandle = false;
};

class FrameWindow : public Extended<CEGUI::FrameWindow> {
public:
    using Extended::Extended;

    void onDragMove(const Vector2f& delta) override;
};

class Titlebar : public Extended<CEGUI::Titlebar> {
public:
    using Extended::Extended;

protected:
    void onMouseMove(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;
};

class ItemListbox : public Extended<CEGUI::ItemListbox> {
public:
    using Extended::Extended;

    /// The pane has gone with the other children, and the library would destroy it a second time.
    ~ItemListbox() override { d_pane = nullptr; }
};

/// Its tabs may also stand below one another at the left. The property "TabPanePosition" names their side.
class TabControl : public Extended<CEGUI::TabControl> {
public:
    TabControl(const String& type, const String& name);

    /// "Top", "Bottom" or "Left".
    const char* sideOfTabs() const;
    void setSideOfTabs(const String& side);

    void initialiseComponents() override;

protected:
    void performChildWindowLayout(bool nonClientSized, bool clientSized) override;
    void selectTab_impl(Window* page) override;
    void removeButtonForTabContent(Window* page) override;

private:
    /// Those of `removed` and of pages that are gone.
    void dropLostTabs(const CEGUI::Element* removed = nullptr);
    void standTabsAtLeft();

    bool m_hasTabsAtLeft = false; ///< The library has no such position.
};

class Spinner : public Extended<CEGUI::Spinner> {
public:
    using Extended::Extended;

protected:
    String getTextFromValue() const override;
};

class GridLayoutContainer : public Extended<CEGUI::GridLayoutContainer> {
public:
    static constexpr int64_t kMostCells = 10'000; ///< Each is a window.

    GridLayoutContainer(const String& type, const String& name);

protected:
    /// As with other windows, removing a stranger has no effect.
    void removeChild_impl(CEGUI::Element* element) override;
};

/// Its children stand in a row or in a column, which a handler of one may change as they are placed.
template <class Base>
class SequentialLayoutContainer : public Extended<Base> {
public:
    using Extended<Base>::Extended;

    void layout() override;
};

using HorizontalLayoutContainer = SequentialLayoutContainer<CEGUI::HorizontalLayoutContainer>;
using VerticalLayoutContainer = SequentialLayoutContainer<CEGUI::VerticalLayoutContainer>;

class MenuItem : public Extended<CEGUI::MenuItem> {
public:
    MenuItem(const String& type, const String& name) : Extended(type, name)
    {
        d_popupWasClosed = false; // the library leaves it to chance whether the first tap clicks
    }
};

/// A handler may take away the item whose popup is opening.
template <class Base>
class Menu : public Extended<Base> {
public:
    using Extended<Base>::Extended;

protected:
    void onChildRemoved(CEGUI::ElementEventArgs& e) override;
    void onPopupOpened(WindowEventArgs& e) override;
    void onPopupClosed(WindowEventArgs& e) override;

private:
    std::unique_ptr<MenuItem> m_standIn; ///< for that item; it has no popup
};

using Menubar = Menu<CEGUI::Menubar>;
using PopupMenu = Menu<CEGUI::PopupMenu>;

/// Stands above and to the left of the pointer, where the finger doesn't hide it.
class Tooltip : public Extended<CEGUI::Tooltip> {
public:
    Tooltip(const String& type, const String& name);

    void positionSelf();
    void destroy() override;

protected:
    void updateSelf(float elapsed) override;
    void onShown(WindowEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;
};

} // namespace gui
