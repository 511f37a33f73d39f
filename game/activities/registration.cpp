#include "game/activities/registration.h"

void game::registerActivities()
{
    registerExams();
    registerMoneyTree();
}
