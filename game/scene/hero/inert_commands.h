#pragma once

namespace game {

/// What scripts and other features may ask of the main character, which has no leaps of its own will, no weather, no
/// kite and no peacock. A part of `CMainCharacter`.
struct InertHeroCommands {
    void SetLButtonDown() {}

    bool IsGeneralJump() const { return false; }
    bool CanActiveJumpTo() const { return false; }
    void JumpForward() {}
    void ActiveJumpTo() {}
    void AfterJump() {}
    void SendJumpStopMessage() {}

    void OpenSandEffect() {}
    void TryCloseSandEffect() {}
    void OpenWeatherEffect() {}
    void TryCloseWeatherEffect() {}

    bool IsPeacockMoving() const { return false; }
    void AddMarryPeacock() {}
    void ClientAddMarryPeacock() {}
    void SavePeacockLocation() {}
    void ClearPeacock() {}

    void PlayRoleAction() {}
    void RequestChangeColorTemplate() {}
    void HandleCloseSpecialNpc() {}
    void AddPacingWithAvoidCreepBuffTips() {}

    bool GivenCursorOperate() { return false; }
    bool TradeCursorOperate() { return false; }
    bool AttackCursorOperate() { return false; }
    bool TeamCursorOperate() { return false; }
    bool FlowerCursorOperate() { return true; }
    bool SkillCursorOperate() { return true; }
    bool TriggerCursorOperate() { return true; }
    bool FactionBaseTentOperate() { return true; }
};

} // namespace game
