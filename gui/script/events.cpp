#include "gui/script/events.h"

#include "gui/script/methods.h"

namespace gui {

template <>
inline constexpr const char* script::kClassName<MouseEventArgs> = "CEGUI::MouseEventArgs";
template <>
inline constexpr const char* script::kClassName<CEGUI::KeyEventArgs> = "CEGUI::KeyEventArgs";
template <>
inline constexpr const char* script::kClassName<CEGUI::DragDropEventArgs> = "CEGUI::DragDropEventArgs";

namespace {

using namespace script;

// The library leaves these to chance, an address among them.

void clear(MouseEventArgs& args)
{
    args.position = args.moveDelta = {0, 0};
    args.button = CEGUI::NoButton;
    args.wheelChange = 0;
    args.sysKeys = args.clickCount = 0;
}

void clear(CEGUI::KeyEventArgs& args)
{
    args.codepoint = 0;
    args.scancode = CEGUI::Key::Unknown;
    args.sysKeys = 0;
}

void clear(CEGUI::DragDropEventArgs& args)
{
    args.dragDropItem = nullptr;
}

void clear(WindowEventArgs&) {}

template <class Args>
Args emptyArguments(Window& window)
{
    Args args(&window);
    clear(args);
    return args;
}

/// (class, window)
template <class Args>
int makeArguments(lua_State* state)
{
    ::script::pushCopy(state, emptyArguments<Args>(requiredObjectAt<Window>(state, 2)), kClassName<Args>);
    return 1;
}

template <class Args>
void installMaker(lua_State* state)
{
    constexpr luaL_Reg makers[] = {
        {".call", makeArguments<Args>}, {"new", makeArguments<Args>}, {"new_local", makeArguments<Args>}};
    addMethods(state, kClassName<Args>, makers);
}

/// What is of another kind than the subscribers count on only gets their answer.
template <class Args>
void fireAs(Window& window, const String& event, EventArgs& given, const String& eventNamespace)
{
    if (dynamic_cast<Args*>(&given))
        return window.fireEvent(event, given, eventNamespace);
    auto args = emptyArguments<Args>(window);
    window.fireEvent(event, args, eventNamespace);
    given.handled += args.handled;
}

void fire(Window& window, const String& event, EventArgs& given, const String& eventNamespace)
{
    const auto begins = [&event](const char* word) { return event.find(word) == 0; };
    const auto fireIt = begins("Mouse")                        ? fireAs<MouseEventArgs>
                        : begins("Key") || begins("Character") ? fireAs<CEGUI::KeyEventArgs>
                        : begins("DragDrop")                   ? fireAs<CEGUI::DragDropEventArgs>
                                                               : fireAs<WindowEventArgs>;
    fireIt(window, event, given, eventNamespace);
}

/// (event, arguments [, namespace])
int fireEvent(lua_State* state)
{
    if (lua_isnil(state, 4))
        lua_settop(state, 3);
    return on<Window, fire>(state);
}

constexpr luaL_Reg kElementMethods[] = {{"fireEvent", fireEvent}};

} // namespace

void installEvents(lua_State* state)
{
    installMaker<MouseEventArgs>(state);
    installMaker<CEGUI::KeyEventArgs>(state);
    installMaker<CEGUI::DragDropEventArgs>(state);
    addMethods(state, "CEGUI::Element", kElementMethods);
}

} // namespace gui
