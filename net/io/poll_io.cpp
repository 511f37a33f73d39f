/*
 * Runs an epoll loop that requests steer without touching the epoll set themselves. A request
 * changes a bit mask under the lock, puts the object into a queue and wakes the loop through an
 * eventfd. The next poll first applies the queue, registering, re-arming or closing the objects in
 * it, then waits and calls back those that have events. The set of open objects keeps them alive
 * from registration until their close is applied.
 */
#include "net/io/poll_io.h"

#include <array>
#include <atomic>
#include <deque>
#include <mutex>
#include <sys/epoll.h>
#include <sys/eventfd.h>
#include <system_error>
#include <unordered_set>

namespace GNET {

class PollIO::Poller {
public:
    /// Never destroyed: a name look-up that ends while the process exits still wakes it.
    static Poller& instance()
    {
        static Poller* const poller = new Poller;
        return *poller;
    }

    void request(PollIO& io, uint32_t add, uint32_t remove)
    {
        {
            const std::scoped_lock lock(m_mutex);
            const uint32_t requested = (io.m_requested | add) & ~remove;
            // Closing is final: later requests are ignored, so a closed object can't get back into
            // m_open. A request that changes no bit doesn't wake the poller either.
            if (io.m_requested & kClosing || std::exchange(io.m_requested, requested) == requested)
                return;
            // An object is queued at most once. The mask is read when the queue is applied, so
            // PermitSend followed by ForbidSend before a poll comes to nothing.
            if (!std::exchange(io.m_changed, true))
                m_changed.push_back(io.shared_from_this());
        }
        wakeUp();
    }

    void wakeUp()
    {
        if (!m_woken.exchange(true))
            eventfd_write(m_alarm.get(), 1);
    }

    void poll(int timeoutMs)
    {
        applyRequests();
        std::array<epoll_event, kEventsAtOnce> events;
        const int count = epoll_wait(m_epoll.get(), events.data(), events.size(), timeoutMs);
        for (int i = 0; i < count; ++i) {
            // The raw pointer is still valid here, since objects leave m_open only when requests
            // are applied, before the wait.
            if (auto* io = static_cast<PollIO*>(events[i].data.ptr))
                handOut(*io, events[i].events);
            else
                resetAlarm();
        }
    }

    void closeAll()
    {
        // Closing one object may register another.
        for (applyRequests(); !m_open.empty(); applyRequests()) {
            for (const auto& io : m_open)
                io->Close();
        }
    }

private:
    static constexpr size_t kEventsAtOnce = 64;
    static_assert(kInput == EPOLLIN && kOutput == EPOLLOUT);

    Poller()
    {
        if (!m_epoll || !m_alarm || !control(EPOLL_CTL_ADD, m_alarm, kInput, nullptr))
            throw std::system_error(errno, std::generic_category(), "the network poller can't be created");
    }

    bool control(int operation, const Descriptor& descriptor, uint32_t events, PollIO* io)
    {
        epoll_event event{.events = events, .data = {.ptr = io}};
        return epoll_ctl(m_epoll.get(), operation, descriptor.get(), &event) == 0;
    }

    void resetAlarm()
    {
        eventfd_t ignored;
        eventfd_read(m_alarm.get(), &ignored);
        // Cleared after the read. The other way round, a wake-up in between would have its write
        // swallowed and leave m_woken set over an empty eventfd, and no later one would write
        // again.
        m_woken = false;
    }

    static void handOut(PollIO& io, uint32_t events)
    {
        if (events & (EPOLLIN | EPOLLERR | EPOLLHUP))
            io.PollIn();
        if (events & EPOLLOUT)
            io.PollOut();
    }

    void applyRequests()
    {
        std::unique_lock lock(m_mutex);
        while (!m_changed.empty()) {
            std::shared_ptr<PollIO> io = std::move(m_changed.front());
            m_changed.pop_front();
            // Cleared under the lock, so that a request made during apply queues the object again.
            io->m_changed = false;
            const uint32_t requested = io->m_requested;
            lock.unlock();
            apply(std::move(io), requested);
            lock.lock();
        }
    }

    void apply(std::shared_ptr<PollIO> io, uint32_t requested)
    {
        if (requested & kClosing) {
            watch(*io, 0);
            m_open.erase(io);
            io->PollClose();
            io->m_descriptor = Descriptor();
        } else {
            watch(*io, requested & (kInput | kOutput));
            m_open.insert(std::move(io));
        }
    }

    void watch(PollIO& io, uint32_t events)
    {
        const uint32_t before = std::exchange(io.m_watched, events);
        // Without events the descriptor leaves epoll altogether: 0 to 4 adds, 4 to 5 modifies, 5
        // to 0 deletes.
        const int operation = before == 0 ? EPOLL_CTL_ADD : events == 0 ? EPOLL_CTL_DEL : EPOLL_CTL_MOD;
        if (events != before && !control(operation, io.m_descriptor, events, &io))
            io.Close();
    }

    Descriptor m_epoll{epoll_create1(EPOLL_CLOEXEC)};
    Descriptor m_alarm{eventfd(0, EFD_NONBLOCK | EFD_CLOEXEC)};
    std::atomic<bool> m_woken = false;
    std::unordered_set<std::shared_ptr<PollIO>> m_open; ///< network thread

    std::mutex m_mutex; ///< never held while an object is called
    std::deque<std::shared_ptr<PollIO>> m_changed;
};

void PollIO::Register(const std::shared_ptr<PollIO>& io, bool input, bool output)
{
    // kRegistered changes the mask even without input and output; otherwise such an object would
    // not be queued and kept.
    io->request(kRegistered | (input ? kInput : 0) | (output ? kOutput : 0), 0);
}

void PollIO::WakeUp()
{
    Poller::instance().wakeUp();
}

void PollIO::Poll(int timeoutMs)
{
    Poller::instance().poll(timeoutMs);
}

void PollIO::CloseAll()
{
    Poller::instance().closeAll();
}

void PollIO::request(uint32_t add, uint32_t remove)
{
    Poller::instance().request(*this, add, remove);
}

} // namespace GNET
