#include "protocol/attr.h"
#include "protocol/xiake.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kCompanionMenu = 9120;
constexpr int kFirstCompanion = 601, kCompanionCount = 7;
constexpr int kTables = 3;
constexpr int kWaitForEachTable = 60'000;

struct Tavern {
    std::array<int, kTables> untilFree{0, 2 * kWaitForEachTable, 3 * kWaitForEachTable};
    int meetings = 0;
    /// How often each companion that was met has practised.
    std::map<int, int> practices;
    int practising = 0;
};

void sendCompanion(const Player& player, int id, int practices)
{
    const auto base = static_cast<float>(10 + id - kFirstCompanion + 2 * practices);
    attr::SRefreshXiaKeData message;
    message.xiakekey = id;
    message.datas = {{AttrType::LEVEL, 10},        {AttrType::CONS, base},        {AttrType::ENDU, base - 2},
                     {AttrType::STR, base + 3},    {AttrType::MAX_HP, 20 * base}, {AttrType::MAX_MP, 80},
                     {AttrType::ATTACK, 4 * base}, {AttrType::DEFEND, 3 * base},  {AttrType::SPEED, 40.0f - practices}};
    player.send(message);
}

void sendWaits(const Player& player)
{
    xiake::SOpenXiakeJiuguan message;
    for (int number = 0; const int wait : player.state<Tavern>().untilFree)
        message.datas[++number] = (wait + 999) / 1000;
    player.send(message);
}

void meet(Player& player, const xiake::CClickXiakeJiuguan& order)
{
    Tavern& tavern = player.state<Tavern>();
    const int number = std::clamp<int>(order.clicktype, 1, kTables);
    int& wait = tavern.untilFree[number - 1];
    if (order.useyuanbao ? !takeYuanbao(player, 2 * number * number) : wait > 0)
        return;
    if (!order.useyuanbao)
        wait = number * kWaitForEachTable;
    const int id = kFirstCompanion + (2 * number + tavern.meetings++) % kCompanionCount;
    sendCompanion(player, id, tavern.practices[id]);
    sendWaits(player);
}

void settle(const Player& player, bool keeps)
{
    Tavern& tavern = player.state<Tavern>();
    if (const int id = std::exchange(tavern.practising, 0); id != 0 && keeps)
        sendCompanion(player, id, ++tavern.practices[id]);
}

} // namespace

void teachCompanions(GameServer& server)
{
    addService(server, kHerald, kCompanionMenu);
    server.afterEntry.push_back([](Player& player) {
        for (const auto& [id, practices] : player.state<Tavern>().practices)
            sendCompanion(player, id, practices);
    });
    server.onTick.push_back([](Player& player, int milliseconds) {
        for (int& wait : player.state<Tavern>().untilFree)
            wait = std::max(wait - milliseconds, 0);
    });
    server.on<xiake::COpenXiakeJiuguan>([](Player& player, const auto&) { sendWaits(player); });
    server.on<xiake::CClickXiakeJiuguan>(meet);

    server.on<xiake::CSendXiakePracticeType>([](Player& player, const xiake::CSendXiakePracticeType& request) {
        Tavern& tavern = player.state<Tavern>();
        if (!tavern.practices.contains(request.xiakeid))
            return;
        tavern.practising = request.xiakeid;
        sendCompanion(player, request.xiakeid, tavern.practices[request.xiakeid] + 1);
    });
    server.on<xiake::CSendConfirmXiakePractice>([](Player& player, const auto&) { settle(player, true); });
    server.on<xiake::CSendCancelXiakePractice>([](Player& player, const auto&) { settle(player, false); });
}

} // namespace sample
