/*
 * Relays the platform keyboard's input to the GUI's manager while one exists, and lets attaching
 * and detaching reach the manager and the device keyboard only after the base class has agreed.
 */
#include "ui/framework/ime_delegate.h"

#include "ui/framework/ui_manager.h"

#include <algorithm>

bool CCEGUIIMEDelegate::attachWithIME()
{
    if (!TextInput::attachWithIME())
        return false;
    if (CGameUImanager* manager = GetGameUIManager())
        manager->ShowAndroidKeyboard();
    plat::keyboard().open(true);
    return true;
}

bool CCEGUIIMEDelegate::detachWithIME()
{
    if (!TextInput::detachWithIME())
        return false;
    if (CGameUImanager* manager = GetGameUIManager())
        manager->HideAndroidKeyboard();
    plat::keyboard().open(false);
    return true;
}

void CCEGUIIMEDelegate::insertText(const char* text, int length)
{
    const std::string typed(text, length);
    // A break within a longer text doesn't close anything: "a\n" goes to the manager whole.
    if (typed == "\n")
        detachWithIME();
    else if (CGameUImanager* manager = GetGameUIManager())
        manager->InjectChar(typed.c_str());
}

void CCEGUIIMEDelegate::deleteBackward()
{
    if (CGameUImanager* manager = GetGameUIManager())
        manager->OnBackSpace();
}

void CCEGUIIMEDelegate::setString(const char* text)
{
    setInputText(text);
    CGameUImanager::InjectString(m_text.empty() ? getPlaceHolder() : getString());
    // Counts code points, not bytes: UTF-8 continuation bytes look like 10xxxxxx and are skipped,
    // so a three-byte character adds 1.
    m_charCount = static_cast<int>(std::ranges::count_if(m_text, [](char byte) { return (byte & 0xC0) != 0x80; }));
}
