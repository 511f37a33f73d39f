/*
 * Connects Lua handlers to events and gestures. A subscribing call checks its arguments, builds a
 * ScriptHandler from the stack and gives the event source a copy of it, whose answer runs at each
 * event. That either queues the call in HandlersWait or pushes the error handler, function, self
 * and arguments and goes through script::call, reporting a failure with the window's name. All
 * copies share one connection, by which a queued call can tell that its subscription has ended.
 */
#include "gui/script/subscriptions.h"

#include "gui/script/additions.h"
#include "gui/script/methods.h"
#include "gui/system/error_place.h"
#include "gui/window/handlers_wait.h"
#include "gui/window/window_extras.h"

namespace gui {

using Connection = CEGUI::Event::Connection;

template <>
inline constexpr const char* script::kClassName<Connection> = "CEGUI::EventConnection";
template <>
inline constexpr const char* script::kClassName<CEGUI::Element> = "CEGUI::Element";
template <>
inline constexpr const char* script::kClassName<CEGUI::RenderTarget> = "CEGUI::RenderTarget";

namespace {

using namespace script;

void report(const std::string& failure, const EventArgs& args)
{
    // Lives to the end of the function, so that both branches below can name the window. It's
    // optional because not all events have one.
    std::optional<ErrorPlace> place;
    if (const Window* window = windowOf(args))
        place.emplace("window", window->getName());
    // The hook gets the places appended here, as in "... [window 'buy']"; the log adds them to
    // errors by itself, so there they'd appear twice.
    if (system().hooks.scriptError.isFilled())
        system().hooks.scriptError(fromUtf8(failure + ErrorPlace::describe()));
    else
        logError(fromUtf8(failure));
}

bool isThere(const WindowEventArgs& args)
{
    return isWindow(args.window);
}

bool isThere(const CEGUI::ElementEventArgs& args)
{
    return isWindow(args.element);
}

bool isThere(const CEGUI::RenderQueueEventArgs&)
{
    return true;
}

/// Has `handler` called later, with the same arguments if they are of one of these classes, unless their window has
/// gone or the subscription has ended by then.
template <class... Classes>
bool postpone(const ScriptHandler& handler, const EventArgs& args)
{
    // Copies the arguments by their class, since the originals end with the event. The checks run
    // when the call is due, because window and subscription may both go in between.
    const auto attempt = [&]<class Args>(const Args* given) {
        if (given)
            HandlersWait::add([handler, args = *given] {
                if (handler.isSubscribed() && isThere(args))
                    handler(args);
            });
        return given != nullptr;
    };
    // Stops at the first class that fits, so derived classes must be listed before their bases: a
    // MouseEventArgs taken as WindowEventArgs would lose the mouse's position.
    return (attempt(dynamic_cast<const Classes*>(&args)) || ...);
}

bool isHandler(lua_State* state, int index)
{
    // lua_isstring would let numbers through, hence the exact type.
    return lua_isfunction(state, index) || lua_type(state, index) == LUA_TSTRING;
}

/// (..., handler [, self [, errorHandler]])
void checkHandler(lua_State* state, int index)
{
    constexpr char kWanted[] = "must be a real function, or a string for late binding";
    if (!isHandler(state, index))
        luaL_error(state, "bad function passed to subscribe function. %s", kWanted);
    // A nil error handler is refused, only a missing one is fine. Self isn't checked, as it may be
    // any value.
    if (!lua_isnone(state, index + 2) && !isHandler(state, index + 2))
        luaL_error(state, "bad error handler function passed to subscribe function. %s", kWanted);
}

ScriptHandler handlerAt(lua_State* state, int index)
{
    // 0 is no place of the stack, so it can mean "not given". With the handler at 3 and nothing
    // after it, this yields 3, 0, 0. A nil self counts as given and is passed on.
    const auto given = [state](int place) { return lua_isnone(state, place) ? 0 : place; };
    return {state, index, given(index + 1), given(index + 2)};
}

/// (event, handler [, self [, errorHandler]])
template <class T>
int subscribeEvent(lua_State* state)
{
    T& source = requiredObjectAt<T>(state, 1);
    // All checks come before the handler and the name are made, for a script error may skip their
    // destructors.
    checkArgument<String>(state, 2);
    checkHandler(state, 3);
    push(state, handlerAt(state, 3).subscribeTo(source, checkedArgumentAt<String>(state, 2)));
    return 1;
}

/// (handler [, self [, errorHandler]])
template <Gesture::GestureRecognizerType Type>
int subscribeGesture(lua_State* state)
{
    Window& window = requiredObjectAt<Window>(state, 1);
    checkHandler(state, 2);
    auto& recognizer = of(window).gestures().recognizer(Type);
    // The connection isn't handed to the script, unlike that of subscribeEvent.
    handlerAt(state, 2).subscribeTo(recognizer, recognizer.EventGestureRecognized);
    return 0;
}

bool connected(Connection& connection)
{
    return connection->connected();
}

void disconnect(Connection& connection)
{
    connection->disconnect();
}

template <class T>
constexpr luaL_Reg kSourceMethods[] = {{"subscribeEvent", subscribeEvent<T>}};

constexpr luaL_Reg kGestureMethods[] = {
    {"subscriberEventLongPress", subscribeGesture<Gesture::GestureRecognizerType::LongPress>},
    {"subscriberEventDrag", subscribeGesture<Gesture::GestureRecognizerType::Pan>},
};

constexpr luaL_Reg kConnectionMethods[] = {{"connected", on<Connection, connected>},
                                           {"disconnect", on<Connection, disconnect>}};

} // namespace

// Keeps the main thread, since a coroutine that subscribes may be collected before the event
// comes. The values are still read from the stack of the caller.
ScriptHandler::ScriptHandler(lua_State* state, int function, int self, int errorHandler)
    : m_state(::script::mainThread(state))
{
    const auto keepFunction = [state](int index) {
        ::script::pushFunction(state, index);
        const ::script::Value kept(state, -1);
        lua_pop(state, 1);
        return kept;
    };
    m_function = keepFunction(function);
    if (errorHandler)
        m_errorHandler = keepFunction(errorHandler);
    if (self)
        m_self.emplace(state, self);
}

Connection ScriptHandler::subscribeTo(CEGUI::EventSet& source, const String& event)
{
    // Must precede subscribeEvent: the event copies this object, and the copy has to share the
    // place that the connection is then written to. Otherwise it would look never subscribed, and
    // so count as subscribed forever.
    m_subscription = std::make_shared<Connection>();
    return *m_subscription = source.subscribeEvent(event, *this);
}

std::optional<bool> ScriptHandler::answer(const EventArgs& args) const
{
    // The real answer isn't known yet, so a postponed event counts as handled. Arguments of other
    // classes can't be kept, and their handler runs at once.
    if (HandlersWait::now() && postpone<MouseEventArgs, CEGUI::ActivationEventArgs, WindowEventArgs,
                                        CEGUI::ElementEventArgs, CEGUI::RenderQueueEventArgs>(*this, args))
        return true;

    lua_State* const state = m_state; // the handler may end its subscription, and this object
    const int top = lua_gettop(state);
    m_errorHandler.push(state);
    m_function.push(state);
    if (m_self)
        m_self->push(state);
    // Has to be asked before the push, which makes Lua hold the arguments in any case.
    const bool isForwarded = ::script::isHeld(state, &args); // by an outer handler, which goes on with them
    ::script::pushObject(state, &args, kClassName<EventArgs>, {});
    // The error handler lies at top + 1 and the function above it, neither of which is an
    // argument. With self there are 4 values, so 4 - 2 = 2 arguments; without it, 1.
    const std::optional<std::string> failure = ::script::call(state, lua_gettop(state) - top - 2, 1, top + 1);
    // Only a real false refuses. nil, as from a handler that returns nothing, would also read as
    // false, hence the test for a boolean.
    const bool refuses = !failure && lua_isboolean(state, -1) && !lua_toboolean(state, -1);
    // The arguments die with the event, so Lua must let go of them, but only the outermost handler
    // that got them may do it.
    if (!isForwarded)
        ::script::forget(state, &args);
    lua_settop(state, top);
    if (!failure)
        return !refuses;
    // An empty failure is not reported, yet still gives no answer.
    if (!failure->empty())
        report(*failure, args);
    return {};
}

ScriptHandler scriptHandler(const String& function)
{
    lua_State* state = scriptsOfGui();
    if (!state)
        throw CEGUI::InvalidRequestException("'" + function + "' cannot be called: there are no scripts");
    tolua_pushguistring(state, function);
    // The handler keeps its own hold on the name, so the stack can be restored before returning.
    // It was never subscribed, and so counts as subscribed.
    const ScriptHandler handler(state, -1);
    lua_pop(state, 1);
    return handler;
}

void installSubscriptions(lua_State* state)
{
    // One for each class that the library has bound apart, for they are no event sets to scripts.
    addMethods(state, kClassName<CEGUI::EventSet>, kSourceMethods<CEGUI::EventSet>);
    addMethods(state, kClassName<CEGUI::Element>, kSourceMethods<CEGUI::Element>);
    addMethods(state, kClassName<CEGUI::RenderTarget>, kSourceMethods<CEGUI::RenderTarget>);
    addMethods(state, kClassName<Window>, kGestureMethods);
    addMethods(state, kClassName<Connection>, kConnectionMethods);
}

} // namespace gui
