/*
 * Fills two displays about pets: a tooltip for one skill, and the panel that describes a whole
 * pet. Each way to open the skill tooltip leads to show, which writes the text from the skill's
 * table row and adds the time left if an expiry is given. The panel takes its numbers from the
 * tips record and its names and skill limit from the tables. A click on one of its skill boxes
 * opens the tooltip through ShowFor, which reads the skill back from the box.
 */
#include "game/ui/tooltips/pet_tips.h"

#include "app/frame/application.h"
#include "config/pet.h"
#include "config/rules/pets.h"
#include "config/rules/skills.h"
#include "config/skill.h"
#include "game/battle/battle.h"
#include "game/role/pets/pet_data.h"
#include "game/role/role.h"
#include "game/ui/cells/skill_box_control.h"
#include "game/ui/icons/icon_manager.h"
#include "game/ui/tooltips/tips_text.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kPassiveText = 2158, kPetLacksManaText = 2159, kTimedPassiveText = 2160;
constexpr int kRunOutText = 2161, kTimeLeftText = 2162;
constexpr TimeLeftStrings kTimeLeftStrings{.underAnHour = 2163, .days = 2164, .hours = 2165};
constexpr int kPassivePetSkill = 1;

// True when the pet in battle has this skill but less mana than it costs; exactly enough is no
// lack. At level 30 the skill paid by level costs (30 + 10) * 2 = 80, others 60 times their
// multiple.
bool fightingPetLacksMana(int skillId)
{
    constexpr int kPaidByLevel = 200472;
    const stMainPetData* pet = fightingPet();
    if (!pet || std::ranges::count(pet->skills, skillId, &Petskill::skillid) == 0)
        return false;
    const int64_t level = pet->GetLevel();
    const int64_t cost =
        skillId == kPaidByLevel ? (level + 10) * 2 : 60 * rules::consumptionMultiple(skillId, pet->GetLevel());
    return pet->GetValue(AttrType::MP) < cost;
}

} // namespace

CPetSkillTipsDlg::CPetSkillTipsDlg() : CSingletonDialog("PetSkillTipsDlg.layout", DEFAULT_FLAGS | CLOSE_BEFORE_BATTLE)
{
    m_hideOnly = true;
}

void CPetSkillTipsDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    makeTipsBox(*m_box);
    m_icon->SetBackGroundEnable(false);
    m_icon->setMousePassThroughEnabled(true);
    m_name->setMousePassThroughEnabled(true);
}

void CPetSkillTipsDlg::ShowPetSkillTips(int skillId, float x, float y)
{
    GetWindow()->setAlpha(1);
    show(skillId, {}, {x, y});
}

void CPetSkillTipsDlg::ShowPetTimeSkillTips(int skillId, int64_t expiry, float x, float y)
{
    show(skillId, expiry, {x, y});
}

void CPetSkillTipsDlg::ShowFor(const gui::SkillBox& box)
{
    const gui::Vector2f corner = box.getPixelPosition();
    // A due date of 0 marks a skill without an end.
    if (box.GetSkillDueDate() > 0)
        GetSingletonDialog()->ShowPetTimeSkillTips(box.GetSkillID(), box.GetSkillDueDate(), corner.d_x, corner.d_y);
    else
        GetSingletonDialog()->ShowPetSkillTips(box.GetSkillID(), corner.d_x, corner.d_y);
}

void CPetSkillTipsDlg::show(int skillId, std::optional<int64_t> expiry, gui::Vector2f point)
{
    // Beside a point the box lets touches through; when centred on both axes it takes them itself.
    m_box->setMousePassThroughEnabled(point.d_x != 0 || point.d_y != 0);
    const skill::CPetSkillConfig row = skill::GetCPetSkillConfigTableInstance().getRecorder(skillId);
    SetVisible(row.id != XMLCONFIG::kNoId);
    if (row.id == XMLCONFIG::kNoId)
        return;
    m_box->show();
    m_box->Clear();
    ui::setText(*m_name, gui::fromWide(row.skillname));
    m_icon->SetImage(GetIconManager()->GetSkillIconByID(row.icon));

    TipsText text(*m_box);
    text.blank(3).shortSeparator();
    // Passive skills get a fixed text, which differs for those that expire; the others show the
    // text of their own row.
    text.line(row.skilltype == kPassivePetSkill ? StringText(expiry ? kTimedPassiveText : kPassiveText) : row.param);
    text.shortSeparator().markup(row.skilldescribe);
    if (isCommandingPet() && fightingPetLacksMana(skillId))
        text.line(kPetLacksManaText, L"", TipsText::kWarning);
    if (expiry)
        text.line(LeftTimeToString(*expiry - GetServerTime()));
    fitTipsBox(*m_box);

    // Each axis is chosen by itself: the point (0, 200) is centred across but keeps its height
    // beside 200. It follows fitTipsBox, so the box has its final size by then.
    const gui::Vector2f centre = placeInCentre(*GetWindow()), beside = placeBeside(point, *GetWindow(), kBesideSkill);
    m_box->setTopLeftPosOnParent({(point.d_x == 0 ? centre : beside).d_x, (point.d_y == 0 ? centre : beside).d_y});
}

