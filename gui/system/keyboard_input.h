#pragma once

#include "gui/library.h"

namespace gui {

/// Takes typed text to the keyboard target: the edit area last touched, or else the topmost one.
/// The injections answer false when there is none.
class KeyboardInput {
public:
    /// The soft keyboard's line was `before` and is `after`.
    bool injectLine(const String& before, const String& after);
    // Both replace the target's text.
    bool injectString(const String& text);
    /// Ignores an empty text, and a lone tab or backspace.
    bool injectChar(const String& text);

    /// Types one character at the caret.
    bool injectChar(CEGUI::utf32 codePoint);
    bool injectKeyDown(CEGUI::Key::Scan key);

    Window* getKeyboardTargetWindow();
    /// Ignores a destroyed window or one that is no edit area.
    /// Null chooses the default target, unless a window is modal.
    void SetKeyBordTagetWnd(Window* window);
    /// Has the target chosen anew before it is next used, or time passes. The search goes through all windows, so those
    /// that open together share one.
    void UpdateKeyBoardTargetWnd() { m_isOutdated = true; }
    void settleKeyboardTarget();
    /// Chooses anew if the target can no longer be typed in.
    void checkKeyboardTarget();
    /// The window that gets the text when no other qualifies; forgotten when it is destroyed.
    void setDefaultKeyboardTarget(Window* window);
    Window* getDefaultKeyboardTarget() const { return m_defaultTarget; }

protected:
    void forgetKeyboardTarget(const Window& window);

private:
    Window* m_target = nullptr;
    Window* m_defaultTarget = nullptr;
    bool m_isOutdated = false;
};

} // namespace gui
