#include "game/scene/objects/surroundings.h"

#include "app/frame/managers.h"
#include "engine/core/iengine.h"
#include "engine/world/iworld.h"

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

bool isCutScenePlaying()
{
    return app::managers()[app::Manager::sceneMovie].isActive();
}

bool isMasked(CPOINT)
{
    return false;
}

bool isBlocked(CPOINT point, int moveMask)
{
    return !world() || (world()->GetMazeMask(point.x, point.y) & moveMask) != 0;
}

bool isSameArea(CPOINT, CPOINT, bool)
{
    return true;
}

} // namespace surroundings
