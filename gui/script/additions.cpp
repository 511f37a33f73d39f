/*
 * Changes what Lua scripts find in CEGUI's windows, window manager and GUI system, and remembers
 * the Lua state they run in. installScriptAdditions stores that state, opens the runtime and calls
 * the installers in a fixed order, adding the tables below on the way. Those tables bind small
 * functions, or members of WindowExtras and System, through the call templates.
 * removeScriptAdditions forgets the state and drops the global table CEGUI, while nameLikeLibrary
 * copies into that table what only the global table gui has.
 */
#include "gui/script/additions.h"

#include "gui/resources/layouts.h"
#include "gui/script/animations.h"
#include "gui/script/argument_rules.h"
#include "gui/script/events.h"
#include "gui/script/execution.h"
#include "gui/script/iterators.h"
#include "gui/script/library_methods.h"
#include "gui/script/library_rules.h"
#include "gui/script/list_items.h"
#include "gui/script/methods.h"
#include "gui/script/resources.h"
#include "gui/script/subscriptions.h"
#include "gui/script/unsigned_numbers.h"
#include "gui/system/system.h"
#include "gui/system/window_types.h"
#include "gui/widgets/editbox.h"
#include "gui/window/handlers_wait.h"
#include "gui/window/property_access.h"
#include "gui/window/window_extras.h"
#include "script/runtime.h"

