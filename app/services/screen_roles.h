#pragma once

namespace app {

/// Picks how many roles to show from the frame rate of the last minute. A part of the application object.
class ScreenRoleAdjustment {
public:
    void BeginGatherFpsInf() { m_samples = {.gathering = true}; }
    void EndGatherFpsInf() { m_samples = {}; }
    void EnableAutoAdjustScreenNum(bool on);
    void BeginAdjustScreenRoleNum();
    void EndAdjustScreenRoleNum();
    /// Type 0 is "automatic".
    void SetScreenMaxRoleType(int type);
    void OnGameStartAdjustScreenRolNum();
    void OnFpsGatherTimer(int elapsedMs);

    bool IsAdjustingScreenRoleNum() const { return m_adjusting; }
    int GetScreenRoleNum() const { return m_rolesOnScreen; }

    // The same on every device of this platform. So the frame rate is gathered, as the type asks, but changes nothing.
    static void InitAdjustScreenRolNum() {}
    static int GetScreenMaxRoleByIniFile() { return 0; }
    static int GetScreenNumByFps(float) { return 100; }

private:
    struct Samples {
        bool gathering = false;
        int elapsedMs = 0;
        float sum = 0;
        int count = 0;
    };

    bool m_adjusting = false;
    Samples m_samples;
    int m_rolesOnScreen = 100;
    int m_maxRoleType = 0;
};

} // namespace app
