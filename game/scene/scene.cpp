/*
 * Answers short questions about the scene and the main character by asking their single instances.
 * Each function but the two plain getters checks first that its object exists, so callers need no
 * check of their own.
 */
#include "game/scene/scene.h"

#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"

base::Maybe<CGameScene> GetScene()
{
    return CGameScene::GetInstance();
}

base::Maybe<CMainCharacter> GetMainCharacter()
{
    return CMainCharacter::GetInstance();
}

int currentMapId()
{
    // A negative id also becomes 0, so callers have one value for no map.
    return GetScene() ? std::max(GetScene()->GetMapID(), 0) : 0;
}

bool isInDream()
{
    return GetScene() && GetScene()->IsInDream();
}

bool isChangingMap()
{
    // Both are asked because the old map's picture outlasts the loading by a moment.
    return GetScene() && (GetScene()->isLoadMaping() || GetScene()->isOnJumpMapState());
}

CCharacter* sceneCharacter(int64_t roleId)
{
    return GetScene() ? GetScene()->FindCharacterByID(roleId) : nullptr;
}

CNpc* sceneNpc(int64_t npcKey)
{
    return GetScene() ? GetScene()->FindNpcByID(npcKey) : nullptr;
}

CNpc* sceneNpcOfBase(int baseId)
{
    return GetScene() ? GetScene()->FindNpcByBaseID(baseId) : nullptr;
}

Lorivane::CPOINT mainCharacterPosition()
{
    return GetMainCharacter() ? GetMainCharacter()->GetLogicLocation() : Lorivane::CPOINT();
}

void stopMainCharacter()
{
    if (const auto hero = GetMainCharacter()) {
        hero->Halt();
        hero->StopPacingMove();
        hero->GetMapWalker().ClearGoTo(false);
        hero->SetFreeMoving(false);
    }
}
