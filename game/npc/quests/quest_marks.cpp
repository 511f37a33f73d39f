/*
 * Works out which quest mark an NPC shows and renews it on the NPCs in the scene. GetNpcStateByID
 * runs a MarkSearch over the task manager's four quest lists, and RefreshNpcState applies the
 * result to the NPCs that match a key or a base id. The other refresh methods only choose which
 * NPCs to renew. Marks are computed from the lists as they stand, so a list must be changed before
 * the refresh is called.
 */
#include "game/npc/quests/quest_rows.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/data/role_data.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/npcs/npc.h"

#include <algorithm>
#include <optional>

using namespace quests;

namespace {

// SetQuestState gets these numbers cast to enumNpcQuestState, so they can't be reordered or
// extended without regard to that enum.
enum Mark { kNoMark, kMerelySeen, kUnderWay, kFight, kHandIn, kOnOffer, kMainStory };

constexpr int kMarkedDisplayNpc = 11106;
constexpr int kTianZun = 10047;
// A family's giver also waits for these, which aren't counted.
constexpr int kCoupleReport = 808007, kGarrisonReport = 810004;

int schoolMaster()
{
    return GetMainRoleDataManager()->GetSchoolMasterID();
}

// Computes the mark anew from the lists and touches the NPC only if it differs from the one shown.
void refreshMark(const CTaskManager& tasks, CNpc& npc)
{
    // By its own key, whatever it was found by: a quest may mean this one of its row.
    const int mark = tasks.GetNpcStateByID(npc.GetID(), npc.GetNpcBaseID());
    if (mark != npc.GetQuestState())
        npc.SetQuestState(static_cast<enumNpcQuestState>(mark), false);
}

} // namespace

/// Asks each quest about one NPC. The first that answers decides; one that doesn't may leave a mark to fall back on.
class CTaskManager::MarkSearch {
public:
    // Keeps a reference to the task manager and its own fallback, so an object serves one search
    // and is then thrown away.
    MarkSearch(const CTaskManager& tasks, int64_t key, int baseId) : m_tasks(tasks), m_key(key), m_baseId(baseId) {}

    // The order of the lists is the order of precedence, and within a list the earlier quest wins.
    // An answer of kNoMark ends the search as well, since it is a value and not an empty optional;
    // the fallback counts only if no quest answered.
    Mark run()
    {
        Answer answer;
        const auto askAll = [&](const auto& list) {
            for (auto quest = list.begin(); !answer && quest != list.end(); ++quest)
                answer = ask(*quest);
        };
        askAll(m_tasks.m_scenario);
        askAll(m_tasks.m_acceptable);
        askAll(m_tasks.m_special);
        askAll(m_tasks.m_received);
        return answer.value_or(m_fallback);
    }

private:
    using Answer = std::optional<Mark>;

    static Answer answerIf(bool condition, Mark mark) { return condition ? Answer(mark) : std::nullopt; }
    // Returns no answer in either case, so the search goes on. A later call replaces an earlier
    // fallback, which makes the last one win, not the strongest.
    Answer fallBackIf(bool condition, Mark mark)
    {
        if (condition)
            m_fallback = mark;
        return {};
    }

    // Key 0 stands for no key on both sides; without the first test, a search without a key would
    // match every quest that names none.
    bool hasKey(int64_t key) const { return m_key != 0 && m_key == key; }
    bool hasKeyOrRow(const auto& quest) const { return hasKey(quest.dstnpckey) || m_baseId == quest.dstnpcid; }
    /// A quest that names one NPC by its key means no other of that row.
    bool isMeant(const auto& quest) const
    {
        return quest.dstnpckey != 0 ? hasKey(quest.dstnpckey) : m_baseId == quest.dstnpcid;
    }

    // The NPC that the mission names is judged by mission type first, then by id range, and only
    // then by state. An undone fight mission 100001 gives kFight; if it were no fight it would
    // give kMainStory, done or not.
    Answer ask(const ScenarioQuest& quest)
    {
        const Mission& mission = missionOf(quest.questid);
        const bool isDone = quest.queststatus == State::DONE;
        if (mission.ActiveInfoNpcID == m_baseId) {
            if (kFightMissions.has(mission.MissionType))
                return kFight;
            if (kMasterStroke.has(quest.questid))
                return kMainStory;
            return isDone ? kHandIn : fallBackIf(quest.queststatus == State::UNDONE, kUnderWay);
        }
        const Mark shown = m_baseId == kMarkedDisplayNpc ? kUnderWay : kMerelySeen;
        // For a done quest such as 102012 this sets the fallback to kNoMark, which also wipes what
        // an earlier scenario quest left for the same NPC.
        return fallBackIf(std::ranges::count(mission.DisPlayNPCID, m_baseId),
                          isDone && clearsDisplayNpcsWhenDone(quest.questid) ? kNoMark : shown);
    }

