/*
 * Tests textures, render targets, shaders and batched drawing on a real GL context. Results are
 * judged by drawing: content() copies a texture into a render target and reads it back, so a test
 * sees what the driver sees. Many tests call lose_context() in between and check that pictures
 * come back and that old names do no harm. The last test is plain arithmetic on the matrix stack
 * and needs no context.
 */
#include "platform/gl/draw_runs.h"
#include "platform/gl/matrices.h"
#include "platform/gl/render_texture.h"
#include "platform/gl/shaders.h"
#include "platform/gl/texture_store.h"
#include "platform/image/compressed.h"
#include "tests/platform/sample_pictures.h"
#include "tests/platform/screen.h"
#include "tests/support/captured_log.h"

namespace plat {
namespace {

using Textures = Screen;

/// Draws the rectangle from (0, 0) to (width, height), with the whole of the bound texture.
void draw_corner(float width, float height, uint32_t colour)
{
    // Texture coordinates run from 0 to 1 whatever the size, and the corners are ordered for a
    // strip of two triangles. The caller picks the target and the program beforehand.
    const Vertex corners[] = {{0, 0, 0, colour, 0, 0},
                              {width, 0, 0, colour, 1, 0},
                              {0, height, 0, colour, 0, 1},
                              {width, height, 0, colour, 1, 1}};
    const uint16_t strip[] = {0, 1, 2, 3};
    gl_state().load(corners, strip);
    gl_state().draw(GL_TRIANGLE_STRIP, 0, std::size(strip));
}

Image content(RenderTexture& target)
{
    return {target.texture()->width(), target.texture()->height(), true, target.read()};
}

/// As the driver draws it.
Image content(const Texture& texture)
{
    const auto copy = RenderTexture::create(texture.width(), texture.height());
    copy->begin(true);
    // Replaces what is in the target, so translucent pixels arrive with their own colour and alpha
    // instead of being blended.
    gl_state().blend({GL_ONE, GL_ZERO});
    // A texture may keep its alpha in a second GL texture, which needs a program that reads both.
    shaders().use(texture.alpha_name() ? Program::textured_split_alpha : Program::textured);
    texture.bind();
    draw_corner(texture.width(), texture.height(), ~0u);
    copy->end();
    return content(*copy);
}

TEST_F(Textures, HoldEveryFormatAcrossALostContext)
{
    for (const test::SamplePicture& sample : test::kSamplePictures) {
        const std::string file = test::readFile(sample.path());
        // Three ways to get a picture back after a loss: from bytes without a path, from a path
        // through read_package, and through the store.
        const TexturePtr kinds[] = {Texture::from_file(base::bytesOf(file)),
                                    Texture::from_file(base::bytesOf(file), "/packaged"),
                                    texture_store().load(sample.path())};
        // Read before the loss, as the standard for the three textures afterwards.
        const Image before = content(*kinds[0]);
        sample.expectQuarters([&](int x, int y) { return before.pixel(x, y); });

        lose_context();
        texture_store().read_package = [&](const std::string& path) {
            EXPECT_EQ(path, "/packaged");
            return base::Bytes(file.begin(), file.end());
        };
        texture_store().reload_all();
        for (const TexturePtr& texture : kinds)
            EXPECT_TRUE(content(*texture) == before) << sample.name << " from " << texture->path();
    }
    EXPECT_EQ(glGetError(), GL_NO_ERROR);
}

TEST_F(Textures, SoftwareDecodesAsTheDriverDoes)
{
    base::Bytes blocks = test::noise(4096);
    // The first three bytes of an ETC1 block may be a colour and a difference, whose sum must not overflow.
    for (size_t i = 0; i < blocks.size(); ++i)
        if (i % 8 < 3)
            blocks[i] = 32 + blocks[i] % 192;
    // DXT's colours are decoded without their low bits.
    for (auto [format, tolerance] :
         {std::pair{PixelFormat::ETC1, 0}, {PixelFormat::DXT1, 8}, {PixelFormat::DXT3, 8}, {PixelFormat::DXT5, 8}}) {
        if (!Texture::supports(format))
            GTEST_SKIP() << "The driver has nothing to compare with.";
        // Neither side is a multiple of four, so the blocks at the right and bottom edges are cut.
        // That makes 16 * 10 blocks, at most 2560 of the 4096 bytes.
        Pixels pixels{format, 61, 38, blocks};
        if (format == PixelFormat::ETC1)
            pixels.alpha_bytes = pixels.bytes.subspan(2000);
        const Image driver = content(*Texture::from_pixels(pixels));
        const Image software(pixels.width, pixels.height, true, decompress(pixels));
        for (int y = 0; y < pixels.height; ++y)
            for (int x = 0; x < pixels.width; ++x)
                ASSERT_TRUE(test::sameColour(software.pixel(x, y), driver.pixel(x, y), tolerance))
                    << "format " << int(format) << " at " << x << ", " << y;
    }
}

TEST_F(Textures, KeepWhatWasWrittenIntoThem)
{
    const base::Bytes grey(3 * 3 * 3, 0x44), yellow = {255, 255, 0, 255};
    const std::pair<TexturePtr, uint32_t> grounds[] = {
        {Texture::blank(PixelFormat::RGBA4444, 3, 3), 0},
        {Texture::from_pixels({PixelFormat::RGB888, 3, 3, grey}, "/grey.png"), 0xFF444444}};
    for (const auto& [texture, ground] : grounds) {
        EXPECT_TRUE(texture->write(2, 1, {PixelFormat::RGBA8888, 1, 1, yellow}));
        // The texture is three wide, so x = 3 is outside and the write is refused.
        EXPECT_FALSE(texture->write(3, 1, {PixelFormat::RGBA8888, 1, 1, yellow}));
    }
    lose_context();
    for (const auto& [texture, ground] : grounds) {
        // The written pixel must return too, even for the texture with a path, whose file would
        // not contain it.
        EXPECT_EQ(content(*texture).pixel(2, 1), 0xFF00FFFF);
        EXPECT_EQ(content(*texture).pixel(1, 2), ground);
    }
}

TEST_F(Textures, ALostNameDeletesNothingOfTheNewContext)
{
    const base::Bytes white(4, 255);
    TexturePtr lost = Texture::from_pixels({PixelFormat::RGBA8888, 1, 1, white}, "/white.png");
    const GLuint name = lost->gl_name();
    lose_context();
    const TexturePtr fresh = Texture::blank(PixelFormat::RGBA8888, 1, 1);
    // The test needs the new texture to get the number of the lost one; otherwise a wrong deletion
    // would go unnoticed.
    ASSERT_EQ(fresh->gl_name(), name) << "the driver hands out other numbers, so this proves nothing";
    lost.reset();
    // Deletion is carried out here, not when the texture goes, so without this call the check
    // below would come too early.
    GlName::delete_unused();
    EXPECT_TRUE(glIsTexture(name));
}

TEST_F(Textures, StayWhenOnlyTheScreenChanges)
{
    const base::Bytes white(4, 255);
    const TexturePtr texture = Texture::from_pixels({PixelFormat::RGBA8888, 1, 1, white}, "/white.png");
    const GLuint name = texture->gl_name();
    // A new size in the same context, as when a screen turns, must not cost the textures.
    app().set_surface(48, 64);
    EXPECT_EQ(texture->gl_name(), name);
    lose_context();
    EXPECT_TRUE(texture->is_lost());
}

TEST_F(Textures, RenderTexturesNestAndComeBothWaysUp)
{
    const auto upright = RenderTexture::create(8, 8), inverted = RenderTexture::create(4, 4);
    // The targets are made before the loss, so beginning them must also work in the new context.
    lose_context();
    // 32 x 24 units cover 64 x 48 pixels, so one unit is two pixels wide.
    app().begin_frame(32, 24, {0, 0, 64, 48});
    upright->begin(true);
    inverted->begin_clear(0, 0, 1, 1);
    // The inner target ends first; the second red square must then land in the outer one.
    for (RenderTexture* finished : {inverted.get(), upright.get()}) {
        shaders().use(Program::colour);
        draw_corner(1, 1, 0xFF0000FF);
        finished->end();
    }
    // No use() follows the last end(), so the shaders are told directly that the matrix is another
    // one now.
    shaders().matrix_changed();
    draw_corner(2, 1, 0xFF00FF00);
    app().end_frame();

    EXPECT_EQ(content(*upright).pixel(0, 0), 0xFF0000FF);
    EXPECT_EQ(content(*upright).pixel(0, 7), 0);
    EXPECT_EQ(content(*inverted).pixel(0, 0), 0xFFFF0000);
    // The square was drawn in the top corner but sits in the last row, because this target is
    // upside down; the first row keeps the blue it was cleared to.
    EXPECT_EQ(content(*inverted).pixel(0, 3), 0xFF0000FF);
    EXPECT_EQ(surface.picture().pixel(3, 1), 0xFF00FF00);
    // The green strip is two units wide and so ends after pixel 3.
    EXPECT_EQ(surface.picture().pixel(4, 1), 0xFF000000);
    EXPECT_EQ(surface.frames_shown(), 1);
}

TEST_F(Textures, ThePlainProgramsShadeAsNamed)
{
    const base::Bytes texel = {200, 100, 40, 128};
    const TexturePtr texture = Texture::from_pixels({PixelFormat::RGBA8888, 1, 1, texel});
    // With the texel (200, 100, 40, 128) and the vertex colour (128, 255, 0, 255), textured
    // multiplies: 200 * 128 / 255 = 100 = 0x64. The alpha test drops the pixel, as 128 / 255 = 0.5
    // is below 0.6, and leaves the cleared target. tinted_texel multiplies by the uniform colour,
    // which removes red, and alpha_mask takes the vertex colour with the texel's alpha.
    const std::pair<Program, uint32_t> cases[] = {
        {Program::textured, 0x80006464},     {Program::alpha_test, 0},          {Program::texel, 0x802864C8},
        {Program::tinted_texel, 0x80286400}, {Program::alpha_mask, 0x8000FF80}, {Program::uniform_colour, 0xFFFFFF00},
    };
    gl_state().blend({GL_ONE, GL_ZERO});
    for (const auto& [program, expected] : cases) {
        // A fresh target for each program, so that a dropped pixel shows as 0 and not as the
        // previous result.
        const auto target = RenderTexture::create(1, 1);
        target->begin(true);
        shaders().use(program);
        shaders().set(Uniform::alpha_value, 0.6f);
        shaders().set(Uniform::colour, {0, 1, 1, 1});
        texture->bind();
        draw_corner(1, 1, 0xFF00FF80);
        target->end();
        EXPECT_TRUE(test::sameColour(content(*target).pixel(0, 0), expected, 1)) << int(program);
    }
}

TEST_F(Textures, WhatTheDriverRefusesToDrawIsLeftOutAndToldOnce)
{
    const test::CapturedLog log;
    DrawRuns<int> runs([](int kind) -> GLenum {
        // The callback prepares the drawing of one kind and names the primitive; throwing stands
        // for a driver that refuses.
        if (kind == 1)
            throw std::runtime_error("refused");
        shaders().use(Program::colour);
        return GL_TRIANGLES;
    });
    const uint64_t before = gl_state().counters().draw_calls;
    for (int frame = 0; frame < 2; ++frame) {
        for (const int kind : {0, 1, 2})
            runs.add(kind, DrawBox::everywhere(), 3, std::array{0, 1, 2});
        runs.flush();
        // The refused run must be emptied as well, or it would come back in the next frame.
        EXPECT_TRUE(runs.empty());
    }
    // Kinds 0 and 2 are drawn in both frames, and kind 1 is logged in the first frame alone.
    EXPECT_EQ(gl_state().counters().draw_calls - before, 4);
    EXPECT_EQ(log.text(), "refused\n");
}

TEST(MatrixStack, TheLastTransformNamedComesFirst)
{
    MatrixStack stack;
    stack.translate(10, 0, 0);
    // The axis has length 2 and must be normalised, or the rotation would also stretch.
    stack.rotate(90, 0, 0, 2);
    stack.scale(3, 1, 1);
    stack.translate(1, 0, 0);
    // The origin moves to (1, 0), is scaled to (3, 0), turned to (0, 3) and shifted to (10, 3).
    // Elements 12 and 13 hold that shift, as the matrix is stored by columns.
    EXPECT_NEAR(stack.top()[12], 10, 1e-5);
    EXPECT_NEAR(stack.top()[13], 3, 1e-5);
}

} // namespace
} // namespace plat
