/*
 * Carries typing from the soft keyboard into the GUI's edit boxes. AttachIME fills the delegate's
 * line and attaches it; that leads to ShowAndroidKeyboard, which starts a Typing for the box.
 * InjectChar and OnBackSpace win the keyboard target back through holdTarget, inject the change
 * and note the result. Ending goes through HideAndroidKeyboard, which copies the text to the box
 * before the scripts destroy the input line. Scripts run in between and may destroy windows, so
 * these are kept as WindowRef and asked again.
 */
#include "ui/framework/text_entry.h"

#include "app/script/calls.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/system/system.h"
#include "gui/text/line_change.h"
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

// Looks at the parents too, since a line inside a dying dialog goes with it.
bool isBeingDestroyed(const Window* window)
{
    for (; window; window = window->getParent())
        if (gui::isDying(*window))
            return true;
    return false;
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

/// So there is nothing to mark in it, which the next face or link would replace.
void unmark(Window& window)
{
    if (auto* box = dynamic_cast<CEGUI::Editbox*>(&window))
        box->setSelection(0, 0);
    else if (auto* lines = dynamic_cast<CEGUI::MultiLineEditbox*>(&window))
        lines->setSelection(0, 0);
    else if (auto* rich = dynamic_cast<gui::RichEditbox*>(&window))
        rich->clearSelection();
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

void TextEntry::Typing::save() const
{
    // There is nothing to copy when the typing happens in the box itself, or when either window is
    // gone.
    if (Window* const from = line.get(), * const to = box.get(); from && to && from != to)
        copyText(*from, *to);
}

void TextEntry::InjectChar(const char* text)
{
    if (!text || !holdTarget())
        return;
    const gui::String line = gui::fromUtf8(text);
    if (!m_typing) {
        gui::system().injectChar(line);
        return;
    }
    // Asked of the box, not of the input line, because the text ends up in the box: one that isn't
    // multi-line gets it in one line.
    const bool hasLines = dynamic_cast<const CEGUI::MultiLineEditbox*>(m_typing->box.get());
    gui::system().injectLine(m_typing->text, hasLines ? line : gui::inOneLine(line));
    noteText();
    // If the keyboard sent 150 and the line settled on 99, the keyboard is reopened with 99, so
    // both agree before the next change. The injection may have ended the typing, hence the second
    // look at m_typing.
    if (m_typing && m_typing->text != line) // a link goes as a whole, a number has its limit
        openKeyboard(m_typing->text);
}

void TextEntry::InjectString(const char* text)
{
    if (gui::isRunning() && text)
        gui::system().injectString(gui::fromUtf8(text));
}

void TextEntry::OnBackSpace()
{
    if (!holdTarget())
        return;
    // Backspace deletes before the caret, so a caret left in the middle would lose a character
    // that the keyboard still shows.
    if (Window* target = keyboardTarget())
        moveCaretToEnd(*target);
    gui::system().injectKeyDown(CEGUI::Key::Backspace);
    noteText();
}

void TextEntry::ChnInjectChar(unsigned short code)
{
    if (gui::isRunning())
        gui::system().injectChar(CEGUI::utf32{code});
}

bool TextEntry::holdTarget()
{
    if (!gui::isRunning() || !m_typing)
        return gui::isRunning();
    Window* line = m_typing->line.get();
    if (line && line != keyboardTarget())
        gui::system().SetKeyBordTagetWnd(line);
    // Setting the target isn't enough: it is read again after this check, and a line that didn't
    // keep it ends the typing.
    gui::system().checkKeyboardTarget();
    if (line && line == keyboardTarget())
        return true;
    closeKeyboard();
    return false;
}

void TextEntry::noteText()
{
    if (const Window* line = m_typing ? m_typing->line.get() : nullptr)
        m_typing->text = gui::of(*line).editedText();
}

bool TextEntry::isTypedFor(const Window* box) const
{
    // A line that is gone makes this false even for the right box, so the typing then starts over.
    return m_typing && m_typing->line.get() && (box == m_typing->box.get() || box == m_typing->line.get());
}

void TextEntry::openKeyboard(const gui::String& text)
{
    m_delegate.setInputText(gui::toUtf8(text).c_str());
    plat::keyboard().open(true);
}

void TextEntry::AttachIME(const gui::String& text)
{
    Window* box = keyboardTarget();
    gui::String line = text;
    // Checked first, so attaching to a masked box again empties it even in the middle of typing.
    if (isMasked(box)) {
        // The keyboard shows its line in the clear, so a secret is typed anew.
        box->setText("");
        line.clear();
    } else if (isTypedFor(box)) {
        line = gui::of(*m_typing->line.get()).editedText();
    }
    // Set before attaching, because that opens the keyboard with this line.
    m_delegate.setInputText(gui::toUtf8(line).c_str());
    m_delegate.attachWithIME();
}

void TextEntry::ShowAndroidKeyboard()
{
    // A reference rather than a pointer, because beginTyping runs scripts, which may destroy the
    // box.
    const WindowRef box = keyboardTarget();
    if (box.get() && !isTypedFor(box.get()))
        beginTyping(box);
    Window* line = box.get() && m_typing ? m_typing->line.get() : nullptr;
    if (!line)
        return;
    if (line != box.get()) {
        line->activate();
        line->captureInput();
    }
    gui::system().SetKeyBordTagetWnd(line);
    moveCaretToEnd(*line);
    // Gives the first InjectChar the text that stood there before its change.
    noteText();
}

void TextEntry::beginTyping(const WindowRef& box)
{
    HideAndroidKeyboard(); // the finger may have gone from one box straight to the next
    const bool isSecret = isMasked(box.get());
    // Shows the scripts' input line, which inputLine then finds by name. For a secret neither
    // happens, and the box serves as its own line.
    if (!isSecret)
        CallScriptFunction("ChatInSimpleShow.getInstanceAndShow");
    Window* line = isSecret ? nullptr : inputLine();
    if (!box.get())
        return;
    if (line)
        copyText(*box.get(), *line);
    m_typing = Typing{box, line ? line : box.get()};
    if (Window* typedIn = m_typing->line.get()) {
        const auto unmarkIt = [typedIn] { unmark(*typedIn); };
        unmarkIt();
        m_marking = typedIn->subscribeEvent(gui::RichEditbox::EventTextSelectionChanged, unmarkIt);
    }
}

void TextEntry::HideAndroidKeyboard()
{
    m_marking.disconnect();
    // Emptied before saving, so a nested call finds no typing to save again. Saving has to come
    // before the script call below, which takes the input line away.
    if (const auto typing = std::exchange(m_typing, std::nullopt))
        typing->save();
    if (const Window* line = inputLine(); line && !isBeingDestroyed(line))
        CallScriptFunction("ChatInSimpleShow.DestroyDialog");
}

void TextEntry::saveTypedText() const
{
    if (m_typing)
        m_typing->save();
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

void TextEntry::closeKeyboardWith(const Window& leaving)
{
    const auto leaves = [&](const WindowRef& ref) {
        const Window* window = ref.get();
        // isAncestor asks whether the leaving window stands above this one. A reference that is
        // already empty counts as leaving, too.
        return !window || window == &leaving || window->isAncestor(&leaving);
    };
    if (m_typing && (leaves(m_typing->box) || leaves(m_typing->line)))
        closeKeyboard();
}

float TextEntry::GetCurEditBoxBottom()
{
    const Window* box = keyboardTarget();
    if (!box)
        return 0;
    const float height = gui::system().context().getSurfaceSize().d_height;
    // On a surface 800 high, a box that ends at 600 gives (800 - 600) / 800 = 0.25.
    return height > 0 ? (height - box->getUnclippedOuterRect().get().bottom()) / height : 0;
}

} // namespace ui
