#pragma once

#include "game/activities/exam/exam_manager.h"
#include "ui/framework/dialog.h"

namespace exam {
struct Form;
enum Page { kStartPage = 1, kQuestionPage = 2, kResultPage = 4 };
} // namespace exam

/// The start page, question page and result page of one stage. Its windows stand in a table of exam_dialogs.cpp.
class ExamDialog : public CDialog {
public:
    /// Null while it is closed, or for no stage.
    static ExamDialog* find(int stage);
    static ExamDialog& open(exam::Stage stage);

    void OnCreate() override;
    void OnClose() override;
    void DestroyDialog() override;

    void ShowStart(const exam::Sheet& sheet);
    void ShowQuest(const exam::Sheet& sheet);
    void ShowResult(const exam::Sheet& sheet);
    void RefreshFigure(const exam::Sheet& sheet, int exam::Sheet::*figure);
    void RefreshTimeLeft(int seconds);
    void PlayResultEffect(bool right);

protected:
    explicit ExamDialog(exam::Stage stage);
    virtual void showPage(exam::Page page, const exam::Sheet& sheet);

private:
    std::string named(const char* window) const;
    /// Of this stage's exam. The results of another may still be open beside it.
    exam::State state() const;
    /// However the dialog ends.
    void letPlayerGo();
    void HandleCloseBtnClick() override;
    void HandleExitConfirm();
    void HandleAnswerClicked(int place);
    void OnWenCaiChange();

    const exam::Stage m_stage;
    const exam::Form& m_form;
    Child<> m_questionPage{this, named("main")};
    Child<> m_resultPage{this, named("main111")};
    Child<> m_question{this, named("main/question")};
    Children<CEGUI::PushButton, exam::kMostOptions> m_answers{
        this, named("main/answer"), 1, CEGUI::PushButton::EventClicked, &ExamDialog::HandleAnswerClicked};
    Children<gui::Window, exam::kMostOptions> m_answerTexts{this, named("main/answer/text"), 1};
    Child<> m_timeLeft{this, named("info/num2")};
    Child<> m_ownedScore{this, named("main111/wencai/num")};
    Child<> m_verdictAnchor{this, named("main/effect")};
    Button m_exchange;
    std::optional<Child<>> m_startPage;
    std::optional<Button> m_start;
    std::deque<Child<>> m_figures; ///< in the order of the form's
    gui::String m_usualTimeColours;
};

/// The county's exam: what an answer earns floats up at once.
class CXiangExamDlg : public CSingletonDialog<CXiangExamDlg, ExamDialog> {
public:
    CXiangExamDlg() : CSingletonDialog(exam::kCounty) {}
    void OnCreate() override;
    void addExpAndWencai(int64_t experience, int64_t score);

private:
    Child<> m_scoreAnchor{this, "Examine1/left/effect1"};
    Child<> m_experienceAnchor{this, "Examine1/left/effect2"};
};

/// The capital's exam: four papers.
class CHuiExamDlg : public CSingletonDialog<CHuiExamDlg, ExamDialog> {
public:
    CHuiExamDlg() : CSingletonDialog(exam::kCapital) {}
    void OnCreate() override;

private:
    void showPage(exam::Page page, const exam::Sheet& sheet) override;
    /// 0 before the first.
    void ChangePaper(int paper);

    Children<gui::Window, exam::kPapers> m_cards{this, "Examine2/left/card", 1};
    Children<gui::Window, exam::kPapers> m_cardScores{this, "Examine2/left/card#/num", 1};
    Child<> m_paperName{this, "Examine2/now/name"};
    Child<> m_verdict{this, "Examine2/main1/info11/num2"};
};

/// The palace's exam: each question has its own time.
class CDianExamDlg : public CSingletonDialog<CDianExamDlg, ExamDialog> {
public:
    CDianExamDlg() : CSingletonDialog(exam::kPalace) {}
};
