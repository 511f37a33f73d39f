#include "gui/script/library_methods.h"

#include "gui/resources/logger.h"
#include "gui/script/methods.h"

namespace gui {

template <>
inline constexpr const char* script::kClassName<CEGUI::Combobox> = "CEGUI::Combobox";
template <>
inline constexpr const char* script::kClassName<CEGUI::Logger> = "CEGUI::Logger";
template <>
inline constexpr const char* script::kClassName<CEGUI::GeometryBuffer> = "CEGUI::GeometryBuffer";
template <>
inline constexpr const char* script::kClassName<CEGUI::RenderEffect> = "CEGUI::RenderEffect";

namespace {

using namespace script;

int doNothing(lua_State*)
{
    return 0;
}

/// The lists and the frame see to these, and living windows show the rest.
constexpr std::pair<const char*, luaL_Reg> kIdleMethods[] = {
    {"CEGUI::ListboxItem", {"setOwnerWindow", doNothing}},  {"CEGUI::TreeItem", {"setOwnerWindow", doNothing}},
    {"CEGUI::WindowManager", {"cleanDeadPool", doNothing}}, {"CEGUI::WindowManager", {"lock", doNothing}},
    {"CEGUI::WindowManager", {"unlock", doNothing}},        {"CEGUI::System", {"renderAllGUIContexts", doNothing}},
    {"CEGUI::FontManager", {"destroyAll", doNothing}},      {"CEGUI::ImageManager", {"destroyAll", doNothing}},
    {"CEGUI::SchemeManager", {"destroy", doNothing}},       {"CEGUI::SchemeManager", {"destroyAll", doNothing}},
    {"CEGUI::Scheme", {"unloadResources", doNothing}},
};

/// A skin may have any window in its place.
int getPushButton(lua_State* state)
{
    const Window* button = requiredObjectAt<CEGUI::Combobox>(state, 1).getChild(CEGUI::Combobox::ButtonName);
    const bool isOne = dynamic_cast<const CEGUI::PushButton*>(button);
    ::script::pushObject(state, button, isOne ? "CEGUI::PushButton" : kClassName<Window>, {});
    return 1;
}

void logMessage(CEGUI::Logger& logger, const String& message, int level)
{
    static_cast<Logger&>(logger).logEvent(message, level);
}

/// (message [, level]), where the level may ask for an echo.
int logEvent(lua_State* state)
{
    if (lua_isnoneornil(state, 3)) {
        lua_settop(state, 2);
        lua_pushinteger(state, CEGUI::Standard);
    }
    return on<CEGUI::Logger, logMessage>(state);
}

constexpr luaL_Reg kComboboxMethods[] = {{"getPushButton", getPushButton}};
constexpr luaL_Reg kLoggerMethods[] = {{"logEvent", logEvent}};
/// Nil takes a drawing off.
constexpr luaL_Reg kGeometryMethods[] = {
    {"setRenderEffect", on<CEGUI::GeometryBuffer, &CEGUI::GeometryBuffer::setRenderEffect>}};

} // namespace

void installLibraryMethods(lua_State* state)
{
    for (const auto& [className, method] : kIdleMethods)
        addMethods(state, className, {&method, 1});
    addMethods(state, kClassName<CEGUI::Combobox>, kComboboxMethods);
    addMethods(state, kClassName<CEGUI::Logger>, kLoggerMethods);
    addMethods(state, kClassName<CEGUI::GeometryBuffer>, kGeometryMethods);
}

} // namespace gui
