#pragma once

#include "platform/audio.h"

#include <memory>

namespace plat {

/// A player on the desktop's sound device, to give to `set_audio`; null when there is no device.
std::unique_ptr<Audio> open_mixer();

} // namespace plat
