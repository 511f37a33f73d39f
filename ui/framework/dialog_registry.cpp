/*
 * Keeps the top-level dialogs paired with their windows and ends them in groups. An ending dialog
 * takes itself off the list through forgetDialog(), so the group operations walk a copy or start
 * again from the front. The window is a weak reference, while the dialog is a bare pointer that
 * holds only as long as its entry is listed.
 */
#include "ui/framework/dialog_registry.h"

#include "gui/system/errors.h"
#include "ui/framework/dialog.h"
#include "ui/framework/hooks.h"
#include "ui/framework/ui_manager.h"

namespace ui {

void DialogRegistry::AddUIDialog(gui::Window* window, CDialog* dialog)
{
    if (window && dialog && !getDialog(window))
        m_entries.push_back({window, dialog});
}

void DialogRegistry::RemoveUIDialog(gui::Window* window)
{
    // A null window matches the entries whose window has already gone.
    std::erase_if(m_entries, [=](const Entry& entry) { return entry.window.get() == window; });
}

void DialogRegistry::forgetDialog(const CDialog* dialog)
{
    std::erase_if(m_entries, [=](const Entry& entry) { return entry.dialog == dialog; });
}

CDialog* DialogRegistry::getDialog(const gui::Window* window) const
{
    const auto found = std::ranges::find(m_entries, window, [](const Entry& entry) { return entry.window.get(); });
    // Null is ruled out here, since it would match an entry whose window has gone.
    return window && found != m_entries.end() ? found->dialog : nullptr;
}

void DialogRegistry::CloseDialogBeforeBattle()
{
    closeDialogsWith(CDialog::CLOSE_BEFORE_BATTLE);
    if (hooks().draggedItemCell())
        hooks().putDraggedItemBack();
}

void DialogRegistry::CloseDialogBeforeMapChange()
{
    closeDialogsWith(CDialog::CLOSE_BEFORE_MAP_CHANGE);
}

void DialogRegistry::closeDialogsWith(int flag)
{
    // Also for the scripts' dialogs, which close themselves.
    GetGameUIManager()->saveTypedText();
    // Closing one may close others. The newest go first: a shop brings back the bag that has opened it.
    for (const Entry& entry : std::vector(m_entries.rbegin(), m_entries.rend())) {
        // The dialog is looked up again instead of being taken from the copy: an earlier close may
        // have ended it, and the copied pointer would dangle.
        if (CDialog* dialog = getDialog(entry.window.get()); dialog && dialog->HasFlag(CDialog::Flag(flag)))
            std::invoke(dialog->callback(&CDialog::OnClose));
    }
}

void DialogRegistry::endDialogsLeftOut()
{
    // Walks a copy, because each dialog destroyed removes its own entry.
    for (const Entry& entry : std::vector(m_entries))
        if (CDialog* dialog = getDialog(entry.window.get()); dialog && dialog->IsLeftOut())
            base::survive([dialog] { dialog->DestroyDialog(); });
}

void DialogRegistry::destroyAllDialogs()
{
    // The events of all windows go first, so that destroying one dialog can't run the handlers of
    // another.
    for (const Entry& entry : std::vector(m_entries))
        entry.dialog->RemoveWindowEvent();
    while (!m_entries.empty()) {
        CDialog* dialog = m_entries.front().dialog;
        // Erased before the dialog is destroyed, so the loop moves on even if that throws. The
        // front is read afresh each time, as one dialog may take others with it.
        m_entries.erase(m_entries.begin());
        base::survive([dialog] { dialog->DestroyDialog(); });
    }
}

} // namespace ui
