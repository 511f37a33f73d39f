#include "script/stack.h"

#include <algorithm>
#include <cstdint>
#include <pthread.h>

namespace script {
namespace {

/// What a native function may need, with all that it calls but scripts.
constexpr size_t kReserve = 192 * 1024;
constexpr size_t kHeadroom = 64 * 1024;

/// A Java thread's. Of a larger stack no more is used, so that a script fails alike on a desktop and on a phone.
constexpr size_t kUsualSize = 1024 * 1024;

/// Callers must be above this address. Until a thread's first call it is so high that each one asks.
constinit thread_local uintptr_t lowestCaller = UINTPTR_MAX;

uintptr_t endOfStack()
{
    pthread_attr_t attributes;
    if (pthread_getattr_np(pthread_self(), &attributes) != 0)
        return 0;
    void* lowest = nullptr;
    size_t size = 0;
    size_t guard = 0;
    pthread_attr_getstack(&attributes, &lowest, &size);
    pthread_attr_getguardsize(&attributes, &guard);
    pthread_attr_destroy(&attributes);
    return reinterpret_cast<uintptr_t>(lowest) + std::max(guard, size - std::min(size, kUsualSize));
}

void measureStack()
{
    if (lowestCaller == UINTPTR_MAX)
        lowestCaller = endOfStack() + kReserve;
}

} // namespace

bool isStackShort()
{
    const auto caller = reinterpret_cast<uintptr_t>(__builtin_frame_address(0));
    if (caller > lowestCaller) [[likely]]
        return false;
    measureStack();
    return caller < lowestCaller;
}

Headroom::Headroom()
{
    measureStack();
    lowestCaller -= kHeadroom;
}

Headroom::~Headroom()
{
    lowestCaller += kHeadroom;
}

} // namespace script