namespace gui {
namespace {

// Null means that there are no scripts. installScriptAdditions sets it and removeScriptAdditions
// empties it.
lua_State* scripts = nullptr;

using namespace script;
using Extras = WindowExtras;

// Binds a function that works on a window's extras. Scripts hold the window itself, so argument 1
// must be one, and of() turns it into the object that Function is given.
template <auto Function>
int onExtras(lua_State* state)
{
    // The object is found here and handed over, since the type that Function takes is not the one
    // the script holds.
    return call(state, Function, of(requiredObjectAt<Window>(state, 1)));
}

// Fixes the class, so that the tables name the function alone.
template <auto Function>
constexpr lua_CFunction onWindow = on<Window, Function>;

/// CEGUI.gesturePhase(args): 1, 2 or 3 for the arguments of a gesture's handler.
int gesturePhase(lua_State* state)
{
    tolua_Error error;
    // tolua_tousertype hands out the stored pointer without a look at its type, so the check has
    // to come first. The dynamic_cast then tells a gesture's arguments from those of other events.
    const auto* args =
        tolua_isusertype(state, 1, "const CEGUI::EventArgs", 0, &error)
            ? dynamic_cast<GestureEventArgs*>(static_cast<EventArgs*>(tolua_tousertype(state, 1, nullptr)))
            : nullptr;
    // Null here means either a value that is no EventArgs or the arguments of another event.
    // luaL_typerror leaves the function by a Lua error.
    if (!args)
        return luaL_typerror(state, 1, "GestureEventArgs");
    // Scripts get the enumerator's own value, so renumbering the phases would change what their
    // handlers see.
    lua_pushinteger(state, static_cast<int>(args->d_Recognizer->phase()));
    return 1;
}

void addChildWindow(Window& parent, Window* child)
{
    // Null and the window itself are passed over without an error. The rule wantOutsiderOrSelf
    // lets the window itself through for the same reason.
    if (child && child != &parent)
        parent.addChild(child);
}

void removeChildWindow(Window& parent, Window* child)
{
    // A null child is ignored, so a script may pass one that it no longer has.
    if (child)
        parent.removeChild(child);
}

/// The library goes on with the parent, which a handler may have taken away.
void moveToBack(Window& window)
{
    // It must be a named local, which lasts to the end of the function. A temporary would be gone
    // before moveToBack runs.
    const HandlersWait untilItIsThere;
    window.moveToBack();
}

void destroyChild(Window& parent, Window& child)
{
    // destroyWindow takes a window from anywhere, so without this check a script could destroy one
    // through a parent it doesn't belong to. Only direct children pass.
    if (!parent.isChild(&child))
        throw CEGUI::InvalidRequestException("destroyChild: it is no child of this window");
    CEGUI::WindowManager::getSingleton().destroyWindow(&child);
}

void destroyNamedChild(Window& parent, const String& path)
{
    // The name may be a path such as "frame/button", so this reaches deeper than destroyChild
    // does. getChild throws when nothing has that name.
    CEGUI::WindowManager::getSingleton().destroyWindow(parent.getChild(path));
}

/// (child or its name)
int destroyChildAt(lua_State* state)
{
    // lua_isstring also holds for numbers, so a number is taken for a name.
    return lua_isstring(state, 2) ? onWindow<destroyNamedChild>(state) : onWindow<destroyChild>(state);
}

Window* getChildAtIdx(Window& parent, size_t index)
{
    // The library indexes its list without a check. With three children 0 to 2 are valid, and with
    // none no index is.
    if (index >= parent.getChildCount())
        throw CEGUI::InvalidRequestException("getChildAtIdx: index out of range");
    return parent.getChildAtIdx(index);
}

/// Scripts compare flags with "True" and "False"; the library writes its own in small letters.
String getProperty(Window& window, const String& name)
{
    // The qualification matters: a plain getProperty would mean this very function, which would
    // then call itself without end.
    const String value = gui::getProperty(window, name);
    // The declared type of the property decides, not its text. The "true" of a bool property
    // becomes "True", while a text property that reads "true" keeps its small letters.
    if (window.getPropertyInstance(name)->getDataType() != CEGUI::PropertyHelper<bool>::getDataTypeName())
        return value;
    return CEGUI::PropertyHelper<bool>::fromString(value) ? "True" : "False";
}

bool isPropertyPresent(Window& window, const String& name)
{
    return hasProperty(window, name);
}

CEGUI::Editbox* GetNextEditBox(Extras& parent, int tabIndex)
{
    return parent.GetNextEditBox(tabIndex);
}

void SetAlignWindow(Extras& window, Window* follower, int side)
{
    // The range is tested before the cast, so a number outside the enumeration, such as -1, means
    // None instead of an unknown enumerator.
    const bool isSide = side >= 0 && side <= static_cast<int>(WindowAlignType::Above);
    window.SetAlignWindow(follower, isSide ? static_cast<WindowAlignType>(side) : WindowAlignType::None);
}

Window* getWindow(System&, const String& name)
{
    return findWindow(name);
}

bool isWindowPresent(System&, const String& name)
{
    return findWindow(name) != nullptr;
}

Window* createNamedWindow(System&, const String& type, const String& name)
{
    return &createWindow(type, name);
}

Window* loadLayoutFromFile(System&, const String& file, const String& resourceGroup)
{
    return loadLayout(file, {}, resourceGroup);
}

Window* loadLayoutFromString(System&, const String& layout)
{
    return loadLayoutText(layout);
}

void setColouredText(Window& window, const String& text, uint32_t argb)
{
    // The colour goes into the text as a tag in front: 0xFFFF0000 gives [colour='FFFF0000']
    // followed by the text. With 0 the text is set as it came.
    window.setText(argb ? "[colour='" + CEGUI::PropertyHelper<Colour>::toString(Colour(argb)) + "']" + text : text);
}

/// (text [, colour]), where the colour 0 is the window's own.
int setText(lua_State* state)
{
    // The bound function wants three arguments. Cutting the stack to two first removes an explicit
    // nil, so that setText("a") and setText("a", nil) both arrive as window, "a" and 0.
    if (lua_isnoneornil(state, 3)) {
        lua_settop(state, 2);
        lua_pushinteger(state, 0);
    }
    return onWindow<setColouredText>(state);
}

// These names are what scripts call, so odd spellings have to stay. The argument rules also find
// methods by name: renaming addChildWindow, removeChildWindow or destroyChild here would leave it
// without its rules.
constexpr luaL_Reg kWindowMethods[] = {
    {"setText", setText},
    {"setProperty", onWindow<gui::setProperty>},
    {"addChildWindow", onWindow<addChildWindow>},
    {"removeChildWindow", onWindow<removeChildWindow>},
    {"moveToBack", onWindow<moveToBack>},
    {"getChildAtIdx", onWindow<getChildAtIdx>},
    {"getProperty", onWindow<getProperty>},
    {"isPropertyPresent", onWindow<isPropertyPresent>},
    // In place of the library's, which must not be used.
    {"destroyChild", destroyChildAt},
    {"setModalState", onExtras<&Extras::setModal>},
    {"getModalState", onExtras<&Extras::isModal>},

    {"SetAlignWindow", onExtras<SetAlignWindow>},
    {"isModalAfterShow", onExtras<&Extras::isModalAfterShow>},
    {"isAllowModalState", onExtras<&Extras::isAllowModalState>},
    {"setTopMost", onExtras<&Extras::setTopMost>},
    {"isTopMost", onExtras<&Extras::isTopMost>},
    {"setAlwaysOnBottom", onExtras<&Extras::setAlwaysOnBottom>},
    {"SetDisplaySizeEnable", onExtras<&Extras::SetDisplaySizeEnable>},
    {"SetDisplaySizeChangePosEnable", onExtras<&Extras::SetDisplaySizeChangePosEnable>},
    {"SetInParentCenter", onExtras<&Extras::SetInParentCenter>},
    {"CheckWndPos", onExtras<&Extras::CheckWndPos>},
    {"CheckLeftTopPos", onExtras<&Extras::CheckLeftTopPos>},
    {"offsetPixelPosition", onExtras<&Extras::offsetPixelPosition>},
    {"CenterInParent", onExtras<&Extras::CenterInParent>},
    {"MoveToHorzCenter", onExtras<&Extras::MoveToHorzCenter>},
    {"MoveToVertCenter", onExtras<&Extras::MoveToVertCenter>},
    {"SetWndCenterInParentXPos", onExtras<&Extras::SetWndCenterInParentXPos>},
    {"SetWndCenterInParentYPos", onExtras<&Extras::SetWndCenterInParentYPos>},
    {"GetScreenPos", onExtras<&Extras::GetScreenPos>},
    {"GetScreenPosOfCenter", onExtras<&Extras::GetScreenPosOfCenter>},
    {"GetXOffset", onExtras<&Extras::GetXOffset>},
    {"GetYOffset", onExtras<&Extras::GetYOffset>},
    {"GetTopLeftPosOnParent", onExtras<&Extras::GetTopLeftPosOnParent>},
    {"isMouseOnThisWnd", onExtras<&Extras::isMouseOnThisWnd>},
    {"setScale", onExtras<&Extras::setScale>},
    {"getScale", onExtras<&Extras::getScale>},
    {"SetWidthClip", onExtras<&Extras::SetWidthClip>},
    {"GetWidthClip", onExtras<&Extras::GetWidthClip>},
    {"BeginCreateEffect", onExtras<&Extras::BeginCreateEffect>},
    {"EndCreateEffect", onExtras<&Extras::EndCreateEffect>},
    {"BeginCloseEffect", onExtras<&Extras::BeginCloseEffect>},
    {"EndCloseEffect", onExtras<&Extras::EndCloseEffect>},
    {"FlyToScreenPoint", onExtras<&Extras::FlyToScreenPoint>},
    {"FlyToWndCenter", onExtras<&Extras::FlyToWndCenter>},
    {"FlyFromPointToWndCenter", onExtras<&Extras::FlyFromPointToWndCenter>},
    {"StartFlash", onExtras<&Extras::StartFlash>},
    {"StopFlash", onExtras<&Extras::StopFlash>},
    {"setDieTime", onExtras<&Extras::setDieTime>},
    {"getDieTime", onExtras<&Extras::getDieTime>},
    {"setDieingState", onExtras<&Extras::setDieingState>},
    {"getDieingState", onExtras<&Extras::getDieingState>},
    {"EnableLongPress", onExtras<&Extras::EnableLongPress>},
    {"EnableDrag", onExtras<&Extras::EnableDrag>},
    {"SetHandleDragMove", onExtras<&Extras::SetHandleDragMove>},
    {"SetGuideState", onExtras<&Extras::SetGuideState>},
    {"HasGuide", onExtras<&Extras::HasGuide>},
    {"SetMouseLeaveReleaseInput", onExtras<&Extras::SetMouseLeaveReleaseInput>},
    {"isInputFocus", onExtras<&Extras::isInputFocus>},
    {"OnShiedUI", onExtras<&Extras::OnShiedUI>},
    {"OnShowUI", onExtras<&Extras::OnShowUI>},
    {"ShieAll", onExtras<&Extras::ShieAll>},
    {"ShowAll", onExtras<&Extras::ShowAll>},
    {"isExistNonAutoChildren", onExtras<&Extras::isExistNonAutoChildren>},
    {"cleanupNonAutoChildren", onExtras<&Extras::cleanupNonAutoChildren>},
    {"cleanupAllEvent", onExtras<&Extras::cleanupAllEvent>},
    {"setAllChildrenMousePassThroughEnabled", onExtras<&Extras::setAllChildrenMousePassThroughEnabled>},
    {"isParentMousePassThroughEnabled", onExtras<&Extras::isParentMousePassThroughEnabled>},
    {"isAllChildrenShow", onExtras<&Extras::isAllChildrenShow>},
    {"isAllChildrenHide", onExtras<&Extras::isAllChildrenHide>},
    {"SetAllChildrenVis", onExtras<&Extras::SetAllChildrenVis>},
    {"GetNextEditBox", onExtras<GetNextEditBox>},
    {"setNeedRender", onExtras<&Extras::setNeedRender>},
    {"SetTextColor", onExtras<&Extras::SetTextColor>},
    {"SetBorderInf", onExtras<&Extras::SetBorderInf>},
};

// The methods belong to the window manager's class but are bound by onSystem, which is why the
// functions above take a System that they ignore.
constexpr luaL_Reg kWindowManagerMethods[] = {
    {"getWindow", onSystem<getWindow>},
    {"isWindowPresent", onSystem<isWindowPresent>},
    {"loadWindowLayout", onSystem<&System::loadWindowLayout>},
    {"createWindow", onSystem<createNamedWindow>},
    {"loadLayoutFromFile", onSystem<loadLayoutFromFile>},
    {"loadLayoutFromString", onSystem<loadLayoutFromString>},
};

constexpr luaL_Reg kSystemMethods[] = {
    {"getGUISheet", onSystem<&System::getGUISheet>},
    {"setGUISheet", onSystem<&System::setGUISheet>},
    {"getModalTarget", onSystem<&System::getModalTarget>},
    {"setModalTarget", onSystem<&System::setModalTarget>},
    {"getKeyboardTargetWindow", onSystem<&System::getKeyboardTargetWindow>},
    {"SetKeyBordTagetWnd", onSystem<&System::SetKeyBordTagetWnd>},
    {"UpdateKeyBoardTargetWnd", onSystem<&System::UpdateKeyBoardTargetWnd>},
    {"setDefaultKeyboardTarget", onSystem<&System::setDefaultKeyboardTarget>},
    {"getTargetWndAtPosition", onSystem<&System::getTargetWndAtPosition>},
    {"GetDisplayFactByBase", onSystem<&System::GetDisplayFactByBase>},
    {"PlayUISound", onSystem<&System::PlayUISound>},
};

// They go into the table CEGUI itself and not into a class, so scripts call them without an
// object.
constexpr luaL_Reg kFunctions[] = {{"gesturePhase", gesturePhase}};

} // namespace

lua_State* scriptsOfGui()
{
    return scripts;
}

void installScriptAdditions(lua_State* state)
{
    // Stored ahead of the installers, so that scriptsOfGui already answers while they run.
    scripts = state;
    ::script::openRuntime(state);
    installLibraryRules(state);
    installEvents(state);
    installSubscriptions(state);
    installExecution(state);
    installListItems(state);
    installResources(state);
    installAnimations(state);
    // The library's classes must be open by now, because methods are added to classes found by
    // their names.
    addMethods(state, kClassName<Window>, kWindowMethods);
    addMethods(state, "CEGUI::WindowManager", kWindowManagerMethods);
    addMethods(state, "CEGUI::System", kSystemMethods);
    installLibraryMethods(state);
    installUnsignedNumbers(state);
    // This wraps the methods that stand in the classes at this moment, so it has to follow the
    // additions above. A destroyChild added afterwards would replace the wrapped one and run
    // without its rules.
    installArgumentRules(state);
    installIterators(state);
    // Leaves the table on top of the stack for addFunctions, which is given no name to find it by.
    lua_getglobal(state, "CEGUI");
    addFunctions(state, kFunctions);
}

void removeScriptAdditions()
{
    // Emptied before anything else, so scriptsOfGui answers null from here on and a second call
    // returns at once.
    lua_State* state = std::exchange(scripts, nullptr);
    if (!state)
        return;
    // Only the global name goes; what scripts have stored in variables of their own stays with
    // them. The raw access passes by any metatable of the globals.
    lua_pushliteral(state, "CEGUI");
    lua_pushnil(state);
    lua_rawset(state, LUA_GLOBALSINDEX);
}

void nameLikeLibrary(lua_State* state)
{
    lua_getglobal(state, "CEGUI");
    lua_getglobal(state, "gui");
    // Positions are counted from the two tables just pushed. On an empty stack the library is 1,
    // ours 2, the key 3, the value 4 and the name looked up 5.
    const int ours = lua_gettop(state), library = ours - 1;
    // Cutting the stack back to the key serves both ways through the body, since lua_next needs
    // the key on top to find the next pair.
    for (lua_pushnil(state); lua_next(state, ours); lua_settop(state, ours + 1)) {
        lua_pushvalue(state, ours + 1);
        lua_rawget(state, library);
        if (!lua_isnil(state, -1))
            continue;
        // lua_rawset takes both values off the stack, so it gets copies and the loop keeps its
        // key. The write goes to the library's table, not to the one being walked.
        lua_pushvalue(state, ours + 1);
        lua_pushvalue(state, ours + 2);
        lua_rawset(state, library);
    }
    // lua_next has taken the last key away, so this removes the two tables and leaves the caller's
    // stack as it was.
    lua_settop(state, library - 1);
}

} // namespace gui
