/*
 * Writes the library's messages and the GUI's own to one log. Both forms of logEvent meet in the
 * one with an int, which filters by level, adds the place to errors and puts time and tag in
 * front. Only then does it take the mutex, under which the file, the system log, the console and
 * the listener get the message in turn.
 */
#include "gui/resources/logger.h"

#include "base/log.h"
#include "gui/system/error_place.h"
#include "gui/text/strings.h"

#include <cstdarg>
#include <ctime>

namespace gui {
namespace {

// Indexed by severity, so the order has to follow CEGUI::LoggingLevel.
constexpr const char* kLevelTags[] = {"(Error)", "(Warn)", "(Std) ", "(Info) ", "(Insan)"};

/// The library follows each of its exceptions, a misspelt property too, with some thirty lines of this.
bool isBacktrace(const std::string& line)
{
    // The second form is a stack frame, such as "#3 name (0x7f12)".
    return line.starts_with("========== ") ||
           (line.starts_with('#') && line.ends_with(')') && line.find("0x") != line.npos);
}

} // namespace

Logger::Logger(const std::string& nativePath, CEGUI::LoggingLevel level)
{
    setLoggingLevel(level);
    if (!nativePath.empty())
        m_file.open(nativePath, false);
}

void Logger::logEvent(const String& message, CEGUI::LoggingLevel level)
{
    logEvent(message, static_cast<int>(level));
}

void Logger::logEvent(const String& message, int level)
{
    // The mask is 0xFFFF: 0x10002 gives severity 2, and the bit above it asks for the echo further
    // down.
    const int severity = level & (kEcho - 1);
    if (severity > d_level)
        return;
    std::string text = toUtf8(message);
    if (d_level < CEGUI::Informative && isBacktrace(text))
        return;
    if (severity == CEGUI::Errors)
        text += ErrorPlace::describe();
    const std::time_t now = std::time(nullptr);
    std::tm local{};
    // Several threads may be here at once, which the shared buffer of localtime wouldn't stand.
    localtime_r(&now, &local);
    char time[32];
    std::strftime(time, sizeof time, "%d/%m/%Y %H:%M:%S ", &local);

    const std::lock_guard lock(m_mutex);
    const char* tag = severity < std::ssize(kLevelTags) ? kLevelTags[severity] : "(Unkwn)";
    const std::string line = m_file.write(time + std::string(tag) + '\t' + text);
    if (severity == CEGUI::Errors && !line.empty())
        base::log(base::LogPriority::Error, "gui", line);
    if (level >= kEcho)
        CCTLog("%s", text.c_str());
    // Called with the mutex held. As std::mutex can't be locked twice by one thread, a listener
    // that logs would hang or worse.
    if (m_listener)
        m_listener(text);
}

void Logger::setLogFilename(const String& nativePath, bool append)
{
    const std::lock_guard lock(m_mutex);
    m_file.open(toUtf8(nativePath), append);
}

void Logger::setListener(std::function<void(const std::string&)> listener)
{
    const std::lock_guard lock(m_mutex);
    m_listener = std::move(listener);
}

void CCTLog(const char* format, ...)
{
    char text[1024];
    va_list arguments;
    va_start(arguments, format);
    // Cuts off what goes beyond 1023 characters, and ends the text with a zero in any case.
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    std::printf("Qerro2d: %s\n", text);
}

} // namespace gui
