#pragma once

#include "base/events.h"
#include "base/singleton.h"
#include "engine/base/timer.h"
#include "game/role/skills/skill_kinds.h"

#include <map>
#include <memory>
#include <string>
#include <vector>

namespace CEGUI {
class Window;
}
struct stSkillIconFly;
struct stUseItemEffectFly;

/// A school skill; its acupoint's level opens and raises it.
struct stAcupointData {
    bool opened = false;
    int level = 0;
    std::wstring description;
};

struct LifeSkillInfo {
    int level = 0;
    int proficiency = 0;
};

/// A pause after the use of a skill.
class SkillCDControl : public Lorivane::ITimer {
public:
    void SetSkillCDSchedule(int milliseconds);
    void OnTimer() override;
    bool IsRunning() const { return m_running; }

private:
    bool m_running = false;
};

/// The role's skills and acupoints. Questions only answer; `Request...` and `Use...` also show why they refuse.
class CRoleSkillManager : public CSingleton<CRoleSkillManager> {
public:
    CRoleSkillManager();
    ~CRoleSkillManager() override;

    CBroadcastEvent EventLifeSkillUpdate; ///< all were replaced
    CEvent<int> EventLifeSkillChange;     ///< with the skill's id

    // What the tables say of a skill of any kind: skill_tables.cpp.
    static eSkillType GetSkillTypeByID(int skill) { return ::GetSkillTypeByID(skill); }
    static std::wstring GetSkillNameByID(int skill);
    static int GetSkillIconByID(int skill);
    /// Bits for whom it can be used on.
    static int GetSkillUseType(int skill);
    static int GetSkillEffectID(int skill);
    static bool IsSkillCanUsedInBattle(int skill);
    static bool IsSkillCanUsedOutBattle(int skill);

    // What the role has learned: skill_manager.cpp. Levels are 0 for what it hasn't.
    const std::map<int, int>& GetAwakeSkills() const { return m_awakeSkills; }
    const std::vector<int>& GetMarrySkills() const { return m_marriageSkills; }
    bool IsSkillLearned(int skill) const;
    int GetRoleSkillLevel(int skill) const;
    int GetRoleSkillProficiency(int skill) const { return GetRoleSkillLevel(skill); }
    int GetLifeSkillLevel(int skill) const;
    int GetLifeSkillProficiency(int skill) const;
    /// -1 for one that the role doesn't have.
    int GetAwakeSkillLevel(int skill) const;
    bool IsAwakeSkill(int skill) const { return m_awakeSkills.contains(skill); }
    int GetBackToSchoolSkill() const;
    bool IsRefineTurnedOn() const { return m_refineTurnedOn; }

    int GetRoleSkillInBattleNum() const;
    /// Attack, defend, then the battle skills in their order.
    void GetCanUseSkills(std::vector<int>& skills) const;
    /// The same for the pet in the battle; empty when there is none.
    static void GetPetSkills(std::vector<int>& skills);
    int GetAutoFightSkillID() const;

    void SetLifeSkillMap(std::map<int, LifeSkillInfo> skills);
    void UpdateLifeSkill(int skill, int level, int proficiency);
    void UpdateMarrySkill(std::vector<int> skills) { m_marriageSkills = std::move(skills); }
    void SetAwakeSkillMap(std::map<int, int> levels) { m_awakeSkills = std::move(levels); }
    /// Only one that the role has.
    void UpdateAwakeSkill(int skill, int level);
    void TurnOnRefine() { m_refineTurnedOn = true; }

    // Other, miscellaneous and equipment skills are not kept, so the role never has one.
    int GetOtherSkillLevel(int) const { return 0; }
    int GetZaxueSkillLevel(int) const { return 0; }
    int GetFlyRuneLevel() const { return GetZaxueSkillLevel(kFlyRuneSkill); }
    void OpenSuiShenShangDian();

    // Acupoints: acupoints.cpp.
    void InitRoleSkillAndAcupoint(int school);
    void UpdateRoleSkillAndAcupoint(const std::map<int, int>& levels);
    void UpdateAcupointLevel(int acupoint, int level);
    void UpdateSkillInfoWhenAcupointLevelUp(int acupoint, bool notify);
    const std::map<int, int>& GetAcupoints() const { return m_acupoints; }
    int GetAcupointLevelByID(int acupoint) const;
    int GetAllAcupointLevel() const;
    int GetMainAcupointID() const;
    bool IsAcupointFullLevel(int acupoint) const;
    bool IsAcupointHalfFullLevel(int) const { return false; }
    /// By its own level and that of the acupoint it depends on, whatever it costs.
    bool IsTheAcupointCanLevelUp(int acupoint) const;
    int64_t GetAcupointLevelUpExperienceConsume(int acupoint) const;
    int64_t GetAcupointLevelUpMoneyConsume(int acupoint) const;
    int64_t GetAcupointLevelUpAirseaConsume(int acupoint) const;
    /// 1: it can be raised; 0: only the money lacks; -1: refused. Sends nothing.
    int8_t RequestAcupointLevelUp(int acupoint) const;
    bool HasLevelUpSkill() const;

    int GetCittaLevel() const { return m_cittaLevel; }
    void OpenCittaAndAcupoint();
    void AddCittaLevelZeroTips() const;
    bool IsCittaFullLevel() const { return m_cittaLevel == 7; }
    bool CittaCanLevelUp() const { return false; }

    // Outside battle: skill_use.cpp.
    void UseSkillOutBattle(int skill);
    /// The bar of cooking has run out.
    void ActionWhileTimeUp(int);

    // What flies from a point of the screen: flights/skill_flights.cpp.
    /// Without a target, only a miscellaneous skill has somewhere to fly to.
    void AddSkillFlyEffect(int skill, float x, float y, CEGUI::Window* target = nullptr);
    void AddUseItemEffect(int itemId, float x, float y);
    void Run(int now, int delta);
    void DrawEffect();

private:
    std::vector<int> battleSkills() const;
    void cook();

    std::map<int, stAcupointData> m_schoolSkills;
    std::map<int, int> m_acupoints;
    std::map<int, LifeSkillInfo> m_lifeSkills;
    std::map<int, int> m_awakeSkills;
    std::vector<int> m_marriageSkills;
    int m_cittaLevel = 0;
    bool m_refineTurnedOn = false;
    SkillCDControl m_coolDown;
    std::vector<std::unique_ptr<stSkillIconFly>> m_flyingSkills;
    std::vector<std::unique_ptr<stUseItemEffectFly>> m_flyingLights;
};

/// Null outside the world.
inline base::Maybe<CRoleSkillManager> GetRoleSkillManager()
{
    return CRoleSkillManager::GetInstance();
}
