/*
 * Switches between the tavern and the battle order by closing the one and opening the other, and
 * closes the tabs together with a companion screen.
 */
#include "game/activities/companions/companion_tabs.h"

#include "game/activities/companions/battle_order.h"
#include "game/activities/tavern/tavern_dialog.h"

void CDaXiaLuMainframe::OnCreate()
{
    for (const Child<>& tab : m_unused)
        tab->hide();
}

void CDaXiaLuMainframe::HandleDaxialuBtnClick()
{
    CXiaKeJiuGuanDlg::GetSingletonDialogAndShowIt();
    CDaxiaBattleOrderDlg::OnExit();
}

void CDaXiaLuMainframe::HandleZhandoupaixuBtnClick()
{
    CXiaKeJiuGuanDlg::OnExit();
    CDaxiaBattleOrderDlg::GetSingletonDialogAndShowIt();
}

void CompanionScreen::HandleCloseBtnClick()
{
    OnClose();
    CDaXiaLuMainframe::OnExit();
}
