#include "bench/support/allocations.h"
#include "platform/gl/gl_state.h"
#include "tests/game/scene/on_map.h"

#include <benchmark/benchmark.h>

namespace {

using namespace test;

struct Village : OnMap {
    Village()
    {
        frameTime = 33;
        enterWorld();
    }
    void TestBody() override {}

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
            npc.pos = game::posOf(placeOf(number) + CPOINT(8, 16));
        }
        return view;
    }

    using OnMap::cell, OnMap::receive, OnMap::scene;
};

/// Every third role walks. The fixture fills in no pixels, but the figure holds the rest of the GL driver's work.
void frameWithCrowd(benchmark::State& state)
{
    Village village;
    const int roles = static_cast<int>(state.range(0));
    village.receive(Village::crowd(roles, roles * 2 / 3));
    village.step(30);

    uint64_t allocations = 0;
    const uint64_t callsBefore = plat::gl_state().counters().draw_calls;
    for (int frame = 0; auto _ : state) {
        state.PauseTiming();
        for (int number = 0; frame % 60 == 0 && number < roles; number += 3)
            sceneCharacter(1000 + number)->MoveTo(Village::placeOf((number + frame / 60 * 14 + 14) % roles));
        ++frame;
        village.clock.advance(village.frameTime);
        state.ResumeTiming();

        const uint64_t before = bench::allocations();
        village.engine().OnIdle();
        village.engine().Draw();
        allocations += bench::allocations() - before;
    }
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
    state.counters["draw_calls"] =
        benchmark::Counter(plat::gl_state().counters().draw_calls - callsBefore, benchmark::Counter::kAvgIterations);
}
BENCHMARK(frameWithCrowd)->ArgName("roles")->Arg(75)->Arg(150)->Iterations(240)->Unit(benchmark::kMillisecond);

void hundredRolesComeIntoView(benchmark::State& state)
{
    Village village;
    GNET::OctetsStream bytes;
    Village::crowd(100, 0).marshal(bytes);
    for (auto _ : state) {
        move::SAddUserScreen view;
        view.unmarshal(GNET::Octets(bytes.view()));
        view.Process(nullptr, 0);

        state.PauseTiming();
        if (Village::scene().GetSceneCharNum() <= 100)
            return state.SkipWithError("the roles have not come");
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
        if (!Village::scene().ChangeMap(sample::kHills - change++ % 2, Village::cell(44, 54), {}, 0, false))
            return state.SkipWithError("the map has not loaded");
    }
}
BENCHMARK(changeMap)->Iterations(6)->Unit(benchmark::kMillisecond);

} // namespace
