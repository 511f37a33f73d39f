/*
 * Keeps the levels of the role's acupoints and derives the school skills from them.
 * `InitRoleSkillAndAcupoint` fills both maps for a school; levels then arrive as a whole list or
 * one at a time, and `UpdateSkillInfoWhenAcupointLevelUp` carries them over to the skills before
 * the training panel is told. The questions about cost and raising read the same levels and leave
 * the arithmetic to `rules`.
 */
#include "config/role.h"
#include "config/rules/skills.h"
#include "config/skill.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/data/attributes.h"
#include "game/role/data/main_character_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/social/chat/chat.h"
#include "game/ui/reminders/warnings.h"
#include "ui/framework/ui_manager.h"

using namespace kestal::gsp;
using XMLCONFIG::kNoId;

namespace {

constexpr int kDefaultMainAcupoint = 1111;
constexpr int kAcupointRaisedTip = 142309, kAtFullLevelTip = 141229, kNeedsOtherSkillTip = 141232;
constexpr int kNoAcupointChosenTip = 141233, kLacksExperienceTip = 141228, kLacksQiTip = 142352, kSeeMasterTip = 141513;

const role::AcupointInfo& acupointRow(int acupoint)
{
    return role::GetAcupointInfoTableInstance().getRecorder(acupoint);
}

/// The highest level from which an acupoint is worth pointing out.
int highestRaisable(int roleLevel)
{
    // At role level 39 the limit is 38, at 40 it jumps to 49.
    return roleLevel < 40 ? roleLevel - 1 : roleLevel + 9;
}

// Dereferences the item manager unchecked, so whatever asks about money has to run while that
// manager exists.
bool canPay(int64_t price)
{
    return GetRoleItemManager()->CanPayWithBothMoneys(price);
}

// Shows one tip at most. When the acupoint isn't full, the tip names the first skill of the
// acupoint it depends on, with the level needed. If the role lacks that other acupoint, or no
// skill belongs to it, nothing is shown.
void tellWhyNotRaised(const CRoleSkillManager& skills, int acupoint)
{
    const role::AcupointInfo& row = acupointRow(acupoint);
    const std::vector<int>& neededSkills = acupointRow(row.dependAcupoint).pointToSkillList;
    if (skills.IsAcupointFullLevel(acupoint))
        ChatTip(kAtFullLevelTip);
    else if (skills.GetAcupoints().contains(row.dependAcupoint) && !neededSkills.empty())
        ChatTip(kNeedsOtherSkillTip, {CRoleSkillManager::GetSkillNameByID(neededSkills.front()), row.dependLevel});
}

/// From its box in the training panel, for a skill that the role uses by hand.
void letSkillFly(int skill)
{
    constexpr int kActiveTypeText = 1189;
    const auto& row = skill::GetCSkillitemTableInstance().getRecorder(skill);
    const CAcupointLevelupDlg* panel = CAcupointLevelupDlg::GetSingleton();
    const gui::Window* box = panel ? panel->GetSkillWindowBySkillID(skill) : nullptr;
    // Either bit of `bCanUseInBattle` will do, so a skill for use outside battle flies as well. A
    // skill with neither bit still flies if its type text matches.
    if (box && row.id != kNoId && (row.bCanUseInBattle != 0 || row.sType == StringText(kActiveTypeText)))
        GetRoleSkillManager()->AddSkillFlyEffect(skill, box->getPixelPosition().d_x, box->getPixelPosition().d_y);
}

void announceSkill(int skill)
{
    constexpr int kSkillLearnedTip = 141235;
    ChatTip(kSkillLearnedTip, {CRoleSkillManager::GetSkillNameByID(skill)});
    letSkillFly(skill);
    GetGameUIManager()->AddNewItemAndSkillEffect(0, 0, 0, {}, skill);
}

} // namespace

