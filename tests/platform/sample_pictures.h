/*
 * Describes sample files that show one picture in different formats, so that decoders and textures
 * can be checked against the same four colours. A test walks kSamplePictures, loads path() and
 * hands expectQuarters() a way to read pixels.
 */
#pragma once

#include "tests/support/colours.h"
#include "tests/support/files.h"

#include <random>

namespace test {

/// One of the files that show the same 32 x 32 picture in four plain quarters.
struct SamplePicture {
    const char* name;
    bool hasAlpha;
    int tolerance;

    std::filesystem::path path() const { return samplePackage() / "image/formats" / name; }

    /// `pixel(x, y)` answers 0xAABBGGRR.
    void expectQuarters(const std::function<uint32_t(int, int)>& pixel) const
    {
        // Looks at the middle of each quarter, far from the borders where lossy formats mix
        // colours. The last quarter alone is translucent.
        EXPECT_TRUE(sameColour(pixel(8, 8), 0xFF0000FF, tolerance)) << name;
        EXPECT_TRUE(sameColour(pixel(24, 8), 0xFF00FF00, tolerance)) << name;
        EXPECT_TRUE(sameColour(pixel(8, 24), 0xFFFF0000, tolerance)) << name;
        EXPECT_TRUE(sameColour(pixel(24, 24), hasAlpha ? 0x88FFFFFF : 0xFFFFFFFF, tolerance)) << name;
    }
};

// The tolerance is the largest error allowed in a channel; lossless files get 0.
inline constexpr SamplePicture kSamplePictures[] = {
    {"quarters.png", true, 0},       {"quarters.jpg", false, 2},      {"quarters.tga", true, 0},
    {"quarters_runs.tga", false, 0}, {"quarters_dxt1.dds", false, 7}, {"quarters_dxt3.dds", true, 7},
    {"quarters_dxt5.dds", true, 7},  {"quarters_8888.dds", true, 0},  {"quarters_4444.dds", true, 15},
    {"quarters_888.dds", false, 0},  {"quarters.pkm", true, 2},       {"quarters.pvr", true, 0},
    {"quarters.atc", true, 0},
};

/// Always the same bytes.
inline base::Bytes noise(size_t size)
{
    // The standard fixes this generator's output for a given seed, so the bytes agree on each
    // platform.
    std::mt19937 random(7);
    base::Bytes bytes(size);
    std::ranges::generate(bytes, random);
    return bytes;
}

} // namespace test
