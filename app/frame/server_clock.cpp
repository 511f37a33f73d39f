#include "app/frame/application.h"
#include "app/frame/hooks.h"
#include "base/time_text.h"

namespace {

constexpr int kSecondsPerDay = 24 * 60 * 60;
constexpr int kLastSeconds = 5;

int secondsToMidnight(int64_t milliseconds)
{
    const std::tm time = StringCover::getTimeStruct(milliseconds / 1000);
    return kSecondsPerDay - (time.tm_hour * 60 + time.tm_min) * 60 - time.tm_sec;
}

} // namespace

void CGameApplication::SetTime(int64_t serverTime)
{
    m_serverTime = serverTime;
    // Unsigned, so that no value a server sends can overflow.
    const uint64_t midnight = static_cast<uint64_t>(serverTime) + secondsToMidnight(serverTime) * 1000;
    app::hooks().offerNextMidnight(static_cast<int64_t>(midnight));
}

bool CGameApplication::IsZerosHours() const
{
    return secondsToMidnight(m_serverTime) <= kLastSeconds;
}
