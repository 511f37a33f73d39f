/*
 * Writes the tooltips of items other than equipment. Each maker appends to its box what the config
 * tables say of the id and, where the kind has an object of its own, what that object adds. A
 * missing object, or one of another type, casts to null and costs food, drugs and task items just
 * those extra lines, while a grocery then writes nothing. At the end stands GetAntiqueStarNum,
 * which turns an antique's grade into a number of stars and is used here by writeAntique.
 */
#include "game/ui/item_tips/kind_makers.h"

#include "base/time_text.h"
#include "config/item.h"
#include "config/npc.h"
#include "config/rules/items.h"
#include "config/rules/text_fields.h"
#include "config/skill.h"
#include "game/role/items/item_type.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;
using XMLCONFIG::kNoId;

namespace Tip::Item {
namespace {

constexpr int kTeachesText = 146, kPetEffectText = 147, kSoulText = 153, kQualityText = 156;
constexpr int kGreenWord = 157, kOtherGreenWord = 158, kDimarmValueText = 159, kInlayPlaceText = 160;
constexpr int kInlayEffectText = 161, kConditionText = 162, kWorthText = 163, kUsesText = 164, kSuppliesText = 165;
constexpr int kCookText = 2945, kCookedAtText = 2946;

/// The object keeps the row's words when the server sent none.
const std::wstring& effectOf(ConsumableObject& data, const CTipsMaker::Row& row)
{
    // This changes the object itself, so a later call finds the words already there. The reference
    // returned points into data and mustn't outlive it.
    if (data.description.empty())
        data.description = row.effectdes;
    return data.description;
}

} // namespace

int CPetitemTipsMaker::MakeTips(int itemId, tObject*)
{
    constexpr int kSkillBookType = 49;
    const Row row = rowOf(itemId);
    head();
    if (row.itemtypeid == kSkillBookType) {
        const int skillId = item::GetCPetItemEffectTableInstance().getRecorder(itemId).petskillid;
        // A book with no skill gets the heading with nothing after it, and the skill table isn't
        // asked.
        line(kTeachesText, skillId ? skill::GetCPetSkillConfigTableInstance().getRecorder(skillId).skillname : L"");
    } else {
        line(kPetEffectText, row.effectdes);
    }
    separator();
    return 1;
}

int CFoodTipsMaker::MakeTips(int itemId, tObject* data)
{
    const Row row = rowOf(itemId);
    head().line(kTypeText, typeNameOf(row));
    if (auto* food = dynamic_cast<ConsumableObject*>(data)) {
        // A quality of 0 or less isn't shown.
        if (food->quality > 0)
            line(kQualityText, food->quality);
        effect(effectOf(*food, row));
    }
    separator();
    return 1;
}

int CDrugTipsMaker::MakeTips(int itemId, tObject* data)
{
    constexpr ItemIds kColouredDrugs{33000, 33040};
    const Row row = rowOf(itemId);
    auto* drug = dynamic_cast<ConsumableObject*>(data);
    head().line(kTypeText, typeNameOf(row));
    if (drug && drug->quality > 0)
        line(kQualityText, drug->quality);

    // Looks in the row's text and not in the object's, so a description sent by the server has no
    // say in the colour.
    const auto mentions = [&](int word) { return row.effectdes.find(StringText(word)) != std::wstring::npos; };
    // Ordinary drugs are kGreen. The coloured ones are 0xFF009000 when the text holds either word,
    // otherwise 0xFF0078FF; the same colour serves the level and the effect.
    uint32_t colour = kGreen;
    if (kColouredDrugs.has(itemId))
        colour = mentions(kGreenWord) || mentions(kOtherGreenWord) ? 0xFF009000 : 0xFF0078FF;
    // Drugs that restore something show no level, just a line end, unless they are among the
    // coloured ones, for which this test comes first.
    if (kColouredDrugs.has(itemId) || !isResumeDrug(row.itemtypeid))
        line(kLevelText, row.level, colour);
    else
        endLine();
    if (drug)
        effect(effectOf(*drug, row), colour);
    separator();
    return 1;
}

int CDimarmTipsMaker::MakeTips(int itemId, tObject* data)
{
    const Row row = rowOf(itemId);
    head().line(kLevelText, row.level);
    if (const auto* dimarm = dynamic_cast<const DimarmObiect*>(data))
        line(kDimarmValueText, dimarm->value);
    effect(row.effectdes).separator();
    return 1;
}

int CGemTipsMaker::MakeTips(int itemId, tObject*)
{
    head();
    // A gem without a row leaves just the head, and the result is still 1.
    if (const auto& gem = item::GetCGemEffectTableInstance().getRecorder(itemId); gem.id != kNoId)
        line(kInlayPlaceText, gem.inlaypos).line(kInlayEffectText, gem.inlayeffect);
    return 1;
}

int CGroceryTipsMaker::MakeTips(int itemId, tObject* data)
{
    constexpr int kNamedType = 166;
    const auto* grocery = dynamic_cast<const GroceryObject*>(data);
    // Leaves before anything is appended, as the grade, the description and the counters all come
    // from the object.
    if (!grocery)
        return 0;
    const Row row = rowOf(itemId);
    if (isAntiqueItem(row.itemtypeid)) {
        writeAntique(row, grocery->grade);
    } else {
        head();
        if (row.itemtypeid == kNamedType)
            line(kTypeText, typeNameOf(row));
        else
            effect(grocery->description.empty() ? row.effectdes : grocery->description);
    }
    writeCounters(row, *grocery);
    separator();
    return 1;
}

void CGroceryTipsMaker::writeAntique(const Row& row, int grade)
{
    // Without a positive grade there are no stars, condition or worth to work out, so the type is
    // all that is written.
    if (grade <= 0) {
        separator().line(kTypeText, typeNameOf(row));
        return;
    }
    const npc::CAntiquePrice price = npc::GetCAntiquePriceTableInstance().getRecorder(grade);
    // Counts down, so a result of 0 or less draws no star.
    for (int stars = GetAntiqueStarNum(row.id, grade); stars > 0; --stars)
        m_box.AppendEmotion(price.star);
    endLine().separator();
    if (price.id != kNoId)
        part(StringText(kConditionText)).line(price.pinxiang, rules::colourIn(price.color));
    line(kTypeText, typeNameOf(row)).line(kWorthText, rules::antiquePrice(row.price, grade));
}

void CGroceryTipsMaker::writeCounters(const Row& row, const GroceryObject& data)
{
    constexpr int kLevelledType = 102;
    // The first match wins: an item of the levelled type shows its level and no counters, even if
    // its id is in one of the lists below.
    if (row.itemtypeid == kLevelledType) {
        line(kLevelText, row.level);
    } else if (kFlyFlags.has(row.id)) {
        line(kUsesText, std::to_wstring(data.usesLeft) + L"/30");
        line(kSuppliesText, std::to_wstring(data.suppliesLeft) + L"/10");
    } else if (kCountedGoods.has(row.id)) {
        line(kUsesText, data.usesLeft);
    } else if (kFeastDishes.has(row.id)) {
        line(kCookText, L"  " + data.name).line(kCookedAtText, L"  " + StringCover::int64_tToPrecisionTime(data.time));
    }
}

int CEquipRelativeTipsMaker::MakeTips(int itemId, tObject*)
{
    const Row row = rowOf(itemId);
    // These three types get the level and an extra line end at the bottom; 23 and 39 get the level
    // alone, and other types neither.
    const bool standsApart = row.itemtypeid == 375 || row.itemtypeid == 631 || row.itemtypeid == 887;
    head();
    if (standsApart || row.itemtypeid == 23 || row.itemtypeid == 39)
        line(kLevelText, row.level);
    if (const auto& relative = item::GetCEquipRelativeTableInstance().getRecorder(itemId); relative.id != kNoId)
        effect(relative.effectdes);
    separator();
    if (standsApart)
        endLine();
    return 1;
}

int CTaskitemTipsMaker::MakeTips(int itemId, tObject* data)
{
    head().line(kTypeText, typeNameOf(rowOf(itemId)));
    if (const auto* task = dynamic_cast<const TaskObject*>(data))
        effect(task->description);
    separator();
    return 1;
}

int CPetsoulTipsMaker::MakeTips(int itemId, tObject*)
{
    const Row row = rowOf(itemId);
    head().line(kLevelText, row.level);
    if (isUntypedPetSoul(itemId))
        line(kSoulText);
    effect(row.effectdes).separator();
    return 1;
}

} // namespace Tip::Item

namespace {

int starsOfGrade(int itemId, int grade)
{
    // A grade without a price row counts as its own number of stars.
    if (npc::GetCAntiquePriceTableInstance().getRecorder(grade).id == kNoId)
        return grade;
    // For grades 4 to 6 the item's own star level counts. With a level of 9, grade 4 gives 9,
    // grade 5 gives 9 / 2 + 6 = 10 and grade 6 gives 12, as the halves are cut. Grade 7 is 12
    // whatever the item.
    const int level = item::GetCGroceryEffectTableInstance().getRecorder(itemId).starlevel;
    switch (grade) {
    case 4: return level;
    case 5: return level / 2 + 6;
    case 6: return level / 2 + 8;
    case 7: return 12;
    default: return grade;
    }
}

} // namespace

int GetAntiqueStarNum(int itemId, int grade)
{
    constexpr int kMostStars = 32; // the grade is the server's word, and each star a picture
    // A grade of 100 without a price row would be 100 stars and is cut to 32. There is no lower
    // bound, so a caller must cope with 0 or less.
    return std::min(starsOfGrade(itemId, grade), kMostStars);
}
