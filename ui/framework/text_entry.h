#pragma once

#include "ui/framework/ime_delegate.h"
#include "ui/framework/windows.h"

namespace ui {

/// Opens the soft keyboard for the GUI's edit boxes and brings them what is typed. None of it is ever logged.
///
/// The keyboard may cover the box, so the typing happens in an input line that the scripts show, and the box gets
/// the text when the keyboard closes. Without such a line, and for a masked box, it happens in the box itself.
class TextEntry {
public:
    // The keyboard hands over its whole line at every change, so these two replace the text. UTF-8, or null.
    static void InjectChar(const char* text);
    static void InjectString(const char* text);
    static void OnBackSpace();
    static void ChnInjectChar(unsigned short code);

    /// Opens the keyboard for the GUI's keyboard target, with `text` in its line.
    void AttachIME(const gui::String& text);
    void OnClickEditArea(const gui::String& text) { AttachIME(text); }

    // The delegate calls these when it has attached and detached.
    void ShowAndroidKeyboard();
    void HideAndroidKeyboard();

    /// The fraction of the sheet's height that lies below the box being typed in; 0 when there is none.
    static float GetCurEditBoxBottom();

protected:
    /// False when it wasn't open.
    bool closeKeyboard();
    /// Leaves it open for a point on an edit box.
    bool closeKeyboardUnlessEditing(int x, int y);

private:
    CCEGUIIMEDelegate m_delegate;
    /// The box that the input line stands in for.
    WindowRef m_editedBox;
};

} // namespace ui
