/*
 * Fills the panel with the skills of whoever is being commanded and turns a tap on one into a
 * battle command. Opening it hides that one's command bar and puts each skill into the next empty
 * box. A left tap stores the skill in the battle manager, then either sends the command at once or
 * switches to the targeting cursor and hides the boxes. Cancel steps back one stage at a time:
 * from targeting to the boxes, from the boxes to the command bar. Who is commanded is asked of the
 * battle manager each time, not kept here.
 */
#include "game/battle/dialogs/skill_panel.h"

#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "config/rules/skills.h"
#include "config/skill.h"
#include "game/battle/dialogs/command_bar.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/skills/skill_manager.h"
#include "game/ui/cells/skill_box_control.h"
#include "gui/text/strings.h"
#include "ui/kit/rich_text.h"

namespace {

/// The use type of a skill that needs no target.
constexpr int kOnTheCaster = 1;

enumMainBattler commanded()
{
    return GetBattleManager()->GetOperateMainBatterType();
}

// The pet's bar is reached through script, the character's is a dialog that may not exist just now
// and is then passed over. When neither of the two is being commanded, nothing changes.
void showCommandBar(bool visible)
{
    if (commanded() == eMainBattlerPet)
        CallScriptFunction("PetOperateDlg.CSetVisible", visible);
    else if (auto* bar = CCharacterOperateDlg::GetSingleton(); bar && commanded() == eMainBattlerChar)
        bar->SetOperateDlgVisible(visible);
}

std::vector<int> offeredSkills()
{
    std::vector<int> skills;
    if (commanded() == eMainBattlerChar)
        GetRoleSkillManager()->GetCanUseSkills(skills);
    else if (commanded() == eMainBattlerPet)
        CRoleSkillManager::GetPetSkills(skills);
    // Attack and defend are commands of their own; left in the list, each would use up one of the
    // six boxes.
    std::erase_if(skills, [](int skill) { return skill == kAttackCommand || skill == kDefendCommand; });
    return skills;
}

bool needsTarget(int skill)
{
    return CRoleSkillManager::GetSkillUseType(skill) != kOnTheCaster;
}

// Gives 0 for null, for a window that is not a skill box and for an empty box, so callers need
// only one test.
int skillIn(const gui::Window* window)
{
    const auto* box = dynamic_cast<const gui::SkillBox*>(window);
    return box ? box->GetSkillID() : 0;
}

} // namespace

void CBattleSkillPanel::OnCreate()
{
    GetWindow()->setMousePassThroughEnabled(true);
    // The declaration of the boxes binds only the press, which shows the tip. The tap that chooses
    // a skill is a separate event and has to be bound here.
    for (const auto& box : m_boxes)
        subscribe(*box, gui::Window::EventMouseClick, &CBattleSkillPanel::HandleTap);
    RefershSkills();
}

void CBattleSkillPanel::DestroyDialog()
{
    // What follows uses no member, so it does not depend on what the base call leaves of this
    // object.
    CSingletonDialog::DestroyDialog();
    CBattleSkillTip::OnExit();
    // Targeting hides these buttons through ShowSkill(false), and a panel closed in that state
    // must bring them back.
    CallScriptFunction("BattleAutoAndSettingButtonVisible", true);
}

void CBattleSkillPanel::RefershSkills()
{
    showCommandBar(false);
    for (const int skill : offeredSkills()) {
        // GetFreePos finds the first box whose skill ID is 0, so each filled box moves the search
        // on by one. With six boxes taken it gives -1, and a seventh skill is left out.
        if (const int place = GetFreePos(); place >= 0) {
            CSkillBoxControl::SetSkillInfo(&*m_boxes[place], skill);
            m_boxes[place]->show();
        }
    }
}

int CBattleSkillPanel::GetFreePos() const
{
    for (int place = 0; place < kBoxCount; ++place)
        if (m_boxes[place]->GetSkillID() == 0)
            return place;
    return -1;
}

void CBattleSkillPanel::ShowSkill(bool visible)
{
    CallScriptFunction("BattleAutoAndSettingButtonVisible", visible);
    for (const auto& box : m_boxes)
        box->setVisible(visible);
}

void CBattleSkillPanel::HandlePress(const gui::MouseEventArgs& press)
{
    if (const int skill = skillIn(press.window); skill != 0 && press.button == CEGUI::LeftButton)
        CBattleSkillTip::GetSingletonDialogAndShowIt()->SetSkill(skill);
}

void CBattleSkillPanel::HandleTap(const gui::MouseEventArgs& tap)
{
    const int skill = skillIn(tap.window);
    if (skill == 0 || tap.button != CEGUI::LeftButton)
        return;

    CBattleManager& battle = *GetBattleManager();
    // Must come before both branches, because SendBattleCommand is given only the battler and the
    // kind of operation, not the skill.
    battle.SetCurSelectedSkillID(skill);
    if (needsTarget(skill)) {
        GetGameOperateState()->ChangeGameCursorType(eCursorBattleSkill);
        m_targeting = true;
        ShowSkill(false);
    } else {
        battle.SendBattleCommand(battle.GetOperateMainBatterID(), eSkillOperate);
    }
}

void CBattleSkillPanel::HandleCancelClicked()
{
    // Reads and clears the flag in one step, so a first cancel ends the targeting and a second one
    // closes the panel.
    if (std::exchange(m_targeting, false)) {
        // The skill stays on the cursor.
        ShowSkill(true);
        CBattleSkillTip::OnExit();
    } else {
        OnClose();
        showCommandBar(true);
    }
}

void CBattleSkillTip::SetSkill(int skillId)
{
    using namespace kestal::gsp::skill;
    if (skillId == 0)
        return;
    if (commanded() == eMainBattlerPet) {
        const auto& row = GetCPetSkillConfigTableInstance().getRecorder(skillId);
        show(row.id, row.skillname, row.skilldescribe, false);
    } else if (const auto& row = GetCSkillitemTableInstance().getRecorder(skillId);
               commanded() == eMainBattlerChar && row.id != XMLCONFIG::kNoId) {
        // A character's description depends on the proficiency reached in the skill, while a pet's
        // is taken from its row as it stands.
        const int proficiency = GetRoleSkillManager()->GetRoleSkillProficiency(skillId);
        show(skillId, row.skillname, rules::skillStageDescription(skillId, proficiency), true);
    }
}

void CBattleSkillTip::show(int skillId, const std::wstring& name, const std::wstring& description, bool endsLine)
{
    ui::setText(*m_name, gui::fromWide(name));
    ui::setRichText(*m_description, description);
    if (endsLine) {
        m_description->AppendBreak();
        m_description->Refresh();
    }
    CSkillBoxControl::SetSkillInfo(&*m_icon, skillId);
}
