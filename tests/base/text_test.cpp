/*
 * Checks the text helpers: conversion between UTF-8, wide and UTF-16 text, formatting, number
 * reading, templates, local times, character simplification and path joining. The tests stand
 * alone and mostly compare literal inputs with literal results, with stress on what happens at
 * limits: cut buffers, damaged bytes, overflowing numbers and faulty patterns. Two leave
 * process-wide state behind, a global template variable and the time zone.
 */
#include "base/chinese_code.h"
#include "base/format.h"
#include "base/from_chars.h"
#include "base/numbers.h"
#include "base/paths.h"
#include "base/string_builder.h"
#include "base/string_cover.h"
#include "base/time_text.h"
#include "base/utf8.h"
#include "tests/support/damage.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

TEST(Utf8, ConvertsEveryLengthBothWays)
{
    // Characters of one, two, three, four and one bytes: 11 bytes in all. The fourth needs a
    // surrogate pair in UTF-16.
    const std::string narrow = "A\xC3\xA9\xE4\xB9\xB1\xF0\x9F\x98\x80Z";
    const std::wstring wide = L"A\u00E9\u4E71\U0001F600Z";
    EXPECT_EQ(s2ws(narrow), wide);
    EXPECT_EQ(ws2s(wide), narrow);
    EXPECT_EQ(encoded_size(wide.c_str()), narrow.size());
    EXPECT_EQ(encoded_size(narrow.c_str()), wide.size());
    EXPECT_EQ(base::toUtf16(wide), u"A\u00E9\u4E71\U0001F600Z");
    EXPECT_EQ(base::fromUtf16(base::toUtf16(wide)), wide);
}

TEST(Utf8, ABadByteCostsOneCharacter)
{
    const std::pair<std::string, std::wstring> cases[] = {
        {"a\x80z", L"a\uFFFDz"},
        {"a\xE4z", L"a\uFFFDz"},
        {"\xC0\xAF", L"\uFFFD\uFFFD"}, // "/" written too long
        {std::string("a\0z", 3), L"a"},
    };
    for (const auto& [narrow, wide] : cases)
        EXPECT_EQ(s2ws(narrow), wide);
}

TEST(Utf8, LoneSurrogatesComeBackUnchanged)
{
    // The low half stands before the high one, so the two never form a pair.
    const std::u16string units = {0xDC00, u'a', 0xD800};
    EXPECT_EQ(base::toUtf16(base::toWide(base::toUtf8(base::fromUtf16(units)))), units);
}

TEST(Utf8, BuffersEndAtWholeCharacters)
{
    wchar_t wide[4];
    // Three bytes hold "a" and two thirds of the next character. The fragment is dropped here but
    // counted by `encoded_size`, whose result is thus an upper bound.
    EXPECT_EQ(encode("a\xE4\xB9\xB1", wide, 4, 3), 1u);
    EXPECT_EQ(encoded_size("a\xE4\xB9\xB1", 3), 2u);
    // 4095 bytes are 1365 whole characters of three bytes; a 4096th byte would split one.
    EXPECT_EQ(SHARE_Wstring2String(std::wstring(2000, L'\u4E71')).size(), 4095u);
    EXPECT_EQ(SHARE_String2Wstring(std::string(5000, 'x')).size(), 4096u);
}

TEST(Utf8, DamagedTextStaysInItsBuffer)
{
    test::forEachDamaged(base::bytesOf("A\xC3\xA9 12 \xE4\xB9\xB1\xF0\x9F\x98\x80"), [](base::ByteView bytes) {
        const std::string_view text = base::textOf(bytes);
        const std::string again = base::toUtf8(base::toWide(text));
        // Damage is replaced on the way, so the bytes come back the same exactly when they were
        // valid.
        EXPECT_EQ(again == text, base::isUtf8(text));
        EXPECT_LE(StringCover::SUNString2Wstring(text).size(), encoded_size(text.data(), text.size()));
    });
}

