/*
 * Switches the scene between the player's map and a cut-scene's. Entering hides the sprites and
 * drops the jump points; leaving removes the actors, ties the view to the main character, and
 * brings jump points and music back. In between, the player's map counts as the scene's own, and
 * other maps are shown over it.
 */
#include "engine/core/engine.h"
#include "engine/world/iworld.h"
#include "game/scene/game_scene.h"
#include "game/scene/map/coordinates.h"

void CGameScene::OnEnterMovieScene()
{
    HideOrShowAllSprite(false);
    releaseJumpPoints();
}

void CGameScene::OnSceneMovieChangeMap(int map, int movieMap, int x, int y)
{
    const Config row = kestal::gsp::map::GetCMapConfigTableInstance().getRecorder(map);
    if (row.id == XMLCONFIG::kNoId)
        return;
    // Else loading would move the main character along with the camera.
    Lorivane::IWorld& world = *Lorivane::GetEngine()->GetWorld();
    world.AttachCameraTo(nullptr);
    const CPOINT centre = game::logicToPixel({x, y});
    // With both ids the same, nothing is loaded and only the view moves.
    if (map != movieMap) {
        captureForMovie();
        // The player's own map is not loaded anew; leaving the stage uncovers it.
        if (map == GetMapID())
            returnToMap(centre);
        else
            showMap(row, {x, y}, true);
        ReleaseMovieCapturePic();
    }
    world.SetViewport(centre, true);
}

void CGameScene::returnToMap(CPOINT centre)
{
    Lorivane::GetEngine()->GetWorld()->LeaveStage(centre);
    showPetals();
}

void CGameScene::OnExitMovieScene(int movieMap)
{
    // Captured before the actors are deleted, while the cut-scene's last view is still complete.
    if (movieMap != GetMapID())
        captureForMovie();
    DelAllMovieSceneNpc();
    if (movieMap != GetMapID()) {
        returnToMap(game::logicToPixel(mainCharacterPosition()));
        fadeIntoDream();
    }
    followMainCharacter();
    LoadJumpMapPointInf();
    PlayMapBackGroundMusic();
    ReleaseMovieCapturePic();
}
