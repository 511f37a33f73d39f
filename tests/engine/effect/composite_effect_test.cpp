/*
 * Checks effects made of clips, the key tables that move and tint those clips, and the bindings
 * that tie an effect to a figure's action. Most tests write a small composite file into the
 * fixture's storage, load it as the current effect, step the engine and read a pixel or the diary.
 * Composites run at 10 frames a second and the engine steps 50 ms, so one effect frame takes two
 * steps. The damage tests feed broken copies of sample files to the same loaders.
 */
#include "engine/effect/composite_effect.h"
#include "engine/effect/sebind.h"
#include "engine/io/resource_document.h"
#include "engine/world/iworld.h"
#include "tests/engine/effect/effect_fixture.h"
#include "tests/support/damage.h"

using namespace Lorivane;
using test::sameColour;

namespace {

class CompositeEffects : public test::EffectTest {
protected:
    CompositeEffects()
    {
        // The fixture stores no texture called "gone", so that square has a particle file but
        // can't finish loading.
        for (const char* color : {"red", "green", "white", "gone"})
            writeSquare(color, color);
    }

    static std::string square(const std::string& color, const std::string& attributes = "",
                              const std::string& keys = "")
    {
        return "<clip res_file='particle/psl/" + color + "' vertex_color='4278190081' " + attributes + ">" + keys +
               "</clip>";
    }

