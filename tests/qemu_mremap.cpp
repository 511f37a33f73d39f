// Part of each test program for ARM. qemu's way of shrinking a mapping breaks LuaJIT's allocator, which does
// without when this fails.

#include <cerrno>
#include <sys/mman.h>

extern "C" void* mremap(void*, size_t, size_t, int, ...) noexcept
{
    errno = ENOMEM;
    return MAP_FAILED;
}
