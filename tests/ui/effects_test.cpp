/*
 * Checks what is drawn over or after a window: animated effects, pictures and free drawings, from
 * C++ and from scripts. Most tests compare single pixels after a step, since a change shows in the
 * next drawn frame. Others follow the references and handlers, which must end with the effect, its
 * window or its owner. Loading has to be finished with finishReads() before the time of an effect
 * is counted.
 */
#include "tests/ui/ui_fixture.h"
#include "ui/effects/overlay.h"
#include "ui/effects/ui_effects.h"

namespace {

using Lorivane::CPOINT;
using test::evaluate;

constexpr int kFlash = 10204;
// Length of one run. Tests wait for multiples of it to be sure that a run is over.
constexpr int kFlashMs = 640;
// Opaque, with red and blue both zero, so it reads the same in either byte order of the two.
constexpr uint32_t kGreen = 0xFF00FF00;

class Effects : public test::Player {
protected:
    void SetUp() override
    {
        playOnEmptyScreen();
        // With the size from add() the pane covers x 100 to 199 and y 100 to 159, and its centre
        // is (150, 130). The pixels and places in the tests follow from this.
        pane = &add("DefaultWindow", "pane", 100, 100);
    }

    static gui::Window& add(const char* type, const char* name, float x, float y)
    {
        gui::Window& window = ui::createWindow({type}, name);
        manager().AddWndToRootWindow(&window);
        window.setArea({0, x}, {0, y}, {0, 100}, {0, 60});
        return window;
    }

    gui::Window* pane = nullptr;
};

TEST_F(Effects, AnEffectIsDrawnOverItsWindowFollowsItAndGoesWithIt)
{
    // Still empty here. Once the pane has moved to (300, 200), this is its centre.
    const uint32_t bare = pixel(350, 230);
    const ui::EffectRef centred = ui::playEffect(*pane, kFlash, {.loops = true});
    const ui::EffectRef offset = ui::playEffect(*pane, kFlash, {.loops = true, .offset = {5, 7}});
    EXPECT_EQ(centred->GetLocation(), CPOINT(150, 130));
    finishReads();
    advance(2 * kFlashMs + 100);
    pane->setPosition(gui::pixels({300, 200}));
    step();
    // An offset counts from the window's corner, so 300 + 5 and 200 + 7. Without one the effect
    // sits on the centre.
    EXPECT_EQ(offset->GetLocation(), CPOINT(305, 207));
    EXPECT_NE(pixel(350, 230), bare);

    pane->setAlpha(0.04f);
    step();
    EXPECT_EQ(pixel(350, 230), bare);

    ui::removeEffect(offset.get());
    // The reference empties itself when the effect goes, whether by removal or with its window as
    // below.
    EXPECT_FALSE(offset);
    EXPECT_EQ(manager().GetWndByEffect(centred.get()), pane);
    ui::destroyWindow(pane);
    EXPECT_FALSE(centred);
    step(2);
}

TEST_F(Effects, TheEndIsToldOnceAlsoWhenTheEffectCannotBeLoaded)
{
    allowError("missing");
    for (const wchar_t* path : {L"animation/ui/chat_flash", L"animation/missing"}) {
        int ends = 0;
        const ui::EffectRef effect = ui::playEffect(*pane, path, {.onEnd = [&] { ++ends; }});
        finishReads();
        // Long enough for three runs, yet the end may be told once. A path that cannot be loaded
        // has to tell it as well, or its caller would wait for ever.
        advance(3 * kFlashMs);
        EXPECT_EQ(ends, 1);
        EXPECT_FALSE(effect || manager().IsWindowHaveEffect(pane));
    }
    EXPECT_EQ(manager().AddUIEffect(pane, L""), nullptr);
}

TEST_F(Effects, TheEngineDrawsAtTheWindowsDepthAndIsClippedOnDemand)
{
    const base::Bytes png = test::plainPng(4, 4, kGreen);
    const int picture = renderer().LoadPictureFromMem(png);
    base::Life owner;
    // The picture reaches far beyond the pane, so (60, 60) shows that it is not clipped. The panel
    // added later lies above the pane and must cover it at (300, 280).
    ui::Overlay::Item& drawing = ui::drawAfter(*pane, owner, [&] {
        renderer().DrawPicture(picture, {50, 50, 400, 400});
    });
    add("TaharezLook/Panel", "above", 250, 250);
    step();
    EXPECT_EQ(pixel(60, 60), kGreen);
    EXPECT_NE(pixel(300, 280), kGreen);

    // Now the pane's edge at x 100 cuts it: 100 is green and 99 is not.
    drawing.clips = true;
    step();
    EXPECT_EQ(pixel(100, 100), kGreen);
    EXPECT_NE(pixel(99, 100), kGreen);
    pane->setAlpha(0); // as beside a modal window
    step();
    EXPECT_NE(pixel(100, 100), kGreen);
    pane->setAlpha(1);
    step();
    EXPECT_EQ(pixel(100, 100), kGreen);
    owner.endLife();
    step();
    EXPECT_NE(pixel(100, 100), kGreen);

    manager().AddUIImage(*pane, picture);
    step();
    // The last pixel inside the pane, so the small picture has been stretched over the whole
    // window.
    EXPECT_EQ(pixel(199, 159), kGreen);
    manager().ClearUIImage(*pane);
    step();
    EXPECT_NE(pixel(199, 159), kGreen);
}

TEST_F(Effects, ShowAndGoAtOnceInACachedWindow)
{
    // A cached window is painted again only when it is marked as changed, so adding or clearing a
    // picture has to mark it.
    pane->setUsingAutoRenderingSurface(true);
    const int picture = renderer().LoadPictureFromMem(test::plainPng(4, 4, kGreen));
    for (int time = 0; time < 2; ++time) {
        // Lets the cache settle. In the second round it also shows that the clearing was drawn.
        step(3);
        EXPECT_NE(pixel(199, 159), kGreen);
        manager().AddUIImage(*pane, picture);
        step();
        EXPECT_EQ(pixel(199, 159), kGreen);
        manager().ClearUIImage(*pane);
    }
}

TEST_F(Effects, ScriptsPlayEffectsAndDrawAfterWindows)
{
    ASSERT_EQ(evaluate(R"((function()
        local window = GetGameUIManager():GetRootWindow()
        ends = 0
        GetGameUIManager():AddUIEffect(window:getChild("pane"), "animation/ui/chat_flash", false)
            :AddNotify(LuaEffectNotify(function() ends = ends + 1 end))
        window:getGeometryBuffer():setRenderEffect(LuaQZRenderEffect:new(7, function(value) drawn = value end))
        collectgarbage()
        return true
    end)())"),
              "true");
    finishReads();
    // Two run lengths for an effect that does not loop: its end is counted once, although the
    // script kept no variable for it and collected its garbage.
    advance(2 * kFlashMs);
    EXPECT_EQ(evaluate("ends, drawn"), "1, 7");
}

