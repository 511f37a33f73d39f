/*
 * Registers every feature on one server by calling its teach function. These add handlers for
 * messages and append to shared lists of hooks, such as afterEntry and onTick, so the order of the
 * calls is also the order of the entries in those lists.
 */
#include "samples/server/game/features.h"

#include "samples/server/game/activities/activities.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/contests/contests.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/pets/pet_care.h"
#include "samples/server/game/pets/pet_services.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

void sample::teachFeatures(GameServer& server)
{
    teachScene(server); // first: the other features greet a player who stands on a map
    teachBelongings(server);
    // Registers awakening and honours as well, so these have no call here.
    teachCharacter(server);
    teachServices(server);
    teachQuests(server);
    teachBounty(server);
    teachFights(server);
    teachArena(server);
    teachRace(server);
    teachDigging(server);
    teachGifts(server);
    teachChat(server);
    teachFriends(server);
    teachTeams(server);
    teachPetCare(server);
    teachExams(server);
    teachCompanions(server);
    teachPartnerZone(server);
    teachMoneyTree(server);
    teachPetServices(server);
}
