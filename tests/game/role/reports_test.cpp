/*
 * Sends the server's reports on purchases and on pet errors and compares the tips they put on the
 * screen. Both tests are tables: a case waits until the old tips are gone, sends one message and
 * expects one tip or none. An empty text in a table means that no tip may appear.
 */
#include "protocol/msg.h"
#include "protocol/pet.h"
#include "tests/game/role/with_role.h"

namespace {

using namespace testing;
using namespace test;
using namespace kestal::gsp;
using Reports = WithRole;

TEST_F(Reports, TellWhatWasBoughtAndSold)
{
    // Each text starts with a digit of its own, so a tip shows which row it was made from.
    setRows("message.CMessageTip", R"(<r id="100009" type="1" msg="1 $Item$"/>
        <r id="100010" type="1" msg="2 $ItemNumber$ $Unit$ $ItemName$ $Money$"/>
        <r id="100011" type="1" msg="3 $Items$ $Money$ $SMoney$"/>
        <r id="100069" type="1" msg="4 $Items$ $Money$"/>
        <r id="100070" type="1" msg="5 $Items$ $SMoney$"/>)");
    enterWorld();
    // For kind 3 the last two values are the two sums of money, and what comes before them is
    // pairs that start with an item. A sum of 0 picks a text without it: 7 and 0 give row 100069,
    // 0 and 8 give row 100070. No tip comes of two zero sums, an unknown item such as 7, a missing
    // value or an unknown kind.
    const struct {
        int kind;
        std::vector<int> values;
        std::string tip;
    } cases[] = {{1, {33041}, "1 Red Potion"},
                 {2, {33041, 5, 90}, "2 5 flask Red Potion 90"},
                 {3, {33041, 9, 7, 8}, "3 1flaskRed Potion 7 8"},
                 {3, {33041, 1, 36500, 1, 7, 0}, "4 1flaskRed Potion、1pieceWolf Pelt 7"},
                 {3, {33041, 1, 0, 8}, "5 1flaskRed Potion 8"},
                 {3, {33041, 1, 0, 0}},
                 {3, {33041, 1, 7, 1, 7, 8}},
                 {3, {33041, 1, 7}},
                 {1, {}},
                 {9, {33041}}};
    for (const auto& [kind, values, tip] : cases) {
        // Without this wait a tip of the case before could still be counted in this one.
        awaitNoTips();
        msg::SBuyItemMsg report;
        report.kind = kind;
        report.values = values;
        receive(report);
        EXPECT_EQ(tips(), tip.empty() ? std::vector<std::string>() : std::vector{tip});
    }
}

TEST_F(Reports, NameThePetsTrouble)
{
    enterWorld();
    // Code -13 stands for those without a text: it has to pass in silence.
    const std::pair<int, std::string> cases[] = {{-13, ""},
                                                 {-12, "The pet will not do that."},
                                                 {-7, "That name is not allowed."},
                                                 {-6, "That name is too long."},
                                                 {-5, "That name is too short."},
                                                 {-3, "The pet is fighting."},
                                                 {-1, "There is no such pet."}};
    for (const auto& [code, text] : cases) {
        awaitNoTips();
        pet::SPetError error;
        error.errcode = code;
        receive(error);
        EXPECT_EQ(tips(), text.empty() ? std::vector<std::string>() : std::vector{text}) << code;
    }
}

} // namespace
