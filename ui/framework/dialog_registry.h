#pragma once

#include "ui/framework/windows.h"

#include <vector>

class CDialog;

namespace ui {

/// The top-level dialogs, in the order in which they were opened.
class DialogRegistry {
public:
    /// A window that is registered keeps its first dialog.
    void AddUIDialog(gui::Window* window, CDialog* dialog);
    void RemoveUIDialog(gui::Window* window);
    void forgetDialog(const CDialog* dialog);
    /// Null when there is none.
    CDialog* getDialog(const gui::Window* window) const;

    /// Also puts back an item that is being dragged.
    void CloseDialogBeforeBattle();
    void CloseDialogBeforeMapChange();

protected:
    void endDialogsLeftOut();
    /// Ends every dialog without closing it: no effect plays, and none hears of the others' end.
    void destroyAllDialogs();

private:
    struct Entry {
        WindowRef window;
        CDialog* dialog;
    };

    void closeDialogsWith(int flag);

    std::vector<Entry> m_entries;
};

} // namespace ui
