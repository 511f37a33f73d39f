#pragma once

#include "script/objects.h"

namespace script {

/// `act` is called with each object of `family` that scripts have forgotten while it is still there.
void whenForgotten(const Family& family, void (*act)(void* object));

} // namespace script
