/*
 * Fixes the bytes that values take on the wire and what a reader does with bytes that do not add
 * up. The buffer shares its storage between copies until one is written, and the stream adds a
 * read position to it. Values are written, compared with their hex and read back, while malformed
 * input must throw and leave the target unchanged.
 */
#include "net/marshal/containers.h"
#include "net/marshal/octets_text.h"
#include "tests/support/files.h"

#include <list>
#include <map>
#include <set>
#include <thread>

namespace {

using GNET::Marshal;
using GNET::Octets;
using GNET::OctetsStream;
using test::toHex;

OctetsStream streamOf(std::string_view hex)
{
    return Octets(test::fromHex(hex));
}

TEST(Octets, CopiesShareUntilOneIsWritten)
{
    // Several of these pass pointers into the buffer that the write may replace, so positions and
    // source bytes have to survive the switch: inserting the "cd" of "abcd" at its own front gives
    // "cdabcd".
    const std::pair<void (*)(Octets&), std::string> writes[] = {
        {[](Octets& o) { *o.begin() = 'x'; }, "xbcd"},
        {[](Octets& o) { o.append(base::bytesOf("ef")); }, "abcdef"},
        {[](Octets& o) { o.insert(o.view().data() + 1, "--", 2); }, "a--bcd"},
        {[](Octets& o) { o.insert(o.view().data(), o.view().data() + 2, 2); }, "cdabcd"},
        {[](Octets& o) { o.erase(1, 2); }, "ad"},
        {[](Octets& o) { o.erase(o.view().data(), o.view().data() + 3); }, "d"},
        {[](Octets& o) { o.replace(o.view().data() + 1, 2); }, "bc"},
        {[](Octets& o) { o.resize(2); }, "ab"},
        {[](Octets& o) { o.clear(); }, ""},
    };
    for (const auto& [write, expected] : writes) {
        Octets first("abcd");
        // With spare room an append needs no new storage for its size, so only the check for
        // sharing keeps it from changing both copies.
        first.reserve(64);
        Octets copy = first;
        EXPECT_EQ(copy.view().data(), first.view().data());
        write(copy);
        EXPECT_EQ(copy.text(), expected);
        EXPECT_EQ(first.text(), "abcd");
        // The same write now runs on storage that is no longer shared and must give the same text.
        write(first);
        EXPECT_EQ(first, copy);
    }
}

TEST(Octets, GrowsInPowersOfTwo)
{
    // The constructor takes the size as it is, while reserve() rounds up to a power of two, at
    // least 16: 17 becomes 32 although there was room for 20.
    EXPECT_EQ(Octets(20).capacity(), 20u);
    EXPECT_EQ(Octets(20).reserve(17).capacity(), 32u);
    EXPECT_EQ(Octets().reserve(1).capacity(), 16u);
    EXPECT_THROW(Octets().reserve(0xFFFFFFFF), std::length_error);
}

TEST(Octets, CopiesLiveOnSeveralThreads)
{
    // Declared before the threads, so they are joined before it is destroyed.
    const Octets shared("shared");
    std::vector<std::jthread> threads;
    for (const std::string tail : {"1", "2", "3"}) {
        threads.emplace_back([&shared, tail] {
            for (int i = 0; i < 10'000; ++i)
                ASSERT_EQ(Octets(shared).append(base::bytesOf(tail)).text(), "shared" + tail);
        });
    }
}

template <class T>
void expectWire(const T& value, std::string_view hex)
{
    SCOPED_TRACE(hex);
    OctetsStream stream;
    stream << value;
    EXPECT_EQ(toHex(stream.view()), toHex(test::fromHex(hex)));
    T read{};
    stream >> read;
    EXPECT_EQ(read, value);
    EXPECT_TRUE(stream.eos());

    OctetsStream cut = stream;
    cut.resize(cut.size() - 1);
    EXPECT_THROW(cut >> read, Marshal::Exception);
}

TEST(Marshal, WritesAndReadsEveryKindOfField)
{
    // Numbers go high byte first. Strings and containers start with a compact count, which for a
    // wide string is in bytes: "A中" is 04 and two units, low byte first. A set goes out in its own
    // order, -1 before 1, and an array needs no count.
    expectWire(int8_t{-2}, "fe");
    expectWire(true, "01");
    expectWire(int16_t{0x1234}, "1234");
    expectWire(-2, "fffffffe");
    expectWire(0x0102030405060708LL, "0102030405060708");
    expectWire(1.5f, "3fc00000");
    expectWire(-2.0, "c000000000000000");
    expectWire(Octets(), "00");
    expectWire(Octets("hi"), "02 6869");
    expectWire(std::wstring(), "00");
    expectWire(std::wstring(L"A中"), "04 4100 2d4e");
    expectWire(std::vector<int16_t>{1, 2}, "02 0001 0002");
    expectWire(std::list<Octets>{Octets("a")}, "01 0161");
    expectWire(std::set<int8_t>{1, -1}, "02 ff 01");
    expectWire(std::map<int, std::vector<int8_t>>{{7, {9}}}, "01 00000007 01 09");
    expectWire(std::array<int8_t, 2>{3, 4}, "03 04");
}

TEST(Marshal, CompactNumbersChangeLengthAtTheirBounds)
{
    // One byte holds up to 0x7F, two up to 0x3FFF, four up to 0x1FFFFFFF, and larger values take
    // e0 and four more. 300 is 0x12C and becomes 812c.
    const std::pair<uint32_t, std::string> plain[] = {
        {0x7F, "7f"},         {0x80, "8080"},           {300, "812c"},           {0x3FFF, "bfff"},
        {0x4000, "c0004000"}, {0x1FFFFFFF, "dfffffff"}, {1 << 29, "e020000000"}, {0xFFFFFFFF, "e0ffffffff"}};
    for (auto [value, hex] : plain) {
        EXPECT_EQ(toHex((OctetsStream() << GNET::CompactUINT(value)).view()), hex);
        uint32_t read = 0;
        // The added 2a must come next, which shows that the read used exactly its own bytes.
        EXPECT_EQ((streamOf(hex + "2a") >> GNET::CompactUINT(read)).unmarshal_char(), 42);
        EXPECT_EQ(read, value);
    }

    // A sign bit takes its share, so each bound is half of the one above: 63 is 3f, -63 adds 0x40
    // and is 7f, and 64 already needs two bytes. INT32_MIN travels as the magnitude 0x80000000.
    const std::pair<int32_t, std::string> withSign[] = {{63, "3f"},
                                                        {64, "8040"},
                                                        {0x1FFF, "9fff"},
                                                        {0x2000, "c0002000"},
                                                        {-1, "41"},
                                                        {-63, "7f"},
                                                        {0x0FFFFFFF, "cfffffff"},
                                                        {0x10000000, "e010000000"},
                                                        {-64, "a040"},
                                                        {-0x2000, "d0002000"},
                                                        {-0x0FFFFFFF, "dfffffff"},
                                                        {-0x10000000, "f010000000"},
                                                        {-0x1FFF, "bfff"},
                                                        {INT32_MIN, "f080000000"}};
    for (const auto& [value, hex] : withSign) {
        EXPECT_EQ(toHex(OctetsStream().compact_sint32(value).view()), hex);
        int32_t read = 0;
        EXPECT_EQ(streamOf(hex + "2a").uncompact_sint32(read).unmarshal_char(), 42);
        EXPECT_EQ(read, value);
    }
}

TEST(Marshal, AFailedReadLeavesItsTargetAlone)
{
    const OctetsStream three = streamOf("010203");
    EXPECT_THAT([&] { three.unmarshal_int32(); }, testing::ThrowsMessage<Marshal::Exception>("marshal::pop_byte\n"));
    EXPECT_EQ(three.position(), 0u);

    Octets bytes("kept");
    EXPECT_THROW(streamOf("e0ffffffff 00") >> bytes, Marshal::Exception);
    EXPECT_EQ(bytes.text(), "kept");
    std::wstring text = L"kept";
    // All three bytes are there; it is the odd length that cannot be made of two-byte units.
    EXPECT_THROW(streamOf("03 410042") >> text, Marshal::Exception);
    EXPECT_EQ(text, L"kept");
}

TEST(Marshal, ContainersTakeThePeerWithCare)
{
    std::map<int8_t, int8_t> map{{9, 9}};
    // The old entry 9 is cleared, and of the two pairs with key 1 the first stays.
    streamOf("02 0105 0106") >> GNET::STLContainer(map);
    EXPECT_EQ(map, (std::map<int8_t, int8_t>{{1, 5}}));

    // Elements without bytes give no way to check the count against what is left, so a count of
    // 0xFFFFFFFF has to be refused.
    std::vector<std::array<int, 0>> sizeless;
    EXPECT_THROW(streamOf("e0ffffffff") >> sizeless, Marshal::Exception);
}

TEST(Marshal, TransactionsRollBackAndLetGoOfALongPrefix)
{
    // Commit lets go of the consumed bytes from 0x4000 on: at position 0x3FFF everything stays,
    // and one byte later only "z" is left, with reading going on from there.
    OctetsStream stream(Octets(std::string(0x4000, 'a') + "z"));
    stream.take(1);
    (stream >> Marshal::Begin).take(5);
    EXPECT_EQ((stream >> Marshal::Rollback).position(), 1u);
    stream.take(0x3FFE);
    EXPECT_EQ((stream >> Marshal::Commit).position(), 0x3FFFu);
    stream.take(1);
    EXPECT_EQ((stream >> Marshal::Commit).text(), "z");
    EXPECT_EQ(stream.unmarshal_char(), 'z');
}

TEST(OctetsText, ConvertsBothWays)
{
    // The 8 counts UTF-8 bytes, 1 + 3 + 4, so the question mark is left out. The last character
    // becomes the pair d83d de00.
    EXPECT_EQ(toHex(StringCover::StringToOctect("A中😀?", 8).view()), "41002d4e3dd800de");
    EXPECT_EQ(StringCover::OctectToWString(streamOf("4100 3dd8 00de")), L"A😀");
    EXPECT_THROW(StringCover::OctectToWString(streamOf("41")), Marshal::Exception);
}

} // namespace
