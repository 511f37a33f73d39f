#pragma once

#include "ui/framework/ime_delegate.h"
#include "ui/framework/windows.h"

#include <optional>

namespace ui {

/// Opens the soft keyboard for the GUI's edit boxes and brings them what is typed. None of it is ever logged.
///
/// The keyboard may cover the box, so the typing happens in an input line that the scripts show, and the box gets
/// the text when the keyboard closes. Without such a line, and for a masked box, it happens in the box itself.
/// The keyboard closes with its box, and the box has its text before anybody hears that it goes.
class TextEntry {
public:
    /// The keyboard's whole line, at every change. UTF-8, or null.
    void InjectChar(const char* text);
    void OnBackSpace();
    // These go to the GUI's keyboard target; the first replaces its text.
    static void InjectString(const char* text);
    static void ChnInjectChar(unsigned short code);

    /// Opens the keyboard for the GUI's keyboard target, with `text` in its line, or goes on with what is being typed
    /// for it.
    void AttachIME(const gui::String& text);
    void OnClickEditArea(const gui::String& text) { AttachIME(text); }

    // The delegate calls these when it has attached and detached.
    void ShowAndroidKeyboard();
    void HideAndroidKeyboard();

    /// Gives the box what stands in the input line. The typing goes on.
    void saveTypedText() const;

    /// The fraction of the sheet's height that lies below the box being typed in; 0 when there is none.
    static float GetCurEditBoxBottom();

protected:
    /// False when it wasn't open.
    bool closeKeyboard();
    /// Leaves it open for a point on an edit box.
    bool closeKeyboardUnlessEditing(int x, int y);
    void closeKeyboardWith(const gui::Window& leaving);

private:
    struct Typing {
        WindowRef box;
        /// Where it happens: the input line, or the box itself.
        WindowRef line;
        /// What stood there after the last change.
        gui::String text;

        void save() const;
    };

    bool isTypedFor(const gui::Window* box) const;
    void beginTyping(const WindowRef& box);
    /// Windows that have opened meanwhile may have become the GUI's target. False when nothing can be typed any more;
    /// the keyboard is closed then.
    bool holdTarget();
    void noteText();
    void openKeyboard(const gui::String& text);

    CCEGUIIMEDelegate m_delegate;
    std::optional<Typing> m_typing;
    CEGUI::Event::ScopedConnection m_marking; ///< in the line, where it is undone at once
};

} // namespace ui
