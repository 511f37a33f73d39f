/*
 * Runs a three-stage zone in which a stage is won by visiting the right partner, with a limited
 * number of entries. Entering spends one and sends the player to the map, whose entry hook shows
 * the partners and the stage; visits then advance the ZoneRecord and pay coins. Sweep, ranking,
 * reward and the information sent are worked out from the same record. Its stage never exceeds
 * bestStage, as meetPartner raises both and sweep sets one to the other.
 */
#include "base/time_text.h"
#include "protocol/instancezone.h"
#include "protocol/ranklist.h"
#include "samples/server/game/activities/activities.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;
using namespace instancezone::enchou;

constexpr int kOpenRecord = 9110;
/// The only one that has stages.
constexpr int kTier = 1;
constexpr int kLan = 121, kCrane = 122;
constexpr int kPartnerOfStage[] = {kLan, kCrane, kLan};
constexpr int kStages = std::size(kPartnerOfStage);
constexpr int kEntryPrice = 5, kEntriesADay = 2;
constexpr int kCoinsOfStage = 100;
enum SweepKind { kFreeSweep = 1, kVipsSweep };
constexpr int kNoEntryTip = 144793;
constexpr int kRankOfFinisher = 4;

struct ZoneRecord {
    // Stages won in the present run, and so also the index of the next partner in kPartnerOfStage.
    int stage = 0;
    int bestStage = 0;
    int entries = kEntriesADay;
    int day = -1; ///< of the year, when the entries were renewed
    bool hasDrawn = false;
};

void sendRecord(const Player& player)
{
    const ZoneRecord& record = player.state<ZoneRecord>();
    SEnChouInfo info;
    info.zoneid = kTier;
    info.score = record.bestStage == kStages ? kRankOfFinisher : 0;
    info.rewardstate = record.hasDrawn;
    info.stageid = record.stage;
    info.sweepvalue = record.bestStage;
    info.entertimes = record.entries;
    info.vipvalue = vipRankOf(player);
    player.send(info);
}

void sendStage(const Player& player)
{
    SEnterEnChouZone message;
    message.zoneid = kTier;
    message.stageid = player.state<ZoneRecord>().stage;
    player.send(message);
}

void sendZoneRanking(Player& player, const CRequestEnChouRank&)
{
    std::vector<std::wstring> finishers{L"Silent Pine", L"Red Maple", L"Drifting Cloud"};
    // Added after the three fixed names, the player gets rank 4, the same that sendRecord reports
    // as kRankOfFinisher.
    if (player.state<ZoneRecord>().bestStage == kStages)
        finishers.push_back(player.role().rolename);
    ranklist::SRequestRankList ranking;
    for (int rank = 0; const std::wstring& name : finishers) {
        ranklist::EnChouLuRankData entry;
        entry.rank = ++rank;
        entry.rolename = name;
        entry.value = kStages;
        ranking.list.push_back(encoded(entry));
    }
    player.send(ranking);
}

void enterZone(Player& player, const CEnterEnChouZone&)
{
    if (int& entries = player.state<ZoneRecord>().entries; entries > 0) {
        --entries;
        sendTo(player, kFeudHills, cell(14, 49));
    }
}

/// What has been won before is won at once.
void sweep(Player& player, const CSweepEnchou& request)
{
    ZoneRecord& record = player.state<ZoneRecord>();
    if (record.entries == 0)
        return tell(player, kNoEntryTip);
    // The exchange yields the old stage while moving it up to the best. With best 3 and stage 1,
    // two stages pay 200 coins, or 600 for a kVipsSweep at rank 2.
    const int stages = record.bestStage - std::exchange(record.stage, record.bestStage);
    giveMoney(player, kCoinsOfStage * stages * (request.sweeptype == kVipsSweep ? 1 + vipRankOf(player) : 1));
    player.send(SSweepEnchou());
}

void renewEntries(Player& player, int)
{
    ZoneRecord& record = player.state<ZoneRecord>();
    const int today = StringCover::getTimeStruct(player.server.time() / 1000).tm_yday;
    // Holds when the day changes, and on the first tick, as -1 is no day of the year. The maximum
    // keeps surplus entries: 5 stay 5, while 0 becomes 2.
    if (std::exchange(record.day, today) != today)
        record.entries = std::max(record.entries, kEntriesADay);
}

void leaveZone(Player& player, const CLeaveEnChouZone&)
{
    sendTo(player, kVillage, cell(50, 48));
}

/// Here a stage is won by reaching its partner.
Visit meetPartner(Player& player, int npcBaseId, npc::SVisitNpc&)
{
    if (npcBaseId != kLan && npcBaseId != kCrane)
        return Visit::goesOn;
    // The bound is tested first, as a finished run has stage 3, past the end of the array. A
    // partner out of turn wins nothing: the order is kLan, kCrane, then kLan again.
    if (ZoneRecord& record = player.state<ZoneRecord>();
        record.stage < kStages && kPartnerOfStage[record.stage] == npcBaseId) {
        record.bestStage = std::max(record.bestStage, ++record.stage);
        giveMoney(player, kCoinsOfStage);
        sendStage(player);
    }
    // The visit counts as taken even when it wasn't this partner's turn.
    return Visit::taken;
}

} // namespace

void teachPartnerZone(GameServer& server)
{
    server.onService[kOpenRecord] = [](Player& player, int64_t) { sendRecord(player); };
    server.on<CRequestEnChouRank>(sendZoneRanking);
    server.on<CEnterEnChouZone>(enterZone);
    server.on<CLeaveEnChouZone>(leaveZone);
    server.onVisitNpc.push_back(meetPartner);
    server.onEnterMap.push_back([](Player& player, int map) {
        if (map != kFeudHills) { // whichever way the player has left
            // A finished run, 3, goes back to 0; an unfinished one keeps its 1 or 2 and is resumed
            // on the next entry.
            player.state<ZoneRecord>().stage %= kStages;
            return;
        }
        showNpc(player, npcKeyOf(kLan), kLan, cell(52, 53), 5);
        showNpc(player, npcKeyOf(kCrane), kCrane, cell(11, 50), 3);
        sendStage(player);
    });
    server.on<CAddEnterTimes>([](Player& player, const auto&) {
        player.state<ZoneRecord>().entries += takeYuanbao(player, kEntryPrice);
        sendRecord(player);
    });
    server.on<CSweepEnchou>(sweep);
    server.onTick.push_back(renewEntries);
    server.on<CDrawReward>([](Player& player, const auto&) {
        // The exchange runs only when the best stage is 3, so an early request doesn't use up the
        // reward, and a second one finds it drawn.
        if (ZoneRecord& record = player.state<ZoneRecord>();
            record.bestStage == kStages && !std::exchange(record.hasDrawn, true)) {
            giveItem(player, kElixir);
            giveItem(player, kPotion, 3);
        }
        sendRecord(player);
    });
}

} // namespace sample
