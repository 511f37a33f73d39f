#pragma once

#include "gui/widgets/buttons.h"
#include "gui/widgets/painter.h"

namespace gui {

/// A tap flips it; sliding to the left turns it on, and to the right off.
class Switch : public Button<CEGUI::PushButton> {
public:
    static inline const String WidgetTypeName{"CEGUI/Switch"}, EventNamespace{"Switch"},
        EventStatusChanged{"StatusChanged"};

    enum SwitchStatus { ON, OFF };

    Switch(const String& type, const String& name);

    SwitchStatus getStatus() const { return m_status; }
    void setStatus(SwitchStatus status);
    String getStatusString() const { return m_status == ON ? "ON" : "OFF"; }
    /// Ignores any other word than these two.
    void setStatus(const String& word);

    bool onMouseDrag(Recognizer* pan) override;
    void draw(const Painter& painter) const;

protected:
    void onMouseButtonDown(MouseEventArgs& e) override;
    void onMouseButtonUp(MouseEventArgs& e) override;

private:
    SwitchStatus m_status = ON;
    float m_pressX = 0;
};

} // namespace gui
