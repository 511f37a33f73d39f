/*
 * Sets up the game layer by calling the registration function of one feature after another. The
 * hooks come first, so the layers below can already reach the game while the features register.
 */
#include "game/game.h"

#include "game/activities/registration.h"
#include "game/battle/battler/registration.h"
#include "game/battle/demo/registration.h"
#include "game/battle/live/registration.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/services/registration.h"
#include "game/npc/shop/registration.h"
#include "game/panels/character/registration.h"
#include "game/panels/pet/registration.h"
#include "game/panels/pet_services/registration.h"
#include "game/role/registration.h"
#include "game/scene/objects/characters/character_pictures.h"
#include "game/scene/registration.h"
#include "game/social/registration.h"
#include "game/ui/registration.h"

void game::registerGame()
{
    // Not to be repeated: some hooks are lists, and a second call would add the same script
    // bindings and GUI callbacks again.
    fillHooks();
    registerRole();
    registerCharacterPictures();
    registerGameUi();
    registerScene();
    registerBattlers();
    registerBattle();
    registerBattleDemonstration();
    registerNpcServices();
    registerShop();
    registerChat();
    registerTeam();
    registerFriends();
    registerPetPanels();
    registerCharacterPanels();
    registerActivities();
    registerPetServices();
    registerQuests();
    registerGuide();
}
