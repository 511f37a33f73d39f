/*
 * Measures whole frames and single scene operations in a running game. Village is a game already
 * in the world; Crowd fills it with roles and NPCs and plays it frame by frame, moving the clock
 * before OnIdle and Draw. The frame benchmarks first play untimed frames with finishReads, so that
 * loading pictures stays out of their figures. The others repeat one operation, and two of them
 * stop the timer while they undo it.
 */
#include "bench/engine/measure_frames.h"
#include "game/role/bag/bag_dialog.h"
#include "tests/game/scene/on_map.h"

#include <benchmark/benchmark.h>

#include <fstream>

namespace {

using namespace test;

// A test fixture used as a plain object: the constructor does the setup, TestBody stays empty, and
// the using-declarations open the fixture's helpers to the benchmarks.
struct Village : OnMap {
    Village()
    {
        frameTime = 33;
        setRows("pet.PetGossip", "");
        setRows("npc.CSceneNPCConfig", "");
        setRows("npc.CNpcWord", "");
        enterWorld();
    }
    void TestBody() override {}

    // Rows of 28 places with every second line of cells left free: number 30 is the third place of
    // the second row, cell(32, 49).
    static CPOINT placeOf(int number) { return cell(30 + number % 28, 47 + number / 28 * 2); }

    static move::SAddUserScreen crowd(int roles, int npcs)
    {
        move::SAddUserScreen view;
        for (int number = 0; number < roles; ++number)
            view.roles.push_back(sample::roleInView(strangerWithPet(1000 + number), game::posOf(placeOf(number))));
        for (int number = 0; number < npcs; ++number) {
            move::NpcBasic& npc = view.npcs.emplace_back();
            npc.npckey = 1000 + number;
            npc.npcbaseid = sample::kHunter;
            // The shift keeps an NPC from standing exactly on the role of the same number.
            npc.pos = game::posOf(placeOf(number) + CPOINT(8, 16));
        }
        return view;
    }

    using OnMap::cell, OnMap::enterWorld, OnMap::server, OnMap::stranger, OnMap::finishReads, OnMap::receive,
        OnMap::scene;
};

/// Every third role walks to and fro, and the pets follow or idle. Nobody speaks: a bubble is a window.
class Crowd {
public:
    explicit Crowd(int roles) : m_roles(roles)
    {
        m_village.receive(Village::crowd(roles, roles * 2 / 3));
        // Until the pictures of every action and direction are loaded.
        while (m_frame < 4 * kFramesOfALeg) {
            playFrame();
            m_village.finishReads();
        }
    }

    void playFrame()
    {
        // A new leg starts every 60 frames, 14 places or half a row further on. Role 0 is sent to
        // places 14, 28 and 42, so it changes sides each time and comes a row down every second
        // time. The remainder keeps the targets within the crowd; with no roles the loop ends
        // before it could divide by zero.
        for (int number = 0; m_frame % kFramesOfALeg == 0 && number < m_roles; number += 3)
            sceneCharacter(1000 + number)
                ->MoveTo(Village::placeOf((number + m_frame / kFramesOfALeg * 14 + 14) % m_roles));
        ++m_frame;
        m_village.clock.advance(m_village.frameTime);
        m_village.engine().OnIdle();
        m_village.engine().Draw();
    }

private:
    static constexpr int kFramesOfALeg = 60;

