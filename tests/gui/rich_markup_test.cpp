/*
 * Feeds mark-up to rich edit boxes and compares what they write back, show as text or log. A text
 * goes in through showing() or AppendParseText(), and Refresh() follows before the box is read.
 * Round trips fix the written form of the elements; the other tests cover defaults, bad values,
 * malformed input, the word filter and emotion codes.
 */
#include "tests/gui/rich_fixture.h"

#include <random>

namespace {

using namespace gui;
using testing::HasSubstr;

using RichMarkup = test::RichTest;

/// Of everything that mark-up must escape.
constexpr char kName[] = "&quot;&lt;侠&amp;amp;&apos;&gt;";

std::string named(std::string markup)
{
    // The search starts over from the front after each replacement and ends because kName holds no
    // '@'; with one in it, this would never end.
    for (size_t place; (place = markup.find('@')) != markup.npos;)
        markup.replace(place, 1, kName);
    return markup;
}

const std::string kEveryElement[] = {
    named(R"(<T t="@" c="FF102030"></T>)"),
    R"(<I s="red" i="full_image"></I>)",
    R"(<BI s="red" i="full_image" hs="green" hi="full_image" ps="Plain" pi="White"></BI>)",
    "<B></B>",
    named(R"(<L t="@"></L>)"),
    named(R"(<G t="@" c="FF00FF00" m="1" x="-2" y="3" npcid="4"></G>)"),
    R"(<E e="7"></E>)",
    named(R"(<P t="@" roleid="5000000000" type="1" key="2" baseid="3" shopid="6000000000" counter="4" bind="5" )"
          R"(loseefftime="7000000000" TextColor="FF405060"></P>)"),
    named(R"(<N roleid="5000000000" RoleName="@" c="1"></N>)"),
    named(R"(<F id="1" name="@" headID="5000000000" leader="@" level="2" rank="3" aim="@"></F>)"),
    named(R"(<Http t="@" address="http://a/?@" c="FF00FF00"></Http>)"),
};

TEST_F(RichMarkup, EveryElementIsWrittenAsItWasRead)
{
    for (const std::string& element : kEveryElement)
        EXPECT_EQ(markupOf(showing(element)), element);

    // Index 8 is the N element. Its name is unescaped exactly once: &amp;amp; comes out as &amp;
    // and goes no further.
    EXPECT_EQ(showing(kEveryElement[8]).GenerateAllPureText(), fromWide(L"\"<侠&amp;'>"));
    EXPECT_EQ(showing("<B/>").GenerateParseText(true), "<content ><B></B></content>");
}

TEST_F(RichMarkup, DefaultsAndExtrasAreReadThoughNotAllAreWritten)
{
    // Text between elements is dropped, and a missing colour is written as FFFFFFFF. TextColor
    // wins over c, but just its top left colour, FF000002, is written. ' +7px' is read as 7, and a
    // picture unknown to its set vanishes without ending the text.
    const std::pair<std::string, std::string> cases[] = {
        {"<T t='a'/>between<T/>", R"(<T t="a" c="FFFFFFFF"></T><T c="FFFFFFFF"></T>)"},
        {"<T t='a' c='FF000001' TextColor='tl:FF000002 tr:FF000003 bl:FF000004 br:FF000005'/>",
         R"(<T t="a" c="FF000002"></T>)"},
        {"<T t='a' c='zz'/>", R"(<T t="a" c="FF000000"></T>)"},
        {"<E e=' +7px'/><I s='red' i='unknown'/>", R"(<E e="7"></E>)"},
        {named("<VB url='@' seconds='5' text='hi' channel='2' sendid='9'/>"),
         named(R"(<VB url="@" seconds="5" text="" channel="2" sendid="9"  ></VB><T t="5″ " c="FFC0C0C0"></T>)"
               R"(<T t="hi" c="FFFFFFFF"></T>)")},
    };
    for (const auto& [read, written] : cases)
        EXPECT_EQ(markupOf(showing(read)), written);
}

TEST_F(RichMarkup, ABadValueEndsTheTextAndAnUnknownElementIsSkipped)
{
    // 4294967297 is 2 to the power of 32 plus 1 and would pass for emotion 1 if cut to 32 bits;
    // the long roleid doesn't even fit into 64.
    for (const std::string bad : {"<E e='x'/>", "<E e=''/>", "<E e='4294967297'/>", "<T t='x' f='none'/>",
                                  "<N roleid='99999999999999999999'/>", "<I s='none' i='x'/>", "<P underline='x'/>"}) {
        EXPECT_EQ(textOf(showing("<T t='a'/>" + bad + "<T t='b'/>")), "a") << bad;
        EXPECT_THAT(takeLog(), HasSubstr("bad value"));
    }
    EXPECT_EQ(textOf(showing("<T t='a'/><Q><T t='b'/></Q><T t='c'/>")), "abc");
    EXPECT_THAT(takeLog(), HasSubstr("Unknown element encountered: <Q>"));
}

TEST_F(RichMarkup, WhatIsNotWellFormedAddsNothingAndSaysSo)
{
    RichEditbox& box = showing("");
    // The last text is balanced but nests 100,000 deep, and is refused as well.
    for (const std::string& bad : {std::string("<T t='a'/><T t='b'>"), std::string("<T t='a'/></T></T>"),
                                   times(100'000, "<B>") + times(100'000, "</B>")})
        EXPECT_FALSE(box.AppendParseText(bad));
    box.Refresh();
    EXPECT_EQ(markupOf(box), "");
}

TEST_F(RichMarkup, CutOrGarbledTextHarmsNoBox)
{
    std::string whole = "<VB seconds='2147483647'/><VB seconds='-2147483648'/><T t='#99999999999999999999999#'/>";
    for (const std::string& element : kEveryElement)
        whole += element;
    std::minstd_rand chance(1);
    for (const float width : {0, 5, 300}) {
        RichEditbox& box = showing("", {0, 0, width, 100});
        for (size_t length = 0; length < whole.size(); ++length) {
            std::string garbled = whole;
            // The string has nine characters, so the remainder picks one of them and never the
            // closing zero. The fixed seed makes a run repeatable.
            garbled[length] = "<>\"'&/#9 "[chance() % 9];
            box.Clear();
            box.AppendParseText(fromUtf8(whole.substr(0, length)));
            box.AppendParseText(fromUtf8(garbled), true);
            box.Refresh();
            if (length % 100 == 0)
                game.step();
        }
        // After all that, the same box must still take the whole text: one 9 becomes an emotion,
        // and the tail of nines with its # stays.
        box.Clear();
        box.AppendParseText(fromUtf8(whole));
        box.Refresh();
        EXPECT_THAT(toUtf8(box.GetPureText()), HasSubstr("999#"));
    }
    takeLog();
}

TEST_F(RichMarkup, TheWordFilterSeesAcrossColours)
{
    ui().hooks.checkWords = [](String& text) {
        const size_t found = text.find("abc");
        return found != String::npos && (text.replace(found, 3, "***"), true);
    };
    RichEditbox& box = showing("<T t='abc'/><VB text='abc'/>");
    // With true, the texts are checked as one: xa, nothing and bcx make xabcx, which turns into
    // x***x. Three stars for three letters keep the lengths, so the pieces come back as x* and
    // **x. The first abc was added without it and stays.
    box.AppendParseText("<T t='xa'/><T/><T t='bcx' c='FF00FF00'/>", true);
    box.Refresh();
    EXPECT_EQ(textOf(box), "abc0″ ***x***x");
    EXPECT_THAT(markupOf(box), HasSubstr(R"(<T t="**x" c="FF00FF00">)"));
}

TEST_F(RichMarkup, CodesBecomeEmotions)
{
    struct Case {
        const char* text;
        const char* rest;
        std::vector<int> emotions;
    };
    // Digits are taken as long as the number stays within 49, the emotionCount: #123 is 12 and a
    // 3, #99 is 9 and a 9, while #007 takes three digits.
    const Case cases[] = {{"hi#12", "hi", {12}},
                          {"#123", "3", {12}},
                          {"#99", "9", {9}},
                          {"#a##", "#a##", {}},
                          {"#4#0x#007", "x", {4, 0, 7}}};
    for (const auto& [text, rest, emotions] : cases) {
        const RichEditbox& box = showing(std::string("<T t='") + text + "'/>");
        std::vector<int> found{-1};
        box.GetAllEmotionID(found);
        EXPECT_EQ(found, emotions) << text;
        EXPECT_EQ(box.GetPureText(), rest);
    }
}

} // namespace
