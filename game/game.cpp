#include "game/game.h"

void game::registerGame()
{
    fillHooks();
}
