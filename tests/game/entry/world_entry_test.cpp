#include "app/frame/game_state.h"
#include "protocol/common.h"
#include "tests/game/fixture/in_world.h"

namespace {

using namespace testing;
using WorldEntry = test::InWorld;

TEST_F(WorldEntry, IsReportedAndCanBeRepeatedAfterALogout)
{
    host.answer("getPlatformName", 8);
    extendMainScript("hidden = 0 function BattleAutoFightDlg.CSetVisible() hidden = hidden + 1 end");
    enterWorld(6);
    EXPECT_THAT(host.calls("roleLogin"), ElementsAre(EndsWith("Autumn Reed, 6)")));
    EXPECT_THAT(host.calls("flurryEvent"), Contains("flurryEvent(enter_game, true)"));
    EXPECT_NE(test::evaluate("hidden"), "0");

    receive(kestal::gsp::SReturnLogin());
    EXPECT_FALSE(app::isInGame());
    enterWorld();
    EXPECT_TRUE(app::isInGame());
}

} // namespace
