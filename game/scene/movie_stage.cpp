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
    if (map != movieMap) {
        captureForMovie();
        showMap(row, {x, y});
        ReleaseMovieCapturePic();
    }
    world.SetViewport(game::logicToPixel({x, y}), true);
}

void CGameScene::OnExitMovieScene(int movieMap)
{
    if (movieMap != GetMapID())
        captureForMovie();
    DelAllMovieSceneNpc();
    followMainCharacter();
    if (movieMap != GetMapID()) {
        showMap(m_config, mainCharacterPosition());
        fadeIntoDream();
    }
    LoadJumpMapPointInf();
    PlayMapBackGroundMusic();
    ReleaseMovieCapturePic();
}
