#pragma once

#include "gui/widgets/painter.h"
#include "gui/window/extended.h"

namespace gui {

/// Shows the pictures "<name>1", "<name>2", … in a loop, and the first of them under the pointer.
class AnimationButton : public Extended<Window> {
public:
    static inline const String WidgetTypeName{"CEGUI/AnimationButton"}, EventNamespace{"AnimationButton"};
    /// With the MouseEventArgs of the tap.
    static inline const String ClickEventName{"AnimationButtonClicked"};

    AnimationButton(const String& type, const String& name);

    void SetImageSetName(const String& name) { setAndRedraw(*this, m_imageset, name); }
    /// Ignored unless the imageset has the first frame.
    void SetImageName(const String& name);
    void SetTotalFrame(int count) { m_frameCount = count; }
    /// From 1.
    int GetCurFrame() const;

    void onTap(MouseEventArgs& e) override;
    void draw(const Painter& painter) const;

protected:
    void updateSelf(float elapsed) override;
    void onMouseEnters(MouseEventArgs& e) override;
    void onMouseLeaves(MouseEventArgs& e) override;
    void onCaptureLost(WindowEventArgs& e) override;
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;

private:
    void hover(bool on, EventArgs& cause);

    String m_imageset = "CartoonBtn";
    String m_imageName;
    int m_cyclesPerSecond = 6;
    int m_frameCount = 2;
    int m_shownFrame = 1;
    double m_elapsed = 0;
    bool m_isHovered = false;
};

} // namespace gui
