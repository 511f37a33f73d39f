/*
 * Puts a skill into a box and picks the tooltip by the skill's kind. The box itself holds the
 * skill id, so the event handlers read it back from there and this class keeps no state of its
 * own. Role skills of three kinds share one tooltip dialog and pet skills have another; showing
 * and hiding make the same choice, and for other kinds no tooltip is touched.
 */
#include "game/ui/cells/skill_box_control.h"

#include "config/skill.h"
#include "game/role/skills/skill_manager.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/pet_tips.h"
#include "game/ui/tooltips/skill_tips.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kLockedBoxTip = 142282;
/// A press on their disabled box is left to what lies under it.
constexpr int kSilentLifeSkills[] = {310101, 310201};

bool isRoleSkill(eSkillType kind)
{
    return kind == eSkillTypeOther || kind == eSkillTypeSchool || kind == eSkillTypeMarriage;
}

// Null for an event that isn't of a window, and for a window that isn't a skill box. Both handlers
// cope with that.
const gui::SkillBox* boxOf(const gui::EventArgs& args)
{
    const auto* event = dynamic_cast<const gui::WindowEventArgs*>(&args);
    return event ? dynamic_cast<const gui::SkillBox*>(event->window) : nullptr;
}

void hideIfShown(CDialog* tooltip)
{
    if (tooltip && tooltip->IsVisible())
        tooltip->SetVisible(false);
}

} // namespace

CSkillBoxControl* CSkillBoxControl::GetInstance()
{
    static CSkillBoxControl control;
    return &control;
}

void CSkillBoxControl::SetSkillInfo(gui::SkillBox* box, int skillId, int64_t expiry)
{
    if (!box)
        return;
    box->SetSkillID(skillId);
    box->SetSkillDueDate(expiry);
    // Two steps: the skill id gives the number of its icon, and that number gives the picture.
    box->SetImage(GetIconManager()->GetSkillIconByID(CRoleSkillManager::GetSkillIconByID(skillId)));
    // Wipes the text that ClearSkillInfo leaves on a locked box.
    box->setTooltipText({});
}

void CSkillBoxControl::ClearSkillInfo(gui::SkillBox* box, bool locked)
{
    if (!box)
        return;
    box->SetSkillID(0);
    box->SetSkillDueDate(0);
    if (locked)
        box->SetImage("BaseControl", "PetSkillLock");
    else
        box->SetImage(nullptr);
    box->setTooltipText(locked ? gui::fromWide(TipText(kLockedBoxTip)) : gui::String());
}

std::wstring CSkillBoxControl::GetSkillNamebyID(int skillId)
{
    // The names lie in different tables, so the kind has to be known first. Kinds without a case
    // of their own are left to the skill manager.
    switch (GetSkillTypeByID(skillId)) {
    case eSkillTypeLife: return kestal::gsp::skill::GetCLifeSkillTableInstance().getRecorder(skillId).name;
    case eSkillTypeMarriage: return kestal::gsp::skill::GetCSkillitemTableInstance().getRecorder(skillId).skillname;
    case eSkillTypeAwake: return {};
    default: return CRoleSkillManager::GetSkillNameByID(skillId);
    }
}

bool CSkillBoxControl::HandleShowSkilltips(const gui::EventArgs& args)
{
    const gui::SkillBox* box = boxOf(args);
    if (!box)
        return true;
    const int skill = box->GetSkillID();
    if (const eSkillType kind = GetSkillTypeByID(skill); isRoleSkill(kind)) {
        const gui::Vector2f corner = box->getPixelPosition();
        CAcupointSkillTipsDlg::GetSingletonDialog()->RefreshAcupointSkillTips(skill, corner.d_x, corner.d_y, 0, false);
    } else if (kind == eSkillTypePet) {
        CPetSkillTipsDlg::ShowFor(*box);
    }
    // False only for a disabled box with one of the silent skills. So 310101 gives false while its
    // box is disabled and true once it is enabled, and a disabled box with another skill gives
    // true.
    return !box->isEffectiveDisabled() || std::ranges::count(kSilentLifeSkills, skill) == 0;
}

void CSkillBoxControl::HandleShowSkilltips(int skillId, int level)
{
    const eSkillType kind = GetSkillTypeByID(skillId);
    // Tested before isRoleSkill, which holds for this kind too and would pass the level on.
    if (kind == eSkillTypeOther)
        CAcupointSkillTipsDlg::GetSingletonDialog()->RefreshAcupointSkillTips(skillId, 0, 0, 1, false);
    else if (isRoleSkill(kind))
        CAcupointSkillTipsDlg::GetSingletonDialog()->RefreshAcupointSkillTips(skillId, 0, 0, level, true);
    else if (kind == eSkillTypePet)
        CPetSkillTipsDlg::GetSingletonDialog()->ShowPetSkillTips(skillId, 0, 0);
}

bool CSkillBoxControl::HandleHideSkilltips(const gui::EventArgs& args)
{
    const gui::SkillBox* box = boxOf(args);
    // Without a box the kind is that of skill 0. GetSingleton may give null here, which
    // hideIfShown accepts, so a tooltip that doesn't exist needs no special case.
    if (const eSkillType kind = GetSkillTypeByID(box ? box->GetSkillID() : 0); isRoleSkill(kind))
        hideIfShown(CAcupointSkillTipsDlg::GetSingleton());
    else if (kind == eSkillTypePet)
        hideIfShown(CPetSkillTipsDlg::GetSingleton());
    return true;
}
