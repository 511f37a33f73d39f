/*
 * Runs logins over loopback connections against small scripted servers and compares, line by line,
 * what each client is told. The fixture starts the network before every test and cleans it up
 * afterwards, and a manual clock drives the timers. A listener runs its lambda on a thread other
 * than the test's, so the two sides meet through promises, a semaphore or a mutex; whatever a
 * lambda captures by reference is declared before its listener and so outlives it.
 */
#include "base/clock.h"
#include "net/io/session.h"
#include "net/login/login_protocols.h"
#include "tests/net/client.h"
#include "tests/net/deaf_server.h"
#include "tests/net/network_cycle.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <future>
#include <semaphore>

namespace {

using authc::Login;
using sample::Gate;
using sample::GateRules;
using sample::Link;
using sample::Listener;
using sample::Misbehaviour;
using test::Client;
using testing::ElementsAre;
using testing::StartsWith;

const std::string kOnline = "ok 4711 4 5 2";
const std::string kHungUp = "error 2 0 recv error";

struct GameMessage : gnet::Numbers<GameMessage, 0xC0002, 64, 1> {};

// The clock member exists before the constructor body and outlives the destructor body, so it is
// there for as long as the network runs.
class LoginTest : public testing::Test {
protected:
    LoginTest() { authc::startup(); }
    ~LoginTest() override { authc::cleanup(); }

    static Login::Param paramFor(const Listener& server)
    {
        return {.host = "127.0.0.1", .port = server.port(), .account = "ann", .password = "secret"};
    }

    /// A server that runs `online` for a client it has let in, and then hangs up.
    static Listener serve(GateRules rules = {}, std::function<void(Gate&, Link&)> online = {})
    {
        rules.passwords = {{"ann", "secret"}};
        // Copies the rules and the callback, since the listener uses them after serve() has
        // returned. A client that is refused never reaches the callback.
        return Listener([=](Link& link) {
            Gate gate(link, rules);
            if (gate.admit() && online)
                online(gate, link);
        });
    }

    // Moves the clock, then waits for a full network cycle, so timers due at the new time have run
    // on return.
    void pass(int ms)
    {
        m_clock.advance(ms);
        test::awaitNetworkCycle();
    }

    static void stay(Gate& gate, Link&)
    {
        while (gate.receive()) {
        }
    }

