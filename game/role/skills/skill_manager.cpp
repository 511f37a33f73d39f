/*
 * Answers what the role has learned and which skills it can bring to a battle. Each kind of skill
 * has its own collection, and a question first finds the right one, by the id where the kind isn't
 * given. The setters replace a whole collection or change one entry, and those for life skills
 * also raise an event.
 */
#include "game/role/skills/skill_manager.h"

#include "config/rules/skills.h"
#include "config/skill.h"
#include "config/texts.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/attributes.h"
#include "game/role/pets/pet_data.h"
#include "game/role/role.h"

using kestal::gsp::skill::GetCSkillitemTableInstance;

namespace {

constexpr int kBackToSchoolTypeText = 1193;

// These three count as learned even at level 0.
bool isKnownToAll(int lifeSkill)
{
    return lifeSkill >= 300401 && lifeSkill <= 300403;
}

/// One life skill has the level of another.
int levelGiverOf(int lifeSkill)
{
    // Only `IsSkillLearned` goes through this: asked directly, `GetLifeSkillLevel` looks up 310102
    // under its own id.
    return lifeSkill == 310102 ? 310101 : lifeSkill;
}

} // namespace

bool CRoleSkillManager::IsSkillLearned(int skill) const
{
    // Being in the map is enough, whatever the level. The switch has no case for awake skills, so
    // one that isn't in the map ends in `default`.
    if (IsAwakeSkill(skill))
        return true;
    switch (GetSkillTypeByID(skill)) {
    case eSkillTypeSchool: return valueOr(m_schoolSkills, skill).opened;
    case eSkillTypeLife:
        // Cooking counts among the other skills.
        return skill != kCookingSkill && (isKnownToAll(skill) || GetLifeSkillLevel(levelGiverOf(skill)) > 0);
    case eSkillTypeMarriage: return std::ranges::count(m_marriageSkills, skill) > 0;
    default: return false;
    }
}

int CRoleSkillManager::GetRoleSkillLevel(int skill) const
{
    return valueOr(m_schoolSkills, skill).level;
}

int CRoleSkillManager::GetLifeSkillLevel(int skill) const
{
    return valueOr(m_lifeSkills, skill).level;
}

int CRoleSkillManager::GetLifeSkillProficiency(int skill) const
{
    return valueOr(m_lifeSkills, skill).proficiency;
}

int CRoleSkillManager::GetAwakeSkillLevel(int skill) const
{
    // The -1 tells a skill that the role lacks from one that it has at level 0.
    return valueOr(m_awakeSkills, skill, -1);
}

int CRoleSkillManager::GetBackToSchoolSkill() const
{
    const std::wstring type = VARQ_UTILS::GETSTRING(kBackToSchoolTypeText);
    for (const auto& [skill, state] : m_schoolSkills)
        if (const auto& row = GetCSkillitemTableInstance().getRecorder(skill); row.id == skill && row.sType == type)
            return skill;
    return 0;
}

int CRoleSkillManager::GetRoleSkillInBattleNum() const
{
    // Goes by level, not by `opened` as `battleSkills` does. The mask picks one bit: a value of 3
    // counts, a value of 2 doesn't.
    return static_cast<int>(std::ranges::count_if(m_schoolSkills, [](const auto& skill) {
        return skill.second.level > 0 &&
               GetCSkillitemTableInstance().getRecorder(skill.first).bCanUseInBattle & kSkillInBattle;
    }));
}

std::vector<int> CRoleSkillManager::battleSkills() const
{
    std::set<int> opened;
    for (const auto& [skill, state] : m_schoolSkills)
        if (state.opened)
            opened.insert(skill);
    return rules::usableSkills(opened);
}

void CRoleSkillManager::GetCanUseSkills(std::vector<int>& skills) const
{
    // Replaces whatever the caller's list held; the two commands then go in front, which keeps the
    // order of the rest.
    skills = battleSkills();
    skills.insert(skills.begin(), {kAttackCommand, kDefendCommand});
}

int CRoleSkillManager::GetAutoFightSkillID() const
{
    return XMLCONFIG::itemOr(battleSkills(), 0);
}

void CRoleSkillManager::GetPetSkills(std::vector<int>& skills)
{
    // Cleared before the early return, so the caller never keeps the skills of an earlier pet.
    skills.clear();
    const stMainPetData* pet = fightingPet();
    // The role's data may name a fighting pet while the battle has none, so both are asked.
    if (!pet || !GetBattleManager()->mainPet())
        return;
    skills = {kAttackCommand, kDefendCommand};
    for (const auto& skill : pet->skills)
        if (kestal::gsp::skill::GetCPetSkillConfigTableInstance().getRecorder(skill.skillid).skilltype ==
            kActivePetSkill)
            skills.push_back(skill.skillid);
}

void CRoleSkillManager::SetLifeSkillMap(std::map<int, LifeSkillInfo> skills)
{
    // Stored before the event, so that a listener asking for levels gets the new ones.
    m_lifeSkills = std::move(skills);
    EventLifeSkillUpdate.Bingo();
}

void CRoleSkillManager::UpdateLifeSkill(int skill, int level, int proficiency)
{
    m_lifeSkills[skill] = {level, proficiency};
    EventLifeSkillChange(skill);
}

void CRoleSkillManager::UpdateAwakeSkill(int skill, int level)
{
    if (IsAwakeSkill(skill))
        m_awakeSkills[skill] = level;
}
