/*
 * Connects the server's team messages and the application's own callbacks to CTeamManager.
 * Members, teams and roles arrive as protocol structs, and the recordOf overloads copy them into
 * the game's records before the manager gets them. Each handler then makes the matching call on
 * the manager, and any tips or questions for the player follow from there. registerTeam must run
 * first, since it adds the manager that the tick, the settings and the handlers all work on.
 */
#include "app/frame/managers.h"
#include "app/settings/game_config.h"
#include "game/handling.h"
#include "game/social/registration.h"
#include "game/social/team/team_manager.h"
#include "protocol/team.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp::team;

namespace {

// Copies field by field because the record holds more than the message does: mulTimeType and
// mulExpTime are not sent and stay at 0. Scene and point go in together through setPlace, as they
// do for later position updates.
stTeamMember recordOf(const TeamMemberBasic& sent)
{
    stTeamMember member;
    member.id = sent.roleid;
    member.strName = sent.rolename;
    member.level = sent.level;
    member.eSchool = sent.school;
    member.shapeID = sent.shape;
    member.setPlace(sent.sceneid, {sent.pos.x, sent.pos.y});
    member.HP = sent.hp;
    member.MaxHP = sent.maxhp;
    member.MP = sent.mp;
    member.MaxMP = sent.maxmp;
    member.eMemberState = sent.state;
    member.components = sent.components;
    member.campType = sent.camptype;
    return member;
}

stTeamInfo recordOf(const TeamInfoBasic& sent)
{
    // The values are matched by position, so their order must be that of the fields in stTeamInfo.
    // Swapping two neighbours of the same type, such as minlevel and maxlevel, would still compile
    // and give wrong data.
    return {sent.teamid,     sent.leaderid,    sent.minlevel,     sent.maxlevel,
            sent.leadername, sent.leaderlevel, sent.leaderschool, sent.membernum};
}

stSingleCharacter recordOf(const SingleCharacterBasic& sent)
{
    return {sent.roleid, sent.rolename, sent.level, sent.school, {sent.pos.x, sent.pos.y}, sent.camptype};
}

stWaitingForTeamMember recordOf(const summon::SummonRoleInfo& sent)
{
    // The three values are passed on unread, in the order in which they came.
    return {sent.roleid, sent.rolename, sent.value1, sent.value2, sent.value3};
}

// Converts a whole list with whichever recordOf fits its element type. A new overload has to stand
// above this template, or the call inside will not find it.
template <class Sent>
auto recordsOf(const std::list<Sent>& list)
{
    // decltype does not evaluate its operand, so front() is never called and an empty list simply
    // gives an empty vector.
    std::vector<decltype(recordOf(list.front()))> records;
    for (const Sent& sent : list)
        records.push_back(recordOf(sent));
    return records;
}

using Team = CTeamManager;

// Each lambda names the message it handles by the type of its second parameter, so adding a
// message means adding one lambda here. These are the messages about the team itself: its state,
// its order, and the data of its members.
void handleMembers()
{
    game::onMessages(
        [](Team& team, const SCreateTeam& m) { team.CreateTeam(m.teamid, eTeamState{m.teamstate}, m.summonmapid); },
        [](Team& team, const SDismissTeam&) { team.DismissTeam(); },
        [](Team& team, const SSetTeamState& m) { team.SetTeamState(eTeamState{m.teamstate}, m.summonmapid); },
        [](Team& team, const SSetTeamLevel& m) { team.SetTeamLevel(m.minlevel, m.maxlevel); },
        [](Team& team, const SAddTeamMember& m) { team.AddTeamMembers(recordsOf(m.members)); },
        [](Team& team, const SRemoveTeamMember& m) {
            // One message may remove several members, and they leave one at a time, in the order
            // sent.
            for (const int64_t roleId : m.roleids)
                team.RemoveTeamMember(roleId);
        },
        [](Team& team, const SSetTeamLeader& m) { team.SetTeamLeader(m.roleid); },
        [](Team& team, const SSwapMember& m) { team.SwapMember(m.index1, m.index2); },
        [](Team& team, const SMemberSequence& m) {
            // The braces build the manager's argument from the iterator pair, so the complete new
            // order arrives in one call instead of as a series of swaps.
            team.SetTeamSequence({m.roleids.begin(), m.roleids.end()});
        },
        [](Team& team, const SUpdateTeamMemberBasic& m) { team.UpdateMemberBasic(recordOf(m.member)); },
        [](Team& team, const SUpdateTeamMemberComponent& m) { team.UpdateMemberComponent(m.roleid, m.components); },
        [](Team& team, const SUpdateMemberHPMP& m) { team.UpdateMemberHpMp(m.roleid, m.hp, m.mp); },
        [](Team& team, const SUpdateMemberMaxHPMP& m) { team.UpdateMemberMaxHpMp(m.roleid, m.maxhp, m.maxmp); },
        [](Team& team, const SUpdateMemberLevel& m) { team.UpdateMemberLevel(m.roleid, m.level); },
        [](Team& team, const SUpdateMemberState& m) { team.UpdateMemberState(m.roleid, m.state); },
        [](Team& team, const SUpdateMemberPosition& m) {
            team.UpdateMemberPosition(m.roleid, {m.pos.x, m.pos.y}, m.sceneid);
        });
}

// Handles what happens around the team's edge: applicants, lists of teams and single characters,
// invitations, questions to the player and error codes.
void handleCandidates()
{
    game::onMessages(
        [](Team& team, const SAddTeamApply& m) {
            // The message says nothing of how long an application lasts. In stApplyMember that
            // time starts at its default of 60'000 milliseconds.
            for (const TeamApplyBasic& role : m.applicants)
                team.AddApplicant({role.roleid, role.rolename, role.level, role.school});
        },
        [](Team& team, const SRemoveTeamApply& m) {
            for (const int64_t roleId : m.roleids)
                team.RemoveApplicant(roleId);
        },
        [](Team& team, const SSendTeamList& m) { team.UpdateTeamList(recordsOf(m.teamlist)); },
        [](Team& team, const SSendSingleCharacterList& m) { team.UpdateSingleCharacterList(recordsOf(m.charlist)); },
        [](Team& team, const SInviteJoinTeam& m) { team.AskIfAcceptJoinTeam(m.invitername, m.level); },
        [](Team& team, const SInviteJoinSucc& m) { team.AddAlreadyInviterInfo(m.roleid); },
        [](Team& team, const SRespondInvite& m) { team.RemoveWhenInviterJoin(m.roleid); },
        [](Team& team, const SRequestJoinSucc& m) {
            constexpr int kBeforeLeader = 1263, kBehindLeader = 1264;
            // The sentence is put together from two stored texts with the leader's name between
            // them, so a translation can only change what stands before and after the name.
            ShowMessage(ui::plainMarkup(StringText(kBeforeLeader) + m.leadername + StringText(kBehindLeader)));
            // Tells the listeners of the team list that a request went through, although the list
            // itself is not replaced here.
            team.EventTeamListChange.Bingo();
        },
        [](Team& team, const SAskforSetLeader& m) { team.AskIfAcceptBeLeader(m.roleid); },
        [](Team& team, const SRequestSetLeaderSucc& m) { team.AddAlreadySetLeaderID(m.roleid); },
        [](Team& team, const SAskforCallBack& m) { team.AskIfAcceptBeCallback(m.roleid); },
        [](Team& team, const STeamError& m) { team.ShowErrorInfo(m.errcode); });
}

// The first four messages carry a summon map id, which tells the manager the queue or the formed
// team they belong to. The last two have no such id, because they concern the player's one current
// offer or question.
void handleSummons()
{
    using namespace summon;
    game::onMessages(
        [](Team& team, const SJoinSummonMap& m) { team.UpdateWaitingForTeamData(recordsOf(m.roles), m.summonmapid); },
        [](Team& team, const SAddWaitingRole& m) { team.AddWaitingForTeamMember(recordOf(m.role), m.summonmapid); },
        [](Team& team, const SRemoveWaitingRole& m) { team.RemoveWaitingForTeamMember(m.roleid, m.summonmapid); },
        [](Team& team, const SAskToJoinSummonTeam& m) {
            team.UpdateSummonFinishTeamData(recordsOf(m.roles), m.summonmapid, m.teamid);
        },
        [](Team& team, const SCancelJoinSummonTeam&) { team.ClearSummonTeamFinishData(); },
        [](Team& team, const SAskCreateSummonTeam&) { team.AskIfBeLeaderAndCreateTeam(); });
}

} // namespace

// The callbacks fetch the manager anew at each call instead of keeping a pointer to it.
void game::registerTeam()
{
    app::ManagerSlot& slot = app::managers().add<CTeamManager>(app::Manager::team);
    slot.tick = [](int now, int delta) { GetTeamManager()->Run(now, delta); };
    slot.applySettings = [] {
        const CGameConfigManager& settings = *GetGameConfigManager();
        // The two settings are read in opposite senses: teamauto switches its feature on with 1,
        // while teamleaderrefuse switches its feature off with 1. With teamauto 1 and
        // teamleaderrefuse 0, both setters get true.
        GetTeamManager()->SetAutoStat(settings.GetConfigValue(L"teamauto") == 1);
        GetTeamManager()->SetTeamLeaderEnable(settings.GetConfigValue(L"teamleaderrefuse") != 1);
    };
    handleMembers();
    handleCandidates();
    handleSummons();
}
