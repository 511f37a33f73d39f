#include "pfs/out_log.h"

#include "base/log.h"

#include <atomic>

namespace PFS {
namespace {

class CDummyOutLog : public COutLog {
    void VPrint(const wchar_t*, va_list) override {}
};

constinit std::atomic<COutLog*> installedSink = nullptr;

} // namespace

void COutLog::Print(const wchar_t* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    VPrint(format, arguments);
    va_end(arguments);
}

COutLog& outLog()
{
    static COutLog& dummy = *new CDummyOutLog; // never destroyed: the worker thread still reads at exit
    COutLog* sink = installedSink;
    return sink ? *sink : dummy;
}

void setOutLog(COutLog* sink)
{
    installedSink = sink;
}

void logToSystem(std::string_view line)
{
    base::log(base::LogPriority::Debug, "main", line);
}

} // namespace PFS
