/*
 * Turns seconds since 1970 into local calendar time and back, and words times for display. A year
 * outside the C library's range is swapped for one with the same calendar, converted there and
 * swapped back. The date and clock texts build on getTimeStruct.
 */
#include "base/time_text.h"

#include "base/format.h"

#include <algorithm>
#include <chrono>

namespace {

constexpr int64_t kDay = 24 * 60 * 60;

/// The years that the C library knows also where its time_t has 32 bits.
constexpr int kFirstYear = 1902, kLastYear = 2037;
constexpr int64_t kFarthestTime = 30'000 * 365 * kDay;

// In seconds since 1970, UTC; negative for earlier years.
int64_t newYearOf(int year)
{
    return std::chrono::sys_days(std::chrono::year(year) / 1 / 1).time_since_epoch().count() * kDay;
}

/// `year` if the C library knows it, or else one that it knows with the same calendar.
int knownYearLike(int year)
{
    // With the same length and the same weekday on 1 January, all dates of both years fall on the
    // same weekdays.
    const auto isAlike = [year](int other) {
        return std::chrono::year(other).is_leap() == std::chrono::year(year).is_leap() &&
               (newYearOf(other) - newYearOf(year)) % (7 * kDay) == 0;
    };
    // A year in range matches itself at once. Others start at the nearer end and step inwards:
    // 2100, a common year that begins on a Friday, goes from 2037 down to 2027.
    int known = std::clamp(year, kFirstYear, kLastYear);
    while (!isAlike(known))
        known += year < kFirstYear ? 1 : -1;
    return known;
}

} // namespace

namespace StringCover {

std::tm getTimeStruct(int64_t time)
{
    // Keeps the year within what std::chrono::year can hold, which ends at 32767.
    if (time > kFarthestTime || time < -kFarthestTime)
        return {};
    using namespace std::chrono;
    const int year = static_cast<int>(year_month_day(floor<days>(sys_seconds(seconds(time)))).year());
    const int known = knownYearLike(year);
    const auto shifted = static_cast<std::time_t>(time - newYearOf(year) + newYearOf(known));
    std::tm local{};
    localtime_r(&shifted, &local);
    // Adds the difference instead of setting the year, since around new year the local year may
    // not be the UTC one.
    local.tm_year += year - known;
    return local;
}

int64_t timeOf(std::tm local)
{
    // Widened first, so that adding 1900 to a huge tm_year can't overflow.
    const int year = static_cast<int>(std::clamp<int64_t>(local.tm_year + int64_t{1900}, -30'000, 30'000));
    const int known = knownYearLike(year);
    local.tm_year = known - 1900;
    return std::mktime(&local) - newYearOf(known) + newYearOf(year);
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
    // 3725 seconds give "02:05" here and "01:02:05" in the end; below an hour the hours are left
    // out.
    const std::wstring rest = base::format(L"%02d:%02d", seconds % 3600 / 60, seconds % 60);
    return hours > 0 ? base::format(L"%02d:", hours) + rest : rest;
}

} // namespace StringCover
