/*
 * Makes audio calls, the frame phases of managers, and their making and ending throw, and checks
 * that the player can still fight, walk, log out and come back. The helpers of the fixture are the
 * steps of such a visit, and the tests put them together around the fault. The faults of managers
 * are written into the slots of the shared table app::managers(), so what a test doesn't put back
 * there stays in force for its later steps.
 */
#include "app/frame/managers.h"
#include "app/session/net_connection.h"
#include "engine/world/iworld.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "platform/audio.h"
#include "protocol/battle.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/scene/scene.h"
#include "tests/game/fixture/in_world.h"

// What one feature throws costs that feature, and no other.

namespace test {
namespace {

using app::Manager;

// Declared as never returning, so that it can also stand as the whole body of a function that owes
// a result. The fixture allows errors by this same text, so the two have to change together.
[[noreturn]] void fail()
{
    throw std::runtime_error("out of order");
}

class OneSlip : public InWorld {
protected:
    OneSlip()
    {
        frameTime = 100;
        allowError("out of order");
    }

    // Takes the audio away here and not at the end of a test, because a failed ASSERT leaves the
    // test's body early.
    ~OneSlip() override { plat::set_audio(nullptr); }

    void logOut()
    {
        game().ExitGame(eExitToLoginTypeLogout);
        step(2);
        // A failed ASSERT leaves only this helper, and the test that called it goes on.
        ASSERT_TRUE(waitUntil([this] { return server.playerCount() == 0; }));
        ASSERT_TRUE(manager().ShowsDialogs()) << "the login screen";
    }

    void logIn()
    {
        enterWorld();
        server.setMute(false);
        playFor(500);
    }

    void fight()
    {
        server.forEachPlayer(sample::startFight);
        playFor(1000);
        EXPECT_TRUE(isInBattle());
        // The battle's own state and the mode of the world are checked apart, as one could change
        // without the other.
        EXPECT_NE(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL) << "the battle isn't seen";
        // The server is muted while the end of the battle is received by hand, and may speak again
        // once it has been checked.
        server.setMute(true);
        receive(kestal::gsp::battle::SSendBattleEnd());
        playFor(500);
        EXPECT_FALSE(isInBattle());
        EXPECT_EQ(engine().GetWorld()->GetWorldMode(), Lorivane::QZWM_NORMAL);
        server.setMute(false);
    }

    void changeMap(int map)
    {
        server.forEachPlayer([map](sample::Player& player) { sample::sendTo(player, map, sample::cell(44, 54)); });
        playFor(1500);
        EXPECT_EQ(currentMapId(), map);
    }

