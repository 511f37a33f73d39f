/*
 * Hands incoming skill messages to `CRoleSkillManager`. Most handlers are a single call; lists are
 * first rebuilt in the form that the manager keeps. The handlers for awake skills also refresh the
 * training panel if there is one, after the manager has the new levels.
 */
#include "game/handling.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/registration.h"
#include "game/role/skills/skill_manager.h"
#include "protocol/skill.h"

using namespace kestal::gsp::skill;

namespace {

using Skills = CRoleSkillManager;

// Builds a new map, so a life skill missing from the message is forgotten. If an id comes twice,
// the later entry wins. The message's `exp` is kept as the proficiency.
void takeLifeSkills(Skills& skills, const SSendLearnedAssistSkill& sent)
{
    std::map<int, LifeSkillInfo> learned;
    for (const AssistSkill& skill : sent.assistskills)
        learned[skill.id] = {skill.level, skill.exp};
    skills.SetLifeSkillMap(std::move(learned));
}

} // namespace

void game::handleSkillMessages()
{
    onMessages(
        takeLifeSkills,
        [](Skills& skills, const SSendAcupoints& sent) { skills.UpdateRoleSkillAndAcupoint(sent.acupoints); },
        [](Skills& skills, const SUpdateAcupoint& sent) { skills.UpdateAcupointLevel(sent.acupointid, sent.level); },
        [](Skills& skills, const SOpenChakras&) { skills.OpenCittaAndAcupoint(); },
        [](Skills& skills, const SRefineSkillIsTurnOn&) { skills.TurnOnRefine(); },
        [](Skills& skills, const SSendMarrySkills& sent) {
            skills.UpdateMarrySkill({sent.marryskills.begin(), sent.marryskills.end()});
        },
        [](Skills& skills, const awake::SAwakeSkill& sent) {
            skills.SetAwakeSkillMap(sent.skills);
            if (CAcupointLevelupDlg* panel = CAcupointLevelupDlg::GetSingleton())
                panel->LoadSkills();
        },
        [](Skills& skills, const awake::SUpgradeAwakeSkill& sent) {
            skills.UpdateAwakeSkill(sent.skillid, sent.level);
            // The panel uses one method for both, so an awake skill's id goes where
            // `UpdateAcupointLevel` otherwise gets an acupoint's.
            if (CAcupointLevelupDlg* panel = CAcupointLevelupDlg::GetSingleton())
                panel->UpdateAcupointLevel(sent.skillid, sent.level);
        });
}
