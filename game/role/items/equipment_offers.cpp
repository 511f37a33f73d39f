/*
 * Finds equipment in the bag that beats what the role wears, and requests the server data needed
 * to judge it. Scores are compared only once both items have their data, so a check made too early
 * just sends requests and has to be repeated later. Selling has a similar gate: missing data is
 * requested first.
 */
#include "game/role/cards/replace_card.h"
#include "game/role/items/bag_walks.h"

using namespace kestal::gsp;

namespace {

// A compared key of 0 asks for the item's data alone.
void askForComparison(const CRoleItem& item, int comparedKey)
{
    item::CRequestEquipTips request;
    request.bagid = item.GetBag();
    request.itemkey = item.GetKey();
    request.cmpitemkey = comparedKey;
    Send(request);
}

} // namespace

void CRoleItemManager::RequestEquipTipsInfo() const
{
    for (const int bag : {BagTypes::BAG, BagTypes::EQUIP})
        for (const CRoleItem* item : all(bag, &CRoleItem::IsMainEquip))
            if (item->IsNeedRequireData())
                sendAbout<item::CItemTips>(*item);
}

bool CRoleItemManager::CheckIfBagEquipHaveTipsBeforeSell(int64_t npcId) const
{
    item::CRequestItemTips request;
    GetNotRequestTipsEquips(request.itemkeys);
    if (request.itemkeys.empty())
        return true;
    request.npcid = npcId;
    request.bagid = BagTypes::BAG;
    Send(request);
    // False means that the request has just gone out and the caller has to hold the sale back.
    return false;
}

void CRoleItemManager::CheckBagAppropriateEquip()
{
    // A copy, since the scripts are asked for scores.
    for (const auto& [key, item] : Bag(itemsOf(BagTypes::BAG)))
        if (!m_declinedEquipment.contains(key) && item->CanReplaceEquip())
            CheckReplaceEquip(*item);
}

void CRoleItemManager::CheckReplaceEquip(CRoleItem& item)
{
    const CRoleItem* worn = GetCurrentEquip(BagTypes::EQUIP, item.GetEquipSlot());
    if (worn && worn->IsNeedRequireData())
        askForComparison(*worn, item.GetKey());
    if (item.IsNeedRequireData())
        askForComparison(item, 0);
    // Fails while either item still lacks data, so the requests above don't lead to an offer in
    // the same call.
    if (IsBetterThanWorn(item))
        CEquipReplaceDialog::Offer(item);
}

bool CRoleItemManager::IsBetterThanWorn(const CRoleItem& item) const
{
    const CRoleItem* worn = GetCurrentEquip(BagTypes::EQUIP, item.GetEquipSlot());
    if (item.IsNeedRequireData() || !item.IsIdentified())
        return false;
    // An empty slot is always improved on. Otherwise the score must be strictly higher: 120
    // against a worn 120 brings no offer.
    return !worn || (!worn->IsNeedRequireData() && worn->GetEquipScore() < item.GetEquipScore());
}
