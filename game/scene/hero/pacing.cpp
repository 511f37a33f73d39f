/*
 * Lets the character walk to and fro between two points. While m_readyToPace is set, the next walk
 * becomes the first stretch: MoveTo stores its beginning in m_pacingEnd, and notePacingWalk then
 * switches to ePacingMove. On arrival RunPacingEvent walks to m_pacingEnd, and MoveTo puts the end
 * just left in its place. A walk through ActiveMoveTo without that flag ends the pacing.
 */
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/social/chat/chat.h"

namespace {

constexpr int kChooseStretchTip = 141457;
constexpr int kStretchTooShortTip = 141458;
constexpr int kPacingBeginsTip = 141459;
constexpr int kPacingEndsTip = 141460;
constexpr int kPacingEffect = 10159;

constexpr float kShortestStretch = 100;
constexpr int kRandomStretchCells = 16;
constexpr int kRandomStretchTries = 16;

} // namespace

void CMainCharacter::SetMoveState(enumMoveState state)
{
    showEffect(m_pacingEffect, kPacingEffect, state == ePacingMove);
    if (state == ePacingMove) {
        RemoveAutoWalkingEffect();
        if (m_moveState != eNormalMove)
            return;
        ClearReadyToPacing();
    } else if (state == eNormalMove) {
        if (m_moveState == eFollowMove)
            StopMove();
        if (m_moveState == ePacingMove || m_readyToPace)
            ChatTip(kPacingEndsTip);
        ClearReadyToPacing();
        m_pacingEnd = game::kNowhere;
    }
    m_moveState = state;
    CallScriptFunction("BattleAutoDlg.CRefreshButtonImage");
}

void CMainCharacter::SetRandomPacing()
{
    for (int tries = 0; tries < kRandomStretchTries && !isLed(); ++tries) {
        const CPOINT end = CGameScene::GetNearByPos(this, kRandomStretchCells);
        // An end less than a cell away costs a try; the first one further off is walked to, and no
        // other is tried if that walk fails.
        if (Lorivane::distance(end, GetLogicLocation()) < game::kCell)
            continue;
        m_readyToPace = true;
        ActiveMoveTo(end);
        // Else the player's next walk would be taken for the stretch.
        return ClearReadyToPacing();
    }
}

void CMainCharacter::ReadyToPacing()
{
    ChatTip(kChooseStretchTip);
    m_readyToPace = true;
    GetGameOperateState()->SetOperateState(eCursorStateNull);
    GetGameOperateState()->ChangeGameCursorType(eCursorSpecialMode);
}

void CMainCharacter::ClearReadyToPacing()
{
    m_readyToPace = false;
    if (GetGameOperateState()->GetGameCursorType() == eCursorSpecialMode)
        GetGameOperateState()->ResetCursor();
}

void CMainCharacter::notePacingWalk()
{
    if (!m_readyToPace)
        return StopPacingMove();
    // At exactly 100 units the stretch still counts as too short. The flag stays set here, so the
    // player can choose again with the next touch.
    if (Lorivane::distance(m_lastBeginning, m_lastTarget) <= kShortestStretch)
        return ChatTip(kStretchTooShortTip);
    SetMoveState(ePacingMove);
    ChatTip(kPacingBeginsTip);
}

void CMainCharacter::RunPacingEvent()
{
    if (m_moveState == ePacingMove && m_pacingEnd != game::kNowhere)
        MoveTo(m_pacingEnd, true);
}

void CMainCharacter::StopPacingMove()
{
    // The check spares a follower: SetMoveState(eNormalMove) would stop the walk that ActiveMoveTo
    // has just begun.
    if (m_moveState == ePacingMove)
        SetMoveState(eNormalMove);
}
