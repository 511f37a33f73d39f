// Part of each test program for ARM. qemu's way of resizing a mapping breaks LuaJIT's allocator, which does without
// when this fails. The package files only move theirs.

#include <cerrno>
#include <cstdarg>
#include <sys/mman.h>
#include <sys/syscall.h>
#include <unistd.h>

extern "C" void* mremap(void* address, size_t size, size_t newSize, int flags, ...) noexcept
{
    if (!(flags & MREMAP_FIXED)) {
        errno = ENOMEM;
        return MAP_FAILED;
    }
    va_list rest;
    va_start(rest, flags);
    void* target = va_arg(rest, void*);
    va_end(rest);
    return reinterpret_cast<void*>(syscall(SYS_mremap, address, size, newSize, flags, target));
}
