#pragma once

#include "game/activities/companions/companion_data.h"
#include "game/activities/companions/companion_tabs.h"

/// One companion's attributes. From the arrival of a practice's result until it is kept or dropped, they show what it
/// would make of them.
class CDaxiaStudyDlg : public CSingletonDialog<CDaxiaStudyDlg, CompanionScreen> {
public:
    CDaxiaStudyDlg();
    void OnCreate() override;

    void SetXiake(int id);
    int GetXiake() const { return m_shown; }
    /// 1 to 5; 0 until one is chosen.
    int GetPracticeType() const { return m_practiceType; }

    // Both ignore a companion that isn't shown.
    void RefreshXiake(int id);
    /// Its practice has a result.
    void RefreshXiakeXiuxing(int id);

private:
    std::string named(const char* window) const { return std::string("QuackDirecterInfomation/") + window; }
    void showPractice(bool shown);
    void HandleSelectXXType(int index);
    void HandleXiuXingBtnClick();
    template <class Request>
    void settlePractice();

    Child<> m_portrait{this, named("Left/Role41")};
    Child<> m_name{this, named("Left/Role/Name41")};
    Child<> m_kind{this, named("Tpye")};
    Child<> m_practicePage{this, named("Right")};
    Child<> m_teachingPage{this, named("Xinfa")};
    Child<> m_practiceTab, m_teachingTab;
    Children<gui::Window, 5> m_types{this, named("Right/Type"), 1, gui::Window::EventMouseClick,
                                     &CDaxiaStudyDlg::HandleSelectXXType};
    Child<> m_firstButtons{this, named("Right/ButtonBack")};
    Child<> m_secondButtons{this, named("Right/ButtonBack1")};
    Child<> m_preview{this, named("Right/See")};
    Button m_practise{this, named("Right/ButtonBack/OK"), &CDaxiaStudyDlg::HandleXiuXingBtnClick};
    Button m_keep, m_drop;
    // In the order of their tables.
    std::deque<Child<>> m_baseTexts, m_detailTexts;

    int m_shown = 0;
    int m_practiceType = 0;
    bool m_isPracticePending = false;
};
