#pragma once

struct lua_State;

/// Gives scripts every table, and the messages and records that the schema marks `script`, under their C++ names with
/// dots: kestal.gsp.item.CUseItem(5, 1, 9, 1). The bindings of streams.pkg must be open.
void openCatalogueBindings(lua_State* state);
