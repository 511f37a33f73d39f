/*
 * Keeps the queues in which the player waits and the team that is finally formed from them.
 * Joining fills a free queue, role messages then keep it up to date, and a formed team empties
 * both queues and starts the time to answer. Every change of stage goes through SetJHSummonState,
 * which also starts or stops the player's own clock.
 */
#include "game/social/team/team_summons.h"

#include "game/role/data/attributes.h"

#include <algorithm>

void TeamSummons::SetJHSummonState(eJHSummonState state)
{
    m_summonState = state;
    // A stopped clock at -1 starts at 0, while one already at 5000 keeps its time when a second
    // queue is joined.
    m_ownClock = state == eJHSummonWaitingTeam ? std::max(m_ownClock, 0) : kStopped;
}

void TeamSummons::followTeamState(eTeamState state)
{
    m_teamClock = state == eTeamWaiting ? std::max(m_teamClock, 0) : kStopped;
    // A team in either state makes the open offer pointless. Only a waiting team also drops the
    // player's own queues.
    if (state == eTeamNormal || state == eTeamWaiting)
        ClearSummonTeamFinishData();
    if (state == eTeamWaiting)
        ClearWaitingForTeamData();
}

void TeamSummons::runClocks(int delta)
{
    // Only the two waiting clocks run here. The time left to answer is not among them.
    for (int* clock : {&m_ownClock, &m_teamClock})
        if (*clock != kStopped)
            *clock += delta;
}

TeamSummons::Roles* TeamSummons::queueOf(int mapId)
{
    const auto queue = std::ranges::find(m_queues, mapId, &Group::mapId);
    // Map 0 marks a free queue, so asking for it must give null and not the first free entry.
    return mapId == 0 || queue == m_queues.end() ? nullptr : &queue->roles;
}

const stWaitingForTeamMember* TeamSummons::FindWaitingTeamMemberByID(int64_t roleId, int mapId)
{
    const Roles* roles = queueOf(mapId);
    if (!roles)
        return nullptr;
    const auto role = std::ranges::find(*roles, roleId, &stWaitingForTeamMember::id);
    return role == roles->end() ? nullptr : &*role;
}

void TeamSummons::UpdateWaitingForTeamData(Roles roles, int mapId)
{
    SetJHSummonState(eJHSummonWaitingTeam);
    const auto isFree = [](const Group& queue) { return queue.mapId == 0 && queue.roles.empty(); };
    if (const auto queue = std::ranges::find_if(m_queues, isFree); queue != m_queues.end())
        *queue = {mapId, std::move(roles)};
}

void TeamSummons::AddWaitingForTeamMember(const stWaitingForTeamMember& role, int mapId)
{
    Roles* roles = queueOf(mapId);
    if (!roles)
        return;
    // A role sent twice replaces its earlier entry, so it appears only once in the queue.
    if (const auto known = std::ranges::find(*roles, role.id, &stWaitingForTeamMember::id); known != roles->end())
        *known = role;
    else
        roles->push_back(role);
}

void TeamSummons::RemoveWaitingForTeamMember(int64_t roleId, int mapId)
{
    if (Roles* roles = queueOf(mapId))
        std::erase_if(*roles, [roleId](const auto& role) { return role.id == roleId; });
}

void TeamSummons::ClearWaitingForTeamData()
{
    SetJHSummonState(eJHSummonNone);
    m_queues = {};
}

void TeamSummons::UpdateSummonFinishTeamData(Roles roles, int mapId, int64_t teamId)
{
    constexpr int kTimeToAnswer = 30'000;
    // Clearing sets the state to eJHSummonNone, so it has to come before the new state is set.
    ClearWaitingForTeamData();
    SetJHSummonState(eJHSummonTeamWaiting);
    m_answerTime = kTimeToAnswer;
    m_summoned = {mapId, std::move(roles)};
    m_summonedTeamId = teamId;
}

void TeamSummons::ClearSummonTeamFinishData()
{
    SetJHSummonState(eJHSummonNone);
    m_answerTime = kStopped;
    m_summoned = {};
    m_summonedTeamId = 0;
}
