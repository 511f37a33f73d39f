/*
 * Answers questions about tasks, quests, levels and services from the configuration tables and
 * keeps no state of its own. Some answers come from a row fetched by id, others from a scan for
 * the rows that fit. A task's type comes from matching its decimal digits against patterns, and
 * visibility follows from that type. Both area checks convert table cells to location units
 * through one helper.
 */
#include "config/rules/quests.h"

#include "base/numbers.h"
#include "config/game.h"
#include "config/item.h"
#include "config/specialquest.h"
#include "config/task.h"

#include <algorithm>

namespace rules {

using namespace kestal::gsp;

namespace {

constexpr int kTaskTypes = 6;
constexpr size_t kComparedDigits = 6;

// Only "*" matches: a pattern that equals the digits does not.
bool matches(std::wstring_view pattern, std::wstring_view digits)
{
    // Both texts are cut to six characters, so a star further along has no effect. With "12*" and
    // 1234 the first difference is at the star, which matches; "1234" against 1234 runs to its end
    // and does not.
    pattern = pattern.substr(0, kComparedDigits);
    const auto difference = std::ranges::mismatch(pattern, digits.substr(0, kComparedDigits)).in1;
    return difference != pattern.end() && *difference == L'*';
}

bool isInCells(Location location, int left, int top, int right, int bottom)
{
    // The 64-bit factor keeps the products from overflowing. Left and top are inside, right and
    // bottom outside: cells 2 to 4 cover 32 up to 63.
    constexpr int64_t kCell = 16;
    return left * kCell <= location.x && location.x < right * kCell && top * kCell <= location.y &&
           location.y < bottom * kCell;
}

} // namespace

int taskTypeOf(int task)
{
    const std::wstring digits = StringCover::NumTowstring(task);
    // Types are tried in rising order, so a task that fits patterns of two types gets the lower
    // one.
    for (int type = 1; type <= kTaskTypes; ++type)
        for (const std::wstring& pattern : task::GetCTaskNodeTableInstance().getRecorder(type).taskID)
            if (matches(pattern, digits))
                return type;
    return 0;
}

bool isTaskVisible(int task)
{
    // Hides type 1 as well as tasks without a type, which are 0.
    return taskTypeOf(task) >= 2;
}

std::wstring scenarioQuestName(int quest)
{
    const auto& row = task::GetCMainMissionInfoTableInstance().getRecorder(quest);
    // A variable ends the name, together with the bracket that opens it.
    const size_t variable = row.MissionName.find(L'$');
    // "Hunt($n" has its variable at 5 and keeps 4 characters, "Hunt". At 0 the subtraction would
    // wrap round and keep the whole name, so 0 stays and gives an empty one.
    const size_t length = variable == std::wstring::npos || variable == 0 ? variable : variable - 1;
    return row.MissionName.substr(0, length) + row.AIInfoBattleLevel;
}

bool isInQuestArea(int quest, Location location)
{
    const auto& row = task::GetCMainMissionInfoTableInstance().getRecorder(quest);
    return location.map == row.ActiveInfoMapID && isInCells(location, row.ActiveInfoLeftPos, row.ActiveInfoTopPos,
                                                            row.ActiveInfoRightPos, row.ActiveInfoBottomPos);
}

bool canUseQuestItemAt(int item, Location location)
{
    const auto& row = item::GetCTaskRelativeTableInstance().getRecorder(item);
    return row.usemap <= 0 || (location.map == row.usemap && isInCells(location, row.ltx, row.lty, row.rbx, row.rby));
}

int schoolQuestLimit(int level)
{
    // Both ends of the range belong to it.
    const auto holdsIt = [level](const auto& row) { return row.levelmin <= level && level <= row.levelmax; };
    return specialquest::GetCchoolQuestMaxTableInstance().findFirst(holdsIt).max;
}

const map::CWorldMapConfig& worldMapForLevel(int level)
{
    const auto suits = [level](const auto& row) { return row.LevelLimitMin <= level && level <= row.LevelLimitMax; };
    return map::GetCWorldMapConfigTableInstance().findFirst(suits);
}

bool runsAtOnce(int service)
{
    const auto namesIt = [service](const auto& row) { return row.fuwuid == service; };
    // The default record carries kNoId, so another id proves that a row was found.
    return game::GetCzidongxunluTableInstance().findFirst(namesIt).id != XMLCONFIG::kNoId;
}

std::vector<int> guidesOfQuest(int quest)
{
    return task::GetCArrowEffectTableInstance().idsWhere([quest](const auto& row) { return row.task == quest; });
}

std::vector<int> guidesOfLevel(int level)
{
    return task::GetCArrowEffectTableInstance().idsWhere([level](const auto& row) { return row.startlevel == level; });
}

} // namespace rules
