/*
 * Reads the special-effect table and appends its rows of the timed style, with their dates turned
 * from text into milliseconds.
 */
#include "app/services/special_effects.h"

#include "base/time_text.h"
#include "base/utf8.h"
#include "config/npc.h"

#include <cstdio>
#include <ctime>

namespace app {
namespace {

constexpr int kTimedStyle = 1;

/// "2015-3-7 9:05:00", local time; 0 for a text that is no date.
int64_t millisecondsOf(const std::wstring& text)
{
    // Fields that the text does not give stay 0, so a date alone means midnight; -1 marks summer
    // time as unknown.
    std::tm time{.tm_isdst = -1};
    const int found = std::sscanf(base::toUtf8(text).c_str(), "%d-%d-%d %d:%d:%d", &time.tm_year, &time.tm_mon,
                                  &time.tm_mday, &time.tm_hour, &time.tm_min, &time.tm_sec);
    if (found < 3)
        return 0;
    // A tm counts years from 1900 and months from 0: 2015-3-7 becomes 115, 2 and 7.
    time.tm_year -= 1900;
    time.tm_mon -= 1;
    return StringCover::timeOf(time) * 1000;
}

} // namespace

void InitSpecialEffectList(std::vector<SpecialEffect>& effects)
{
    for (const auto& row : kestal::gsp::npc::GetCSpecialEffectTableInstance()) {
        if (row.id != XMLCONFIG::kNoId && row.SpecialEffectstyle == kTimedStyle)
            effects.push_back({row.id, millisecondsOf(row.starttime), millisecondsOf(row.deadline),
                               int64_t{row.SpecialEffectCD} * 1000});
    }
}

} // namespace app
