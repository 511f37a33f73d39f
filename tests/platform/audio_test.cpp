/*
 * Plays sound through SDL's disk driver, which writes the mixed output to a file instead of a
 * device. The tune holds one constant level, so the sum of what is playing can be read from a
 * single sample of that file. Each test changes the mixer and then waits in sounds() for the level
 * that must result. The last test runs the same calls against the mixer and against the audio used
 * when none is set.
 */
#include "platform/desktop/mixer.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

#include <thread>

namespace plat {
namespace {

/// A mixer whose sound device is a file.
class Mixer : public testing::Test {
protected:
    static constexpr int16_t kLevel = 1000;

    void SetUp() override
    {
        // Four seconds at one level, in the device's own format: 44,100 pairs of 16-bit samples a second.
        const base::Bytes header = test::fromHex("52494646 64c40a00 57415645 666d7420 10000000 0100 0200 44ac0000"
                                                 "10b10200 0400 1000 64617461 40c40a00");
        // The header gives the data size as 0x0AC440 = 705,600 bytes, which is 4 * 44,100 * 2
        // samples of two bytes, so length and header must change together.
        const std::vector<int16_t> samples(4 * 44'100 * 2, kLevel);
        test::writeFile(tune, std::string(base::textOf(header))
                                  .append(reinterpret_cast<const char*>(samples.data()), 2 * samples.size()));
        // Both variables have to be set before open_mixer() opens the device.
        setenv("SDL_AUDIODRIVER", "disk", true);
        setenv("SDL_DISKAUDIOFILE", device.c_str(), true);
        mixer = open_mixer();
        ASSERT_TRUE(mixer);
    }

    /// Waits until the device puts out that level.
    testing::AssertionResult sounds(int level) const
    {
        using namespace std::chrono;
        // Stays -1 in the failure message if the device never wrote a whole sample.
        int latest = -1;
        for (const auto end = steady_clock::now() + 20s; steady_clock::now() < end; std::this_thread::sleep_for(5ms)) {
            const std::string heard = test::readFile(device);
            // Reads the last whole sample: of 7 bytes, an odd one is dropped and bytes 4 and 5 are
            // taken.
            if (heard.size() >= 2 && (latest = base::loadLE<int16_t>(&heard[(heard.size() & ~1) - 2])) == level)
                return testing::AssertionSuccess();
        }
        return testing::AssertionFailure() << "the level stays " << latest;
    }

    test::TemporaryFolder folder;
    const std::string tune = folder / "tune.wav", device = folder / "device.raw";
    std::unique_ptr<Audio> mixer;
};

TEST_F(Mixer, AddsMusicAndEffectsEachAtItsVolume)
{
    mixer->music_volume(0.25f);
    mixer->play_music(tune, true);
    EXPECT_TRUE(sounds(kLevel / 4));

    mixer->effects_volume(0.5f);
    mixer->play_effect(folder / "missing.wav");
    for (int i = 0; i < 12; ++i)
        mixer->play_effect(tune);
    // The missing file adds nothing and each effect adds 500, so the level is 250 + 12 * 500 =
    // 6250. The tune lasts four seconds, so the twelve overlap.
    EXPECT_TRUE(sounds(kLevel / 4 + 12 * kLevel / 2));

    mixer->stop_effects();
    EXPECT_TRUE(sounds(kLevel / 4));
    mixer->pause_music();
    EXPECT_TRUE(sounds(0));
    mixer->resume_music();
    EXPECT_TRUE(sounds(kLevel / 4));
}

TEST_F(Mixer, AnEffectWithoutAnEndIsSilent)
{
    std::string module(1084 + 1024 + 100, '\0'); // header, pattern, sample
    module[43] = 50;                             // the sample's length in words
    module[950] = 1;                             // one pattern, in whose 17th row
    module[1084 + 16 * 16 + 2] = 0xB;            // it jumps to its start
    module.replace(1080, 4, "M.K.");
    test::writeFile(folder / "endless.mod", module);
    // Row 17 jumps back to the start for ever, so a player that decoded the whole module before
    // playing it would not return from this call.
    mixer->play_effect(folder / "endless.mod");
    mixer->play_effect(tune);
    EXPECT_TRUE(sounds(kLevel));
}

TEST_F(Mixer, AgreesWithItsStandInOnWhetherMusicPlays)
{
    // The null pass comes last, so the global audio does not keep pointing at a mixer that the
    // fixture destroys.
    for (Audio* player : {mixer.get(), static_cast<Audio*>(nullptr)}) {
        set_audio(player);
        audio().play_effect(tune);
        audio().play_music(tune, true);
        EXPECT_TRUE(audio().music_playing());
        audio().pause_music();
        EXPECT_FALSE(audio().music_playing());
        audio().play_music(tune, true);
        EXPECT_TRUE(audio().music_playing());
        audio().stop_music(true);
        audio().resume_music();
        EXPECT_FALSE(audio().music_playing());
    }
    // One entry, because the first pass went to the real mixer.
    EXPECT_THAT(recording_audio().record().effects, testing::ElementsAre(tune));
    mixer->play_music(folder / "missing.ogg", true);
    EXPECT_FALSE(mixer->music_playing());
}

} // namespace
} // namespace plat
