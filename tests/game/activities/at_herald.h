#pragma once

#include "app/script/calls.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {

class AtHerald : public AtNpc {
protected:
    using AtNpc::AtNpc;

    /// Enters the world if need be, and chooses these lines of the herald's menus. The server answers from then on.
    void askHerald(std::initializer_list<const char*> lines)
    {
        if (!GetScene())
            enterWorld();
        visit(sample::kHerald);
        for (const char* line : lines)
            choose(line);
    }

    /// The visible button whose caption begins so, or null.
    static gui::Window* buttonWith(const std::string& caption)
    {
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each) {
            gui::Window* button = each.getCurrentValue();
            if (gui::toUtf8(button->getText()).starts_with(caption) && button->isEffectiveVisible() &&
                dynamic_cast<CEGUI::PushButton*>(button) && !gui::isDying(*button))
                return button;
        }
        return nullptr;
    }

    /// Taps that button of the open box; false when there is none.
    bool answerBox(const std::string& caption)
    {
        gui::Window* button = buttonWith(caption);
        if (button) {
            tapAt(gui::of(*button).GetScreenPosOfCenter());
            playFor(200);
        }
        return button;
    }

    /// Taps the exam's option with these words, wherever the shuffle has put it.
    void answer(const std::string& stage, const std::string& words)
    {
        for (const std::string place : {"1", "2", "3", "4"})
            if (textOf(stage + "/main/answer/text" + place) == words)
                return press(stage + "/main/answer" + place);
        FAIL() << "no option " << words;
    }

    void tapCloseButton(const CDialog& dialog) { tapAt(gui::of(dialog.GetCloseBtn()).GetScreenPosOfCenter()); }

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

    /// Has the scripts' functions note their calls, which `takeCalls` answers.
    static void record(std::initializer_list<std::string> functions)
    {
        RunScriptString("calls = {} function TakeCalls() local all = table.concat(calls, ' ') calls = {} "
                        "CEGUI.WindowManager:getSingleton():getWindow('Hud'):setText(all) end");
        for (const std::string& name : functions)
            RunScriptString(name + " = function(...) calls[#calls + 1] = '" + name.substr(name.find('.') + 1) +
                            "(' .. table.concat({...}, ',') .. ')' end");
    }
    static std::string takeCalls() { return CallScriptFunction("TakeCalls"), textOf("Hud"); }
};

} // namespace test
