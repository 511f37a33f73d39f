#pragma once

#include "gui/window/extended.h"

namespace gui {

/// One underlined line that can be tapped.
class LinkText : public Extended<CEGUI::Window> {
public:
    static const String WidgetTypeName;
    static const String EventNamespace;
    /// With the MouseEventArgs of the tap.
    static constexpr char ClickEventName[] = "LinkTextClicked";

    LinkText(const String& type, const String& name);

    /// The game hears of a tap with this id, if it is above 0.
    int GetUserID() const { return m_userId; }
    void SetUserID(int id) { m_userId = id; }
    bool isHovered() const { return m_isHovered; }
    bool isPushed() const { return m_isPushed; }
    void onTap(MouseEventArgs& e) override;

protected:
    void onMouseEnters(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;

private:
    void setState(bool hovered, bool pushed, EventArgs& cause);

    int m_userId = 0;
    bool m_isHovered = false;
    bool m_isPushed = false;
};

/// Draws into the look's "LinkTextRenderingArea".
class FalagardLinkText : public CEGUI::WindowRenderer {
public:
    explicit FalagardLinkText(const String& type) : WindowRenderer(type) {}

    void render() override;
};

} // namespace gui
