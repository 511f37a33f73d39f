/*
 * Replaces the global operator new and delete, so that a ScarceMemory can make allocations on its
 * own thread fail. Its constructor sets thread-local limits, isGranted consults them at each plain
 * operator new, and the destructor lifts them. Memory comes from malloc and goes to free whatever
 * the limits are, so a block may outlive the shortage.
 */
#include "tests/game/short_of_memory/scarce_memory.h"

#include <cstdint>
#include <cstdlib>
#include <new>

namespace {

constexpr size_t kNone = SIZE_MAX;

constinit thread_local size_t smallestCounted = kNone, left = 0;
constinit thread_local bool refused = false;

bool isGranted(size_t size)
{
    if (size < smallestCounted)
        return true;
    refused = refused || left == 0;
    // A refusal leaves the count at 0: decrementing it there would wrap it to the largest value
    // and grant all that follows.
    return left > 0 && left-- > 0;
}

} // namespace

test::ScarceMemory::ScarceMemory(size_t large, size_t granted)
{
    smallestCounted = large;
    left = granted;
    refused = false;
}

test::ScarceMemory::~ScarceMemory()
{
    smallestCounted = kNone;
}

bool test::ScarceMemory::hasRefused() const
{
    return refused;
}

void* operator new(size_t size)
{
    while (true) {
        // malloc may answer a request for 0 bytes with null, which would look like a shortage, so
        // one byte is asked for.
        if (void* memory = isGranted(size) ? std::malloc(size ? size : 1) : nullptr)
            return memory;
        if (const std::new_handler handler = std::get_new_handler())
            handler();
        else
            throw std::bad_alloc();
    }
}

void* operator new(size_t size, const std::nothrow_t&) noexcept
{
    try {
        return ::operator new(size);
    } catch (const std::bad_alloc&) {
        return nullptr;
    }
}

void operator delete(void* memory) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept
{
    std::free(memory);
}

void operator delete(void* memory, const std::nothrow_t&) noexcept
{
    std::free(memory);
}
