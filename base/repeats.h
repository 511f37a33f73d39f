#pragma once

#include "base/log.h"

#include <cstdint>
#include <string>
#include <unordered_map>

namespace base {

/// The rule of all logs for what comes again: a line is written each time, but one that fails in every frame, and so
/// comes again within moments, is counted. It shows, with its number, at the 10th time, the 100th and so on.
/// One thread at a time.
class Repeats {
public:
    /// Answers what to write of the line, if anything. Lines that differ only before `textStart` are the same.
    std::string filter(std::string line, size_t textStart = 0);
    void forget() { m_rows.clear(); }

private:
    struct Row {
        size_t length = 0;
        int64_t latestMs = 0;
    };

    std::unordered_map<std::string, Row> m_rows;
};

/// Logs by that rule. Any thread.
void logCounted(LogPriority priority, std::string_view tag, std::string text);

} // namespace base
