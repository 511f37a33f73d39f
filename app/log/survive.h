#pragma once

#include <functional>

namespace app {

/// Calls into the game and logs what it throws: an exception that reached the host would end the process.
/// A failure that repeats itself frame after frame is logged once. GL thread only.
void survive(const std::function<void()>& call);

} // namespace app
