/*
 * Connects the scene with the application and brings the player's character into it. registerScene
 * adds the managers, fills the slots through which the application runs, draws and passes touches,
 * and registers the message handlers. The character itself comes later, through
 * bringRoleIntoScene.
 */
#include "game/scene/registration.h"

#include "app/frame/managers.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/extras/scene_npc_manager.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "protocol/common_records.h"

namespace {

// The callbacks fetch the scene anew on each call, so the slot never holds a pointer to it.
void fillSceneSlot(app::ManagerSlot& slot)
{
    slot.tick = [](int now, int delta) { GetScene()->Run(now, delta); };
    slot.draw = [](int now) { GetScene()->Draw(now); };
    slot.spriteAction = CGameScene::OnUpdateSpriteAction;
    slot.releaseTextures = [] { GetScene()->ReleaseAllSpriteNameTexture(); };
    slot.reloadTextures = [] { GetScene()->ReloadAllSpriteNameTexture(); };
}

void fillMainCharacterSlot(app::ManagerSlot& slot)
{
    // The slot is filled before there is a character, so this tells whether one exists. The
    // callbacks below use it without asking.
    slot.exists = [] { return GetMainCharacter().get() != nullptr; };
    slot.touch = [](const app::Touch& touch) {
        return GetMainCharacter()->OnWindowsMessage(0, static_cast<unsigned>(touch.kind), touch.at.x, touch.at.y);
    };
    slot.releaseTextures = [] { GetMainCharacter()->ReleaseTitleTexture(); };
    slot.reloadTextures = [] { GetMainCharacter()->ReloadTitleTexture(); };
}

} // namespace

void game::registerScene()
{
    fillSceneSlot(app::managers().add<CGameScene>(app::Manager::scene));
    fillMainCharacterSlot(app::managers()[app::Manager::mainCharacter]);
    app::managers().add<CSceneNpcManager>(app::Manager::sceneNpcs);
    registerCutScenes();
    handleGathering();
    handleWalkMessages();
    handleViewMessages();
    handleLookMessages();
    handleSummons();
}

void game::showRoleTitle()
{
    if (const auto hero = GetMainCharacter())
        hero->SetTitle(mainRole().TitleID, hero->GetTitle());
}

void game::bringRoleIntoScene(const kestal::gsp::RoleDetail& role)
{
    // The looks can be set only once the character is there, so a failure ends it here.
    if (!GetScene()->AddMainCharacter(GetMainRoleDataManager()->GetMainCharacterData()))
        return;
    GetMainCharacter()->UpdateSpriteComponent(looks::componentsIn(role.components));
    GetMainCharacter()->RefreshRoleInfoOfThisServer();
}
