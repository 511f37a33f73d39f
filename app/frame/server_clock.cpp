/*
 * Keeps the game's idea of the server's time: SetTime puts it at what the server sent, each tick
 * moves it on, and the distance to midnight is worked out from it.
 */
#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "base/time_text.h"
#include "engine/base/milliseconds.h"

#include <utility>

namespace {

constexpr int kSecondsPerDay = 24 * 60 * 60;
constexpr int kLastSeconds = 5;

int secondsToMidnight(int64_t milliseconds)
{
    const std::tm time = StringCover::getTimeStruct(milliseconds / 1000);
    // At 23:59:56 this is 86400 - 1439 * 60 - 56 = 4; at midnight itself it is 86400, not 0.
    return kSecondsPerDay - (time.tm_hour * 60 + time.tm_min) * 60 - time.tm_sec;
}

} // namespace

void CGameApplication::SetTime(int64_t serverTime, std::optional<int> asOf)
{
    m_timeSetAsOf = asOf;
    // Whatever a server sends, times may be added to it and taken from it.
    constexpr int64_t kEndOfTime = int64_t{1} << 53;
    m_serverTime = std::clamp<int64_t>(serverTime, 0, kEndOfTime);
    app::hooks().offerNextMidnight(m_serverTime + secondsToMidnight(m_serverTime) * 1000);
}

void CGameApplication::advanceClock(int now, int delta)
{
    const auto asOf = std::exchange(m_timeSetAsOf, std::nullopt);
    // The first tick after SetTime adds what has passed since asOf, if one was given, in place of
    // the frame's delta.
    m_serverTime += asOf ? Lorivane::elapsedBetween(*asOf, now) : delta;
}

bool CGameApplication::IsZerosHours() const
{
    // True from 23:59:55 on, and false again at 00:00:00.
    return secondsToMidnight(m_serverTime) <= kLastSeconds;
}
