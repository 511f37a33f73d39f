/*
 * Runs the player's exam between the server and the dialogs. StartKeju opens the start page of the
 * capital's or the palace's exam. AnswerXS, AnswerHS and AnswerDS each carry the verdict on the
 * last answer together with the next question or the end: beginQuestion prepares stage, state and
 * clock, the sheet is filled, and ask or finish shows it. SendAnswer lets one answer through until
 * the next question comes. Run moves the clocks on each frame, and in the palace it answers for a
 * player whose time is up.
 */
#include "game/activities/exam/exam_manager.h"

#include "app/session/send.h"
#include "base/format.h"
#include "base/random.h"
#include "config/game.h"
#include "game/activities/exam/exam_dialogs.h"
#include "game/npc/shop/shop_dialog.h"
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "protocol/item.h"
#include "protocol/npc.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

namespace npc = kestal::gsp::npc;
using exam::State;

namespace {

constexpr int kLeastExamLevel = 20;
constexpr int kNotInTeamTip = 140435, kTooYoungTip = 140438;
constexpr int kCountyInvitation = 140461, kCapitalInvitation = 140470;
constexpr int kTimeToAttend = 300'000;
// In milliseconds. The extra half second keeps 15 on the clock a little longer before it drops to
// 14.
constexpr int kTimeForPalaceQuestion = 15'500;
constexpr int kQuestionsInPaper = 5;
// The options are numbered from 1, so 0 can't be mistaken for one.
constexpr int kNoAnswer = 0;
constexpr int8_t kLiteraryScore = 1;

// The message's result is cast to uint8_t before it is compared; a signed byte of -1 then reads as
// 255.
enum Verdict : uint8_t { kWrong = 0, kRight = 1, kNoVerdict = 255 };

bool maySitExam()
{
    // The team is looked at first: a player who is both in a team and too young sees the tip about
    // the team. Level 20 itself is enough.
    const bool isInTeam = GetMainCharacter()->GetTeamID() != 0;
    if (!isInTeam && mainRoleLevel() >= kLeastExamLevel)
        return true;
    ShowTip(isInTeam ? kNotInTeamTip : kTooYoungTip);
    return false;
}

/// With its options shuffled.
void loadQuestion(exam::Sheet& sheet, const auto& row)
{
    sheet.question = row.name;
    sheet.options.clear();
    for (const std::wstring& text : row.options) {
        const int place = static_cast<int>(sheet.options.size());
        if (place == exam::kMostOptions)
            break;
        // The number is given before the shuffle and travels with the text, so the server learns
        // which option was meant wherever it is shown.
        sheet.options.push_back({place + 1, text});
        // Each new option trades places with a random one of those so far, itself included, which
        // shuffles the list while it grows. The first has nothing to trade with.
        if (place > 0)
            std::swap(sheet.options[place], sheet.options[base::randomBelow(place + 1)]);
    }
}

} // namespace

std::wstring exam::timeText(int seconds)
{
    // 3725 seconds give "01:02:05", 125 give "02:05", and 45 give "45".
    const int minutes = seconds / 60, hours = minutes / 60;
    if (hours > 0)
        return base::format(L"%02d:%02d:%02d", hours, minutes % 60, seconds % 60);
    return minutes > 0 ? base::format(L"%02d:%02d", minutes, seconds % 60) : std::to_wstring(seconds);
}

bool isInExam()
{
    // Waiting on the start page counts, a finished exam doesn't: its results may stay open without
    // holding the player.
    const auto manager = GetKeJuManager();
    if (!manager || (manager->GetState() != State::ready && manager->GetState() != State::answering))
        return false;
    // One that a damaged layout gives no way out of holds nobody.
    const ExamDialog* dialog = ExamDialog::find(manager->GetStage());
    return dialog && dialog->GetCloseBtn();
}

void CKeJuManager::ConfirmAttand(int stage)
{
    ui::Request invitation{.type = eMessageKeju, .lifeMs = kTimeToAttend};
    if (stage == exam::kCounty || stage == exam::kCapital)
        invitation.text = TipText(stage == exam::kCounty ? kCountyInvitation : kCapitalInvitation);
    AskInTime(
        this, invitation, [this, stage] { SendConfirm(stage, kAttend); },
        [this, stage] { SendConfirm(stage, kGiveUp); });
}

void CKeJuManager::SendConfirm(int stage, Choice choice)
{
    // Giving up is possible in a team or at any level, and ends the exam here at once. Attending
    // has to pass the check, and leaves the state to the server's next message.
    if (choice == kGiveUp)
        m_state = State::finished;
    else if (!maySitExam())
        return;
    npc::CConfirmKeju request;
    request.examtype = stage;
    request.giveup = choice;
    Send(request);
}

