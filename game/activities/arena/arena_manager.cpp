/*
 * Keeps the player's arena state and passes it between the server and the PKDialog scripts.
 * Requests go out from here; the answers overwrite the counters, opponents, messages or rank rows,
 * and then the scripts or the rank list dialog are told of the change. The lists must therefore be
 * filled before the call that announces them. Both answers that carry the counters go through
 * takeCounters, which also ends the wait of a challenge.
 */
#include "game/activities/arena/arena_manager.h"

#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/session/send.h"
#include "base/time_text.h"
#include "config/rules/activities.h"
#include "game/activities/arena/rank_list_dialog.h"
#include "game/npc/guide/guide.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/scene/scene.h"
#include "game/social/team/team.h"
#include "game/ui/reminders/warnings.h"
#include "protocol/battle.h"
#include "ui/tips/tips.h"

namespace battle = kestal::gsp::battle;

namespace {

constexpr int kNotOnATeamTip = 144782, kArenaHintTip = 144943;
constexpr int kNoRewardText = 2953;
constexpr int kArenaGuide = 30038;
constexpr int kChallengePause = 500;
constexpr int kRewardPeriodMinutes = 20;
constexpr int64_t kNoEntry = -1;

PKMessage outcomeOf(const battle::MessageBean& bean)
{
    return {bean.time, bean.rolename, bean.roleid, bean.rank, bean.messagetype, bean.exp};
}

// Counts from 1, so of 3 entries number 3 is the last, and 0 or 4 gives null. The pointer leads
// into the vector and is good until the list is next changed.
template <class Entry>
const Entry* numbered(const std::vector<Entry>& entries, int number)
{
    return number >= 1 && number <= std::ssize(entries) ? &entries[number - 1] : nullptr;
}

} // namespace

CPKManager::CPKManager()
{
    RunScriptString("require \"ui.pkdialog\"");
}

void CPKManager::RequestStart()
{
    if (isOnTeam())
        return ShowTip(kNotOnATeamTip);
    if (!isGuideFinish(kArenaGuide))
        ShowTip(kArenaHintTip);
    stopMainCharacter();
    Send(battle::CReqPk());
}

void CPKManager::RequestPk(int rank, int64_t roleId)
{
    // One guard waits for the answer, which takeCounters marks; the other keeps a short pause
    // however fast the answer comes.
    if (m_pause.isRunning() || m_challenge.isWaiting())
        return;
    battle::CReqPkRole request;
    request.rank = m_challengedRank = rank;
    request.roleid = m_challengedRole = roleId;
    if (m_challenge.send(request))
        m_pause.start(kChallengePause);
}

void CPKManager::RequestReward(int reward)
{
    sendWith(&battle::CReqTakeAward::awardid, static_cast<int8_t>(reward));
}

void CPKManager::RequestRankList()
{
    m_awaitsTurnedPage = false;
    battle::CReqPvpRank request;
    request.page = m_rankPage;
    request.field2 = 1;
    Send(request);
}

void CPKManager::turnRankPage(int step)
{
    // Forward stops at the last page and back at page 0. The request goes out either way, and the
    // page named in the answer replaces this one.
    if (step < 0 || m_hasMorePages)
        m_rankPage = std::max(m_rankPage + step, 0);
    RequestRankList();
    // Set after the request, because RequestRankList clears it. RefreshRankList reads it to tell a
    // turned page from a list asked for anew.
    m_awaitsTurnedPage = true;
}

void CPKManager::openStore()
{
    CNpcSellItemDlg::GetSingletonDialogAndShowIt()->ExchangeWuxun();
}

void CPKManager::takeCounters(const auto& message)
{
    m_challenge.answered();
    if (const auto reminders = CWarningManager::GetInstance(); reminders && message.remaintimes == 0)
        reminders->SetShow(ePKWarning, false);
    m_challengesLeft = message.remaintimes;
    m_fights = message.fighttimes;
    m_wins = message.wins;
}

void CPKManager::RefreshPKInfo(const battle::SSendPKRole& message)
{
    takeCounters(message);
    m_rank = message.rank;
    m_opponents.clear();
    for (const battle::PkRole& role : message.opponents)
        m_opponents.push_back({role.roleid, role.rolename, role.rank, role.shape, role.school, role.level});
    // getOpponent(1) thus gives the message's last opponent.
    std::ranges::reverse(m_opponents);
    CallScriptFunction("PKDialog.RefreshPKInfo");
    CallScriptFunction("PKDialog.RefreshTenRewardButton", int{message.tenreward1}, int{message.tenreward2}, 0, 0);
    OnWuxunChange(message.wuxun);
}

void CPKManager::AddMessage(const battle::SSendAddMessage& message)
{
    takeCounters(message);
    // A roleid of -1 brings the counters without an entry for the list.
    if (message.message.roleid != kNoEntry)
        m_messages.push_back(outcomeOf(message.message));
    CallScriptFunction("PKDialog.OnMsgChange");
}

void CPKManager::InitMessageList(const std::list<battle::MessageBean>& newestFirst)
{
    m_messages.clear();
    // m_messages runs from oldest to newest, so that AddMessage can append.
    std::transform(newestFirst.rbegin(), newestFirst.rend(), std::back_inserter(m_messages), outcomeOf);
    CallScriptFunction("PKDialog.OnMsgChange");
}

void CPKManager::RefreshRankList(const battle::SSendJingJIRank& message)
{
    m_rankPage = message.page;
    m_hasMorePages = message.islastpage != 1;
    // kUnranked also makes getTimeCountdown answer with the text for no reward.
    m_rank = message.myrank > 0 ? message.myrank : kUnranked;
    m_rankRows.clear();
    for (const battle::RecordBean& row : message.records)
        m_rankRows.push_back({row.rank, row.rolename, row.level, row.school, row.value});
    // A page that was still on its way doesn't bring back a list that the player has closed.
    if (!std::exchange(m_awaitsTurnedPage, false) || CPkranklistDlg::GetSingleton())
        CPkranklistDlg::GetSingletonDialogAndShowIt()->RefreshInfo();
}

void CPKManager::OnWuxunChange(int total)
{
    // Stored first, so that whoever hears of the change reads the new total.
    m_merit = total;
    EventWuxunChange.Bingo();
    CallScriptFunction("PKDialog.OnWuxunChange");
}

const PKRoleInfo* CPKManager::getOpponent(int number) const
{
    return numbered(m_opponents, number);
}

const PKMessage* CPKManager::getMsg(int number) const
{
    return numbered(m_messages, number);
}

std::wstring CPKManager::getTimeCountdown() const
{
    if (m_rank >= kUnranked)
        return StringText(kNoRewardText);
    const std::tm now = StringCover::getTimeStruct(GetServerTime() / 1000);
    // At 10:47:30 seven minutes of the period are gone: 60 * (20 - 7) - 30 = 750, shown as 12:30.
    // At 10:59:15 the 45 seconds left are shown without minutes.
    const int left = 60 * (kRewardPeriodMinutes - now.tm_min % kRewardPeriodMinutes) - now.tm_sec;
    if (left < 60)
        return std::to_wstring(left);
    return std::to_wstring(left / 60) + (left % 60 < 10 ? L":0" : L":") + std::to_wstring(left % 60);
}

std::wstring CPKManager::getRewardInfo() const
{
    return rules::arenaRewardText(m_rank);
}

int CPKManager::getNPCLevel(int rank)
{
    return rules::arenaLevelOfRank(rank);
}
