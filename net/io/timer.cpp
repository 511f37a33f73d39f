#include "net/io/timer.h"

#include "base/clock.h"

#include <algorithm>
#include <mutex>
#include <vector>

namespace GNET {
namespace {

struct Observers {
    std::recursive_mutex mutex;
    std::vector<Timer::Observer*> list; ///< a detached one leaves a null until the next tick
};

/// Never destroyed, so that the network thread and late owners find it while the process exits.
Observers& observers()
{
    static Observers* const all = new Observers;
    return *all;
}

} // namespace

int64_t Timer::GetSystemTick()
{
    return base::nowMs();
}

void Timer::Attach(Observer& observer)
{
    const std::scoped_lock lock(observers().mutex);
    observers().list.push_back(&observer);
}

void Timer::Detach(Observer& observer)
{
    const std::scoped_lock lock(observers().mutex);
    std::ranges::replace(observers().list, &observer, nullptr);
}

void Timer::Update()
{
    auto& [mutex, list] = observers();
    const std::scoped_lock lock(mutex);
    const int64_t now = GetSystemTick();
    std::erase(list, nullptr);
    for (size_t i = 0, count = list.size(); i < count; ++i) {
        if (list[i])
            list[i]->Update(now);
    }
}

void PeriodicTimer::start(int periodMs)
{
    stop();
    m_periodMs = periodMs;
    m_lastMs = Timer::GetSystemTick();
    Timer::Attach(*this);
}

void PeriodicTimer::Update(int64_t nowMs)
{
    if (nowMs - m_lastMs < m_periodMs)
        return;
    m_lastMs = nowMs;
    m_fire(nowMs);
}

} // namespace GNET
