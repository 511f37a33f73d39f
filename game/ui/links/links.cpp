/*
 * Carries out what a tapped link asks for. HandleGoToFunction offers the link to the scripts, then
 * to followSpecialLink, and what neither claims goes on as an NPC, a place or a map. goToNpc,
 * goToPlace and goToMap settle the target and hand it to travel, which checks the cell and chooses
 * between flying and walking. Targets without a configuration row are dropped silently. The
 * tooltip function at the end shares nothing with this path.
 */
#include "game/ui/links/links.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/map.h"
#include "config/npc.h"
#include "config/rules/quests.h"
#include "game/activities/arena/arena_manager.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/social/chat/chat.h"
#include "game/ui/reminders/workshop.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "gui/system/system.h"
#include "protocol/task.h"

using namespace kestal::gsp;
using gui::GoToTarget;
using XMLCONFIG::kNoId;

namespace {

/// NPC ids that name no NPC.
enum SpecialLink {
    kRandomTravel = 54,
    kStarWorkshop = 55,
    kStrengthenWorkshop = 56,
    kArena = 59,
    kPetStars = 60,
    kSchoolMaster = 99,
    kBagPage = 10390,
    kHuntingGround = 10500,
    kAcupoints = 10913,
};

constexpr int kNotInDreamTip = 142071, kNoWayOutTip = 143473;

/// Tells the player so, too.
bool isHeldByDream(int map)
{
    // A target on the current map is exempt, so the hero can still walk about inside the dream;
    // only leaving it is refused.
    const bool held = isInDream() && map != currentMapId();
    if (held)
        ChatTip(kNotInDreamTip);
    return held;
}

/// `to` is in cells, and may come from another player.
void travel(const GoToTarget& to)
{
    const auto hero = GetMainCharacter();
    // Valid cells run from 0 to kMostCells - 1. Others are dropped before the walker's branch
    // scales them by kCell.
    if (to.x < 0 || to.y < 0 || to.x >= game::kMostCells || to.y >= game::kMostCells)
        return;
    // goDirectly counts only when the map changes; within the current map the hero walks. FlyToPos
    // takes cells, the walker cells multiplied by kCell.
    if (to.goDirectly && to.mapId != currentMapId())
        hero->FlyToPos(to.mapId, to.x, to.y, to.npcId, to.npcKey);
    else
        hero->GetMapWalker().SetTarget(to.x * game::kCell, to.y * game::kCell, to.mapId, to.npcId, to.walkMode, false,
                                       true, to.npcKey);
}

void goToNpc(int npcId, int walkMode, bool mayFly)
{
    constexpr int kHermit = 10906, kHermitsMap = 1405;
    const auto& npc = npc::GetCNPCConfigTableInstance().getRecorder(npcId);
    const GoToTarget to{npc.mapid, npc.xPos, npc.yPos, npcId, walkMode, mayFly};
    // The id is tested first, so a link to an unknown NPC doesn't bring up the dream message.
    if (npc.id == kNoId || isHeldByDream(to.mapId))
        return;
    // This NPC is approached only from his own map, at the fixed cell 69, 29 instead of his
    // configured position; from elsewhere the link does nothing.
    if (npcId != kHermit)
        travel(to);
    else if (currentMapId() == kHermitsMap)
        travel({kHermitsMap, 69, 29, npcId, walkMode});
}

void goToPlace(const GoToTarget& link)
{
    if (isHeldByDream(link.mapId))
        return;
    const int here = currentMapId();
    if (link.mapId != here && (here == 1511 || here == 1512))
        return ChatTip(kNoWayOutTip);
    // FlyToPos isn't given the walk mode, so the wish to pace on arrival is left with the scene
    // before the journey starts.
    if (link.mapId != here && link.goDirectly && link.walkMode == CMapWalker::kThenPace)
        GetScene()->SetPacingAfterMapChange(true);
    travel(link);
}

void goToMap(const GoToTarget& link)
{
    if (const auto& map = map::GetCMapConfigTableInstance().getRecorder(link.mapId); map.id != kNoId)
        travel({link.mapId, map.xjPos, map.yjPos, 0, link.walkMode, link.goDirectly});
}

// Half-open: 10 and 14 give 10 to 13, as the remainder by 4 is 0 to 3. An empty or reversed range
// gives `first`, which also keeps the divisor from being zero.
int randomFrom(int first, int end)
{
    return end > first ? first + static_cast<int>(lrand48() % (end - first)) : first;
}

/// False when no map fits the role's level.
bool travelAtRandom()
{
    const auto& land = rules::worldMapForLevel(mainRoleLevel());
    if (land.id == kNoId)
        return false;
    Send(task::CReqGoto(land.id, randomFrom(land.topx, land.bottomx), randomFrom(land.topy, land.bottomy)));
    return true;
}

void goHunting(int mapId)
{
    const auto& map = map::GetCMapConfigTableInstance().getRecorder(mapId);
    const auto hero = GetMainCharacter();
    if (map.id == kNoId)
        return;
    // Already there, the hero paces at once; otherwise the scene has to remember it until he
    // arrives.
    if (mapId == currentMapId()) {
        hero->SetRandomPacing();
        CallScriptFunction("BattleAutoDlg.CRefreshTripleexpTime");
    } else {
        GetScene()->SetPacingAfterMapChange(true);
        hero->FlyToPos(mapId, map.xjPos, map.yjPos, kHuntingGround, 0, true);
    }
}

/// False when it is to be followed as an ordinary link, too.
bool followSpecialLink(const GoToTarget& link)
{
    switch (link.npcId) {
    case kRandomTravel: return travelAtRandom();
    // Opening this page doesn't use the link up: false sends it on through the rest of
    // HandleGoToFunction, unlike the next case, where Show's constant true ends it.
    case kStarWorkshop: CWorkshopManager::Show(CWorkshopManager::PAGE_CHONGXING); return false;
    case kStrengthenWorkshop: return CWorkshopManager::Show(CWorkshopManager::PAGE_QIANGHUA);
    case kArena: CPKManager::RequestStart(); return true;
    case kPetStars: CallScriptFunction("PetLabel.ShowStarDlg"); return true;
    case kSchoolMaster: goToNpc(GetMainRoleDataManager()->GetSchoolMasterID(), CMapWalker::kPlain, true); return true;
    // The link's map id serves as a page number here, and as an acupoint further down, where
    // values outside 2 to 7 just open the panel.
    case kBagPage:
        CMainPackLabelDlg::GetSingletonDialog()->Show(0);
        if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
            bag->SetItemPageSelected(link.mapId);
        return true;
    case kHuntingGround: goHunting(link.mapId); return true;
    case kAcupoints:
        if (const auto panel = CAcupointLevelupDlg::GetSingletonDialogAndShowIt();
            panel && link.mapId >= 2 && link.mapId <= 7)
            panel->SelectAcupoint(link.mapId);
        return true;
    default: return false;
    }
}

} // namespace

