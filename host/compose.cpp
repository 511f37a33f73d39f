/*
 * Registers shell, session, interface and game, then has the managers checked after them all.
 */
#include "host/compose.h"

#include "app/entry.h"
#include "app/frame/managers.h"
#include "app/session/session.h"
#include "game/game.h"
#include "ui/ui.h"

void host::compose()
{
    app::registerShell();
    app::registerSession();
    ui::registerUi();
    game::registerGame();
    app::managers().check();
}
