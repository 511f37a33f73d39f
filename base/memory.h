#pragma once

// What doesn't fit into memory is left out, and tried again some seconds later. Any thread.
namespace base {

/// Throws std::bad_alloc. For whoever gets memory without `new`, which calls this by itself.
[[noreturn]] void runOutOfMemory();

/// Since somebody was refused memory, until it is worth another try: what fails now may do so for that alone.
bool isMemoryShort();
/// True once at the end of such a time.
bool isMemoryBack();

} // namespace base
