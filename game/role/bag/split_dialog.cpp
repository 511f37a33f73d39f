/*
 * Takes the number to split off from a spinner and hands it over through CFloatItemDlg.
 * SetSplitItem must be called once the dialog exists, as it sets the upper limit, and the stack is
 * held only weakly while the player decides.
 */
#include "game/role/bag/split_dialog.h"

#include "game/role/data/attributes.h"
#include "game/ui/cells/float_item_dialog.h"
#include "gui/window/window_extras.h"

void CSplitItemDialog::OnCreate()
{
    gui::of(GetWindow()).setModalAfterShow(true);
    gui::of(GetWindow()).setModal(IsVisible());
    m_count->setMinimumValue(0);
    if (CEGUI::Editbox* box = editbox()) {
        box->setProperty("BlinkCaret", "true");
        box->activate();
        box->setCaretIndex(1);
    }
}

CEGUI::Editbox* CSplitItemDialog::editbox() const
{
    const gui::String& name = CEGUI::Spinner::EditboxName;
    return m_count->isChild(name) ? dynamic_cast<CEGUI::Editbox*>(m_count->getChild(name)) : nullptr;
}

void CSplitItemDialog::SetSplitItem(CRoleItem* item)
{
    if (!item)
        return;
    m_item = item->weak_from_this();
    m_count->setMaximumValue(item->GetNum());
}

void CSplitItemDialog::HandleNumChange()
{
    if (CEGUI::Editbox* box = editbox())
        box->setCaretIndex(box->getText().length());
}

void CSplitItemDialog::HandleOkBtnClicked()
{
    const auto item = m_item.lock();
    // The stack may have shrunk since the limit was set: 15 chosen from a stack that now has 10
    // carries 10. A stack that has gone gives 0, and the dialog just closes.
    if (const int count = item ? std::min(truncated(m_count->getCurrentValue()), item->GetNum()) : 0; count > 0) {
        CFloatItemDlg::Carry(*item, count);
        CFloatItemDlg::splitItemNum = count;
    }
    OnClose();
}
