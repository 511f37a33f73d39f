// What lies on the ground until somebody picks it up.

#include "protocol/move.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

/// The row that gives it its looks.
constexpr int kBundle = 111;

// Kept for each player, so one who picks the bundle up doesn't take it from another.
struct BundleInView {
    bool lies = false;
};

void dropBundle(Player& player, int map)
{
    // Set anew on each map entry: coming back to the village lays the bundle out again, and any
    // other map clears it.
    player.state<BundleInView>().lies = map == kVillage;
    if (map != kVillage)
        return;
    move::SAddPickupScreen view;
    move::PickUpItem& bundle = view.items.emplace_back();
    bundle.dropid = kBundleKey;
    bundle.npcbaseid = kBundle;
    bundle.pos = kBundlePlace;
    player.send(view);
}

void pickUp(Player& player, const move::CPickUpItem& request)
{
    // The key is compared first, so a wrong one leaves the bundle lying. The exchange clears the
    // flag as it reads it, so a repeated request brings no second potion.
    if (request.dropid != kBundleKey || !std::exchange(player.state<BundleInView>().lies, false))
        return;
    move::SRemovePickupScreen view;
    view.dropids = {kBundleKey};
    player.send(view);
    giveItem(player, kPotion);
}

} // namespace

void teachBundles(GameServer& server)
{
    server.onEnterMap.push_back(dropBundle);
    server.on<move::CPickUpItem>(pickUp);
}

} // namespace sample
