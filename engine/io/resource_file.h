#pragma once

#include "engine/base/buffer.h"

#include <optional>
#include <string>

namespace PFS {
class CBaseFile;
}

// A game may ship its resources scrambled, which "/cfg/encrypt.x" announces. Whoever reads a picture, a layout
// or an engine file goes through here. Font files and tables are always stored plain.

namespace Lorivane {

/// The whole file, unscrambled; nothing when it doesn't open, is damaged or doesn't fit into memory. Unless it had to
/// be unscrambled the buffer shares the package's image. Any thread.
std::optional<XBuffer> readResource(const std::wstring& path);
std::optional<XBuffer> readResource(PFS::CBaseFile& file);

/// The flag is read when the first resource is, and then kept. This has it read anew: for new mounts.
void forgetScramblingFlag();

} // namespace Lorivane
