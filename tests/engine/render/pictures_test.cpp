/*
 * Draws pictures made from files, memory and raw pixels through the fixture's renderer, then
 * compares what reaches the screen or is read back. A load gives a handle, with 0 for a failed
 * one; frame() runs a drawing lambda and returns a number the tests read as draw calls, and
 * shows() looks at the screen which that frame left. Two tests lose the graphics context between
 * two frames, so there the order of load, frame, loss and frame is the point.
 */
#include "engine/base/runnable.h"
#include "tests/engine/render/drawing.h"
#include "tests/platform/sample_pictures.h"
#include "tests/support/captured_log.h"
#include "tests/support/damage.h"

namespace Lorivane {
namespace {

using Pictures = Drawing;

std::wstring packagePath(const test::SamplePicture& sample)
{
    return L"/image/formats/" + sample.path().filename().wstring();
}

TEST_F(Pictures, EveryFormatIsDrawnAndReadBack)
{
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        const PictureHandle picture = renderer().LoadPicture(packagePath(sample));
        frame([&] { renderer().DrawPicture(picture, FRECT(0, 0, 32, 32)); });
        EXPECT_TRUE(shows(24, 8, kGreen, sample.tolerance * 2)) << sample.name;
        EXPECT_TRUE(shows(24, 24, sample.hasAlpha ? 0xFF888888 : kWhite, sample.tolerance * 2)) << sample.name;

        sample.expectQuarters([&](int x, int y) {
            uint8_t pixels[8] = {};
            // The rectangle is one pixel wide and two high, so 8 bytes come back and the pixel
            // asked for is the second, at offset 4. For (5, 9) it covers rows 8 and 9, which is
            // why y must be at least 1.
            const CRECT pair(x, y - 1, x + 1, y + 1);
            EXPECT_TRUE(renderer().GetPictureData(picture, pixels, &pair));
            return base::loadLE<uint32_t>(pixels + 4);
        });
    }
}

TEST_F(Pictures, TheScreenIsTheSameAfterALostContext)
{
    std::vector<PictureHandle> pictures = {plain(kRed), renderer().NewPicture(4, 4)};
    renderer().SetPictureData(pictures.back(), test::noise(64));
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        pictures.push_back(renderer().LoadPicture(packagePath(sample)));
        pictures.push_back(renderer().LoadPictureFromNativePath(sample.path()));
        const plat::Image image = plat::Image::decode(base::bytesOf(test::readFile(sample.path()))).value();
        for (bool keepFullColor : {true, false}) {
            PictureInfo info{.fileuri = packagePath(sample)};
            pictures.push_back(renderer().LoadFromImage(image, &info, keepFullColor));
        }
    }
    const auto drawAll = [&] {
        // Pictures of 32 stand 40 apart, twenty in a row, so none covers another: index 21 goes to
        // (40, 40).
        for (size_t i = 0; i < pictures.size(); ++i)
            EXPECT_TRUE(renderer().DrawPicture(pictures[i], FRECT(0, 0, 32, 32) + FPOINT(i % 20 * 40, i / 20 * 40)));
    };
    struct : IRunnable {
        void Run() override { ++runs; }
        int runs = 0;
    } restore;
    renderer().SetRestoreTask(&restore);

    frame(drawAll);
    const plat::Image before = game.picture();
    game.loseContext();
    frame(drawAll);
    EXPECT_TRUE(game.picture() == before);
    EXPECT_EQ(restore.runs, 1);
    EXPECT_EQ(glGetError(), GL_NO_ERROR);
}

TEST_F(Pictures, OneWhoseFileHasGoneDrawsNothingAfterALostContext)
{
    const PictureHandle picture = renderer().LoadPicture(L"/image/formats/quarters.png");
    const auto draw = [&] { renderer().DrawPicture(picture, FRECT(0, 0, 32, 32)); };
    EXPECT_EQ(frame(draw), 1);
    // The file goes only after a first successful draw, so the picture was loaded and the loss
    // finds nothing to load it from again.
    game.storage.remove("/image/formats/quarters.png");
    game.loseContext();
    EXPECT_EQ(frame(draw), 0);
}

TEST_F(Pictures, HandlesAreReplacedButNeverReused)
{
    const PictureHandle first = plain(kRed);
    // An existing handle as the last argument puts the new picture under that handle; the width of
    // 7 below shows that the content has changed.
    EXPECT_EQ(
        renderer().LoadPictureFromMem(test::plainPng(7, 2, kBlue), nullptr, QZTEXFMT_DEFAULT, QZPOOL_MANAGED, first),
        first);
    EXPECT_EQ(renderer().GetPictureInfo(first)->m_nPicWidth, 7);
    EXPECT_TRUE(renderer().FreePicture(first));
    EXPECT_FALSE(renderer().FreePicture(first));
    EXPECT_FALSE(renderer().DrawPicture(first, FRECT(0, 0, 1, 1)));
    // Numbers go on counting after a free, so a stale handle doesn't come to mean the next
    // picture.
    EXPECT_EQ(plain(kRed), first + 1);
}

