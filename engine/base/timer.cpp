/*
 * Keeps millisecond timers in a vector, fires the due ones from Tick, and passes the ticks of an
 * outside source on to attached observers. ITimer enters a repeating record whose callback leads
 * back to OnTimer. A killed record merely loses its callback and is erased by a later Tick.
 * Nothing here is locked, so the calls belong on one thread.
 */
#include "engine/base/timer.h"

#include "base/survive.h"
#include "engine/base/milliseconds.h"

#include <algorithm>
#include <climits>
#include <utility>

using Lorivane::elapsedBetween;
using Lorivane::GetMilliSeconds;

uint32_t CTimerManager::SetTimer(uint32_t period, Callback callback, void* userData, bool repeat)
{
    const uint32_t due = GetMilliSeconds() + period;
    // With no records left, m_earliestDue may be stale, and expectAt can only lower it.
    if (m_timers.empty())
        m_earliestDue = due;
    expectAt(due);
    m_timers.push_back({m_nextId, period, due, repeat, callback, userData});
    return m_nextId++;
}

bool CTimerManager::KillTimer(uint32_t id)
{
    const auto timer = std::ranges::lower_bound(m_timers, id, {}, &CTimer::id);
    if (timer != m_timers.end() && timer->id == id) {
        // Erasing here would shift the records under a Tick that is in the middle of a callback.
        timer->callback = nullptr;
        m_hasKilled = true;
    }
    return id > 0 && id < m_nextId;
}

void CTimerManager::Tick()
{
    if (std::exchange(m_hasKilled, false))
        std::erase_if(m_timers, [](const CTimer& timer) { return !timer.callback; });

    const uint32_t now = GetMilliSeconds();
    if (elapsedBetween(m_earliestDue, now) < 0)
        return;

    // Reset before the loop, so that a timer set by a callback can lower it again.
    m_earliestDue = now + INT_MAX;
    // By index: a callback that sets a timer moves the records.
    for (size_t index = 0; index < m_timers.size(); ++index) {
        CTimer& timer = m_timers[index];
        const Callback callback = timer.callback;
        const bool fires = callback && elapsedBetween(timer.due, now) >= 0;
        if (fires) {
            // Counted from now, so missed periods are dropped: with period 100 and due 1000, a
            // Tick at 1350 fires once and sets 1450.
            timer.due = now + timer.period;
            if (!timer.repeat) {
                timer.callback = nullptr;
                m_hasKilled = true;
            }
        }
        if (timer.callback)
            expectAt(timer.due);
        if (fires)
            callback(timer.userData);
    }
}

void CTimerManager::expectAt(uint32_t due)
{
    if (elapsedBetween(m_earliestDue, due) < 0)
        m_earliestDue = due;
}

namespace Lorivane {
namespace {

void TimerCallBack(void* userData)
{
    ITimer& timer = *static_cast<ITimer*>(userData);
    base::survive([&] { timer.OnTimer(); }, typeid(timer));
}

std::vector<TimerOB*>& observers()
{
    // Never destroyed: observers with static lifetime detach while the process ends.
    static auto& attached = *new std::vector<TimerOB*>;
    return attached;
}

} // namespace

void ITimer::schedule(const std::shared_ptr<CTimerManager>& manager, uint32_t period)
{
    // Keeps an ITimer to one record, as m_id can hold only one id.
    cancel();
    m_manager = manager;
    m_id = manager->SetTimer(period, TimerCallBack, this, true);
}

bool ITimer::cancel()
{
    const auto manager = m_manager.lock();
    return manager && manager->KillTimer(m_id);
}

void TimerOB::AttachTimer()
{
    observers().push_back(this);
}

void TimerOB::DetachTimer()
{
    std::erase(observers(), this);
}

void TimerOB::OnSourceTimer()
{
    // Walks a copy, since observers may attach or detach meanwhile; the count skips those already
    // gone.
    for (TimerOB* observer : std::vector(observers()))
        if (std::ranges::count(observers(), observer))
            base::survive([=] { observer->OnTimer(); }, typeid(*observer));
}

} // namespace Lorivane