    // The cast is unchecked, so use it only after loading a "geffect/" path. child() throws if
    // there is no such clip.
    GEffect& composite() { return static_cast<GEffect&>(*effect); }
    Effect& child(size_t index = 0) { return *composite().clips().at(index).effect(); }
};

// An empty table gives the caller's default. Insert() returns the place of the new key, and an
// equal frame goes behind the one already there, so frame 10 holds 30 and then 50. Frame 4 runs
// towards the first of them, 10 + 20 * 2 / 8 = 15, and frame 15 leaves from the second, halfway
// from 50 to 70. Outside the keys the end values hold.
TEST(KeyTables, InterpolateBetweenSortedKeys)
{
    CAlphaKeyTable keys;
    EXPECT_EQ(keys.at(3, 1), 1);
    EXPECT_EQ(keys.Insert(10, 30), 0);
    EXPECT_EQ(keys.Insert(2, 10), 0);
    EXPECT_EQ(keys.Insert(10, 50), 2);
    keys.Insert(20, 70);
    for (const auto& [frame, value] : {std::pair{0, 10}, {4, 15}, {10, 50}, {15, 60}, {99, 70}})
        EXPECT_EQ(keys.at(frame), value) << frame;

    float value = 0;
    EXPECT_EQ(keys.find(10, value), 1);
    EXPECT_EQ(keys.find(11, value), -1);
    // There are four keys with the indices 0 to 3, so 4 is one past the end.
    EXPECT_FALSE(keys.Remove(4));
}

TEST_F(CompositeEffects, ClipsShowInTheirWindowsAndLayers)
{
    writeComposite("a", "total_frames='8' divide_layer='2'",
                   square("green", "layer='12' start_frame='2' end_frame='3'") + square("red", "layer='-3'"));
    ASSERT_EQ(load(L"geffect/a"), Readiness::Ready);
    EXPECT_EQ(effect->GetPlayOnceTime(), 800);
    std::string seen;
    for (int i = 0; i < 18; ++i) {
        step();
        const uint32_t color = pixel(100, 100);
        seen += color == Red ? 'r' : color == Green ? 'g' : '.';
    }
    // With character i read as i * 50 ms, green holds from 200 to 400 ms, which is frames 2 to 3
    // with the last one shown in full, and red is back until the effect's 800 ms are over.
    EXPECT_EQ(seen, "rrrrgggggrrrrrrrr.");
    EXPECT_EQ(diary.told, "end stop ");

    load(L"geffect/a");
    // RenderBack() draws the layers behind the divide. Both checks fall inside green's window, so
    // it is the layer and not the time that hides green until the divide moves from 2 to 10.
    app.draw = [&] { effect->RenderBack(nullptr); };
    advance(300);
    EXPECT_EQ(pixel(100, 100), Red);
    composite().SetDivideLayer(10);
    step();
    EXPECT_EQ(pixel(100, 100), Green);
}

TEST_F(CompositeEffects, KeysPlaceAndTintAClip)
{
    // The alpha keys stand in the wrong order on purpose of the check below: at frame 5 they must
    // still give 0.5, halfway from 1 to 0.
    writeComposite("a", "total_frames='20'", square("white", "rel_x='10'", R"(
        <pos_keys><k frame='0'/><!-- half way at frame 5 --><k frame='10' x='40'/></pos_keys>
        <scale_keys><k x='2' y='3'/></scale_keys>
        <rotation_keys><k z='0.5'/></rotation_keys>
        <color_keys><k b='1' g='0.5' a='1'/></color_keys>
        <alpha_keys><k frame='10'/><k frame='0' a='1'/></alpha_keys>)"));
    load(L"geffect/a");
    step();
    // The key's b of 1 comes out in the lowest byte and its g of 0.5 in the next, as 7F.
    EXPECT_TRUE(sameColour(pixel(124, 100), 0xFF007FFF, 1));

    effect->SetScale(2);
    effect->SetRotationRadian(std::numbers::pi_v<float> / 2);
    effect->SetTransparent(0.5f);
    advance(500);
    // The keyed way is scaled twice, and the clip's own location once.
    EXPECT_LT(distance(child().fineOffset() + child().GetLocation(), {100, 100 + (20 * 2 + 10) * 2}), 0.01f);
    // The effect's values join the clip's: scale 2 * (2, 3), rotation 0.5 + 1.5708, and alpha 0.5
    // * 0.5.
    EXPECT_EQ(child().GetScale(), FPOINT(4, 6));
    EXPECT_NEAR(child().GetRotationRadian(), 2.0708, 0.001);
    EXPECT_NEAR(child().GetColorate().w, 0.25, 0.01);
}

// The inner effect lasts 200 ms and plays once, so it is gone at 500 ms of the outer 600. The
// frame that tells the end must already show it again, and a loop tells no "stop".
TEST_F(CompositeEffects, ALoopStartsItsClipsAgain)
{
    writeComposite("inner", "total_frames='2'", square("red"));
    writeComposite("a", "total_frames='6'", "<clip res_file='geffect/inner' play_mode='1' loop_num='1'/>");
    load(L"geffect/a", true);
    advance(500);
    EXPECT_EQ(pixel(100, 100), Black);
    stepUntil([&] { return !diary.told.empty(); });
    EXPECT_EQ(diary.told, "end ");
    EXPECT_EQ(pixel(100, 100), Red);
}

// The window runs from 500 to 700 ms, and steps of 33 ms pass from 495 to 528 without touching its
// start. The multiples inside are 528, 561, 594, 627, 660 and 693, hence six frames.
TEST_F(CompositeEffects, ALaterClipShowsInEveryPassThoughNoFrameHitsItsStart)
{
    writeComposite("a", "total_frames='9'", square("red", "start_frame='5' end_frame='6'"));
    load(L"geffect/a", true);
    frameTime = 33;
    for (int pass = 0; pass < 3; ++pass) {
        int shown = 0;
        // The step comes after the pixel is read, so the frame that tells the end is counted in
        // the next pass.
        for (diary.told.clear(); diary.told.empty(); step())
            shown += pixel(100, 100) == Red;
        EXPECT_EQ(shown, 6) << pass;
    }
}

TEST_F(CompositeEffects, OnTheScreenTheyShowHoweverLittleOfTheMapDoes)
{
    writeComposite("a", "total_frames='9'", square("red"));
    load(L"geffect/a");
    effect->SetScreenCrood(true);
    effect->SetLocation({900, 600});
    // The update moves into the draw callback, so that it directly follows the small viewport set
    // there and no other viewport comes between.
    app.tick = [](int, int) {};
    app.draw = [&] {
        particles().OnViewportUpdate({0, 0, 240, 160});
        effect->Update(50);
        effect->Render(nullptr);
    };
    step(2);
    EXPECT_EQ(pixel(900, 600), Red);
}

TEST_F(CompositeEffects, OnAZoomedMapTheyShowAllOverTheScreen)
{
    engine().GetWorld()->SetScale(2);
    writeComposite("a", "total_frames='9'", square("red"));
    for (const bool onScreen : {false, true}) {
        load(L"geffect/a");
        effect->SetScaleType(QZEST_ALLSCALE);
        effect->SetScreenCrood(onScreen);
        const CRECT view = engine().GetViewport();
        // At a zoom of 2 a map offset of (450, 300) from the view's corner lands on the pixel
        // (900, 600).
        effect->SetLocation(onScreen ? CPOINT(900, 600) : CPOINT(view.left + 450, view.top + 300));
        step(2);
        EXPECT_EQ(pixel(900, 600), Red) << onScreen;
    }
}

TEST_F(CompositeEffects, ARateThatIsNotPositiveIsNotTaken)
{
    // 1e-300 is above zero but below what a float can hold. All three fall back to the same rate:
    // 16 frames in 2000 ms are 8 a second.
    for (const std::string rate : {"0", "-5", "1e-300"}) {
        storage.write("/effect/geffect/a.efct.lmx", "<effect total_frames='16' fps='" + rate + "'/>");
        load(L"geffect/a");
        EXPECT_EQ(effect->GetPlayOnceTime(), 2000) << rate;
    }
}

TEST_F(CompositeEffects, StartWhenAnyClipHasLoaded)
{
    writeComposite("none", "total_frames='99'", square("gone"));
    EXPECT_EQ(load(L"geffect/none", true, true), Readiness::Loading);
    finishReads();
    EXPECT_EQ(diary.told, "failed ");
    EXPECT_EQ(effect->GetPlayState(), QZEPS_NOT_LOADED);

    writeComposite("some", "total_frames='99'", square("gone") + square("red"));
    EXPECT_EQ(load(L"geffect/some", true, true), Readiness::Loading);
    // Asking again during the load must not make the diary hear "loaded" twice.
    EXPECT_EQ(effect->AssureResource(true), Readiness::Loading);
    finishReads();
    step();
    EXPECT_EQ(diary.told, "loaded ");
    EXPECT_EQ(pixel(100, 100), Red);

    writeComposite("known", "total_frames='99'", "<clip res_file='ani/none'/>" + square("red"));
    // The first round still has to find out that ani/none is missing. The second knows, and is
    // ready at once with the red clip alone.
    for (const Readiness readiness : {Readiness::Loading, Readiness::Ready}) {
        EXPECT_EQ(load(L"geffect/known", true, true), readiness);
        finishReads();
        step();
        EXPECT_EQ(pixel(100, 100), Red);
    }
}

TEST_F(CompositeEffects, WhatIsWrongWithAFileIsTold)
{
    storage.write("/effect/geffect/text.efct.lmx", "not a document");
    writeComposite("a", "", "<clip/><clip res_file='/sound/a.ogg'/><note/>" + square("red"));
    storage.write("/effect/geffect/a.audio.xml", "<effect>" + square("green") + "</effect>");

    GEffect loaded(&engine());
    EXPECT_EQ(loaded.LoadEffect(L"geffect/gone"), GEffect::FileUnreadable);
    EXPECT_EQ(loaded.LoadEffect(L"geffect/text"), GEffect::FileDamaged);
    // The results are flags that add up, and loading goes on past a bad clip: two clips still
    // stand at the end.
    EXPECT_EQ(loaded.LoadEffect(L"geffect/a"), GEffect::ClipWithoutFile | GEffect::ClipEffectMissing);
    EXPECT_EQ(loaded.clips().size(), 2u);
    for (const wchar_t* path : {L"", L"geffect/gone", L"geffect/text", L"particle/psl/nothing", L"/sound/a.ogg"})
        EXPECT_EQ(effects().CreateEffect(path, false), nullptr) << path;
}

TEST_F(CompositeEffects, NestingEnds)
{
    writeComposite("self", "total_frames='9'",
                   "<clip res_file='geffect/self'/><clip res_file='geffect/self'/>" + square("red"));
    load(L"geffect/self");
    step();
    EXPECT_EQ(pixel(100, 100), Red);

    // Each file holds a red square and four times the next file. Four full levels make 1 + 4 + 16
    // + 64 = 85 squares and five make 341, so fewer than 300 means that the nesting is cut off
    // long before the fortieth file.
    for (int depth = 0; depth < 40; ++depth) {
        const std::string next = "<clip res_file='geffect/" + std::to_string(depth + 1) + "'/>";
        writeComposite(std::to_string(depth), "", next + next + next + next + square("red"));
    }
    load(L"geffect/0");
    EXPECT_LT(particles().GetParticleSystemCount(), 300);
}

TEST_F(CompositeEffects, NoDamageToTheSampleDoesHarm)
{
    const std::string path = "/effect/geffect/burst.efct.lmx";
    const std::string sound = storage.read(path);
    int played = 0;
    test::forEachDamaged(base::bytesOf(sound),
                         [&](base::ByteView damaged) {
                             XMLIO::CFileReader reader;
                             // A copy that no longer parses is skipped. One that does must load
                             // and take any step, from 0 to the largest unsigned value.
                             if (reader.OpenData(damaged.data(), damaged.size()) != 0)
                                 return;
                             GEffect burst(&engine());
                             burst.LoadEffect(reader.GetRootNode(), LoadEditorData);
                             played += burst.AssureResource(false) == Readiness::Ready;
                             for (const unsigned delta : {0u, 50u, 1000u, ~0u})
                                 burst.Update(delta);
                         },
                         {.places = 1200});
    // Guards the test itself: if nearly all copies failed to load, the updates would have proved
    // little.
    EXPECT_GT(played, 100);
}

TEST_F(CompositeEffects, AnEditorGetsItsCurvesAndMayTakeOver)
{
    const ResourceDocument burst(engine(), L"/effect/geffect/burst.efct.lmx");
    EffectClip clip;
    ASSERT_EQ(clip.Load(burst.root().GetChildAt(1), &engine(), LoadEditorData), EffectClip::Loaded);
    EXPECT_EQ(clip.GetKeyCount(EffectClip::ColorKey), 2);
    EXPECT_EQ(clip.GetToolsKeyPoints(EffectClip::PosKey).at(0).points[1], FPOINT(0, -40));
    EXPECT_EQ(clip.GetToolsSamplePoints(EffectClip::PosKey).at(0).scalar, 0.25f);

    struct Editor : IEffectClipControl {
        // The comma assigns the position first and then returns true, which tells the clip to use
        // it in place of its keys.
        bool overridePosition(FPOINT& position) override { return position = {7, 8}, true; }
    } editor;
    clip.SetControl(&editor);
    clip.Update(5, 0, {});
    EXPECT_EQ(clip.effect()->fineOffset(), FPOINT(7, 8));
}

TEST_F(CompositeEffects, ABindingSteersByDirectionAndAction)
{
    // Needs no base class, as Update() takes any type with these members. The empty current action
    // makes the binding use the default one, attack1.
    struct Figure {
        std::wstring GetCurActionName() const { return {}; }
        std::wstring GetDefaultAction() const { return L"attack1"; }
        QZDIRECTION GetDirection() const { return facing; }
        int GetCurrentFrame() const { return 2; }
        CPOINT GetLocation() const { return {300, 300}; }
        QZDIRECTION facing = QZDIR_LEFT;
    } figure;
    SebindManager& bindings = effects().sebindManager();
    auto hand = bindings.GetSebind(L"/effect/bind/hand.xml");
    ASSERT_TRUE(hand);
    EXPECT_FALSE(bindings.GetSebind(L"/effect/bind/gone.xml"));

    load(L"particle/psl/red");
    effect->SetLocation({});
    EXPECT_EQ(hand->Update(&figure, effect.get(), 0), 1);
    step();
    EXPECT_EQ(pixel(280, 260), Red);
    figure.facing = QZDIR_TOP;
    EXPECT_EQ(hand->Update(&figure, effect.get(), 0), 0);

    bindings.ClearUnuseSebind();
    EXPECT_EQ(bindings.GetSebind(L"/effect/bind/hand.xml"), hand);
    // The temporary that exchange() returns dies with this statement, so nobody outside the
    // manager holds the binding when it is cleared again.
    const XWeakRef<Sebind> unheld = std::exchange(hand, nullptr);
    bindings.ClearUnuseSebind();
    EXPECT_TRUE(unheld.expired());
}

TEST_F(CompositeEffects, ABindingStartsItsEffectOnceInEachRoundOfTheAction)
{
    XMLIO::CFileReader reader;
    const std::string file = "<b><d value='2'><wave start_frame='2' end_frame='6'/></d></b>";
    ASSERT_EQ(reader.OpenData(file.data(), file.size()), 0);
    Sebind hand;
    hand.Load(reader.GetRootNode(), 0);
    load(L"particle/psl/red");
    std::string starts;
    // The window is 2 to 6, and a frame lower than the last begins a new round. So 3 starts the
    // effect and 4 and 6 do not; after 0 the first 2 does; 8 lies outside, and the fall from 8 to
    // 4 starts it once more.
    for (const int frame : {0, 1, 3, 4, 6, 0, 2, 2, 5, 1, 8, 4}) { // no action shows each of its frames
        // Stopped before each update, so that a playing effect can only have been started by that
        // update.
        effect->Stop();
        hand.Update(QZDIR_RIGHT, L"wave", frame, {}, effect.get(), 0);
        if (effect->GetPlayState() == QZEPS_PLAYING)
            starts += std::to_string(frame);
    }
    EXPECT_EQ(starts, "324");
}

TEST_F(CompositeEffects, NoDamageToABindingDoesHarm)
{
    load(L"particle/psl/red", true);
    int steered = 0;
    test::forEachDamaged(base::bytesOf(storage.read("/effect/bind/hand.xml")), [&](base::ByteView damaged) {
        XMLIO::CFileReader reader;
        Sebind hand;
        if (reader.OpenData(damaged.data(), damaged.size()) == 0)
            hand.Load(reader.GetRootNode(), 0);
        // Runs even if the copy did not parse: an empty binding must cope with an update too.
        for (const float frame : {0, 2})
            steered += hand.Update(QZDIR_LEFT, L"attack1", frame, {}, effect.get(), 50);
        EXPECT_TRUE(std::isfinite(effect->fineOffset().x + effect->fineOffset().y));
    });
    EXPECT_GT(steered, 100);
}

TEST_F(CompositeEffects, AHeadingGivesTheNearestDirection)
{
    GEffect turned(&engine());
    for (int degrees = 0; degrees < 360; ++degrees) {
        // Zero degrees points up, as y grows downwards, and the angle turns clockwise. Each
        // direction owns 45 degrees around its middle: 22 gives 44 / 45 = 0, 23 gives 1, and 338
        // gives 8, which wraps to 0.
        turned.SetDirection(FPOINT(QZSIN(degrees), -QZCOS(degrees)));
        EXPECT_EQ(turned.GetDirection(), (degrees + 22) / 45 % 8) << degrees;
    }
}

} // namespace
