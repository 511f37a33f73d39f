/*
 * Connects the companions' server messages to the scripts and to the frame loop.
 * registerCompanions adds the data manager, fills the slot that ticks the battle order dialog, and
 * sets a handler for each message type. The handlers keep no state: they unpack a message and call
 * a function of the script's XiakeMng, with plain numbers or with a table built on the Lua stack.
 */
#include "app/frame/managers.h"
#include "app/script/calls.h"
#include "base/log.h"
#include "game/activities/companions/battle_order.h"
#include "game/activities/companions/companion_data.h"
#include "game/activities/registration.h"
#include "net/protocol/handlers.h"
#include "protocol/attr.h"
#include "protocol/xiake.h"

#include <lua.hpp>

namespace {

/// The script gets `{ xiakekey = 7, datas = { ["140"] = 120 } }`.
void handValuesToScripts(const kestal::gsp::attr::SRefreshXiaKeData& message)
{
    // Without a script engine the message is dropped.
    ScriptEngine* engine = GetScriptEngine();
    if (!engine)
        return;
    lua_State* state = engine->getLuaState();
    // Room for no array items and two named fields. This outer table stays on the stack until the
    // call at the end.
    lua_createtable(state, 0, 2);
    lua_pushnumber(state, message.xiakekey);
    // lua_setfield pops the value it stores, so the table is on top again for the next push.
    lua_setfield(state, -2, "xiakekey");
    lua_createtable(state, 0, static_cast<int>(message.datas.size()));
    for (const auto& [attribute, value] : message.datas) {
        lua_pushnumber(state, value);
        // The key is text: attribute 140 becomes "140", and a script that looks up the number 140
        // finds nothing.
        lua_setfield(state, -2, std::to_string(attribute).c_str());
    }
    lua_setfield(state, -2, "datas");
    // The 1 counts the arguments on the stack, here the outer table.
    engine->executeGlobalFunction("XiakeMng.RefreshXiake", 1);
}

void handSkillToScripts(const char* function, int key, int skill, int experience)
{
    base::logVerbose("%d, %d, %d", key, skill, experience);
    CallScriptFunction(function, key, skill, experience);
}

/// That it came is traced with what becomes of each message.
template <class Message>
void onlyTrace()
{
    ProtocolHandlers::instance().on<Message>([](const Message&) {});
}

} // namespace

void game::registerCompanions()
{
    using namespace kestal::gsp::xiake;
    app::managers().add<CXiaKeDataManager>(app::Manager::xiaKeData);
    app::ManagerSlot& order = app::managers()[app::Manager::battleOrder];
    order.exists = [] { return CDaxiaBattleOrderDlg::GetSingleton() != nullptr; };
    // The singleton is dereferenced unchecked, so this tick relies on `exists` having been asked
    // first.
    order.guiTick = [](int now, int delta) { CDaxiaBattleOrderDlg::GetSingleton()->Tick(now, delta); };

    ProtocolHandlers& handlers = ProtocolHandlers::instance();
    handlers.on<SSkillInfo>([](const SSkillInfo& skill) {
        handSkillToScripts("XiakeMng.RefreshSkillInfo", skill.xiakekey, skill.skillid, skill.skillexp);
    });
    handlers.on<SUpgradeSkillPreview>([](const SUpgradeSkillPreview& skill) {
        handSkillToScripts("XiakeMng.UpgradeSkillPreview", skill.xiakekey, skill.skillid, skill.addexp);
    });
    // One script call for each entry; an empty map makes none.
    handlers.on<SOpenXiakeJiuguan>([](const SOpenXiakeJiuguan& tavern) {
        for (const auto& [key, value] : tavern.datas) {
            base::logVerbose("%d,%d", key, value);
            CallScriptFunction("XiakeMng.ProcessSOpenXiakeJiuguan", key, value);
        }
    });
    handlers.on<kestal::gsp::attr::SRefreshXiaKeData>(handValuesToScripts);
    onlyTrace<SReqXiakeSWTask>();
    onlyTrace<SRefreshXiakeExp>();
    onlyTrace<SSendXiakePracticeResult>();
}
