/*
 * Leads each role along one fixed chain of quests and reports its progress. The state is a step
 * into kChain and a stage; takeUp chooses the stage, noteDeed marks a deed as done, and
 * finishQuest pays and lets moveOn go to the next step. Talking to an NPC drives this through
 * commit, while the other features drive it through the note functions. Fights in the hills are
 * also passed on to the bounty.
 */
#include "samples/server/game/quests/quests.h"

#include "protocol/common.h"
#include "protocol/npc.h"
#include "protocol/specialquest_records.h"
#include "protocol/task.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;
using QuestState = specialquest::SpecialQuestState;

// Fields left out of a row in kChain keep the defaults here, so such a quest has no deed, no giver
// or no reward of that sort.
struct Quest {
    int id;
    /// Who takes it back; 0 for one that ends with its deed.
    int receiver;
    bool needsDeed = false;
    /// Whoever has that item has done the deed.
    int wantedItem = 0;
    /// Who offers it; 0 for one that follows by itself.
    int giver = 0;
    int experience = 0;
    int money = 0;
    int item = 0;
};

constexpr Quest kChain[] = {
    {.id = kSummonsQuest, .receiver = kElder},
    {.id = kHealerQuest, .receiver = kHealer, .giver = kElder, .money = 50},
    {.id = kPotionQuest, .receiver = kHealer, .needsDeed = true, .wantedItem = kPotion, .experience = 20},
    {.id = kHerbQuest, .receiver = kHealer, .needsDeed = true, .experience = 30},
    {.id = kWolvesQuest, .receiver = 0, .needsDeed = true},
    {.id = kThanksQuest, .receiver = kElder, .experience = 300, .money = 500, .item = kAzureSword},
};

// A new role stands at step 0 with stage kDone, so its first quest only waits to be handed in.
// Past the last row the stage stays kOffered and quest() is null.
struct QuestProgress {
    enum Stage { kOffered, kUnderWay, kDone };

    /// Null at the chain's end.
    const Quest* quest() const { return step < std::size(kChain) ? &kChain[step] : nullptr; }
    /// Whom it is about at present.
    int npc() const { return !quest() ? 0 : stage == kOffered ? quest()->giver : quest()->receiver; }

    size_t step = 0;
    Stage stage = kDone;
    std::set<int> shownGuides;
};

// The list of offers is sent in every case, and is empty when no quest is on offer. At the chain's
// end that empty list is all that goes out.
void tellProgress(const Player& player)
{
    const auto& progress = player.state<QuestProgress>();
    task::SRequestQuestCanAccept offers;
    if (progress.quest() && progress.stage == QuestProgress::kOffered) {
        offers.questids = {progress.quest()->id};
    } else if (progress.quest()) {
        task::SAcceptScenarioQuest accepted;
        accepted.questinfo.questid = progress.quest()->id;
        accepted.questinfo.queststatus = progress.stage == QuestProgress::kDone ? QuestState::DONE : QuestState::UNDONE;
        player.send(accepted);
    }
    player.send(offers);
}

void tellState(const Player& player, int quest, int state)
{
    task::SRefreshScenarioQuestState change;
    change.questid = quest;
    change.queststate = state;
    player.send(change);
}

// Needs a current quest. One without a deed is done at once, as is one whose wanted item is
// already in the bag; otherwise a player who had the potion beforehand would have to gain another.
void takeUp(const Player& player)
{
    auto& progress = player.state<QuestProgress>();
    const Quest& quest = *progress.quest();
    const bool isDone = !quest.needsDeed || (quest.wantedItem != 0 && itemCount(player, quest.wantedItem) > 0);
    progress.stage = isDone ? QuestProgress::kDone : QuestProgress::kUnderWay;
}

void moveOn(const Player& player)
{
    auto& progress = player.state<QuestProgress>();
    ++progress.step;
    progress.stage = QuestProgress::kOffered;
    // A quest without a giver is taken up right here, so a quest that stays on offer has an NPC to
    // go to.
    if (progress.quest() && progress.quest()->giver == 0)
        takeUp(player);
}

