/*
 * Opens the container and schema bindings in a Lua state, then protects the constants under the
 * schema's C++ prefix.
 */
#include "app/bindings/catalogue_bindings.h"

#include "script/constants.h"

// Both are generated from the schema.
void openContainerBindings(lua_State* state);
void openSchemaBindings(lua_State* state);

void openCatalogueBindings(lua_State* state)
{
    openContainerBindings(state);
    openSchemaBindings(state);
    script::protectConstants(state, "kestal::gsp::");
}