void CRoleSkillManager::InitRoleSkillAndAcupoint(int school)
{
    // An acupoint's id holds the school above its last two digits: 1111 / 100 gives school 11.
    // Nothing is cleared first, but a repeated call for the same school sets its acupoints back to
    // 0 and closes its skills.
    for (const auto& acupoint : role::GetAcupointInfoTableInstance())
        if (acupoint.id / 100 == school)
            m_acupoints[acupoint.id] = 0;
    // A skill's id holds the school above its last four digits: 110203 / 10'000 gives 11.
    const auto ofSchool = [school](const auto& row) { return row.id / 10'000 == school; };
    // Skills start closed, yet with the level that their configuration names, which need not be 0.
    for (const int id : skill::GetCSkillitemTableInstance().idsWhere(ofSchool))
        m_schoolSkills[id] = {false, role::GetSkillAcupointConfigTableInstance().getRecorder(id).initValue, {}};
}

void CRoleSkillManager::UpdateRoleSkillAndAcupoint(const std::map<int, int>& levels)
{
    for (const auto& [acupoint, level] : levels) {
        m_acupoints[acupoint] = level;
        // A level of 0 is still stored above, so the acupoint counts as one that the role has; it
        // just opens no skill.
        if (level <= 0)
            continue;
        // Without notice, since a whole list can open many skills at once and each would bring its
        // own tip and effects.
        UpdateSkillInfoWhenAcupointLevelUp(acupoint, false);
        if (CAcupointLevelupDlg* panel = CAcupointLevelupDlg::GetSingleton())
            panel->RefreshImageButtonWhenLearnAcupoint(acupoint);
    }
    GetWarningManager()->RefreshState(eLearnSkillWarning);
}

void CRoleSkillManager::UpdateAcupointLevel(int acupoint, int level)
{
    // Must come first: the update of the skills reads the level back from this map instead of
    // taking it as an argument.
    m_acupoints[acupoint] = level;
    if (const role::AcupointInfo& row = acupointRow(acupoint); row.id != kNoId)
        ChatTip(kAcupointRaisedTip, {row.name, level});
    UpdateSkillInfoWhenAcupointLevelUp(acupoint, true);
    // After the skills, whose new level it describes.
    if (CAcupointLevelupDlg* panel = CAcupointLevelupDlg::GetSingleton())
        panel->UpdateAcupointLevel(acupoint, level);
    GetWarningManager()->RefreshState(eLearnSkillWarning);
}

// Gives every skill of the acupoint the acupoint's level. A skill opens at the first level for
// which `unlockedSkillDescription` has a text, and later texts replace the earlier one. At a level
// without a text only the number changes: the old description stays and an open skill isn't
// closed.
void CRoleSkillManager::UpdateSkillInfoWhenAcupointLevelUp(int acupoint, bool notify)
{
    const std::vector<int> skills = acupointRow(acupoint).pointToSkillList;
    for (const int id : skills) {
        stAcupointData& skill = m_schoolSkills[id];
        skill.level = GetAcupointLevelByID(acupoint);
        // A skill without a configuration row keeps the level just set but is not opened.
        if (role::GetSkillAcupointConfigTableInstance().getRecorder(id).id == kNoId)
            continue;
        if (const auto description = rules::unlockedSkillDescription(id, skill.level)) {
            skill.description = *description;
            // `exchange` opens the skill and returns what it was before, so only the first opening
            // is announced. It has to stand left of `&&`, or a silent update would leave the skill
            // closed.
            if (!std::exchange(skill.opened, true) && notify)
                announceSkill(id);
        }
    }
}

int CRoleSkillManager::GetAcupointLevelByID(int acupoint) const
{
    return valueOr(m_acupoints, acupoint);
}

int CRoleSkillManager::GetAllAcupointLevel() const
{
    int sum = 0;
    for (const auto& [acupoint, level] : m_acupoints)
        sum = boundedSum(sum, level);
    return sum;
}

// An id that ends in 1 marks a main acupoint. The map runs in rising order, so with 1101 and 1111
// both present the answer is 1101; with no such id it is the default.
int CRoleSkillManager::GetMainAcupointID() const
{
    for (const auto& [acupoint, level] : m_acupoints)
        if (acupoint % 10 == 1)
            return acupoint;
    return kDefaultMainAcupoint;
}

bool CRoleSkillManager::IsAcupointFullLevel(int acupoint) const
{
    // An absent acupoint also reads as level 0, so it is ruled out first; otherwise it would pass
    // for full wherever `maxlevel` is 0.
    return m_acupoints.contains(acupoint) && GetAcupointLevelByID(acupoint) == acupointRow(acupoint).maxlevel;
}

bool CRoleSkillManager::IsTheAcupointCanLevelUp(int acupoint) const
{
    return rules::canRaiseAcupoint(acupoint, m_acupoints);
}

int64_t CRoleSkillManager::GetAcupointLevelUpExperienceConsume(int acupoint) const
{
    return rules::acupointCost(acupoint, GetAcupointLevelByID(acupoint)).experience;
}

int64_t CRoleSkillManager::GetAcupointLevelUpMoneyConsume(int acupoint) const
{
    return rules::acupointCost(acupoint, GetAcupointLevelByID(acupoint)).money;
}

int64_t CRoleSkillManager::GetAcupointLevelUpAirseaConsume(int acupoint) const
{
    return rules::acupointCost(acupoint, GetAcupointLevelByID(acupoint)).qihai;
}

// Checks in order the choice, the rules, the experience and the qi, and stops at the first that
// fails: a role short of both experience and qi is told only of the experience. Lack of money
// brings no tip here, because the bool from `canPay` becomes 1 or 0 and the caller deals with the
// 0.
int8_t CRoleSkillManager::RequestAcupointLevelUp(int acupoint) const
{
    constexpr int8_t kRefused = -1;
    // Worked out before the test for 0, so `acupointCost` has to accept an acupoint of 0.
    const rules::AcupointCost cost = rules::acupointCost(acupoint, GetAcupointLevelByID(acupoint));
    if (acupoint == 0)
        ChatTip(kNoAcupointChosenTip);
    else if (!IsTheAcupointCanLevelUp(acupoint))
        tellWhyNotRaised(*this, acupoint);
    else if (mainRole().exp < cost.experience)
        ChatTip(kLacksExperienceTip);
    else if (mainRoleAttribute(AttrType::QIHAI) < cost.qihai)
        ChatTip(kLacksQiTip, {cost.qihai});
    else
        return canPay(cost.money);
    return kRefused;
}

void CRoleSkillManager::AddCittaLevelZeroTips() const
{
    const auto& school = role::GetSchoolMasterSkillInfoTableInstance().getRecorder(mainRole().school);
    ChatTip(kSeeMasterTip, {school.skillmaster}, school.masterid);
}

// True as soon as one acupoint passes every test. Acupoints that lead to no skill are left out,
// and so are those above the limit for the role's level: at role level 30 an acupoint at 29 still
// counts, one at 30 doesn't.
bool CRoleSkillManager::HasLevelUpSkill() const
{
    return std::ranges::any_of(m_acupoints, [this](const auto& entry) {
        const auto& [acupoint, level] = entry;
        const rules::AcupointCost cost = rules::acupointCost(acupoint, level);
        const role::AcupointInfo& row = acupointRow(acupoint);
        return !row.pointToSkillList.empty() && GetAcupointLevelByID(row.dependAcupoint) >= row.dependLevel &&
               canPay(cost.money) && mainRole().exp >= cost.experience && IsTheAcupointCanLevelUp(acupoint) &&
               level <= highestRaisable(mainRoleLevel());
    });
}

void CRoleSkillManager::OpenCittaAndAcupoint()
{
    // Lifts 0 to 1 and leaves a higher level alone, so a repeated message changes nothing.
    m_cittaLevel = std::max(m_cittaLevel, 1);
}
