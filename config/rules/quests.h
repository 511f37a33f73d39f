#pragma once

#include "config/map.h"

namespace rules {

/// 1 to 6 by the patterns of CTaskNode; 0 for a task that matches none.
int taskTypeOf(int task);
bool isTaskVisible(int task);

std::wstring scenarioQuestName(int quest);

/// A place in the world, in location units.
struct Location {
    int map = 0;
    int x = 0;
    int y = 0;
};

bool isInQuestArea(int quest, Location location);
/// True everywhere for an item that is tied to no place.
bool canUseQuestItemAt(int item, Location location);

/// How many school quests a character of this level may finish.
int schoolQuestLimit(int level);

/// The first map of the world map that suits this level, or the default record.
const kestal::gsp::map::CWorldMapConfig& worldMapForLevel(int level);

/// Whether a visit that offers this service first runs it without showing the list.
bool runsAtOnce(int service);

/// The beginner's guides that start when a quest is received, or a level reached.
std::vector<int> guidesOfQuest(int quest);
std::vector<int> guidesOfLevel(int level);

} // namespace rules
