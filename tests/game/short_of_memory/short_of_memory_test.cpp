/*
 * Plays the game while large allocations are refused, and checks that what didn't fit comes later,
 * and whole. Most tests make something too big for the limit, ask for it in a block that holds a
 * ScarceMemory, and look again when the block has ended and some time has been played. Where the
 * number of granted pieces grows in a loop, the first refusal moves to a later allocation each
 * round, until a round passes without one.
 */
#include "app/entry.h"
#include "app/script/calls.h"
#include "app/session/login_manager.h"
#include "config/item.h"
#include "engine/render/renderer.h"
#include "engine/world/iworld.h"
#include "game/activities/zone/zone_record.h"
#include "game/role/bag/bag_dialog.h"
#include "game/scene/objects/characters/character_pictures.h"
#include "platform/gl/draw_runs.h"
#include "protocol/battle.h"
#include "protocol/instancezone.h"
#include "samples/server/game/roles.h"
#include "tests/game/scene/on_map.h"
#include "tests/game/short_of_memory/scarce_memory.h"
#include "ui/login/platform_dialogs.h"

namespace {

using namespace testing;
using namespace test;

constexpr size_t kLarge = 100'000;

class ShortOfMemory : public OnMap {
protected:
    ShortOfMemory()
    {
        for (const char* words : {"bad_alloc", "could not be loaded", "lacks", "Invalid image data", "bag/init.lua"})
            allowError(words);
    }

