#include "game/battle/live/registration.h"

#include "app/frame/managers.h"
#include "game/battle/live/battle_manager.h"

void game::registerBattle()
{
    app::managers().add<CBattleManager>(app::Manager::battle);
}
