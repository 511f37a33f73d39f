#include "gui/script/resources.h"

#include "gui/resources/fonts.h"
#include "gui/resources/imagesets.h"
#include "gui/script/methods.h"

namespace gui {

template <>
inline constexpr const char* script::kClassName<CEGUI::Image> = "CEGUI::Image";

namespace {

void addPicture(System& gui, const String& name, const String& file, const String& resourceGroup)
{
    gui.imagesets().createFromImageFile(name, file, resourceGroup);
}

void destroyPictures(System& gui, const String& imageset)
{
    gui.imagesets().destroy(imageset);
}

void destroyFont(System&, const String& name)
{
    retireFont(name);
}

/// Takes the resource itself for its name.
template <class Resource, auto Destroy>
int destroyResource(lua_State* state)
{
    tolua_Error error;
    if (tolua_isusertype(state, 2, script::kClassName<Resource>, 0, &error) && !lua_isnoneornil(state, 2)) {
        tolua_pushguistring(state, script::requiredObjectAt<Resource>(state, 2).getName());
        lua_replace(state, 2);
    }
    return script::onSystem<Destroy>(state);
}

constexpr luaL_Reg kPictureMethods[] = {
    {"addFromImageFile", script::onSystem<addPicture>},
    {"destroy", destroyResource<CEGUI::Image, destroyPictures>},
    {"destroyImageCollection", script::onSystem<destroyPictures>},
};

constexpr luaL_Reg kFontMethods[] = {{"destroy", destroyResource<CEGUI::Font, destroyFont>}};

} // namespace

void installResources(lua_State* state)
{
    script::addMethods(state, "CEGUI::ImageManager", kPictureMethods);
    script::addMethods(state, "CEGUI::FontManager", kFontMethods);
}

} // namespace gui
