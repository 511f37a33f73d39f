#pragma once

#include <functional>
#include <string_view>

// The system's log: Android's on a device, standard error elsewhere. The game's own log file is ZVOR::Logger.
namespace base {

/// Numbered as Android's priorities.
enum class LogPriority { Verbose = 2, Debug, Info, Warning, Error };

/// Any thread.
void log(LogPriority priority, std::string_view tag, std::string_view text);

/// Whether anybody hears debug prints.
bool isVerbose();

/// A debug print, formatted as by `printf` and cut to 255 bytes. Allocates nothing. Any thread.
[[gnu::format(printf, 1, 2)]] void logVerbose(const char* format, ...);

/// Called for one line at a time; it must not log.
using LogSink = std::function<void(LogPriority, std::string_view tag, std::string_view text)>;

/// Answers the sink it replaces. The first one prints warnings and errors to standard error; an empty one is silent.
LogSink setLogSink(LogSink sink);

} // namespace base
