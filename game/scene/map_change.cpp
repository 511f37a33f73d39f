#include "app/frame/application.h"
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
    const Config oldMap = m_config;
    const CPOINT shownBefore = surroundings::viewport().Center();
    leaveMap(kind);
    m_sceneId = sceneId;
    m_config = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(static_cast<int32_t>(sceneId));
    if (!GetMainCharacter())
        return false;

    const bool known = GetMapID() != XMLCONFIG::kNoId;
    if (!known) {
        app::logError("there is no map " + std::to_string(static_cast<int32_t>(sceneId)));
        Lorivane::GetEngine()->GetWorld()->UnloadMap();
    }
    followMainCharacter();
    application.BeginDrawServantIntro();
    const bool loaded = known && LoadMap(position);
    if (loaded) {
        gui::updateAllFont();
        if (kind != kWithoutPlacing && GetMapID() != kMapWithoutPlayer)
            placeMainCharacter(position, upper);
    }
    // Also without a map: the player must be able to log out, and the server to send another.
    if (kind == kFirstEntry)
        openWorld();
    if (loaded && kind != kFirstEntry) {
        if (kind != kWithoutPlacing)
            GetMessageManager()->OnMapChange();
        EndDrawEnterMapNameEffect();
        fadeIntoDream();
    }
    application.EndDrawServantIntro();
    m_enteringWorld = false;

    if (loaded) {
        m_displayName = displayName;
        settleOnMap(oldMap);
    }
    if (surroundings::isCutScenePlaying())
        GetSceneMovieManager()->stayOnStage(shownBefore);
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
        GetGameUIManager()->CloseDialogBeforeMapChange();
    }
    if (const auto hero = GetMainCharacter()) {
        CMapWalker& walker = hero->GetMapWalker();
        if (walker.GetTargetMap() == GetMapID() || hero->distanceTo(walker.GetLastPoint()) > kTransportReach)
            walker.ClearGoTo(false);
        hero->ForgetWalk();
    }
    m_untilWalkGoesOn.reset();
    ClearScene();
}

void CGameScene::ClearScene()
{
    releaseJumpPoints();
    forgetNpcPlaces();
    if (const auto passersBy = GetSceneNpcManager())
        passersBy->ClearSceneNpc();
    m_displayName.clear();
    m_mouseOver.clear();
    for (int type = 0; type < eSceneMax; ++type)
        if (type != eSceneMovie || !surroundings::isCutScenePlaying())
            RemoveSceneObject(static_cast<enumSceneObjType>(type));
}

bool CGameScene::LoadMap(CPOINT position)
{
    beginLoadMap();
    const bool loaded = showMap(m_config, position);
    EndLoadMap();
    if (!loaded)
        return false;
    GetBattleManager()->ResetBattleGround();
    loadDataFiles();
    game::openContestPanels(GetMapID());
    return true;
}

void CGameScene::placeMainCharacter(CPOINT position, bool upper)
{
    GetMainCharacter()->InitPosition(position, upper);
    GetMainCharacter()->SetVisible(true);
    followMainCharacter();
}

void CGameScene::openWorld()
{
    if (ZVOR::CNetConnection* connection = GetNetConnection())
        connection->setInWorld(true);
    GetGameUIManager()->OnGameStart();
    InitNpcAutoPopo();
}

void CGameScene::settleOnMap(const Config& oldMap)
{
    CMainCharacter& hero = *GetMainCharacter();
    hero.setHidden(HiddenBy::MapRule, IsSpectatorMap());
    RefreshMyShowPet();
    EventMapChange.Bingo();
    game::switchMapPanels(oldMap, m_config);
    if (oldMap.id != GetMapID() && !surroundings::isCutScenePlaying())
        PlayMapBackGroundMusic();
    GetSceneNpcManager()->InitSceneNpc(GetMapID());

    if (std::exchange(m_pacesAfterChange, false)) {
        hero.SetRandomPacing();
        CallScriptFunction("BattleAutoDlg.getInstanceAndShow");
    }
    if (hero.GetMapWalker().IsActive())
        m_untilWalkGoesOn = kWalkGoesOnMs;
}
