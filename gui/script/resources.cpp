/*
 * Lets scripts make and destroy pictures and fonts through the library's two managers. Most calls
 * go by script::onSystem, which raises a script error while the GUI isn't running and hands our
 * System to the function in place of the manager at stack position 1. createFreeTypeFont reads the
 * stack itself, as many of its arguments are optional, and turns them into an XML element for
 * createFont.
 */
#include "gui/script/resources.h"

#include "gui/resources/display_scaling.h"
#include "gui/resources/fonts.h"
#include "gui/resources/imagesets.h"
#include "gui/resources/xml_document.h"
#include "gui/script/methods.h"

namespace gui {

template <>
inline constexpr const char* script::kClassName<CEGUI::Image> = "CEGUI::Image";

namespace {

/// Larger letters fit on no page of glyphs.
constexpr float kMostPoints = 250;

// Texts left off the end arrive as empty strings, but an explicit nil is a script error.
void addPicture(System& gui, const String& name, const String& file, const String& resourceGroup)
{
    gui.imagesets().createFromImageFile(name, file, resourceGroup);
}

void destroyPictures(System& gui, const String& imageset)
{
    gui.imagesets().destroy(imageset);
}

/// (manager, name, size, whether it is smooth, file [, group [, scaling [, native resolution [, action]]]]): by a
/// description like that of a file, since the library's own would have letters of another size.
int createFreeTypeFont(lua_State* state)
{
    if (!isRunning())
        return luaL_error(state, "the GUI has not been started");
    // Unlike other texts, the name and the file may not be left out. These checks, and those of
    // size and resolution, stand before the first String, since a script error may skip its
    // destructor.
    for (const int text : {2, 5})
        luaL_checkstring(state, text);
    const float size = static_cast<float>(luaL_checknumber(state, 3));
    // 250 passes, while 0, 251 and NaN are refused, NaN because it fails every comparison.
    luaL_argcheck(state, size > 0 && size <= kMostPoints, 3, "no size for a font");
    const Sizef native =
        lua_isnoneornil(state, 8) ? DisplayScaling().nativeResolution : script::requiredObjectAt<Sizef>(state, 8);
    // A missing argument reads as 0, which is ASM_Disabled here and XREA_RETURN below.
    const auto scaling = ::script::toNumber<CEGUI::AutoScaledMode>(lua_tonumber(state, 7));
    const auto action = ::script::toNumber<CEGUI::XMLResourceExistsAction>(lua_tonumber(state, 9));

    const String name = tolua_toguistring(state, 2, "");
    // Only XREA_THROW is settled here; with another action a name in use goes on to createFont.
    if (action == CEGUI::XREA_THROW && CEGUI::FontManager::getSingleton().isDefined(name))
        throw CEGUI::AlreadyExistsException("There is a font '" + name + "' already.");
    // The attributes are those of a CEGUI font file and hold text, so numbers, flags and modes are
    // written out first.
    XmlElement font;
    for (const auto& [attribute, value] : std::initializer_list<std::pair<const char*, String>>{
             {"type", "FreeType"},
             {"name", name},
             {"filename", tolua_toguistring(state, 5, "")},
             {"resourceGroup", tolua_toguistring(state, 6, "")},
             {"size", CEGUI::PropertyHelper<float>::toString(size)},
             {"antiAlias", CEGUI::PropertyHelper<bool>::toString(lua_toboolean(state, 4))},
             {"autoScaled", CEGUI::PropertyHelper<CEGUI::AutoScaledMode>::toString(scaling)},
             {"nativeHorzRes", CEGUI::PropertyHelper<float>::toString(native.d_width)},
             {"nativeVertRes", CEGUI::PropertyHelper<float>::toString(native.d_height)},
         })
        font.attributes.add(attribute, value);
    // A pointer, so that the script gets the font itself; push would copy a plain value.
    script::push(state, &createFont(font));
    return 1;
}

// The unused System is there to fit onSystem, which passes one first.
void destroyFont(System&, const String& name)
{
    retireFont(name);
}

/// Takes the resource itself for its name.
template <class Resource, auto Destroy>
int destroyResource(lua_State* state)
{
    tolua_Error error;
    // tolua accepts nil as an object of any class, so nil is ruled out apart. It then reaches
    // Destroy as it is and fails the check for a string.
    if (tolua_isusertype(state, 2, script::kClassName<Resource>, 0, &error) && !lua_isnoneornil(state, 2)) {
        tolua_pushguistring(state, script::requiredObjectAt<Resource>(state, 2).getName());
        // From here on the argument is a name, as if the script had passed one, and Destroy needs
        // no second form.
        lua_replace(state, 2);
    }
    return script::onSystem<Destroy>(state);
}

constexpr luaL_Reg kPictureMethods[] = {
    {"addFromImageFile", script::onSystem<addPicture>},
    {"destroy", destroyResource<CEGUI::Image, destroyPictures>},
    {"destroyImageCollection", script::onSystem<destroyPictures>},
};

constexpr luaL_Reg kFontMethods[] = {
    {"createFreeTypeFont", createFreeTypeFont},
    {"destroy", destroyResource<CEGUI::Font, destroyFont>},
};

} // namespace

void installResources(lua_State* state)
{
    script::addMethods(state, "CEGUI::ImageManager", kPictureMethods);
    script::addMethods(state, "CEGUI::FontManager", kFontMethods);
}

} // namespace gui
