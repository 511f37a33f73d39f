/*
 * Feeds byte streams to the frame parser and compares what it dispatches, as hexadecimal, with
 * what went in. The fixture is itself the manager: `Process` calls its dispatch methods, which
 * append to `seen`, registered types by one route and unknown ones by the route for scripts.
 * Damaged and oversized frames must end in a ProtocolException, with earlier frames already
 * delivered. A separate test covers the table of message handlers.
 */
#include "net/io/manager.h"
#include "net/login/login_protocols.h"
#include "net/protocol/handlers.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

namespace {

using GNET::Octets;
using testing::ElementsAre;

Octets octetsOf(std::string_view hex)
{
    return Octets(test::fromHex(hex));
}

/// Writes each message it gets back into a frame, in hexadecimal.
class Frames : public testing::Test, public aio::Manager {
protected:
    // Registration is shared by the process, and registering twice is fatal, so the destructor has
    // to undo it before another test's fixture is built.
    Frames() { authc::RegisterProtocols(); }
    ~Frames() override { authc::UnregisterProtocols(); }

    void Dispatch(aio::SessionId, std::unique_ptr<aio::Protocol> protocol) override
    {
        // Encoding a clone checks two things at once: that copying keeps the fields, and that
        // encoding reproduces the received bytes.
        seen.push_back(test::toHex(protocol->Clone()->encode().view()));
    }
    void DispatchLuaProtocols(aio::SessionId, aio::LuaProtocol protocol) override
    {
        seen.push_back("script " + test::toHex(aio::frameOf(protocol.type, protocol.data).view()));
    }
    void OnAddSession(aio::SessionId, const GNET::Connector&, const std::string&) override {}
    void OnDelSession(const Session&) override {}
    void AbortSession(const GNET::SockAddr&, const GNET::Connector&) override {}

