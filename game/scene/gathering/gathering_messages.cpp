/*
 * Passes the server's gathering messages on to the scene. Two of them look up their gathering
 * point by NPC key, to begin or finish an attempt there; the third shows the gained item flying
 * off from its cell.
 */
#include "game/handling.h"
#include "game/role/flights/item_flights.h"
#include "game/scene/game_scene.h"
#include "game/scene/gathering/gathering_point.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/objects/surroundings.h"
#include "game/scene/registration.h"
#include "protocol/item.h"
#include "protocol/task.h"

namespace game {
namespace {

using namespace kestal::gsp;

void beginGathering(CGameScene& scene, const task::SRequestFossick& message)
{
    // The cast gives null for an unknown key as well as for an NPC of another kind, and the
    // message is then dropped.
    if (auto* point = dynamic_cast<CFossickNpc*>(scene.FindNpcByID(message.npckey)))
        point->BeginFossick(message.progresskey);
}

void finishGathering(CGameScene& scene, const task::SFinishFossick& message)
{
    if (auto* point = dynamic_cast<CFossickNpc*>(scene.FindNpcByID(message.npckey)))
        point->FinishOneFossick(message.result);
}

void flyYieldToBag(CGameScene& scene, const item::SAddCaijiItem& message)
{
    // Cells outside the map's limits are pulled to the edge before conversion: an x of -5 becomes
    // 0.
    const Lorivane::CPOINT from =
        scene.GirdToPixel({std::clamp(message.x, 0, kMostCells - 1), std::clamp(message.y, 0, kMostCells - 1)});
    const Lorivane::CRECT view = surroundings::viewport();
    AddNewFossickEffect(from.x - view.left, from.y - view.top, message.itemid);
}

} // namespace

void handleGathering()
{
    onMessages(beginGathering, finishGathering, flyYieldToBag);
}

} // namespace game
