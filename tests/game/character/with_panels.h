/*
 * Gives panel tests in the world their common helpers: attributes and experience come in as server
 * messages, and so take the path of real ones, while small readers tell what a window or the
 * latest tip shows.
 */
#pragma once

#include "game/role/role.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "samples/server/game/role/role.h"
#include "tests/game/fixture/in_world.h"
#include "ui/effects/ui_effects.h"

namespace test {

class WithPanels : public InWorld {
protected:
    WithPanels() : InWorld(1280, 720) {}

    void setAttributes(std::map<int, float> values)
    {
        kestal::gsp::attr::SRefreshRoleData changed;
        changed.datas = std::move(values);
        receive(changed);
    }

    void setExperience(int64_t experience)
    {
        kestal::gsp::SRefreshUserExp changed;
        changed.exp = experience;
        receive(changed);
    }

    static float fillOf(const std::string& bar)
    {
        return std::stof(window(bar).getProperty("CurrentProgress").c_str());
    }
    static bool glows(const std::string& name) { return ui::UIEffects::IsWindowHaveEffect(&window(name)); }
    // Checked first, because back() on an empty list is undefined.
    static std::string lastTip() { return tips().empty() ? "" : tips().back(); }
};

} // namespace test
