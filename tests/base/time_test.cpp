/*
 * Checks that times before 1970 and beyond 2038 become local dates and weekdays, and turn back
 * into the same second.
 */
#include "base/time_text.h"

#include <gtest/gtest.h>

namespace {

TEST(Time, DatesBeyond32BitsGoBothWays)
{
    setenv("TZ", "CST-8", 1);
    tzset();
    // Weekdays count from Sunday as 0. March 2100 comes 59 days after New Year, since 2100 is no
    // leap year.
    const struct {
        int64_t time;
        const wchar_t* text;
        int weekday;
    } cases[] = {{1'394'154'300, L"2014-3-7  9:05", 5},
                 {4'102'415'940, L"2099-12-31  23:59", 4},
                 {4'102'416'000, L"2100-1-1  0:00", 5},
                 {4'107'513'600, L"2100-3-1  0:00", 1},
                 {-2'209'017'600, L"1900-1-1  0:00", 1}};
    for (const auto& [time, text, weekday] : cases) {
        EXPECT_EQ(StringCover::int64_tToPrecisionTime(time), text);
        EXPECT_EQ(StringCover::getTimeStruct(time).tm_wday, weekday) << time;
        EXPECT_EQ(StringCover::timeOf(StringCover::getTimeStruct(time)), time);
    }
}

} // namespace
