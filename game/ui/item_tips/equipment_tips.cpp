/*
 * Builds the tooltip of a piece of equipment in the shared box m_box, top to bottom, so the order
 * of the calls is the order on screen. MakeTips works from the item's own object; when there is no
 * equipment object it hands over to MakeTipsWithoutTips, which has nothing but the config tables.
 * The smaller steps append their part and choose colours by comparing the item with the main
 * role's level, sex and shape. Several of them end a line even when they have nothing to say,
 * which keeps the next part on a line of its own.
 */
#include "game/ui/item_tips/equipment_tips.h"

#include "config/item.h"
#include "config/role.h"
#include "config/rules/items.h"
#include "config/skill.h"
#include "game/role/data/role_data.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/ui/icons/icon_manager.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;
using rules::attributeDescription;
using XMLCONFIG::kNoId;

namespace Tip::Item {
namespace {

constexpr int kNoScoreText = 110, kScoreText = 111, kEquipTypeText = 115, kEquipLevelText = 119;
constexpr int kUnidentifiedText = 120, kHowToIdentifyText = 121, kBaseHeading = 122, kExtraHeading = 123;
constexpr int kExtraLevelText = 124, kGemsHeading = 125, kGemCountText = 126, kGemCountEndText = 127;
constexpr int kMadeByText = 131, kForMenText = 132, kForWomenText = 133, kRoleGapText = 134, kRolesOnlyText = 135;
constexpr int kLeastValuesHeading = 166;

// The special type of the object overrides the table: with 60 in the row, a flawless piece needs
// 0, one for any beginner needs 1 and the rest need 60. The result decides whether MakeLevel
// writes in red or green.
int neededLevel(const CTipsMaker::Row& row, const EquipObject& data)
{
    if (data.specialType == EquipObject::kFlawless)
        return 0;
    return data.specialType == EquipObject::kForAnyBeginner ? 1 : row.needLevel;
}

bool isMainRoleAmong(const std::vector<int>& shapes)
{
    // Without a main role the answer is false, so the role line turns red.
    const auto role = GetMainRoleDataManager();
    return role && std::ranges::count(shapes, role->GetMainCharacterCreateShape()) > 0;
}

} // namespace

int CEquipTipsMaker::MakeTips(int itemId, tObject* object)
{
    const Row row = rowOf(itemId);
    // An unknown id returns 0 before anything is appended.
    if (row.id < 0)
        return 0;
    // The cast gives null both for a missing object and for one of another kind, so either case
    // takes the path through the tables.
    if (!dynamic_cast<const EquipObject*>(object))
        return MakeTipsWithoutTips(itemId);

    // The scripts work out the score, and might take the item away meanwhile.
    CRoleItem copy;
    copy.SetObjectID(itemId);
    copy.SetObject(object->Clone());
    // From here on read the copy, not object: after GetEquipScore has run the scripts, object may
    // no longer exist.
    const EquipObject& data = *copy.GetObjectAs<EquipObject>();
    const bool isMain = isMainEquipment(row.itemtypeid);

    m_box.SetEmotionScale({0.6f, 0.6f});
    // An unidentified piece passes 0, for which MakeStar writes nothing, so its star count stays
    // hidden.
    MakeStar(data.identified ? data.crystalnum : 0);
    if (isMain && !data.identified) {
        part(StringText(kNoScoreText), kGrey);
    } else if (isMain) {
        const int score = copy.GetEquipScore();
        // The colour takes two lookups: the effect row names a colour id, and that id's row holds
        // the colour text that MakeScore parses.
        const int colour = item::GetCEquipEffectTableInstance().getRecorder(itemId).equipcolor;
        MakeScore(score, item::GetCEquipColorConfigTableInstance().getRecorder(colour).colorvalue);
    }
    line(kEquipTypeText, typeNameOf(row));
    MakeLevel(row.level, neededLevel(row, data));
    separator();

    // Being unidentified hides the properties of main equipment alone; other equipment shows them
    // regardless.
    if (data.identified || !isMain)
        writeProperties(data);
    else
        MakeUnidetify();
    MakeProducer(data.producer);
    MakeSexNeed(data.sexNeed);
    if (itemId != kWeaponForNobody && !data.roleNeed.empty())
        MakeSpecailWeapon(data.roleNeed, copy.IsEquipRoleNeed());
    m_box.Refresh();
    return 1;
}

void CEquipTipsMaker::writeProperties(const EquipObject& data)
{
    // One gem hole for each full 20 levels of the main role, not of the item: level 59 gives 2,
    // level 19 gives none.
    const int holes = mainRoleLevel() / 20;
    if (!data.baseAttributes.empty())
        MakeExtPropertyReminder(data.baseAttributes, data.crystalnum);
    // Called whatever the number of holes, so the attributes gained from gems are listed even for
    // a role below level 20, while the gem pictures need at least one hole.
    MakeGemsReminder(holes, data);
    if (holes > 0 && !data.gems.empty())
        MakeGems(holes, data.gems);
    MakeSkills(data.skill, data.secondSkill);
    if (!data.baseAttributes.empty() || !data.extendedProperties.empty() || data.secondSkill != 0)
        separator();
}

// Expects an id that has a row; MakeTips has checked this before it calls.
int CEquipTipsMaker::MakeTipsWithoutTips(int itemId)
{
    const Row row = rowOf(itemId);
    head().line(kEquipTypeText, typeNameOf(row));
    MakeLevel(row.level, row.needLevel);
    separator();
    if (!isMainEquipment(row.itemtypeid))
        return 1;

    const item::CEquipEffect effect = item::GetCEquipEffectTableInstance().getRecorder(itemId);
    line(kLeastValuesHeading, L"", kGold);
    // Types and values are parallel lists, so the shorter one sets the end and neither is read
    // past its last entry.
    for (size_t index = 0; index < std::min(effect.baseEffectType.size(), effect.baseEffect.size()); ++index) {
        // The least value is 70 percent of the table's, cut towards zero: 105 gives 735 / 10 = 73.
        // The 64-bit product keeps a large value from overflowing before the division.
        const int least = static_cast<int>(int64_t{effect.baseEffect[index]} * 7 / 10);
        line(L"  " + attributeDescription(effect.baseEffectType[index], least, true) + L" ", kCream);
    }
    separator();
    // Here the sex line appears just as a warning, in red, when it differs from the role's.
    // MakeTips also shows a matching one, in gold.
    if (effect.sexNeed != mainRole().sex)
        MakeSexNeed(effect.sexNeed);
    if (itemId != kWeaponForNobody && !effect.roleNeed.empty()) {
        // There is no item to ask whether the role may wear it, so the role's shape is looked up
        // in the list instead.
        MakeSpecailWeapon(effect.roleNeed, isMainRoleAmong(effect.roleNeed));
        endLine();
    }
    return 1;
}

void CEquipTipsMaker::MakeStar(int starId)
{
    if (starId < 1)
        return;
    for (const int emotion : rules::starEmoticons(starId))
        m_box.AppendEmotion(emotion);
    head();
}

void CEquipTipsMaker::MakeScore(int score, const std::wstring& colours)
{
    // An empty colour text isn't parsed; the score is then plain white.
    const gui::ColourRect tint = colours.empty()
                                     ? gui::ColourRect(gui::Colour(kWhite))
                                     : CEGUI::PropertyHelper<gui::ColourRect>::fromString(gui::fromWide(colours));
    m_box.AppendText(gui::fromWide(StringText(kScoreText) + std::to_wstring(score)), tint);
    endLine();
}

void CEquipTipsMaker::MakeLevel(int level, int needLevel)
{
    // The number shown is the item's level but the colour follows needLevel: level 60 with a need
    // of 50 is red for a role at 49 and green at 50.
    part(StringText(kEquipLevelText)).line(std::to_wstring(level), mainRoleLevel() < needLevel ? kRed : kGreen);
}

void CEquipTipsMaker::MakeUnidetify()
{
    line(kUnidentifiedText, L"", kCyan).part(StringText(kHowToIdentifyText), kCyan).separator();
}

void CEquipTipsMaker::MakeExtPropertyReminder(const std::map<int, int>& baseAttributes, int starId)
{
    constexpr uint32_t kBonusColour = 0xFFFF6699;
    // The bonus for the stars is a percentage written after each value, not worked into it. A
    // negative one brings its own minus sign, so just a positive one gets a plus, and 0 is left
    // out.
    const int bonus = item::GetCequipstarsTableInstance().getRecorder(starId).uprate;
    line(kBaseHeading, L"", kGold);
    for (const auto& [attribute, value] : baseAttributes) {
        part(L"  " + attributeDescription(attribute, value, true), kCream);
        if (bonus != 0)
            part((bonus > 0 ? L"+" : L"") + std::to_wstring(bonus) + L"%", kBonusColour);
        endLine();
    }
}

void CEquipTipsMaker::MakeExtProperty(int maxLevel, const std::map<int, plusEffect>& extra)
{
    constexpr uint32_t kYellow = 0xFFFFFF00;
    line(kExtraHeading, L"", kGold);
    // The key of the map sets the order of the lines and isn't shown itself. An effect of level 3
    // with a maxLevel of 10 ends in "3/10".
    for (const auto& [index, effect] : extra) {
        part(L"  " + attributeDescription(effect.attribute, effect.value, false), kLime);
        line(kExtraLevelText, std::to_wstring(effect.level) + L"/" + std::to_wstring(maxLevel), kYellow);
    }
}

void CEquipTipsMaker::MakeGemsReminder(int holes, const EquipObject& data)
{
    constexpr uint32_t kGemColour = 0xFF66CCFF;
    if (data.gemAttributes.empty())
        return;
    line(kGemsHeading, L"", kGold);
    for (const auto& [attribute, value] : data.gemAttributes)
        line(L"  " + attributeDescription(attribute, value, false), kGemColour);
    // Grey means that holes are still free: 2 gems for 3 holes are grey, 3 gems are cream. The
    // signed size keeps the comparison with the int holes signed.
    line(kGemCountText, std::to_wstring(data.gems.size()) + StringText(kGemCountEndText),
         std::ssize(data.gems) < holes ? kGrey : kCream);
    separator();
}

void CEquipTipsMaker::MakeGems(int holes, const std::list<int>& gems)
{
    auto gem = gems.begin();
    // Draws one picture per hole, not per gem: 3 holes and 1 gem give the gem's icon and two
    // "stone0". Gems beyond the last hole aren't drawn. The iterator advances just while a gem is
    // left, so it never passes the end.
    for (int hole = 0; hole < holes; ++hole) {
        const std::wstring icon =
            gem == gems.end() ? L"stone0" : item::GetCGemEffectTableInstance().getRecorder(*gem++).tipsicon;
        picture(icon.empty() ? "maleOn" : gui::fromWide(icon));
    }
    endLine();
}

void CEquipTipsMaker::MakeSkills(int skill1, int skill2)
{
    // The separator belongs to the first skill; a second skill alone follows without one. The line
    // is ended even when both are 0.
    if (skill1 != 0) {
        separator();
        writeSkill(skill1, L"  ");
    }
    if (skill2 != 0)
        writeSkill(skill2, L"");
    endLine();
}

void CEquipTipsMaker::writeSkill(int skillId, const wchar_t* gap)
{
    const auto& row = skill::GetCEquipSkillTableInstance().getRecorder(skillId);
    // An id without a row adds neither icon nor name.
    if (row.id == kNoId)
        return;
    if (auto* icon = m_box.AppendImage(GetIconManager()->GetSkillIconByID(row.icon)))
        icon->scale = 0.5f;
    part(row.name + gap, kLime);
}

void CEquipTipsMaker::MakeProducer(const std::wstring& producer)
{
    if (!producer.empty())
        part(producer + StringText(kMadeByText), kCyan);
    endLine();
}

void CEquipTipsMaker::MakeSexNeed(int sexNeed)
{
    if (sexNeed != 0)
        line(sexNeed == 1 ? kForMenText : kForWomenText, L"", sexNeed == mainRole().sex ? kGold : kRed);
}

void CEquipTipsMaker::MakeSpecailWeapon(const std::vector<int>& roles, bool wearable)
{
    std::wstring names;
    // The gap text goes in front of every name but the first, so three names get two gaps and then
    // the closing words.
    for (const int shape : roles)
        names += (names.empty() ? L"" : StringText(kRoleGapText)) +
                 role::GetCreateRoleConfigTableInstance().getRecorder(shape).name;
    line(names + StringText(kRolesOnlyText), wearable ? kGold : kRed);
}

} // namespace Tip::Item
