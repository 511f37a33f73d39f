#pragma once

#include "app/script/calls.h"
#include "game/role/data/role_data.h"
#include "game/role/skills/skill_manager.h"
#include "protocol/attr.h"
#include "tests/game/bag/with_bag.h"

namespace test {

/// Scripts write down what they hear, so the order of events and script calls is one text.
class WithRole : public WithBag {
protected:
    /// Events of the manager that `getter` answers, without their "Event".
    static void hear(const std::string& getter, std::initializer_list<std::string> events)
    {
        for (const std::string& event : events)
            RunScriptString((getter + "().Event" + event + ":InsertScriptFunctor(" + noteTaker(event) + ")").c_str());
    }

    static void hearCalls(std::initializer_list<std::string> functions)
    {
        for (const std::string& function : functions)
            RunScriptString((function + " = " + noteTaker(function)).c_str());
    }

    static std::string noteTaker(const std::string& name)
    {
        return "function(...) notes = (notes and notes .. ' ' or '') .. '" + name +
               "' .. (... and '(' .. table.concat({...}, ',') .. ')' or '') end";
    }

    /// Since the last time.
    static std::string heard() { return evaluate("(function() local all = notes notes = nil return all or '' end)()"); }

    static CMainRoleDataManager& data() { return *GetMainRoleDataManager(); }
    static CRoleSkillManager& skills() { return *GetRoleSkillManager(); }

    void refresh(std::map<int, float> attributes)
    {
        kestal::gsp::attr::SRefreshRoleData message;
        message.datas = std::move(attributes);
        receive(message);
    }
};

} // namespace test
