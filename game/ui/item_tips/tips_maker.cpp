/*
 * Fills a box with the tooltip of an item. The scripts get the first chance; if they decline, a
 * maker chosen by the item's type writes the body, followed by the description and any time limit.
 * When data is still lacking, the server is asked and the box is noted in listNeedToUpdate, from
 * which RefreshVisibleTipsData writes it anew. A script call may remove items or change that list,
 * so the item is held weakly and tested again after each such call.
 */
#include "game/ui/item_tips/tips_maker.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "base/time_text.h"
#include "base/weak.h"
#include "config/item.h"
#include "config/map.h"
#include "config/npc.h"
#include "config/texts.h"
#include "game/role/data/attributes.h"
#include "game/role/items/bag_walks.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/ui/item_tips/equipment_tips.h"
#include "game/ui/item_tips/kind_makers.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;
using XMLCONFIG::kNoId;

namespace Tip::Item {
namespace {

using Row = CTipsMaker::Row;

constexpr int kGainText = 140, kGainEndText = 141, kAtNpcText = 142, kAtPlaceText = 143, kOnMapText = 144,
              kOnMapEndText = 145;
constexpr int kEnergyPill = 50107, kVigourPill = 50108, kGainsByLevel = 50079;
constexpr int kWithoutDescription = 36278;
constexpr ItemIds kDescribedByParameter{32032, 32034};

// Box and item may both vanish during the wait, so test each before use.
struct WaitingBox {
    ui::WindowRef box;
    base::Weak<const CRoleItem> item;
};
/// By the box's name.
std::map<gui::String, WaitingBox> listNeedToUpdate;

std::unique_ptr<CTipsMaker> makerFor(const Row& row, gui::RichEditbox& box)
{
    // A type without a maker gives null; the tip then has a description but no body.
    switch (firstTypeOf(row.itemtypeid)) {
    case eItemTypePet:
        if (row.id == kPetStarItem)
            return std::make_unique<CPetstarTipsMaker>(box);
        return std::make_unique<CPetitemTipsMaker>(box);
    case eItemTypeFood: return std::make_unique<CFoodTipsMaker>(box);
    case eItemTypeDrug: return std::make_unique<CDrugTipsMaker>(box);
    case eItemTypeDimarm: return std::make_unique<CDimarmTipsMaker>(box);
    case eItemTypeGem: return std::make_unique<CGemTipsMaker>(box);
    case eItemTypeGrocery: return std::make_unique<CGroceryTipsMaker>(box);
    case eItemTypeEquipRelative: return std::make_unique<CEquipRelativeTipsMaker>(box);
    case eItemTypeEquip: return std::make_unique<CEquipTipsMaker>(box);
    case eItemTypeTask: return std::make_unique<CTaskitemTipsMaker>(box);
    default: return nullptr;
    }
}

/// The two pills that raise a limit tell what they would do to the role's.
std::wstring descriptionOf(const Row& row)
{
    if (row.id != kEnergyPill && row.id != kVigourPill)
        return row.destribe;
    const int64_t limit = mainRoleAttribute(row.id == kEnergyPill ? AttrType::ENLIMIT : AttrType::PFLIMIT);
    // A limit of 250 has 2 full hundreds and fills in 4, (300 - 250) / 4 + 1 = 13 and 5. At
    // exactly 300 it is 5, 100 / 4 + 1 = 26 and 6, as the next hundred is always the one above.
    const int64_t hundreds = limit / 100;
    return FillText(row.destribe, {hundreds + 2, (100 * (hundreds + 1) - limit) / 4 + 1, hundreds + 3});
}

std::wstring pointText(int x, int y)
{
    return L" (" + std::to_wstring(x) + L"," + std::to_wstring(y) + L")";
}

/// Empty when it leads nowhere.
std::wstring clueText(const GroceryObject& clue)
{
    // A clue without an NPC looks up kNoId, and whenever no NPC is found the map comes from the
    // clue itself.
    const npc::CNPCConfig npc = npc::GetCNPCConfigTableInstance().getRecorder(clue.npcid > 0 ? clue.npcid : kNoId);
    const map::CMapConfig map = map::GetCMapConfigTableInstance().getRecorder(npc.id == kNoId ? clue.mapid : npc.mapid);
    if (map.id == kNoId)
        return {};
    // An NPC id settles the matter: if the NPC has no name the text is empty, with no falling back
    // to the clue's own point.
    if (clue.npcid > 0)
        return npc.name.empty()
                   ? L""
                   : StringText(kAtNpcText) + map.mapName + L"-" + npc.name + pointText(npc.xPos, npc.yPos);
    // A point counts when both numbers are above 0; otherwise just the map is named.
    if (clue.x > 0 && clue.y > 0)
        return StringText(kAtPlaceText) + map.mapName + pointText(clue.x, clue.y);
    return StringText(kOnMapText) + map.mapName + StringText(kOnMapEndText);
}

std::wstring placeText(int itemId, const GroceryObject& data)
{
    // A treasure map names the map and point in its object directly; the spade follows a clue, and
    // other items have no place.
    if (!kTreasureMaps.has(itemId))
        return itemId == kDiggingSpade ? clueText(data) : L"";
    const auto& map = map::GetCMapConfigTableInstance().getRecorder(data.mapid);
    return map.id == kNoId ? L"" : map.mapName + pointText(data.x, data.y);
}

void writeDescription(TipsText text, const Row& row, const tObject* data)
{
    // The text of a restoring drug has a gap for the amount left in its object. Without that
    // object the text is left out and just a line end is written.
    if (!isResumeDrug(row.itemtypeid))
        text.markup(descriptionOf(row));
    else if (const auto* store = dynamic_cast<const ResumeObject*>(data))
        text.markup(FillText(row.destribe, {store->value}));
    else
        text.endLine();

    if (row.id == kGainsByLevel)
        text.line(kGainText, std::to_wstring(int64_t{15} * (mainRoleLevel() / 2)) + StringText(kGainEndText),
                  TipsText::kLime);
    const auto* grocery = dynamic_cast<const GroceryObject*>(data);
    if (const std::wstring place = grocery ? placeText(row.id, *grocery) : L""; !place.empty())
        text.line(place, TipsText::kCyan);
}

int letScriptsWrite(gui::RichEditbox& box, const CRoleItem& item, bool withDescription)
{
    // The answer tells who writes: MakeTips takes 1 as done, and RefreshVisibleTipsData takes 0 as
    // leaving the tip to writeTips.
    return CallScriptFunction("LuaMakeTips", ScriptObject{&box, "gui::RichEditbox"}, item.GetBag(), item.GetKey(),
                              withDescription ? 1 : 0);
}

/// What the client itself says of an item.
bool writeTips(const CRoleItem& item, gui::RichEditbox& box, bool withDescription)
{
    if (!CTipsMaker::MakeTips(item.GetBaseID(), box, item.GetObject(), withDescription))
        return false;
    // The limit has to come after MakeTips, which clears the box. As it adds text after that
    // layout, the box is refreshed and scrolled to the top again.
    if (CTipsMaker::MakeTimelimit(item, box)) {
        box.AppendBreak();
        box.Refresh();
        box.HandleTop();
    }
    return true;
}

} // namespace

CTipsMaker::Row CTipsMaker::rowOf(int itemId)
{
    return item::GetCItemAttrTableInstance().getRecorder(itemId);
}

std::wstring CTipsMaker::typeNameOf(const Row& row)
{
    return item::GetCItemTypeTableInstance().getRecorder(row.itemtypeid).name;
}

bool CTipsMaker::MakeTips(int itemId, gui::RichEditbox& box, tObject* data, bool withDescription)
{
    const Row row = rowOf(itemId);
    // Tested before the box is shown and cleared, so an unknown id leaves it untouched.
    if (row.id < 0)
        return false;
    box.show();
    box.Clear();
    // Chosen by id and not by type, and it doesn't replace the maker below: if the row's type has
    // one, that writes too.
    if (isUntypedPetSoul(itemId))
        CPetsoulTipsMaker(box).MakeTips(itemId, data);
    if (const auto maker = makerFor(row, box))
        maker->MakeTips(itemId, data);
    TipsText(box).blank();
    if (withDescription) {
        writeDescription(TipsText(box), row, data);
        box.Refresh();
        box.HandleTop();
    }
    return true;
}

bool CTipsMaker::MakeTips(const CRoleItem& item, gui::RichEditbox& box, bool withDescription)
{
    if (!item.GetObject())
        return false;
    // Taken before the first script call, since the item reference may be dead after it.
    const base::Weak<const CRoleItem> alive(&item);
    const bool scriptsLackData = CallScriptFunction("IsNeedRequireData", item.GetBag(), item.GetKey(), 0, 0) != 0;
    if (!alive)
        return false;
    // A box that shows another item now mustn't be overwritten by the one it waited for.
    listNeedToUpdate.erase(box.getName());
    // Bag and key identify the item, so nothing is requested or noted unless both are above 0.
    if ((scriptsLackData || item.IsNeedRequireData()) && item.GetBag() > 0 && item.GetKey() > 0) {
        sendAbout<item::CItemTips>(item);
        listNeedToUpdate[box.getName()] = {&box, alive};
    }
    // If the scripts haven't written the tip, the item is read again just if it survived their
    // call.
    return letScriptsWrite(box, item, withDescription) == 1 || (alive && writeTips(item, box, withDescription));
}

void CTipsMaker::RefreshVisibleTipsData()
{
    const auto waits = [](const WaitingBox& entry) {
        return entry.item && entry.box.get() && entry.box.get()->isEffectiveVisible();
    };
    // An entry stays after it is written and is written again at the next refresh. It goes once
    // its box is hidden or gone or its item has vanished.
    std::erase_if(listNeedToUpdate, [&](const auto& entry) { return !waits(entry.second); });
    // Walks over a copy, because the scripts can show other tips and so change the list in
    // mid-loop. For the same reason each entry is tested before the script call and again after
    // it.
    for (const auto& [name, entry] : std::map(listNeedToUpdate)) {
        auto* box = static_cast<gui::RichEditbox*>(entry.box.get());
        if (waits(entry) && letScriptsWrite(*box, *entry.item.get(), true) == 0 && waits(entry))
            writeTips(*entry.item.get(), *box, true);
    }
}

bool CTipsMaker::MakeTimelimit(const CRoleItem& item, gui::RichEditbox& box)
{
    constexpr int kForeverText = 2518, kUntilEndText = 2520, kExpiredNoteText = 2521, kLimitText = 2522,
                  kFromFirstUseText = 2523, kExpiredText = 2524;
    constexpr int kFromFirstUse = 2, kUntilDate = 3, kLastingType = 184;

    const item::CTimelinessprop limit = item::GetCTimelinesspropTableInstance().getRecorder(item.GetBaseID());
    const int64_t end = item.GetData().loseeffecttime, now = GetServerTime();
    const bool isRunning = end != 0 || item.HasFlag(kestal::gsp::Item::TIMEOUT);
    // Without a limit row, just the lasting type gets a line. With one, an item whose time isn't
    // running yet gets a line just if it counts from first use.
    if (limit.id == kNoId ? item.GetItemTypeID() != kLastingType : !isRunning && limit.timetype != kFromFirstUse)
        return false;

    TipsText text(box);
    const auto begin = [&text](const std::wstring& words) -> TipsText& {
        return text.part(StringText(kLimitText) + words, TipsText::kCyan);
    };
    // The order matters: the later cases rely on a row and a running time. An item flagged TIMEOUT
    // with an end of 0 counts as running, and since 0 lies before now it reads as expired.
    if (limit.id == kNoId)
        begin(StringText(kForeverText));
    else if (!isRunning)
        begin(limit.tipstime).part(StringText(kFromFirstUseText), TipsText::kGrey);
    else if (limit.timetype == kUntilDate)
        begin((end < now ? limit.timepoint : StringCover::int64_tToPrecisionTime(end / 1000)) +
              StringText(kUntilEndText));
    else if (end < now)
        begin(StringText(kExpiredText)).part(StringText(kExpiredNoteText), TipsText::kGrey);
    else
        begin(StringCover::int64_tToTimeDHMShort(std::max<int64_t>((end - now) / 1000, 60)));
    return true;
}

void writeKindOfItem(gui::RichEditbox& box, const Row& row, int parameter)
{
    // This box now shows a kind of item, so an older wait mustn't write over it. The text is
    // appended; clearing is left to the caller.
    listNeedToUpdate.erase(box.getName());
    TipsText text(box);
    text.blank(2);
    if (!row.effectdes.empty())
        text.separator().line(CTipsMaker::kEffectText, row.effectdes).separator();
    if (row.id == kWithoutDescription)
        text.endLine();
    else
        text.markup(kDescribedByParameter.has(row.id) ? FillText(row.destribe, {parameter}) : descriptionOf(row));
}

} // namespace Tip::Item