    std::vector<std::string> seen;
};

// A keep-alive, an unknown type without and with a payload, an error and an addiction report.
constexpr std::string_view kStream = "640400000007 c00c000100 812c02abcd 660700000003026e6f"
                                     "822c19 00000001 00000002 00000003 00000004 01 00000001 00000009";

TEST_F(Frames, AreDispatchedInOrderHoweverTheyArrive)
{
    const base::Bytes stream = test::fromHex(kStream);
    // Single bytes cut every header and payload, pieces of five cut some frames and join others,
    // and the last size delivers everything together. An unfinished frame must stay in `input`
    // until the rest arrives.
    for (const size_t pieceSize : {size_t{1}, size_t{5}, stream.size()}) {
        seen.clear();
        Octets input;
        for (size_t at = 0; at < stream.size(); at += pieceSize)
            Process(1, input.append(base::ByteView(stream).subspan(at, std::min(pieceSize, stream.size() - at))));
        EXPECT_THAT(seen, ElementsAre("640400000007", "script c00c000100", "script 812c02abcd", "660700000003026e6f",
                                      "822c1900000001000000020000000300000004010000000100000009"));
        EXPECT_TRUE(input.empty());
    }
}

TEST_F(Frames, ABadOneThrowsAfterThoseBeforeIt)
{
    // The first payload has five bytes where four are read, so one is left over. The second
    // declares two, and reading must stop there although more bytes follow. In the third, the top
    // two bits of c1000001 mark a four-byte number, leaving 0x01000001 = 16777217, one more than
    // 16 MiB.
    const std::pair<std::string, std::string> cases[] = {
        {"6405 0000000700", "ProtocolException type=KeepAlive 0x64 size=5 desc='data.size not match'"},
        {"6402 0000 640400000007", "ProtocolException type=KeepAlive 0x64 size=2 desc='Marshal::Exception'"},
        {"01 c1000001", "ProtocolException type=0x1 size=16777217 desc='data.size too large'"},
    };
    for (const auto& [hex, text] : cases) {
        seen.clear();
        Octets input = octetsOf("640400000007" + hex);
        EXPECT_THAT([&] { Process(1, input); }, testing::ThrowsMessage<aio::ProtocolException>(text));
        EXPECT_THAT(seen, ElementsAre("640400000007"));
    }
}

TEST_F(Frames, OnlyThoseForTheScriptsMayExceedTwoMebibytes)
{
    // One byte more than 2 MiB, which is 2097153. Type 1 isn't registered and goes to the scripts,
    // while type 100 is the keep-alive.
    const Octets payload(base::Bytes((2 << 20) + 1));
    Octets forScripts = aio::frameOf(1, payload), keepAlive = aio::frameOf(100, payload);
    Process(1, forScripts);
    EXPECT_EQ(seen.size(), 1u);
    EXPECT_THAT([&] { Process(1, keepAlive); },
                testing::ThrowsMessage<aio::ProtocolException>(testing::HasSubstr("too large")));
}

TEST_F(Frames, DamageThrowsNothingButProtocolExceptions)
{
    int refused = 0;
    test::forEachDamaged(test::fromHex(kStream), [&](base::ByteView bytes) {
        try {
            // Another kind of exception would escape this block and fail the test.
            Octets input(bytes);
            Process(1, input);
        } catch (const aio::ProtocolException&) {
            ++refused;
        }
    });
    // Guards against damage that changes nothing the parser notices, which would make the test
    // pass without trying anything.
    EXPECT_GT(refused, 0);
}

TEST_F(Frames, EveryLoginMessageHasItsSizeAndBound)
{
    // Type, payload size of a message with nothing filled in, and largest payload accepted. The
    // keep-alive, for instance, has four bytes when empty, accepts 16 and refuses 17.
    const std::array<size_t, 3> cases[] = {{100, 4, 16},   {101, 11, 65535}, {102, 5, 256},   {103, 12, 1024},
                                           {106, 5, 32},   {109, 13, 65536}, {110, 24, 64},   {119, 18, 384},
                                           {208, 14, 128}, {209, 16, 64},    {216, 4, 32},    {217, 28, 128},
                                           {218, 20, 64},  {219, 28, 128},   {551, 8, 64},    {552, 4, 64},
                                           {556, 17, 512}, {8016, 28, 2048}, {8017, 19, 2048}};
    for (const auto& [type, emptySize, bound] : cases) {
        const auto message = aio::Protocol::Create(type);
        ASSERT_TRUE(message) << type;
        // A fresh message must encode to that many zero bytes, so this also catches fields that
        // start with another value.
        EXPECT_EQ(message->encode(), aio::frameOf(type, Octets(base::Bytes(emptySize)))) << type;
        EXPECT_TRUE(message->SizePolicy(bound) && !message->SizePolicy(bound + 1)) << type;
    }

    gnet::ErrorInfo tooLong;
    // The text alone takes 256 bytes, and the other fields come on top, so the message exceeds its
    // bound and encodes to nothing.
    tooLong.text = Octets(base::Bytes(256));
    EXPECT_TRUE(tooLong.encode().empty());
}

TEST_F(Frames, ATypeIsRegisteredOnce)
{
    // The death test runs this in a child process, so the registrations here stay as they were.
    EXPECT_DEATH(authc::RegisterProtocols(), "registered twice");
    aio::Protocol::DelStub(100);
    EXPECT_EQ(aio::Protocol::Create(100), nullptr);
}

TEST(ProtocolHandlers, AHandlerMayReplaceItself)
{
    ProtocolHandlers handlers;
    gnet::KeepAlive message;
    EXPECT_FALSE(handlers.handle(message));

    // The handler removes itself while it runs and then still reads its captured string, so
    // `handle` must keep the running function alive until it returns.
    handlers.on<gnet::KeepAlive>([&, text = std::string(40, 'x')](gnet::KeepAlive& first) {
        // A type that has a handler refuses a second one; the old one must be removed first.
        EXPECT_THROW(handlers.on<gnet::KeepAlive>([](gnet::KeepAlive&) {}), std::logic_error);
        handlers.remove(gnet::KeepAlive::PROTOCOL_TYPE);
        handlers.on<gnet::KeepAlive>([](gnet::KeepAlive& second) { ++second.value; });
        first.value = static_cast<int>(text.size());
    });
    handlers.handle(message);
    // The first call set the value to 40, the length of the string. This one reaches the
    // replacement, which adds 1.
    handlers.handle(message);
    EXPECT_EQ(message.value, 41);
}

} // namespace
