/*
 * Hands the art text and battle magic managers to the application, each under its own manager key.
 */
#include "game/battle/battler/registration.h"

#include "app/frame/managers.h"
#include "game/battle/battler/art_numbers.h"
#include "game/battle/demo/magic/magic_control.h"

void game::registerBattlers()
{
    app::managers().add<CArtTextManager>(app::Manager::artText);
    app::managers().add<CBattleMagicControl>(app::Manager::battleMagic);
}
