#pragma once

#include "gui/widgets/cells/icon_box.h"

#include <cstdint>

namespace gui {

/// The name that scripts know.
using SkillBoxTextUnit = TextUnit;

/// Shows one skill, in 96 × 96 pixels. An unknown picture is logged and changes nothing.
class SkillBox : public IconBox {
public:
    static inline const String WidgetTypeName{"CEGUI/SkillBox"}, EventNamespace{"SkillBox"};
    /// At the press, or at the tap in something that scrolls, with its MouseEventArgs.
    static inline const String EventOnClick{"SKillBoxClick"};

    /// All units start at the bottom left.
    enum SkillBoxTextType { TopLeft, BottomLeft, BottomRight };

    SkillBox(const String& type, const String& name);

    void SetSkillID(int id) { m_skillId = id; }
    int GetSkillID() const { return m_skillId; }
    void SetSkillDueDate(int64_t date) { m_dueDate = date; }
    int64_t GetSkillDueDate() const { return m_dueDate; }
    void SetCanPickedInBattle() { m_canBePickedInBattle = true; }
    bool IsCanPickedInBattle() const { return m_canBePickedInBattle; }
    /// Whether the background picture also shows behind an icon.
    void SetBackgroundDynamic(bool on) { setAndRedraw(*this, m_backgroundDynamic, on); }
    bool GetBackgroundDynamic() const { return m_backgroundDynamic; }
    /// The highlight shows the selection, not the finger.
    bool isMouseOn() const { return m_selected; }
    /// The text at the bottom left stays.
    void Clear();

    void draw(const Painter& painter) const;
    void onTap(MouseEventArgs& e) override { tellTap(e, EventOnClick, EventNamespace); }

protected:
    void onMouseEnters(MouseEventArgs&) override {}
    void onMouseLeaves(MouseEventArgs&) override {}
    void onMouseButtonDown(MouseEventArgs& e) override { tellPress(e, EventOnClick, EventNamespace); }
    const CEGUI::Image* imageNamed(const String& imageset, const String& image) const override;

private:
    int m_skillId = 0;
    int64_t m_dueDate = 0;
    bool m_backgroundDynamic = false;
    bool m_canBePickedInBattle = false;
};

} // namespace gui
