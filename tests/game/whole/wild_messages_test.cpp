/*
 * Floods the client with the messages of wildMessages() in four situations and expects it to
 * survive. Each instance takes one place and one share of the list: it sets the stage, delivers
 * its share and sets the stage again whenever the messages have thrown the player out. At the end
 * the hero must still be able to walk after a fresh login.
 */
#include "app/frame/game_state.h"
#include "game/battle/battle.h"
#include "tests/game/whole/rough_play.h"

namespace {

enum class Place { world, battle, cutScene, leftWorld };
/// The messages are dealt out among several tests, which run side by side.
constexpr int kShares = 2;

class WildMessages : public test::RoughPlay, public testing::WithParamInterface<std::tuple<Place, int>> {
protected:
    /// The messages before have closed dialogs, ended the battle or logged the player out.
    void setTheStage()
    {
        beInWorld();
        const Place place = std::get<Place>(GetParam());
        if (place == Place::battle && !isInBattle()) {
            // This order matters: the server drops the role's old fight only after a logout, and
            // the new battle needs a role that is back in the world.
            logOut();
            forgetRole();
            beInWorld();
            beginBattle();
            ASSERT_TRUE(isInBattle());
        }
        openEveryDialog();
        if (place == Place::cutScene)
            beginCutScene();
        // Muted only now, because logging in and beginning a battle need the server's answers.
        // beInWorld() has it answering again at the next call.
        server.setMute(true);
        if (place == Place::leftWorld) {
            game().ExitGame(eExitToLoginTypeSpecial); // which keeps the connection
            step();
        }
    }
};

TEST_P(WildMessages, CrashNothing)
{
    setTheStage();
    int delivered = 0;
    const std::vector<Message> messages = wildMessages();
    const size_t share = messages.size() / kShares;
    for (const auto& [type, name, payload] : std::span(messages).subspan(std::get<int>(GetParam()) * share, share)) {
        if (++delivered % 200 == 0 || !GetNetConnection() || !app::isInGame())
            setTheStage();
        note(name);
        server.send(type, payload);
        exchange();
        if (delivered % 8 == 0)
            step();
    }
    // Keeps the test from passing on a list that has become nearly empty.
    EXPECT_GT(delivered, 400);
    note("the end");
    expectHeroToWalk();
}

INSTANTIATE_TEST_SUITE_P(Everywhere, WildMessages,
                         testing::Combine(testing::Values(Place::world, Place::battle, Place::cutScene,
                                                          Place::leftWorld),
                                          testing::Range(0, kShares)));

} // namespace