    /// About a quest that could be accepted.
    Answer ask(int quest)
    {
        // Once an offer has been settled for this NPC, the remaining acceptable quests are passed
        // over, but the special and received ones are still asked.
        if (m_offersAreSettled)
            return {};
        // This NPC is settled at once, whichever way it goes: while the quest is held, no later
        // acceptable quest can put an offer on it.
        if (quest == Id::tianzunquestid && m_baseId == kTianZun)
            return settleOffers(!m_tasks.GetSpecialQuest(quest));

        const bool gives = offerOf(quest).destnpcid == m_baseId;
        // A quest without a counter is on offer as soon as its giver matches. The exception is
        // zhenshouquestid, which stays acceptable while it is held and then must not be offered.
        if (!m_tasks.m_times.contains(quest))
            return answerIf(gives && !(quest == Id::zhenshouquestid && m_tasks.GetSpecialQuest(quest)), kOnOffer);
        // The school's quest is matched against the master of the player's own school instead of
        // the giver in its row. Used-up allowances leave no mark.
        if (!(quest == Id::schoolquestid ? m_baseId == schoolMaster() : gives) || !m_tasks.HasAllowanceLeft(quest))
            return {};
        switch (quest) {
        case Id::techanquestid: return {};
        case Id::fuqitask: return markOfFamily(quest, kCoupleReport);
        case Id::veskatask: return markOfFamily(quest, kGarrisonReport);
        case Id::wujuelingtask: return answerIf(!m_tasks.IsHaveWuJueLingQuest(), kOnOffer);
        case Id::mingdongjianghu: return answerIf(!m_tasks.IsHaveMingDongJiangHuTask(), kOnOffer);
        // Only a fallback, so that a held quest which wants this NPC can still replace the offer
        // with its own mark.
        default: return settleOffers(true);
        }
    }

    Answer settleOffers(bool isOnOffer)
    {
        m_offersAreSettled = true;
        return fallBackIf(isOnOffer, kOnOffer);
    }

    // The first held member in table order decides: a failed one puts the giver back on offer, any
    // other state shows it as under way. With no member held, the uncounted report quest turns the
    // mark into kHandIn. It yields a mark in every case, so it ends the search.
    Mark markOfFamily(int family, int report) const
    {
        for (const Traits& member : allTraits()) {
            if (const ReceivedQuest* quest =
                    member.countedUnder == family ? m_tasks.GetReceiveQuest(member.id) : nullptr)
                return quest->queststate == State::FAIL ? kOnOffer : kUnderWay;
        }
        return m_tasks.GetReceiveQuest(report) ? kHandIn : kOnOffer;
    }

    Answer ask(const stSpecialQuest& quest)
    {
        // A finished step is matched by key or by row, more loosely than isMeant, so another NPC
        // of the same row may take it too.
        if (quest.queststate == State::DONE && hasKeyOrRow(quest))
            return kHandIn;
        if (quest.questid == Id::schoolquestid)
            return askSchool(quest);
        if (!isMeant(quest))
            return {};
        if (isOneOf(quest.questtype, {Step::ZhenShou, Step::ZhenShouByEye, Step::FactionFinghtDouDou,
                                      Step::FactionFinghtEZei, Step::TZFight}))
            return kFight;
        // An offer found earlier outranks a step that is merely under way, so it is not
        // overwritten.
        return quest.questtype == Step::TZFindNpc ? kHandIn : fallBackIf(m_fallback != kOnOffer, kUnderWay);
    }

    // The kind of step decides how strictly the NPC must match: fights by isMeant, mail and
    // answers by key or row, QingLiMenPai by key alone.
    Answer askSchool(const stSpecialQuest& quest)
    {
        Answer answer;
        if (isOneOf(quest.questtype, {Step::Demonstrate, Step::Rescue, Step::Tame, Step::KillMonster, Step::FindItem}))
            answer = answerIf(isMeant(quest), kFight);
        else if (isOneOf(quest.questtype, {Step::Mail, Step::Answer}))
            answer = answerIf(hasKeyOrRow(quest), kHandIn);
        else if (quest.questtype == Step::QingLiMenPai)
            answer = answerIf(hasKey(quest.dstnpckey), kFight);
        else
            return fallBackIf(hasKeyOrRow(quest), kUnderWay);
        // When the step doesn't want this NPC, the school's master shows the quest as under way,
        // which replaces the offer he may have got from the acceptable quests.
        return answer ? answer : fallBackIf(m_baseId == schoolMaster(), kUnderWay);
    }

