#include "net/io/engine.h"
#include "net/io/session.h"

#include <future>
#include <gtest/gtest.h>
#include <nettle/arcfour.h>
#include <sys/socket.h>

namespace {

using GNET::Octets;
using SendMode = aio::Manager::SendMode;

/// A session on one end of a socket pair; the test is the peer.
class SessionTest : public testing::Test {
protected:
    SessionTest()
    {
        int ends[2] = {-1, -1};
        EXPECT_EQ(socketpair(AF_UNIX, SOCK_STREAM | SOCK_NONBLOCK, 0, ends), 0);
        peer = GNET::Descriptor(ends[1]);
        session = std::make_shared<aio::Manager::Session>(GNET::Descriptor(ends[0]), m_owner);
        GNET::PollIO::Register(session, true, false);
    }
    ~SessionTest() override { aio::Engine::getInstance().cleanup(); }

    /// Nothing leaves before this starts the network thread.
    std::string runUntilClosed()
    {
        std::future<std::string> closeText = m_owner->closeText.get_future();
        aio::Engine::getInstance().startup();
        return closeText.get();
    }

    std::string allThatArrivesBeforeTheClose()
    {
        session->Close("done");
        EXPECT_EQ(runUntilClosed(), "done");
        std::string arrived(100, '\0');
        arrived.resize(std::max<ssize_t>(read(peer.get(), arrived.data(), arrived.size()), 0));
        return arrived;
    }

    GNET::Descriptor peer;
    std::shared_ptr<aio::Manager::Session> session;

private:
    struct Owner : aio::Manager {
        void OnAddSession(aio::SessionId, const GNET::Connector&, const std::string&) override {}
        void OnDelSession(const Session& ended) override { closeText.set_value(ended.getCloseInfo()); }
        void AbortSession(const GNET::SockAddr&, const GNET::Connector&) override {}
        std::promise<std::string> closeText;
    };

    const std::shared_ptr<Owner> m_owner = std::make_shared<Owner>();
};

// Over TCP a read meets the failure first.
TEST_F(SessionTest, AWriteThatFailsEndsIt)
{
    shutdown(peer.get(), SHUT_RD);
    EXPECT_TRUE(session->Send(Octets("lost")));
    EXPECT_EQ(runUntilClosed(), "send error");
    EXPECT_FALSE(session->Send(Octets("late")));
}

TEST_F(SessionTest, AnUrgentFrameOvertakesOnlyInItsMode)
{
    session->Send(Octets("a"));
    session->Send(Octets("B"), true);
    session->SetSendMode(SendMode::UrgentFirst);
    session->Send(Octets("c"));
    session->Send(Octets("D"), true);
    session->SetSendMode(SendMode::InOrder);
    session->Send(Octets("E"), true);
    EXPECT_EQ(allThatArrivesBeforeTheClose(), "aBDcE");
}

TEST_F(SessionTest, FramesAreEncipheredAsTheyLeaveButNotThoseSentBeforeTheKey)
{
    constexpr std::string_view kKey = "0123456789abcdef";
    session->SetSendMode(SendMode::UrgentFirst);
    session->Send(Octets("clear "));
    session->SetOSecurity(GNET::Security::kARCFour, Octets(kKey));
    session->Send(Octets("second "));
    session->Send(Octets("third"));
    session->Send(Octets("first "), true);

    base::Bytes secret(18);
    arcfour_ctx cipher;
    arcfour_set_key(&cipher, kKey.size(), base::bytesOf(kKey).data());
    arcfour_crypt(&cipher, secret.size(), secret.data(), base::bytesOf("first second third").data());
    EXPECT_EQ(allThatArrivesBeforeTheClose(), "clear " + std::string(base::textOf(secret)));
}

} // namespace
