#pragma once

#include "gui/widgets/cells/icon_box.h"

namespace gui {

/// A plain icon of 48 × 48 pixels with an id. It has no texts, and doesn't show that it is selected.
class GameBox : public IconBox {
public:
    static inline const String WidgetTypeName{"CEGUI/GameBox"}, EventNamespace{"GameBox"};
    /// At the press, or at the tap in something that scrolls, with its MouseEventArgs.
    static inline const String EventOnClick{"GameBoxClick"};

    GameBox(const String& type, const String& name) : IconBox(type, name) { fixSize(48); }

    void SetGameBoxID(int id) { m_id = id; }
    int GetGameBoxID() const { return m_id; }

    void Clear()
    {
        setUserData(nullptr);
        SetImage(nullptr);
        SetSourceBox("");
        m_id = 0;
    }

    void draw(const Painter& painter) const
    {
        const Rectf area = painter.area("GameBoxRenderingArea");
        if (getEffectiveAlpha() > 0) // the icon doesn't fade, but a dimmed dialog must leave nothing behind
            drawIconOnBackground(painter, area, area, 1);
    }
    void onTap(MouseEventArgs& e) override { tellTap(e, EventOnClick, EventNamespace); }

protected:
    void onMouseButtonDown(MouseEventArgs& e) override { tellPress(e, EventOnClick, EventNamespace); }

private:
    int m_id = 0;
};

} // namespace gui
