/*
 * Writes the log's lines and passes events and script errors to the host's statistics. A line is
 * built on the caller's stack, written to the file under the mutex and then given to the system
 * log. The free functions at the end take UTF-8 and turn to the system log when there is no
 * logger.
 */
#include "app/log/logger.h"

#include "app/bridge/host.h"
#include "base/format.h"
#include "base/log.h"
#include "base/time_text.h"
#include "base/utf8.h"

#include <unordered_set>

namespace {

constexpr char kSystemLogTag[] = "zvor";
constexpr std::wstring_view kScriptErrorMark = L"[LUA ERROR]";
constexpr size_t kMessageRoom = 4096;
// 128 more than a message has. The longest start of a line takes 32: "LUA:" 4, date and time 19, a
// colon, the level 7 and a tab.
constexpr size_t kLineRoom = 4224;
constexpr size_t kFingerprintLength = 100;

void reportScriptError(std::wstring_view message)
{
    if (message.find(kScriptErrorMark) != message.npos)
        ZVOR::Logger::flurryError(L"LUA_ERROR", L"Message", message, true);
}

/// True the first time in this process that a message begins this way.
bool rememberError(const std::string& message)
{
    static std::mutex mutex;
    static std::unordered_set<std::string> fingerprints;
    // Skips the length of the mark, 11, so bytes 11 to 110 are compared and errors that differ
    // only later count as one. The minimum keeps substr from throwing on a shorter message.
    const size_t start = std::min(kScriptErrorMark.size(), message.size());
    const std::scoped_lock lock(mutex);
    return fingerprints.insert(message.substr(start, kFingerprintLength)).second;
}

} // namespace

namespace ZVOR {

void Logger::logEvent(LoggingLevel level, const wchar_t* format, ...)
{
    // A higher number is less severe: at Warnings (1), Errors (0) pass and Informative (3) is
    // dropped, without a report to the statistics either.
    if (level > m_level || !format)
        return;
    wchar_t message[kMessageRoom];
    va_list arguments;
    va_start(arguments, format);
    vsnwprintf_x(message, kMessageRoom, format, arguments);
    va_end(arguments);

    write(L"", level, message, base::LogPriority::Debug);
    reportScriptError(message);
}

void Logger::logFailure(const std::wstring& text)
{
    // The level isn't asked, so a failure is written whatever the setting.
    write(L"", Errors, text.c_str(), base::LogPriority::Error);
    reportScriptError(text);
}

void Logger::logLuaEvent(LoggingLevel level, const std::wstring& text)
{
    if (level <= m_level)
        write(L"LUA:", level, text.c_str(), level == Errors ? base::LogPriority::Error : base::LogPriority::Debug);
}

void Logger::write(const wchar_t* prefix, LoggingLevel level, const wchar_t* message, base::LogPriority priority)
{
    const std::tm now = StringCover::getTimeStruct(std::time(nullptr));
    wchar_t wideLine[kLineRoom];
    SprintfW(wideLine, kLineRoom, L"%ls%4d-%02d-%02d %02d:%02d:%02d:%ls\t%ls", prefix, now.tm_year + 1900,
             now.tm_mon + 1, now.tm_mday, now.tm_hour, now.tm_min, now.tm_sec, getLevelString(level), message);

    std::unique_lock lock(m_mutex);
    const std::string line = m_file.write(base::toUtf8(wideLine));
    // The mutex guards the file only; other threads needn't wait for the system log.
    lock.unlock();
    if (!line.empty())
        base::log(priority, kSystemLogTag, line);
}

void Logger::setLogFilename(const std::string& path, bool append)
{
    // The same mutex as in `write`, so the file isn't changed in the middle of another thread's
    // line.
    const std::scoped_lock lock(m_mutex);
    m_file.open(path, append);
}

const wchar_t* Logger::getLevelString(LoggingLevel level)
{
    static constexpr const wchar_t* kTexts[] = {L"(Error)", L"(Warn)", L"(Std)", L"(Info)", L"(Insan)"};
    return level < std::size(kTexts) ? kTexts[level] : L"(Unkwn)";
}

void Logger::flurryEvent(std::wstring_view name, bool timed)
{
    if (!name.empty())
        app::callHost(app::java::kStatistics, "flurryEvent", base::toUtf8(name), timed);
}

void Logger::flurryEvent(std::wstring_view name, std::wstring_view key, std::wstring_view value, bool timed)
{
    if (name.empty() || key.empty() || value.empty())
        return;
    app::callHost(app::java::kStatistics, "flurryEvent", base::toUtf8(name), base::toUtf8(key), base::toUtf8(value),
                  timed);
}

void Logger::flurryError(std::wstring_view name, std::wstring_view key, std::wstring_view message, bool once)
{
    if (name.empty() || key.empty() || message.empty())
        return;
    // rememberError stands first so that it runs even without `once`; a later call with `once`
    // then knows the message.
    if (rememberError(base::toUtf8(message)) || !once)
        flurryEvent(name, key, message, false);
}

} // namespace ZVOR

void app::log(ZVOR::LoggingLevel level, std::string_view text)
{
    // The text is an argument, not the format, so a percent sign in it stays as it is. Without a
    // logger only errors are kept.
    if (ZVOR::Logger* logger = GetZVORLogger())
        logger->logEvent(level, L"%ls", base::toWide(text).c_str());
    else if (level == ZVOR::Errors)
        logError(text);
}

void app::logError(std::string_view text)
{
    if (ZVOR::Logger* logger = GetZVORLogger())
        logger->logFailure(base::toWide(text));
    else
        base::log(base::LogPriority::Error, kSystemLogTag, text);
}