    Answer ask(const ReceivedQuest& quest)
    {
        const int id = quest.questid;
        // These answer whatever their state is, and before the general rules below.
        if (kWuJueLing.has(id))
            return answerIf(isMeant(quest), kHandIn);
        switch (id) {
        case Id::qingbaoquestid:
            // Here dstx and dsty hold base ids of two more NPCs, not a position.
            return answerIf(isOneOf(m_baseId, {quest.dstnpcid, quest.dstx, quest.dsty}), kUnderWay);
        case Id::yuanjiuquestid:
        case Id::touduquestid:
            // The two reward fields hold the keys of further NPCs for these quests.
            return fallBackIf(hasKey(quest.dstnpckey) || hasKey(quest.rewardexp) || hasKey(quest.rewardsmoney),
                              kUnderWay);
        case Id::zhiyuanqianxianid:
            // Once failed, this answers with kNoMark, which hides even a fallback that was found
            // earlier.
            return answerIf(m_baseId == quest.dstnpcid, quest.queststate == State::FAIL ? kNoMark : kHandIn);
        case Id::qiongtubixianid: return answerIf(hasKey(quest.dstnpckey), kFight);
        }
        if (!isMeant(quest))
            return {};
        if (quest.queststate != State::UNDONE)
            return answerIf(quest.queststate == State::DONE, kHandIn);
        if (isOneOf(id, {Id::techanquestid, Id::petexperience, Id::baotuquestid, Id::yabiaoquestid}))
            return kHandIn;
        if (isOneOf(id, {Id::dadangjiaid, Id::qianlizhuibaoid}))
            return kFight;
        return id == Id::huangyeshiyiid ? kMerelySeen : fallBackIf(true, kUnderWay);
    }

    const CTaskManager& m_tasks;
    int64_t m_key;
    int m_baseId;
    Mark m_fallback = kNoMark;
    bool m_offersAreSettled = false;
};

int CTaskManager::GetNpcStateByID(int64_t npcKey, int npcBaseId) const
{
    return MarkSearch(*this, npcKey, npcBaseId).run();
}

// With key 0 only the base id selects, so all NPCs of that row are renewed; a key adds the one NPC
// that bears it.
void CTaskManager::RefreshNpcState(int64_t npcKey, int npcBaseId) const
{
    GetScene()->forEach<CNpc>(eSceneNpc, [=, this](CNpc& npc) {
        if (npc.GetNpcBaseID() == npcBaseId || (npcKey > 0 && npc.GetID() == npcKey))
            refreshMark(*this, npc);
    });
}

void CTaskManager::refreshDisplayMarks(const Mission& mission) const
{
    for (const int npc : mission.DisPlayNPCID)
        RefreshNpcState(0, npc);
}

void CTaskManager::refreshGiverMark(int acceptableQuest) const
{
    // Each school's master gives the same quest.
    if (acceptableQuest == Id::schoolquestid)
        refreshMasterMark();
    RefreshNpcState(0, offerOf(acceptableQuest).destnpcid);
}

void CTaskManager::refreshGiverMarks() const
{
    for (const int quest : m_acceptable)
        refreshGiverMark(quest);
    // The master also shows a mark for a school quest that is already held, so he is renewed even
    // if that quest isn't among the acceptable ones.
    refreshMasterMark();
}

// Takes a record and not an id, so that it also works for targets the quest has just lost, from a
// copy of the old record.
void CTaskManager::refreshTargetMarks(const ReceivedQuest& quest) const
{
    RefreshNpcState(quest.dstnpckey, quest.dstnpcid);
    // These keep further NPCs in fields that are meant for something else.
    switch (quest.questid) {
    case Id::qingbaoquestid:
        RefreshNpcState(0, quest.dstx);
        RefreshNpcState(0, quest.dsty);
        break;
    case Id::yuanjiuquestid:
    case Id::touduquestid:
        RefreshNpcState(quest.rewardexp, 0);
        RefreshNpcState(quest.rewardsmoney, 0);
        break;
    case Id::zhiyuanqianxianid: RefreshNpcState(0, quest.sumnum); break;
    }
}

void CTaskManager::refreshMasterMark() const
{
    RefreshNpcState(0, schoolMaster());
}
