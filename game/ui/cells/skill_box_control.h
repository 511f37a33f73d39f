#pragma once

#include "base/life.h"
#include "gui/library.h"

#include <string>

namespace gui {
class SkillBox;
}

/// Fills skill boxes, and shows the tooltip that fits a skill's kind. A null box is ignored.
class CSkillBoxControl : public base::Life {
public:
    /// For scripts.
    static CSkillBoxControl* GetInstance();

    /// `expiry` is a server time; 0 for a skill that stays.
    static void SetSkillInfo(gui::SkillBox* box, int skillId, int64_t expiry = 0);
    static void ClearSkillInfo(gui::SkillBox* box, bool locked = false);
    /// Empty for an unknown skill, and for the kinds that have no name.
    static std::wstring GetSkillNamebyID(int skillId);

    /// Beside the box that the event is of.
    static bool HandleShowSkilltips(const gui::EventArgs& args);
    /// In the middle of the screen. `level` is described in place of the role's own.
    static void HandleShowSkilltips(int skillId, int level);
    static bool HandleHideSkilltips(const gui::EventArgs& args);
};

/// The handler for a tap on a box.
inline bool showSkillTips(const gui::EventArgs& tap)
{
    return CSkillBoxControl::HandleShowSkilltips(tap);
}
