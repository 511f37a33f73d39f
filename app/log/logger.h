#pragma once

#include "base/log.h"
#include "base/log_file.h"
#include "base/singleton.h"

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

namespace ZVOR {

enum LoggingLevel : uint16_t { Errors, Warnings, Standard, Informative, Insane };

/// The game's log: lines up to its level go to the system log and to its file. It exists from the first start step
/// until the exit. Any thread.
class Logger : public CSingleton<Logger> {
public:
    /// Formats as `vsnwprintf_x` does. A message with "[LUA ERROR]" in it is also reported to the analytics service.
    virtual void logEvent(LoggingLevel level, const wchar_t* format, ...);
    /// A line of the scripts. Their errors are shown as those of `logFailure` are.
    virtual void logLuaEvent(LoggingLevel level, const std::wstring& text);
    /// An error that the system log shows as one, so that a terminal prints it.
    void logFailure(const std::wstring& text);

    void setLoggingLevel(int level) { m_level = level; }
    int getLoggingLevel() const { return m_level; }
    /// A native path. When it cannot be opened, lines go to the system log only.
    void setLogFilename(const std::string& path, bool append);
    static const wchar_t* getLevelString(LoggingLevel level);

    // Analytics events; they need no logger. An event with an empty text in it is not sent.
    static void flurryEvent(std::wstring_view name, bool timed = false);
    static void flurryEvent(std::wstring_view name, std::wstring_view key, std::wstring_view value, bool timed);
    /// With `once`, a message that begins like one reported before is left out.
    static void flurryError(std::wstring_view name, std::wstring_view key, std::wstring_view message, bool once);

private:
    void write(const wchar_t* prefix, LoggingLevel level, const wchar_t* message, base::LogPriority priority);

    std::atomic<int> m_level = Errors;
    std::mutex m_mutex;
    base::LogFile m_file;
};

} // namespace ZVOR

inline ZVOR::Logger* GetZVORLogger()
{
    return ZVOR::Logger::m_pInstance;
}

inline void CLSAddLuaLog() {}

namespace VARQ_UTILS {

inline void flurryEvent(std::wstring_view name, bool timed = false)
{
    ZVOR::Logger::flurryEvent(name, timed);
}

} // namespace VARQ_UTILS

namespace app {

// UTF-8 text for the game's log; while there is none, errors go to the system log. Any thread.

void log(ZVOR::LoggingLevel level, std::string_view text);
/// For what went wrong: a terminal prints it, too. What fails in every frame is counted (`base::Repeats`).
void logError(std::string_view text);

/// Puts the last session's logs aside and starts an empty log of errors and warnings in the cache folder.
void openGameLog();

} // namespace app
