/*
 * Holds the one login manager, and a queue of received messages for owners without their own.
 * Startup creates the manager before the engine runs; until cleanup, logins are made with it and
 * found in it by id.
 */
#include "net/login/login.h"

#include "net/io/engine.h"
#include "net/login/login_impl.h"
#include "net/login/login_manager.h"

namespace authc {
namespace {

std::shared_ptr<LoginManager>& loginManager()
{
    static std::shared_ptr<LoginManager> manager;
    return manager;
}

aio::TaskQueue& pushedProtocols()
{
    static aio::TaskQueue queue;
    return queue;
}

} // namespace

LoginManager* getLoginManager()
{
    return loginManager().get();
}

void startup()
{
    if (loginManager())
        return;
    loginManager() = std::make_shared<LoginManager>();
    RegisterProtocols();
    aio::Engine::getInstance().startup();
}

void cleanup()
{
    if (!loginManager())
        return;
    loginManager()->CloseAll();
    aio::Engine::getInstance().cleanup();
    // The queued tasks hold a bare manager pointer, so they go after the network thread has ended
    // and before the manager is released.
    pushedProtocols().clear();
    UnregisterProtocols();
    loginManager().reset();
}

LoginPtr newLogin(Login::Param param, ILoginUI& owner)
{
    if (!loginManager())
        throw std::logic_error("the network isn't started");
    const auto login = std::make_shared<LoginImpl>(loginManager(), std::move(param), owner);
    loginManager()->add(login);
    return LoginPtr(login.get());
}

Login* getLogin(int64_t id)
{
    return loginManager() ? loginManager()->findLogin(id).get() : nullptr;
}

void PushProtocol(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol)
{
    // std::function needs a copyable callable, so the unique pointer becomes a shared one.
    pushedProtocols().push([=, protocol = std::shared_ptr(std::move(protocol))] { protocol->Process(manager, sid); });
}

void ProcessProtocol()
{
    pushedProtocols().runTasks();
}

} // namespace authc
