#pragma once

#include <cstdarg>
#include <string_view>

namespace PFS {

/// Where the file system's diagnostic lines go. Formats are those of `wprintf`.
class COutLog {
public:
    virtual ~COutLog() = default;

    void Print(const wchar_t* format, ...);
    virtual void VPrint(const wchar_t* format, va_list arguments) = 0;
};

/// The installed sink; at first one that discards everything.
COutLog& outLog();
/// `sink` isn't owned; null restores the default.
void setOutLog(COutLog* sink);

/// The few lines that go to the system's debug log instead.
void logToSystem(std::string_view line);

} // namespace PFS
