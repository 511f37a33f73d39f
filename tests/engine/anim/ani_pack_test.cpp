/*
 * Reads sample packs from disk and checks the two stages an animation goes through: PAniPack
 * parses the bytes into a header and sections, then XAni::build turns these into pictures that can
 * be looked up by direction. Round trips, damaged bytes and oversized counts test the parser, and
 * the lookups test what was built.
 */
#include "engine/anim/ani.h"
#include "tests/support/damage.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::ElementsAre;

namespace {

std::string sampleFile(const std::string& name)
{
    return test::readFile(test::samplePackage() / "effect/ani" / (name + ".xap"));
}

// ASSERT can't be used in a function that returns a value, so a sample that fails to load is
// reported and the test goes on with the pack as it is.
PAniPack samplePack(const std::string& name)
{
    const std::string file = sampleFile(name);
    PAniPack pack;
    EXPECT_TRUE(pack.LoadFromMem(file.data(), file.size())) << name;
    return pack;
}

TEST(AniPack, EveryVersionGivesTheSameAnimation)
{
    for (const char* name : {"version10", "version11", "version12", "version13", "mode7"}) {
        SCOPED_TRACE(name);
        const PAniPack pack = samplePack(std::string("compass/") + name);
        EXPECT_EQ(pack.header.base, QZBase({-3, 1}, {4, 2}));
        EXPECT_EQ(pack.header.relBox, CRECT(0, 0, 8, 4));
        // A version 11 pack must come out with a zero offset, the others with (20, 30).
        EXPECT_EQ(pack.originOffset, pack.version == 11 ? CPOINT() : CPOINT(20, 30));
        ASSERT_EQ(pack.sections.size(), 2u);
        EXPECT_EQ(pack.sections[1].name, L"/7.png");
        EXPECT_EQ(pack.sections[1].rect, CRECT(0, 0, 8, 4));
        EXPECT_THAT(pack.sections[1].outline, ElementsAre(CPOINT(0, 0), CPOINT(7, 0), CPOINT(7, 3), CPOINT(0, 3)));
    }

    std::string tooOld = sampleFile("compass/version10");
    // The version begins in the first byte, and 9 is below the oldest one accepted.
    tooOld[0] = 9;
    EXPECT_FALSE(PAniPack().LoadFromMem(tooOld.data(), tooOld.size()));
}

TEST(AniPack, IsWrittenAsTheGeneratorWritesIt)
{
    for (const char* name : {"walker", "spark", "glow", "compass/mode3"}) {
        XBuffer written;
        ASSERT_TRUE(samplePack(name).SaveToMem(written));
        EXPECT_EQ(base::textOf(written.bytes()), sampleFile(name)) << name;
    }
}

TEST(AniPack, ADamagedOneFailsAsAWholeOrStaysWithinItsSize)
{
    for (const char* name : {"walker", "compass/version10"}) {
        const std::string sound = sampleFile(name);
        test::forEachDamaged(base::bytesOf(sound), [&](base::ByteView damaged) {
            PAniPack pack;
            if (!pack.LoadFromMem(damaged.data(), damaged.size())) {
                // A failed load must not leave behind sections or a frame count that it had
                // already read.
                EXPECT_TRUE(pack.sections.empty() && pack.header.frameCount == 0);
                return;
            }
            // A shorter text that the sound file starts with is a plain truncation, which must be
            // refused. Other damage may pass as long as the result can be used.
            EXPECT_FALSE(sound.starts_with(base::textOf(damaged)) && damaged.size() < sound.size()) << "cut short";
            // Keeps a damaged count from producing more sections than the file has bytes.
            EXPECT_LT(pack.sections.size(), damaged.size());
            XAni ani;
            ani.build(pack, L"");
            for (int direction = 0; direction < 8; ++direction)
                ani.TestPoint(direction, 0, {4, -4}, QZMTM_OUTLINE, nullptr, 0, 0);
        });
    }
}

TEST(AniPack, ACountOfSectionsBeyond32BitsIsNotBelieved)
{
    std::string file = sampleFile("walker");
    // 65536 * 65536 is 2^32, which wraps to 0 in 32 bits and would then look like a harmless
    // count.
    for (const int frameOrLayerCount : {20, 24})
        base::storeLE(&file[frameOrLayerCount], 1 << 16);
    EXPECT_FALSE(PAniPack().LoadFromMem(file.data(), file.size()));
}

TEST(Ani, EachModeMapsDirectionsToWhatItStores)
{
    // For the directions 0 to 7: the stored one that is shown, "-" for none; then which are mirrored.
    struct Case {
        const char *shown, *mirrored;
    };
    // The first entry is mode 1. In mode 5 directions 5, 6 and 7 show the stored 3, 2 and 1
    // mirrored, that is 8 minus the direction.
    const Case modes[] = {{"00000000", ""},    {"01234567", ""}, {"-1-3-5-7", ""}, {"---345--", ""},
                          {"01234321", "567"}, {"22222222", ""}, {"---3---7", ""}, {"---3-3--", "5"}};
    for (int mode = 1; const Case& expected : modes) {
        XAni ani;
        ani.build(samplePack("compass/mode" + std::to_string(mode++)), L"");
        std::string shown, mirrored;
        for (int direction = 0; direction < 8; ++direction) {
            const XAni::XPic* pic = ani.findPic(direction, 0, 0);
            // Paths look like "/7.png", so the character after the slash names the stored
            // direction.
            shown += pic ? static_cast<char>(pic->bigPic->path[1]) : '-';
            mirrored += ani.isMirrored(direction) ? std::to_string(direction) : "";
            EXPECT_EQ(ani.GetDirMask() >> direction & 1, pic != nullptr);
            // Indices past the single stored picture must give null, not a neighbouring one.
            EXPECT_FALSE(ani.findPic(direction, 1, 0) || ani.findPic(direction, 0, 1));
        }
        EXPECT_EQ(shown, expected.shown);
        EXPECT_EQ(mirrored, expected.mirrored);
    }
}

TEST(Ani, ListsEachPictureOnceAndFirstFramesFirst)
{
    XAni ani;
    ani.build(samplePack("walker"), L"");
    std::wstring order;
    for (const auto& picture : ani.bigPics)
        order += picture->path.substr(0, 3);
    // The hat is shared and yet listed once. Pictures ending in 0 come before those ending in 1,
    // so a load in this order has all first frames early.
    EXPECT_EQ(order, L"/00/ha/10/20/30/40/01/11/21/31/41");
}

} // namespace
