/*
 * Moves the scene from one map to the next. ChangeMap clears what belongs to the old map, takes
 * over the new row, loads the map and places the main character, then tells panels, scripts and,
 * on first entry, the server. The steps share m_config: what runs before it is replaced sees the
 * old map, and what runs later gets the old row as an argument. A walk that leads across maps may
 * survive the change and goes on after a short wait. loadMissingMap makes up for a map that the
 * world still lacks.
 */
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "app/log/logger.h"
#include "app/script/calls.h"
#include "app/session/net_connection.h"
#include "app/session/send.h"
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/battle/live/battle_manager.h"
#include "game/scene/extras/scene_npc_manager.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map_panels.h"
#include "game/scene/movie/movie_manager.h"
#include "game/scene/objects/surroundings.h"
#include "gui/resources/fonts.h"
#include "protocol/common.h"
#include "ui/boxes/message_manager.h"
#include "ui/framework/ui_manager.h"

namespace {

constexpr float kBarSceneReceived = 21;
constexpr float kBarSceneCleared = 22;
constexpr int kMapWithoutPlayer = 1404;
/// A map change farther than this from the transport point is none that the walker has asked for.
constexpr float kTransportReach = 80;
constexpr int kWalkGoesOnMs = 1000;

} // namespace

bool CGameScene::ChangeMap(int64_t sceneId, CPOINT position, const std::wstring& displayName, int kind, bool upper)
{
    CGameApplication& application = *GetGameApplication();
    // A copy, because m_config is overwritten below while the panels, the music and the scripts
    // still compare with the map left behind.
    const Config oldMap = m_config;
    const CPOINT shownBefore = surroundings::viewport().Center();
    // Must come before m_config changes: forgetWalk compares the walker's target with the map
    // being left.
    leaveMap(kind);
    m_sceneId = sceneId;
    // The low 32 bits of the scene id are the map's id: 0x5000003EF gives map 1007.
    m_config = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(static_cast<int32_t>(sceneId));
    if (!GetMainCharacter())
        return false;

    const bool known = GetMapID() != XMLCONFIG::kNoId;
    if (!known) {
        app::logError("there is no map " + std::to_string(static_cast<int32_t>(sceneId)));
        // No LoadMap follows to replace the old map, so it is taken out here.
        Lorivane::GetEngine()->GetWorld()->UnloadMap();
    }
    // Whatever fails, or without a map: the player must be able to log out, and the server to send another.
    bool loaded = false;
    base::inTurn({
        [&] { followMainCharacter(); },
        [&] { application.BeginDrawServantIntro(); },
        [&] { loaded = known && LoadMap(position); },
    });
    if (loaded)
        base::inTurn({
            [] { gui::updateAllFont(); },
            [&] { placeMainCharacter(position, kind, upper); },
            [&] { showArrival(kind); },
        });
    base::inTurn({
        [&] {
            // Done even if the map failed to load, so that the connection counts as in the world.
            if (kind == kFirstEntry)
                openWorld();
        },
        [&] { application.EndDrawServantIntro(); },
    });
    m_enteringWorld = false;

    if (loaded) {
        // Set only now because leaveMap has cleared it. After a failed load GetMapName falls back
        // to the name in the row.
        m_displayName = displayName;
        settleOnMap(oldMap);
    }
    // The view's centre was taken before the change, as the cut scene is to stay where it was
    // shown.
    if (surroundings::isCutScenePlaying())
        base::survive([=] { GetSceneMovieManager()->stayOnStage(shownBefore); });
    if (kind == kFirstEntry)
        Send(kestal::gsp::CAfterEnterWorld());
    if (known) {
        CallScriptFunction("ShowHide.ChangeMap", oldMap.id, GetMapID());
        CallScriptFunction("ShowHide.EnterLeavePVPArea");
    }
    return loaded;
}

void CGameScene::leaveMap(int kind)
{
    if (kind == kFirstEntry) {
        GetGameApplication()->DrawLoginBar(kBarSceneReceived);
        GetGameApplication()->DrawLoginBar(kBarSceneCleared);
    } else {
        base::survive([] { GetGameUIManager()->CloseDialogBeforeMapChange(); });
    }
    // A wait left from the previous change must not set the character walking here; settleOnMap
    // starts a new one if needed.
    m_untilWalkGoesOn.reset();
    base::inTurn({
        [this] { forgetWalk(); },
        [this] { ClearScene(); },
    });
}

