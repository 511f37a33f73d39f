/*
 * Sends typed text and keys to one target window, and decides which window that is. A change
 * elsewhere only marks the choice as outdated; the next use or time pulse then settles it,
 * searching from the visible sheet and, if a modal window bars that result, inside the modal
 * window. What is typed reaches the target inside survive, so a failing handler can't break the
 * caller.
 */
#include "gui/system/keyboard_input.h"

#include "gui/system/system.h"
#include "gui/widgets/editbox.h"
#include "gui/window/internals.h"
#include "gui/window/window_extras.h"

namespace gui {
namespace {

using internals::Opened;

// Answers whether a handler took the key. That is false with no target, because the count in args
// then stays 0. No modifier is ever reported: sysKeys is 0.
bool send(void (Window::*handler)(CEGUI::KeyEventArgs&), Window* target, CEGUI::utf32 codePoint, CEGUI::Key::Scan key)
{
    CEGUI::KeyEventArgs args(target);
    args.codepoint = codePoint;
    args.scancode = key;
    args.sysKeys = 0;
    if (target)
        survive([&] {
            if (!target->isActive()) // the library's boxes only listen while they are active
                target->activate();
            (target->*handler)(args);
        });
    return args.handled != 0;
}

} // namespace

bool KeyboardInput::injectLine(const String& before, const String& after)
{
    Window* target = getKeyboardTargetWindow();
    if (!target || !of(target).isEditArea())
        return false;
    return survive([&] {
        of(target).changeLine(before, after);
        target->activate();
    });
}

bool KeyboardInput::injectString(const String& text)
{
    Window* target = getKeyboardTargetWindow();
    return target && of(target).isEditArea() && survive([&] {
               enterLine(*target, text);
               target->activate();
           });
}

bool KeyboardInput::injectChar(const String& text)
{
    // A lone tab or backspace counts as taken without a look at the target, so it answers true
    // even when there is none. An empty text answers false.
    return !text.empty() && (text == "\t" || text == "\b" || injectString(text));
}

bool KeyboardInput::injectChar(CEGUI::utf32 codePoint)
{
    return send(&Opened::onCharacter, getKeyboardTargetWindow(), codePoint, CEGUI::Key::Unknown);
}

bool KeyboardInput::injectKeyDown(CEGUI::Key::Scan key)
{
    return send(&Opened::onKeyDown, getKeyboardTargetWindow(), 0, key);
}

Window* KeyboardInput::getKeyboardTargetWindow()
{
    // Settled before it is read, so that no caller gets a target that is marked as outdated. While
    // the sheet is hidden the answer is null, but m_target is kept.
    settleKeyboardTarget();
    return system().visibleSheet() ? m_target : nullptr;
}

void KeyboardInput::SetKeyBordTagetWnd(Window* window)
{
    // A refused window leaves everything as it was, a pending search included. An accepted choice
    // cancels that search, which would otherwise replace it.
    if (window && (isDying(*window) || !of(window).isEditArea()))
        return;
    m_isOutdated = false;
    if (!window && !system().getModalTarget())
        window = m_defaultTarget;

    // Exchanged before the old target is told, so a handler that asks for the target already gets
    // the new one.
    Window* old = std::exchange(m_target, window);
    if (old && old != window && !isDying(*old)) {
        WindowEventArgs args(old);
        (old->*&Opened::onCaptureLost)(args);
    }
}

void KeyboardInput::setDefaultKeyboardTarget(Window* window)
{
    m_defaultTarget = window && !isDying(*window) ? window : nullptr;
}

void KeyboardInput::settleKeyboardTarget()
{
    // The mark is cleared first, so further calls cost nothing until the target is outdated again.
    if (!std::exchange(m_isOutdated, false))
        return;
    Window* sheet = system().visibleSheet();
    Window* candidate = sheet ? of(sheet).GetKeyBoardTargetWnd() : nullptr;
    // A dimmed box may lie above the modal window, and must not hide the boxes inside that.
    if (Window* modal = system().getModalTarget();
        candidate && modal && !internals::isWithin(*candidate, modal) && !of(candidate).isAllowModalState())
        candidate = of(modal).GetKeyBoardTargetWnd();
    // A null candidate leads to the default target, but not under a modal window: if that has no
    // edit area, there is no target at all.
    SetKeyBordTagetWnd(candidate);
}

void KeyboardInput::checkKeyboardTarget()
{
    if (m_target && (!m_target->isEffectiveVisible() || m_target->isEffectiveDisabled() || !of(m_target).isEditArea() ||
                     m_target->getRootWindow() != system().getGUISheet()))
        UpdateKeyBoardTargetWnd();
}

// Clears the pointers without telling the window, which is being destroyed. The new search is only
// marked, so it doesn't run amid the destruction.
void KeyboardInput::forgetKeyboardTarget(const Window& window)
{
    if (m_defaultTarget == &window)
        m_defaultTarget = nullptr;
    if (m_target == &window) {
        m_target = nullptr;
        UpdateKeyBoardTargetWnd();
    }
}

} // namespace gui
