/*
 * Turns a tree of windows into texts that can be compared. look() goes down from a window and
 * files each visible one under its path of child indices, and contentOf() writes down its text,
 * some properties, and the details of icon boxes and list boxes. A hidden window ends the walk, so
 * all that lies in it is missing too.
 */
#include "tests/game/dialogs/looks.h"

#include "gui/richtext/rich_editbox.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/icon_box.h"

#include <sstream>

namespace {

std::string contentOf(const gui::Window& window)
{
    std::ostringstream content;
    const auto* rich = dynamic_cast<const gui::RichEditbox*>(&window);
    content << gui::toUtf8(rich ? rich->GenerateAllPureText() : window.getText());
    // CEGUI throws when asked for a property that a window doesn't have, hence the check.
    for (const char* property : {"Visible", "Disabled", "Image", "TextColours", "CurrentProgress"})
        if (window.isPropertyPresent(property))
            content << ' ' << property << '=' << window.getProperty(property).c_str();
    if (const auto* box = dynamic_cast<const gui::IconBox*>(&window)) {
        content << " icon=" << (box->GetImage() ? box->GetImage()->getName().c_str() : "none")
                << " background=" << (box->GetBackIamge() ? box->GetBackIamge()->getName().c_str() : "none")
                << " grey=" << box->IsAshy();
        for (int unit = 0; unit < 3; ++unit)
            if (auto* text = const_cast<gui::IconBox*>(box)->GetTextUnit(unit))
                content << " '" << gui::toUtf8(text->text) << '\'';
    }
    if (const auto* list = dynamic_cast<const CEGUI::Listbox*>(&window))
        for (size_t row = 0; row < list->getItemCount(); ++row) {
            // A row that isn't a text item still gets its brackets, so the number of rows shows.
            const auto* item = dynamic_cast<const CEGUI::ListboxTextItem*>(list->getListboxItemFromIndex(row));
            content << " [" << (item ? gui::toUtf8(item->getText()) : "") << ' ' << (item && item->isSelected()) << ' '
                    << (item ? item->getTextColours().d_top_left.getARGB() : 0) << ']';
        }
    return content.str();
}

} // namespace

void look(const gui::Window& window, const std::vector<size_t>& place, Looks& looks)
{
    if (!window.isVisible())
        return;
    looks[place] = {gui::toUtf8(window.getName()), contentOf(window)};
    for (size_t index = 0; index < window.getChildCount(); ++index) {
        // Each child gets its own copy of the path: child 2 of {0} is at {0, 2}. Hidden siblings
        // count in the index, so hiding one doesn't move the others.
        std::vector<size_t> below = place;
        below.push_back(index);
        look(*window.getChildAtIdx(index), below, looks);
    }
}
