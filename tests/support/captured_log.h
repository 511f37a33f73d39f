/*
 * Swaps the global log sink for one that gathers lines under a mutex, and restores the former one
 * on destruction.
 */
#pragma once

#include "base/log.h"

#include <mutex>
#include <string>

namespace test {

/// Collects the system log while it lives.
class CapturedLog {
public:
    CapturedLog()
    {
        // Nested captures must end in reverse order, as each puts back the sink it found.
        m_previous = base::setLogSink([this](base::LogPriority, std::string_view, std::string_view line) {
            const std::lock_guard lock(m_mutex);
            m_text.append(line) += '\n';
        });
    }

    ~CapturedLog() { base::setLogSink(std::move(m_previous)); }

    std::string text() const
    {
        const std::lock_guard lock(m_mutex);
        return m_text;
    }

private:
    mutable std::mutex m_mutex;
    std::string m_text;
    base::LogSink m_previous;
};

} // namespace test