    /// Now it takes a large piece to read it.
    void fatten(const std::string& name) const
    {
        const std::string layout = "/ui/layouts/" + name + ".layout";
        std::string text = storage.read(layout);
        // The value alone has kLarge characters, so a string that holds it is refused under
        // ScarceMemory(kLarge). It goes in before the last closing tag, which puts it inside the
        // root window. A layout without that tag would make insert throw, as rfind then returns
        // npos.
        text.insert(text.rfind("</Window>"), "<UserString name='fat' value='" + std::string(kLarge, 'x') + "'/>");
        storage.write(layout, text);
    }
};

TEST_F(ShortOfMemory, WindowsThatDidNotFitComeByThemselvesAndDialogsWhenAskedFor)
{
    fatten("hudbutton");
    fatten("mainpackdlg1");
    enterWorld();
    // Once more, with less memory.
    RunScriptString("require 'hud.hud'.DestroyDialog()");
    CMainPackDlg::GetSingleton()->DestroyDialog();
    {
        const ScarceMemory scarce(kLarge);
        manager().OnGameStart();
        playFor(1000);
        EXPECT_FALSE(shows("Hud/bag/button"));
    }
    // Nothing asks for the button again: it has to come by itself in this time. The bag is
    // different, as it opens on the tap below.
    playFor(6000);
    savePicture("after_a_shortage");
    tapOn("Hud/bag/button");
    EXPECT_TRUE(CMainPackDlg::GetSingleton()->IsVisible());
    EXPECT_TRUE(shows("MainPackDlg/money"));
}

TEST_F(ShortOfMemory, TheRestOfTheWorldComesOnceAndNotOverABattle)
{
    for (const char* words : {"cannot be loaded", "attempt to index"})
        allowError(words);
    fatten("tasktracing");
    fatten("chatoutsimple");
    play();
    server.setAccount("player", {.roles = {sample::makeRole(kRoleId, kRoleName, 24)}});
    // Counts how often the start is announced to scripts. Loading the rest of the world later must
    // not announce it a second time, so 1 is expected at the end.
    RunScriptString("starts = 0 require 'hud.hud'.onStart(function() starts = starts + 1 end)");
    {
        const ScarceMemory scarce(kLarge);
        enterWorld();
    }
    // The battle begins before the windows that were refused have had time to come. They must wait
    // for its end, though 6000 would otherwise be enough for them.
    receive(kestal::gsp::battle::SSendBattleStart());
    playFor(6000);
    savePicture("battle_after_a_shortage");
    EXPECT_FALSE(shows("Hud/bag/button") || shows("TaskTracingDialog") || shows("LuaError"));
    receive(kestal::gsp::battle::SSendBattleEnd());
    playFor(500);
    savePicture("world_after_a_shortage");
    EXPECT_TRUE(shows("Hud/bag/button") && shows("TaskTracingDialog"));
    EXPECT_EQ(evaluate("starts"), "1");
}

TEST_F(ShortOfMemory, AnOpenDialogStaysAndIsWholeTheNextTime)
{
    // The fat layout is that of a cell in the dialog, not of the dialog itself, so the dialog can
    // open without it.
    fatten("partnerrecordcell");
    enterWorld(50);
    const auto open = [this] { receive(kestal::gsp::instancezone::enchou::SEnChouInfo()); };
    {
        const ScarceMemory scarce(kLarge);
        open();
    }
    playFor(6000);
    EXPECT_TRUE(shows("PartnerRecord"));
    // The dialog that opened during the shortage has to be closed first: the next one is built
    // anew, this time with its cell.
    CPartnerRecordDlg::OnExit();
    open();
    playFor(500);
    EXPECT_TRUE(shows("1_partnerrecordcell"));
}

TEST_F(ShortOfMemory, TheWayIntoTheWorldOpensAgain)
{
    fatten("loginquicksimple");
    fatten("selectrole");
    play();
    // Each lambda has a type of its own. The plus turns them into plain function pointers, which
    // gives the list a single element type.
    for (void (*open)() :
         {+[] { CAndroidLoginDialog::ShowLogin(false, false); }, +[] { GetLoginManager()->ShowSelectRoleDialog(); }}) {
        CAndroidLoginDialog::OnExit();
        {
            const ScarceMemory scarce(kLarge);
            open();
        }
        advance(1000);
        EXPECT_FALSE(manager().ShowsDialogs());
        advance(5000);
        EXPECT_TRUE(manager().ShowsDialogs());
    }
}

TEST_F(ShortOfMemory, APictureThatDidNotFitComesLaterWhereverItIsShown)
{
    playOnEmptyScreen();
    const uint32_t behind = pixel(128, 128);
    // The pixels take 3 * 256 * 256 = 196,608 bytes, so one buffer for them is above kLarge. All
    // are white, to be told from what was behind.
    const plat::Image large(256, 256, false, base::Bytes(3 * 256 * 256, 0xFF));
    storage.write("/image/large.png", large.to_png());
    storage.write("/ui/imagesets/large.png", large.to_png());
    CEGUI::ImageManager::getSingleton().loadImagesetFromString(
        "<Imageset Name='large' Imagefile='large.png'><Image Name='all' Width='256' Height='256'/></Imageset>");
    gui::Window& shown = *CEGUI::WindowManager::getSingleton().createWindow("TaharezLook/StaticImage");
    shown.setProperty("Image", "set:large image:all");
    shown.setArea({{0, 0}, {0, 0}, {0, 256}, {0, 256}});
    manager().GetRootWindow()->addChild(&shown);

    Lorivane::Renderer& renderer = *engine().GetRenderer();
    Lorivane::IWorld& world = *engine().GetWorld();
    Lorivane::PictureHandle picture = 0;
    CharacterPicture badge;
    {
        const ScarceMemory scarce(kLarge);
        picture = renderer.LoadPicture(L"/image/large.png");
        badge = CharacterPicture::named(L"/image/large.png");
        world.SetWarBackground(world.LoadWarBackgound(L"/image/large.png"), Lorivane::QZWBT_CENTRED);
        advance(3000);
    }
    EXPECT_EQ(pixel(128, 128), behind);
    // The handle is given out although the picture isn't there yet. Its width reads 0 until the
    // picture has come, and the same handle then reports 256.
    EXPECT_EQ(renderer.GetPictureInfo(picture)->m_nPicWidth, 0);
    advance(3000);
    EXPECT_EQ(pixel(128, 128), 0xFFFFFFFF);
    EXPECT_EQ(renderer.GetPictureInfo(picture)->m_nPicWidth, 256);
    EXPECT_EQ(badge.size(), CPOINT(256, 256));
    world.SetWorldMode(Lorivane::QZWM_BATTLE);
    step();
    // This point lies outside the 256 by 256 window at the top left, so the white here comes from
    // the battle's background.
    EXPECT_EQ(pixel(480, 320), 0xFFFFFFFF);
}

TEST_F(ShortOfMemory, AMapThatDidNotFitComesLaterAndIsWalkedOn)
{
    allowError("cannot be loaded");
    enterWorld();
    bool refused = true;
    // The first round refuses each piece of 8000 bytes or more, the next grants five, then ten.
    // The hero goes back to the village each time, so that the hills are entered anew.
    for (size_t granted = 0; refused; granted += 5) {
        changeMap(sample::kVillage, cell(44, 54));
        {
            const ScarceMemory scarce(8000, granted);
            changeMap(sample::kHills, cell(11, 50));
            refused = scarce.hasRefused();
        }
        playFor(6000);
        tapOnMap(cell(14, 50));
        ASSERT_TRUE(finishWalk());
        ASSERT_EQ(hero().GetGridLocation(), CPOINT(14, 50)) << granted;
    }
}

TEST_F(ShortOfMemory, WhereverItEndsAFrameTheNextIsWhole)
{
    playOnEmptyScreen();
    const auto open = [] {
        gui::Window* shown = gui::system().loadWindowLayout("createrole.layout");
        manager().GetRootWindow()->addChild(shown);
        return ui::WindowRef(shown);
    };
    ui::WindowRef shown = open();
    step(3);
    const plat::Image whole = picture();
    size_t granted = 0;
    for (bool refused = true; refused; granted += 3) {
        ui::destroyWindow(shown.get());
        step();
        shown = open();
        {
            const ScarceMemory scarce(500, granted);
            // A single frame runs short of memory, so the refusal may strike at any stage of
            // loading, laying out or drawing the new window.
            app::runFrame();
            refused = scarce.hasRefused();
        }
        step();
        gui::system().tryAgain();
        step(3);
        ASSERT_EQ(picture(), whole) << granted;
    }
    // After each round granted is 3 times the number of rounds, so more than 20 takes at least 7
    // rounds, and all but the last were refused something.
    EXPECT_GT(granted, 20);
}

TEST(Start, ThatDoesNotFitEndsTheGameAndSaysWhy)
{
    const ClientFixture client;
    {
        const ScarceMemory scarce(kLarge);
        // A bad_alloc is no runtime_error, so the start has to turn the refusal into an error with
        // words of its own.
        EXPECT_THAT([] { app::initGl(960, 640); }, ThrowsMessage<std::runtime_error>(HasSubstr("too little memory")));
    }
    EXPECT_FALSE(app::runFrame()) << "the host may end";
}

TEST(DrawRuns, NothingIsCountedThatHasNoRoom)
{
    const auto triangles = std::views::iota(0, 30'000);
    plat::DrawRuns<int> runs([](int) { return GL_TRIANGLES; });
    {
        const ScarceMemory scarce(1000);
        // The 30,000 indices don't fit into pieces below 1000 bytes. Had the run been noted before
        // there was room for its indices, runs would not be empty afterwards.
        EXPECT_THROW(runs.add(0, plat::DrawBox::everywhere(), triangles.size(), triangles), std::bad_alloc);
    }
    EXPECT_TRUE(runs.empty());
}

TEST_F(ShortOfMemory, ATableIsReadAsAWholeOrLater)
{
    play();
    auto& table = kestal::gsp::item::GetCItemAttrTableInstance();
    const auto ids = [] {
        std::vector<int> all;
        kestal::gsp::item::GetCItemAttrTableInstance().getAllID(all);
        return all;
    };
    const std::vector<int> whole = ids();
    bool refused = true;
    // Grants grow by one, so that each large allocation of the reading is in turn the first to
    // fail. A table left half read would show below as a list that lacks some ids.
    for (size_t granted = 0; refused; ++granted) {
        table.unload();
        {
            const ScarceMemory scarce(1000, granted);
            base::survive(ids);
            refused = scarce.hasRefused();
        }
        ASSERT_THAT(ids(), ElementsAreArray(whole)) << granted;
    }
}

} // namespace
