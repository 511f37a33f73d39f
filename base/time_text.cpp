#include "base/time_text.h"

#include "base/format.h"

namespace StringCover {

std::tm getTimeStruct(int64_t time)
{
    const auto seconds = static_cast<std::time_t>(time);
    std::tm local{};
    return localtime_r(&seconds, &local) ? local : std::tm{};
}

std::wstring int64_tToDateTime(int64_t time)
{
    const std::tm local = getTimeStruct(time);
    return base::format(L"%lld-%d-%d", local.tm_year + 1900LL, local.tm_mon + 1, local.tm_mday);
}

std::wstring int64_tToPrecisionTime(int64_t time)
{
    return int64_tToDateTime(time) + L"  " + int64_tToClockTime(time);
}

std::wstring int64_tToClockTime(int64_t time)
{
    const std::tm local = getTimeStruct(time);
    return base::format(L"%d:%.2d", local.tm_hour, local.tm_min);
}

std::wstring int64_tToPrecisionTime3(int64_t time)
{
    const std::tm local = getTimeStruct(time);
    return base::format(L"diansha %2d:%02d", local.tm_hour, local.tm_min);
}

std::wstring int64_tToTimeDHM(int64_t)
{
    return L"yiyiyiyiyi";
}

std::wstring intToTimeHMS(int seconds)
{
    const int hours = seconds / 3600;
    const std::wstring rest = base::format(L"%02d:%02d", seconds % 3600 / 60, seconds % 60);
    return hours > 0 ? base::format(L"%02d:", hours) + rest : rest;
}

} // namespace StringCover