void finishQuest(const Player& player)
{
    // The row belongs to the constant chain, so the reference still holds after moveOn changes the
    // step.
    const Quest& quest = *player.state<QuestProgress>().quest();
    tellState(player, quest.id, QuestState::SUCCESS);
    if (quest.experience > 0)
        giveExperience(player, quest.experience);
    if (quest.money > 0)
        giveMoney(player, quest.money);
    if (quest.item != 0)
        giveItem(player, quest.item);
    // Comes after the rewards. giveItem reports back to noteDeed, which ignores it because this
    // quest is already kDone, and takeUp can then count a rewarded item for the next quest.
    moveOn(player);
    tellProgress(player);
}

void noteDeed(const Player& player, int questId)
{
    auto& progress = player.state<QuestProgress>();
    // The stage is tested first, because quest() is null at the chain's end and only a quest under
    // way is sure to exist.
    if (progress.stage != QuestProgress::kUnderWay || progress.quest()->id != questId)
        return;
    progress.stage = QuestProgress::kDone;
    // With no receiver, as for the wolves, nobody takes the quest back, so it finishes on the
    // spot. Otherwise the player still has to go to the receiver.
    progress.npc() == 0 ? finishQuest(player) : tellState(player, questId, QuestState::DONE);
}

void commit(Player& player, const task::CCommitScenarioQuest& request)
{
    auto& progress = player.state<QuestProgress>();
    // npc() is 0 at the chain's end, so this first test also guards the use of quest() after it. A
    // quest still under way passes the checks, but nothing happens to it below.
    if (progress.npc() == 0 || progress.quest()->id != request.questid ||
        progress.npc() != npcBaseOf(player, request.npckey))
        return;
    if (progress.stage == QuestProgress::kDone) {
        finishQuest(player);
    } else if (progress.stage == QuestProgress::kOffered) {
        takeUp(player);
        tellProgress(player);
    }
}

void greet(Player& player)
{
    auto& progress = player.state<QuestProgress>();
    // A role above level 1 skips the summons and goes to step 1, the healer's quest, which the
    // elder offers.
    if (progress.step == 0 && attributeOf(player, AttrType::LEVEL) > 1)
        moveOn(player);
    SShowedBeginnerTips guides;
    guides.guideids = progress.shownGuides;
    player.send(guides);
    tellProgress(player);
}

} // namespace

bool isVillageSafe(const Player& player)
{
    // The first `step` rows are the finished quests. The wolves are the fifth row, so this turns
    // true from step 5 on.
    const auto done = std::span(kChain).first(player.state<QuestProgress>().step);
    return std::ranges::count(done, kWolvesQuest, &Quest::id) > 0;
}

void noteItemGained(const Player& player, int item)
{
    if (const Quest* quest = player.state<QuestProgress>().quest(); quest && quest->wantedItem == item)
        noteDeed(player, quest->id);
}

void noteHerbGathered(const Player& player)
{
    noteDeed(player, kHerbQuest);
}

void noteFightWon(const Player& player, int beasts)
{
    // Both the wolves and the bounty count only here, so a win on another map changes neither.
    if (whereIs(player).map != kHills)
        return;
    noteDeed(player, kWolvesQuest);
    countForHunt(player, beasts);
}

void teachQuests(GameServer& server)
{
    server.afterEntry.push_back(greet);
    server.onVisitNpc.push_back([](Player& player, int baseId, npc::SVisitNpc& offer) {
        if (const auto& progress = player.state<QuestProgress>(); progress.npc() == baseId)
            offer.quests.push_back(progress.quest()->id);
        return Visit::goesOn;
    });
    server.on<task::CCommitScenarioQuest>(commit);
    server.on<CBeginnerTipShowed>([](Player& player, const CBeginnerTipShowed& shown) {
        player.state<QuestProgress>().shownGuides.insert(shown.guideid);
    });
}

} // namespace sample
