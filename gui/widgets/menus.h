#pragma once

#include "gui/window/extended.h"

#include <memory>

namespace gui {

class MenuItem : public ActingAtTaps<CEGUI::MenuItem> {
public:
    MenuItem(const String& type, const String& name) : ActingAtTaps(type, name)
    {
        d_popupWasClosed = false; // the library leaves it to chance whether the first tap clicks
    }

protected:
    void onMouseButtonDown(MouseEventArgs& e) override;
};

/// A handler may take away the item whose popup is opening.
template <class Base>
class Menu : public Extended<Base> {
public:
    using Extended<Base>::Extended;

protected:
    void onChildRemoved(CEGUI::ElementEventArgs& e) override;
    void onPopupOpened(WindowEventArgs& e) override;
    void onPopupClosed(WindowEventArgs& e) override;

private:
    std::unique_ptr<MenuItem> m_standIn; ///< for that item; it has no popup
};

using Menubar = Menu<CEGUI::Menubar>;
using PopupMenu = Menu<CEGUI::PopupMenu>;

} // namespace gui
