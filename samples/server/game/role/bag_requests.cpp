/*
 * Carries out what a player asks of the bags: moving, sorting, using, combining, dropping and
 * looking at items. Each handler finds the stack by its key and leaves most changes to the helpers
 * in bags.cpp, which alter the record and tell the client together. Pointers into a bag last only
 * until a stack is added or removed, so ids and counts are copied first. useItem hands each kind
 * of item to the feature it belongs to.
 */
#include "protocol/item.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/pets/pet_services.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/bags.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kPageSize = 25;
constexpr int kGemsPerGem = 3;
constexpr int kCombiningFee = 100;
constexpr int kNotUsedSoTip = 149034; ///< a row of samples/features/role

void moveStack(Player& player, const item::CMoveItem& request)
{
    Item* stack = findItem(player, request.srcbagid, request.srckey);
    Bag& bag = recordOf(player).bags[request.dstbagid];
    // Without a wished position the search starts at the page: page 2 starts at 25, and pages 0
    // and 1 at 0. A full bag yields the capacity itself, which the check below refuses.
    const int position = request.dstpos != kAnyPosition
                             ? request.dstpos
                             : freePosition(bag, std::max(request.page - 1, 0) * kPageSize).value_or(bag.capacity);
    Item* other = itemAt(bag, position);
    if (!stack || stack == other || position >= bag.capacity || request.dstbagid == BagTypes::EQUIP)
        return refuseMove(player, request.srcbagid, request.srckey);

    // Copied, because the stack may be gone after takeFromStack. A number below 1 means the whole
    // stack, and one too large is cut down: 9 asked of a stack of 7 moves 7.
    const int id = stack->id, count = request.number < 1 ? stack->number : std::min(request.number, stack->number);
    // Joins only when everything fits. The other stack is raised first, since taking from the
    // source may erase an entry and leave `other` pointing at the wrong place.
    if (other && other->id == id && other->number + count <= largestStackOf(id)) {
        setStackCount(player, request.dstbagid, other->key, other->number + count);
        // A whole stack within one bag only changes its position and keeps its key. If the target
        // is taken, the two swap places.
        takeFromStack(player, request.srcbagid, request.srckey, count);
    } else if (count == stack->number && request.srcbagid == request.dstbagid) {
        const int from = std::exchange(stack->position, position);
        player.send(item::SModItemPos(request.srcbagid, stack->key, position));
        if (other)
            player.send(item::SModItemPos(request.srcbagid, other->key, other->position = from));
    } else if (!other) {
        takeFromStack(player, request.srcbagid, request.srckey, count);
        placeStack(player, request.dstbagid, position, id, count);
    } else {
        refuseMove(player, request.srcbagid, request.srckey);
    }
}

/// Sorts the bag, and joins what was split.
void tidy(Player& player, const item::CArrangeBag& request)
{
    Bag& bag = recordOf(player).bags[request.bagid];
    // Brings equal ids together, so that each stack only has to be compared with the last one
    // kept. Being stable, it leaves stacks of one id in their old order.
    std::ranges::stable_sort(bag.items, {}, &Item::id);
    std::vector<Item> stacks;
    for (Item& stack : bag.items) {
        if (!stacks.empty() && stacks.back().id == stack.id) {
            // Where a stack holds 10 at most, 6 and 7 become 10 and 3. A stack emptied this way is
            // dropped, and the others keep their keys.
            const int moved = std::min(stack.number, largestStackOf(stack.id) - stacks.back().number);
            stacks.back().number += moved;
            stack.number -= moved;
        }
        if (stack.number > 0) {
            // The index becomes the position, which closes all gaps.
            stack.position = static_cast<int>(stacks.size());
            stacks.push_back(stack);
        }
    }
    bag.items = std::move(stacks);
    // So much may have changed that the whole bag is sent instead of single changes.
    player.send(item::SGetBagInfo(request.bagid, bag));
}

