// Fly flags, and the items that are used on another item.

#include "app/session/send.h"
#include "game/role/actions/item_use.h"
#include "protocol/item.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kSupplyQuestion = 142861;
constexpr int kRepairQuestion = 142129;
constexpr int kFlightsOfSmallSupply = 10;

void askToUseOn(CRoleItem& used, CRoleItem& target, int bag, eConfirmType type, const std::wstring& question)
{
    // Both items are held weakly, the used one by askAbout and the target here, and the request
    // goes out only if both still exist.
    ItemUse::askAbout(used, type, question, [asked = target.weak_from_this(), bag](const CRoleItem& confirmed) {
        // The bag goes into the upper 32 bits and the key into the lower ones: bag 1 and key 5
        // give 4294967301. Without widening first, the shift would not fit an int.
        if (const auto treated = asked.lock())
            ItemUse::send(confirmed, item::IDType::ITEM, (int64_t{bag} << 32) + treated->GetKey());
    });
}

} // namespace

void CRoleItemManager::UseFlyFlag(int mapId, int x, int y)
{
    // The choice counts for one call and is cleared even if nothing is sent. If that item is no
    // longer in the bag, another one is looked up by kFlyRune.
    const int chosen = std::exchange(flyItemKey, 0);
    item::CUseFlyRune request;
    request.itemkey = GetBagItem(chosen) ? chosen : GetItemKeyByBaseID(kFlyRune, true);
    request.mapid = mapId;
    request.pos.x = x;
    request.pos.y = y;
    if (request.itemkey > 0)
        Send(request);
}

void CRoleItemManager::AddFlyFlagSupplyConfirmDlg(CRoleItem& flag, CRoleItem& supply)
{
    const auto* data = flag.GetObjectAs<GroceryObject>();
    // This number is for the question and isn't sent. The small supply adds 10, capped at
    // kMostFlights: 7 uses left become 17 if the cap allows it.
    const int flights = data && supply.GetBaseID() == kSmallFlagSupply
                            ? std::min(data->usesLeft, kMostFlights - kFlightsOfSmallSupply) + kFlightsOfSmallSupply
                            : kMostFlights;
    askToUseOn(supply, flag, BagTypes::BAG, eConfirmSupplyFlag, TipText(kSupplyQuestion, {flights}));
}

void CRoleItemManager::AddPearlRepairConfirmDlg(CRoleItem& item, CRoleItem& pearl, int bag)
{
    askToUseOn(pearl, item, bag, eConfirmPearlRepair, TipText(kRepairQuestion, {item.GetName()}));
}
