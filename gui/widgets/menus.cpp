#include "gui/widgets/menus.h"

namespace gui {

void MenuItem::onMouseButtonDown(MouseEventArgs& e)
{
    ActingAtTaps::onMouseButtonDown(e);
    d_pushed = isCapturedByThis(); // so it looks until it acts
    d_popupWasClosed = true;       // or a release without a tap would click
    invalidate();
}

template <class Base>
void Menu<Base>::onChildRemoved(CEGUI::ElementEventArgs& e)
{
    const bool hadPopup = this->d_popupItem;
    Extended<Base>::onChildRemoved(e);
    if (!hadPopup || this->d_popupItem || !isTelling())
        return;
    // The library may be about to ask it for its popup.
    if (!m_standIn)
        m_standIn = std::make_unique<MenuItem>(MenuItem::WidgetTypeName, "");
    this->d_popupItem = m_standIn.get();
}

template <class Base>
void Menu<Base>::onPopupOpened(WindowEventArgs& e)
{
    if (e.window)
        return Extended<Base>::onPopupOpened(e);
    this->d_popupItem = nullptr;
}

template <class Base>
void Menu<Base>::onPopupClosed(WindowEventArgs& e)
{
    if (e.window)
        Extended<Base>::onPopupClosed(e);
}

template class Menu<CEGUI::Menubar>;
template class Menu<CEGUI::PopupMenu>;

} // namespace gui
