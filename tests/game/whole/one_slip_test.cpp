#include "app/frame/managers.h"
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

    ~OneSlip() override { plat::set_audio(nullptr); }

    void logOut()
    {
        game().ExitGame(eExitToLoginTypeLogout);
        step(2);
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
        server.setMute(true);
        receive(kestal::gsp::battle::SSendBattleEnd());
        playFor(500);
        EXPECT_FALSE(isInBattle());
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
        tapAt({400, 380});
        playFor(1000);
        EXPECT_NE(GetMainCharacter()->GetLogicLocation(), before);
    }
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
    plat::set_audio(&audio);
    server.forEachPlayer(sample::startFight);
    playFor(1000);
    ASSERT_TRUE(isInBattle());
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

} // namespace
} // namespace test
