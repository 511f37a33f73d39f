/*
 * Runs a tavern where players meet companions, train them and choose who fights. The state is one
 * Tavern per player: an id's presence in practices means that the companion has been met, and
 * valuesOf computes the attributes from its count there, so they are not stored. The battle order
 * admits only met ids, which companionsInBattle relies on. Ticks shorten the table waits, and
 * after entry the companions are sent again.
 */
#include "protocol/attr.h"
#include "protocol/xiake.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kCompanionMenu = 9120, kAllMetTip = 149046;
constexpr int kFirstCompanion = 601, kCompanionCount = 7;
constexpr int kTables = 3;
constexpr int kWaitForEachTable = 60'000;
constexpr size_t kMostInBattle = 4;
/// Among a companion's values, for the script that keeps the battle order.
constexpr int kGoesIntoBattle = 9999;

struct Tavern {
    // Milliseconds, with table 1 at index 0: the first is free at once, the others after 120,000
    // and 180,000.
    std::array<int, kTables> untilFree{0, 2 * kWaitForEachTable, 3 * kWaitForEachTable};
    /// How often each companion that was met has practised.
    std::map<int, int> practices;
    // The companion whose offered practice awaits an answer, or 0.
    int practising = 0;
    std::vector<int> battleOrder;
};

std::map<int, float> valuesOf(int id, int practices)
{
    // Companion 603 after two practices has base 10 + 2 + 4 = 16, hence STR 19, MAX_HP 320 and
    // SPEED 38.
    const auto base = static_cast<float>(10 + id - kFirstCompanion + 2 * practices);
    return {{AttrType::LEVEL, 10},        {AttrType::CONS, base},        {AttrType::ENDU, base - 2},
            {AttrType::STR, base + 3},    {AttrType::MAX_HP, 20 * base}, {AttrType::MAX_MP, 80},
            {AttrType::ATTACK, 4 * base}, {AttrType::DEFEND, 3 * base},  {AttrType::SPEED, 40.0f - practices}};
}

void sendCompanion(const Player& player, int id, const std::map<int, float>& values)
{
    attr::SRefreshXiaKeData message;
    message.xiakekey = id;
    message.datas = values;
    player.send(message);
}

void sendWaits(const Player& player)
{
    xiake::SOpenXiakeJiuguan message;
    // Tables are keyed from 1. Rounding up turns a wait of 1 ms into 1 second, so 0 is sent only
    // for a free table.
    for (int number = 0; const int wait : player.state<Tavern>().untilFree)
        message.datas[++number] = (wait + 999) / 1000;
    player.send(message);
}

/// Who comes next to that table; 0 when the player has met them all.
int strangerAt(int table, const std::map<int, int>& met)
{
    // Seven successive seats, wrapped by the remainder, try each companion once. At table 1 with
    // nobody met the first seat is 2, which is 603; once 603 is met the start is 3, which is 604.
    for (int seat = 2 * table + static_cast<int>(met.size()), last = seat + kCompanionCount; seat < last; ++seat)
        if (const int id = kFirstCompanion + seat % kCompanionCount; !met.contains(id))
            return id;
    return 0;
}

void meet(Player& player, const xiake::CClickXiakeJiuguan& order)
{
    Tavern& tavern = player.state<Tavern>();
    const int number = std::clamp<int>(order.clicktype, 1, kTables);
    const int id = strangerAt(number, tavern.practices);
    if (id == 0)
        return tell(player, kAllMetTip);
    int& wait = tavern.untilFree[number - 1];
    // Paying skips the wait and leaves it as it was; otherwise the table must be free. This comes
    // after the search for a stranger, so a player who has met everyone isn't charged.
    if (order.useyuanbao ? !takeYuanbao(player, rows::CXiakejiuguan::price.at(number)) : wait > 0)
        return;
    if (!order.useyuanbao)
        wait = number * kWaitForEachTable;
    // The subscript inserts a count of 0, and that entry is what makes the companion met.
    sendCompanion(player, id, valuesOf(id, tavern.practices[id]));
    sendWaits(player);
}

void settle(const Player& player, bool keeps)
{
    Tavern& tavern = player.state<Tavern>();
    // The exchange clears the offer whether it is kept or not, so a repeated confirmation finds 0
    // and adds no practice.
    if (const int id = std::exchange(tavern.practising, 0); id != 0 && keeps)
        sendCompanion(player, id, valuesOf(id, ++tavern.practices[id]));
}

void orderIntoBattle(Player& player, const xiake::CChangeXiakeBattleList& order)
{
    Tavern& tavern = player.state<Tavern>();
    tavern.battleOrder.clear();
    // Unmet ids, repeats and whatever follows the fourth accepted id are dropped silently.
    for (const int id : order.myxiakebattlelist)
        if (tavern.practices.contains(id) && tavern.battleOrder.size() < kMostInBattle &&
            std::ranges::count(tavern.battleOrder, id) == 0)
            tavern.battleOrder.push_back(id);
}

} // namespace

std::vector<std::pair<int, std::map<int, float>>> companionsInBattle(const Player& player)
{
    std::vector<std::pair<int, std::map<int, float>>> companions;
    for (const int id : player.state<Tavern>().battleOrder)
        companions.emplace_back(id, valuesOf(id, player.state<Tavern>().practices.at(id)));
    return companions;
}

void teachCompanions(GameServer& server)
{
    addService(server, kHerald, kCompanionMenu);
    server.afterEntry.push_back([](Player& player) {
        const Tavern& tavern = player.state<Tavern>();
        for (const auto& [id, practices] : tavern.practices)
            sendCompanion(player, id, valuesOf(id, practices));
        for (auto [id, values] : companionsInBattle(player)) {
            values[kGoesIntoBattle] = 1;
            sendCompanion(player, id, values);
        }
    });
    server.onTick.push_back([](Player& player, int milliseconds) {
        for (int& wait : player.state<Tavern>().untilFree)
            wait = std::max(wait - milliseconds, 0);
    });
    server.on<xiake::COpenXiakeJiuguan>([](Player& player, const auto&) { sendWaits(player); });
    server.on<xiake::CClickXiakeJiuguan>(meet);
    server.on<xiake::CChangeXiakeBattleList>(orderIntoBattle);

    server.on<xiake::CSendXiakePracticeType>([](Player& player, const xiake::CSendXiakePracticeType& request) {
        Tavern& tavern = player.state<Tavern>();
        if (!tavern.practices.contains(request.xiakeid))
            return;
        tavern.practising = request.xiakeid;
        // Shows the values that one more practice would give without counting it; settle does that
        // on confirmation.
        sendCompanion(player, request.xiakeid, valuesOf(request.xiakeid, tavern.practices[request.xiakeid] + 1));
    });
    server.on<xiake::CSendConfirmXiakePractice>([](Player& player, const auto&) { settle(player, true); });
    server.on<xiake::CSendCancelXiakePractice>([](Player& player, const auto&) { settle(player, false); });
}

} // namespace sample