TEST(Format, KnowsItsOwnConversions)
{
    using base::format;
    EXPECT_EQ(format(L"%.2d %02x %-3d|%10d", 7, 10, 1, 2), L"07 0a 1  |         2");
    // 0.1 prints as 0.100000001, the nearest float: values lose their double precision before they
    // are written.
    EXPECT_EQ(format(L"%5.2f %.9f", 3.14159, 0.1), L" 3.14 0.100000001");
    EXPECT_EQ(format(L"%lld %llu", -5'000'000'000LL, ~0ULL), L"-5000000000 18446744073709551615");
    // `%s` takes narrow text, `%S` and `%ls` wide text, and `%c` keeps the low byte: 0x141 becomes
    // 0x41, "A".
    EXPECT_EQ(format(L"%s %S %ls %c", "a", L"\u4E71", L"b", 0x141), L"a \u4E71 b A");
    // An unknown conversion loses its percent sign, stays as text and uses up no argument, so 5 is
    // still there for `%d`.
    EXPECT_EQ(format(L"%ld %% %100d %n %d%", 5), L"ld % 100d n 5");
}

TEST(Format, OneFromATableTakesOnlyTheNumbersThatThereAre)
{
    // Each asks for text, a fraction, a longer integer or a third number, none of which 7 and 8
    // can supply, so the pattern comes back as it is.
    for (const wchar_t* faulty : {L"%s", L"%d:%S", L"%d %f", L"%lld", L"%d:%02d:%d"})
        EXPECT_EQ(base::formatFromTable(faulty, 7, 8), faulty);
    EXPECT_EQ(base::formatFromTable(L"%02d%% %x %q", 7, 10), L"07% a q");
    EXPECT_EQ(base::formatFromTable(L"%", 7), L"");
}

TEST(Format, CutsAtItsRoom)
{
    wchar_t buffer[8];
    // The room includes the terminator, and the result counts what was written, not the nine
    // digits wanted.
    EXPECT_EQ(SprintfW(buffer, 8, L"%d", 123456789), 7);
    EXPECT_STREQ(buffer, L"1234567");
    std::wstring text(2000, L'x');
    // The argument points into the string being replaced, so it must be read before the target
    // changes.
    EXPECT_EQ(FormatString(text, L"%ls", text.c_str()), 1023);
}

TEST(Numbers, ReadWhatTheTextBeginsWith)
{
    EXPECT_EQ(_wtoi(L"  42abc"), 42);
    EXPECT_EQ(_wtoi(L"abc"), 0);
    // 2^32 + 1 wraps around to 1, while the 64-bit reader below stops at its limit.
    EXPECT_EQ(_wtoi(L"4294967297"), 1);
    EXPECT_EQ(_wtou(L"-1"), 0xFFFFFFFFu);
    EXPECT_EQ(_wtoi64(L"-9223372036854775808"), INT64_MIN);
    EXPECT_EQ(_wtoi64(L"99999999999999999999"), INT64_MAX);
    EXPECT_EQ(_wtof(L"0.25"), 0.25f);
    EXPECT_EQ(_wtof(L" +1.5e1f"), 15.f);
    EXPECT_EQ(_wtof(L""), 0.f);
}

TEST(Numbers, AreScannedAlikeByEitherLibrary)
{
    for (const std::string text :
         {"12", "-0.35e2z", "+1", " 1", "0x10", "-", "", ".5.5", "1e", "1e400", "1e-400", "1e-310", "inf", "Nan"}) {
        // Both start from 7, so a scanner that writes a value on failure where the other does not
        // is noticed. Comparing bits also tells zeros by sign and lets NaN equal itself.
        double value = 7, valueInC = 7;
        const char* const end = text.data() + text.size();
        const auto [stop, error] = std::from_chars(text.data(), end, value);
        const auto [stopInC, errorInC] = base::fromCharsInC(text.data(), end, valueInC);
        EXPECT_EQ(std::tuple(stopInC, errorInC, std::bit_cast<uint64_t>(valueInC)),
                  std::tuple(stop, error, std::bit_cast<uint64_t>(value)))
            << text;
    }
}

TEST(Templates, ExpandOrSayWhatIsWrong)
{
    STRB::CStringBuilder<wchar_t> builder;
    EXPECT_TRUE(builder.Set(L"name", L"Wu"));
    // Names ignore case, and false means that an earlier value was replaced.
    EXPECT_FALSE(builder.Set(L"NAME", L"Li $n$"));
    builder.SetFormat(L"n", L"%d", 3);
    STRB::helper::GetGlobalUnicodeVariableDefinesInstance().Set(L"world", L"w");
    const std::pair<std::wstring, std::wstring> cases[] = {
        {L"Hello $Name$, $n$ $world$!", L"Hello Li $n$, 3 w!"},
        {L"a$$b", L"a$b"},
        {L"cost $x", L"bad format : cost $x"},
        {L"$y$", L"lost Variable : string = \"$y$\" name=\"y\""},
    };
    for (const auto& [pattern, text] : cases)
        EXPECT_EQ(builder.GetString(pattern), text);
    // Values are not expanded within one pass, so "Li $n$" needs a second one to become "Li 3".
    EXPECT_EQ(builder.GetString(builder.GetString(L"$name$")), L"Li 3");
}

TEST(TimeTexts, ShowLocalTime)
{
    using namespace StringCover;
    // POSIX counts the offset westwards, so "CST-8" is eight hours ahead of UTC: 01:05 there is
    // 9:05 here.
    setenv("TZ", "CST-8", 1);
    tzset();
    const int64_t time = 1394154300;
    EXPECT_EQ(int64_tToPrecisionTime(time), L"2014-3-7  9:05");
    EXPECT_EQ(int64_tToPrecisionTime3(time + 600), L"diansha  9:15");
    EXPECT_EQ(int64_tToClockTime(INT64_MAX), L"0:00");
    EXPECT_EQ(intToTimeHMS(3599), L"59:59");
    EXPECT_EQ(intToTimeHMS(3600), L"01:00:00");
}

TEST(ChineseCode, SimplifiesOneCharacter)
{
    EXPECT_STREQ(ChineseCode::getConvertCode("丟"), "丢");
    EXPECT_STREQ(ChineseCode::getConvertCode("龜"), "龟");
    // Compares pointers, not contents: what is not a single convertible character comes back as
    // the very same pointer.
    for (const char* other : {"人", "亂亂", ""})
        EXPECT_EQ(ChineseCode::getConvertCode(other), other);
}

TEST(Paths, JoinWithOneSlash)
{
    // An empty folder gives an empty path, even with a file name.
    EXPECT_EQ(CFileUtil::MakePath("", "a.txt"), "");
    EXPECT_EQ(CFileUtil::MakePath("/data", "/a.txt"), "/data/a.txt");
    EXPECT_EQ(CFileUtil::MakePath("/data/", "a.txt"), "/data/a.txt");
}

} // namespace
