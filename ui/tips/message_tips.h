#pragma once

#include "ui/effects/screen_effect.h"
#include "ui/framework/windows.h"

#include <string>
#include <vector>

namespace gui {
class MessageTip;
}

namespace ui {

/// The tips that rise from the middle of the screen, and the board near its top that shows the server's
/// announcements. A text is plain or rich. Native code shows tips through ui/tips/tips.h.
class MessageTips {
public:
    /// A tap removes a tip that is enabled. Equal tips are all shown, whatever `checkSame` says.
    void AddMessageTip(const std::wstring& text, bool addToChat = true, bool enabled = true, bool checkSame = true);
    void AddMessageTipById(int id);

    /// Takes the place of the announcement before. Only in a scene, and without `force` not while it loads a map.
    /// Beginners get no board.
    void AddSystemBoard(const std::wstring& text, bool addToChat = true, bool force = false);

    // The board's frame: one effect while it shows, another while it fades.
    void OnSysMesBegin();
    void OnSysMesFade();
    void OnSysMesEnd();
    /// Only in a scene, and not over a cut-scene.
    void DrawSysMsgEffect() const;

private:
    void showTip(const std::wstring& text, bool addToChat, bool enabled);
    void InitMessageTip(gui::MessageTip& tip, const std::wstring& markup, float top);
    void stackTips();
    gui::MessageTip* createBoard();

    /// Oldest first.
    std::vector<WindowRef> m_tips;
    WindowRef m_board;
    ScreenEffect m_beginEffect;
    ScreenEffect m_fadeEffect;
    unsigned m_lastTipId = 0;
    base::Life m_life;
};

} // namespace ui
