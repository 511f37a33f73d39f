/*
 * Shows the icon of a skill while the player moves it. InputSkill looks the skill up in the table
 * for its type and shows the cell only if it is learned and may float. ClearSkill hides it again
 * and forgets the skill and its source. A click either does that directly or asks the player
 * first, depending on the source.
 */
#include "game/ui/cells/float_skill_dialog.h"

#include "config/skill.h"
#include "game/role/skills/skill_manager.h"
#include "game/ui/icons/icon_manager.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kDropSkillQuestion = 143050;
constexpr int kPassiveEquipSkill = 1;

struct FloatingSkill {
    std::optional<int> icon;
    bool floats = true;
};

// A row with the id kNoId stands for a missing entry, so its other fields are not used and the
// icon stays empty.
FloatingSkill floatingOf(const auto& row, int icon, bool floats = true)
{
    return row.id == XMLCONFIG::kNoId ? FloatingSkill{} : FloatingSkill{icon, floats};
}

FloatingSkill floatingSkill(int id)
{
    using namespace kestal::gsp::skill;
    switch (GetSkillTypeByID(id)) {
    case eSkillTypeOther:
    case eSkillTypeSchool:
    case eSkillTypeMarriage: {
        const auto& row = GetCSkillitemTableInstance().getRecorder(id);
        // A skill with bCanUseInBattle at 0 has an icon but does not float.
        return floatingOf(row, row.normalIcon, row.bCanUseInBattle != 0);
    }
    case eSkillTypePet: {
        const auto& row = GetCPetSkillConfigTableInstance().getRecorder(id);
        return floatingOf(row, row.icon);
    }
    case eSkillTypeLife: {
        const auto& row = GetCLifeSkillTableInstance().getRecorder(id);
        return floatingOf(row, row.icon);
    }
    case eSkillTypeEquip: {
        const auto& row = GetCEquipSkillTableInstance().getRecorder(id);
        // Equipment skills of type 1 stay where they are, and other types may be moved.
        return floatingOf(row, row.icon, row.skilltype != kPassiveEquipSkill);
    }
    default: return {};
    }
}

} // namespace

void CFloatSkillDlg::OnCreate()
{
    m_cell->setAlwaysOnTop(true);
    m_cell->setMousePassThroughEnabled(true);
    m_cell->SetBackGroundEnable(false);
}

void CFloatSkillDlg::InputSkill(int skillId, bool showText, int source)
{
    // Source and text are set before the check, so they change even for a skill that is then
    // turned away. The skill id changes only when the cell is shown.
    m_source = source;
    m_text->setVisible(showText);
    const FloatingSkill skill = floatingSkill(skillId);
    if (!GetRoleSkillManager()->IsSkillLearned(skillId) || !skill.floats)
        return;
    if (skill.icon)
        m_cell->SetImage(GetIconManager()->GetSkillIconByID(*skill.icon));
    SetVisible(true);
    m_skillId = skillId;
}

void CFloatSkillDlg::ClearSkill()
{
    SetVisible(false);
    m_source = m_skillId = 0;
    m_text->hide();
    m_cell->SetImage(nullptr);
}

void CFloatSkillDlg::LeftClickFloatCell()
{
    // Source 0 needs no question, so the skill is let go at once. For any other source the skill
    // id goes along with the question to say which skill is meant.
    if (m_source == 0)
        ClearSkill();
    else
        Ask(this, eConfirmDropSkill, TipText(kDropSkillQuestion), [] {}, {.id = m_skillId});
}
