#pragma once

#include "base/singleton.h"

#include <string>

/// Dialogs use further numbers of their own.
enum eGameCursorType : int {
    eCursorNormal = 1,
    eCursorTalk = 6,
    eCursorPickup = 8,
    eCursorBattleNormal = 9,
    eCursorBattleAttack = 10,
    eCursorBattleSkill = 11,
    eCursorBattleCatch = 12,
    eCursorBattleProtect = 13,
    eCursorBattleItem = 14,
    eCursorChooseTarget = 16,
    eCursorSpecialMode = 24,
};

enum enumCursorState : int {
    eCursorStateNull = 0,
    eCursorStateSkill = 5,
    eCursorStateItem = 9,
    eCursorStateDart = 10,
    eCursorStateBattleCommand = 13,
    eCursorStateDragonItemCard = 14,
};

/// The game's cursor, and what a touch on the scene means now.
class CGameOperateState : public CSingleton<CGameOperateState> {
public:
    void ChangeGameCursorType(eGameCursorType type, bool = false) { m_cursor = type; }
    /// `data` is not owned.
    void ChangeGameCursorWithUserDate(eGameCursorType type, void* data);
    void ChangeCursorToDragonItemCard(int item);
    void ChangeCursorToBattleCommand(const std::wstring& text);
    /// The states that wait for a target hide the game's controls.
    void SetOperateState(enumCursorState state);

    /// To the battle's while one is on.
    void ResetCursor();
    void ResetBattleCursor();
    /// There are no cursor pictures on a touch screen.
    bool RegisterCursor() { return false; }

    eGameCursorType GetGameCursorType() const { return m_cursor; }
    enumCursorState GetOperateState() const { return m_state; }
    bool IsBattleOperateState() const;
    void* GetUserData() const { return m_userData; }
    const std::wstring& GetBattleCommand() const { return m_battleCommand; }
    /// The skill that waits for its target.
    int GetPendingSkill() const { return m_pendingSkill; }
    void SetPendingSkill(int skill) { m_pendingSkill = skill; }
    int GetDragonItemCard() const { return m_dragonItemCard; }

private:
    void reset(eGameCursorType cursor);

    eGameCursorType m_cursor = eCursorNormal;
    enumCursorState m_state = eCursorStateNull;
    void* m_userData = nullptr;
    std::wstring m_battleCommand;
    int m_dragonItemCard = 0;
    int m_pendingSkill = 0;
};

inline base::Maybe<CGameOperateState> GetGameOperateState()
{
    return CGameOperateState::GetInstance();
}
