#pragma once

namespace gui {

/// The library passes every event by its global set, and builds a long name for that each time, on the heap. This puts
/// a set in its place that allocates nothing, and that tells all windows when a font changes its size: they don't
/// subscribe one by one. For a library that has just started, which then owns the set.
void replaceGlobalEventSet();

/// For each window that ends, the library would search all others for the one under the pointer, only to see whether it
/// is that. This has it compare with the last one that it found.
void sparePointerSearches();

} // namespace gui
