#include "base/memory.h"

#include "base/clock.h"

#include <atomic>
#include <new>

namespace base {
namespace {

constexpr uint32_t kPauseMs = 5000;

/// In milliseconds, 0 for never.
constinit std::atomic<uint32_t> refusedAt = 0;
constinit std::atomic<bool> refusedAgain = false;

[[maybe_unused]] const std::new_handler former = std::set_new_handler(runOutOfMemory);

uint32_t now()
{
    return static_cast<uint32_t>(nowMs()) | 1;
}

} // namespace

void runOutOfMemory()
{
    uint32_t never = 0;
    refusedAgain = !refusedAt.compare_exchange_strong(never, now());
    throw std::bad_alloc();
}

bool isMemoryShort()
{
    return refusedAt != 0;
}

bool isMemoryBack()
{
    if (!isMemoryShort() || now() - refusedAt < kPauseMs)
        return false;
    refusedAt = refusedAgain.exchange(false) ? now() : 0; // what was refused last may still be on its way to its owner
    return true;
}

} // namespace base
