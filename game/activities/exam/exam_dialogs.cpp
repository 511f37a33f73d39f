/*
 * Draws the three exams from one shared dialog class and a table of what their layouts name
 * differently. The manager keeps a Sheet with all values and passes it to ShowStart, ShowQuest or
 * ShowResult; showPage then makes one page visible and writes the numbers that belong to it.
 * Presses go the other way, to the manager, which talks to the server. The dialogs keep no exam
 * state of their own: they ask the manager, and tell it when they close so that the player is
 * freed.
 */
#include "game/activities/exam/exam_dialogs.h"

#include "app/script/calls.h"
#include "gui/text/strings.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"
#include "ui/tips/tips.h"

#include <span>

using exam::Page, exam::Sheet;
using enum exam::Page;

namespace exam {

/// A number on the screen, and the pages whose showing writes it.
struct Figure {
    const char* window;
    // A pointer to member: the table picks the field, and showPage reads it from whichever sheet
    // it is given.
    int Sheet::*value;
    // Page values joined by |, tested with & against the page that is shown.
    int pages;
};

/// What the stages' layouts name differently, below "Examine<stage>/".
struct Form {
    const char* exchangeButton;
    // Null, like startButton, for a stage without a start page.
    const char* startPage;
    const char* startButton;
    // Refers to the constexpr arrays below, which live as long as the program.
    std::span<const Figure> figures;
};

} // namespace exam

namespace {

// The pages are the bits 1, 2 and 4, so kAlways is 7.
constexpr int kAtEnd = kResultPage, kAlways = kStartPage | kQuestionPage | kAtEnd;

constexpr exam::Figure kCountyFigures[] = {
    {"info/num", &Sheet::questionNumber, kAlways},      {"info/num1", &Sheet::rightAnswers, kAlways},
    {"historymun/num", &Sheet::recordScore, kAlways},   {"left/num", &Sheet::scoreGained, kAlways},
    {"left/num1", &Sheet::experienceGained, kAlways},   {"left/num2", &Sheet::totalScore, kAlways},
    {"main1/info11/num1", &Sheet::scoreGained, kAtEnd}, {"main1/info11/num", &Sheet::experienceGained, kAtEnd},
};
constexpr exam::Figure kCapitalFigures[] = {
    {"info/num", &Sheet::questionNumber, kAlways},
    {"info/num1", &Sheet::rightAnswers, kAlways},
    {"main1/info11/num1", &Sheet::scoreGained, kAtEnd},
    {"main1/info11/num0", &Sheet::experienceGained, kAtEnd},
};
// "info/second" is written by showPage at the end only. While a question runs, RefreshFigure keeps
// it up to date, as that ignores the pages.
constexpr exam::Figure kPalaceFigures[] = {
    {"info/num", &Sheet::questionNumber, kAlways},      {"historymun/num", &Sheet::usedSeconds, kAlways},
    {"historymun/num1", &Sheet::rightAnswers, kAlways}, {"historymun/num2", &Sheet::recordTime, kAlways},
    {"historymun/num3", &Sheet::recordScore, kAlways},  {"info/second", &Sheet::questionSeconds, kAtEnd},
    {"main1/info11/num1", &Sheet::scoreGained, kAtEnd}, {"main1/info11/num", &Sheet::experienceGained, kAtEnd},
};
// Indexed by stage - 1, so the rows must stay in the order county, capital, palace.
constexpr exam::Form kForms[] = {
    {"main1/start11", nullptr, nullptr, kCountyFigures},
    {"main1/goto", "main11", "main1/start1", kCapitalFigures},
    {"main1/start11", "main1", "main1/start", kPalaceFigures},
};

constexpr int kReallyGiveUp = 140443, kReallyLeavePalace = 140446;
constexpr int kFirstPaperName = 2947;
constexpr int kRightEffect = 10244, kWrongEffect = 10245;
// Ten digit effects go before each sign: 10340 to 10349 for experience, 10318 to 10327 for the
// score.
constexpr int kExperienceSign = 10350, kScoreSign = 10328;
constexpr int kDigitPitch = 15;
constexpr int kHurrySeconds = 60;

void showNumber(gui::Window& window, int number)
{
    ui::setText(window, std::to_string(number));
}

/// The effects of the digits 0 to 9 stand right before that of their sign.
void PlayNumEffect(int64_t value, int signEffect, gui::Window& anchor)
{
    // Nothing gained, nothing to float. The loop below also needs a positive value, since it takes
    // digits off until 0 is left.
    if (value <= 0)
        return;
    const gui::Sizef size = anchor.getPixelSize();
    const auto play = [&](int effect, int fromCentre) {
        const Lorivane::CPOINT offset(static_cast<int>(size.d_width / 2) + fromCentre,
                                      static_cast<int>(size.d_height / 2));
        ui::playEffect(anchor, effect, {.offset = offset});
    };
    // For 250 that is 15 * (3 + 1) / 2 = 30: the sign goes 30 left of the centre, and the digits
    // 0, 5 and 2 go to 30, 15 and 0.
    const int half = kDigitPitch * static_cast<int>(std::to_string(value).size() + 1) / 2;
    play(signEffect, -half);
    // The digits come off from the lowest, hence from right to left. With the sign 10350 the digit
    // 5 plays effect 10345.
    for (int x = half; value > 0; value /= 10, x -= kDigitPitch)
        play(signEffect - 10 + static_cast<int>(value % 10), x);
}

} // namespace

