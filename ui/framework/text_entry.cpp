#include "ui/framework/text_entry.h"

#include "app/script/calls.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/editbox.h"
#include "gui/window/window_extras.h"

namespace ui {
namespace {

using gui::Window;

Window* inputLine()
{
    return gui::isRunning() ? gui::findWindow("chatinsimpleshow/main") : nullptr;
}

Window* keyboardTarget()
{
    return gui::isRunning() ? gui::system().getKeyboardTargetWindow() : nullptr;
}

bool isMasked(const Window* window)
{
    const auto* box = dynamic_cast<const CEGUI::Editbox*>(window);
    return box && box->isTextMasked();
}

/// The keyboard only ever edits the end of its line.
void moveCaretToEnd(Window& window)
{
    if (auto* box = dynamic_cast<CEGUI::Editbox*>(&window))
        box->setCaretIndex(box->getText().size());
    else if (auto* lines = dynamic_cast<CEGUI::MultiLineEditbox*>(&window))
        lines->setCaretIndex(lines->getText().size());
    else if (auto* rich = dynamic_cast<gui::RichEditbox*>(&window))
        rich->SetCaratEnd();
}

void copyRichText(const Window& from, gui::RichEditbox& to)
{
    to.Clear();
    if (const auto* rich = dynamic_cast<const gui::RichEditbox*>(&from))
        to.AppendParseText(rich->GenerateParseText());
    else if (const gui::String text = gui::of(from).editedText(); !text.empty())
        to.AppendText(text);
    to.Refresh();
}

void copyText(const Window& from, Window& to)
{
    if (auto* rich = dynamic_cast<gui::RichEditbox*>(&to))
        copyRichText(from, *rich);
    else
        gui::enterLine(to, gui::of(from).editedText());
    moveCaretToEnd(to);
}

} // namespace

void TextEntry::InjectChar(const char* text)
{
    if (gui::isRunning() && text)
        gui::system().injectChar(gui::fromUtf8(text));
}

void TextEntry::InjectString(const char* text)
{
    if (gui::isRunning() && text)
        gui::system().injectString(gui::fromUtf8(text));
}

void TextEntry::OnBackSpace()
{
    if (gui::isRunning())
        gui::system().injectKeyDown(CEGUI::Key::Backspace);
}

void TextEntry::ChnInjectChar(unsigned short code)
{
    if (gui::isRunning())
        gui::system().injectChar(CEGUI::utf32{code});
}

void TextEntry::AttachIME(const gui::String& text)
{
    // The keyboard shows its line in the clear, so a secret is typed anew.
    const bool isSecret = isMasked(keyboardTarget());
    if (isSecret)
        keyboardTarget()->setText("");
    m_delegate.setInputText(isSecret ? "" : gui::toUtf8(text).c_str());
    m_delegate.attachWithIME();
}

void TextEntry::ShowAndroidKeyboard()
{
    const WindowRef box = keyboardTarget();
    if (!box.get())
        return;
    moveCaretToEnd(*box.get());
    if (box.get() == inputLine())
        return;

    HideAndroidKeyboard(); // the finger may have gone from one box straight to the next
    if (!isMasked(box.get()))
        CallScriptFunction("ChatInSimpleShow.getInstanceAndShow");
    Window* line = isMasked(box.get()) ? nullptr : inputLine();
    if (!line || !box.get())
        return gui::system().SetKeyBordTagetWnd(box.get());

    m_editedBox = box;
    line->activate();
    line->captureInput();
    gui::system().SetKeyBordTagetWnd(line);
    copyText(*box.get(), *line);
}

void TextEntry::HideAndroidKeyboard()
{
    Window* box = std::exchange(m_editedBox, nullptr).get();
    Window* line = inputLine();
    if (!line)
        return;
    if (box)
        copyText(*line, *box);
    CallScriptFunction("ChatInSimpleShow.DestroyDialog");
}

bool TextEntry::closeKeyboard()
{
    if (!m_delegate.detachWithIME())
        return false;
    m_delegate.setInputText(nullptr);
    return true;
}

bool TextEntry::closeKeyboardUnlessEditing(int x, int y)
{
    return gui::isRunning() && !gui::system().TestPointOnEditWnd(x, y) && closeKeyboard();
}

float TextEntry::GetCurEditBoxBottom()
{
    const Window* box = keyboardTarget();
    if (!box)
        return 0;
    const float height = gui::system().context().getSurfaceSize().d_height;
    return height > 0 ? (height - box->getUnclippedOuterRect().get().bottom()) / height : 0;
}

} // namespace ui
