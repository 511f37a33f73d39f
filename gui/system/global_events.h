#pragma once

namespace gui {

/// The library passes every event by its global set, and builds a long name for that each time, on the heap. This puts
/// a set in its place that allocates nothing. For a library that has just started, which then owns the set.
void replaceGlobalEventSet();

} // namespace gui
