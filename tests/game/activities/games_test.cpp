/*
 * Plays two of the herald's contests, a dig for antiques and a picture puzzle, through their own
 * windows: the tests press buttons, let time pass and read back texts, window states and sent
 * requests. The dig is opened once through the herald and once by script, the second time with a
 * table of maps and a message of finds made by the test. In the puzzle open() has to come first,
 * because taps are aimed from the centre of its picture.
 */
#include "game/activities/jigsaw/jigsaw_dialog.h"
#include "protocol/task.h"
#include "tests/game/activities/at_herald.h"

namespace test {
namespace {

struct Digging : AtHerald {
    // The ID of a place holds the find as item times ten plus grade, so item 36201 of grade 1
    // reads 362011; a place still bare reads 0.
    static unsigned recent(int place) { return window("CBGDialog/top3/main/item" + std::to_string(place)).getID(); }
};

TEST_F(Digging, FiveDigsTurnAllCardsAndFillTheStrip)
{
    askHerald({"Contests", "antiques"});
    EXPECT_EQ(textOf("CBGDialog/text/num"), "6");
    EXPECT_EQ(textOf("CBGDialog/top/map/name5"), "Sunken Shrine");
    press("CBGDialog/quick");
    playFor(400);
    savePicture("digging");
    EXPECT_FALSE(isEnabled("CBGDialog/go"));
    EXPECT_THAT(textOf("CBGDialog/top1/main"), HasSubstr("It is a Celadon Vase!Nothing but 80 old coins."));

    ASSERT_TRUE(playUntil([] { return isEnabled("CBGDialog/go"); }, 2100));
    EXPECT_FALSE(window("CBGDialog/top/map1").isUsingAutoRenderingSurface());
    EXPECT_THAT((std::array{recent(0), recent(1), recent(2), recent(3)}), ElementsAre(362033, 362021, 362012, 0));
    press("CBGDialog/top/map3");
    playFor(600);
    EXPECT_TRUE(shows("CBGDialog/normalget3") && !shows("CBGDialog/normalget1"));
    EXPECT_EQ(textOf("CBGDialog/text/num"), "0");
    press("CBGDialog/top/map1");
    EXPECT_THAT(tips(), Contains("Wait until the dust settles."));

    EXPECT_EQ(bagItemCount(sample::kCeladonVase), 1);
    playFor(5000);
    press("CBGDialog/go");
    EXPECT_THAT(tips(), Contains("You have no spade."));
    playFor(5000);
    press("CBGDialog/top3/main/item0");
    EXPECT_EQ(textOf("ChatAntiqueTips/Value"), "7200");
    savePicture("antique");
    evaluate("CAntiqueDlg:OnExit()");
    playFor(500);
    EXPECT_FALSE(shows("ChatAntiqueTips"));
}

struct DiggingWithMaps : Digging, testing::WithParamInterface<int> {};

TEST_P(DiggingWithMaps, MoreFindsThanCardsAndCellsAreAllCollected)
{
    std::string rows;
    for (int id = 1; id <= GetParam(); ++id)
        rows += "<record id=\"" + std::to_string(id) + "\" mapid=\"1001\"/>";
    // Set before the dialog is opened, so that it meets a table with fewer maps than usual or just
    // enough.
    setRows("npc.CAntiquemap", rows);
    enterWorld();
    evaluate("CAntiqueDlg:GetSingletonDialogAndShowIt()");
    npc::SDigAntique finds;
    for (int find = 0; find < 12; ++find) {
        npc::DigResult& result = finds.results.emplace_back();
        // Kinds run 3, 4, 5 and start again, while item and grade stay the same, so one ID tells
        // whether the strip is filled to its tenth place.
        std::tie(result.kind, result.itemid, result.grade) = std::tuple(3 + find % 3, 36201, 1);
    }
    receive(finds);
    playFor(2500);
    EXPECT_EQ(GetMainRoleDataManager()->antiques.size(), 12);
    EXPECT_EQ(recent(9), 362011);
    EXPECT_TRUE(isEnabled("CBGDialog/go"));
}

INSTANTIATE_TEST_SUITE_P(TooFewAndEnough, DiggingWithMaps, testing::Values(4, 5));

struct Jigsaw : AtHerald {
    static constexpr int kQuest = 200001;

    void open()
    {
        askHerald({"Contests", "painting"});
        CJigsawPuzzleForQuestDlg::GetSingleton()->InitScenarioIdAndNpckey(kQuest, 7);
        playFor(1000);
    }

    // Cells are numbered down the columns: 0 is top left, 1 bottom left, 2 top right, 3 bottom
    // right. A small reach stays near the centre of the picture, a large one goes towards its
    // corners.
    static gui::Vector2f inCell(int cell, float reach = 80)
    {
        return centreOf("GamePuzzle/Image") + gui::Vector2f(cell / 2 ? reach : -reach, cell % 2 ? reach : -reach);
    }

    void tapCells(std::initializer_list<int> cells)
    {
        for (const int cell : cells)
            tapAt(inCell(cell));
        playFor(400);
    }

    size_t commitsOnLeaving()
    {
        press("GamePuzzle/Button");
        return sent<kestal::gsp::task::CCommitScenarioQuest>().size();
    }
};

TEST_F(Jigsaw, TwoSwapsMakeThePictureWholeAndCommitTheQuest)
{
    open();
    const auto greenAt = [this](int cell, float reach) {
        // The shift binds tighter than the mask, which leaves the second lowest byte of the pixel.
        return pixel(inCell(cell, reach).d_x, inCell(cell, reach).d_y) >> 8 & 0xFF;
    };
    EXPECT_LT(greenAt(0, 10), greenAt(3, 10)); // the dark hills are above the sky
    tapCells({0, 3});
    tapCells({0, 2, 2, 1}); // one in place, one chosen and let go, one chosen
    savePicture("jigsaw");
    // Cell 1 is still chosen from the taps before, so this single tap makes the second swap.
    tapCells({2});
    savePicture("jigsaw_solved");
    EXPECT_GT(greenAt(0, 150), greenAt(3, 150));
    EXPECT_EQ(textOf("GamePuzzle/Button"), "Done");
    ASSERT_EQ(commitsOnLeaving(), 1);
    EXPECT_EQ(sent<kestal::gsp::task::CCommitScenarioQuest>()[0].questid, kQuest);
    EXPECT_EQ(sent<kestal::gsp::task::CCommitScenarioQuest>()[0].npckey, 0);
}

TEST_F(Jigsaw, LeavingItUnsolvedCommitsNothing)
{
    open();
    tapCells({0, 3});
    EXPECT_EQ(commitsOnLeaving(), 0);
    EXPECT_FALSE(shows("GamePuzzle"));
}

} // namespace
} // namespace test