void CGameScene::forgetWalk() const
{
    const auto hero = GetMainCharacter();
    if (!hero)
        return;
    CMapWalker& walker = hero->GetMapWalker();
    // The route lives on only if it leads to another map and the hero stands within reach of its
    // last point. At a distance of 50 it is kept, at 200 it is dropped as a change from some other
    // cause.
    if (walker.GetTargetMap() == GetMapID() || hero->distanceTo(walker.GetLastPoint()) > kTransportReach)
        walker.ClearGoTo(false);
    // The steps under way belong to the old map, so they go even when the route stays.
    hero->ForgetWalk();
}

void CGameScene::ClearScene()
{
    // The effects are removed while the world still has the map they were placed on.
    releaseJumpPoints();
    forgetNpcPlaces();
    m_displayName.clear();
    m_mouseOver.clear();
    if (const auto passersBy = GetSceneNpcManager())
        base::survive([=] { passersBy->ClearSceneNpc(); });
    // Objects of a cut scene stay while it plays, since it may run on across the change.
    for (int type = 0; type < eSceneMax; ++type)
        if (type != eSceneMovie || !surroundings::isCutScenePlaying())
            RemoveSceneObject(static_cast<enumSceneObjType>(type));
}

bool CGameScene::LoadMap(CPOINT position)
{
    bool loaded = false;
    base::inTurn({
        [this] { beginLoadMap(); },
        [&] { loaded = showMap(m_config, position); },
        [this] { EndLoadMap(); },
    });
    // The data files come after showMap because they ask the world for the size of the new map.
    if (loaded)
        base::inTurn({
            [] { GetBattleManager()->ResetBattleGround(); },
            [this] { loadDataFiles(); },
            [this] { game::openContestPanels(GetMapID()); },
        });
    return loaded;
}

// Does nothing if there is no map to show or the world has one already. Only the map and its data
// files are caught up on; placing the character and switching panels are left to ChangeMap.
void CGameScene::loadMissingMap()
{
    if (GetMapID() == XMLCONFIG::kNoId || Lorivane::GetEngine()->GetWorld()->hasMap())
        return;
    if (showMap(m_config, mainCharacterPosition()))
        loadDataFiles();
    app::hooks().unloadLoadingPicture();
}

void CGameScene::placeMainCharacter(CPOINT position, int kind, bool upper)
{
    if (kind == kWithoutPlacing || GetMapID() == kMapWithoutPlayer)
        return;
    GetMainCharacter()->InitPosition(position, upper);
    GetMainCharacter()->SetVisible(true);
    // Repeated after the call in ChangeMap, as InitPosition has only now put the character in its
    // new place.
    followMainCharacter();
}

void CGameScene::showArrival(int kind)
{
    if (kind == kFirstEntry)
        return;
    if (kind != kWithoutPlacing)
        GetMessageManager()->OnMapChange();
    EndDrawEnterMapNameEffect();
    fadeIntoDream();
}

void CGameScene::openWorld()
{
    if (ZVOR::CNetConnection* connection = GetNetConnection())
        connection->setInWorld(true);
    GetGameUIManager()->OnGameStart();
    InitNpcAutoPopo();
}

// Expects m_config to hold the new map already, and oldMap the one left.
void CGameScene::settleOnMap(const Config& oldMap)
{
    CMainCharacter& hero = *GetMainCharacter();
    base::inTurn({
        [&] { hero.setHidden(HiddenBy::MapRule, IsSpectatorMap()); },
        [this] { RefreshMyShowPet(); },
        [this] { EventMapChange.Bingo(); },
        [&] { game::switchMapPanels(oldMap, m_config); },
        [&] {
            // Going to another scene of the same map lets the music play on, and so does a running
            // cut scene.
            if (oldMap.id != GetMapID() && !surroundings::isCutScenePlaying())
                PlayMapBackGroundMusic();
        },
        [this] { GetSceneNpcManager()->InitSceneNpc(GetMapID()); },
    });
    // The exchange clears the request, so it holds for a single map change.
    if (std::exchange(m_pacesAfterChange, false)) {
        hero.SetRandomPacing();
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    }
    // Only a route that forgetWalk spared is still active here.
    if (hero.GetMapWalker().IsActive())
        m_untilWalkGoesOn = kWalkGoesOnMs;
}
