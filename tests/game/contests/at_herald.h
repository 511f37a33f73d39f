#pragma once

#include "gui/widgets/lists/multi_column_list.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {

class AtHerald : public AtNpc {
protected:
    /// Enters the world, and takes a line of one of the herald's sub-menus. The server answers from then on.
    void ask(const std::string& menu, const std::string& service)
    {
        if (!GetScene())
            enterWorld();
        visit(sample::kHerald);
        choose(menu);
        choose(service);
    }

    static bool isEnabled(const std::string& name) { return !window(name).isDisabled(); }

    /// Each with "|" between its cells.
    static std::vector<std::string> rowsOf(const std::string& name)
    {
        const auto& list = dynamic_cast<gui::MultiColumnList&>(window(name));
        std::vector<std::string> rows(list.getRowCount());
        for (unsigned row = 0; row < rows.size(); ++row)
            for (unsigned column = 0; column < list.getColumnCount(); ++column)
                rows[row] += (column ? "|" : "") + gui::toUtf8(list.getItemAtGridReference({row, column})->getText());
        return rows;
    }
};

} // namespace test
