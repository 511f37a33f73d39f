/*
 * Shows a glowing button that fits the dream status and sends the matching request when it is
 * pressed. RefreshBtnState drives the dialog: it closes it or picks the button. Leaving is
 * confirmed first, while returning is sent at once.
 */
#include "game/npc/talk/dream_dialog.h"

#include "app/session/send.h"
#include "game/social/team/team.h"
#include "gui/window/window_extras.h"
#include "protocol/task.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/effects/ui_effects.h"
#include "ui/tips/tips.h"

namespace {

enum DreamStatus { kNoDream = 1, kDreaming, kSteppedOut };

constexpr int kExitGlow = 10192, kReturnGlow = 10191;
constexpr int kReallyWakeString = 1628;

} // namespace

void CDreamSceneDlgDlg::OnCreate()
{
    gui::of(GetWindow()).d_rightButtonCloseEnabled = false;
    gui::of(GetWindow()).SetHandleDragMove(false);
    ui::playEffect(*m_exitGlow, kExitGlow, {.loops = true});
    ui::playEffect(*m_returnGlow, kReturnGlow, {.loops = true});
}

void CDreamSceneDlgDlg::OnClose()
{
    // Questions still open are closed along with the dialog, so that they don't stay behind
    // without it.
    GetMessageManager()->CloseConfirmBox(eConfirmExitDream, false);
    GetMessageManager()->CloseConfirmBox(eConfirmReturnDream, false);
    CSingletonDialog::OnClose();
}

void CDreamSceneDlgDlg::RefreshBtnState(int status)
{
    if (status == kNoDream)
        return OnClose();
    // In a team the way back is the leader's: a member who has stepped out sees neither button,
    // while a player without a team may return alone.
    const bool mayReturn = status == kSteppedOut && (!isOnTeam() || isTeamLeader());
    m_exit->setVisible(status == kDreaming);
    m_exitGlow->setVisible(status == kDreaming);
    m_return->setVisible(mayReturn);
    m_returnGlow->setVisible(mayReturn);
}

void CDreamSceneDlgDlg::HandleExitBtnClick()
{
    Ask(this, eConfirmExitDream, StringText(kReallyWakeString), [] { Send(kestal::gsp::task::CAbsentDreamland()); });
}

void CDreamSceneDlgDlg::HandleReturnBtnClick()
{
    Send(kestal::gsp::task::CReturnDreamland());
}
