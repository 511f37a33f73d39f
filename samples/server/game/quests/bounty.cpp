// The hunter's notice. Using it begins a hunt, which fights in the hills bring to its end.

#include "protocol/npc.h"
#include "protocol/specialquest.h"
#include "samples/server/game/quests/quests.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp::specialquest;

// As samples/features/quests has them.
constexpr int kAskForBounty = 9010, kHereIsNoticeTip = 149010;
constexpr int kBountyQuest = SpecialQuestID::qianlizhuibaoid;
constexpr int kBeastsWanted = 5, kReward = 200;

// While isOn is false, beaten stays 0: countForHunt adds nothing then, and clears both when a hunt
// ends.
struct Hunt {
    bool isOn = false;
    int beaten = 0;
};

// Sent when the hunt begins, after each fight that doesn't finish it, and on entering the game
// again.
void tellHunt(const Player& player)
{
    SRefreshActiveQuest told;
    told.questdata.questid = kBountyQuest;
    told.questdata.queststate = SpecialQuestState::UNDONE;
    told.questdata.dstmapid = kHills;
    told.questdata.sumnum = player.state<Hunt>().beaten;
    player.send(told);
}

bool mayHaveNotice(const Player& player)
{
    return !player.state<Hunt>().isOn && itemCount(player, kBountyNotice) == 0;
}

} // namespace

bool beginHunt(const Player& player)
{
    // exchange sets the flag and hands back the old one in one step. A second notice during a hunt
    // gets false, and useItem then leaves it in the bag.
    if (std::exchange(player.state<Hunt>().isOn, true))
        return false;
    tellHunt(player);
    return true;
}

void countForHunt(const Player& player, int beasts)
{
    auto& hunt = player.state<Hunt>();
    if (!hunt.isOn)
        return;
    // Fights of 3 and 2 beasts finish the hunt. What goes beyond five is not carried over: 4 and
    // then 3 also end at a count of 0.
    hunt.beaten += beasts;
    if (hunt.beaten < kBeastsWanted)
        return tellHunt(player);
    // Cleared before the reward is given, so the hunter can offer a new notice from here on.
    hunt = {};
    SRefreshSpecialQuestState done;
    done.questid = kBountyQuest;
    done.queststate = SpecialQuestState::SUCCESS;
    player.send(done);
    giveExperience(player, kReward);
}

void teachBounty(GameServer& server)
{
    server.afterEntry.push_back([](Player& player) {
        if (player.state<Hunt>().isOn)
            tellHunt(player);
    });
    server.onVisitNpc.push_back([](Player& player, int baseId, kestal::gsp::npc::SVisitNpc& offer) {
        if (baseId == kHunter && mayHaveNotice(player))
            offer.services.push_back(kAskForBounty);
        return Visit::goesOn;
    });
    server.onService[kAskForBounty] = [](Player& player, int64_t) {
        // Checked again, because the request comes on its own, and a notice or a hunt may have
        // been gained since the offer was made.
        if (!mayHaveNotice(player))
            return;
        giveItem(player, kBountyNotice);
        tell(player, kHereIsNoticeTip);
    };
}

} // namespace sample
