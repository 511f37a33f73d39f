/*
 * Lets a test follow a login conversation as a sequence of text lines. Incoming messages and
 * keep-alive notices are queued as functions under a mutex, from whichever thread delivers them.
 * `next` takes them out and runs them on the test's thread, where the resulting callbacks add
 * lines to a second queue. That second queue has no lock, so the callbacks that tell something
 * directly have to come from work run there.
 */
#pragma once

#include "net/login/login.h"
#include "samples/server/link/gate.h"
#include "samples/server/link/listener.h"

#include <condition_variable>
#include <deque>
#include <sstream>

namespace test {

/// Owns a login, processes its messages on the test's thread and tells each callback as a line of text.
class Client : public authc::ILoginUI {
public:
    // `login` is the first member, so `newLogin` receives this object before the mutex and queues
    // exist. Starting in the body, when the members are complete, keeps callbacks from reaching
    // them too early.
    explicit Client(authc::Login::Param param) : login(authc::newLogin(std::move(param), *this)) { login->start(); }
    // Members are destroyed in reverse order, which would leave the login until last. Resetting it
    // here ends it while the mutex and queues that its callbacks use still exist.
    ~Client() override { login.reset(); }

    /// Processes messages until there is something to tell.
    std::string next()
    {
        // A loop, because a piece of work may tell nothing, and one may also tell several lines,
        // which later calls return without waiting.
        while (m_told.empty()) {
            std::unique_lock lock(m_mutex);
            if (!m_arrived.wait_for(lock, std::chrono::seconds(60), [&] { return !m_inbox.empty(); }))
                return "nothing came";
            const auto work = std::move(m_inbox.front());
            m_inbox.pop_front();
            // The work may cause further posts, which take the same mutex. Running it with the
            // lock held could block this thread on itself.
            lock.unlock();
            work();
        }
        const std::string line = m_told.front();
        m_told.pop_front();
        return line;
    }

    /// The lines up to and with the one that says the connection is gone.
    std::vector<std::string> untilTheEnd()
    {
        std::vector<std::string> lines{next()};
        // The number after "error" is the action. A line beginning "error 1" is collected and
        // reading goes on, while 2 or 0 ends the list, as does a wait that ran out.
        while (!lines.back().starts_with("error 2") && !lines.back().starts_with("error 0") &&
               lines.back() != "nothing came")
            lines.push_back(next());
        return lines;
    }

    // Counts messages that have arrived but not been processed; it takes the lock because posts
    // may come meanwhile.
    size_t waiting()
    {
        const std::scoped_lock lock(m_mutex);
        return m_inbox.size();
    }

    authc::LoginPtr login;
    // Makes the error callback drop the login, to try destroying it from inside its own callback.
    bool closeOnError = false;

private:
    void post(std::function<void()> work)
    {
        const std::scoped_lock lock(m_mutex);
        m_inbox.push_back(std::move(work));
        m_arrived.notify_one();
    }

    void tell(const char* what, const auto&... values)
    {
        // Puts a space before each value, so "ok" with 7, 1, 2 and 3 becomes "ok 7 1 2 3".
        std::ostringstream line;
        ((line << what) << ... << (std::ostringstream() << ' ' << values).str());
        m_told.push_back(line.str());
    }

    void dispatch(aio::Manager* manager, aio::SessionId sid, std::unique_ptr<aio::Protocol> protocol) override
    {
        // `std::function` requires something copyable, which a unique_ptr is not, so ownership
        // moves to a shared_ptr that lives as long as the queued work.
        post([=, protocol = std::shared_ptr(std::move(protocol))] { protocol->Process(manager, sid); });
    }
    void dispatch(aio::Manager*, aio::SessionId, aio::LuaProtocol frame) override
    {
        post([=, this] { tell("frame", frame.type, frame.data.size()); });
    }
    void OnSendKeepAlive(int value) override
    {
        post([=, this] { tell("keep-alive", value); });
    }
    void OnRecvKeepAlive(int value, int ping) override
    {
        post([=, this] { tell("echo", value, ping); });
    }
    void onAuthOk(uint32_t user, int first, int second, int level) override { tell("ok", user, first, second, level); }
    void onAuthError(authc::Action action, int code, const std::string& text) override
    {
        if (closeOnError)
            login.reset();
        // `text` is read after the reset, so the caller's string must not belong to the login.
        tell("error", static_cast<int>(action), code, text);
    }
    void onAuthHandSet(int value) override { tell("handset", value); }
    void onAuthPhoneToken() override { tell("token"); }
    void onAuthMatrixCard(const MatrixCells& a, const MatrixCells& b) override
    {
        tell("card", a[0], a[1], a[2], b[0], b[1], b[2]);
    }
    void OnAnnounceForbidInfo(char type, int first, int second, base::ByteView reason) override
    {
        // Converted to int because a stream would print a char as a character.
        tell("forbid", int{type}, first, second, base::textOf(reason));
    }
    void OnInstantAddCashRep(int first, int second, int fourth) override { tell("cash", first, second, fourth); }
    void OnGetUserCouponRep(const CouponReply& reply) override { tell("coupon", reply.front(), reply.back()); }
    void OnCouponExchangeRep(const CouponReply& reply) override { tell("exchange", reply.front(), reply.back()); }
    void OnSSOGetTicketRep(int result, const authc::SSOUser& user, const std::array<std::string, 3>& texts) override
    {
        tell("ticket", result, user.id, user.texts[2], texts[0]);
    }

    std::mutex m_mutex;
    std::condition_variable m_arrived;
    std::deque<std::function<void()>> m_inbox;
    std::deque<std::string> m_told;
};

} // namespace test