    void expectHeroToWalk()
    {
        const Lorivane::CPOINT before = GetMainCharacter()->GetLogicLocation();
        tapAt(std::exchange(m_ground, {960 - m_ground.d_x, 640 - m_ground.d_y})); // there, and back the next time
        playFor(1000);
        EXPECT_NE(GetMainCharacter()->GetLogicLocation(), before);
    }

private:
    // The first tap goes to (400, 380), the next to its mirror image on a screen of 960 by 640,
    // which is (560, 260), and the third to (400, 380) again. Tapping one place twice could find
    // the hero already there.
    CEGUI::Vector2f m_ground{400, 380};
};

/// Fails wherever the world's steps call it: when battles begin and end, and when maps change.
struct BrokenAudio : plat::Audio {
    void play_music(const std::string&, bool) override { fail(); }
    void stop_music(bool) override { fail(); }
    void pause_music() override { fail(); }
    void resume_music() override { fail(); }
    bool music_playing() const override { fail(); }
    void music_volume(float) override { fail(); }
    void play_effect(const std::string&) override { fail(); }
    void stop_effects() override { fail(); }
    void resume_effects() override { fail(); }
    void effects_volume(float) override { fail(); }
};

TEST_F(OneSlip, InEachStepStopsNoBattleNoMapAndNoLogout)
{
    static BrokenAudio audio; // outlives the client
    logIn();
    // Only after the first login, which thus has working steps. The second login below runs with
    // the broken audio.
    plat::set_audio(&audio);
    server.forEachPlayer(sample::startFight);
    playFor(1000);
    ASSERT_TRUE(isInBattle());
    // Lets the battle run to its own end, where fight() would cut it short with a message.
    GetBattleManager()->BeginAutoOperate();
    EXPECT_TRUE(playUntil([] { return !isInBattle(); }, 200'000));
    expectHeroToWalk();
    changeMap(sample::kHills);
    expectHeroToWalk();
    logOut();
    logIn();
    expectHeroToWalk();
}

/// Makes all that a manager does in a frame fail.
void breakPhases(app::ManagerSlot& slot)
{
    // Takes any arguments, because the phases of the two loops have different signatures. That is
    // also why there are two loops: one braced list can't hold both types of member pointer.
    const auto broken = [](const auto&...) { fail(); };
    for (auto phase : {&app::ManagerSlot::tick, &app::ManagerSlot::guiTick})
        if (slot.*phase)
            slot.*phase = broken;
    for (auto phase : {&app::ManagerSlot::beforeRender, &app::ManagerSlot::drawUnderUi, &app::ManagerSlot::draw,
                       &app::ManagerSlot::drawOverGui})
        if (slot.*phase)
            slot.*phase = broken;
}

TEST_F(OneSlip, InEveryFrameOfAManagerLeavesTheOthersTheirs)
{
    logIn();
    for (int index = 0; index < static_cast<int>(Manager::count); ++index) {
        const auto manager = static_cast<Manager>(index);
        SCOPED_TRACE(nameOf(manager));
        app::ManagerSlot& slot = app::managers()[manager];
        // A copy, as `slot` refers to the table itself. It is put back only after the logout, so
        // leaving the world is also tried with the broken phases.
        const app::ManagerSlot whole = slot;
        breakPhases(slot);
        playFor(300);
        if (manager != Manager::gameUi)
            fight();
        logOut();
        slot = whole;
        logIn();
    }
    expectHeroToWalk();
}

TEST_F(OneSlip, InMakingOrEndingAManagerLetsThePlayerInAndOut)
{
    constexpr Manager kNoWorldWithout[] = {Manager::operateState, Manager::scene, Manager::roleData};

    allowError("a reaction ends early"); // for want of the manager
    logIn();
    logOut();
    for (int index = static_cast<int>(Manager::artText); index < static_cast<int>(Manager::count); ++index) {
        const auto missing = static_cast<Manager>(index);
        SCOPED_TRACE(nameOf(missing));
        app::ManagerSlot& slot = app::managers()[missing];
        // This and the failing `destroy` stay for the rest of the test, so these faults add up
        // from manager to manager. Only `create` is put back.
        if (slot.init)
            slot.init = fail;
        // The capture copies the old function before the slot is overwritten. It runs first, so
        // the manager is really ended before the failure.
        if (slot.destroy)
            slot.destroy = [destroy = slot.destroy] { destroy(), fail(); };
        if (!slot.create)
            continue;

        // Ends the manager that exists by now, through the `destroy` that already throws, so that
        // the next login has to make it and meets the failing `create`.
        app::managers().perform({&missing, 1}, &app::ManagerSlot::destroy);
        const auto create = std::exchange(slot.create, fail);
        if (std::ranges::count(kNoWorldWithout, missing) > 0) {
            // The login of the base class, since the one above goes on to enter the world. Without
            // one of these three managers the client has to drop the connection and show the login
            // screen instead.
            InWorld::logIn();
            EXPECT_TRUE(waitUntil([] { return !GetNetConnection() && manager().ShowsDialogs(); })) << "no way on";
        } else {
            logIn();
            if (missing != Manager::battle)
                fight();
            expectHeroToWalk();
            logOut();
        }
        // From here on the next manager is the only one that can't be made.
        slot.create = create;
    }
    logIn();
    expectHeroToWalk();
}

} // namespace
} // namespace test
