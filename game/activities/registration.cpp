/*
 * Runs the registration of each activity in turn, so that a caller needs this one function.
 */
#include "game/activities/registration.h"

void game::registerActivities()
{
    registerCompanions();
    registerTavern();
    registerExams();
    registerPartnerZone();
    registerMoneyTree();
    registerCelebrations();
    registerWelfare();
    registerRace();
    registerArena();
    registerAntiques();
    registerRewardCard();
}
