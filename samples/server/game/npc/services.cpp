#include "samples/server/game/npc/services.h"

#include "protocol/npc.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;
using npc::NpcServices;

// Rows of samples/features/npc.
constexpr int kPrizesForEfforts = 9008;
constexpr int kAskAround = 9001, kHearNews = 9005, kHearGoodNews = 9012, kWayHome = 9006;
constexpr int kWheelResultTip = 149001, kRestedTip = 149002;

/// By question, from 1.
constexpr int kRightAnswers[] = {2, 3};
constexpr int kQuizOver = -1;
constexpr int kQuizPrize = 100;

void askQuestion(const Player& player, int64_t npcKey, int question, int8_t lastResult)
{
    npc::SAskQuestion asked;
    asked.npckey = npcKey;
    asked.lastresult = lastResult;
    asked.questionid = question > std::ssize(kRightAnswers) ? kQuizOver : question;
    player.send(asked);
}

void judgeAnswer(Player& player, const npc::CAnswerQuestion& given)
{
    if (given.questionid < 1 || given.questionid > std::ssize(kRightAnswers))
        return;
    const bool isRight = given.answer == kRightAnswers[given.questionid - 1];
    if (isRight)
        giveMoney(player, kQuizPrize);
    askQuestion(player, given.npckey, given.questionid + 1, isRight ? 1 : -1);
}

void turnWheel(Player& player, int64_t npcKey)
{
    struct Wheel {
        size_t turns = 0;
    };
    constexpr int kPrizes[] = {20, 5, 80, 10};
    const int prize = kPrizes[player.state<Wheel>().turns++ % std::size(kPrizes)];
    giveMoney(player, prize);
    npc::SHasFortuneWheel result;
    result.npckey = npcKey;
    result.msgid = kWheelResultTip;
    result.parameters = {asParameter(std::to_wstring(prize))};
    player.send(result);
}

void heal(Player& player, int64_t)
{
    restore(player, attributeOf(player, AttrType::MAX_HP), attributeOf(player, AttrType::MAX_MP));
    tell(player, kRestedTip);
}

} // namespace

void addService(GameServer& server, int npcBaseId, int service, GameServer::Service serve)
{
    server.onVisitNpc.push_back([=](Player&, int visited, npc::SVisitNpc& offer) {
        if (visited == npcBaseId)
            offer.services.push_back(service);
        return Visit::goesOn;
    });
    if (serve)
        server.onService[service] = std::move(serve);
}

void teachServices(GameServer& server)
{
    server.on<npc::CNpcService>([](Player& player, const npc::CNpcService& request) {
        const auto found = player.server.onService.find(request.serviceid);
        if (found != player.server.onService.end() && npcBaseOf(player, request.npckey))
            found->second(player, request.npckey);
    });
    server.on<npc::CAnswerQuestion>(judgeAnswer);
    server.on<npc::CStartFortuneWheel>(
        [](Player& player, const npc::CStartFortuneWheel& request) { turnWheel(player, request.npckey); });

    addService(server, kElder, kAskAround);
    addService(server, kElder, NpcServices::QUIZE, [](Player& player, int64_t key) { askQuestion(player, key, 1, 0); });
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc& offer) {
        if (baseId == kHerald)
            offer.services.push_back(isVillageSafe(player) ? kHearGoodNews : kHearNews);
        return Visit::goesOn;
    });
    addService(server, kHealer, NpcServices::RECOVER_HPMP, heal);
    addService(server, kFarmer, NpcServices::FORTUNE_WHEEL, turnWheel);
    addService(server, kHunter, kWayHome, [](Player& player, int64_t) { sendTo(player, kVillage, Whereabouts().pos); });
    addService(server, kFarmer, kPrizesForEfforts);
    teachShops(server);
    teachExchanges(server);
}

} // namespace sample