void CKeJuManager::ApplyKeju(int first, int second)
{
    if (!maySitExam())
        return;
    npc::CApplyKeju request;
    request.field1 = static_cast<int8_t>(first);
    request.field2 = static_cast<int8_t>(second);
    Send(request);
}

void CKeJuManager::SendAnswer(int option, int stage)
{
    // The first call for a question sends, later ones do nothing until beginQuestion clears the
    // flag. A click and the palace's timeout thus can't both answer.
    if (std::exchange(m_isAnswered, true))
        return;
    npc::CSendKejuAnswer request;
    request.examtype = static_cast<int8_t>(stage);
    request.answer = option;
    Send(request);
}

void CKeJuManager::RequestWenCai()
{
    Send(kestal::gsp::item::CReqScore(kLiteraryScore));
}

void CKeJuManager::OnWencaiChange(int score)
{
    // Stored before the event, whose listeners ask the manager for the total.
    m_ownedScore = score;
    EventWencaiChange.Bingo();
}

void CKeJuManager::openStore()
{
    RequestWenCai();
    CNpcSellItemDlg::GetSingletonDialogAndShowIt()->ExchangeWenCai();
}

void CKeJuManager::StartKeju(const npc::SSendKejuStart& message)
{
    m_timeLeft.start(message.lefttime);
    // The county's exam has no start page, and without a dialog nothing would ever free the player.
    if (message.examtype != exam::kCapital && message.examtype != exam::kPalace)
        return;
    const auto stage = static_cast<exam::Stage>(message.examtype);
    // Closed before the stage and state are set below, so that whatever its closing tells the
    // manager can't undo them.
    if (stage == exam::kPalace)
        CHuiExamDlg::OnExit();
    // The results of an earlier exam may still show.
    m_sheet = {};
    m_sheet.recordScore = message.bestright;
    m_sheet.recordTime = static_cast<int32_t>(message.besttime);
    ExamDialog& dialog = ExamDialog::open(stage);
    m_stage = stage;
    m_state = State::ready;
    dialog.ShowStart(m_sheet);
    dialog.RefreshTimeLeft(m_timeLeft.wholeSeconds());
}

void CKeJuManager::AnswerXS(const npc::SSendKejuXS& message)
{
    const npc::KeJuBean& record = message.kejuinfo;
    // What floats up is the difference to the previous message, so this has to run before
    // takeGains overwrites the sheet: 300 then 450 floats 150. The subtraction is in 64 bits and
    // can't overflow.
    if (CXiangExamDlg* open = CXiangExamDlg::GetSingleton())
        open->addExpAndWencai(int64_t{record.exp} - m_sheet.experienceGained,
                              int64_t{record.wencai} - m_sheet.scoreGained);
    ExamDialog& dialog = beginQuestion(exam::kCounty, record);
    takeGains(record);
    m_sheet.questionNumber = record.questionnum;
    m_sheet.rightAnswers = record.rightnum;
    if (record.questionnum == 1 || static_cast<uint8_t>(record.result) == kNoVerdict || message.isend == 1)
        m_sheet.recordScore = message.bestright;
    if (message.isend == 1)
        return finish(dialog);
    // The record rises along with the exam: with a best of 7, the eighth right answer shows 8.
    m_sheet.recordScore = std::max(m_sheet.recordScore, record.rightnum);
    loadQuestion(m_sheet, kestal::gsp::game::GetKeJuTestTableInstance().getRecorder(record.questionid));
    ask(dialog, record);
}

void CKeJuManager::AnswerHS(const npc::SSendKejuHS& message)
{
    const npc::KeJuBean& record = message.kejuinfo;
    ExamDialog& dialog = beginQuestion(exam::kCapital, record);
    // Papers without a score in the message show 0. The map counts them from 1, the sheet from 0.
    for (int paper = 1; paper <= exam::kPapers; ++paper)
        m_sheet.paperScores[paper - 1] = message.paperscores.contains(paper) ? message.paperscores.at(paper) : 0;
    if (message.isend == 1) {
        takeGains(record);
        m_sheet.rightAnswers = std::max(m_sheet.rightAnswers, record.rightnum);
        m_sheet.verdict = message.resulttext;
        return finish(dialog);
    }
    // Questions 1 to 5 belong to paper 1, question 6 is (6 - 1) / 5 + 1 = 2.
    m_sheet.paper = (record.questionnum - 1) / kQuestionsInPaper + 1;
    loadQuestion(m_sheet, kestal::gsp::game::GetKeJu2TestTableInstance().getRecorder(record.questionid));
    ask(dialog, record);
}

