/*
 * Answers what scene objects ask about the world, the scene and a running cut-scene, by looking up
 * the managers anew on each call. A missing world or scene yields a fixed answer in place of a
 * failure, so callers need no checks of their own; showScene is the one function that changes
 * anything.
 */
#include "game/scene/objects/surroundings.h"

#include "app/frame/managers.h"
#include "engine/core/iengine.h"
#include "engine/world/iworld.h"
#include "game/scene/game_scene.h"
#include "game/scene/movie/movie_manager.h"

using namespace Lorivane;

namespace surroundings {

IWorld* world()
{
    return GetEnginePtr() ? GetEnginePtr()->GetWorld() : nullptr;
}

CRECT viewport()
{
    return world() ? world()->GetViewport() : CRECT();
}

CPOINT mapSize(bool ofCutScene)
{
    CPOINT size;
    if (ofCutScene && world())
        size = world()->GetShownMapSize();
    else if (world())
        world()->GetMapSize(size);
    return size;
}

bool isCutScenePlaying()
{
    return app::managers()[app::Manager::sceneMovie].isActive();
}

bool isTouched(const CSceneObject& object)
{
    return GetScene() && GetScene()->GetMouseOverObject() == &object;
}

bool isSceneShown()
{
    return world() && world()->GetWorldMode() == QZWM_NORMAL;
}

void showScene(bool shown)
{
    if (world())
        world()->SetWorldMode(shown ? QZWM_NORMAL : QZWM_BATTLE_ON_MAP);
    // The second condition keeps bubbles of an object that is hidden for its own reasons from
    // coming back with the scene.
    if (GetScene())
        GetScene()->forEachObject(
            [shown](CSceneObject& object) { object.ShowHideAllTalk(shown && object.IsVisiable()); });
}

bool isMasked(CPOINT point)
{
    // A running cut-scene answers alone, and the scene's own mask is not asked.
    if (const auto movies = GetSceneMovieManager(); movies && movies->isOnSceneMovie())
        return movies->IsMaskArea(point);
    return GetScene() && GetScene()->IsMaskArea(point);
}

bool isBlocked(CPOINT point, int moveMask)
{
    // Without a world everything is blocked, so nobody sets out.
    return !world() || CGameScene::IsMoveBlock(point, moveMask);
}

bool isSameArea(CPOINT a, CPOINT b, bool highLevel)
{
    // Without a scene the answer is yes, the opposite default to isBlocked.
    return !GetScene() || GetScene()->IsTheSameArea(a, b, highLevel);
}

} // namespace surroundings
