/*
 * Passes the race's server messages on to the CPvpservice dialog. Each function or lambda takes
 * the dialog and one message type and copies the message's fields into calls on the dialog, so no
 * state is kept here; registerRace() hands them all to onMessages.
 */
#include "game/activities/race/race_dialog.h"
#include "game/activities/registration.h"
#include "game/handling.h"
#include "protocol/battle.h"

namespace {

using namespace kestal::gsp::battle::spvp;

void showStanding(CPvpservice& race, const SRepRoleSinglePvPInfo& m)
{
    race.ResetMyInfo(m.chest1state, m.chest2state, m.chest3state, m.counter1, m.counter2, m.counter3, m.counter4);
    race.ResetPvpName(m.titleparam1, m.titleparam2);
}

void showScoreAfterFight(CPvpservice& race, const SSendRoleScore& m)
{
    // Besides asking for a refresh, it shows the counters that came with the message and ends the
    // ready state.
    CPvpservice::SendRefreshRequest();
    race.ResetMyInfo(m.counter1, m.counter2, m.counter3, static_cast<int16_t>(m.counter4));
    race.SetReady(false);
}

void showRankings(CPvpservice& race, const SRepSinglePvPRaceRoles& m)
{
    race.ResetRank();
    // This list carries no ranks: the position counts, from 1, so the server's order must be kept.
    for (int rank = 1; const auto& role : m.scoreroles)
        race.AddJifenRow(rank++, role.rolename, role.score);
    // An empty list of neighbours stands for a player who is in the top list already.
    race.SetMeIn50(m.nearroles.empty());
    for (const auto& role : m.nearroles)
        race.AddJifenSelfRow(role.rank, role.rolename, role.score);
    for (int rank = 1; const auto& role : m.winroles)
        race.AddLianshengRow(rank++, role.rolename, role.wins);
}

} // namespace

void game::registerRace()
{
    // They are lost on a player who hasn't opened the dialog.
    onMessages(
        showStanding, showScoreAfterFight, showRankings,
        [](CPvpservice& race, const SRefreshChestState& m) { race.RefreshChestState(m.chest, m.state); },
        [](CPvpservice& race, const SReadyFight& m) { race.SetReady(m.ready == 1); },
        [](CPvpservice& race, const SSendRaceBattleInfo& m) { race.AddAMessage(m.ismine == 1, m.msgid, m.params); });
}