void CKeJuManager::AnswerDS(const npc::SSendKejuDS& message)
{
    const npc::KeJuBean& record = message.kejuinfo;
    ExamDialog& dialog = beginQuestion(exam::kPalace, record);
    // Restarted by the last message too, without effect, because Run moves it only while the state
    // is answering.
    m_questionTime.start(kTimeForPalaceQuestion);
    // The cap, in milliseconds, makes sure that the seconds below fit an int.
    m_usedTime = std::min<int64_t>(message.usedtime, std::numeric_limits<int>::max());
    m_sheet.usedSeconds = static_cast<int>(m_usedTime / 1000);
    m_sheet.recordTime = static_cast<int32_t>(message.besttime);
    m_sheet.recordScore = std::max(message.bestright, record.rightnum);
    if (message.isend == 1) {
        takeGains(record);
        m_sheet.questionNumber = record.questionnum;
        m_sheet.rightAnswers = record.rightnum;
        m_sheet.questionSeconds = 0;
        return finish(dialog);
    }
    loadQuestion(m_sheet, kestal::gsp::game::GetKeJu3TestTableInstance().getRecorder(record.questionid));
    ask(dialog, record);
}

ExamDialog& CKeJuManager::beginQuestion(exam::Stage stage, const npc::KeJuBean& record)
{
    const auto verdict = static_cast<uint8_t>(record.result);
    // The verdict is on the previous answer, so it plays in a dialog that is already open; with
    // none there is nothing to judge. kNoVerdict plays nothing.
    if (ExamDialog* open = ExamDialog::find(stage); open && (verdict == kRight || verdict == kWrong))
        open->PlayResultEffect(verdict == kRight);
    // During an exam our own clock goes on.
    if (m_state != State::answering || m_stage != stage || !m_timeLeft.isRunning())
        m_timeLeft.start(record.lefttime);
    ExamDialog& dialog = ExamDialog::open(stage);
    m_stage = stage;
    // Set for the last message as well; finish then replaces it.
    m_state = State::answering;
    m_isAnswered = false;
    return dialog;
}

void CKeJuManager::takeGains(const npc::KeJuBean& record)
{
    m_sheet.experienceGained = record.exp;
    m_sheet.scoreGained = record.wencai;
    m_sheet.totalScore = record.totalscore;
}

void CKeJuManager::ask(ExamDialog& dialog, const npc::KeJuBean& record)
{
    m_sheet.questionNumber = record.questionnum;
    m_sheet.rightAnswers = record.rightnum;
    dialog.ShowQuest(m_sheet);
    dialog.RefreshTimeLeft(m_timeLeft.wholeSeconds());
}

void CKeJuManager::finish(ExamDialog& dialog)
{
    m_state = State::finished;
    // Starting with 0 stops the clock, so Run no longer writes over the 0 that ShowResult puts
    // there.
    m_timeLeft.start(0);
    dialog.ShowResult(m_sheet);
}

void CKeJuManager::Run(int, int delta)
{
    ExamDialog* dialog = ExamDialog::find(m_stage);
    if (dialog && m_stage == exam::kPalace && m_state == State::answering)
        runPalaceClocks(*dialog, delta);
    // advance stands first because && stops at a false left side: the other way round, the clock
    // would stand still while no dialog is open.
    if (m_timeLeft.advance(delta) != CountDown::Step::none && dialog)
        dialog->RefreshTimeLeft(m_timeLeft.wholeSeconds());
}

void CKeJuManager::runPalaceClocks(ExamDialog& dialog, int delta)
{
    const CountDown::Step step = m_questionTime.advance(delta);
    // If the player has already answered, SendAnswer drops this one.
    if (step == CountDown::Step::ended)
        SendAnswer(kNoAnswer, exam::kPalace);
    if (step == CountDown::Step::newSecond) {
        m_sheet.questionSeconds = m_questionTime.wholeSeconds();
        dialog.RefreshFigure(m_sheet, &exam::Sheet::questionSeconds);
    }
    m_usedTime += delta;
    // exchange stores the new seconds and returns the old, so the figure is written only when they
    // differ: going from 61,990 to 62,006 milliseconds turns 61 into 62.
    if (const int seconds = static_cast<int>(m_usedTime / 1000); std::exchange(m_sheet.usedSeconds, seconds) != seconds)
        dialog.RefreshFigure(m_sheet, &exam::Sheet::usedSeconds);
}
