#pragma once

#include "game/activities/companions/companion_grid.h"
#include "game/activities/companions/companion_tabs.h"
#include "gui/richtext/rich_editbox.h"

/// The catalogue of all companions. Whom its buttons visit and recruit is their window id, which the scripts set.
class CDaXiaLuDlg : public CSingletonDialog<CDaXiaLuDlg, CompanionScreen> {
public:
    CDaXiaLuDlg();
    void OnCreate() override;

    void RefreshXiakeList();
    /// Shows it, and asks the server for its task.
    void RefreshXiake(int id);
    void ShowTaskIntro(const std::wstring& markup);

private:
    void handleTap(int id, gui::Window& icon);
    void HandleVisitBtnClick();
    void HandleRecruitBtnClick();

    Child<> m_highlight{this, "QuackMember/Light"};
    Child<> m_portrait{this, "QuackDirecter/Left/Role41"};
    Child<> m_name{this, "QuackDirecter/Left/Role/Name41"};
    Child<> m_kind{this, "QuackDirecter/Tpye"};
    Child<gui::RichEditbox> m_task{this, "QuackDirecter/Info/TrackInfo"};
    Child<> m_secondInfo{this, "QuackDirecter/Info1"};
    Button m_visit{this, "QuackDirecter/Go", &CDaXiaLuDlg::HandleVisitBtnClick};
    Button m_recruit{this, "QuackDirecter/OK", &CDaXiaLuDlg::HandleRecruitBtnClick};
    Child<CEGUI::ScrollablePane> m_pane{this, "QuackDirecter/Left/Member"};
    companions::Grid m_grid;
};

/// The companions that the player owns. A press on one leads to its study.
class CMyRiverLakeDlg : public CSingletonDialog<CMyRiverLakeDlg, CompanionScreen> {
public:
    CMyRiverLakeDlg();
    void OnCreate() override;

    void RefreshXiakeList(const std::vector<int>& ids) { m_grid.fill(*m_pane, ids); }

private:
    void handleTap(int id);

    Child<> m_pane{this, "QuackMemberList/Left/Member"};
    companions::Grid m_grid;
};
