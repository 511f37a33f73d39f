// What is worn, and the gems in it.

#include "protocol/item.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/bags.h"

namespace sample {
namespace {

using namespace kestal::gsp;
using item::EquipItemType;

/// Rows of samples/features/role.
constexpr int kNoWeaponTip = 149031, kFineGemTip = 149032, kGemSetTip = 149033;

// The slot doubles as the position in the equipment bag, so there is one piece at most for each.
struct Wearable {
    int id;
    int slot;
    int attribute;
    int bonus;
};
constexpr Wearable kWearables[] = {{kIronSword, EquipItemType::ARMS, AttrType::ATTACK, 20},
                                   {kAzureSword, EquipItemType::ARMS, AttrType::ATTACK, 55},
                                   {kRobe, EquipItemType::LORICAE, AttrType::DEFEND, 18},
                                   {kBoots, EquipItemType::BOOT, AttrType::SPEED, 9}};

/// By the key of the piece that holds it.
struct SetGems {
    std::map<int, int> gems;
};

const Wearable* wearable(const Item* stack)
{
    // No stack is looked up as id 0, which has no row, so null in gives null out.
    const auto* found = std::ranges::find(kWearables, stack ? stack->id : 0, &Wearable::id);
    return found == std::end(kWearables) ? nullptr : found;
}

int gemIn(const Player& player, const Item& piece)
{
    const std::map<int, int>& gems = player.state<SetGems>().gems;
    const auto set = gems.find(piece.key);
    // A gem that was set comes first. Without one the azure sword counts as holding a cut ruby,
    // and other pieces as holding none, which is 0.
    return set != gems.end() ? set->second : piece.id == kAzureSword ? kCutRuby : 0;
}

int attackOf(int gem)
{
    return gem == kRoughRuby ? 4 : gem == kCutRuby ? 10 : gem == kStarRuby ? 24 : 0;
}

// Sign 1 puts the bonus on and -1 takes it off. Both must see the same gem, or the attribute
// drifts. An azure sword with its first gem is worth 55 + 10 = 65. The piece must have a row in
// kWearables.
void addBonus(const Player& player, const Item& worn, int sign)
{
    const Wearable& kind = *wearable(&worn);
    const int bonus = kind.bonus + attackOf(gemIn(player, worn));
    setAttributes(player, {{kind.attribute, attributeOf(player, kind.attribute) + sign * bonus}});
}

/// Where it gets a new key.
Item place(const Player& player, int bag, int position, const Item& piece)
{
    placeStack(player, bag, position, piece.id, 1);
    const Item placed = *itemAt(recordOf(player).bags[bag], position);
    std::map<int, int>& gems = player.state<SetGems>().gems;
    // The gem is filed under the piece's key, so it has to follow to the new one. Callers must go
    // on with the returned copy: under the old key gemIn would no longer find it.
    if (auto gem = gems.extract(piece.key)) {
        gem.key() = placed.key;
        gems.insert(std::move(gem));
    }
    return placed;
}

// Takes the piece by value, because setStackCount erases the entry the caller's pointer leads to.
// The bonus goes off first, while the gem is still filed under the old key. The position must be
// free in the bag.
void takeOff(const Player& player, Item worn, int position)
{
    addBonus(player, worn, -1);
    setStackCount(player, BagTypes::EQUIP, worn.key, 0);
    place(player, BagTypes::BAG, position, worn);
}

void equip(Player& player, const item::CEquipement& request)
{
    const Item* stack = findItem(player, BagTypes::BAG, request.itemkey);
    const Wearable* kind = wearable(stack);
    if (!kind)
        return;
    const Item piece = *stack;
    // The piece leaves the bag before the worn one comes off, so its position is free for that
    // one. A swap therefore works even in a full bag.
    setStackCount(player, BagTypes::BAG, piece.key, 0);
    if (const Item* worn = itemAt(recordOf(player).bags[BagTypes::EQUIP], kind->slot))
        takeOff(player, *worn, piece.position);
    // The bonus is reckoned from what place returns, which has the key the gem is now under.
    addBonus(player, place(player, BagTypes::EQUIP, kind->slot, piece), 1);
    player.send(item::SEquipTotalScore());
}

void unequip(Player& player, const item::CUnequipement& request)
{
    Bag& bag = recordOf(player).bags[BagTypes::BAG];
    const Item* worn = findItem(player, BagTypes::EQUIP, request.itemkey);
    // Searches from the wished position on, then from the start. If 20 and all after it are taken,
    // a free 3 will still do. Below 0 counts as 0.
    const auto wished = freePosition(bag, std::max(request.pos, 0));
    const auto position = wished ? wished : freePosition(bag);
    if (!worn || !position)
        return refuseMove(player, BagTypes::EQUIP, request.itemkey);
    takeOff(player, *worn, *position);
    player.send(item::SEquipTotalScore());
}

} // namespace

bool setIntoWeapon(const Player& player, int gem)
{
    const Item* weapon = itemAt(recordOf(player).bags[BagTypes::EQUIP], EquipItemType::ARMS);
    // Only a stronger gem goes in: a cut ruby is refused by an azure sword that still has its
    // first one, as 10 is not above 10.
    if (!weapon || attackOf(gem) <= attackOf(gemIn(player, *weapon)))
        return tell(player, weapon ? kFineGemTip : kNoWeaponTip), false;
    // The old bonus has to go before the gem changes, since addBonus reads the gem that is set
    // now. A star ruby in a new azure sword takes off 65 and puts on 79. The gem it replaces is
    // not given back.
    addBonus(player, *weapon, -1);
    player.state<SetGems>().gems[weapon->key] = gem;
    addBonus(player, *weapon, 1);
    player.send(item::SItemTips(BagTypes::EQUIP, weapon->key, tipsOf(player, *weapon)));
    tell(player, kGemSetTip);
    return true;
}

/// A jar tells how much it holds, and an antique its grade. Every equipment is identified; the azure sword also has a
/// skill, its maker's name and stars.
GNET::Octets tipsOf(const Player& player, const Item& stack)
{
    constexpr std::wstring_view kMaker = L"Old Feng";
    constexpr int kRainsEdge = 400002, kStars = 3;
    GNET::OctetsStream tips;
    if (stack.id >= kFirstJar && stack.id <= kLastJar)
        tips << kFullReserve;
    if (const int grade = gradeOf(stack.id))
        tips << grade;
    if (!isEquipment(stack.id))
        return GNET::Octets(tips.view());
    const bool isAzure = stack.id == kAzureSword;
    // The stream carries no names, only values in order, so a part that a piece lacks is still
    // written, as 0 or as empty octets. Leaving one out would shift all that follow.
    tips << 1 << 0 << (isAzure ? kRainsEdge : 0) << 0 << 0;
    tips << (isAzure ? GNET::Octets(kMaker.data(), kMaker.size() * sizeof(wchar_t)) : GNET::Octets()) << 0 << 0;
    // A set gem is written as a count of 1 and its id, no gem as a count of 0 alone.
    if (const int gem = gemIn(player, stack))
        tips << 1 << gem;
    else
        tips << 0;
    tips << (isAzure ? kStars : 0) << 0 << 0;
    return GNET::Octets(tips.view());
}

void teachEquipment(GameServer& server)
{
    server.on<item::CEquipement>(equip);
    server.on<item::CUnequipement>(unequip);
}

} // namespace sample