void HandleGoToFunction(const GoToTarget& target)
{
    const GoToTarget link = target; // a script may clear the box that holds it
    if (CallScriptFunction("SpecialGoToNpc.LuaGoToNpc", link.npcId) || followSpecialLink(link))
        return;
    CallScriptFunction("NotifyManager.HandleGotoFunction", link.npcId);
    // Map 0 with an NPC means that the position must be looked up. An NPC with a map, or a cell
    // other than 0, 0, counts as a complete place. What remains, such as map 1405 with NPC 0 and
    // cell 0, 0, leads to the position in that map's row.
    if (link.mapId == 0 && link.npcId != 0)
        goToNpc(link.npcId, link.walkMode, link.goDirectly);
    else if (link.npcId != 0 || link.x != 0 || link.y != 0)
        goToPlace(link);
    else
        goToMap(link);
}

void HandleShowRewardItemTips(int itemBaseId, float x, float y)
{
    CToolTipsDlg& tooltip = *CToolTipsDlg::GetSingletonDialog();
    const gui::Window* description = gui::findWindow("TaskDialog/ctaskinfo");
    // x and y are relative to the description's corner, so without a visible description there is
    // nothing to place the tooltip against. A corner at 200, 100 with x 30 and y 40 gives 230,
    // 140.
    if (itemBaseId == 0 || !description || !description->isEffectiveVisible())
        return tooltip.HideToolTipsDialog();
    const gui::Vector2f corner = description->getPixelPosition();
    tooltip.RefreshItemTipsByBaseID(itemBaseId, corner.d_x + x, corner.d_y + y);
}
