/*
 * Draws windows through the real renderer and checks the resulting pixels, mostly as the rectangle
 * that a colour covers. The tests go from clipping and scaling over cached, turned and scaled
 * windows to effects that draw, fail or destroy windows in the middle of a frame. The last ones
 * look at the cost of a frame, at a broken look and at a lost context. Caching and gathering are
 * held to one rule throughout: they may change the work done, but not the picture.
 */
#include "base/random.h"
#include "gui/renderer/render_effect.h"
#include "gui/renderer/texture.h"
#include "platform/gl/matrices.h"
#include "tests/gui/gui_fixture.h"
#include "tests/support/colours.h"

namespace test {
namespace {

using namespace gui;

// What areaOf() gives for a colour that is nowhere in the picture.
const Rectf kNowhere(0, 0, 0, 0);

using Drawing = GuiTest;

TEST_F(Drawing, WindowsFillTheirPixelsAndAreClippedByTheirParent)
{
    Window& parent = panel({100, 50, 300, 150}, "FFFF0000");
    panel({150, 20, 400, 60}, "FF00FF00", &parent);
    EXPECT_EQ(areaOf(kRed), Rectf(100, 50, 300, 150));
    EXPECT_EQ(areaOf(kGreen), Rectf(250, 70, 300, 110));

    parent.setAlpha(0.5f);
    game.step();
    // Window colours are written with red before blue, pixels have red in the lowest byte. Half of
    // 0xFF over black gives about 0x80.
    EXPECT_TRUE(sameColour(game.pixel(110, 60), 0xFF000080, 2));
}

struct DrawingOnALargeScreen : GuiTest {
    DrawingOnALargeScreen() : GuiTest(1920, 1080) {}
};

// The scale is 1.5. The green panel begins at 100 + 80 = 180, which becomes 270, and is cut at its
// parent's right edge, 200, which becomes 300. The blue one begins above its parent and is cut at
// 60, which becomes 90.
TEST_F(DrawingOnALargeScreen, LogicalUnitsAreScaledWithAndWithoutACache)
{
    Window& parent = panel({100, 60, 200, 120}, "FFFF0000");
    panel({80, 10, 300, 30}, "FF00FF00", &parent);
    panel({30, -10, 50, 30}, "FF0000FF", &parent);
    for (const bool cached : {false, true}) {
        parent.setUsingAutoRenderingSurface(cached);
        EXPECT_EQ(areaOf(kRed), Rectf(150, 90, 300, 180));
        EXPECT_EQ(areaOf(kGreen), Rectf(270, 105, 300, 135));
        EXPECT_EQ(areaOf(kBlue), Rectf(195, 90, 225, 135));
    }
}

TEST_F(DrawingOnALargeScreen, ClippingMovesWithAShiftedDisplay)
{
    Window& parent = panel({100, 60, 200, 120}, "FF000000");
    panel({0, 0, 300, 300}, "FF00FF00", &parent);
    // The offset counts in real pixels and moves the picture up: 90 becomes 50 and 180 becomes
    // 140. The panel is larger than its parent, so its visible area shows whether the clipping has
    // moved too.
    game.adapter.SetDisplayOffsetY(40);
    EXPECT_EQ(areaOf(kGreen), Rectf(150, 50, 300, 140));
}

TEST_F(Drawing, PixelsFromMemoryTakeSixteenBitsAndCanBeOverwrittenInPart)
{
    auto& texture = static_cast<Qerro2DTexture&>(ui().renderer().createTexture("made"));
    const uint32_t pixels[] = {0x7F1080FF, 0x7F1080FF, 0x7F1080FF, 0x7F1080FF};
    texture.loadFromMemory(pixels, {2, 2}, CEGUI::Texture::PF_RGBA);
    texture.blitFromMemory(&kGreen, {1, 1, 2, 2});
    const plat::Image content(2, 2, true, texture.use(0)->read());
    // Each channel keeps four bits, which are doubled on reading: 7F becomes 77, 10 becomes 11, 80
    // becomes 88 and FF stays. The green pixel consists of 00 and FF only and so survives exactly.
    EXPECT_EQ(content.pixel(0, 1), 0x771188FFu);
    EXPECT_EQ(content.pixel(1, 1), kGreen);

    // The area reaches to 3 in a texture of 2 by 2. The compressed format in the next line is
    // refused as well, and that is logged.
    EXPECT_THROW(texture.blitFromMemory(pixels, {1, 1, 3, 3}), CEGUI::RendererException);
    EXPECT_THROW(texture.loadFromMemory(pixels, {4, 4}, CEGUI::Texture::PF_RGB_DXT1), CEGUI::RendererException);
    EXPECT_THAT(takeLog(), testing::HasSubstr("Invalid PixelFormat value specified."));
}

TEST_F(Drawing, ACachedWindowBlendsAsAPlainOneAndCanBeTurned)
{
    panel({0, 0, 400, 400}, "FF0000FF");
    Window& window = panel({100, 150, 300, 250}, "80FF0000");
    game.step();
    const uint32_t plain = game.pixel(200, 200);
    window.setUsingAutoRenderingSurface(true);
    game.step();
    // A cached window is blended twice, into its surface and then onto the screen, so its half
    // transparent colour is where a mistake would show.
    EXPECT_TRUE(sameColour(game.pixel(200, 200), plain, 1));

    window.setProperty("Colour", "FF000000");
    panel({0, 0, 20, 100}, "FF00FF00", &window);
    window.setProperty("ZRotation", "90");
    // The window turns clockwise around its centre, (200, 200). The strip at its left edge, 20
    // wide and 100 high, thus ends up at the top, 100 wide and 20 high.
    EXPECT_EQ(areaOf(kGreen), Rectf(150, 100, 250, 120));
}

TEST_F(Drawing, CachedWindowsInsideOneAnotherMoveTogether)
{
    Window& parent = panel({100, 60, 300, 260}, "FFFF0000");
    Window& window = panel({20, 40, 160, 100}, "FF00FF00", &parent);
    parent.setUsingAutoRenderingSurface(true);
    window.setUsingAutoRenderingSurface(true);
    game.step();
    parent.setPosition(pixels({130, 80}));
    parent.invalidate(true);
    // Both offsets add up after the move: 130 + 20 = 150 and 80 + 40 = 120. A surface that kept
    // its old place would leave the green area 30 to the left and 20 higher.
    EXPECT_EQ(areaOf(kGreen), Rectf(150, 120, 290, 180));
}

TEST_F(Drawing, AScaledWindowTakesItsChildrenAlongUnclipped)
{
    Window& window = panel({800, 100, 1200, 300}, "FFFF0000");
    panel({300, 100, 400, 200}, "FF00FF00", &window);
    // The scale works from the window's upper left corner. The child's offset shrinks with its
    // size: 800 + 300 / 2 = 950 and 100 + 100 / 2 = 150, with 50 pixels a side.
    of(window).setScale({0.5f, 0.5f, 1});
    EXPECT_EQ(areaOf(kRed), Rectf(800, 100, 1000, 200));
    EXPECT_EQ(areaOf(kGreen), Rectf(950, 150, 1000, 200));

    window.setPosition(pixels({0, 0}));
    EXPECT_EQ(areaOf(kGreen), Rectf(150, 50, 200, 100));
    of(window).setScale({1, 1, 1});
    EXPECT_EQ(areaOf(kGreen), Rectf(300, 100, 400, 200));
}

TEST_F(Drawing, GeometryOfOneTextureIsOneBatch)
{
    CEGUI::GeometryBuffer& buffer = ui().renderer().createGeometryBuffer();
    CEGUI::Texture& first = ui().renderer().createTexture("first", Sizef(4, 4));
    CEGUI::Texture& second = ui().renderer().createTexture("second", Sizef(4, 4));
    for (CEGUI::Texture* texture : {&first, &first, &second, &first}) {
        buffer.setActiveTexture(texture);
        buffer.appendVertex(CEGUI::Vertex());
    }
    // Neighbours with the same texture share a batch, but the last vertex can't join the first
    // two: that would draw it before the one of the second texture.
    EXPECT_EQ(buffer.getBatchCount(), 3u);
    EXPECT_EQ(buffer.getVertexCount(), 4u);
}

TEST_F(Drawing, TheEngineGetsItsStateBack)
{
    panel({10, 10, 20, 20}, "FFFF0000");
    const plat::Matrix before = plat::matrices().combined();
    // An unlikely box, so that one left behind by the gui can't be mistaken for it.
    glScissor(1, 2, 3, 4);
    ui().renderGUI();

    std::array<GLint, 4> box{};
    glGetIntegerv(GL_SCISSOR_BOX, box.data());
    EXPECT_THAT(box, testing::ElementsAre(1, 2, 3, 4));
    EXPECT_FALSE(glIsEnabled(GL_SCISSOR_TEST));
    EXPECT_EQ(plat::matrices().combined(), before);
}

TEST_F(Drawing, AnEffectDrawsBetweenItsWindowAndTheNext)
{
    // Notes the clipping it finds, then spoils the state of GL and throws. The renderer has to
    // catch that, log it and set up its own state again before the next window.
    struct Wipe : RenderEffect {
        explicit Wipe(std::shared_ptr<PixelBox> seen) : seen(std::move(seen)) {}

        void performPostRenderFunctions() override
        {
            *seen = scissor();
            gui::system().renderer().endRendering();
            plat::gl_state().clear(0, 0, 1, 1);
            glViewport(0, 0, 1, 1);
            throw std::runtime_error("the effect failed");
        }

        std::shared_ptr<PixelBox> seen;
    };

    const auto seen = std::make_shared<PixelBox>();
    Window& window = panel({10, 20, 110, 70}, "FFFF0000");
    panel({200, 200, 250, 250}, "FF00FF00");
    window.getGeometryBuffer().setRenderEffect(new Wipe(seen));
    EXPECT_EQ(areaOf(kGreen), Rectf(200, 200, 250, 250));
    EXPECT_EQ(game.pixel(50, 50), kBlue);
    // GL counts from the bottom: the window's lower edge at 70 lies at 768 - 70 = 698 on a screen
    // 768 high.
    EXPECT_EQ(*seen, (PixelBox{10, 768 - 70, 100, 50}));
    EXPECT_THAT(takeLog(), testing::HasSubstr("runEffect() const: the effect failed\n"));

    window.getGeometryBuffer().setRenderEffect(nullptr);
    // Taking the effect away deletes it, and with it the second owner of `seen`.
    EXPECT_EQ(seen.use_count(), 1);
}

TEST_F(DrawingOnALargeScreen, TheEngineDrawsInACachedWindowAsInAPlainOne)
{
    // Draws three pictures with the engine's renderer from within a window. It refers to the
    // caller's `x`, so the pictures move without any window being told.
    struct Pictures : RenderEffect {
        Pictures(int picture, const int& x) : picture(picture), x(x) {}

        void performPostRenderFunctions() override
        {
            gui::system().renderer().endRendering();
            Lorivane::Renderer& renderer = *Lorivane::GetEngine()->GetRenderer();
            for (const int blend : {Lorivane::BLEND_NORMAL, Lorivane::BLEND_ADD_ALPHA, Lorivane::BLEND_NORMAL}) {
                const Lorivane::FRECT place(x + 10 * blend, 180, x + 10 * blend + 40, 210);
                renderer.DrawPicture({.handle = picture, .pRect = &place, .blend = blend});
            }
            // Has to come before the gui renders again, or pictures still waiting would be drawn
            // too late or in the gui's state.
            renderer.FlushDrawPicture();
            gui::system().renderer().beginRendering();
        }

        int picture;
        const int& x;
    };

    const auto isNearly = [](int a, int b) { return std::abs(a - b) <= 2; };
    const int picture = game.renderer().LoadPictureFromMem(plainPng(4, 4, 0x80FFA040));
    std::vector<plat::Image> plain;
    // The bits say who is cached: 1 the parent, 2 the window, 3 both. The round without a cache
    // has to be the first, as it records the pictures that the others are compared with.
    for (const int cached : {0, 1, 2, 3}) {
        Window& back = panel({0, 0, 500, 500}, "FF402010");
        Window& parent = panel({100, 60, 300, 260}, "80FF0000", &back);
        Window& window = panel({20, 40, 160, 300}, "8000FF00", &parent);
        panel({60, 60, 90, 90}, "FFFFFFFF", &window);
        parent.setUsingAutoRenderingSurface(cached & 1);
        window.setUsingAutoRenderingSurface(cached & 2);
        game.step();
        int x = 130;
        window.getGeometryBuffer().setRenderEffect(new Pictures(picture, x));
        game.step();
        for (int frame = 0; frame < 3; ++frame) {
            // Nothing is invalidated here, so a cache that simply showed its old content would
            // miss the pictures' move. In the last frame the parent moves as well.
            x += 10;
            if (frame == 2)
                parent.setPosition(pixels({110, 70}));
            game.step();
            if (!cached)
                plain.push_back(game.picture());
            EXPECT_TRUE(std::ranges::equal(game.picture().pixels(), plain[frame].pixels(), isNearly))
                << cached << ", frame " << frame;
        }
        destroy(back);
    }
}

TEST_F(Drawing, AnEffectMayDestroyAnyWindow)
{
    struct End : RenderEffect {
        explicit End(Window& window) : window(&window) {}

        void performPostRenderFunctions() override
        {
            // The victim may be the window that owns this effect, or its parent, and then the
            // effect is deleted during the call. So the pointer is moved to a local variable
            // first, and no member is touched afterwards. Where the effect lives on, the null
            // keeps it from destroying the window twice.
            if (Window* victim = std::exchange(window, nullptr))
                CEGUI::WindowManager::getSingleton().destroyWindow(victim);
        }

        Window* window;
    };

    for (const bool cached : {false, true})
        for (const int victim : {0, 1, 2, 3}) {
            SCOPED_TRACE(victim);
            Window& parent = panel({0, 0, 400, 400}, "FFFF0000");
            Window& sibling = panel({0, 0, 100, 100}, "FFFF0000", &parent);
            Window& window = panel({100, 100, 200, 200}, "FFFF0000", &parent);
            Window* windows[] = {&parent, &sibling, &window, &panel({0, 0, 50, 50}, "FF00FF00", &window)};
            for (Window* each : windows)
                each->setUsingAutoRenderingSurface(cached);
            window.getGeometryBuffer().setRenderEffect(new End(*windows[victim]));
            game.step();
            EXPECT_FALSE(isWindow(windows[victim]));
            // The green panel lies in the window with the effect, so it outlives only the loss of
            // the sibling, number 1. Otherwise it goes with its parents or is the victim itself.
            EXPECT_EQ(areaOf(kGreen), victim == 1 ? Rectf(100, 100, 150, 150) : kNowhere);
            // Number 0 is the parent, which is gone already.
            if (victim)
                destroy(parent);
            game.step();
        }
}

TEST_F(Drawing, GatheringSavesCallsButDoesNotShow)
{
    // Ending and beginning the rendering forces out what has been gathered, so with this on every
    // window nothing can be gathered across windows.
    struct Pause : RenderEffect {
        void performPostRenderFunctions() override
        {
            gui::system().renderer().endRendering();
            gui::system().renderer().beginRendering();
        }
    };

    base::seedRandom(7);
    std::vector<Window*> windows = {sheet};
    for (int number = 0; number < 80; ++number) {
        const Vector2f at(base::randomUnit() * 500, base::randomUnit() * 500);
        const Rectf area(at, Sizef(20 + base::randomBelow(200), 20 + base::randomBelow(80)));
        // Two windows in three go straight onto the sheet, the others into any window made so far,
        // so that some are nested deeply.
        Window* parent = windows[base::randomBelow(3) ? 0 : base::randomBelow(windows.size())];
        Window& window = base::randomBelow(2) ? panel(area, "A0FF4020", parent) : add("Button", area, parent);
        window.setText("text " + CEGUI::PropertyHelper<int>::toString(number));
        // Of the 80 windows, 7, 27, 47 and 67 are cached, 7 and 47 of them also turned, and 9, 29,
        // 49 and 69 are scaled.
        if (number % 20 == 7)
            window.setUsingAutoRenderingSurface(true);
        if (number % 20 == 7 && number % 40 == 7)
            window.setProperty("ZRotation", "30");
        if (number % 20 == 9)
            of(window).setScale({0.7f, 1.3f, 1});
        windows.push_back(&window);
    }
    const auto callsOfAFrame = [&] {
        // The first frame takes up pending changes, so that only a settled one is counted.
        game.step();
        const uint64_t before = plat::gl_state().counters().draw_calls;
        game.step();
        return plat::gl_state().counters().draw_calls - before;
    };
    const uint64_t calls = callsOfAFrame();
    const plat::Image gathered = game.picture();
    for (Window* window : windows)
        window->getGeometryBuffer().setRenderEffect(new Pause);
    EXPECT_GT(callsOfAFrame(), calls * 3 / 2);
    EXPECT_TRUE(game.picture() == gathered);
}

TEST_F(Drawing, AFaultyLookSpoilsOnlyItsOwnWindow)
{
    Window& faulty = add("Button", {0, 0, 50, 50});
    // The look of the button still refers to the property, so drawing it fails and the name turns
    // up in the log. The panel after it has to appear all the same.
    faulty.removeProperty("Whole");
    panel({100, 100, 150, 150}, "FF00FF00");
    EXPECT_EQ(areaOf(kGreen), Rectf(100, 100, 150, 150));
    EXPECT_THAT(takeLog(), testing::HasSubstr("Whole"));

    ui().context().markAsDirty();
    game.step();
}

TEST_F(Drawing, AnIdleFrameRebuildsNothing)
{
    Window& parent = panel({0, 0, 300, 300}, "FFFF0000");
    add("Button", {10, 10, 90, 40}, &parent).setText("OK");
    add("Editbox", {10, 50, 90, 80}, &parent).setText("name");
    tap(20, 20);
    // A reference to a counter that goes on counting. It is taken after the tap, so the drawing
    // before it doesn't matter.
    const int& rebuilt = count(CEGUI::GlobalEventSet::getSingleton(), "Window/RenderingStarted");
    const uint64_t uploads = plat::gl_state().counters().texture_writes;

    game.step(5);
    ui().injectTimePulse(0.02f);
    EXPECT_FALSE(ui().context().isDirty());
    EXPECT_EQ(rebuilt, 0);
    EXPECT_EQ(plat::gl_state().counters().texture_writes, uploads);

    // Shows that the counter works at all, since the checks above would also pass if the event
    // never came.
    parent.invalidate();
    game.step();
    EXPECT_EQ(rebuilt, 1);
}

TEST_F(Drawing, ThePictureIsTheSameAfterALostContext)
{
    panel({10, 10, 200, 60}, "FFFF0000").setText(fromUtf8("登录 12"));
    Window& cached = panel({10, 100, 200, 160}, "FF00FF00");
    cached.setText("cached");
    cached.setUsingAutoRenderingSurface(true);
    game.step();
    const plat::Image before = game.picture();

    // Takes the glyphs and the cached window's surface along with the other textures, so both have
    // to be made anew for the pictures to match.
    game.loseContext();
    ui().reloadTextures();
    game.step();
    EXPECT_TRUE(game.picture() == before);
    // Two empty pictures would be equal too.
    EXPECT_NE(areaOf(kGreen), kNowhere);
}

} // namespace
} // namespace test
