/*
 * Enters the battle manager into the program's table of managers, so that ticks, drawing, touches
 * and changed settings reach it, and registers the battle's message handlers.
 */
#include "game/battle/live/registration.h"

#include "app/frame/managers.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"

namespace {

/// The manager's function as a phase of its slot.
template <class Manager, class... Arguments>
auto phase(void (Manager::*function)(Arguments...))
{
    // The manager is fetched at each call and not stored in the function. It must therefore exist
    // whenever the slot runs a phase.
    return [function](Arguments... arguments) { std::invoke(function, *GetBattleManager(), arguments...); };
}

} // namespace

void game::registerBattle()
{
    app::ManagerSlot& slot = app::managers().add<CBattleManager>(app::Manager::battle);
    slot.active = isInBattle;
    slot.applySettings = phase(&CBattleManager::applySettings);
    slot.tick = phase(&CBattleManager::Run);
    slot.beforeRender = phase(&CBattleManager::OnBeforeRender);
    slot.drawUnderUi = phase(&CBattleManager::DrawUnderUI);
    slot.draw = phase(&CBattleManager::Draw);
    slot.spriteAction = phase(&CBattleManager::OnUpdateSpriteAction);
    slot.releaseTextures = phase(&CBattleManager::ReleaseAllSpriteNameTexture);
    slot.reloadTextures = phase(&CBattleManager::ReloadAllSpriteNameTexture);
    slot.touch = [](const app::Touch& touch) {
        // Only a press can choose a target. Other touches give false without asking the manager.
        return touch.kind == app::Touch::Kind::press && GetBattleManager()->chooseTargetAt(touch.at);
    };
    handleBattleMessages();
}
