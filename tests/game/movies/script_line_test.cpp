/*
 * Checks how a cut-scene script is split into lines, a line into its named values and cells, and a
 * speech into pages.
 */
#include "game/scene/movie/script_line.h"

#include <gmock/gmock.h>

namespace {

using namespace std::literals;
using movie::ScriptLine;
using testing::ElementsAre;

TEST(ScriptLine, AValueEndsAtTheLastSpaceBeforeTheNextName)
{
    // The name id is also found at the end of xid. Digits are read up to the first other
    // character, text without any gives 0, and a missing name -1. A time too large for 32 bits
    // must stay large and positive.
    const ScriptLine line(L"  Speak name=Old\t man text=Well, hello there head= 12x xid=7 time=99999999999  ");
    EXPECT_EQ(line.GetStringByVarName(L"name"), L"Old man");
    EXPECT_EQ(line.GetStringByVarName(L"text"), L"Well, hello there");
    EXPECT_EQ(line.GetStringByVarName(L"res"), L"");
    EXPECT_EQ(line.GetIntByVarName(L"head"), 12);
    EXPECT_EQ(line.GetIntByVarName(L"id"), 7);
    EXPECT_EQ(line.GetIntByVarName(L"name"), 0);
    EXPECT_EQ(line.GetIntByVarName(L"dir"), -1);
    EXPECT_GT(line.GetIntByVarName(L"time"), 1'000'000'000);
}

TEST(ScriptLine, Cells)
{
    // A single number stands for both coordinates, but a space after the equals sign gives 0,0.
    const std::tuple<const wchar_t*, int, int> cases[] = {
        {L"pos=3,4 time=9", 3, 4}, {L"pos=7", 7, 7}, {L"pos= 5,5", 0, 0}, {L"time=1,2", 0, 0}, {L"pos=8 a=1,2", 8, 8}};
    for (const auto& [text, x, y] : cases) {
        const Lorivane::CPOINT cell = ScriptLine(text).GetPosByVarName(L"pos");
        EXPECT_EQ(std::pair(cell.x, cell.y), std::pair(x, y)) << std::wstring(text);
    }
}

TEST(ScriptLine, BothKindsOfLineEndKeepTheLastLetter)
{
    std::vector<std::wstring> texts;
    // The sv suffix keeps the text behind the NUL, where a plain literal would stop. Neither End
    // nor Start comes out.
    for (const ScriptLine& line : movie::linesOf("Wait time=500\nWait time=600\r\n\n   \nEnd\0\nStart\n"sv))
        texts.push_back(line.text());
    EXPECT_THAT(texts, ElementsAre(L"Wait time=500", L"Wait time=600", L"", L""));
}

TEST(ScriptLine, Pages)
{
    // An empty page in the middle is kept, one at the end isn't.
    EXPECT_THAT(movie::pagesOf(L"a@@b@"), ElementsAre(L"a", L"", L"b"));
    EXPECT_THAT(movie::pagesOf(L""), ElementsAre());
}

} // namespace
