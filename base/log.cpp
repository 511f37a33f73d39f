/*
 * Hands each line to one replaceable sink, under a mutex that keeps the lines of several threads
 * apart. Setting a sink that isn't empty also turns on `verbose`, without which logVerbose returns
 * before it formats anything.
 */
#include "base/log.h"

#include <atomic>
#include <cstdarg>
#include <cstdio>
#include <mutex>
#include <utility>

namespace base {
namespace {

void printProblems(LogPriority priority, std::string_view tag, std::string_view text)
{
    // The views needn't end in a zero, so their sizes bound what is printed.
    if (priority >= LogPriority::Warning)
        std::fprintf(stderr, "%.*s: %.*s\n", static_cast<int>(tag.size()), tag.data(), static_cast<int>(text.size()),
                     text.data());
}

/// The first sink drops debug prints, so they needn't be formatted for it.
std::atomic<bool> verbose = false;

struct Log {
    std::mutex mutex;
    LogSink sink = printProblems;
};

Log& theLog()
{
    static auto& log = *new Log; // never destroyed: destructors and other threads log while the process ends
    return log;
}

} // namespace

void log(LogPriority priority, std::string_view tag, std::string_view text)
{
    if (text.ends_with('\n'))
        text.remove_suffix(1);
    // The sink runs under this lock, which isn't recursive: a sink that logs would lock it a
    // second time on the same thread.
    const std::lock_guard lock(theLog().mutex);
    if (theLog().sink)
        theLog().sink(priority, tag, text);
}

LogSink setLogSink(LogSink sink)
{
    const std::lock_guard lock(theLog().mutex);
    verbose = sink != nullptr;
    return std::exchange(theLog().sink, std::move(sink));
}

bool isVerbose()
{
    return verbose;
}

} // namespace base

void base::logVerbose(const char* format, ...)
{
    if (!isVerbose())
        return;
    char text[256];
    va_list arguments;
    va_start(arguments, format);
    std::vsnprintf(text, sizeof text, format, arguments);
    va_end(arguments);
    log(LogPriority::Verbose, "main", text);
}
