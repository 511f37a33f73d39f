/*
 * Puts the server's team questions to the player and sends back the answers. Questions that need a
 * box go through AskInTime with one callback for yes and one for no, while the Handle methods
 * answer from a box's events and then close it through closeAnswered. Both ways share the answer
 * functions at the top, which check the player's present situation before sending. The offer of
 * the lead opens no box: it is answered at once from m_acceptsLead. ShowErrorInfo turns the
 * server's error codes into texts.
 */
#include "app/session/send.h"
#include "app/settings/game_config.h"
#include "game/activities/exam/exam_manager.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "protocol/team.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"

using namespace kestal::gsp;

namespace {

constexpr int kInvitationTitle = 1279, kInvitationText = 2914, kCallBackTitle = 1285, kCallBackTip = 143163;
constexpr int kTimeForInvitation = 20'000, kTimeForCallBack = 30'000;
constexpr int kOnTeamAlreadyTip = 140855;

/// A box whose time is up closes by itself, and need not be the one that is shown.
bool closeAnswered(const gui::EventArgs& args)
{
    if (ui::isRealClick(args))
        GetMessageManager()->CloseCurrentShowMessageBox();
    return true;
}

void answerInvitation(bool accepts)
{
    // The player may have joined a team while the box was open. A yes then sends nothing and shows
    // a tip, but a no is still sent.
    if (accepts && isOnTeam())
        ChatTip(kOnTeamAlreadyTip);
    else
        sendWith(&team::CRespondInvite::agree, accepts);
}

void answerCallBack(bool accepts)
{
    // A yes travels as the ordinary request to return, with `absent` false; CAnswerforCallBack
    // carries only the no.
    if (accepts)
        GetTeamManager()->RequestAbsentReturnTeam(false);
    else
        sendWith(&team::CAnswerforCallBack::agree, false);
}

void answerLeadOffer(bool accepts)
{
    // A player who is away or offline sends neither yes nor no, and sees the tip instead.
    if (ownTeamMember() && ownTeamMember()->IsNormal())
        sendWith(&team::CAnswerforSetLeader::agree, accepts);
    else
        ChatTip(CTeamManager::kAbsentCannotLeadTip);
}

bool answerSummonedLead(bool accepts, const gui::EventArgs& args)
{
    const CMessageManager& boxes = *GetMessageManager();
    team::summon::CAnswerCreateSummonTeam answer;
    answer.agree = accepts;
    // A box that timed out need not be the one shown, so its id comes from the message that closed
    // by itself. It is read before closeAnswered closes a clicked box.
    answer.msgboxid = static_cast<int>(ui::isRealClick(args) ? boxes.GetUserID() : boxes.GetAutoCloseMessageUserID());
    Send(answer);
    return closeAnswered(args);
}

} // namespace

void CTeamManager::AskIfAcceptJoinTeam(const std::wstring& inviter, int level)
{
    // During an exam the invitation is passed over: no box opens and no answer is sent from here.
    if (!isInExam())
        AskInTime(
            this,
            {eMessageTeam, StringText(kInvitationTitle), StringText(kInvitationText, {inviter, level}),
             kTimeForInvitation},
            [] { answerInvitation(true); }, [] { answerInvitation(false); });
}

bool CTeamManager::HandleAcceptJoinTeam(const gui::EventArgs& args)
{
    answerInvitation(true);
    return closeAnswered(args);
}

bool CTeamManager::HandleRefuseJoinTeam(const gui::EventArgs& args)
{
    answerInvitation(false);
    return closeAnswered(args);
}

void CTeamManager::AskIfAcceptBeCallback(int64_t leaderId)
{
    const stTeamMember* leader = GetTeamMemberByID(leaderId);
    // The title identifies the question, so a repeated call back doesn't stack a second box. The
    // leader must be a known member because the text needs his name.
    if (leader && !GetMessageManager()->AlreadyHaveSameTitleMessageBox(StringText(kCallBackTitle)))
        AskInTime(
            this,
            {eMessageTeam, StringText(kCallBackTitle), TipText(kCallBackTip, {leader->strName}), kTimeForCallBack},
            [] { answerCallBack(true); }, [] { answerCallBack(false); });
}

bool CTeamManager::HandleAcceptBeCallback(const gui::EventArgs& args)
{
    answerCallBack(true);
    return closeAnswered(args);
}

bool CTeamManager::HandleRefuseBeCallback(const gui::EventArgs& args)
{
    answerCallBack(false);
    return closeAnswered(args);
}

void CTeamManager::AskIfAcceptBeLeader(int64_t /*roleId*/)
{
    // Applied before m_acceptsLead is read, so that a change the settings make to it counts in
    // this answer.
    if (const CGameConfigManager* settings = GetGameConfigManager())
        settings->ApplyConfig();
    answerLeadOffer(m_acceptsLead);
}

bool CTeamManager::HandleAcceptBeLeader(const gui::EventArgs& args)
{
    answerLeadOffer(true);
    return closeAnswered(args);
}

bool CTeamManager::HandleRefuseBeLeader(const gui::EventArgs& args)
{
    // Sent directly, without the check in answerLeadOffer, so this refusal goes out even when the
    // player is away.
    sendWith(&team::CAnswerforSetLeader::agree, false);
    return closeAnswered(args);
}

bool CTeamManager::HandleAcceptLeaderJHSummon(const gui::EventArgs& args)
{
    sendWith(&team::summon::CAnswerJoinSummonMap::agree, true);
    return closeAnswered(args);
}

bool CTeamManager::HandleRefuseLeaderJHSummon(const gui::EventArgs& args)
{
    sendWith(&team::summon::CAnswerJoinSummonMap::agree, false);
    return closeAnswered(args);
}

bool CTeamManager::HandleAcceptBeLeaderAndCreateTeam(const gui::EventArgs& args)
{
    return answerSummonedLead(true, args);
}

bool CTeamManager::HandleRefuseBeLeaderAndCreateTeam(const gui::EventArgs& args)
{
    return answerSummonedLead(false, args);
}

void CTeamManager::ShowErrorInfo(int code)
{
    constexpr int kFirstErrorText = 1291, kLeadRefusedTip = 141629;
    constexpr int kLeadRefused = 28, kShownAsTip = 30, kLeadOfferFailed = 31, kLastError = 31;
    // Codes 0 to 31 have consecutive texts from 1291 on, so code 5 shows text 1296. Other codes
    // are ignored.
    if (code < 0 || code > kLastError)
        return;
    // The offer has its answer now. If it stayed in the list, Run would later announce that it ran
    // out.
    if (code == kLeadRefused || code == kLeadOfferFailed)
        ClearAlreadySetLeaderID();

    // Code 28 has a tip of its own in place of text 1319, and code 30 goes through ShowText with
    // text 1321. The others become lines in the chat.
    if (code == kLeadRefused)
        ChatTip(kLeadRefusedTip);
    else if (code == kShownAsTip)
        ShowText(kFirstErrorText + code);
    else
        ChatMessageLine(StringText(kFirstErrorText + code));
}