TEST_F(Effects, AScriptDrawsAPictureAndTakesItOff)
{
    const base::Bytes png = test::plainPng(4, 4, kGreen);
    const std::string picture = std::to_string(renderer().LoadPictureFromMem(png));
    evaluate(R"((function()
        local picture = Lorivane.DrawPictureParam()
        picture.handle, picture.pRect = )" +
             picture + R"(, Lorivane.FRECT(100, 100, 150, 160)
        geometry = GetGameUIManager():GetRootWindow():getChild("pane"):getGeometryBuffer()
        geometry:setRenderEffect(LuaQZRenderEffect:new(0, function()
            Lorivane.GetEngine():GetRenderer():DrawPicture(picture)
            picture.pRect.right = 200
        end))
    end)())");
    // The first frame draws up to x 150, then the function widens the rectangle to 200. So (190,
    // 130) turns green in the next frame, which shows that the function runs anew for it.
    step();
    EXPECT_EQ(pixel(120, 130), kGreen);
    step();
    EXPECT_EQ(pixel(190, 130), kGreen);
    // The script still holds the drawing after it was taken off, and putting it back must raise an
    // error rather than use a dead object.
    EXPECT_THAT(evaluate(R"((function()
        local drawing = geometry:getRenderEffect()
        geometry:setRenderEffect(nil)
        return pcall(geometry.setRenderEffect, geometry, drawing)
    end)())"),
                testing::AllOf(testing::StartsWith("false"), testing::HasSubstr("is gone")));
    step();
    EXPECT_NE(pixel(120, 130), kGreen);
}

TEST_F(Effects, AScriptMayForgetItsDrawingAndGiveItToSeveralWindows)
{
    add("DefaultWindow", "other", 300, 100);
    ui::playEffect(add("DefaultWindow", "decorated", 500, 100), kFlash, {.loops = true});
    // The loop makes a drawing in both ways a script can, by calling the class and by new. The
    // second replaces the first on both windows. Handing over an effect that belongs to a third
    // window is refused.
    ASSERT_EQ(evaluate(R"((function()
        local function buffer(name) return GetGameUIManager():GetRootWindow():getChild(name):getGeometryBuffer() end
        drawn = 0
        for _, make in ipairs { LuaQZRenderEffect, function(...) return LuaQZRenderEffect:new(...) end } do
            local drawing = make(1, function(value) drawn = drawn + value end)
            buffer("pane"):setRenderEffect(drawing)
            buffer("other"):setRenderEffect(drawing)
        end
        collectgarbage()
        return pcall(buffer("other").setRenderEffect, buffer("other"), buffer("decorated"):getRenderEffect())
    end)())"),
              "false, catch C++ exception: this effect belongs to another window");
    evaluate("collectgarbage()");
    step();
    // One drawing in two windows adds 2 a frame; a first one left in place would make it 4.
    // Without the pane two more frames add 1 each.
    EXPECT_EQ(evaluate("drawn"), "2");
    ui::destroyWindow(pane);
    step(2);
    EXPECT_EQ(evaluate("drawn"), "4");
}

TEST_F(Effects, NewItemsAreOfferedOneAtATimeUntilTheyAreEnded)
{
    std::wstring calls;
    bool isBusy = false;
    ui::hooks().isPlayingNewItem.replace([&] { return isBusy; });
    // Stands in for the dialog: it notes the name and stays busy until the loop below sets it
    // free.
    ui::hooks().playNewItem.replace([&](const ui::NewObjectEffectInf& gain) { calls += gain.name, isBusy = true; });
    ui::hooks().closeNewItemDialog.replace([&] { calls += L"."; });

    manager().AddNewItemAndSkillEffect(1001, 2, 0, L"item", 0);
    manager().AddNewItemAndSkillEffect(0, 0, 0, L"skill", 7);
    // The pair of zeros ends nothing, so the item is offered again. Ending 1001 brings the skill,
    // and ending 7 empties the queue, which closes the dialog and adds the full stop.
    for (const auto& [item, skill] : {std::pair(0, 0), {1001, 0}, {0, 7}}) {
        manager().EndNewItemAndSkillEffect(item, skill);
        isBusy = false;
        manager().CheckNewItemAndSkillEffect();
    }
    EXPECT_EQ(calls, L"itemitemskill.");
}

} // namespace
