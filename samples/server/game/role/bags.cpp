/*
 * Keeps the contents of the bags and the money, and tells the client of each change as it is made.
 * Gains run from giveItem through waitingItems and giveWaitingItems into fill, which tries an
 * item's home bag and then the temporary one; what fits in neither goes on waiting. Losses run
 * from takeItem through takeFromStack to setStackCount, which erases a stack at 0. New stacks come
 * from placeStack, which also hands out their keys.
 */
#include "samples/server/game/role/bags.h"

#include "protocol/common.h"
#include "protocol/item.h"
#include "samples/server/game/quests/quests.h"

namespace sample {
namespace {

using namespace kestal::gsp;

int homeOf(int item)
{
    return isQuestItem(item) ? BagTypes::QUEST : BagTypes::BAG;
}

/// Answers how many were left over.
int fill(const Player& player, int bagType, int id, int count)
{
    Bag& bag = recordOf(player).bags[bagType];
    for (const Item& stack : bag.items) {
        // Tops up stacks of the same kind first. With at most 10 to a stack, 12 items beside a
        // stack of 7 add 3 there and leave 9 for a new one. Only numbers change here, so the loop
        // over the bag stays valid.
        if (const int added = stack.id == id ? std::min(count, largestStackOf(id) - stack.number) : 0; added > 0) {
            setStackCount(player, bagType, stack.key, stack.number + added);
            count -= added;
        }
    }
    // The free position is sought anew each round, because placeStack has just taken the last one.
    // It ends when nothing is left or the bag is full.
    for (std::optional<int> position; count > 0 && (position = freePosition(bag));) {
        const int added = std::min(count, largestStackOf(id));
        placeStack(player, bagType, *position, id, added, true);
        count -= added;
    }
    return count;
}

} // namespace

// The pointer leads into the bag's vector and must not be used after a stack is added or removed.
// The same goes for findItem.
Item* itemAt(Bag& bag, int position)
{
    const auto found = std::ranges::find(bag.items, position, &Item::position);
    return found == bag.items.end() ? nullptr : &*found;
}

std::optional<int> freePosition(Bag& bag, int first)
{
    for (int position = first; position < bag.capacity; ++position)
        if (!itemAt(bag, position))
            return position;
    return {};
}

Item* findItem(const Player& player, int bag, int key)
{
    std::vector<Item>& items = recordOf(player).bags[bag].items;
    const auto found = std::ranges::find(items, key, &Item::key);
    return found == items.end() ? nullptr : &*found;
}

void placeStack(const Player& player, int bag, int position, int id, int count, bool isNew)
{
    RoleRecord& record = recordOf(player);
    // `stack` is a copy, so isnew goes out with the message but isn't kept in the record. nextKey
    // is shared by all of the role's bags, so two of its stacks don't get the same key.
    Item stack = record.bags[bag].items.emplace_back(id, 0, record.nextKey++, position, count, 0, 0, 0);
    stack.isnew = isNew;
    player.send(item::SAddItem(bag, {stack}));
}

void setStackCount(const Player& player, int bag, int key, int count)
{
    if (count > 0) {
        // With a count above 0 the key must be in the bag, since the result isn't tested.
        findItem(player, bag, key)->number = count;
        return player.send(item::SModItemNum(bag, key, count));
    }
    std::erase_if(recordOf(player).bags[bag].items, [key](const Item& stack) { return stack.key == key; });
    player.send(item::SRemoveItem(bag, key));
}

bool takeFromStack(const Player& player, int bag, int key, int count)
{
    const Item* stack = findItem(player, bag, key);
    // A refused request changes nothing. takeItem counts on this when it passes 0 for stacks of
    // another kind.
    if (!stack || count < 1 || stack->number < count)
        return false;
    setStackCount(player, bag, key, stack->number - count);
    return true;
}

// Counts only the item's home bag, not what lies in the temporary bag or still waits.
int itemCount(const Player& player, int id)
{
    int count = 0;
    for (const Item& stack : recordOf(player).bags[homeOf(id)].items)
        count += stack.id == id ? stack.number : 0;
    return count;
}

void refuseMove(const Player& player, int bag, int key)
{
    constexpr int kNoRoom = -1;
    item::SMoveItemFail failure;
    failure.field1 = bag;
    failure.field2 = key;
    failure.errcode = kNoRoom;
    player.send(failure);
}

void giveItem(const Player& player, int id, int count, bool isShown)
{
    if (count < 1)
        return;
    std::map<int, int>& waiting = recordOf(player).waitingItems;
    waiting[id] += count;
    giveWaitingItems(player);
    // An entry that is still there means that some had no room. They aren't lost, but wait for
    // giveWaitingItems.
    if (waiting.contains(id)) {
        SError bagFull;
        bagFull.errorcode = 1;
        player.send(bagFull);
    }

    item::SNotifyNewItemAdded gained;
    gained.items.resize(1);
    gained.items[0].itemid = id;
    gained.items[0].num = count;
    if (isShown)
        player.send(gained);
    noteItemGained(player, id);
}

void giveWaitingItems(const Player& player)
{
    std::map<int, int>& waiting = recordOf(player).waitingItems;
    for (auto& [id, count] : waiting)
        count = fill(player, BagTypes::TEMP, id, fill(player, homeOf(id), id, count));
    // Removed after the loop, as erasing inside it would break the iteration. giveItem relies on
    // empty entries being gone.
    std::erase_if(waiting, [](const auto& item) { return item.second == 0; });
}

bool takeItem(const Player& player, int id, int count)
{
    if (count < 0 || itemCount(player, id) < count)
        return false;
    // Walks over a copy, because takeFromStack may erase from the bag itself. Taking 5 from stacks
    // of 3 and 4 empties the first and leaves 2 in the second. The count was checked above, so it
    // is all or nothing.
    for (const Item& stack : std::vector(recordOf(player).bags[homeOf(id)].items)) {
        const int taken = stack.id == id ? std::min(count, stack.number) : 0;
        takeFromStack(player, homeOf(id), stack.key, taken);
        count -= taken;
    }
    return true;
}

int64_t moneyOf(const Player& player)
{
    return recordOf(player).bags[BagTypes::BAG].money;
}

void giveMoney(const Player& player, int64_t amount)
{
    item::SRefreshMoney changed;
    changed.bagid = BagTypes::BAG;
    changed.money = recordOf(player).bags[BagTypes::BAG].money += amount;
    player.send(changed);
}

bool takeMoney(const Player& player, int64_t amount)
{
    // A negative amount is refused, since giving its opposite would add money.
    if (amount < 0 || moneyOf(player) < amount)
        return false;
    giveMoney(player, -amount);
    return true;
}

} // namespace sample
