/*
 * Fills two grids of companion portraits and acts on a tap in them. In the catalogue a tap moves
 * the highlight, shows the companion's portrait, name and kind, and asks the server for its task;
 * the text of that task comes in later through ShowTaskIntro. In the list of owned companions a
 * tap closes the list and hands the id to the study dialog.
 */
#include "game/activities/companions/companion_lists.h"

#include "app/session/send.h"
#include "config/npc.h"
#include "game/activities/companions/companion_data.h"
#include "game/activities/companions/study_dialog.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "gui/text/strings.h"
#include "protocol/xiake.h"

using companions::Portrait;

CDaXiaLuDlg::CDaXiaLuDlg()
    : CSingletonDialog("QuackDirecter.layout", CENTRED),
      m_grid({.name = "QuackMember", .columns = 3, .rowHeight = 180, .portrait = Portrait::ofModel, .hasMarks = true},
             callback([this](int id, gui::Window& icon, const auto&) { handleTap(id, icon); }))
{
}

void CDaXiaLuDlg::OnCreate()
{
    m_task->setReadOnly(true);
    m_secondInfo->hide();
    m_recruit->hide();
    m_pane->setHorizontalScrollPosition(0);
    RefreshXiakeList();
}

void CDaXiaLuDlg::RefreshXiakeList()
{
    std::vector<int> ids;
    kestal::gsp::npc::GetCXiakexinxiTableInstance().getAllID(ids);
    m_grid.fill(*m_pane, ids);
    // front() of an empty vector is undefined, so an empty table leaves the details as they are.
    if (!ids.empty())
        RefreshXiake(ids.front());
}

void CDaXiaLuDlg::RefreshXiake(int id)
{
    companions::show(id, Portrait::ofModel, *m_portrait, *m_name);
    ui::setText(*m_kind, gui::fromWide(kestal::gsp::npc::GetCXiakexinxiTableInstance().getRecorder(id).kinddes));
    Send(kestal::gsp::xiake::CReqXiakeSWTask(id));
}

void CDaXiaLuDlg::ShowTaskIntro(const std::wstring& markup)
{
    // What follows appends, so the previous companion's text has to go first.
    m_task->Clear();
    // U+3000 is the full-width space, which indents the first line. It goes in as plain text, the
    // markup after it is parsed.
    m_task->AppendText(gui::fromWide(L"\u3000"));
    m_task->AppendParseText(gui::fromWide(markup));
    m_task->Refresh();
    m_task->HandleTop();
}

void CDaXiaLuDlg::handleTap(int id, gui::Window& icon)
{
    ui::moveTo(*m_highlight, icon.getPixelPosition());
    RefreshXiake(id);
}

void CDaXiaLuDlg::HandleVisitBtnClick()
{
    // The button's window id is the id of the NPC to visit. If the table has no record for it, the
    // press does nothing.
    const auto& host = kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(static_cast<int>(m_visit->getID()));
    if (host.id != XMLCONFIG::kNoId)
        GetMainCharacter()->FlyToPos(host.mapid, host.xPos, host.yPos, host.id);
}

void CDaXiaLuDlg::HandleRecruitBtnClick()
{
    Send(kestal::gsp::xiake::CRecruitXiake(static_cast<int>(m_recruit->getID())));
}

CMyRiverLakeDlg::CMyRiverLakeDlg()
    : CSingletonDialog("QuackMemberList.layout"),
      m_grid({.name = "QuackMemberSortList", .columns = 6, .rowHeight = 170, .portrait = Portrait::own},
             callback([this](int id, const auto&...) { handleTap(id); }))
{
}

void CMyRiverLakeDlg::OnCreate()
{
    RefreshXiakeList(GetXiaKeDataManager()->GetXiakeList());
}

void CMyRiverLakeDlg::handleTap(int id)
{
    // The id is a copy and no member is touched after OnClose, so the order is sound even if
    // closing ends this dialog.
    OnClose();
    CDaxiaStudyDlg::GetSingletonDialogAndShowIt()->SetXiake(id);
}