void useItem(Player& player, const item::CUseItem& request)
{
    const Item* stack = findItem(player, BagTypes::BAG, request.itemkey);
    // On a pet the item is used up only if it did something.
    if (request.idtype == item::IDType::PET) {
        if (stack && useOnPet(player, stack->id, static_cast<int>(request.id)))
            takeFromStack(player, BagTypes::BAG, request.itemkey, 1);
        return;
    }
    // A missing stack counts as id 0 and ends in the default case. A case that breaks goes on to
    // use up one item below, and one that returns keeps it.
    switch (stack ? stack->id : 0) {
    case kPotion:
    case kHerb:
    case kElixir: restore(player, remedyOf(stack->id).hp, remedyOf(stack->id).mp); break;
    case kRedPacket: giveMoney(player, 500); break;
    case kSmallPurse: giveMoney(player, 1000); break;
    case kFullPurse: giveMoney(player, 10'000); break;
    case kMoneyChest: giveMoney(player, 60'000); break;
    case kFirstJar:
    case kFirstJar + 1:
    case kFirstJar + 2:
    case kLastJar: fillReserve(player, stack->id); break;
    case kBountyNotice:
        if (!beginHunt(player))
            return;
        break;
    case kRoughRuby:
    case kCutRuby:
    case kStarRuby:
        if (!setIntoWeapon(player, stack->id))
            return;
        break;
    case kTigerTally:
        if (!awaken(player))
            return;
        break;
    case kPouch:
        player.send(item::SRefreshBagCapacity(BagTypes::BAG, recordOf(player).bags[BagTypes::BAG].capacity += 5));
        break;
    default: return tell(player, kNotUsedSoTip);
    }
    takeFromStack(player, BagTypes::BAG, request.itemkey, 1);
}

void combineGems(Player& player, const item::CCombineItem& request)
{
    const Item* stack = findItem(player, BagTypes::BAG, request.itemkey);
    if (!stack || (stack->id != kRoughRuby && stack->id != kCutRuby))
        return;
    // The next better gem has the next id. A stack of 7 allows two: button 0 makes one, any other
    // button both, for 200 money and 6 gems, with 1 left over. `better` is worked out now because
    // the stack may be erased before it is needed.
    const int better = stack->id + 1, possible = stack->number / kGemsPerGem;
    const int made = request.button == 0 ? std::min(possible, 1) : possible;
    // The money is taken last in the condition, so too few gems cost nothing, and too little money
    // leaves the gems alone.
    if (made > 0 && takeMoney(player, int64_t{made} * kCombiningFee)) {
        takeFromStack(player, BagTypes::BAG, request.itemkey, made * kGemsPerGem);
        giveItem(player, better, made);
    }
}

} // namespace

void teachBags(GameServer& server)
{
    // What found no room before is tried again on each tick, so it arrives soon after the player
    // has made space.
    server.onTick.push_back([](const Player& player, int) { giveWaitingItems(player); });
    teachEquipment(server);
    server.on<item::CMoveItem>(moveStack);
    server.on<item::CArrangeBag>(tidy);
    server.on<item::CUseItem>(useItem);
    server.on<item::CCombineItem>(combineGems);
    server.on<item::CDropItem>([](Player& player, const item::CDropItem& request) {
        // The stack is looked up first, since setStackCount reports a removal even for a key that
        // isn't there.
        if (findItem(player, request.bagid, request.itemkey))
            setStackCount(player, request.bagid, request.itemkey, 0);
    });
    server.on<item::CCleanTempBag>([](Player& player, const item::CCleanTempBag&) {
        recordOf(player).bags[BagTypes::TEMP].items.clear();
        player.send(item::SCleanTempBag());
    });
    server.on<item::CItemTips>([](Player& player, const item::CItemTips& request) {
        if (const Item* stack = findItem(player, request.bagid, request.itemkey))
            player.send(item::SItemTips(request.bagid, request.itemkey, tipsOf(player, *stack)));
    });
    server.on<item::CRequestEquipTips>([](Player& player, const item::CRequestEquipTips& request) {
        if (const Item* stack = findItem(player, request.bagid, request.itemkey)) {
            item::SSendEquipTips answer;
            answer.bagid = request.bagid;
            answer.itemkey = request.itemkey;
            answer.cmpitemkey = request.cmpitemkey;
            answer.tips = tipsOf(player, *stack);
            player.send(answer);
        }
    });
}

} // namespace sample
