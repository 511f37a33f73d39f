#pragma once

#include "pfs/image_data.h"

#include <functional>
#include <optional>

struct stat;

// Files mapped into memory. Touching a mapped page that its file no longer has kills the process, so every mapping is
// known here, and whoever is about to change a file says so. Any thread.
namespace PFS {

/// Opens an existing file as `FM_EXISTING` does, for whoever won't write where its images are read. They stay mappings
/// then; copies would take memory for the whole file.
constexpr unsigned kKeepMappings = 8;

/// Nothing when the file can't be mapped.
std::optional<CImageData> mapWholeFile(int descriptor);

/// Turns the images of `file` that are longer than `keptSize` into copies at the same address, then runs `change`,
/// while no new image can be made. Answers the code of `change`, or an `errno` number without running it.
int changeMappedFile(const struct stat& file, uint64_t keptSize, const std::function<int()>& change);

} // namespace PFS
