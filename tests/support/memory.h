#pragma once

#include <cstddef>
#include <malloc.h>

extern "C" [[gnu::weak]] size_t __sanitizer_get_current_allocated_bytes();

namespace test {

/// By the whole process, also under the sanitizers.
inline size_t allocatedBytes()
{
    if (__sanitizer_get_current_allocated_bytes)
        return __sanitizer_get_current_allocated_bytes();
    return mallinfo2().uordblks + mallinfo2().hblkhd;
}

} // namespace test
