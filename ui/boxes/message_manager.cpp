/*
 * Closes or hides boxes when a battle, the map or the team changes, and can swap the singleton so
 * that new questions get a manager of their own.
 */
#include "ui/boxes/message_manager.h"

#include "ui/boxes/message_button_list.h"

CMessageManager::~CMessageManager()
{
    cancelAllMessageBoxes();
    CloseConfirmBox(eConfirmSelectNetType, false);
    CloseAllConfirmBox();
}

std::shared_ptr<void> CMessageManager::SetAside()
{
    const auto end = [](CMessageManager* former) {
        // RemoveInstance works on m_pInstance, so the former manager must stand there while it
        // ends; otherwise the newer one would be removed. The newer one is put back afterwards.
        CMessageManager* const next = std::exchange(m_pInstance, former);
        base::survive([] { RemoveInstance(); }); // nothing may leave the end of a shared pointer
        m_pInstance = next;
    };
    return {std::exchange(m_pInstance, nullptr), end};
}

void CMessageManager::OnBattleBegin()
{
    OnMapChange();
    for (const eConfirmType type : {eConfirmExitDream, eConfirmReturnDream, eConfirmResetPoint, eConfirmSaveAntique})
        CloseConfirmBox(type, true);
    // OnBattleEnd makes the strip again if boxes still wait.
    CMessageButtonListDlg::OnExit();
}

void CMessageManager::OnBattleEnd()
{
    CMessageButtonListDlg::Follow(GetMessageList());
}

void CMessageManager::OnMapChange()
{
    HideCurrentMessageBox();
    CloseMessageBoxByType(eMessageTrade, false);
}

void CMessageManager::OnAbsentTeamAndBeTeamLeader()
{
    CloseMessageBoxByType(eMessagePK, true);
    CloseMessageBoxByType(eMessageTeam, false);
}
