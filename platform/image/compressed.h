#pragma once

#include "platform/image/pixels.h"

#include <optional>

namespace plat {

/// The top level of a PKM, PVR, ATC or block-compressed DDS file, as a view into `file`; nothing for any other
/// file, or one shorter than its header says. Any thread.
std::optional<Pixels> find_compressed(base::ByteView file);

/// Whole compressed pixels as RGBA8888. Any thread.
base::Bytes decompress(const Pixels& pixels);

} // namespace plat
