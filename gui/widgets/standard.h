#pragma once

#include "gui/window/extended.h"

// The library's widgets that differ from it only in a point or two.

namespace gui {

/// The plain window, of the type "DefaultWindow".
class GUISheet : public Extended<CEGUI::DefaultWindow> {
public:
    using Extended::Extended;

    /// Makes the window a handle that drags the plain window it lies in.
    void setDragMovingEnabled(bool on) { m_isHandle = on; }
    void onDragMove(const Vector2f& delta) override;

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

class ComboDropList : public Extended<CEGUI::ComboDropList> {
public:
    using Extended::Extended;

    bool keepsCapture() const override { return true; }
};

class ItemListbox : public Extended<CEGUI::ItemListbox> {
public:
    using Extended::Extended;

    /// The pane has gone with the other children, and the library would destroy it a second time.
    ~ItemListbox() override { d_pane = nullptr; }
};

class ScrollablePane : public Extended<CEGUI::ScrollablePane> {
public:
    using Extended::Extended;

protected:
    /// The library would crash on a pane that never got a look.
    void destroy() override { d_contentChangedConn.isValid() ? Extended::destroy() : Window::destroy(); }
};

class Spinner : public Extended<CEGUI::Spinner> {
public:
    using Extended::Extended;

protected:
    String getTextFromValue() const override;
};

/// Stands above and to the left of the pointer, where the finger doesn't hide it.
class Tooltip : public Extended<CEGUI::Tooltip> {
public:
    Tooltip(const String& type, const String& name);

    void positionSelf();

protected:
    void onShown(WindowEventArgs& e) override;
    void onTextChanged(WindowEventArgs& e) override;
};

} // namespace gui
