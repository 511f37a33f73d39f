/*
 * Counts how often a line comes again in quick succession and lets it through when the count is a
 * power of ten. logCounted shares one such counter among all its callers.
 */
#include "base/repeats.h"

#include "base/clock.h"

#include <mutex>

namespace base {
namespace {

constexpr size_t kMostKnownLines = 1000;
/// Longer than a slow frame, shorter than the time between two taps.
constexpr int64_t kMomentMs = 200;

bool isPowerOfTen(size_t number)
{
    // 100 shrinks to 1 and passes; 20 shrinks to 2, and 11 stays as it is.
    while (number >= 10 && number % 10 == 0)
        number /= 10;
    return number == 1;
}

} // namespace

std::string Repeats::filter(std::string line, size_t textStart)
{
    if (m_rows.size() == kMostKnownLines)
        m_rows.clear();
    const int64_t now = nowMs();
    Row& row = m_rows[line.substr(textStart)];
    // The pause is measured from the latest arrival, shown or not, so a steady stream keeps
    // counting. A new row gets 1 either way.
    row.length = now - row.latestMs > kMomentMs ? 1 : row.length + 1;
    row.latestMs = now;
    if (!isPowerOfTen(row.length))
        return "";
    if (row.length > 1)
        line += " (" + std::to_string(row.length) + " times)";
    return line;
}

void logCounted(LogPriority priority, std::string_view tag, std::string text)
{
    static std::mutex mutex;
    static auto& repeats = *new Repeats; // outlives all threads
    std::unique_lock lock(mutex);
    text = repeats.filter(std::move(text));
    // Released before logging, so that no thread waits for another's output.
    lock.unlock();
    if (!text.empty())
        log(priority, tag, text);
}

} // namespace base