    Village m_village;
    int m_roles;
    int m_frame = 0;
};

/// Our own time alone: the whole frame, with the map and the main screen.
void frameWithCrowd(benchmark::State& state)
{
    Crowd crowd(static_cast<int>(state.range(0)));
    bench::measureFrames(state, [&] { crowd.playFrame(); });
}
// The run with 0 roles has no NPCs either and gives the cost that the other two share.
BENCHMARK(frameWithCrowd)->ArgName("roles")->Arg(0)->Arg(75)->Arg(150)->Iterations(600)->Unit(benchmark::kMillisecond);

/// The same with the GL driver's work, but for filling in pixels.
void frameWithCrowdAndDriver(benchmark::State& state)
{
    Crowd crowd(static_cast<int>(state.range(0)));
    for (auto _ : state)
        crowd.playFrame();
}
BENCHMARK(frameWithCrowdAndDriver)->ArgName("roles")->Arg(150)->Iterations(120)->Unit(benchmark::kMillisecond);

void hundredRolesComeIntoView(benchmark::State& state)
{
    Village village;
    GNET::OctetsStream bytes;
    // Encoded once, so that a round pays for decoding and Process but not for making up the crowd.
    Village::crowd(100, 0).marshal(bytes);
    for (auto _ : state) {
        move::SAddUserScreen view;
        view.unmarshal(GNET::Octets(bytes.view()));
        view.Process(nullptr, 0);

        state.PauseTiming();
        if (Village::scene().GetSceneCharNum() <= 100)
            return state.SkipWithError("the roles have not come");
        // Emptied while the timer stands, so that the same hundred ids are newcomers again in the
        // next round.
        Village::scene().ClearScene();
        village.step();
        state.ResumeTiming();
    }
}
BENCHMARK(hundredRolesComeIntoView)->Iterations(20)->Unit(benchmark::kMillisecond);

void changeMap(benchmark::State& state)
{
    Village village;
    for (int change = 0; auto _ : state) {
        // The remainder is taken first, so the rounds ask for kHills, kHills - 1, kHills and so
        // on, and none asks for the map of the round before.
        if (!Village::scene().ChangeMap(sample::kHills - change++ % 2, Village::cell(44, 54), {}, 0, false))
            return state.SkipWithError("the map has not loaded");
    }
}
BENCHMARK(changeMap)->Iterations(6)->Unit(benchmark::kMillisecond);

/// The whole client while nothing happens: fifty players, the main screen and the open bag.
void idleWithBagOpen(benchmark::State& state)
{
    Village village;
    move::SAddUserScreen view;
    for (int number = 0; number < 50; ++number)
        view.roles.push_back(
            sample::roleInView(Village::stranger(1000 + number), game::posOf(Village::placeOf(number))));
    village.receive(view);
    CMainPackDlg::GetSingletonDialogAndShowIt();
    const auto playFrame = [&] {
        village.clock.advance(village.frameTime);
        village.engine().OnIdle();
        village.engine().Draw();
    };
    for (int frame = 0; frame < 240; ++frame) {
        playFrame();
        village.finishReads();
    }

    static int rebuilt = 0;
    // Subscribed after the warm-up, so that the first drawing isn't counted. The counter is static
    // because the handler captures nothing; its answer is false, which leaves the event unhandled.
    for (auto windows = CEGUI::WindowManager::getSingleton().getIterator(); !windows.isAtEnd(); ++windows)
        windows.getCurrentValue()->subscribeEvent(gui::Window::EventRenderingStarted,
                                                  [](const gui::EventArgs&) { return ++rebuilt < 0; });
    bench::measureFrames(state, playFrame);
    state.counters["windows_rebuilt"] = rebuilt;

    size_t pages = 0;
    // The second field is the resident size in pages and overwrites the first. The product comes
    // before the shift: 51,200 pages of 4,096 bytes give 200.
    std::ifstream("/proc/self/statm") >> pages >> pages;
    state.counters["resident_MB"] = pages * sysconf(_SC_PAGESIZE) >> 20;
}
BENCHMARK(idleWithBagOpen)->Iterations(240)->Unit(benchmark::kMillisecond);

/// From the login screen, with the connection and its handshake.
void enterTheWorld(benchmark::State& state)
{
    Village village;
    for (auto _ : state) {
        state.PauseTiming();
        // The constructor has already entered once, so each round can begin by leaving. Waiting
        // for the server to count no players keeps the old session out of the new entry.
        village.leave();
        village.waitUntil([&] { return village.server.playerCount() == 0; });
        state.ResumeTiming();
        village.enterWorld();
    }
}
BENCHMARK(enterTheWorld)->Iterations(5)->UseRealTime()->Unit(benchmark::kMillisecond);

} // namespace