ExamDialog* ExamDialog::find(int stage)
{
    // Looks up a dialog without opening it, so it can be asked on every frame.
    switch (stage) {
    case exam::kCounty: return CXiangExamDlg::GetSingleton();
    case exam::kCapital: return CHuiExamDlg::GetSingleton();
    case exam::kPalace: return CDianExamDlg::GetSingleton();
    default: return nullptr;
    }
}

ExamDialog& ExamDialog::open(exam::Stage stage)
{
    if (stage == exam::kCounty)
        return *CXiangExamDlg::GetSingletonDialogAndShowIt();
    if (stage == exam::kCapital)
        return *CHuiExamDlg::GetSingletonDialogAndShowIt();
    // Any stage but the first two ends up here, so a number from a message has to be checked
    // before it is cast to Stage.
    return *CDianExamDlg::GetSingletonDialogAndShowIt();
}

// Members are built in the order of their declaration, and named() reads m_stage. m_stage and
// m_form must therefore stay declared ahead of all the windows; the base class gets the parameter,
// as m_stage isn't set yet.
ExamDialog::ExamDialog(exam::Stage stage)
    : CDialog(ui::numberedName("examine#.layout", stage), CLOSE_BEFORE_BATTLE | CENTRED), m_stage(stage),
      m_form(kForms[stage - 1]), m_exchange(this, named(m_form.exchangeButton), [] { GetKeJuManager()->openStore(); })
{
    if (m_form.startPage) {
        m_startPage.emplace(this, named(m_form.startPage));
        m_start.emplace(this, named(m_form.startButton), [] { GetKeJuManager()->ApplyKeju(2, 1); });
    }
    // Same order as the form's figures, because showPage and RefreshFigure use one index for both.
    for (const exam::Figure& figure : m_form.figures)
        m_figures.emplace_back(this, named(figure.window));
}

std::string ExamDialog::named(const char* window) const
{
    // For stage 2, "main" becomes "Examine2/main".
    return ui::numberedName("Examine#/", m_stage) + window;
}

void ExamDialog::OnCreate()
{
    // Silently: an invitation that is cancelled gives the exam up.
    GetMessageManager()->CloseMessageBoxByType(eMessageKeju, false);
    for (const Child<>& figure : m_figures)
        showNumber(*figure, 0);
    showNumber(*m_timeLeft, 0);
    showNumber(*m_ownedScore, 0);
    // Kept so that RefreshTimeLeft can turn the red of the last minute back.
    m_usualTimeColours = m_timeLeft->getProperty("TextColours");
    listen(GetKeJuManager()->EventWencaiChange, &ExamDialog::OnWenCaiChange);
}

exam::State ExamDialog::state() const
{
    // The manager may be gone while a dialog still closes. An exam of another stage counts as idle
    // here.
    const auto manager = GetKeJuManager();
    return manager && manager->GetStage() == m_stage ? manager->GetState() : exam::State::idle;
}

void ExamDialog::letPlayerGo()
{
    // Closing the old results of one stage must not free the player from the exam of another,
    // which state() sees to.
    if (state() != exam::State::idle)
        GetKeJuManager()->OnDialogClosed();
}

void ExamDialog::OnClose()
{
    letPlayerGo();
    CDialog::OnClose();
}

void ExamDialog::DestroyDialog()
{
    letPlayerGo();
    CDialog::DestroyDialog();
}

void ExamDialog::HandleCloseBtnClick()
{
    // Leaving costs the exam while questions run, and in the palace already on the start page, so
    // both are confirmed. Elsewhere the dialog just closes.
    const exam::State state = this->state();
    if (state == exam::State::answering)
        Ask(this, eConfirmKeJuGiveUp, TipText(kReallyGiveUp), &ExamDialog::HandleExitConfirm);
    else if (state == exam::State::ready && m_stage == exam::kPalace)
        Ask(this, eConfirmKeJuGiveUp, TipText(kReallyLeavePalace), &ExamDialog::HandleExitConfirm);
    else
        OnClose();
}

void ExamDialog::HandleExitConfirm()
{
    // This sets the state to finished, not idle, so OnClose still reports the closing to the
    // manager.
    GetKeJuManager()->SendConfirm(m_stage, CKeJuManager::kGiveUp);
    OnClose();
}

