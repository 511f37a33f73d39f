/*
 * Turns item tables into texts, prices, star values and yes-or-no answers. The functions read a
 * row by id or search for rows that match, and build the result from their fields. A missing row
 * gives zeros and empty lists through the default record, and itemOr does the same for an index
 * outside a list.
 */
#include "config/rules/items.h"

#include "base/numbers.h"
#include "base/string_builder.h"
#include "config/effect.h"
#include "config/game.h"
#include "config/npc.h"
#include "config/rules/text_fields.h"

#include <algorithm>
#include <cstdlib>

namespace rules {

using namespace kestal::gsp;
using StringCover::NumTowstring;
using XMLCONFIG::itemOr;
using XMLCONFIG::kNoId;

namespace {

// Attribute 123 reads row 120 and must equal its numid or percentid to get a text by sign; a base
// value takes one text for the whole family.
std::wstring_view attributeTemplate(int attribute, bool negative, bool isBaseValue)
{
    // One row describes a family of ten attributes.
    const auto& row = item::GetCAttributeDesConfigTableInstance().getRecorder(attribute / 10 * 10);
    if (isBaseValue)
        return row.numbasevalue;
    if (attribute == row.numid)
        return negative ? row.numnegativedes : row.numpositivedes;
    if (attribute == row.percentid)
        return negative ? row.percentnegativedes : row.percentpositivedes;
    return {};
}

const std::vector<int>& starValues(int equipment)
{
    return item::GetCEquipMakeUpConfigTableInstance().getRecorder(equipment).quencheffect;
}

} // namespace

std::wstring attributeDescription(int attribute, int value, bool isBaseValue)
{
    STRB::CStringBuilder<wchar_t> builder;
    // Widened first, because the lowest int has no positive counterpart. The sign is dropped here
    // and goes to attributeTemplate separately.
    builder.Set(L"parameters", NumTowstring(std::abs(int64_t{value})));
    return builder.GetString(attributeTemplate(attribute, value < 0, isBaseValue));
}

std::wstring countText(int count, const std::wstring& platform)
{
    constexpr int kFallbackRow = 1;
    const auto& table = game::GetCyinliangcTableInstance();
    // An empty platform must not match a row whose platformid is empty, so it goes to the fallback
    // row.
    const int own =
        table.findFirst([&](const auto& row) { return !platform.empty() && row.platformid == platform; }).id;
    const auto& unit = table.getRecorder(own == kNoId ? kFallbackRow : own);
    // A unit of 0, as in a missing row, must not be divided by. With a unit of 10000, a count of
    // 25000 becomes 2 followed by the unit's company text; the rest is dropped.
    if (unit.number <= 0 || count < unit.number)
        return NumTowstring(count);
    return NumTowstring(count / unit.number) + unit.company;
}

int64_t antiquePrice(int itemPrice, int grade)
{
    // The ratio is in ten-thousandths: price 500 at ratio 12000 gives 600. The product is taken in
    // 64 bits, before the division.
    return int64_t{itemPrice} * npc::GetCAntiquePriceTableInstance().getRecorder(grade).ratio / 10'000;
}

int mostStarsOf(int equipment)
{
    return static_cast<int>(starValues(equipment).size());
}

int starValueOf(int equipment, int star)
{
    return itemOr(starValues(equipment), star - 1);
}

std::array<int, 8> starEmoticons(int starLevel)
{
    constexpr int kEmoticonOfDigitZero = 149;
    int64_t digits = _wtoi64(item::GetCequipstarsTableInstance().getRecorder(starLevel).stars);
    std::array<int, 8> emoticons;
    // Filled from the right: 123 gives 149 five times, then 150, 151 and 152. Digits beyond the
    // eighth are lost.
    for (auto emoticon = emoticons.rbegin(); emoticon != emoticons.rend(); ++emoticon, digits /= 10)
        *emoticon = kEmoticonOfDigitZero + static_cast<int>(std::abs(digits % 10));
    return emoticons;
}

int equipmentWeight(int scoreRow, int entry, int position)
{
    const auto& entries = item::GetCEquipScoreConfigTableInstance().getRecorder(scoreRow).effectscore;
    return itemOr(numbersIn(itemOr(entries, entry)), position);
}

std::vector<int> exchangeGoods(int item::CItemduihuan::*price)
{
    return item::GetCItemduihuanTableInstance().idsWhere([price](const auto& row) { return row.*price > 0; });
}

bool hasUseReminder(int item, int itemType)
{
    constexpr int kByType = 1, kById = 2;
    const auto matches = [=](const auto& row) {
        return (row.kind == kByType && row.idnum == itemType) || (row.kind == kById && row.idnum == item);
    };
    return item::GetCitemUseTipTableInstance().findFirst(matches).id != kNoId;
}

bool gemFitsEquipment(int gem, int itemType)
{
    // Bits 4 to 7 hold the kind: type 294 is 0x126 and gives 2.
    const int kind = itemType >> 4 & 0xF;
    return std::ranges::count(item::GetCGemEffectTableInstance().getRecorder(gem).equiptype, kind) > 0;
}

bool isLowOnMoney(int64_t money)
{
    const auto& guide = effect::GetCMoneyGuideTableInstance().getRecorder(0);
    // The default record's limit of 0 would warn at 0 money, so a missing row 0 is ruled out
    // first.
    return guide.id != kNoId && money <= guide.lessmoney;
}

} // namespace rules
