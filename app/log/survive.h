#pragma once

#include <functional>

namespace app {

/// Calls into the game and logs what it throws: an exception that reached the host would end the process.
void survive(const std::function<void()>& call);

} // namespace app
