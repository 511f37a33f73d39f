#pragma once

#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/scrolling/scrollbar.h"

namespace gui {

/// A list that scrolls by a finger, marks the item under it, and selects on a completed tap.
template <class Base>
class TouchList : public ActingAtTaps<Base> {
public:
    TouchList(const String& type, const String& name) : ActingAtTaps<Base>(type, name) { this->EnableDrag(true); }

    bool onMouseDrag(WindowInput::Recognizer* pan) override
    {
        return inertial(this->getVertScrollbar()).onMouseDrag(pan);
    }

protected:
    void onMouseMove(MouseEventArgs& e) override
    {
        markHovered(this->getItemAtPoint(e.position));
        CEGUI::Listbox::onMouseMove(e); // past the drop list's, which selects what the finger passes over
    }

    void onMouseLeaves(MouseEventArgs& e) override
    {
        markHovered(nullptr);
        Base::onMouseLeaves(e);
    }

    void updateSelf(float elapsed) override
    {
        Extended<Base>::updateSelf(elapsed);
        if (ListboxTextItem::isAnyFlashing())
            changeItems([&](ListboxTextItem& item) { return item.Updata(elapsed); });
    }

private:
    void markHovered(const CEGUI::ListboxItem* hovered)
    {
        changeItems([&](ListboxTextItem& item) { return item.SetMouseOn(&item == hovered); });
    }

    /// `change` says whether the item has to be drawn again.
    template <class Change>
    void changeItems(Change change)
    {
        for (CEGUI::ListboxItem* item : this->d_listItems)
            if (auto* ours = dynamic_cast<ListboxTextItem*>(item); ours && change(*ours))
                this->invalidate();
    }
};

using Listbox = TouchList<CEGUI::Listbox>;

class ComboDropList : public TouchList<CEGUI::ComboDropList> {
public:
    using TouchList::TouchList;

    bool keepsCapture() const override { return true; }

protected:
    /// The end of a drag chooses nothing.
    void onMouseButtonUp(MouseEventArgs& e) override
    {
        gestures().CanReleaseCapture() ? TouchList::onMouseButtonUp(e) : Window::onMouseButtonUp(e);
        if (!isVisible()) // the tap has closed it, after which the library armed it: the next opening would choose
            setArmed(false);
    }
};

} // namespace gui
