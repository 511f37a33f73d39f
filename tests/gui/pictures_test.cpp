/*
 * Follows pictures from their files to the screen: loading at once or in the background, release
 * when they are no longer drawn, failures, scaling and scrambled files. The helpers write a file
 * to the game's storage, define an imageset for it and show its image in the corner, where single
 * pixels tell whether it arrived. Loading starts with drawing, so the tests step the game before
 * they look. The last test runs the task queue alone, without a GUI.
 */
#include "engine/io/resource_file.h"
#include "gui/renderer/task_manager.h"
#include "gui/renderer/texture.h"
#include "tests/gui/gui_fixture.h"
#include "tests/support/colours.h"

#include <future>

namespace test {
namespace {

using namespace gui;

class Pictures : public GuiTest {
protected:
    /// An imageset of that name whose image "all" is 32 x 32, shown by a window of that size in the corner.
    Window& show(const std::string& name, const std::string& file, const std::string& attributes = {})
    {
        // The attributes go into the opening tag as they are, so a test can add any setting of the
        // imageset.
        CEGUI::ImageManager::getSingleton().loadImagesetFromString(
            "<Imageset Name='" + name + "' Imagefile='" + file + "' " + attributes +
            "><Image Name='all' Width='32' Height='32'/></Imageset>");
        Window& window = add("Panel", {0, 0, 32, 32});
        window.setProperty("NormalImage", "set:" + name + " image:all");
        return window;
    }

    /// The sample picture: red, green, blue and translucent white quarters.
    Window& showQuarters(const std::string& ending, const std::string& attributes = {})
    {
        // The sample is copied to the folder where imagesets look for their files. The ending also
        // serves as the name of the imageset, which is why tests ask for texture(".png").
        game.storage.write("/ui/imagesets/quarters" + ending, game.storage.read("/image/formats/quarters" + ending));
        return show(ending, "quarters" + ending, attributes);
    }

    void expectQuarters(int tolerance = 1)
    {
        EXPECT_TRUE(sameColour(game.pixel(8, 8), kRed, tolerance));
        EXPECT_TRUE(sameColour(game.pixel(24, 8), kGreen, tolerance));
        EXPECT_TRUE(sameColour(game.pixel(8, 24), kBlue, tolerance));
        // The translucent white is blended with the black behind it, which gives a grey.
        EXPECT_TRUE(sameColour(game.pixel(24, 24), 0xFF888888, tolerance));
    }

