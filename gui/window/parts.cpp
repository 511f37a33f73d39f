/*
 * Tells the parts that a widget is made of from the windows put into it, and refuses parts of the
 * wrong class. A part is known by its automatic flag, its parent and its name. The table is
 * searched by the owner's class and the part's name, and a matching row holds the class test that
 * the part has to pass.
 */
#include "gui/window/parts.h"

namespace gui {
namespace {

using namespace CEGUI;

// A dynamic cast, so that derived classes pass as well.
template <class Class>
bool isA(const Window& window)
{
    return dynamic_cast<const Class*>(&window);
}

struct Part {
    bool (*isOwner)(const Window&);
    const String& name;
    bool (*isSound)(const Window&);
};

/// Those whose class's own functions the library calls. The little buttons of scroll bars, frames and the like are not
/// among them: any window may stand in their place, and many a skin hides one that way.
const Part kParts[] = {
    {isA<Listbox>, Listbox::VertScrollbarName, isA<Scrollbar>},
    {isA<Listbox>, Listbox::HorzScrollbarName, isA<Scrollbar>},
    {isA<Tree>, Listbox::VertScrollbarName, isA<Scrollbar>},
    {isA<Tree>, Listbox::HorzScrollbarName, isA<Scrollbar>},
    {isA<MultiColumnList>, MultiColumnList::VertScrollbarName, isA<Scrollbar>},
    {isA<MultiColumnList>, MultiColumnList::HorzScrollbarName, isA<Scrollbar>},
    {isA<MultiColumnList>, MultiColumnList::ListHeaderName, isA<ListHeader>},
    {isA<MultiLineEditbox>, MultiLineEditbox::VertScrollbarName, isA<Scrollbar>},
    {isA<MultiLineEditbox>, MultiLineEditbox::HorzScrollbarName, isA<Scrollbar>},
    {isA<ScrollablePane>, ScrollablePane::VertScrollbarName, isA<Scrollbar>},
    {isA<ScrollablePane>, ScrollablePane::HorzScrollbarName, isA<Scrollbar>},
    {isA<ScrolledItemListBase>, ScrolledItemListBase::VertScrollbarName, isA<Scrollbar>},
    {isA<ScrolledItemListBase>, ScrolledItemListBase::HorzScrollbarName, isA<Scrollbar>},
    {isA<Scrollbar>, Scrollbar::ThumbName, isA<Thumb>},
    {isA<Slider>, Slider::ThumbName, isA<Thumb>},
    {isA<Combobox>, Combobox::EditboxName, isA<Editbox>},
    {isA<Combobox>, Combobox::DropListName, isA<ComboDropList>},
    {isA<Spinner>, Spinner::EditboxName, isA<Editbox>},
    {isA<FrameWindow>, FrameWindow::TitlebarName, isA<Titlebar>},
};

} // namespace

bool isPart(const Window& window)
{
    // The name has to start with the prefix, and a part taken out of its parent no longer counts.
    return window.isAutoWindow() && window.getParent() && window.getName().find("__auto_") == 0;
}

bool holds(const Window& widget, const CEGUI::Element& child)
{
    const auto* parent = static_cast<const Window*>(child.getParentElement());
    // Looks through one level of parts: a child in a part of a pane has the pane as its
    // grandparent and is held, while a child of an ordinary window in the pane is not.
    return parent && (parent == &widget || (parent->getParent() == &widget && isPart(*parent)));
}

void checkPart(const Window& widget, const Window& part)
{
    // Name and owner are both tested, as rows for different owners share a name. A part without a
    // matching row passes unchecked.
    for (const auto& [isOwner, name, isSound] : kParts)
        if (part.getName() == name && isOwner(widget) && !isSound(part))
            throw InvalidRequestException("The part '" + name + "' of '" + widget.getName() +
                                          "' cannot be of the type '" + part.getType() + "'.");
}

} // namespace gui