TEST_F(Pictures, TellTheirPathFormatAndPitch)
{
    // The pitches fit a width of 32: 32 * 4 = 128 bytes for 32-bit pixels, 32 * 2 = 64 for 16-bit
    // ones, and 8 blocks in a row at 8 bytes for DXT1 or 16 for DXT5.
    const std::tuple<std::wstring, QZTEXTURE_FORMAT, int> cases[] = {
        {L"quarters.png", QZTEXFMT_A8R8G8B8, 128}, {L"quarters_4444.dds", QZTEXFMT_A4R4G4B4, 64},
        {L"quarters_dxt1.dds", QZTEXFMT_DXT1, 64}, {L"quarters_dxt5.dds", QZTEXFMT_DXT5, 128},
        {L"quarters.pkm", QZTEXFMT_DEFAULT, 0},
    };
    for (const auto& [name, format, expectedPitch] : cases) {
        PictureInfo info;
        const PictureHandle picture = renderer().LoadPicture(L"/image/a/b/../../formats/" + name, &info);
        int pitch = -1, width = 0, height = 0;
        ASSERT_TRUE(renderer().GetPictureInfo(picture, pitch, width, height));
        EXPECT_EQ(info.fileuri, L"/image/formats/" + name);
        EXPECT_EQ(info.m_texfmt, format);
        EXPECT_EQ(pitch, expectedPitch);
        EXPECT_EQ(renderer().IsTextureEtc(picture), name.ends_with(L"pkm"));
    }
}

TEST_F(Pictures, AMissingOneIsToldOnce)
{
    const test::CapturedLog log;
    for (int frame = 0; frame < 3; ++frame)
        EXPECT_EQ(renderer().LoadPicture(L"/image/none.png"), 0);
    const std::string told = "The picture /image/none.png is missing or damaged.\n";
    EXPECT_THAT(log.text(), testing::HasSubstr(told));
    // Both searches would also agree if the text were absent, so the line before must find it
    // first. Equal positions then mean one report for three loads.
    EXPECT_EQ(log.text().find(told), log.text().rfind(told));
}

TEST_F(Pictures, ANewOneShowsOnceItIsFilledInSixteenBits)
{
    const PictureHandle picture = renderer().NewPicture(2, 2);
    const auto draw = [&] { renderer().DrawPicture(picture, FRECT(0, 0, 2, 2)); };
    const uint8_t pixel[] = {0x1F, 0x80, 0xFF, 0xFF};
    // Past the right edge, past the left edge, inside out, and an area within the picture whose
    // two pixels need 8 bytes while only 4 are given.
    for (const CRECT& bad : {CRECT(2, 0, 3, 1), CRECT(-1, 0, 0, 1), CRECT(1, 1, 0, 0), CRECT(0, 0, 2, 1)})
        EXPECT_FALSE(renderer().SetPictureData(picture, pixel, &bad));
    EXPECT_EQ(frame(draw), 0);

    const CRECT corner(1, 0, 2, 1);
    EXPECT_TRUE(renderer().SetPictureData(picture, pixel, &corner));
    frame(draw);
    // Four bits are kept of each channel: 0x1F becomes 1 and shows as 0x11, 0x80 becomes 8 and
    // shows as 0x88. Red is the lowest byte of the colour.
    EXPECT_TRUE(shows(1, 0, 0xFFFF8811));
    EXPECT_TRUE(shows(0, 0, kBlack));
}

TEST_F(Pictures, ADamagedFileIsRefusedOrDrawsWithoutHarm)
{
    EXPECT_EQ(renderer().LoadPictureFromMem(base::bytesOf("no picture")), 0);
    // A PNG's signature and header chunk take 33 bytes, so the first 40 still tell the size but
    // hold no whole pixel data. Drawing then succeeds without a draw call.
    const PictureHandle cut = renderer().LoadPictureFromMem(base::ByteView(test::plainPng(4, 4, kRed)).first(40));
    EXPECT_EQ(frame([&] { EXPECT_TRUE(renderer().DrawPicture(cut, FRECT(0, 0, 4, 4))); }), 0);

    for (const char* name : {"quarters_dxt5.dds", "quarters.pkm", "quarters.pvr", "quarters.atc"}) {
        const auto load = [&](base::ByteView file) {
            const PictureHandle picture = renderer().LoadPictureFromMem(file);
            renderer().DrawPicture(picture, FRECT(0, 0, 1, 1));
            renderer().FreePicture(picture);
            EXPECT_EQ(glGetError(), GL_NO_ERROR) << name;
        };
        test::forEachDamaged(base::bytesOf(game.storage.read("/image/formats/" + std::string(name))), load,
                             {.places = 110, .randomCopies = 20});
    }
}

} // namespace
} // namespace Lorivane
