/*
 * Turns the buttons of the character's bar into battle commands. Defence and escape are sent at
 * once, the attack first asks for a target, and the other commands open panels, two of them
 * through scripts. The bar has two states, kept in m_targeting and set by op: the commands, or a
 * lone button that leads back from the choice of a target. That button otherwise serves the
 * automatic battle.
 */
#include "game/battle/dialogs/command_bar.h"

#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "game/battle/dialogs/skill_panel.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"
#include "gui/window/window_extras.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kReallyEscapeText = 1435, kYesText = 2037, kNoText = 2038;

struct ButtonLook {
    const char* normal;
    const char* pushed;
};

constexpr ButtonLook kReturnLook{"set:MainControl3 image:ReturnNormal", "set:MainControl3 image:ReturnPushed"};
constexpr ButtonLook kAutoLook{"set:MainControl image:BattleAutoNormal", "set:MainControl image:BattleAutoPushed"};
constexpr ButtonLook kStopLook{"set:MainControl image:BattleAutostop", "set:MainControl image:BattleAutostopPushed"};

// For commands that need no target; 0 stands in its place.
void sendWithoutTarget(enumBattleOperate operation)
{
    GetBattleManager()->SendBattleCommand(0, operation);
}

} // namespace

CCharacterOperateDlg::CCharacterOperateDlg() : CSingletonDialog("CharacterOperateDlg1.layout", 0) {}

void CCharacterOperateDlg::OnCreate()
{
    gui::of(*GetWindow()).SetHandleDragMove(true);
    // Gives the last button its images and sets m_targeting before the first press.
    op(false);
}

void CCharacterOperateDlg::op(bool targeting)
{
    m_targeting = targeting;
    const bool automatic = GetBattleManager()->IsAutoOperate();
    // Targeting comes first: even while the battle runs automatically, the button then shows the
    // return image. Otherwise it offers to stop or to start the automatic battle.
    const ButtonLook& look = targeting ? kReturnLook : automatic ? kStopLook : kAutoLook;
    m_cancel->setProperty("NormalImage", look.normal);
    m_cancel->setProperty("PushedImage", look.pushed);
    // The cancel button is left out of the list, as it is the way back while targeting.
    for (const Button* command : {&m_skill, &m_rage, &m_defend, &m_summon, &m_catch, &m_escape})
        (*command)->setVisible(!targeting);
}

void CCharacterOperateDlg::InitOperateBtnEnbale()
{
    m_escape->setEnabled(!GetBattleManager()->IsEscapeForbiddenBattle());
}

void CCharacterOperateDlg::HandleSkillBtnClicked()
{
    CBattleSkillPanel::ToggleOpenHide();
}

void CCharacterOperateDlg::HandleNuQiBtnClicked()
{
    CallScriptFunction("NuQiSkillOperateDlg.GetSingletonDialogAndShowIt");
}

void CCharacterOperateDlg::HandleDefenceBtnClicked()
{
    sendWithoutTarget(eDefenceOperate);
}

void CCharacterOperateDlg::HandleBeckonBtnClicked()
{
    CallScriptFunction("BattlePetSummonDlg.getInstanceAndShow");
}

// What the window's name calls a catch is the plain attack, and so the layouts label it.
void CCharacterOperateDlg::HandleCatchBtnClicked()
{
    // Nothing is sent yet: the cursor now waits for a target, and op(true) hides the commands
    // meanwhile.
    GetGameOperateState()->ChangeGameCursorType(eCursorBattleAttack);
    op(true);
}

void CCharacterOperateDlg::HandleEscapeBtnClicked()
{
    // Without the need to confirm, this takes the same path as the box's yes, so escape is sent
    // from one place.
    if (!GetMainRoleDataManager()->IsNeedEscapeConfirm())
        return HandleConfirmEscape();
    // The box goes with the bar.
    Ask(this, eConfirmBattleEscape, StringText(kReallyEscapeText), &CCharacterOperateDlg::HandleConfirmEscape,
        {.yesCaption = StringText(kYesText), .noCaption = StringText(kNoText)});
}

void CCharacterOperateDlg::HandleConfirmEscape()
{
    sendWithoutTarget(eRunawayOperate);
}

void CCharacterOperateDlg::HandleCancelBtnClicked()
{
    // m_targeting must be read before op(false) resets it. The call to op comes last because it
    // asks the manager again whether the battle is automatic, and so picks the image that fits
    // after BeginAutoOperate.
    if (m_targeting)
        GetGameOperateState()->ChangeGameCursorType(eCursorBattleNormal);
    else
        GetBattleManager()->BeginAutoOperate();
    op(false);
}
