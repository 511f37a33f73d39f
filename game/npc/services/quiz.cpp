/*
 * Puts the questions of a quiz into the NPC's dialog, sends back the answers, and shows what the
 * wheel has brought. The first question switches the dialog to quiz mode, where a click on a link
 * ends in answer(), which sends the choice and closes the dialog. The question -1 or midnight ends
 * the quiz and returns the dialog to its normal mode.
 */
#include "game/npc/services/npc_dialog.h"

#include "app/frame/application.h"
#include "app/session/send.h"
#include "config/task.h"
#include "protocol/npc.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kNoMoreQuestions = -1;
constexpr int kRightAnswerTip = 144876, kWrongAnswerTip = 144877, kQuizOverTalk = 140710;

} // namespace

void CNpcDialog::ParseServerSendQuestion(int result, int question, int echo1, int64_t npcKey, int echo2)
{
    // While the mode lasts, later questions keep the NPC and the echoes of the first.
    if (m_mode != eQuize) {
        turnTo(npcKey);
        SetNpcInfo();
        m_mode = eQuize;
        m_echo1 = echo1;
        m_echo2 = echo2;
    }
    // Other results, such as 0, bring no tip.
    if (result == 1 || result == -1)
        ShowTip(result == 1 ? kRightAnswerTip : kWrongAnswerTip);
    if (question == kNoMoreQuestions)
        return endQuiz();

    m_question = question;
    m_links->Clear();
    if (const auto& row = task::GetCTikuTableInstance().getRecorder(question); row.id != XMLCONFIG::kNoId) {
        FormatNpcTalk(row.question);
        m_showsMenu = true;
        int number = 0;
        for (const std::wstring* text : {&row.answer1, &row.answer2, &row.answer3, &row.answer4})
            if (++number; !text->empty())
                addLink(*text, number);
    }
    showLinks();
}

void CNpcDialog::answer(int number)
{
    npc::CAnswerQuestion given;
    given.questionid = m_question;
    given.answer = number;
    given.echo1 = m_echo1;
    given.npckey = m_npcKey;
    given.echo2 = m_echo2;
    Send(given);
    OnClose();
}

void CNpcDialog::endQuiz()
{
    // Turning to the same NPC resets the mode, so HandleWindowUpdate doesn't end the quiz again at
    // the next update.
    turnTo(m_npcKey);
    FormatNpcTalk(TipText(kQuizOverTalk));
}

void CNpcDialog::HandleWindowUpdate()
{
    if (m_mode == eQuize && GetGameApplication()->IsZerosHours())
        endQuiz();
}

void CNpcDialog::ParseZhuanPanReward(int64_t npcKey, const std::vector<std::wstring>& parameters, int tipId)
{
    turnTo(npcKey);
    // The reward is shown even if the NPC isn't in the scene; then its key alone is used for
    // staying near.
    if (!SetNpcInfo())
        stayNear(npcKey);
    FormatNpcTalk(FillText(TipText(tipId), parameters));
    m_showsMenu = true;
    addServiceLink(npc::NpcServices::BEGIN_DIAL);
    showLinks();
}
