/*
 * Runs timers on a clock moved by hand that starts 1000 ms before its 32-bit value wraps, and
 * counts how often they fire.
 */
#include "base/clock.h"
#include "engine/base/timer.h"

#include <gmock/gmock.h>

namespace {

using Action = std::function<void()>;

struct Timers : testing::Test {
    uint32_t set(uint32_t period, Action& action, bool repeat = true)
    {
        // The manager gets only a pointer to the action, which must therefore outlive its timer.
        return manager.SetTimer(
            period, [](void* given) { (*static_cast<Action*>(given))(); }, &action, repeat);
    }

    void tick(int milliseconds, int times = 1)
    {
        while (times-- > 0) {
            clock.advance(milliseconds);
            manager.Tick();
        }
    }

    // A second before the 32 bits wrap.
    base::ManualClock clock{(int64_t{1} << 32) - 1000};
    CTimerManager manager;
    int fired = 0;
    Action count = [this] { ++fired; };
};

TEST_F(Timers, KeepTheirPeriodWhileTheClockWraps)
{
    set(1500, count);
    // Due at 1500, which is 500 past the wrap: 14 ticks are too few, the 15th fires. The next 30
    // reach 4500 and add two more.
    tick(100, 14);
    EXPECT_EQ(fired, 0);
    tick(100);
    EXPECT_EQ(fired, 1);
    tick(100, 30);
    EXPECT_EQ(fired, 3);
}

TEST_F(Timers, FireOnceAfterAStall)
{
    set(50, count);
    set(50, count, false);
    // 200 periods pass in one tick, but the repeating timer fires once, as does the single one.
    // Its next period counts from this late tick.
    tick(10'000);
    EXPECT_EQ(fired, 2);
    tick(49);
    EXPECT_EQ(fired, 2);
    tick(1);
    EXPECT_EQ(fired, 3);
}

TEST_F(Timers, MayBeSetAndKilledFromACallback)
{
    // Kills itself and a timer due in the same tick, which then must not fire, and adds enough new
    // ones to make a list grow while it is being walked.
    Action replaceBoth = [&] {
        EXPECT_TRUE(manager.KillTimer(1));
        EXPECT_TRUE(manager.KillTimer(2));
        for (int added = 0; added < 100; ++added)
            set(20, count, false);
    };
    EXPECT_EQ(set(50, replaceBoth), 1u);
    EXPECT_EQ(set(50, count), 2u);
    EXPECT_FALSE(manager.KillTimer(3));

    tick(50);
    EXPECT_EQ(fired, 0);
    tick(20, 10);
    EXPECT_EQ(fired, 100);
}

} // namespace
