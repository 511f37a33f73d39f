#include "host/crash_handler.h"

#include "base/log.h"

#include <client/linux/handler/exception_handler.h>

#include <cstring>

#include <unistd.h>

namespace host {
namespace {

/// The crash may have come with the C library's locks held.
void printInCrash(const char* text)
{
    [[maybe_unused]] const ssize_t written = write(STDOUT_FILENO, text, std::strlen(text));
}

bool onDumpWritten(const google_breakpad::MinidumpDescriptor& dump, void* /*context*/, bool succeeded)
{
    if (succeeded)
        for (const char* text : {"Dump path: ", dump.path(), "\n"})
            printInCrash(text);
    return succeeded;
}

} // namespace

void installCrashHandler(const std::string& folder)
{
    constexpr int kNoDumpServer = -1;
    // Kept to the very end: static destructors can crash too.
    static google_breakpad::ExceptionHandler* handler = nullptr;
    if (folder.empty())
        return;
    if (access(folder.c_str(), W_OK | X_OK) != 0)
        base::log(base::LogPriority::Error, "main", "Crashes will leave no dump: " + folder + " can't be written to.");
    delete handler;
    handler = new google_breakpad::ExceptionHandler(google_breakpad::MinidumpDescriptor(folder), nullptr, onDumpWritten,
                                                    nullptr, true, kNoDumpServer);
}

} // namespace host