void ExamDialog::HandleAnswerClicked(int place)
{
    // The place says nothing about the answer, since the options are shuffled. ShowQuest has put
    // the option's own number into the button's id.
    GetKeJuManager()->SendAnswer(static_cast<int>(m_answers[place]->getID()), m_stage);
}

void ExamDialog::OnWenCaiChange()
{
    showNumber(*m_ownedScore, GetKeJuManager()->getTotalWenCai());
}

void ExamDialog::showPage(Page page, const Sheet& sheet)
{
    if (m_startPage)
        (*m_startPage)->setVisible(page == kStartPage);
    m_questionPage->setVisible(page == kQuestionPage);
    m_resultPage->setVisible(page == kResultPage);
    for (size_t index = 0; index < m_figures.size(); ++index)
        if (const exam::Figure& figure = m_form.figures[index]; figure.pages & page)
            showNumber(*m_figures[index], sheet.*figure.value);
}

void ExamDialog::ShowStart(const Sheet& sheet)
{
    showPage(kStartPage, sheet);
}

void ExamDialog::ShowQuest(const Sheet& sheet)
{
    showPage(kQuestionPage, sheet);
    ui::setText(*m_question, gui::fromWide(sheet.question));
    for (int place = 0; place < exam::kMostOptions; ++place) {
        // A question may have fewer options than there are buttons; the spare ones are hidden and
        // lose their old id and text.
        const bool isOffered = place < std::ssize(sheet.options);
        m_answers[place]->setVisible(isOffered);
        m_answers[place]->setID(isOffered ? sheet.options[place].number : 0);
        ui::setText(*m_answerTexts[place], isOffered ? gui::fromWide(sheet.options[place].text) : "");
    }
}

void ExamDialog::ShowResult(const Sheet& sheet)
{
    showPage(kResultPage, sheet);
    // Taken from the sheet, without waiting for the event of a changed score.
    showNumber(*m_ownedScore, sheet.totalScore);
    showNumber(*m_timeLeft, 0);
}

void ExamDialog::RefreshFigure(const Sheet& sheet, int Sheet::*figure)
{
    // The figure's pages don't matter here. One field may stand in several windows, so the search
    // goes on after a match.
    for (size_t index = 0; index < m_figures.size(); ++index)
        if (m_form.figures[index].value == figure)
            showNumber(*m_figures[index], sheet.*figure);
}

void ExamDialog::RefreshTimeLeft(int seconds)
{
    ui::setText(*m_timeLeft, gui::fromWide(exam::timeText(seconds)));
    // 59 seconds are red, 60 are not. If no usual colours were read there would be nothing to go
    // back to, so the colour is left alone.
    if (!m_usualTimeColours.empty())
        m_timeLeft->setProperty("TextColours", seconds < kHurrySeconds ? "FFFF0000" : m_usualTimeColours);
}

void ExamDialog::PlayResultEffect(bool right)
{
    ui::playEffect(*m_verdictAnchor, right ? kRightEffect : kWrongEffect);
}

void CXiangExamDlg::OnCreate()
{
    ExamDialog::OnCreate();
    RunScriptString("require \"ui.battleautodlg\".StopAutoBattle()");
}

void CXiangExamDlg::addExpAndWencai(int64_t experience, int64_t score)
{
    PlayNumEffect(experience, kExperienceSign, *m_experienceAnchor);
    PlayNumEffect(score, kScoreSign, *m_scoreAnchor);
}

void CHuiExamDlg::OnCreate()
{
    ExamDialog::OnCreate();
    // Paper 0 matches no card, so all of them look disabled and the name is empty.
    ChangePaper(0);
}

void CHuiExamDlg::showPage(Page page, const Sheet& sheet)
{
    ExamDialog::showPage(page, sheet);
    for (int index = 0; index < exam::kPapers; ++index)
        showNumber(*m_cardScores[index], sheet.paperScores[index]);
    // On the result page the cards stay as the last question left them.
    if (page == kResultPage)
        ui::setText(*m_verdict, gui::fromWide(sheet.verdict));
    else
        ChangePaper(sheet.paper);
}

void CHuiExamDlg::ChangePaper(int paper)
{
    if (paper < 0 || paper > exam::kPapers)
        return;
    // With paper 3, cards 1 and 2 are finished, 3 is chosen and 4 is disabled.
    for (int number = 1; number <= exam::kPapers; ++number)
        m_cards[number - 1]->setProperty("Image", number < paper    ? "set:MainControl1 image:examfinish"
                                                  : number == paper ? "set:MainControl1 image:examchoose"
                                                                    : "set:MainControl1 image:examdisable");
    // The names have consecutive ids: paper 1 is 2947, paper 3 is 2949.
    ui::setText(*m_paperName, paper == 0 ? "" : gui::fromWide(StringText(kFirstPaperName + paper - 1)));
}
