/*
 * Enters the world, checks what the platform and the scripts are told of it, and enters again
 * after a logout; a second test breaks one feature's script and looks for the others.
 */
#include "app/frame/game_state.h"
#include "protocol/common.h"
#include "tests/game/fixture/in_world.h"

namespace {

using namespace testing;
using WorldEntry = test::InWorld;

TEST_F(WorldEntry, IsReportedAndCanBeRepeatedAfterALogout)
{
    host.answer("getPlatformName", 8);
    // Replaces the script's function by a counter, so that a call from the entry can be seen.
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

TEST_F(WorldEntry, AMistakeInOneFeaturesScriptCostsNoOther)
{
    allowError("a typo");
    // Fails twice: once while the file is loaded, and once later in the callback that it has left
    // with the hud.
    storage.write("/video/antiques/init.lua",
                  "require 'hud.hud'.onStart(function() error('a typo') end) error('a typo')");
    enterWorld();
    EXPECT_TRUE(shows("Hud/bag/button") && shows("Hud/friends/button") && shows("Place"));
    EXPECT_THAT(log(), HasSubstr("a typo"));
}

} // namespace
