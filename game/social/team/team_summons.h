#pragma once

#include "game/social/team/team_records.h"

#include <array>
#include <vector>

/// The service that gathers players for an activity: up to two queues in which the player waits, each known by its
/// summon map, and the team that comes of it. Its clocks count milliseconds, and are -1 while they don't run.
class TeamSummons {
public:
    using Roles = std::vector<stWaitingForTeamMember>;

    eJHSummonState GetJHSummonState() const { return m_summonState; }
    void SetJHSummonState(eJHSummonState state);
    int GetWaitingTime() const { return m_ownClock; }
    int GetWaitingTime1() const { return m_teamClock; }

    /// 0 for a free queue.
    int GetWaitingSummonMapID1() const { return m_queues[0].mapId; }
    int GetWaitingSummonMapID2() const { return m_queues[1].mapId; }
    const Roles& GetWaitingList1() const { return m_queues[0].roles; }
    const Roles& GetWaitingList2() const { return m_queues[1].roles; }
    const stWaitingForTeamMember* FindWaitingTeamMemberByID(int64_t roleId, int mapId);
    /// A third queue is ignored.
    void UpdateWaitingForTeamData(Roles roles, int mapId);
    void AddWaitingForTeamMember(const stWaitingForTeamMember& role, int mapId);
    void RemoveWaitingForTeamMember(int64_t roleId, int mapId);
    void ClearWaitingForTeamData();

    int GetSummonFinishTeamMapID() const { return m_summoned.mapId; }
    int64_t GetSummonFinishTeamID() const { return m_summonedTeamId; }
    int GetSummonFinishTeamTime() const { return m_answerTime; }
    const Roles& GetSummonFinishTeamList() const { return m_summoned.roles; }
    void UpdateSummonFinishTeamData(Roles roles, int mapId, int64_t teamId);
    void ClearSummonTeamFinishData();

protected:
    void followTeamState(eTeamState state);
    void runClocks(int delta);

private:
    static constexpr int kStopped = -1;

    struct Group {
        int mapId = 0;
        Roles roles;
    };

    Roles* queueOf(int mapId);

    eJHSummonState m_summonState = eJHSummonNone;
    int m_ownClock = kStopped;
    int m_teamClock = kStopped;
    std::array<Group, 2> m_queues;
    Group m_summoned;
    int64_t m_summonedTeamId = 0;
    int m_answerTime = kStopped;
};
