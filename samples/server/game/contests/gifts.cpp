/*
 * Hands out presents, a gift for waiting, and cards. GiftRecord holds what each player has been
 * offered or has taken, and a claim is checked against it. Presents are offered on entry and
 * claimed by kind and number. The herald's other gifts take two steps: a service puts one on
 * offer, and a later request collects it and clears the offer.
 */
#include "protocol/common.h"
#include "protocol/item.h"
#include "samples/server/game/contests/contests.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

namespace item = kestal::gsp::item;

constexpr int kGiftsMenu = 9304, kWaitForGift = 9306, kDealCard = 9307;
enum GiftKind : int8_t { kLevelGifts = 2, kCompensation = 3 };
constexpr int kLevelGiftCount = 5, kLevelsPerGift = 10;
constexpr int kOnlineGift = 1, kOnlineGiftTime = 10'000;
/// By card, from 1.
constexpr int kCardItems[] = {kAzureSword, kElixir};

struct GiftRecord {
    int takenLevelGifts = 0; ///< bits
    bool isCompensated = false;
    bool waitsForOnlineGift = false;
    int cardsDealt = 0;
    int cardOnOffer = 0;
};

void offerGifts(Player& player)
{
    const auto& record = player.state<GiftRecord>();
    item::SNotifyPackage offer;
    item::Present& levelGifts = offer.presents.emplace_back();
    // Filled in before the next emplace_back, which may move the presents and leave this reference
    // dangling.
    levelGifts.presenttype = kLevelGifts;
    levelGifts.value1 = record.takenLevelGifts;
    if (!record.isCompensated)
        offer.presents.emplace_back().presenttype = kCompensation;
    player.send(offer);
}

void handOverGift(Player& player, const item::CReqPresent& request)
{
    auto& record = player.state<GiftRecord>();
    const int gift = request.presentid;
    // One gift for every ten levels, five at most: level 37 has reached gift 3, level 80 gift 5.
    const int reached = std::min(kLevelGiftCount, attributeOf(player, AttrType::LEVEL) / kLevelsPerGift);
    // exchange runs only when the kind matches, so a claim for a level gift does not use up the
    // compensation.
    if (request.presenttype == kCompensation && !std::exchange(record.isCompensated, true)) {
        giveItem(player, kRedPacket);
    } else if (request.presenttype == kLevelGifts && gift >= 1 && gift <= reached &&
               !(record.takenLevelGifts & 1 << gift)) {
        // The gift's number is its bit, and bit 0 stays unused: gifts 1 and 3 taken make 2 + 8 =
        // 10.
        record.takenLevelGifts |= 1 << gift;
        giveItem(player, kElixir);
    }
    // A refused claim is answered as well, with the gifts taken so far.
    item::STakePackage taken;
    taken.presenttype = request.presenttype;
    taken.value1 = record.takenLevelGifts;
    player.send(taken);
}

// Sets the mark and tells the client in one place, so that both agree; zeros tell it that no gift
// is coming.
void announceOnlineGift(const Player& player, bool isComing)
{
    player.state<GiftRecord>().waitsForOnlineGift = isComing;
    item::SOpenOnlineGift next;
    next.field1 = isComing ? kOnlineGift : 0;
    next.field2 = isComing ? kOnlineGiftTime : 0;
    player.send(next);
}

void openOnlineGift(Player& player, const item::COpenOnlineGift&)
{
    if (!player.state<GiftRecord>().waitsForOnlineGift)
        return;
    giveItem(player, kElixir);
    giveItem(player, kPotion, 3);
    giveItem(player, kRedPacket, 2);
    // Clears the mark, so that a second request brings nothing.
    announceOnlineGift(player, false);
}

void dealCard(Player& player, int64_t)
{
    auto& record = player.state<GiftRecord>();
    kestal::gsp::SPlayCardEffect card;
    // Deals the cards in turn, 1, 2, 1 and so on. A new card replaces one that was not collected.
    card.effectid = record.cardOnOffer = 1 + record.cardsDealt++ % std::ssize(kCardItems);
    player.send(card);
}

} // namespace

void teachGifts(GameServer& server)
{
    addService(server, kHerald, kGiftsMenu);
    server.afterEntry.push_back(offerGifts);
    server.onService[kWaitForGift] = [](Player& player, int64_t) { announceOnlineGift(player, true); };
    server.onService[kDealCard] = dealCard;
    server.on<item::CReqPresent>(handOverGift);
    server.on<item::COpenOnlineGift>(openOnlineGift);
    server.on<item::CGetCardItem>([](Player& player, const item::CGetCardItem&) {
        // 0 stands for no card, which is why cards count from 1. Putting it back here lets each
        // card be collected once.
        if (const int card = std::exchange(player.state<GiftRecord>().cardOnOffer, 0))
            giveItem(player, kCardItems[card - 1]);
    });
}

} // namespace sample
