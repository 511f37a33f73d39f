#pragma once

#include "app/script/calls.h"
#include "tests/game/npc_services/at_npc.h"

namespace test {

class AtHerald : public AtNpc {
protected:
    /// Chooses these lines of the herald's menu, one after the other.
    void askHerald(std::initializer_list<const char*> lines)
    {
        visit(sample::kHerald);
        for (const char* line : lines)
            choose(line);
    }

    /// Taps the button of the open box whose caption begins so; false when there is none.
    bool answerBox(const std::string& caption)
    {
        for (auto each = CEGUI::WindowManager::getSingleton().getIterator(); !each.isAtEnd(); ++each) {
            gui::Window& button = *each.getCurrentValue();
            if (gui::toUtf8(button.getText()).starts_with(caption) && button.isEffectiveVisible() &&
                dynamic_cast<CEGUI::PushButton*>(&button) && !gui::isDying(button)) {
                tapAt(gui::of(button).GetScreenPosOfCenter());
                return playFor(200), true;
            }
        }
        return false;
    }

    void tapCloseButton(const CDialog& dialog) { tapAt(gui::of(dialog.GetCloseBtn()).GetScreenPosOfCenter()); }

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
