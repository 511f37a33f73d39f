/*
 * Runs the built desktop program as a separate process and judges it by its exit status, its
 * output and the files it leaves. Every test has its own copy of the sample package in a temporary
 * folder, which is also the working folder, so relative paths in the arguments are resolved there.
 * Some tests replace a Lua script before the run to make the game stop or crash at a known point.
 */
#include "platform/image/image.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

namespace {

using namespace testing;

struct Desktop : Test {
    Desktop()
    {
        // A copy, because tests overwrite scripts in it and the program writes its logs beside it.
        std::filesystem::copy(test::samplePackage(), storage / "artres", std::filesystem::copy_options::recursive);
    }

    // The arguments go to the shell as they are, so a test must quote what needs it. A test that
    // passes its own prefix replaces the default one, and with it the removal of the display
    // variables.
    test::ToolResult run(const std::string& arguments,
                         const std::string& before = "env -u DISPLAY -u WAYLAND_DISPLAY") const
    {
        // The software rasteriser's own threads alarm the thread sanitizer.
        return test::runTool("LP_NUM_THREADS=0 " + before + " " + test::shellWord(test::buildFolder() / "bin/kestal") +
                                 " " + arguments,
                             storage.path());
    }

    test::TemporaryFolder storage;
};

TEST_F(Desktop, WithoutADisplayItSavesItsScreen)
{
    const test::ToolResult result = run("--storage . --size 800x480");
    EXPECT_EQ(result.status, 0) << result.output;
    EXPECT_THAT(result.output, HasSubstr("screenshot.png"));
    EXPECT_THAT(result.output, Not(AnyOf(HasSubstr("(Error)"), HasSubstr("missing")))) << "a sound game makes no noise";
    // Decoding shows that a whole picture was written, and not just a file of that name.
    const auto picture = plat::Image::decode(base::bytesOf(test::readFile(storage / "screenshot.png")));
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width(), 800);
    EXPECT_THAT(test::readFile(storage / "zvor_ct.log"), Not(HasSubstr("LUA ERROR")));
}

TEST_F(Desktop, InAWindowItRunsUntilTheGameStops)
{
    // The game calls this function by itself, and the replacement uses the call to end the engine.
    // Without it the program would go on running in its window.
    test::writeFile(storage / "artres/video/dofile_main.lua", R"(
        AdvanSettingDlg = { GetMaxDisplayPlayerNum = function() Lorivane.GetEngine():Exit() end })");
    // With a window, SDL leaks a little of its message bus.
    const test::ToolResult result = run("--storage .", "SDL_AUDIODRIVER=dummy ASAN_OPTIONS=detect_leaks=0 xvfb-run -a");
    EXPECT_EQ(result.status, 0) << result.output;
    EXPECT_FALSE(std::filesystem::exists(storage / "screenshot.png"));
}

TEST_F(Desktop, ACrashLeavesItsDumpAndTheLogUpToIt)
{
    // Logs a line and then writes to address 16, which is the 0x10 that the dump must name.
    test::writeFile(storage / "artres/video/dofile_main.lua", R"(
        GetZVORLogger():logLuaEvent(ZVOR.Errors, "last words")
        require("ffi").cast("int*", 16)[0] = 1)");
    // Keeps the address sanitizer from handling the fault, so that it reaches the program's own
    // crash handler.
    const test::ToolResult result = run("--storage . --screenshot screen.png", "ASAN_OPTIONS=handle_segv=0");
    EXPECT_NE(result.status, 0);
    EXPECT_THAT(result.output, HasSubstr("Dump path: " + storage.path().string()));
    // Nothing may be lost in a buffer: the line logged just before the crash must be the last in
    // the file.
    EXPECT_THAT(test::readFile(storage / "zvor_ct.log"), EndsWith("last words\n"));
    EXPECT_THAT(test::runTool(test::shellWord(MINIDUMP_STACKWALK) + " *.dmp 2>/dev/null", storage.path()).output,
                HasSubstr("Crash address: 0x10"));
}

TEST_F(Desktop, ItSaysWhatIsWrong)
{
    // Each mistake must give a failing status as well as its message. The last three get past the
    // reading of the options: a folder that isn't a storage, a file in place of a folder, and a
    // picture whose folder doesn't exist.
    const std::pair<const char*, const char*> cases[] = {
        {"", "--storage is missing"},
        {"--storage", "needs a value"},
        {"--storage . --size 0x5", "no screen size"},
        {"--storage . --fast", "no option --fast"},
        {"--storage artres", "did not start"},
        {"--storage artres/cfg/mount_android.lmx", "Crashes will leave no dump"},
        {"--storage . --screenshot no/such/folder.png", "Cannot write"},
    };
    for (const auto& [arguments, complaint] : cases) {
        const test::ToolResult result = run(arguments);
        EXPECT_NE(result.status, 0) << arguments;
        EXPECT_THAT(result.output, HasSubstr(complaint));
    }
}

} // namespace
