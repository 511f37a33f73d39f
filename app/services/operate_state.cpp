/*
 * Keeps the cursor type, the operate state and the data that goes with them, and switches the
 * game's controls through the hooks. SetOperateState can only hide the controls. They are shown
 * again by reset, which both ResetCursor and ResetBattleCursor go through.
 */
#include "app/services/operate_state.h"

#include "app/frame/hooks.h"

namespace {

constexpr int kStateWithControls = 5;
constexpr int kFirstBattleState = 8;
constexpr int kLastBattleState = 12;

} // namespace

void CGameOperateState::ChangeGameCursorWithUserDate(eGameCursorType type, void* data)
{
    m_cursor = type;
    m_userData = data;
}

void CGameOperateState::ChangeCursorToDragonItemCard(int item)
{
    m_cursor = eCursorChooseTarget;
    SetOperateState(eCursorStateDragonItemCard);
    m_dragonItemCard = item;
}

void CGameOperateState::ChangeCursorToBattleCommand(const std::wstring& text)
{
    m_cursor = eCursorChooseTarget;
    SetOperateState(eCursorStateBattleCommand);
    m_battleCommand = text;
}

void CGameOperateState::SetOperateState(enumCursorState state)
{
    m_state = state;
    // States 1 to 13 except 5 hide the controls; 0, 5 and 14 leave them as they are.
    if (state > eCursorStateNull && state <= eCursorStateBattleCommand && state != kStateWithControls)
        app::hooks().setGameUiVisible(false);
}

void CGameOperateState::ResetCursor()
{
    m_dragonItemCard = 0;
    m_pendingSkill = 0;
    reset(eCursorNormal);
    // Must follow reset, which has just set the normal cursor; a running battle wins over the
    // special mode.
    if (app::hooks().isBattleRunning())
        m_cursor = eCursorBattleNormal;
    else if (app::hooks().isMainCharacterInSpecialMode())
        m_cursor = eCursorSpecialMode;
}

void CGameOperateState::ResetBattleCursor()
{
    // Unlike ResetCursor, this keeps the pending skill and the item card.
    reset(eCursorBattleNormal);
}

void CGameOperateState::reset(eGameCursorType cursor)
{
    // Tested before m_state is cleared below, or the command's text would be kept.
    if (m_state == eCursorStateBattleCommand)
        m_battleCommand.clear();
    m_cursor = cursor;
    m_state = eCursorStateNull;
    m_userData = nullptr;
    app::hooks().setGameUiVisible(true);
}

bool CGameOperateState::IsBattleOperateState() const
{
    return m_state >= kFirstBattleState && m_state <= kLastBattleState;
}
