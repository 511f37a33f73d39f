/*
 * Looks up what the configuration tables say of a skill, from its id alone. `rowOf` chooses the
 * table by the skill's kind and copies the common columns into a `SkillRow`, from which the
 * getters take one field each. The two tests of use read the tables themselves, as they need
 * columns that `SkillRow` doesn't have.
 */
#include "config/npc.h"
#include "config/skill.h"
#include "game/battle/battle.h"
#include "game/role/skills/skill_manager.h"

using namespace kestal::gsp::skill;

namespace {

constexpr int kDefaultEffect = 15;

/// What the tables of skills have in common.
struct SkillRow {
    std::wstring name;
    int icon = 0;
    int targetType = 0;
    int effect = 0;
};

// Life, miscellaneous and unknown skills end in `default` with an empty name and zeros: 310202 is
// a life skill, so its name comes back empty.
SkillRow rowOf(int skill)
{
    switch (GetSkillTypeByID(skill)) {
    case eSkillTypeOther:
    case eSkillTypeSchool:
    case eSkillTypeAwake: {
        const auto& row = GetCSkillitemTableInstance().getRecorder(skill);
        return {row.skillname, row.normalIcon, row.targettype, row.effectid};
    }
    case eSkillTypeMarriage: {
        // The companions' skills lie among these ids, and their table names them all.
        const auto& shown = kestal::gsp::npc::GetCXiakeskillTableInstance().getRecorder(skill);
        // The target and the effect still come from the common table, under the same id.
        const auto& used = GetCSkillitemTableInstance().getRecorder(skill);
        return {shown.skillname, shown.icon, used.targettype, used.effectid};
    }
    case eSkillTypePet: {
        const auto& row = GetCPetSkillConfigTableInstance().getRecorder(skill);
        return {row.skillname, row.icon, row.targettype, row.effectid};
    }
    case eSkillTypeEquip: {
        const auto& row = GetCEquipSkillTableInstance().getRecorder(skill);
        return {row.name, row.icon, row.targettype, row.effectid};
    }
    default: return {};
    }
}

} // namespace

std::wstring CRoleSkillManager::GetSkillNameByID(int skill)
{
    return rowOf(skill).name;
}

int CRoleSkillManager::GetSkillIconByID(int skill)
{
    return rowOf(skill).icon;
}

int CRoleSkillManager::GetSkillUseType(int skill)
{
    return rowOf(skill).targetType;
}

int CRoleSkillManager::GetSkillEffectID(int skill)
{
    // Awake skills get the default whatever their row says. For the others an effect of 0 means
    // none was given, which covers the empty row too, so the result is 15 in both cases.
    const int effect = GetSkillTypeByID(skill) == eSkillTypeAwake ? 0 : rowOf(skill).effect;
    return effect == 0 ? kDefaultEffect : effect;
}

bool CRoleSkillManager::IsSkillCanUsedInBattle(int skill)
{
    const eSkillType kind = GetSkillTypeByID(skill);
    // Watching a battle rules out only these two kinds; the answers below don't depend on it.
    if (kind == eSkillTypeOther || kind == eSkillTypeSchool)
        return (GetCSkillitemTableInstance().getRecorder(skill).bCanUseInBattle & kSkillInBattle) &&
               !isWatchingBattle();
    if (kind == eSkillTypePet)
        return GetCPetSkillConfigTableInstance().getRecorder(skill).skilltype == kActivePetSkill;
    // Equipment and marriage skills pass without a look at their rows. Life, miscellaneous and
    // awake skills don't pass.
    return kind == eSkillTypeEquip || kind == eSkillTypeMarriage;
}

bool CRoleSkillManager::IsSkillCanUsedOutBattle(int skill)
{
    const eSkillType kind = GetSkillTypeByID(skill);
    // The masked number becomes a bool: values 2 and 3 give true, value 1 gives false.
    if (kind == eSkillTypeOther || kind == eSkillTypeSchool)
        return GetCSkillitemTableInstance().getRecorder(skill).bCanUseInBattle & kSkillOutOfBattle;
    return kind == eSkillTypeLife || kind == eSkillTypeZaxue;
}
