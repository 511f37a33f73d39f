/*
 * Passes a text on to the log when it is new and drops it otherwise, whatever its tag or priority.
 */
#include "base/log_once.h"

#include <mutex>
#include <string>
#include <unordered_set>

void base::logOnce(LogPriority priority, std::string_view tag, std::string_view text)
{
    constexpr size_t kMostKnownTexts = 10'000;
    static std::mutex mutex;
    static auto& known = *new std::unordered_set<std::string>; // outlives all threads
    {
        const std::lock_guard lock(mutex);
        // Starting over bounds the memory; a text logged before may then appear once more.
        if (known.size() == kMostKnownTexts)
            known.clear();
        if (!known.emplace(text).second)
            return;
    }
    log(priority, tag, text);
}
