#pragma once

#include <cstdint>
#include <ctime>
#include <string>

// A time is in seconds since 1970 and is shown as local time.
namespace StringCover {

/// All zero for a time too far away to have a date.
std::tm getTimeStruct(int64_t time);

/// The other way. Use it in place of `std::mktime`, which on the device ends with the year 2037.
int64_t timeOf(std::tm local);

std::wstring int64_tToDateTime(int64_t time);       ///< "2014-3-7"
std::wstring int64_tToPrecisionTime(int64_t time);  ///< "2014-3-7  9:05"
std::wstring int64_tToClockTime(int64_t time);      ///< "9:05"
std::wstring int64_tToPrecisionTime3(int64_t time); ///< "diansha  9:05"
std::wstring int64_tToTimeDHM(int64_t time);        ///< always "yiyiyiyiyi"
std::wstring intToTimeHMS(int seconds);             ///< "01:00:00", and "59:59" below an hour

} // namespace StringCover
