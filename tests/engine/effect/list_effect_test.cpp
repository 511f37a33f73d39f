/*
 * Plays lists made of one-colour composites and reads off, frame by frame, which part is showing.
 * The fixture writes the composites, list() turns short names into paths and creates the effect,
 * and once show() has taken it, watch() steps it and notes the colour of one pixel. What the
 * listener was told gathers in diary.told.
 */
#include "tests/engine/effect/effect_fixture.h"

using namespace Lorivane;

namespace {

class ListEffects : public test::EffectTest {
protected:
    /// Red and green last 200 ms, blue 300.
    ListEffects()
    {
        // The composite "gone" does exist; it is its picture that the tests expect to be missing.
        for (const std::string color : {"red", "green", "blue", "gone"}) {
            writeSquare(color, color);
            writeComposite(color, color == "blue" ? "total_frames='3'" : "total_frames='2'",
                           "<clip res_file='particle/psl/" + color + "' vertex_color='4278190081'/>");
        }
    }

    std::unique_ptr<Effect> list(const wchar_t* begin, const wchar_t* middle, const wchar_t* end, int totalTime,
                                 bool loop, bool async)
    {
        const auto path = [](const wchar_t* name) { return *name ? L"geffect/" + std::wstring(name) : L""; };
        return effects().CreateListEffect(path(begin), path(middle), path(end), totalTime, loop, async, false);
    }

    std::string watch(int frames)
    {
        std::string seen;
        while (frames-- > 0) {
            step();
            const uint32_t color = pixel(100, 100);
            seen += color == Red ? 'r' : color == Green ? 'g' : color == Blue ? 'b' : '.';
        }
        return seen;
    }
};

TEST_F(ListEffects, TheMiddleFillsTheTotalTime)
{
    // The middle has 1000 - 200 - 300 = 500 ms to fill. Green lasts 200 and is never cut short, so
    // it plays three times and the list takes 1100 ms.
    show(list(L"red", L"green", L"blue", 1000, false, false));
    EXPECT_EQ(effect->GetPlayOnceTime(), 200 + 600 + 300);
    EXPECT_EQ(watch(29), "rrrrr"
                         "ggggggggggggggg"
                         "bbbbbbb"
                         "..");
    EXPECT_EQ(diary.told, "end stop ");

    EXPECT_EQ(list(L"red", L"green", L"blue", 0, false, false)->GetPlayOnceTime(), 700);
    EXPECT_EQ(list(L"gone", L"green", L"", 401, false, false)->GetPlayOnceTime(), 600);
    EXPECT_EQ(list(L"gone", L"", L"unknown", 1000, false, false), nullptr);

    // Repeating a middle of no length can't fill the 1000 ms, so the length stays 0.
    writeComposite("instant", "", "");
    EXPECT_EQ(list(L"", L"instant", L"", 1000, false, false)->GetPlayOnceTime(), 0);
}

TEST_F(ListEffects, ALoopStartsOverWithTheFirst)
{
    show(list(L"red", L"", L"blue", 0, true, false));
    EXPECT_EQ(watch(20), "rrrrr"
                         "bbbbbbb"
                         "."
                         "rrrrr"
                         "bb");
    EXPECT_EQ(diary.told, "end ");
}

TEST_F(ListEffects, WaitForTheirPartsAndPlayThoseThatCome)
{
    // Once "gone" has failed, 700 - 300 = 400 ms are left for green, which plays twice.
    show(list(L"gone", L"green", L"blue", 700, false, true));
    effect->SetScaleType(QZEST_ALLSCALE);
    EXPECT_EQ(effect->GetPlayState(), QZEPS_NOT_LOADED);
    ASSERT_TRUE(stepUntil([&] { return diary.told == "loaded "; }));
    EXPECT_EQ(effect->GetPlayOnceTime(), 400 + 300);
    EXPECT_EQ(pixel(100, 100), Green);

    show(list(L"gone", L"", L"gone", 700, false, true));
    finishReads();
    EXPECT_EQ(diary.told, "failed ");
    EXPECT_EQ(effect->GetPlayState(), QZEPS_NOT_LOADED);
    EXPECT_EQ(particles().GetParticleSystemCount(), 0);
}

TEST_F(ListEffects, MayBeDeletedWhileTheyWait)
{
    // The reads are still under way here and finish without their effect.
    list(L"red", L"green", L"gone", 700, false, true).reset();
    EXPECT_EQ(particles().GetParticleSystemCount(), 0);
    finishReads();
}

} // namespace
