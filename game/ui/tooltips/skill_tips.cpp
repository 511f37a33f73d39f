/*
 * Writes the tooltips of a skill and of an acupoint, and the skill text of the training panel. A
 * skill's text runs from its level, or a line that says it isn't learned, through its costs to its
 * kind and description. While `writeCosts` writes the costs it also collects what the role lacks,
 * and hands that back as a set for `writeDescription` to print at the very end. Both skill entry
 * points look up the table row and the level themselves and share the writers in between. A dialog
 * clears its box, writes, fits the box to the text and only then places it.
 */
#include "game/ui/tooltips/skill_tips.h"

#include "config/role.h"
#include "config/rules/skills.h"
#include "config/skill.h"
#include "game/battle/battle.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_manager.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/tips_text.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

#include <set>

using namespace kestal::gsp;

namespace {

constexpr int kBondText = 1370, kInnateText = 1371, kSkillLevelText = 1372, kSkillLevelEndText = 1373;
constexpr int kNoCostText = 1374, kNoBondText = 1375, kNotLearnedText = 1376, kNotInBattleText = 1377;
constexpr int kCostUnknownText = 1378, kSkillKindText = 1379;
// These numbers also set the order of the warnings, since `Lacks` sorts by them: 1381 comes before
// 1382, whichever of the two costs found it.
constexpr int kLacksMpText = 1381, kLacksHpText = 1382, kLacksSpText = 1383;
constexpr int kAcupointLevelText = 1384, kLacksExperienceText = 1385, kLacksMoneyText = 1386;

/// The strings that say what is lacking, in the order in which they are shown.
using Lacks = std::set<int>;

// A marriage skill's cost is shown in units of ten thousand, rounded down, and two such skills
// have a cap: for 700001 a cost of 3,000,000 gives 300, which is shown as 247. INT_MAX leaves the
// others without one. `writeCosts` checks the role against this same number, not the raw one.
int shownCost(int skillId, int cost)
{
    if (GetSkillTypeByID(skillId) != eSkillTypeMarriage)
        return cost;
    return std::min(cost / 10'000, valueOr<int>({{700001, 247}, {700002, 347}}, skillId, INT_MAX));
}

// How many times its MP cost a skill asks for in the check. Two skills ask for it just once while
// the role itself fights in PvP; someone who only watches gets the multiple of the rules.
int64_t manaMultiple(int skillId, int level)
{
    if ((skillId == 190302 || skillId == 170302) && isInPvpBattle() && !isWatchingBattle())
        return 1;
    return rules::consumptionMultiple(skillId, level);
}

// Adds at most one string, chosen by the attribute; one that is neither MP, HP nor SP adds
// nothing. `isPercent` matters only for HP and `multiple` only for MP.
void checkCost(Lacks& lacks, int attribute, int64_t cost, bool isPercent, int64_t multiple)
{
    const int64_t has = mainRoleAttribute(attribute);
    if (attribute == AttrType::MP && multiple * cost > has)
        lacks.insert(kLacksMpText);
    // Both sides are multiplied out, so no division rounds the share: at 50 percent of 2000,
    // having 999 warns (100,000 > 99,900) and having 1000 doesn't.
    if (attribute == AttrType::HP && (isPercent ? cost * mainRoleAttribute(AttrType::MAX_HP) > 100 * has : cost > has))
        lacks.insert(kLacksHpText);
    if (attribute == AttrType::SP && cost > has)
        lacks.insert(kLacksSpText);
}

/// Only a skill that grows by practice is checked against the role's MP.
Lacks writeCosts(TipsText& text, const skill::CSkillitem& row, int level, bool grows)
{
    // Leaves before a cost is worked out, so a skill that battle has no use for brings no warnings
    // either.
    if (!row.bCanUseInBattle) {
        text.line(kNoCostText);
        return {};
    }
    const rules::SkillCost cost = rules::skillCost(row.id, level);
    const int first = shownCost(row.id, cost.a), second = shownCost(row.id, cost.b);
    text.line(FillText(row.costB.empty() ? row.costA : row.costA + L" , " + row.costB, {first, second}));

    // The wording in the table decides how a number is checked: with a '%' in its text, an HP cost
    // is a share of the maximum.
    const auto isPercent = [](const std::wstring& words) { return words.find(L'%') != words.npos; };
    // These two are checked against half of the maximum HP, whatever number their cost line shows.
    const bool needsHalfTheHp = row.costTypeA == AttrType::HP && (row.id == 120201 || row.id == 120501);
    // A multiple of 0 switches the MP check off: the product is 0, and an MP of 0 or more never
    // falls short of that.
    const int64_t multiple = grows ? manaMultiple(row.id, level) : 0;
    Lacks lacks;
    checkCost(lacks, row.costTypeA, needsHalfTheHp ? 50 : first, needsHalfTheHp || isPercent(row.costA), multiple);
    checkCost(lacks, row.costTypeB, second, isPercent(row.costB), multiple);
    return lacks;
}

void writeLevel(TipsText& text, int level)
{
    text.line(kSkillLevelText, std::to_wstring(level) + StringText(kSkillLevelEndText), TipsText::kCyan);
}

// Marriage and innate skills get a first line of their own in place of the level. Only school
// skills have their MP checked here, while `describeSkillInTraining` checks awake skills as well.
Lacks writeLearned(TipsText& text, const skill::CSkillitem& row, int level)
{
    switch (GetSkillTypeByID(row.id)) {
    case eSkillTypeMarriage: text.line(kBondText, level, TipsText::kCyan); break;
    case eSkillTypeOther: text.line(kInnateText, L"", TipsText::kCyan); break;
    default: writeLevel(text, level);
    }
    return writeCosts(text, row, level, GetSkillTypeByID(row.id) == eSkillTypeSchool);
}

void writeUnlearned(TipsText& text, const skill::CSkillitem& row, int reason)
{
    text.line(reason, L"", TipsText::kCyan);
    text.line(row.bCanUseInBattle ? kCostUnknownText : kNotInBattleText);
}

// Ends the text for learned and unlearned skills alike. An empty `lacks` simply leaves the
// warnings out.
void writeDescription(TipsText& text, const skill::CSkillitem& row, int level, const Lacks& lacks)
{
    text.line(kSkillKindText, row.sType).shortSeparator().markup(rules::skillStageDescription(row.id, level));
    for (const int lack : lacks)
        text.line(lack, L"", TipsText::kWarning);
}

} // namespace

void describeSkillInTraining(TipsText& text, int skillId)
{
    const skill::CSkillitem row = skill::GetCSkillitemTableInstance().getRecorder(skillId);
    const CRoleSkillManager& skills = *GetRoleSkillManager();
    if (!skills.IsSkillLearned(skillId)) {
        writeUnlearned(text, row, kNotLearnedText);
        return writeDescription(text, row, 0, {});
    }
    // The kinds that have a level to show here; the others are described at level 0, without the
    // MP check.
    const bool grows = GetSkillTypeByID(skillId) == eSkillTypeSchool || GetSkillTypeByID(skillId) == eSkillTypeAwake;
    int level = 0;
    // The manager keeps the level of an awake skill apart from the proficiency of the rest, so it
    // must be asked which of the two applies.
    if (grows)
        level =
            skills.IsAwakeSkill(skillId) ? skills.GetAwakeSkillLevel(skillId) : skills.GetRoleSkillProficiency(skillId);
    writeLevel(text, level);
    // `writeCosts` is an argument, so it runs before the body of `writeDescription`: the cost
    // lines stand above the description, and their warnings below it.
    writeDescription(text, row, level, writeCosts(text, row, level, grows));
}

CAcupointSkillTipsDlg::CAcupointSkillTipsDlg()
    : CSingletonDialog("AcupointSkillTipsDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE)
{
    m_hideOnly = true;
}

void CAcupointSkillTipsDlg::OnCreate()
{
    makeTipsBox(*m_box);
    // The name and the icon must let touches through like the box does, or they would catch them
    // while the tooltip isn't pinned.
    m_name->setMousePassThroughEnabled(true);
    m_icon->setMousePassThroughEnabled(true);
    m_close->hide();
}

// Fills the dialog anew on each call. Pinning is settled first, because the close button, the
// touches, the warnings and the place all depend on it.
void CAcupointSkillTipsDlg::RefreshAcupointSkillTips(int skillId, float x, float y, int level, bool pinned)
{
    pinned = pinned || level > 0;
    // A pinned box takes touches itself; `makeTipsBox` had let them through.
    m_box->setMousePassThroughEnabled(!pinned);
    m_close->setVisible(pinned);
    const skill::CSkillitem row = skill::GetCSkillitemTableInstance().getRecorder(skillId);
    SetVisible(row.id != XMLCONFIG::kNoId);
    if (row.id == XMLCONFIG::kNoId)
        return;

    // A level that was passed in counts as learned without asking the role, so a skill that the
    // role lacks can be described too.
    const bool learned = level > 0 || GetRoleSkillManager()->IsSkillLearned(skillId);
    // Only a learned school skill keeps a level, even if the caller passed one. A level of 0 or
    // below then means the role's own proficiency.
    if (!learned || GetSkillTypeByID(skillId) != eSkillTypeSchool)
        level = 0;
    else if (level <= 0)
        level = GetRoleSkillManager()->GetRoleSkillProficiency(skillId);

    ui::setText(*m_name, gui::fromWide(row.skillname));
    m_name->setProperty("TextColours", learned ? "tl:ffffc000 tr:ffffc000 bl:ffffc000 br:ffffc000"
                                               : "tl:ff696969 tr:ff696969 bl:ff696969 br:ff696969");
    m_icon->setProperty("Image", GetIconManager()->GetSkillIconPathByID(row.normalIcon));
    m_icon->setEnabled(learned);

    m_box->show();
    m_box->Clear();
    TipsText text(*m_box);
    text.blank(3).shortSeparator();
    Lacks lacks;
    if (learned)
        lacks = writeLearned(text, row, level);
    else
        writeUnlearned(text, row, GetSkillTypeByID(skillId) == eSkillTypeMarriage ? kNoBondText : kNotLearnedText);
    // A pinned tooltip leaves out what the role lacks; the costs themselves are still written.
    writeDescription(text, row, level, pinned ? Lacks() : lacks);

    // Must follow the last line of text, since the size comes from what was written.
    fitTipsBox(*m_box);
    m_box->setTopLeftPosOnParent(pinned ? placeInCentre(*GetWindow())
                                        : placeBeside({x, y}, *GetWindow(), kBesideSkill));
}

CAcupointTipsDlg::CAcupointTipsDlg() : CSingletonDialog("AcupointTipsDlg.layout")
{
    m_hideOnly = true;
}

void CAcupointTipsDlg::OnCreate()
{
    makeTipsBox(*m_box);
    m_name->setMousePassThroughEnabled(true);
    m_level->setMousePassThroughEnabled(true);
}

// The warnings compare the role's experience and money with the price of the next level; having
// exactly the experience needed is enough.
void CAcupointTipsDlg::RefreshAcupointTips(int acupointId)
{
    constexpr uint32_t kDetailsColour = 0xFFB8860B;
    m_box->show();
    m_box->Clear();
    TipsText text(*m_box);
    text.blank();
    const role::AcupointInfo row = role::GetAcupointInfoTableInstance().getRecorder(acupointId);
    if (row.id == XMLCONFIG::kNoId)
        return;

    const CRoleSkillManager& skills = *GetRoleSkillManager();
    const int level = skills.GetAcupointLevelByID(acupointId);
    ui::setText(*m_name, gui::fromWide(row.name));
    ui::setText(*m_level, gui::fromWide(StringText(kAcupointLevelText) + std::to_wstring(level)));
    text.blank(2).shortSeparator().markup(row.describe).line(row.details, kDetailsColour);
    if (mainRole().exp < skills.GetAcupointLevelUpExperienceConsume(acupointId))
        text.line(kLacksExperienceText, L"", TipsText::kWarning);
    if (!GetRoleItemManager()->CanPayWithBothMoneys(skills.GetAcupointLevelUpMoneyConsume(acupointId)))
        text.line(kLacksMoneyText, L"", TipsText::kWarning);
    fitTipsBox(*m_box);

    const gui::Vector2f pointer = gui::system().pointerPosition();
    const gui::Sizef size = GetWindow()->getPixelSize();
    // Left of the pointer and above it where there is room. With a width of 200, a pointer at 500
    // gives 300, while one at 150 keeps 150, so the box then runs to the right. Above, it stops at
    // the upper edge of the screen.
    m_box->setTopLeftPosOnParent({pointer.d_x >= size.d_width ? pointer.d_x - size.d_width : pointer.d_x,
                                  std::max(pointer.d_y - size.d_height, 0.f)});
}
