#pragma once

#include "base/survive.h"

namespace app {

/// For each call of the host into the game: an exception that reached it would end the process.
using base::survive;

/// For `base::setFailureLog`. What fails in a script of the GUI is shown to the player, too.
void logFailure(const std::exception& failure, const std::string& text);

} // namespace app
