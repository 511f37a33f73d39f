#pragma once

#include "base/log_file.h"
#include "gui/library.h"

#include <functional>
#include <mutex>
#include <string>

namespace gui {

/// The GUI log. Unlike the library's own, any thread may write to it. Errors go to the system log, too.
class Logger : public CEGUI::Logger {
public:
    /// Added to a level, has the message printed on the console too.
    static constexpr int kEcho = 0x10000;

    /// With an empty path nothing is written until setLogFilename.
    Logger(const std::string& nativePath, CEGUI::LoggingLevel level);

    void logEvent(const String& message, CEGUI::LoggingLevel level = CEGUI::Standard) override;
    void logEvent(const String& message, int level);
    void setLogFilename(const String& nativePath, bool append = false) override;

    /// Also gets every message that passes the level, one at a time. It must not log.
    void setListener(std::function<void(const std::string& message)> listener);

private:
    std::mutex m_mutex;
    base::LogFile m_file;
    std::function<void(const std::string&)> m_listener;
};

/// Prints a line on the standard output.
[[gnu::format(printf, 1, 2)]] void CCTLog(const char* format, ...);

} // namespace gui
