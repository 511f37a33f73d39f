/*
 * Draws a picture for a script: copies the parameters, points the copy at the rectangles and
 * colour found in the script's argument, and hands it to the renderer.
 */
#include "app/bindings/script_pictures.h"

#include "engine/render/renderer.h"

#include <lua.hpp>
#include <tolua++.h>

using namespace Lorivane;

namespace {

/// Null when the script has given the second argument no such field.
template <class T>
const T* given(lua_State* state, const char* field, const char* type)
{
    lua_getfield(state, 2, field);
    tolua_Error error;
    // A nil field passes this check and comes out of tolua_tousertype as null.
    if (!tolua_isusertype(state, lua_gettop(state), type, 1, &error))
        luaL_error(state, "'%s' is no %s", field, type);
    // The value stays on the Lua stack, so the object can't be collected while its pointer is in
    // use.
    return static_cast<const T*>(tolua_tousertype(state, -1, nullptr));
}

} // namespace

bool drawPicture(Renderer* renderer, lua_State* state, const DrawPictureParam& param)
{
    DrawPictureParam picture = param;
    picture.pRect = given<FRECT>(state, "pRect", "const Lorivane::FRECT");
    picture.pSrcrect = given<FRECT>(state, "pSrcrect", "const Lorivane::FRECT");
    picture.pColor = given<QZCOLOR>(state, "pColor", "const Lorivane::QZCOLOR");
    // The count has to agree with the pointer: no colour, no entries.
    picture.colorCount = picture.pColor ? 1 : 0;
    return renderer->DrawPicture(picture);
}