    // Milliseconds; the first keep-alive, due 5000 after this start, therefore reads 1005000.
    base::ManualClock m_clock{1'000'000};
};

TEST_F(LoginTest, EveryWayInOrOutIsReported)
{
    struct Case {
        const char* name;
        std::function<void(Login::Param&)> change;
        Misbehaviour misbehaviour;
        std::vector<std::string> told;
    };
    // A failed step is told twice, first with the message type and then as the reason of the
    // close.
    const auto failed = [](int type, const std::string& step) {
        return std::vector{"error 5 " + std::to_string(type) + " " + step, "error 2 0 " + step};
    };
    // The outcome is the same whether the server sent no keys or sent them and did not use them.
    // 0x6E is 110.
    const std::vector<std::string> inClear{
        "error 5 110 OnlineAnnounce 0x6E is not enciphered",
        "error 2 0 ProtocolException type=OnlineAnnounce 0x6E size=0 desc='not enciphered'"};
    const auto token = [](Login::Param& p) { p.authType = Login::AT_AUANY; };
    // In the spare address row std::exchange moves the host's text to addressText and leaves host
    // empty. The refused version row sets only checkVersion, so the default version is compared.
    // Without a connection there is a single line and no close after it.
    const Case cases[] = {
        {"digest", {}, {}, {kOnline, kHungUp}},
        {"token", token, {}, {kOnline, kHungUp}},
        {"byte by byte", {}, Misbehaviour::ByteByByte, {kOnline, kHungUp}},
        {"by name", [](auto& p) { p.host = "localhost"; }, {}, {kOnline, kHungUp}},
        {"by the spare address", [](auto& p) { p.addressText = std::exchange(p.host, ""); }, {}, {kOnline, kHungUp}},
        {"the right version", [](auto& p) { p.checkVersion = true, p.version = 1; }, {}, {kOnline, kHungUp}},
        {"another version",
         [](auto& p) { p.checkVersion = true; },
         {},
         {"error 4 1 version not match", "error 2 0 version not match"}},
        {"wrong password", [](auto& p) { p.password = "guess"; }, {}, {"error 1 3 wrong password", kHungUp}},
        {"no address", [](auto& p) { p.host = ""; }, {}, {"error 0 0 "}},
        {"closed port", [](auto& p) { p.host = "127.0.0.2"; }, {}, {"error 0 0 "}},
        {"a name too long to send", [](auto& p) { p.account.resize(1024, 'n'); }, {}, failed(101, "ProcessChallenge")},
        {"short nonce", {}, Misbehaviour::ShortNonce, failed(101, "ProcessChallenge")},
        {"a token needs no nonce", token, Misbehaviour::ShortNonce, {kOnline, kHungUp}},
        {"keys first", {}, Misbehaviour::KeysBeforeChallenge, failed(106, "ProcessKeyExchange")},
        {"no keys", {}, Misbehaviour::AnnounceWithoutKeys, inClear},
        {"keys unused", {}, Misbehaviour::AnnounceInClear, inClear},
        {"keys twice",
         {},
         Misbehaviour::SecondKeyExchange,
         {kOnline, "error 5 106 ProcessKeyExchange", "error 2 0 ProcessKeyExchange"}},
        {"cut frame", {}, Misbehaviour::CutFrame, {kOnline, kHungUp}},
        {"4 GiB",
         {},
         Misbehaviour::HugeFrame,
         {kOnline, "error 2 0 ProtocolException type=0x270F size=-1 desc='data.size too large'"}},
        {"broken compression", {}, Misbehaviour::BrokenCompression, {kOnline, "error 2 0 decompress error"}},
    };
    for (const Case& c : cases) {
        const Listener server = serve({.misbehaviour = c.misbehaviour});
        Login::Param param = paramFor(server);
        if (c.change)
            c.change(param);
        EXPECT_EQ(Client(param).untilTheEnd(), c.told) << c.name;
    }
}

TEST_F(LoginTest, InClearAGameMessageEndsTheLoginAndAnUnknownFrameIsDropped)
{
    // Both frames go out before any keys are exchanged. The registered type ends the login, while
    // 4242, which has no stub, is skipped and the login still succeeds.
    const auto talkative = [](uint32_t type) {
        return Listener([=](Link& link) {
            link.send(type, sample::Writer().int32(1));
            Gate(link, {.passwords = {{"ann", "secret"}}}).admit();
        });
    };
    // The stub table is static, so the entry is taken out again below; otherwise later tests would
    // find the type known.
    aio::Protocol::AddStub(aio::Protocol::TStub<GameMessage>);
    EXPECT_THAT(Client(paramFor(talkative(GameMessage::PROTOCOL_TYPE))).untilTheEnd(),
                ElementsAre("error 5 786434 GameMessage 0xC0002 is not enciphered", StartsWith("error 2")));
    aio::Protocol::DelStub(GameMessage::PROTOCOL_TYPE);
    EXPECT_THAT(Client(paramFor(talkative(4242))).untilTheEnd(), ElementsAre(kOnline, kHungUp));
}

TEST_F(LoginTest, NothingOfTheGameLeavesInClear)
{
    // Type 551 is handled even in clear, which gives the owner a callback before a cipher is set
    // up. The server must then read nothing before the close.
    const Listener server([](Link& link) {
        link.send(551, test::fromHex("00060000 00000000"));
        EXPECT_EQ(link.receive(), std::nullopt);
    });
    Client client(paramFor(server));
    // Proves that the connection is up, so the refusal below is not due to a missing one.
    ASSERT_EQ(client.next(), "token");
    EXPECT_FALSE(client.login->send(GNET::Octets("in clear")));
}

TEST_F(LoginTest, AServerThatSpeaksBeforeItsAnnouncementIsAnswered)
{
    // The server blocks in receive() until it is answered and only then announces itself, so the
    // login has to pass frames both ways before it is online.
    const Listener server = serve({.beforeAnnounce = [](Link& link) {
        link.send(4242, {});
        link.receive();
    }});
    Client client(paramFor(server));
    ASSERT_EQ(client.next(), "frame 4242 0");
    EXPECT_TRUE(client.login->send(GNET::Octets(sample::frameBytes(4242, {}))));
    EXPECT_EQ(client.next(), kOnline);
}

TEST_F(LoginTest, AnAddressThatDoesNotAnswerIsGivenUpWithTheLogin)
{
    const test::DeafServer server;
    // The listener lives only until the end of this statement; it supplies the usual credentials,
    // and the port is replaced next.
    Login::Param param = paramFor(serve());
    param.port = server.port();
    Client patient(param);
    Client hasty(param);
    server.awaitCallers(2);
    // Dropping the login must also end its attempt to connect. The count falls to 1 and not to 0,
    // as the patient client is still trying.
    hasty.login.reset();
    server.awaitCallers(1);
}

TEST_F(LoginTest, TheResponseCarriesAllItsFields)
{
    std::promise<sample::Frame> response;
    const Listener server([&](Link& link) {
        link.send(sample::kChallenge, sample::Writer().octets("0123456789abcdef").int32(1).int32(0).int8(0).compact(0));
        response.set_value(link.receive().value());
    });
    Login::Param param = paramFor(server);
    param.extraNumber = 7;
    param.extraText = "x";
    Client(param).untilTheEnd();
    // The digest is from openssl.
    EXPECT_EQ(response.get_future().get().payload,
              test::fromHex("03616e6e 10b823d4750ed8638afd36b124e2f6b330 00000000 0671656c6d6172 00000007 0178"));
}

TEST_F(LoginTest, TheGatewayIsToldTheServer)
{
    std::promise<int> flag;
    const Listener server = serve({.preface = "tgw_l7_forward\r\nHost:game.example:7000\r\n\r\n"},
                                  [&](Gate& gate, Link&) { flag.set_value(gate.exchangeFlag()); });
    Login::Param param = paramFor(server);
    param.connectType = Login::CT_TGW;
    // The loopback host and port become the gateway's, while host and port now name the server
    // behind it, as the preface spells out. getHostAddress() still gives the address connected to.
    param.gatewayHost = std::exchange(param.host, "game.example");
    param.gatewayPort = std::exchange(param.port, "7000");
    param.exchangeFlag = 1;
    Client client(param);
    ASSERT_EQ(client.next(), kOnline);
    EXPECT_EQ(flag.get_future().get(), 1);
    EXPECT_EQ(client.login->getHostAddress(), "127.0.0.1");
}

TEST_F(LoginTest, AProbeLearnsVersionAndLoadAndLeaves)
{
    const Listener server = serve({.version = 12, .load = 90});
    Login::Param param = paramFor(server);
    // Without an account the login goes no further than the announcement: it reports the
    // attributes and closes.
    param.account.clear();
    Client probe(param);
    Login::ServerInfo info;
    // False until the announcement has been taken in; the same call succeeds after the close, so
    // the values outlive the connection.
    EXPECT_FALSE(probe.login->getServerInfo(info));
    EXPECT_THAT(probe.untilTheEnd(), ElementsAre("error 6 0 server attr", "error 2 0 server attr"));
    EXPECT_TRUE(probe.login->getServerInfo(info));
    EXPECT_EQ(info.load, 90);
    EXPECT_EQ(probe.login->getServerVersion(), 12);
}

TEST_F(LoginTest, KeepAlivesGoOutOnTimeAndTheirEchoesCountWhenTheyArrive)
{
    std::counting_semaphore echoes(0);
    const Listener server = serve({}, [&](Gate&, Link& link) {
        while (const auto frame = link.receive()) {
            echoes.acquire();
            link.send(frame->type, frame->payload);
        }
    });
    Client client(paramFor(server));
    ASSERT_EQ(client.next(), kOnline);

    // One millisecond short of the 5000 ms interval nothing is due. The next one sends the first
    // keep-alive and another 5000 the second, with the echoes still held back by the semaphore.
    pass(4999);
    EXPECT_EQ(client.waiting(), 0u);
    pass(1);
    pass(5000);
    EXPECT_EQ(client.login->getUnansweredKeepAlives(), 2);
    // The clock moves before the echoes are released, so both arrive at 1010030: 5030 ms after the
    // first keep-alive and 30 ms after the second.
    m_clock.advance(30);
    echoes.release(2);
    while (client.waiting() < 6)
        test::awaitNetworkCycle();
    // Time passes before the owner reads anything, yet the ping must stay 30, as it is taken when
    // the echo arrives.
    pass(3000);
    EXPECT_EQ(client.login->getUnansweredKeepAlives(), 0);
    EXPECT_EQ(client.login->getServerPing(), 30);
    for (const char* told : {"keep-alive 1005000", "keep-alive 1010000", "echo 1005000 5030", "echo 1010000 30"})
        EXPECT_EQ(client.next(), told);

    echoes.release(100);
    // An interval of 500 acts as 1000: from 1013030, 999 ms bring nothing and the next keep-alive
    // goes out at 1014030.
    client.login->setupKeepAlive(500);
    pass(999);
    pass(1);
    EXPECT_EQ(client.next(), "keep-alive 1014030");
    EXPECT_EQ(client.next(), "echo 1014030 0");

    // Zero turns keep-alives off. The count is taken after a full cycle, and ten minutes must then
    // add nothing to it.
    client.login->setupKeepAlive(0);
    test::awaitNetworkCycle();
    const size_t waiting = client.waiting();
    pass(600'000);
    EXPECT_EQ(client.waiting(), waiting);
}

TEST_F(LoginTest, SideRequestsAndTheirAnswers)
{
    // The server sends type and payload, the client reads the line in told, act calls the login,
    // and sent is the complete frame that must come back. A frame is a compact type, a compact
    // size and the payload: 8228 04 0001e240 is type 552 with four bytes holding 123456, joined
    // from the codes 12, 34 and 56.
    struct Case {
        uint32_t type;
        std::string payload;
        std::string told;
        std::function<void(Login&)> act;
        std::string sent;
    };
    const int codes[] = {12, 34, 56};
    const std::string seven = "00000001" + std::string(40, '0') + "00000007";
    // The card lines agree with base 80 digits d read as d % 8 + 1 and d / 8: 0x1951 is 6481 with
    // digits 1, 1, 1, giving 2 2 2 and 0 0 0; 0x4f is 79 with digits 79, 0, 0, giving 8 1 1 and 9
    // 0 0. A handset answer to a card challenge goes out as 0 instead of 5.
    const Case cases[] = {
        {551, "00010000 00001951", "card 2 2 2 0 0 0", [&](Login& l) { l.sendMatrixCardResponse(codes); },
         "8228040001e240"},
        {551, "00010000 0000004f", "card 8 1 1 9 0 0", [](Login& l) { l.sendHandSetResponse(5); }, "82280400000000"},
        {551, "00020000 00000009", "handset 9", [](Login& l) { l.sendHandSetResponse(5); }, "82280400000005"},
        {551, "00060000 00000000", "token", [](Login& l) { l.sendPhoneTokenResponse(6); }, "82280400000006"},
        {119, "00000000 00000000 03 00000004 00000005 026e6f", "forbid 3 4 5 no", [](Login& l) { l.GetUserCoupon(); },
         "80d80400000000"},
        {209, "00000001 00000002 00000003 00000004", "cash 1 2 4", [](Login& l) { l.InstantAddCash("c", "p"); },
         "80d010 00000000 00000000 0163 0170 00000000"},
        {217, seven, "coupon 1 7", [](Login& l) { l.CouponExchange(1, 2, 3, 4); },
         "80da14 00000000 00000001 00000002 00000003 00000004"},
        {219, seven, "exchange 1 7", [](Login& l) { l.send(GNET::Octets("\x01\x01z")); }, "01017a"},
        {8017, "00000002 01 0000000000000009 00 00 0175 0174 00 00", "ticket 2 9 u t",
         [](Login& l) {
             // Strings left out of the braces are sent as empty ones, each a single 00.
             l.SSOGetTicket({{1, 2, {"a"}}, {3, 4, 5}, {"", "", "", "b"}});
         },
         "9f501e 01 0000000000000002 0161 00 00 00000003 00000004 00000005 00 00 00 0162"},
    };
    const Listener server = serve({}, [&](Gate& gate, Link& link) {
        // Gives the client no line of its own; getAddiction() reads it at the end. Entry 3 puts
        // its 0x21 in the third value, while the 0x22 of entry 4 appears nowhere.
        link.send(556, test::fromHex("00000001 00000002 00000003 00000004 02 00000003 00000021 00000004 00000022"));
        for (const Case& c : cases) {
            link.send(c.type, test::fromHex(c.payload));
            // Waiting for the answer before the next case keeps both loops on the same row.
            const sample::Frame frame = gate.receive().value();
            EXPECT_EQ(sample::frameBytes(frame.type, frame.payload), test::fromHex(c.sent)) << c.told;
        }
        link.send(551, test::fromHex("00030000 00000000"));
        stay(gate, link);
    });
    Client client(paramFor(server));
    ASSERT_EQ(client.next(), kOnline);
    for (const Case& c : cases) {
        ASSERT_EQ(client.next(), c.told);
        c.act(*client.login);
    }
    EXPECT_EQ(client.next(), "error 5 551 ProcessMatrixChallenge");

    Login::Addiction addiction;
    EXPECT_TRUE(client.login->getAddiction(addiction));
    EXPECT_THAT(addiction.numbers, ElementsAre(3, 4));
    EXPECT_THAT(addiction.values, ElementsAre(0, 0, 0x21));
}

TEST_F(LoginTest, FramesOfAnySizeLeaveInOrderBehindABlockedWriteAndBeforeTheClose)
{
    constexpr uint32_t kCount = 40;
    // Twenty frames of 400,000 bytes alternate with twenty of 3, about 8 MB in all. Each is filled
    // with its index, so a swapped frame shows.
    const auto frame = [](uint32_t i) { return sample::Frame{1000 + i, base::Bytes(i % 2 ? 3 : 400'000, i)}; };
    std::promise<void> closed;
    std::promise<uint32_t> intact;
    const Listener server = serve({}, [&](Gate& gate, Link&) {
        // Nothing is read until the login has been reset, so what is still queued then must go out
        // after its owner has let go of it.
        closed.get_future().wait();
        uint32_t count = 0;
        // Stops at the first frame that differs or at the end of the connection.
        while (gate.receive() == frame(count))
            ++count;
        intact.set_value(count);
    });
    Client client(paramFor(server));
    EXPECT_EQ(client.next(), kOnline);
    for (uint32_t i = 0; i < kCount; ++i)
        EXPECT_TRUE(client.login->send(aio::frameOf(frame(i).type, GNET::Octets(frame(i).payload))));
    EXPECT_FALSE(client.login->send(GNET::Octets()));
    client.login.reset();
    closed.set_value();
    EXPECT_EQ(intact.get_future().get(), kCount);
}

TEST_F(LoginTest, AFloodWaitsUntilTheOwnerKeepsUp)
{
    constexpr size_t kFrameSize = 256;
    // Four times the longest backlog in payload alone, more than a client within its limit can
    // hold.
    constexpr size_t kCount = 4 * aio::Manager::Session::kLongestBacklog / kFrameSize;
    const base::Bytes frame = sample::frameBytes(1000, base::Bytes(kFrameSize));
    // Packed one by one the frames take about ten reads; packed together they all come in one.
    for (const size_t packedTogether : {size_t{1}, kCount}) {
        sample::Writer packet;
        for (size_t i = 0; i < packedTogether; ++i)
            packet.raw(frame);
        std::promise<void> sent;
        const Listener server = serve({}, [&](Gate&, Link& link) {
            sample::Writer flood;
            for (size_t i = 0; i < kCount; i += packedTogether)
                flood.raw(link.seal(packet));
            link.sendSealed(flood);
            sent.set_value();
        });
        Client client(paramFor(server));
        ASSERT_EQ(client.next(), kOnline);
        // The whole flood has been handed over by now, so a low count means that the client holds
        // back and not that the server is slow. A third of the frames is about 1.3 backlogs, which
        // allows for a read that goes past the limit.
        sent.get_future().wait();
        for (int i = 0; i < 50; ++i)
            test::awaitNetworkCycle();
        EXPECT_LT(client.waiting(), kCount / 3) << packedTogether;
        EXPECT_EQ(client.untilTheEnd().size(), kCount + 1) << packedTogether;
    }
}

TEST_F(LoginTest, AnEchoBehindABacklogIsNotMissed)
{
    const Listener server = serve({}, [&](Gate& gate, Link& link) {
        link.send(4242, base::Bytes(aio::Manager::Session::kLongestBacklog));
        stay(gate, link);
    });
    Client client(paramFor(server));
    ASSERT_EQ(client.next(), kOnline);
    while (client.waiting() < 2)
        test::awaitNetworkCycle();
    // 200 seconds pass while the owner takes nothing. The count must stay 0, as a delay of the
    // owner's is not silence from the server.
    for (int i = 0; i < 40; ++i)
        pass(5000);
    EXPECT_EQ(client.login->getUnansweredKeepAlives(), 0);
}

TEST_F(LoginTest, DamagedStreamsEndInAReportedClose)
{
    const base::Bytes plain = test::fromHex("640400000007 812c02abcd 822708 00010000 00001951 660700000003026e6f");
    base::ByteView damaged;
    std::mutex handOver;
    const Listener server = serve({}, [&](Gate&, Link& link) {
        const std::scoped_lock lock(handOver);
        link.sendCompressed({damaged.begin(), damaged.end()});
    });
    Login::Param param = paramFor(server);
    test::forEachDamaged(sample::Compressor().compress(plain),
                         [&](base::ByteView bytes) {
                             {
                                 // The lock covers only the handover. Held while the client runs,
                                 // it would block the server, and the client would wait for the
                                 // server.
                                 const std::scoped_lock lock(handOver);
                                 damaged = bytes;
                             }
                             // Only the last line is fixed, as the damage decides how many frames
                             // come through before it.
                             EXPECT_THAT(Client(param).untilTheEnd().back(), StartsWith("error 2"));
                         },
                         {.places = 16, .randomCopies = 50});
}

TEST_F(LoginTest, AnOwnerMayCloseItsLoginInsideACallback)
{
    const Listener server = serve({.misbehaviour = Misbehaviour::ShortNonce});
    Client client(paramFor(server));
    // The first error makes the client drop its login inside the callback. The id is read before
    // that, because client.login is gone afterwards.
    client.closeOnError = true;
    const int64_t id = client.login->getId();
    EXPECT_EQ(authc::getLogin(id), client.login.get());
    EXPECT_EQ(client.next(), "error 5 101 ProcessChallenge");
    EXPECT_EQ(authc::getLogin(id), nullptr);
}

TEST_F(LoginTest, CleanupClosesWhatIsOpenAndTheNetworkStartsAgain)
{
    std::promise<void> left;
    const Listener server = serve({}, [&](Gate& gate, Link& link) {
        stay(gate, link);
        left.set_value();
    });
    Client client(paramFor(server));
    ASSERT_EQ(client.next(), kOnline);
    // A login is still open here: the server must see it end, while the client's object stays
    // usable and refuses to send.
    authc::cleanup();
    EXPECT_EQ(left.get_future().wait_for(std::chrono::seconds(60)), std::future_status::ready);
    EXPECT_FALSE(client.login->send(GNET::Octets("late")));

    // The fixture's destructor makes the cleanup() that belongs to this second start.
    authc::startup();
    EXPECT_EQ(Client(paramFor(serve())).next(), kOnline);
}

} // namespace
