/*
 * Checks how an icon's number leads to the name of its imageset, and how the manager behaves when
 * that imageset cannot be loaded. The second test reads the log to see whether a file was looked
 * for, and moves the clock to bring about another attempt.
 */
#include "game/ui/icons/icon_manager.h"
#include "tests/gui_client/gui_client.h"
#include "tests/support/captured_log.h"

namespace {

using Icons = test::GuiClient;

TEST(IconNumbers, NameTheirImagesets)
{
    // Item icons start at 1000 with sixteen to a set, so 1016 is in set 1. Number 9999 lies in a
    // range with four to a set: 999 / 4 gives 249.
    const std::pair<int, const char*> cases[] = {{0, ""},
                                                 {16, "skillicon0"},
                                                 {17, "skillicon1"},
                                                 {950, "buffer0"},
                                                 {1016, "itemicon1"},
                                                 {9999, "roleandmonster249"},
                                                 {10000, ""},
                                                 {30000, "righttoprole-1"},
                                                 {30005, "righttoprole0"},
                                                 {32036, "sellpeticon1"}};
    for (const auto& [id, imageset] : cases)
        EXPECT_EQ(CIconManager::FindImageSetNameByID(id), imageset) << id;
}

TEST_F(Icons, AMissingImagesetIsLookedForOnlyNowAndThen)
{
    allowError("itemicon499");
    allowError("there is no icon 899");
    play();
    EXPECT_EQ(test::evaluate("GetIconManager():GetItemIconPathByID(1000)"), "set:itemicon0 image:1000");

    const auto looksFor = [&](int id) {
        // The log is captured anew in each call, so an earlier search can't be mistaken for this
        // one.
        const test::CapturedLog filesOpened;
        EXPECT_EQ(GetIconManager()->GetImageByID(id), CIconManager::getDefaultIcon());
        return filesOpened.text().find("itemicon499") != std::string::npos;
    };
    EXPECT_TRUE(looksFor(8999));
    // 8998 belongs to the same set as 8999, which was just found missing, so the default icon
    // comes without another search.
    EXPECT_FALSE(looksFor(8998));
    clock.advance(5000);
    EXPECT_TRUE(looksFor(8999));
}

} // namespace
