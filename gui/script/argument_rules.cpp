/*
 * Puts checks in front of CEGUI's methods, so that a bad argument from a script becomes a Lua
 * error before the library sees it. Each row of kRules joins a class and some of its methods to a
 * function that returns a Fault. installArgumentRules replaces those methods by closures of
 * callByRules, which hold the former method and pointers to its rules. At a call the rules run in
 * the order of the table; the first fault is raised, and without one the method gets its arguments
 * unchanged. The methods have to be bound beforehand.
 */
#include "gui/script/argument_rules.h"

#include "gui/script/methods.h"
#include "gui/system/system.h"
#include "gui/system/window_types.h"
#include "gui/widgets/lists/list_item.h"
#include "gui/widgets/lists/tree.h"
#include "gui/widgets/standard.h"
#include "gui/window/internals.h"
#include "gui/window/nesting.h"
#include "gui/window/parts.h"
#include "script/classes.h"

#include <cmath>
#include <ranges>

namespace gui {
namespace {

// Each rule runs before the library's method and looks for a fault in its arguments, of which the first is the object.
// What is of another type it leaves to the method, which may take that too.

struct Fault {
    // Counted as on Lua's stack, where the object is 1 and the first argument after it 2.
    int position = 0;           ///< 0 when it is no argument's.
    const char* text = nullptr; ///< Null when there is none.
};

Fault refuse(lua_State*)
{
    // Position 0 makes callByRules raise a plain error that blames no argument.
    return {0, "scripts cannot do this"};
}

// Null stands for a missing argument, nil or another type. The rules mostly take null as no reason
// to object, which leaves such a value to the method's own check.
template <class T>
T* argument(lua_State* state, int index)
{
    tolua_Error error;
    // The type is checked first, because tolua_tousertype returns the stored pointer whatever it
    // points to.
    return tolua_isusertype(state, index, script::kClassName<T>, 0, &error)
               ? static_cast<T*>(tolua_tousertype(state, index, nullptr))
               : nullptr;
}

/// For times and positions that the frame works with later.
Fault wantFinite(lua_State* state)
{
    // Runs from the last argument down to 2, leaving out the object. The number is judged as a
    // float, because 1e300 is finite as a double but infinite once the library stores it.
    for (int index = lua_gettop(state); index > 1; --index)
        if (lua_type(state, index) == LUA_TNUMBER && !std::isfinite(static_cast<float>(lua_tonumber(state, index))))
            return {index, "a finite number expected"};
    return {};
}

template <int... Positions>
Fault wantChild(lua_State* state)
{
    const auto* parent = argument<Window>(state, 1);
    // Checks several positions in turn, as swapChildren needs with 2 and 3, and blames the first
    // that is no child.
    for (const int position : {Positions...})
        if (const auto* child = argument<Window>(state, position); parent && child && !parent->isChild(child))
            return {position, "it is no child of this window"};
    return {};
}

Fault wantOutsider(lua_State* state)
{
    const auto* parent = argument<Window>(state, 1);
    const auto* child = argument<Window>(state, 2);
    // reasonAgainst returns null when the child may go in, and otherwise the text that the script
    // gets to read.
    const char* reason = parent && child ? reasonAgainst(*parent, *child) : nullptr;
    return reason ? Fault{2, reason} : Fault{};
}

/// For a method that ignores the window itself.
Fault wantOutsiderOrSelf(lua_State* state)
{
    // Two nulls are equal as well, so arguments of other types pass here and are left to the
    // method.
    return argument<Window>(state, 1) == argument<Window>(state, 2) ? Fault{} : wantOutsider(state);
}

/// The child at that position, by its address, name or id.
const Window* childArgument(lua_State* state, int index)
{
    const auto* parent = argument<Window>(state, 1);
    // Without a window as object, as with the window manager's destroyWindow, there is no parent
    // to search, so only a window passed as such is recognized.
    if (!parent || lua_type(state, index) == LUA_TUSERDATA)
        return argument<Window>(state, index);
    // The type is asked for, not lua_isnumber, since that would also hold for a name made of
    // digits.
    if (lua_type(state, index) == LUA_TNUMBER) {
        const auto id = ::script::toNumber<unsigned>(lua_tonumber(state, index));
        // isChild comes first because getChild throws when there is none. An unknown child gives
        // null and is left to the method.
        return parent->isChild(id) ? parent->getChild(id) : nullptr;
    }
    const String name = tolua_toguistring(state, index, "");
    return parent->isChild(name) ? parent->getChild(name) : nullptr;
}

// Position 2 looks at a child that is to be removed. Position 1 looks at the object itself, for
// methods such as setName.
template <int Position>
Fault wantNoPart(lua_State* state)
{
    const Window* child = childArgument(state, Position);
    return child && isPart(*child) ? Fault{Position, "it is a part of its parent"} : Fault{};
}

template <class Item>
Fault wantFreeItem(lua_State* state)
{
    // An item belongs to one list, which may delete it; in a second list it would be left
    // dangling.
    auto* item = argument<Item>(state, 2);
    return item && isInList(*item) ? Fault{2, "it is in a list already"} : Fault{};
}

// Counts the branch itself and the deepest chain below it: 1 without children, 3 with a child that
// has a child.
int levelsOf(const CEGUI::TreeItem& branch)
{
    int within = 0;
    // The cast is there because the library's getItemList isn't const; nothing is changed through
    // it.
    for (const CEGUI::TreeItem* item : const_cast<CEGUI::TreeItem&>(branch).getItemList())
        within = std::max(within, levelsOf(*item));
    return within + 1;
}

Fault wantFreeBranch(lua_State* state)
{
    const auto* item = argument<CEGUI::TreeItem>(state, 2);
    // Only our own TreeItem knows the branch it lies in. For another kind this is null, and the
    // item's own levels alone are counted.
    const auto* branch = dynamic_cast<const TreeItem*>(argument<CEGUI::TreeItem>(state, 1));
    if (!item)
        return {};
    // The walk up adds one for each branch above the item. An item with children counts 2, and put
    // into a branch that lies in a top one it gives 2 + 2 = 4.
    int levels = levelsOf(*item);
    for (; branch; branch = branch->branch(), ++levels)
        if (branch == item)
            return {2, "a branch cannot be put into itself"};
    if (levels > kMostLevels)
        return {2, "too many branches would lie within each other"};
    // Being in a list already is asked last, when the shape of the tree is known to be right.
    return wantFreeItem<CEGUI::TreeItem>(state);
}

/// The library takes any window for a tooltip.
Fault wantTooltip(lua_State* state)
{
    const String type = tolua_toguistring(state, 2, "");
    // An empty type passes, as it names no window that could be of the wrong kind.
    return type.empty() || isTypeOf(type, CEGUI::Tooltip::WidgetTypeName) ? Fault{} : Fault{2, "no type of tooltips"};
}

Fault wantLook(lua_State* state)
{
    const bool exists = CEGUI::WidgetLookManager::getSingleton().isWidgetLookAvailable(tolua_toguistring(state, 2, ""));
    return exists ? Fault{} : Fault{2, "no such look"};
}

/// The library would keep one that doesn't fit, and crash when it draws.
Fault wantRenderer(lua_State* state)
{
    auto& renderers = CEGUI::WindowRendererManager::getSingleton();
    const String name = tolua_toguistring(state, 2, "");
    const auto* window = argument<Window>(state, 1);
    // The name is checked first, since the manager can only make a sample of a type that it knows.
    if (!window || !renderers.isFactoryPresent(name))
        return {2, "no such window renderer"};
    // The sample exists just to be judged by the window. It is destroyed before the answer is
    // used, so neither result leaves it behind.
    CEGUI::WindowRenderer* sample = renderers.createWindowRenderer(name);
    // The library keeps this method protected, hence the way through Opened. Being virtual, it
    // still reaches the version of the window's own class.
    const bool fits = (window->*&internals::Opened::validateWindowRenderer)(sample);
    renderers.destroyWindowRenderer(sample);
    return fits ? Fault{} : Fault{2, "this renderer is for other windows"};
}

/// Judged before any conversion: the library casts the number straight, also one that is none.
bool isBelow(lua_State* state, int position, double end)
{
    const double number = lua_tonumber(state, position);
    // NaN fails both comparisons and is refused. The end is excluded: with 3, both 0 and 2.5 pass
    // while 3 and -1 don't. What Lua cannot turn into a number counts as 0.
    return number >= 0 && number < end;
}

/// The library ends the process when it writes out an enumerator that it doesn't know.
template <int Last, int Position = 2>
Fault wantUpTo(lua_State* state)
{
    // Takes an enumeration that starts at 0 and has no gaps. HA_RIGHT is 2, so the end is 3 and
    // the numbers 0, 1 and 2 pass.
    return isBelow(state, Position, Last + 1) ? Fault{} : Fault{Position, "none of its enumeration"};
}

Fault wantCharacter(lua_State* state)
{
    tolua_Error error;
    // Another object is left to the method.
    if (!tolua_isusertype(state, 1, "const CEGUI::String", 0, &error))
        return {};
    const auto* text = static_cast<const String*>(tolua_tousertype(state, 1, nullptr));
    // Characters count from 0, so a text of length 4 has 0 to 3, and an empty one has none.
    const bool exists = text && isBelow(state, 2, text->length());
    return exists ? Fault{} : Fault{2, "the text has no such character"};
}

/// For a number of characters to fill in.
template <int Position>
Fault wantShortText(lua_State* state)
{
    constexpr uint32_t kLongest = 1'000'000;
    // Only a number is judged, since these methods may also take a text at this position. A
    // negative number is refused too.
    const bool isShort = lua_type(state, Position) != LUA_TNUMBER || isBelow(state, Position, kLongest);
    return isShort ? Fault{} : Fault{Position, "no text is that long"};
}

Fault wantOtherType(lua_State* state)
{
    // Positions 2 and 3 hold the new type and the one it is to stand for. Judging them before they
    // are stored keeps a later search through the types from running in circles.
    const bool isEndless = wouldBeEndless(tolua_toguistring(state, 2, ""), tolua_toguistring(state, 3, ""),
                                          tolua_toguistring(state, 4, ""));
    return isEndless ? Fault{3, "the type would stand for itself"} : Fault{};
}

Fault wantNextGridCell(lua_State* state)
{
    const auto* grid = dynamic_cast<const CEGUI::GridLayoutContainer*>(argument<Window>(state, 1));
    // Cells are numbered through the whole grid, so one of 3 by 2 has 0 to 5. A window that is no
    // grid is left to the method.
    const bool exists = !grid || isBelow(state, 2, grid->getGridWidth() * grid->getGridHeight());
    return exists ? Fault{} : Fault{2, "the grid has no such cell"};
}

Fault wantFewCells(lua_State* state)
{
    // Held in 64 bits so that the product below isn't computed in 32.
    constexpr int64_t kMostCells = GridLayoutContainer::kMostCells;
    const auto size = [&](int position) {
        return int64_t{::script::toNumber<uint32_t>(lua_tonumber(state, position))};
    };
    // The first size is tested alone before the product. Two sizes near 4294967295 would overflow
    // even 64 bits when multiplied, and the short circuit keeps that from happening.
    const bool areFew = size(2) <= kMostCells && size(2) * size(3) <= kMostCells;
    return areFew ? Fault{} : Fault{2, "a grid cannot have so many cells"};
}

Fault wantGridCell(lua_State* state)
{
    const auto* grid = dynamic_cast<const CEGUI::GridLayoutContainer*>(argument<Window>(state, 1));
    // Position 2 is the child, so column and row are 3 and 4. A fault in either is reported at 3.
    const bool exists = !grid || (isBelow(state, 3, grid->getGridWidth()) && isBelow(state, 4, grid->getGridHeight()));
    return exists ? Fault{} : Fault{3, "the grid has no such cell"};
}

/// The library would delete the old font or scheme, which windows may still use.
template <int Position>
Fault refuseReplacing(lua_State* state)
{
    // Only replacing is refused; returning the old one and throwing are allowed. An omitted
    // argument reads as 0, which is XREA_RETURN.
    const bool replaces = ::script::toNumber<int>(lua_tonumber(state, Position)) == CEGUI::XREA_REPLACE;
    return replaces ? Fault{Position, "windows may still use the old one"} : Fault{};
}

/// The manager would tell of windows that have come and gone.
Fault refuseFromManager(lua_State* state)
{
    tolua_Error error;
    // fireEvent is bound for all event sets, so the rule must tell the manager from the others,
    // which may go on firing.
    return tolua_isusertype(state, 1, "CEGUI::WindowManager", 0, &error) ? refuse(state) : Fault{};
}

// The closures keep the address of a rule, so rules have to lie in storage that lasts as long as
// the scripts.
struct Rule {
    const char* className; ///< Null for every class that has one of the methods.
    // Names are parted by exactly one blank. They must match the bound ones, including tolua's own
    // such as .call and .geti, since a name that isn't found is skipped without a word.
    std::string_view methods;
    Fault (*apply)(lua_State*);
};

// A row must name the class in which a method is bound, not one that inherits it, because install
// looks at that class alone. Several rows may name the same method, and their order is the order
// of the checks: addChildToPosition of a grid first asks about the child and then about the cell.
constexpr Rule kRules[] = {
    {"CEGUI::Element", "addChild", wantOutsider},
    {"CEGUI::Window", "addChildWindow", wantOutsiderOrSelf},
    {"CEGUI::Window", "setLookNFeel", wantLook},
    {nullptr, "setTooltipType setDefaultTooltipType", wantTooltip},
    {"CEGUI::Window", "setWindowRenderer", wantRenderer},
    {nullptr, "removeChild removeChildWindow destroyChild destroyWindow", wantNoPart<2>},
    {nullptr, "setName setAutoWindow", wantNoPart<1>},
    {"CEGUI::TabControl", "addTab", wantOutsider},
    {"CEGUI::ItemListBase", "addItem insertItem", wantOutsider},
    {"CEGUI::MenuItem", "setPopupMenu", wantOutsider},
    {"CEGUI::SequentialLayoutContainer", "addChildToPosition", wantOutsider},
    {"CEGUI::SequentialLayoutContainer", "getPositionOfChild moveChild moveChildToPosition", wantChild<2>},
    {"CEGUI::SequentialLayoutContainer", "swapChildren", wantChild<2, 3>},
    {"CEGUI::GridLayoutContainer", "setGridDimensions", wantFewCells},
    {"CEGUI::GridLayoutContainer", "addChildToPosition", wantOutsider},
    {"CEGUI::GridLayoutContainer", "moveChildToPosition", wantChild<2>},
    {"CEGUI::GridLayoutContainer", "addChildToPosition moveChildToPosition", wantGridCell},
    {"CEGUI::GridLayoutContainer", "setNextAutoPositioningIdx", wantNextGridCell},
    {"CEGUI::GridLayoutContainer", "swapChildren", wantChild<2, 3>},

    {"CEGUI::Listbox", "addItem insertItem", wantFreeItem<CEGUI::ListboxItem>},
    {"CEGUI::Combobox", "addItem insertItem", wantFreeItem<CEGUI::ListboxItem>},
    {"CEGUI::MultiColumnList", "addRow insertRow setItem", wantFreeItem<CEGUI::ListboxItem>},
    {"CEGUI::Tree", "addItem insertItem", wantFreeItem<CEGUI::TreeItem>},
    {"CEGUI::TreeItem", "addItem", wantFreeBranch},

    {"CEGUI::WindowFactoryManager", "addWindowTypeAlias addFalagardWindowMapping", wantOtherType},
    {"CEGUI::String", ".geti .seti", wantCharacter},
    {"CEGUI::String", "new new_local .call resize reserve", wantShortText<2>},
    {"CEGUI::String", "insert", wantShortText<3>},
    {"CEGUI::String", "replace", wantShortText<4>},
    {"CEGUI::EventSet", "fireEvent", refuseFromManager},

    {"CEGUI::Element", "setHorizontalAlignment", wantUpTo<CEGUI::HA_RIGHT>},
    {"CEGUI::Element", "setVerticalAlignment", wantUpTo<CEGUI::VA_BOTTOM>},
    {"CEGUI::Element", "setAspectMode", wantUpTo<CEGUI::AM_EXPAND>},
    {"CEGUI::Window", "setUpdateMode", wantUpTo<CEGUI::WUM_VISIBLE>},
    {"CEGUI::Spinner", "setTextInputMode", wantUpTo<CEGUI::Spinner::Octal>},
    {"CEGUI::MultiColumnList", "setSelectionMode", wantUpTo<CEGUI::MultiColumnList::NominatedRowMultiple>},
    {nullptr, "setSortDirection", wantUpTo<CEGUI::ListHeaderSegment::Descending>},
    {"CEGUI::ItemListBase", "setSortMode", wantUpTo<CEGUI::ItemListBase::UserSort>},
    {"CEGUI::GridLayoutContainer", "setAutoPositioning", wantUpTo<CEGUI::GridLayoutContainer::AP_TopToBottom>},
    {nullptr, "setAutoScaled", wantUpTo<CEGUI::ASM_Both>},
    {"CEGUI::ceguiLua_PropertyHelper", "aspectModeToString", wantUpTo<CEGUI::AM_EXPAND>},
    {"CEGUI::Image", "computeScalingFactors", wantUpTo<CEGUI::ASM_Both>},
    {"CEGUI::Animation", "setReplayMode", wantUpTo<CEGUI::Animation::RM_Bounce>},
    {"CEGUI::Affector", "setApplicationMethod", wantUpTo<CEGUI::Affector::AM_RelativeMultiply>},
    {"CEGUI::Affector", "createKeyFrame", wantUpTo<CEGUI::KeyFrame::P_Discrete, 4>},
    {"CEGUI::Animation", "setDuration", wantFinite},
    {"CEGUI::AnimationInstance", "setPosition setSpeed step", wantFinite},
    {nullptr, "autoStepInstances injectTimePulse", wantFinite},
    {"CEGUI::Affector", "createKeyFrame getKeyFrameAtPosition", wantFinite},
    {"CEGUI::KeyFrame", "alterInterpolationPosition", wantFinite},
    {"CEGUI::KeyFrame", "setProgression", wantUpTo<CEGUI::KeyFrame::P_Discrete>},
    {"CEGUI::Logger", "setLoggingLevel", wantUpTo<CEGUI::Insane>},
    {"CEGUI::GUIContext",
     "injectMouseButtonDown injectMouseButtonUp injectMouseButtonClick injectMouseButtonDoubleClick "
     "injectMouseButtonTripleClick",
     wantUpTo<CEGUI::MouseButtonCount - 1>},

    {"CEGUI::FontManager", "createFreeTypeFont", wantUpTo<CEGUI::ASM_Both, 7>},
    {"CEGUI::FontManager", "createPixmapFont", wantUpTo<CEGUI::ASM_Both, 5>},
    {"CEGUI::FontManager", "createFreeTypeFont", refuseReplacing<9>},
    {"CEGUI::FontManager", "createPixmapFont", refuseReplacing<7>},
    {nullptr, "createFromFile", refuseReplacing<4>},
    {nullptr, "createFromString", refuseReplacing<3>},

    // They hand out or take away what windows stand on, or trust their arguments for no use of a script's.
    {"CEGUI::Element", "new new_local .call getChildElementAtIdx", refuse}, // a window is made by its manager
    {"CEGUI::NamedElement", "new new_local .call", refuse},
    {"CEGUI::Window", "setFalagardType setRenderingSurface getRenderingSurface getTargetRenderingSurface", refuse},
    {"CEGUI::SequentialLayoutContainer", "getChildAtPosition removeChildFromPosition", refuse},
    {"CEGUI::GridLayoutContainer", "getChildAtPosition removeChildFromPosition", refuse},
    {"CEGUI::System", "createGUIContext destroyGUIContext addStandardWindowFactories", refuse},
    {"CEGUI::WindowManager", "destroyAllWindows", refuse},
    {"CEGUI::WindowFactoryManager",
     "removeWindowTypeAlias removeAllWindowTypeAliases removeFalagardWindowMapping removeAllFalagardWindowMappings",
     refuse},
    {"CEGUI::ImageManager", "create removeImageType", refuse}, // a picture without a texture
    {"CEGUI::AnimationManager", "addInterpolator removeInterpolator", refuse},
    {"CEGUI::WidgetLookManager", "new new_local .call getWidgetLook addWidgetLook eraseWidgetLook eraseAllWidgetLooks",
     refuse},
    {"CEGUI::RenderingSurface", "addGeometryBuffer removeGeometryBuffer transferRenderingWindow", refuse},
    {"CEGUI::Renderer",
     "createGeometryBuffer destroyGeometryBuffer destroyAllGeometryBuffers createTexture getTexture destroyTexture "
     "destroyAllTextures createTextureTarget destroyTextureTarget destroyAllTextureTargets getDefaultRenderTarget "
     "setDisplaySize",
     refuse},
};

/// What looks are made of. It trusts all that it is given, and no look takes it from a script.
constexpr std::string_view kPartsOfLooks =
    "WidgetLookFeel WidgetComponent ImagerySection StateImagery LayerSpecification SectionSpecification FrameComponent "
    "ImageryComponent TextComponent NamedArea ComponentArea PropertyInitialiser Dimension AbsoluteDim ImageDim "
    "ImagePropertyDim WidgetDim FontDim PropertyDim OperatorDim UnifiedDim";

/// Upvalues: the method, and each of its rules.
int callByRules(lua_State* state)
{
    // Upvalue 1 is the method, so rules start at 2. An index past the last upvalue holds nothing,
    // which ends the loop without a stored count.
    for (int index = 2; lua_islightuserdata(state, lua_upvalueindex(index)); ++index) {
        // A rule must leave the stack as it found it, since everything on it is passed on to the
        // method below.
        const Fault fault = static_cast<const Rule*>(lua_touserdata(state, lua_upvalueindex(index)))->apply(state);
        if (fault.text)
            return fault.position ? luaL_argerror(state, fault.position, fault.text) : luaL_error(state, fault.text);
    }
    // The method has to lie beneath its arguments, so it is pushed and then moved to the bottom.
    // With an object and two arguments the stack then holds 4 values, and 3 of them are passed.
    lua_pushvalue(state, lua_upvalueindex(1));
    lua_insert(state, 1);
    lua_call(state, lua_gettop(state) - 1, LUA_MULTRET);
    // The call has taken the method and its arguments away, so all that is left are its results.
    return lua_gettop(state);
}

/// For the class on top of the stack.
void install(lua_State* state, const Rule& rule)
{
    // Fixed places above the metatable: the name, then what is found under it. The code below
    // counts from these.
    const int metatable = lua_gettop(state), name = metatable + 1, method = metatable + 2;
    for (const auto methodName : std::views::split(rule.methods, ' ')) {
        // The pieces of the split text don't end in a null character, so their length has to be
        // given.
        lua_pushlstring(state, methodName.data(), methodName.size());
        lua_pushvalue(state, name);
        // Raw access finds only what this class binds itself. An inherited method is wrapped once,
        // in the class it comes from.
        lua_rawget(state, metatable);
        // A class without this method is skipped, which is what lets a row without a class name be
        // tried on all of them.
        if (lua_iscfunction(state, method)) {
            // This copy waits beneath the upvalues as the key for the final lua_rawset.
            lua_pushvalue(state, name);
            // A method that is wrapped already isn't wrapped again. Its upvalues, the method and
            // the rules so far, are copied to the new closure, and the new rule is added behind
            // them.
            if (lua_tocfunction(state, method) != callByRules)
                lua_pushvalue(state, method);
            else
                for (int upvalue = 1; lua_getupvalue(state, method, upvalue);)
                    ++upvalue;
            lua_pushlightuserdata(state, const_cast<Rule*>(&rule));
            // Counts what lies above the copied name. With the method at 7 and its name again at
            // 8, a first wrapping has the method at 9 and the rule at 10, so 10 - 7 - 1 = 2
            // upvalues; a second rule makes it 3.
            lua_pushcclosure(state, callByRules, lua_gettop(state) - method - 1);
            lua_rawset(state, metatable);
        }
        // Clears the name and the method, whether or not it was wrapped, so that the next name
        // finds the same places.
        lua_settop(state, metatable);
    }
}

} // namespace

void installArgumentRules(lua_State* state)
{
    ::script::forEachClass(state, "CEGUI::", [state](std::string_view name) {
        // Taken by reference, because install stores the address of the rule in a closure. The
        // address of a copy would be invalid after the loop.
        for (const Rule& rule : kRules)
            if (!rule.className || name == rule.className)
                install(state, rule);
    });
    lua_getglobal(state, "CEGUI");
    // Only the names in the table CEGUI are removed, so scripts can no longer get at these classes
    // to make objects of them.
    for (const auto part : std::views::split(kPartsOfLooks, ' ')) {
        lua_pushlstring(state, part.data(), part.size());
        lua_pushnil(state);
        // Takes the name and nil off the stack again, so the table is back on top for the next
        // part.
        lua_rawset(state, -3);
    }
    lua_pop(state, 1);
}

} // namespace gui