// Whole hours, rounded down: 5,400,000 milliseconds give 1. Exactly 0 still counts as time left;
// just a negative value has run out.
std::wstring CPetSkillTipsDlg::LeftTimeToString(int64_t milliseconds)
{
    if (milliseconds < 0)
        return StringText(kRunOutText);
    return StringText(kTimeLeftText) + daysAndHours(milliseconds / 3'600'000, kTimeLeftStrings);
}

void CPetTipsDlg::OnCreate()
{
    // Has to come first, since initPetProperty writes to the windows bound here.
    bindWindows("the pet eggs' layout");
    initPetProperty();
}

void CPetTipsDlg::initPetProperty()
{
    m_name->setText({});
    m_growth->setText({});
    for (const auto& number : m_numbers)
        number->setText({});
    // With a limit of 0 and no skills, RefreshSkill clears each box as one beyond the limit.
    m_usableBoxes = 0;
    RefreshSkill({});
}

void CPetTipsDlg::ShowPetTips(const Tips& tips, const std::list<int>* skills)
{
    const pet::CPetAttr row = pet::GetCPetAttrTableInstance().getRecorder(tips.baseid);
    if (row.id == XMLCONFIG::kNoId)
        return;
    gui::of(*m_name).SetTextColor(rules::petNameColours(tips.starid).name, gui::fromWide(row.name));
    ui::setText(*m_growth, gui::fromWide(row.chengzhangleixing));

    // Two columns: the level over the attributes, the aptitudes below their sum.
    const int64_t sum = int64_t{tips.apt1} + tips.apt2 + tips.apt3 + tips.apt4 + tips.apt5;
    // Read in pairs, left column then right, in the order of the numbered windows. There must be
    // as many values as m_numbers has windows, because the loop indexes both alike. The sum is
    // widened before adding, so it can't overflow an int.
    const int64_t numbers[] = {tips.level, sum,       tips.attr1, tips.apt1, tips.attr2, tips.apt2,
                               tips.attr4, tips.apt3, tips.attr5, tips.apt4, tips.attr3, tips.apt5};
    for (int index = 0; index < m_numbers.size(); ++index)
        ui::setText(*m_numbers[index], gui::int64_tToString(numbers[index]));

    // Set before RefreshSkill, which reads it: with a limit of 3, an empty fourth box (index 3)
    // counts as beyond it.
    m_usableBoxes = pet::GetCPetstarsTableInstance().getRecorder(tips.starid).skilllimit;
    // A list that is given but empty still replaces the pet's own skills; only null falls back to
    // them.
    RefreshSkill(skills ? *skills : tips.skills);
}

void CPetTipsDlg::RefreshSkill(const std::list<int>& skills)
{
    auto next = skills.begin();
    // Skills fill the boxes in list order, and those past the last box are left out. The limit
    // matters for empty boxes alone: a skill is shown even in a box beyond it.
    for (int index = 0; index < m_skills.size(); ++index) {
        gui::SkillBox& box = *m_skills[index];
        if (next == skills.end()) {
            CSkillBoxControl::ClearSkillInfo(&box, index >= m_usableBoxes);
            continue;
        }
        const auto& row = skill::GetCPetSkillConfigTableInstance().getRecorder(*next++);
        if (row.id == XMLCONFIG::kNoId)
            continue;
        box.setTooltipText({});
        box.SetSkillID(row.id);
        box.SetImage(GetIconManager()->GetSkillIconByID(row.icon));
    }
}
