#pragma once

#include "gui/widgets/captioned.h"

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

/// The library takes any parent for a frame window, which a press may drag and a double tap rolls up.
class Titlebar : public Extended<CEGUI::Titlebar> {
public:
    using Extended::Extended;

protected:
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseDoubleClicked(MouseEventArgs& e) override;
    void onMouseMove(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;
};

/// The library clicks only a segment that the pointer has moved on, but a finger comes down without that.
class ListHeaderSegment : public Extended<CEGUI::ListHeaderSegment> {
public:
    using Extended::Extended;

protected:
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;
};

using Slider = ActingAtTaps<CEGUI::Slider>;

class ItemListbox : public Extended<CEGUI::ItemListbox> {
public:
    using Extended::Extended;

    /// The pane has gone with the other children, and the library would destroy it a second time.
    ~ItemListbox() override { d_pane = nullptr; }
};

/// Any window may stand in its button's place. The library would press one that is no button.
class Combobox : public Extended<CEGUI::Combobox> {
public:
    /// Its edit box shows the text.
    Combobox(const String& type, const String& name) : Extended(type, name)
    {
        setCustomRenderedStringParser(&idleParser());
    }
    void initialiseComponents() override;

protected:
    void onDropListDisplayed(WindowEventArgs& e) override;
    void onDroplistRemoved(WindowEventArgs& e) override;

private:
    bool hasButton() const;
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

} // namespace gui
