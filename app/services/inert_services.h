#pragma once

#include "app/services/tick_timer.h"

#include <string>
#include <vector>

struct sDisplayModeInf {
    int width = 0;
    int height = 0;
    int bitsPerPixel = 0;
    std::wstring description;
};

namespace app {

/// What the application does only where it has a window of its own. Scripts and the game call these everywhere;
/// here they do nothing. A part of the application object.
class InertServices {
public:
    static void HoldSchoolSkillEffect(int /*school*/, bool) {}
    static void ReleaseSchoolSkillEffect(int /*school*/) {}
    static void ReleaseAllSchoolEffect() {}
    static void HoldRoleEffect(int /*shape*/, bool) {}
    static void ReleaseRoleEffect(int /*shape*/) {}
    static void ReleaseAllHoldEffect() {}
    static void SpecialEffectRun(int /*now*/, int /*delta*/) {}

    static void ExitGameBeforeEnterGame() {}
    static void DestroyLoadTask() {}
    static void CloseExecutor() {}
    static void CheckClearQuestTimes(bool) {}
    static void ActiveWindow() {}
    static void BeginShake(int) {}
    static void ShakeRun(int /*delta*/) {}
    static void InitChatOutWnd() {}

    static bool SetGameMainWindowTitle(const std::wstring&) { return true; }
    static void SetGameMainWindowTitle(int /*mode*/, const std::wstring&) {}
    static void AddToHWndList(void*) {}
    static void getWindowHwndList() {}
    static int GetLoginWindowWidth() { return 0; }
    static int GetEnterWorldWindowMode() { return 0; }
    static bool GetIsWindow() { return false; }
    static int GetRenderFlag() { return 0; }
    static int GetAntialiaseLevel() { return 0; }
    static bool isSpriteUseMipmap() { return false; }

    // The screen has no modes to choose from.
    static void InitDisplayMode() {}
    static void LoadDisplayInf() {}
    static int GetDisplayInf(int /*mode*/, sDisplayModeInf&) { return 0; }
    static std::wstring GetDisplayDesc(int /*width*/, int /*height*/) { return {}; }
    static std::vector<sDisplayModeInf> GetAllDisplayInf() { return {}; }
};

} // namespace app

class CCloseExecutorTimer : public ITickTimer {
public:
    using ITickTimer::ITickTimer;
    void OnTimer() override { app::InertServices::CloseExecutor(); }
};

namespace IOS_VARQ_UTILS {

inline void OpenURL(const std::string&) {}

} // namespace IOS_VARQ_UTILS
