/*
 * Draws single frames with a started engine, reads pixels back and, in places, counts the draw
 * calls. Much of it turns on LazyDrawPicture, which gathers quads and leaves drawing them for
 * later. The tests pin down what must force that batch out: another texture or blend, a direct
 * draw, a change or reading of the render target, a full buffer. They also check that gathering
 * never changes the picture in the cases tried. Colours have red in the lowest byte and alpha in
 * the highest.
 */
#include "base/random.h"
#include "engine/base/matrix.h"
#include "tests/engine/render/drawing.h"
#include "tests/platform/sample_pictures.h"

namespace Lorivane {
namespace {

constexpr FRECT kSquare(0, 0, 32, 32);

// Corners run from top left down and round to top right. Texture coordinates are not set, so this
// suits pictures of a single colour.
template <class Vertex = TCT1VERTEX>
std::vector<Vertex> quadAt(float x, float y, float side, QZCOLOR color)
{
    return {{.x = x, .y = y, .color = color},
            {.x = x, .y = y + side, .color = color},
            {.x = x + side, .y = y + side, .color = color},
            {.x = x + side, .y = y, .color = color}};
}

TEST_F(Drawing, PicturesAtWholeCoordinatesAreExact)
{
    // Noise differs from pixel to pixel, so a shift by one pixel or any smoothing would show.
    const plat::Image image(201, 150, false, test::noise(201 * 150 * 3));
    const PictureHandle picture = renderer().LoadPictureFromMem(image.to_png());
    // The second place ends at 904, 635, still inside the 960 x 640 screen.
    const FRECT left(3, 5, 204, 155), right = left + FPOINT(700, 480);
    frame([&] {
        renderer().DrawPicture(picture, left);
        renderer().LazyDrawPicture({.handle = picture, .pRect = &right});
    });
    const plat::Image screen = game.picture();
    for (const FRECT& place : {left, right})
        for (int y = 0; y < image.height(); ++y)
            for (int x = 0; x < image.width(); ++x)
                ASSERT_EQ(screen.pixel(place.left + x, place.top + y), image.pixel(x, y)) << x << ", " << y;
}

TEST_F(Drawing, BlendModes)
{
    const PictureHandle ground = plain(0xFF404040), ink = plain(0x80204080);
    // The ink's alpha is about a half. For the lowest byte, normal blending gives half of 0x80 and
    // half of 0x40, 0x60; adding by alpha gives 0x40 + 0x40 = 0x80; multiplying gives 0x80 * 0x40
    // / 0xFF = 0x20.
    const std::pair<int, uint32_t> cases[] = {
        {BLEND_NORMAL, 0xFF304060},    {BLEND_ADD, 0xFF6080C0},      {BLEND_REPLACE, 0xFF204080},
        {BLEND_ADD_ALPHA, 0xFF506080}, {BLEND_MULTIPLY, 0xFF081020}, {4, 0xFF204080}, // as the ground was drawn
    };
    for (const auto& [blend, expected] : cases) {
        frame([&] {
            // The ground is drawn with BLEND_REPLACE, which is the state that the unknown blend 4
            // then inherits.
            renderer().DrawPicture({.handle = ground, .pRect = &kSquare, .blend = BLEND_REPLACE});
            renderer().LazyDrawPicture({.handle = ink, .pRect = &kSquare, .blend = blend});
        });
        EXPECT_TRUE(shows(9, 9, expected, 1)) << "blend " << blend;
    }
}

TEST_F(Drawing, SourceRectangleAndMatrix)
{
    const PictureHandle quarters = renderer().LoadPicture(L"/image/formats/quarters.png");
    // The first half of this rectangle is the right half of the picture, and the rest lies outside
    // it. Columns 0 to 15 therefore show the picture and nothing is drawn from 16 on.
    const FRECT beyondTheRight(0.5f, 0, 1.5f, 1);
    // The left factor acts first: the square is doubled to 64 and then moved, so it starts at 100
    // and not at 200.
    const QZMATRIX3 doubled = QZMATRIX3::scaling(2, 2) * QZMATRIX3::translation(100, 0);
    frame([&] {
        renderer().DrawPicture({.handle = quarters, .pRect = &kSquare, .pSrcrect = &beyondTheRight});
        renderer().LazyDrawPicture({.handle = quarters, .pRect = &kSquare, .pMatrix = &doubled});
    });
    EXPECT_TRUE(shows(15, 4, kGreen));
    EXPECT_TRUE(shows(16, 4, kBlack));
    EXPECT_TRUE(shows(100, 63, kBlue));
    EXPECT_TRUE(shows(163, 0, kGreen));
}

TEST_F(Drawing, TheSecondCornerColourDiffersInABatch)
{
    const QZCOLOR colors[] = {kWhite, kRed, kGreen, kBlue};
    const FRECT large(0, 0, 500, 500);
    const DrawPictureParam param{.handle = plain(kWhite), .pRect = &large, .pColor = colors, .colorCount = 4};
    frame([&] { renderer().DrawPicture(param); });
    // Direct drawing takes the colours as top left, top right, bottom left, bottom right.
    EXPECT_TRUE(shows(499, 0, kRed, 1));
    EXPECT_TRUE(shows(0, 499, kGreen, 1));
    frame([&] { renderer().LazyDrawPicture(param); });
    // In a batch the same array goes round the corners: top left, bottom left, bottom right, top
    // right. Callers that pass four colours have to know which way they draw.
    EXPECT_TRUE(shows(499, 0, kBlue, 1));
    EXPECT_TRUE(shows(0, 499, kRed, 1));
}

TEST_F(Drawing, GreyReachesDownAndTurnsReddish)
{
    const PictureHandle picture = plain(kGreen);
    frame([&] {
        renderer().DrawPicture(
            {.handle = picture, .pRect = &kSquare, .bUseBW = true, .fGreyPercent = 0.5f, .fRedPercent = 0.25f});
    });
    // Grey is the mean of the channels, 255 / 3 = 85 or 0x55. Of 32 rows the upper half loses its
    // colour, and from a quarter down, row 8, the grey turns reddish; row 16 keeps its green.
    EXPECT_TRUE(shows(5, 7, 0xFF555555, 1));
    EXPECT_TRUE(shows(5, 8, 0xFF353590, 1));
    EXPECT_TRUE(shows(5, 16, kGreen));
}

TEST_F(Drawing, Dyes)
{
    struct Case {
        const char* name;
        uint32_t picture;
        // The lowest byte turns the hue, 0x55 of 0xFF being a third of a turn. The next two scale
        // saturation and brightness, with 0x80 leaving them as they are. With a top byte of 0 the
        // hue is set instead of turned, so blue becomes red.
        QZCOLOR dye;
        // Handed over in fGreyPercent, which counts from 0 to 255 when bUseHue is set. Half
        // brightness at 128 over black leaves a quarter of the red, 0x40.
        float opacity;
        uint32_t expected;
    };
    const Case cases[] = {
        {"no dye", 0xFF9030C8, 0xFF808000, 255, 0xFF9030C8},
        {"no dye on kGreen", 0xFF60C820, 0xFF808000, 255, 0xFF60C820},
        {"a third of a turn", kRed, 0xFF808055, 255, kGreen},
        {"one hue for all", kBlue, 0x00808000, 255, kRed},
        {"no saturation", kRed, 0xFF800000, 255, kWhite},
        {"darker and faint", kRed, 0xFF408000, 128, 0xFF000040},
    };
    for (const Case& c : cases) {
        const PictureHandle picture = plain(c.picture);
        frame([&] {
            renderer().LazyDrawPicture({.handle = picture,
                                        .pRect = &kSquare,
                                        .pColor = &c.dye,
                                        .colorCount = 1,
                                        .fGreyPercent = c.opacity,
                                        .bUseHue = true});
        });
        EXPECT_TRUE(shows(9, 9, c.expected, 2)) << c.name;
    }
}

TEST_F(Drawing, WhatTouchesTakesACallForEachChangeOfTextureOrBlendAndForEachUpload)
{
    std::vector<PictureHandle> pictures(20);
    // Each handle has a texture of its own although the contents are equal, so changing between
    // them breaks the batch.
    std::ranges::generate(pictures, [&] { return plain(kWhite); });
    const FRECT dot(0, 0, 1, 1);
    const auto lazy = [&](int count, PictureHandle picture, int blend = BLEND_NORMAL) {
        while (count--)
            renderer().LazyDrawPicture({.handle = picture, .pRect = &dot, .blend = blend});
    };
    EXPECT_EQ(frame([&] { std::ranges::for_each(pictures, [&](PictureHandle picture) { lazy(100, picture); }); }), 20);
    EXPECT_EQ(frame([&] { lazy(2, pictures[0]), lazy(2, pictures[0], BLEND_ADD); }), 2);
    // 16384 quads have 65536 vertices, as many as a 16-bit index can tell apart; one more quad
    // needs a second upload and call.
    EXPECT_EQ(frame([&] { lazy(16384, pictures[0]); }), 1);
    EXPECT_EQ(frame([&] { lazy(16385, pictures[0]); }), 2);
}

TEST_F(Drawing, GatheringSavesCallsButDoesNotShow)
{
    const PictureHandle pictures[] = {plain(0x80204080), plain(0xFFA0C040), plain(0x40FF8020)};
    const uint16_t indices[] = {0, 1, 2, 2, 3, 0};
    const auto drawAll = [&](bool atOnce) {
        // Both passes start from the same seed and so draw the same sequence, once flushed after
        // each step and once gathered.
        base::seedRandom(7);
        for (int number = 0; number < 600; ++number) {
            const PictureHandle picture = pictures[base::randomBelow(3)];
            const FPOINT at(base::randomUnit() * 300, base::randomUnit() * 300);
            // About one in ten is large, and the pictures are partly transparent, so a changed
            // order would show where they overlap.
            const float side = base::randomBelow(10) ? 10 : 100;
            const FRECT place = FRECT(0, 0, side, side) + at;
            const QZMATRIX3 turn = QZMATRIX3::rotation(base::randomUnit());
            const std::vector<TCT1VERTEX> quad = quadAt(at.x, at.y, side, 0x80FF80FF);
            const ParticleState state{.blend = PSL_RENDSTATE(base::randomBelow(4))};
            switch (base::randomBelow(12)) {
            case 0: renderer().DrawPicture(picture, place, 0xC0FFFFFF); break;
            case 1: renderer().DrawBox(place, 0x80FFFFFF, QZFILL_SOLID); break;
            case 2: renderer().DrawParticles(picture, quad, state); break;
            case 3: renderer().DrawTriangleFan(picture, quad, state); break;
            case 4: renderer().DrawIndexVerticeBuffer(picture, quad, indices); break;
            case 5: renderer().LazyDrawPicture({.handle = picture, .pRect = &place, .pMatrix = &turn}); break;
            default: // with unknown blends too
                // Blends run from 0 to 7, and an unknown one takes the state left by the draw
                // before it. The pictures match only if gathering keeps that state in step.
                renderer().LazyDrawPicture({.handle = picture, .pRect = &place, .blend = base::randomBelow(8)});
            }
            if (atOnce)
                renderer().FlushDrawPicture();
        }
    };
    const int calls = frame([&] { drawAll(true); });
    const plat::Image inTurn = game.picture();
    // The gathered pass must save more than a fifth of the calls, or the comparison below would
    // prove little.
    EXPECT_LT(frame([&] { drawAll(false); }), calls * 4 / 5);
    EXPECT_TRUE(game.picture() == inTurn);
}

TEST_F(Drawing, WhatWasBatchedLiesBelowWhatFollows)
{
    const PictureHandle paper = plain(kWhite);
    const std::vector<TCT1VERTEX> quad = quadAt(0, 0, 32, kGreen);
    const uint16_t indices[] = {0, 1, 2, 2, 3, 0};
    // Each way draws green at once, without the batch, and must cover pixel 9, 9. The wire frame
    // does so with its left edge, which runs through that pixel's middle at 9.5.
    const std::function<bool()> ways[] = {
        [&] { return renderer().DrawPicture(paper, kSquare, kGreen); },
        [&] { return renderer().DrawBox(FRECT(9.5f, 2.5f, 20.5f, 20.5f), kGreen, QZFILL_WIREFRAME); },
        [&] { return renderer().DrawParticles(paper, quad); },
        [&] { return renderer().DrawParticles(paper, quadAt<UTCT1VERTEX>(0, 0, 32, kGreen)); },
        [&] { return renderer().DrawTriangleFan(paper, quad); },
        [&] { return renderer().DrawIndexVerticeBuffer(paper, quad, indices); },
    };
    const PictureHandle ground = plain(kRed);
    for (const auto& draw : ways) {
        // Red on top would mean that the batch came out too late, and yellow that its BLEND_ADD
        // was still in force.
        frame([&] {
            // Its blend must not carry over either.
            renderer().LazyDrawPicture({.handle = ground, .pRect = &kSquare, .blend = BLEND_ADD});
            EXPECT_TRUE(draw());
        });
        // Taking draw by reference makes this pointer difference the number of the way.
        EXPECT_TRUE(shows(9, 9, kGreen)) << "way " << &draw - ways;
    }
    // The indices reach vertex 3, which three vertices do not have, so the call is refused.
    EXPECT_FALSE(renderer().DrawIndexVerticeBuffer(paper, std::span(quad).first(3), indices));
}

TEST_F(Drawing, APictureFreedInABatchIsStillDrawn)
{
    const PictureHandle picture = plain(kRed);
    frame([&] {
        renderer().LazyDrawPicture({.handle = picture, .pRect = &kSquare});
        // The quad is only queued at this point, so its texture has to live on until the batch is
        // drawn.
        renderer().FreePicture(picture);
    });
    EXPECT_TRUE(shows(9, 9, kRed));
}

TEST_F(Drawing, ParticlesCombineTexelAndColour)
{
    const PictureHandle texel = plain(0xFF804020);
    // For the highest colour byte, 0x80 and 0x40 give 0x20 multiplied, 0x40 with the doubled
    // product, 0xC0 added and 0x40 subtracted. Results below zero stop at 0, as 0x20 - 0x40 does.
    const std::pair<QZTEXCOLORBLEND_TYPE, uint32_t> cases[] = {
        {QZTOP_MODULATE, 0xFF201008}, {QZTOP_SELECTARG1, 0xFF804020}, {QZTOP_SELECTARG2, 0xFF404040},
        {QZTOP_ADD, 0xFFC08060},      {QZTOP_SUBTRACT, 0xFF400000},   {QZTOP_MODULATE2X, 0xFF402010},
    };
    for (const auto& [operation, expected] : cases) {
        frame([&] { renderer().DrawParticles(texel, quadAt(0, 0, 8, 0xFF404040), {operation, PSLRENDSTATE_ALPHA}); });
        EXPECT_TRUE(shows(4, 4, expected, 1)) << "operation " << operation;
    }
}

TEST_F(Drawing, VerticesWithoutABlendOfTheirOwnTakeTheStoredFactors)
{
    const PictureHandle paper = plain(kWhite);
    // With these factors the result is the source times one minus what is there, and nothing of
    // the old colour is added. White over red becomes green plus blue.
    renderer().SetAlphaBlendSrcType(QZBLEND_INVDESTCOLOR);
    renderer().SetAlphaBlendDstType(QZBLEND_ZERO);
    frame([&] {
        // A picture brings its own blend, so the stored factors do not touch this one.
        renderer().DrawPicture(paper, kSquare, kRed);
        renderer().DrawTriangleFan(paper, quadAt(0, 0, 8, kWhite));
    });
    EXPECT_TRUE(shows(4, 4, kGreen | kBlue));
}

TEST_F(Drawing, AnyNumberOfParticlesIsDrawn)
{
    const PictureHandle paper = plain(kWhite);
    // The other quads are zeros and cover no area. The visible one comes last, behind the first
    // 16384, so it shows only if the second call is made too.
    std::vector<TCT1VERTEX> quads(4 * 17000);
    std::ranges::copy(quadAt(0, 0, 8, kRed), quads.end() - 4);
    EXPECT_EQ(frame([&] { renderer().DrawParticles(paper, quads); }), 2);
    EXPECT_TRUE(shows(4, 4, kRed));
}

TEST_F(Drawing, AFanIsDrawnWholeOrRefused)
{
    constexpr size_t kMost = 65'536;
    const PictureHandle paper = plain(kWhite);
    // Vertices after the first four lie at 0, 0 like the fan's hub, so their triangles cover
    // nothing.
    std::vector<TCT1VERTEX> fan(kMost + 1);
    std::ranges::copy(quadAt(0, 0, 8, kRed), fan.begin());
    frame([&] {
        EXPECT_TRUE(renderer().DrawTriangleFan(paper, std::span(fan).first(kMost)));
        // Unlike separate quads, a fan too long for one call is refused and not split.
        EXPECT_FALSE(renderer().DrawTriangleFan(paper, fan));
    });
    EXPECT_TRUE(shows(4, 4, kRed));
}

TEST_F(Drawing, CollectedParticlesAreDrawnByGroupAndOnce)
{
    const PictureHandle paper = plain(kWhite);
    const int calls = frame([&] {
        renderer().CollectParticles(paper, QZTOP_MODULATE, PSLRENDSTATE_ADD, quadAt(0, 0, 8, kRed));
        renderer().CollectParticles(paper, QZTOP_MODULATE, PSLRENDSTATE_ALPHA, quadAt(0, 0, 2, kBlue));
        renderer().CollectParticles(paper, QZTOP_MODULATE, PSLRENDSTATE_ADD, quadAt(0, 0, 8, kGreen));
        renderer().BatchDrawParticles();
        renderer().BatchDrawParticles();
    });
    // Three collections fall into two groups by blend, and the second BatchDrawParticles finds
    // nothing left to draw.
    EXPECT_EQ(calls, 2);
    EXPECT_TRUE(shows(4, 4, kRed | kGreen));
    // Pure blue means that the alpha group was drawn after both additive ones; in the order of
    // collecting, green would have been added to it.
    EXPECT_TRUE(shows(1, 1, kBlue));
}

/// One and a half pixels to a logical unit.
class DrawingLarge : public Drawing {
protected:
    DrawingLarge() : Drawing(1920, 1080) {}
};

TEST_F(DrawingLarge, ATargetOfTheDisplaysSizeCapturesTheScreen)
{
    // Drawing is in logical units, here 1920 / 1.5 = 1280 wide, while render targets and the
    // pixels read back are counted in real pixels.
    const XDisplayMode logical = renderer().GetDisplayMode();
    ASSERT_EQ(logical.width, 1280);
    const PictureHandle quarters = renderer().LoadPicture(L"/image/formats/quarters.jpg");
    const FRECT place(1200, 10, 1264, 74);
    frame([&] { renderer().DrawPicture(quarters, place); });
    const plat::Image direct = game.picture();

    const PictureHandle target = renderer().CreateRenderTarget(1920, 1080);
    ASSERT_TRUE(renderer().PushRenderTarget(target));
    EXPECT_FALSE(renderer().PushRenderTarget(target));
    // Still queued when the target is popped, so popping has to draw the batch into the target
    // first.
    renderer().LazyDrawPicture({.handle = quarters, .pRect = &place});
    EXPECT_TRUE(renderer().PopRenderTarget());
    EXPECT_FALSE(renderer().PopRenderTarget());

    // Stretched over the logical screen, the target's 1920 x 1080 pixels meet the real ones one to
    // one.
    frame([&] { renderer().DrawPicture(target, FRECT(0, 0, logical.width, logical.height)); });
    for (int y = 10; y < 120; y += 4)
        for (int x = 1795; x < 1900; x += 4)
            ASSERT_TRUE(shows(x, y, direct.pixel(x, y), 2));
}

TEST_F(Drawing, ATargetIsReadWithWhatIsStillBatchedAndOutlivesALostContext)
{
    const PictureHandle paper = plain(kGreen), target = renderer().CreateRenderTarget(64, 64);
    const CRECT firstPixel(0, 0, 1, 1);
    uint8_t pixel[4] = {};
    renderer().PushRenderTarget(target);
    renderer().LazyDrawPicture({.handle = paper, .pRect = &kSquare});
    // Reading must first draw the queued square, or the pixel would not be green yet.
    EXPECT_TRUE(renderer().GetPictureData(target, pixel, &firstPixel));
    EXPECT_EQ(base::loadLE<uint32_t>(pixel), kGreen);
    renderer().PopRenderTarget();

    game.loseContext();
    frame([&] { renderer().DrawPicture(target, FRECT(0, 0, 64, 64)); });
    EXPECT_TRUE(shows(31, 31, kGreen));
    // The square filled only the upper left quarter of the target, and the rest must come back as
    // empty as it was.
    EXPECT_TRUE(shows(31, 32, kBlack));
}

TEST_F(Drawing, FramesAreCountedByTheBaseRendererAlone)
{
    renderer().ResetFPSCounter();
    for (int frames : {5, 2}) {
        // The qualified call goes past the override to the base class and is counted; the virtual
        // End below it is not. Counting both would give 6 and 3 in place of 5 and 2.
        while (frames--)
            renderer().Renderer::End();
        renderer().End();
        TimerOB::OnSourceTimer();
    }
    EXPECT_EQ(renderer().GetLatestFPS(), 2);
    // The mean over both timer ticks, (5 + 2) / 2.
    EXPECT_FLOAT_EQ(renderer().GetFPS(), 3.5f);
}

TEST_F(Drawing, FreeingAPushedTargetGoesBackToTheScreen)
{
    const PictureHandle paper = plain(kWhite), target = renderer().CreateRenderTarget(8, 8);
    // An ordinary picture is no render target, so it can be neither pushed nor freed as one.
    EXPECT_FALSE(renderer().PushRenderTarget(paper));
    EXPECT_FALSE(renderer().FreeRenderTarget(paper));
    frame([&] {
        renderer().PushRenderTarget(target);
        EXPECT_TRUE(renderer().FreeRenderTarget(target));
        renderer().DrawPicture(paper, kSquare);
    });
    // The square reaches its full 32 pixels, so neither the freed target nor its size of 8 x 8
    // still applies.
    EXPECT_TRUE(shows(31, 31, kWhite));
    EXPECT_TRUE(shows(32, 31, kBlack));
}

} // namespace
} // namespace Lorivane
