/*
 * Checks the shared byte buffer, the streams that write values into it and read them back, and two
 * text helpers. Buffers are compared by address as well as by content, since copies share their
 * memory until one is written to.
 */
#include "base/random.h"
#include "engine/base/stream.h"
#include "engine/base/utilities.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using test::fromHex;
using test::toHex;

TEST(Buffer, CopiesShareUntilOneWrites)
{
    const XBuffer first(fromHex("01 02 03 04"));
    XBuffer second = first;
    EXPECT_EQ(second.constbegin(), first.constbegin());

    second.erase(second.constbegin() + 1, second.constbegin() + 3);
    second.insert(second.constbegin() + 1, "\xff", 1);
    EXPECT_EQ(toHex(second.bytes()), "01ff04");
    EXPECT_EQ(toHex(first.bytes()), "01020304");
    // The second buffer gave up its share when it was first changed.
    EXPECT_EQ(first.GetRef(), 1);

    second.reserve(17);
    // Capacity grows to a power of two, here from 17 to 32.
    EXPECT_EQ(second.capacity(), 32u);
}

TEST(Buffer, AViewKeepsItsOwnerAliveAndNeverWritesToIt)
{
    auto image = std::make_shared<base::Bytes>(fromHex("01 02"));
    const std::weak_ptr<base::Bytes> watched = image;
    XBuffer view(std::make_shared<XFileOctets>(*image, image)), written = view;
    image.reset();

    *written.normalbegin() = 9;
    EXPECT_EQ(toHex(written.bytes()), "0902");
    EXPECT_EQ(toHex(view.bytes()), "0102");
    // The written copy has its own bytes by now, so this releases the last hold on the image.
    view.clear();
    EXPECT_TRUE(watched.expired());
}

TEST(Stream, WritesAndReadsTheSameBytes)
{
    XOStream out;
    out << uint8_t{7} << -2 << 1.0f << CPOINT(1, 2) << L"A\u9000";
    // Numbers are little-endian. A text is its length in characters, here 2, and then two bytes
    // for each.
    EXPECT_EQ(toHex(out.bytes()), toHex(fromHex("07 feffffff 0000803f 01000000 02000000 02000000 4100 0090")));

    const XIStream in(out);
    int number;
    float real;
    CPOINT point;
    std::wstring text;
    EXPECT_EQ(in.pop_byte_8(), 7);
    in >> number >> real >> point >> text;
    EXPECT_EQ(std::tuple(number, real, point, text), std::tuple(-2, 1.0f, CPOINT(1, 2), L"A\u9000"));
    EXPECT_THROW(in.pop_byte_8(), XMarshal::Exception);
}

TEST(Stream, RefusesATextLongerThanTheData)
{
    // The first claims 4 bytes where 3 are left. Doubled for the byte size, the other two lengths
    // wrap in 32 bits, 80000000 even to 0, so a check after doubling could let them pass.
    for (const char* bytes : {"02000000 4100 42", "00000080 4100", "ffffffff 4100"}) {
        const XIStream in{XBuffer(fromHex(bytes))};
        std::wstring text;
        EXPECT_THROW(in >> text, XMarshal::Exception) << bytes;
        // Only the length has been read; the text itself is left untouched.
        EXPECT_EQ(in.position(), 4u);
    }
}

TEST(Replace, DoesNotLookIntoWhatItInserted)
{
    EXPECT_EQ(replace(L"aXbXXc", L"X", L"YX"), L"aYXbYXYXc");
    // An empty search text would match everywhere without moving on, so nothing is replaced.
    EXPECT_EQ(replace(L"abc", L"", L"Y"), L"abc");
}

TEST(RandomLetters, AreEightOfEitherCaseAndDifferEachTime)
{
    base::seedRandom(1);
    const std::string first = getRandChars(), second = getRandChars();
    EXPECT_THAT(first, testing::MatchesRegex("[A-Za-z]{8}"));
    EXPECT_NE(first, second);
}
