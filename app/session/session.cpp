/*
 * Hooks the login manager into the game's frame: its slot among the managers, the hook that clears
 * it, its script bindings and the message handlers that lead from the role list into the world.
 */
#include "app/session/session.h"

#include "app/frame/hooks.h"
#include "app/frame/managers.h"
#include "app/session/login_manager.h"
#include "app/session/world_entry.h"
#include "net/protocol/handlers.h"
#include "protocol/common.h"
#include "script/containers.h"

// Made by add_script_bindings.
void openSessionBindings(lua_State* state);

void app::registerSession()
{
    ManagerSlot& login = managers().add<CLoginManager>(Manager::login);
    // The manager is looked up at each call, not captured, because world_entry.cpp swaps the
    // instance when the player changes servers. Only clearLogin allows for there being none.
    login.init = [] { GetLoginManager()->Init(); };
    login.tick = [](int now, int delta) { GetLoginManager()->Run(now, delta); };
    login.draw = [](int) { GetLoginManager()->Draw(); };
    hooks().clearLogin = [] {
        if (const auto manager = GetLoginManager())
            manager->Clear();
    };
    hooks().scriptBindings.push_back([](lua_State* state) {
        script::ContainerBinding<CLoginManager::RoleList>::open(state, "std::vector<kestal::gsp::RoleInfo>",
                                                                "kestal::gsp::RoleInfo");
        openSessionBindings(state);
    });

    ProtocolHandlers& handlers = ProtocolHandlers::instance();
    CLoginManager::registerMessages(handlers);
    handlers.on<kestal::gsp::SEnterWorld>([](const kestal::gsp::SEnterWorld& entry) { enterWorld(entry.roledetail); });
}
