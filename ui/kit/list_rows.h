#pragma once

#include "gui/widgets/lists/multi_column_list.h"
#include "ui/tips/tips.h"

namespace ui {

/// Adds a row of texts and numbers in white, shown as they are whatever tags they hold. Cells beyond the list's
/// columns are left out.
void addRow(gui::MultiColumnList& list, TextParameters cells,
            gui::ListboxTextItem::HorizontalFormat format = gui::ListboxTextItem::Left);

} // namespace ui