    void finishLoading()
    {
        // The first frame has to come before the wait: until the window is drawn nothing is being
        // loaded, and the wait would end at once.
        game.step();
        ASSERT_TRUE(game.stepUntil([&] { return !ui().renderer().isLoading(); }, 100'000));
    }

    Qerro2DTexture& texture(const String& name)
    {
        return static_cast<Qerro2DTexture&>(ui().renderer().getTexture(name));
    }
};

TEST_F(Pictures, EveryFormatArrivesInTheBackgroundWithoutRebuildingItsWindow)
{
    ui().renderer().loadsInBackground = true;
    for (const char* ending : {".png", ".tga", ".pkm", ".pvr", ".atc", "_8888.dds", "_dxt3.dds", "_dxt5.dds"}) {
        SCOPED_TRACE(ending);
        Window& window = showQuarters(ending);
        // One build is expected over the whole loading. A second would mean that the arrival of
        // the picture made the window build its geometry again.
        const int& builds = count(window, Window::EventRenderingStarted);
        finishLoading();
        // The wide tolerance is for the compressed formats, which don't keep colours exactly.
        expectQuarters(24);
        EXPECT_EQ(builds, 1);
        destroy(window);
    }
}

TEST_F(Pictures, ACachedWindowIsDrawnAgainWhenItsPictureComesAndKeepsIt)
{
    ui().renderer().loadsInBackground = true;
    showQuarters(".png").setUsingAutoRenderingSurface(true);
    finishLoading();
    // Frames after the arrival must neither lose the picture nor leave the cached surface without
    // it.
    game.step(3);
    expectQuarters();
    EXPECT_TRUE(texture(".png").hasPicture());
}

TEST_F(Pictures, AreReleasedWhenNotDrawnAndComeBack)
{
    // The number is how many updates without drawing a picture outlasts: it goes at the first one,
    // or at the 300th if the imageset turns automatic loading off.
    for (const auto& [ending, attributes, frames] :
         {std::tuple{".png", "", 1}, {".tga", "AutoLoadTexture='False'", 300}}) {
        Window& window = showQuarters(ending, attributes);
        EXPECT_FALSE(texture(ending).hasPicture());
        game.step();
        window.hide();
        for (int frame = 0; frame < frames; ++frame) {
            // Asked before each update, so the picture has to be there up to the last one and be
            // gone right after it.
            ASSERT_TRUE(texture(ending).hasPicture()) << frame;
            ui().UpdateTextureState();
        }
        EXPECT_FALSE(texture(ending).hasPicture());
        window.show();
        game.step();
        expectQuarters();
        destroy(window);
    }
}

TEST_F(Pictures, ABadOneIsLoggedOnceAndTriedAgainLater)
{
    showQuarters("_dxt1.dds");
    // Fifty bytes hold the beginning of the PNG but not the whole picture, so it is recognised and
    // then fails.
    game.storage.write("/ui/imagesets/cut.png", game.storage.read("/image/formats/quarters.png").substr(0, 50));
    show("cut", "cut.png");
    Window& missing = show("late", "Late.png");
    // Three frames try to draw the three bad pictures, yet each is reported once. The name
    // Late.png appears in small letters in the log, and the file is written under that name below.
    game.step(3);
    EXPECT_EQ(takeLog(), "SILLYImageCodec::load - Invalid dds format\n"
                         "The picture '/ui/imagesets/quarters_dxt1.dds' could not be loaded.\n"
                         "SILLYImageCodec::load - Invalid image data\n"
                         "The picture '/ui/imagesets/cut.png' could not be loaded.\n"
                         "The picture '/ui/imagesets/late.png' could not be loaded.\n");

    game.storage.write("/ui/imagesets/late.png", plainPng(32, 32, kRed));
    // One frame out of view is what allows a new attempt once the file exists.
    missing.hide();
    game.step();
    missing.show();
    EXPECT_EQ(areaOf(kRed), Rectf(0, 0, 32, 32));
}

TEST_F(Pictures, ASchemeMaySayThatTheFilesAreSmaller)
{
    game.storage.write("/ui/schemes/half.scheme",
                       R"(<GUIScheme Name="Half"><UIScale Scale="101"/><UIScale Scale="50"/></GUIScheme>)");
    // Of the two scales in the file only 50 is reported as set, and the expectations below go by
    // it.
    ui().loadScheme("half.scheme");
    EXPECT_EQ(takeLog(), "SetUIScale:50\n");

    // All of the image lies in the file's first quarter, whether the geometry is made before the picture or after.
    Window& window = showQuarters(".png");
    for (int build = 0; build < 2; ++build) {
        // Makes the geometry anew in each round. The picture is not loaded yet in the first and
        // already there in the second.
        window.invalidate();
        EXPECT_EQ(areaOf(kRed), Rectf(0, 0, 31, 31));
    }
}

TEST_F(Pictures, ScrambledOnesAreUnscrambled)
{
    std::string file = game.storage.read("/image/formats/quarters.png");
    // Turns over every bit of the file. Doing the same again restores it.
    std::ranges::transform(file, file.begin(), std::bit_not());
    game.storage.write("/ui/imagesets/scrambled.png", file);
    game.storage.write("/cfg/encrypt.x", "<encrypt>1</encrypt>");
    // The flag has to be forgotten after the setting is written and before the picture is loaded,
    // so that the new setting is read.
    Lorivane::forgetScramblingFlag();
    show("scrambled", "scrambled.png");
    game.step();
    expectQuarters();
}

TEST_F(Pictures, AnImagesetKnowsItsImagesInNumberOrderAndMayGoWhileShown)
{
    game.storage.write("/ui/imagesets/faces.png", plainPng(8, 8, kRed));
    game.storage.write("/ui/imagesets/faces.imageset", R"(<Imageset Name="faces" Imagefile="faces.png">
        <Image Name="10" Width="8" Height="8"/><Image Name="9" Width="8" Height="8"/></Imageset>)");
    const Imageset& faces = ui().imagesets().create("Faces.imageset");
    // As text "10" would come before "9", so this shows that the names are compared as numbers.
    EXPECT_EQ(faces.GetFirstImageName(), "9");
    EXPECT_EQ(faces.GetEndImageName(), "10");

    Window& window = add("Panel", {0, 0, 8, 8});
    window.setProperty("NormalImage", "faces/9");
    // The window goes on drawing the image although its imageset is no longer defined.
    ui().imagesets().destroy("faces");
    EXPECT_FALSE(ui().imagesets().isDefined("faces"));
    EXPECT_EQ(areaOf(kRed), Rectf(0, 0, 8, 8));
    EXPECT_TRUE(ui().imagesets().create("faces.imageset").isImageDefined("9"));

    game.storage.write("/ui/imagesets/other.png", plainPng(16, 16, kGreen));
    ui().imagesets().destroy("faces");
    EXPECT_EQ(ui().imagesets().createFromImageFile("faces", "other.png").findImage("full_image")->getRenderedSize(),
              Sizef(16, 16));
    // The window still shows its old image of 8 by 8, but the name of its imageset now stands for
    // the green file.
    EXPECT_EQ(areaOf(kGreen), Rectf(0, 0, 8, 8));

    const Imageset& whole = ui().imagesets().createFromImageFile("whole", "faces.png");
    EXPECT_EQ(whole.findImage("full_image")->getRenderedSize(), Sizef(8, 8));
}

TEST_F(Pictures, TheGuiMayEndWhileTheyLoad)
{
    game.storage.write("/ui/imagesets/large.png", plainPng(512, 512, kRed));
    for (int round = 0; round < 3; ++round) {
        ui().renderer().loadsInBackground = true;
        // Twenty imagesets of a large picture give the background enough work to be still busy
        // when the GUI is ended. The test passes if that neither crashes nor hangs.
        for (int i = 0; i < 20; ++i)
            show(std::to_string(i), "large.png");
        ui().renderGUI();
        EXPECT_TRUE(ui().renderer().isLoading());
        startGui();
    }
}

TEST(GuiTasks, DecodingComesFirstAndThenFilesByPriority)
{
    using enum CCEGUITaskManager::Queue;
    std::promise<void> busy, goOn, done;
    std::string order;
    // Declared after the promises and the string, so it is destroyed before them and no task can
    // outlive what it refers to.
    CCEGUITaskManager tasks;
    // Holds up the worker, so that the tasks below pile up and their order is decided by the
    // queues alone.
    tasks.QueueTask(Parsing, 0, [&] {
        busy.set_value();
        goOn.get_future().wait();
    });
    // Without this wait GetTask below could hand the blocking task to this thread, which would
    // then wait for itself for ever.
    busy.get_future().wait();
    // Queued first but with the highest number, so it runs last and tells that the others are
    // done. The two at -10 keep the order in which they came.
    tasks.QueueTask(Files, 300, [&] { done.set_value(); });
    tasks.QueueTask(Files, -10, [&] { order += "first "; });
    tasks.QueueTask(Files, -10, [&] { order += "second "; });
    tasks.QueueTask(Parsing, 0, [&] { order += "decoding "; });

    // Runs the decoding on this thread while the worker is still held, so the two never write to
    // the string at the same time.
    tasks.GetTask()();
    goOn.set_value();
    done.get_future().wait();
    EXPECT_EQ(order, "decoding first second ");
    // An empty queue gives an empty function instead of waiting for a task.
    EXPECT_FALSE(tasks.GetTask());
}

} // namespace
} // namespace test
