#include "app/bridge/channel_platform.h"
#include "app/bridge/voice_interface.h"
#include "protocol/common.h"
#include "samples/server/game/fight/fight.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"
#include "tests/host/phone.h"

#include <GLES2/gl2.h>
#include <gmock/gmock.h>

#include <dlfcn.h>
#include <fstream>
#include <malloc.h>
#include <numeric>
#include <thread>

namespace {

using namespace testing;
namespace gsp = kestal::gsp;

// The recorded host call that marks the end of start-up; tests that need a running game render
// frames until it turns up.
constexpr char kStarted[] = "flurryEvent(GameApplication_show_sdk_login_incpp, true)";

const ChannelPlatformInterface& platformOf(const test::Phone& phone)
{
    // The symbol arrives as an untyped pointer. Taking the type from the declared function keeps
    // this cast in step with the header if the signature changes.
    return *reinterpret_cast<decltype(&GetChannelPlatformInterface)>(phone.symbol("GetChannelPlatformInterface"))();
}

using Picture = std::vector<uint32_t>;

double differingShare(const Picture& a, const Picture& b)
{
    // Counts the positions at which the two pictures differ. The start value 0.0 makes the sum a
    // double, so the division keeps its fraction: 30720 differing pixels of 614400 give 0.05. `a`
    // must not be empty, and `b` must be at least as long.
    return std::inner_product(a.begin(), a.end(), b.begin(), 0.0, std::plus(), std::not_equal_to()) / a.size();
}

struct Library : Test {
    void addScript(const std::string& code) const
    {
        // Appending keeps the evaluator that the constructor of Phone put into the same file. The
        // unnamed stream closes at the end of the statement, so the text is on disk before a later
        // `start()`.
        std::ofstream(storage / "artres/video/dofile_main.lua", std::ios::app) << code << '\n';
    }

    void start() const
    {
        phone.createSurface();
        // ASSERT_TRUE needs a function that returns void, and on failure it leaves this helper,
        // not the test that called it.
        ASSERT_TRUE(phone.renderUntilCalled(kStarted));
    }

    bool reaches(const std::string& state) const
    {
        return comesTrue("GetGameStateManager():getGameState() == " + state);
    }

    bool comesTrue(const std::string& condition) const
    {
        // A poll is itself an evaluation, which renders frames until its answer comes. An error
        // message, nil or "no answer" differs from "true" and simply counts as not yet.
        return phone.renderUntil([&] { return phone.evaluate(condition) == "true"; });
    }

    static std::string window(const std::string& name)
    {
        return "CEGUI.WindowManager:getSingleton():getWindow('" + name + "')";
    }

    bool comesToShow(const std::string& name) const
    {
        // Lua's `and` stops at the first false operand, so the window is not fetched before it is
        // known to exist.
        return comesTrue("CEGUI.WindowManager:getSingleton():isWindowPresent('" + name + "') and " + window(name) +
                         ":isVisible()");
    }

    /// Waits for the window first.
    void tapOn(const std::string& name) const
    {
        ASSERT_TRUE(comesToShow(name)) << log();
        const std::string centre = window(name) + ":GetScreenPosOfCenter()";
        // Two expressions come back as "x, y", which is the form that the tap step takes.
        phone.step("tap", phone.evaluate(centre + ".x, " + centre + ".y"));
    }

    /// Taps the left button of the open question.
    void agree() const
    {
        // Looks among the direct children of the root window for one whose name ends in
        // MessageBox, and keeps its first child. `agreed` is a global on purpose: the evaluation
        // that follows is a separate chunk of Lua and could not see a local.
        ASSERT_TRUE(comesTrue(R"((function()
            local root = GetGameUIManager():GetRootWindow()
            for index = 0, root:getChildCount() - 1 do
                local box = root:getChildAtIdx(index)
                if box:getName():find("MessageBox$") then agreed = box:getChildAtIdx(0) end
            end
            return agreed ~= nil
        end)())"));
        phone.step("tap", phone.evaluate("agreed:GetScreenPosOfCenter().x, agreed:GetScreenPosOfCenter().y"));
    }

    Picture nextPicture() const
    {
        // The size must match the surface that phone.cpp creates. One RGBA pixel of four bytes
        // fills one uint32_t.
        Picture pixels(960 * 640);
        phone.step("frame");
        // The context is current on the GL thread, so the pixels have to be read there. The buffer
        // is a local, which works because the step returns after the reading is done.
        phone.onGlThread([&] { glReadPixels(0, 0, 960, 640, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data()); });
        return pixels;
    }

    /// The library runs on the real clock, so figures breathe, stroll and speak: that much may differ.
    void expectTheSamePictureAfterALostContext() const
    {
        // The share of pixels that may differ between pictures taken as equal: fewer than 30720 of
        // 614400.
        constexpr double kMoving = 0.05;
        Picture before = nextPicture();
        int stillFrames = 0;
        ASSERT_TRUE(phone.renderUntil([&] {
            // `exchange` stores the new picture in `before` and hands back the previous one, so
            // neighbouring frames are compared. One busy frame resets the count: shares of 0.01,
            // 0.02 and 0.2 give 1, 2 and 0. Five calm comparisons in a row are needed, so that a
            // scene still loading or fading isn't taken as the reference.
            const Picture earlier = std::exchange(before, nextPicture());
            stillFrames = differingShare(earlier, before) < kMoving ? stillFrames + 1 : 0;
            return stillFrames == 5;
        }));
        // Two blank pictures would match as well, so the reference must have more than 1000
        // different colours.
        ASSERT_GT(std::set(before.begin(), before.end()).size(), 1000) << "there is something to see";

        phone.step("pauseAndResume");
        phone.createSurface();
        double share = 1;
        // The picture may take several frames to come back, hence the polling. `share` lives
        // outside the lambda so that a failure can print the last value.
        EXPECT_TRUE(phone.renderUntil([&] { return (share = differingShare(before, nextPicture())) < kMoving; }))
            << share;
        // The GL error state belongs to the context, so it is asked for on the thread where that
        // context is current.
        phone.onGlThread([] { EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR}); });
    }

    std::string calls() const { return phone.step("calls"); }
    std::string log() const { return test::readFile(storage / "zvor_ct.log"); }

    // Must stay declared before `phone`, whose constructor copies the game into this folder.
    // Members are destroyed in reverse order, so the folder also outlives the phone.
    test::TemporaryFolder storage;
    test::Phone phone{storage.path()};
};

// Leaves the world in two ways, by the game's own button and by a logout from the host, and
// expects the login state after both. The last part stops the engine and goes on using the
// library.
TEST_F(Library, PlaysFromLoadingToTheWorldAndBack)
{
    // The password is a distinctive word, because the files that the game wrote are searched for
    // it further down.
    sample::GameServer server({.passwords = {{"player", "SECRET"}}});
    server.setAccount("player", {.roles = {sample::makeRole(7, L"侠", 2)}}); // past the guide, which locks the screen
    phone.step("useServer", "127.0.0.1:" + server.port());
    start();
    tapOn("SelectServers/enter"); // the platform has logged the player in, on a thread of its own

    ASSERT_TRUE(reaches("eGameStateRunning")) << log();
    // The game's state can change before the server has handled this message, and `front()` below
    // needs a list that isn't empty.
    ASSERT_TRUE(phone.renderUntil([&] { return !server.received<gsp::CNotifyDeviceInfo>().empty(); }));
    std::wstring device;
    // The loop runs over a copy of its own, so it doesn't depend on how long the object that
    // `received` returned lives. Joining the entries makes their order part of the expectation.
    for (const auto& [key, value] : std::vector(server.received<gsp::CNotifyDeviceInfo>().front().infos))
        device += key + L"=" + value + L" ";
    EXPECT_EQ(device,
              L"accesspoint=wifi appsrc=shop cpuCount=4 cpuMaxFreq=1500 cpuName=cpu devicetype=phone gprs=1.0 "
              L"height=640 mac=001A2B3C4D5E os=android osversion=4.4 phonenumber= totalMemSize=2048 width=960 ");
    EXPECT_THAT(calls(), AllOf(HasSubstr("roleLogin(龙😀, , 侠, "), HasSubstr("flurryEvent(enter_game, true)")));

    tapOn("Hud/leave/button");
    agree();
    ASSERT_TRUE(reaches("eGameStateLogin"));
    tapOn("loginquicksimple/LoginBtn1");
    tapOn("SelectServers/enter");
    ASSERT_TRUE(reaches("eGameStateRunning")) << log();

    phone.step("logOut");
    ASSERT_TRUE(reaches("eGameStateLogin"));
    // The server learns of the logout over the network, so its count is polled too.
    EXPECT_TRUE(phone.renderUntil([&] { return server.playerCount() == 0; }));
    EXPECT_THAT(log(), AllOf(Not(HasSubstr("LUA ERROR")), Not(HasSubstr("uncaught"))));
    // With `-l` grep prints just the names of matching files, and `-s` silences complaints about
    // missing ones. Empty output means that no log or ini file directly in the folder holds the
    // password or the start of the hardware address.
    EXPECT_EQ(test::runTool("grep -sl -e SECRET -e 001A2B *.log *.ini", storage.path()).output, "");

    phone.evaluate("Lorivane.GetEngine():Exit()");
    EXPECT_EQ(phone.step("frame"), "stopped");

    // A host may go on for a while.
    phone.step("touchAndType", "x");
    phone.step("pauseAndResume");
    phone.createSurface();
    EXPECT_EQ(phone.step("frame"), "stopped");
}

TEST_F(Library, WalksAndFightsThroughPausesAndLostContexts)
{
    sample::GameServer server;
    server.setAccount("player", {.roles = {sample::makeRole(7, L"Ann", 60)}});
    // Puts a question to the players on the server. With no player connected the answer stays 0,
    // which the polling below reads as not yet.
    const auto onServer = [&](auto question) {
        int answer = 0;
        server.forEachPlayer([&](sample::Player& player) { answer = question(player); });
        return answer;
    };
    // The tap at x 240 lies left of the middle of a screen 960 wide, so the role's x must drop
    // below that of cell 38.
    const auto hasWalked = [](sample::Player& player) { return sample::whereIs(player).pos.x < sample::cell(38, 0).x; };
    // A role starts with four pelts.
    const auto hasWon = [](sample::Player& player) { return sample::takeItem(player, sample::kPelt, 5); };
    phone.step("useServer", "127.0.0.1:" + server.port());
    start();
    tapOn("SelectServers/enter");
    ASSERT_TRUE(comesToShow("Place")) << log();

    phone.step("tap", "240, 400");
    ASSERT_TRUE(phone.renderUntil([&] { return onServer(hasWalked); }));
    expectTheSamePictureAfterALostContext();

    server.startClock();
    server.forEachPlayer(sample::startFight);
    ASSERT_TRUE(comesToShow("CharacterOperateDlg")) << log();
    expectTheSamePictureAfterALostContext();
    tapOn("CharacterOperateDlg/back/cancel"); // fight automatically
    // Asking for five pelts fails with the four that a role starts with, so success shows that the
    // fight added at least one.
    ASSERT_TRUE(phone.renderUntil([&] { return onServer(hasWon); }));
    EXPECT_TRUE(comesTrue("not GetBattleManager():IsInBattle()"));
    EXPECT_THAT(log(), AllOf(Not(HasSubstr("LUA ERROR")), Not(HasSubstr("uncaught"))));
}

TEST_F(Library, ValuesCrossTheBridgeInBothDirections)
{
    // Replaces the functions in VoiceCenter by ones that report their name and arguments.
    // `onRecognize` is spared because `evaluate` gets its answers through it. Lua permits
    // assigning to existing fields during a `pairs` loop.
    addScript("for name in pairs(VoiceCenter) do if name ~= 'onRecognize' then"
              "    VoiceCenter[name] = function(...) report(name, ...) end "
              "end end");
    start();
    // The length operator counts bytes, and this character takes four in UTF-8. In Java's UTF-16
    // it takes two units, so it shows up a conversion that treats units one by one.
    EXPECT_EQ(phone.evaluate("type(jit), type(CEGUI.Window.toSlider), #'😀'"), "table, function, 4");
    EXPECT_EQ(phone.evaluate("ZVOR.ChannelManager:SupportFeature(3), ZVOR.VoiceManager:GetVolume(9)"), "true, 4");

    phone.step("reportVoice", "语😀");
    // The numbers are picked to expose lost range or fractions: 2^40 is 1099511627776, which 32
    // bits cannot hold, and 20 frames a second must reach the host as an interval of 1/20 = 0.05.
    phone.evaluate("0, ZVOR.ChannelManager:StartBuyYuanbao(12, '元宝😀', 3, 60, 5.5, 2), "
                   "ZVOR.VoiceManager:InitTalkRay(2^40), ZVOR.VoiceManager:DownloadAudio('a', 'b'), "
                   "ZVOR.VoiceManager:SetPlayBackVolume(0.5), ZVOR.VoiceManager:StartRecognize('c'), SetFps(20)");
    for (const char* call :
         {"report(onStartRecord, 语😀, 1)", "report(onStopRecord, 2)", "report(onDownloadAudio, address, 语😀, 3)",
          "report(onUploadAudio, 语😀, address, 4)", "report(onConvertAudio, 语😀, 5)", "report(onFinishPlay, 语😀, 6)",
          "purchase(12, 3, 元宝😀, 60, 5.5, 2, 0, , 0, 1)", "initTalkRay(1099511627776)", "downloadAudio(a, b)",
          "setPlayBackVolume(0.5)", "startVoiceRecognize(c)", "setAnimationInterval(0.05)"})
        EXPECT_THAT(calls(), HasSubstr(call));
}

TEST_F(Library, WhatTheHostLacksOrThrowsIsLoggedAndAnsweredNeutrally)
{
    const auto& platform = platformOf(phone);
    const auto& voice = *reinterpret_cast<decltype(&GetVoiceInterface)>(phone.symbol("GetVoiceInterface"))();
    // Old content shows whether a neutral answer really overwrites the buffer with an empty text.
    char text[kChannelPlatformTextSize] = "old";

    internal::CaptureStderr();
    // A thread that Java doesn't know, and from which FindClass sees none of the application's classes.
    std::jthread([&] {
        EXPECT_FALSE(platform.HasFeedback());
        EXPECT_FALSE(platform.IsGuest());
        EXPECT_EQ(voice.getTalkRayVersion(), 0);
        platform.GetPlatformID(text);
        EXPECT_STREQ(text, "");
        platform.GetUserName(text);
    }).join();
    // The pattern must match the whole output, and `[^\n]*` cannot run past a line. So exactly
    // three complaints are expected, in the order of the calls, and the two text queries add none.
    EXPECT_THAT(internal::GetCapturedStderr(), MatchesRegex("[^\n]*Failed to find static method id of hasFeedback\n"
                                                            "[^\n]*isGuest threw java.lang.IllegalStateException\n"
                                                            "[^\n]*method id of getTalkRayVersion\n"));
    // The last call on the thread succeeded and replaced the empty text. Reading it here is sound
    // because the thread was joined first.
    EXPECT_STREQ(text, "龙😀");
    // TERMINATED is Java's state for a thread that has finished; a native thread gets there by
    // being detached from the virtual machine.
    EXPECT_EQ(phone.step("lastCallerState"), "TERMINATED");

    start();
    EXPECT_EQ(phone.evaluate("JavaBridge.callStaticMethod('no/such/Class', 'method')"), "false, nil");
}

TEST_F(Library, AnAnswerFromAJavaThreadRunsOnTheGlThread)
{
    // Static, because the callback is passed as a plain function pointer and so its lambda cannot
    // capture anything.
    static std::optional<std::thread::id> answeredOn;
    std::thread::id glThread;
    start();
    phone.onGlThread([&] {
        glThread = std::this_thread::get_id();
        platformOf(phone).Login([](void*, int) { answeredOn = std::this_thread::get_id(); });
    });
    ASSERT_TRUE(phone.renderUntil([] { return answeredOn.has_value(); }));
    EXPECT_EQ(answeredOn, glThread);
}

TEST_F(Library, AnEndlessRecursionThroughNativeCodeDoesNotOverrunAJavaThreadsStack)
{
    start();
    // The redefined function calls ToServerChoose, which is expected to call it again, so the
    // recursion passes through native code at each turn. It has to end as a Lua error that can be
    // reported, not as a crash.
    EXPECT_THAT(phone.evaluate("loadstring[[ function SelectServersDialog.getInstanceAndShow()"
                               "    GetLoginManager():ToServerChoose('', '')"
                               "end ]](), GetLoginManager():ToServerChoose('', '')"),
                HasSubstr("stack overflow"));
    // The same through the string library: `gsub` calls `f` for the one character of 'a', and `f`
    // calls `gsub` on it again.
    EXPECT_THAT(phone.evaluate("pcall(function() local function f(s) return (s:gsub('.', f)) end f('a') end)"),
                HasSubstr("stack overflow"));
    // After both errors the game must still draw frames.
    EXPECT_EQ(phone.step("frame"), "running");
}

TEST_F(Library, SurvivesWhatAPhoneDoesToIt)
{
    // Overrides a script function so that the resumption leaves a trace among the recorded calls.
    addScript("function ResetServerTimer() report('resumed') end");
    start();
    phone.step("touchAndType", "龙");
    phone.step("pauseAndResume");
    phone.createSurface();
    EXPECT_EQ(phone.evaluate("IsInBackground()"), "false");
    EXPECT_THAT(calls(), AllOf(HasSubstr("pauseMusic()\n"), HasSubstr("report(resumed)")));
    // Equal first and last positions mean that the text occurs no more than once, so the second
    // surface must not run the engine again.
    EXPECT_EQ(calls().find("Engine_run"), calls().rfind("Engine_run"));
    phone.onGlThread([] { EXPECT_EQ(glGetError(), GLenum{GL_NO_ERROR}); });
}

TEST_F(Library, WithoutResourcesTheHostIsAskedToSaySo)
{
    // Done after the phone has copied the game but before the first surface. `start()` is not
    // used, since it would wait for a start-up that needs these resources.
    std::filesystem::remove_all(storage / "artres");
    phone.createSurface();
    phone.step("frame");
    EXPECT_THAT(calls(), HasSubstr("showMessageBox()"));
}

TEST(Exports, AreTheEntryPointsAndTheBindingRunTime)
{
    // The names with the two prefixes are filtered out, and nm sorts the rest by name. Exporting a
    // further symbol therefore fails this test until the list is extended.
    const test::ToolResult symbols =
        test::runTool("nm -D --defined-only -j bin/libkestal.so | grep -v -e ^Java_ -e ^tolua_", test::buildFolder());
    EXPECT_EQ(symbols.output, "GetChannelPlatformInterface\nGetVoiceInterface\nJNI_OnLoad\n");
}

TEST(AndroidLog, GetsTheGamesLog)
{
    const test::TemporaryFolder storage;
    // The variable is set and the log library loaded before Phone is constructed, because its
    // constructor loads the game's library. That order rules out the fixture, which builds its
    // phone before the test body runs.
    setenv("ANDROID_LOG_FILE", (storage / "android.txt").c_str(), 1);
    ASSERT_TRUE(dlopen((test::buildFolder() / "tests/host/liblog.so").c_str(), RTLD_NOW));
    const test::Phone phone(storage.path());
    phone.createSurface();
    ASSERT_TRUE(phone.renderUntilCalled(kStarted));
    // The leading 0 gives `evaluate` something to report even if the call returns no value. The
    // `%s` has no argument to go with it, so it survives just if the text isn't used as a format.
    phone.evaluate("0, GetZVORLogger():logLuaEvent(ZVOR.Errors, '100%s 龙')");
    EXPECT_THAT(test::readFile(storage / "android.txt"),
                AllOf(StartsWith("3 main: game vm"), ContainsRegex("\n6 zvor: LUA:.*100%s 龙\n")));
}

TEST(ProcessEnd, MayComeWhileFramesAreDrawn)
{
    const test::TemporaryFolder storage;
    const auto endTheProcess = [&] {
        // Registered first, this runs when the library's destructors would have run.
        std::atexit([] { std::this_thread::sleep_for(std::chrono::milliseconds(200)); });
        const test::Phone phone(storage.path());
        phone.createSurface();
        phone.renderUntilCalled("LoginManager_SelectServersDialog");
        // Frames go on being drawn from here, so the exit below happens while another thread is
        // still using the library.
        phone.step("drawOn");
        std::this_thread::sleep_for(std::chrono::seconds(1)); // until the screen stands
        mallopt(M_PERTURB, 0xA5);                             // or freed memory would mostly still hold what it held
        // `exit` runs the registered handlers and static destructors but not those of locals, so
        // the phone is not torn down first.
        std::exit(EXIT_SUCCESS);
    };
    EXPECT_EXIT(endTheProcess(), ExitedWithCode(EXIT_SUCCESS), "");
}

TEST(Crash, ANativeOneLeavesADumpButAJavaNullDoesNot)
{
    const test::TemporaryFolder storage;
    const auto crashInTheLibrary = [&] {
        const test::Phone phone(storage.path());
        // The virtual machine may turn a memory fault into a NullPointerException, so the
        // library's crash handling must leave such faults to it. The text goes to stderr, where
        // the death test looks for it.
        std::fprintf(stderr, "caught %s\n", phone.step("useNulls").c_str());
        // Passes address 16 as the output buffer, so the write faults at 0x10, the address that
        // the dump must name.
        phone.onGlThread([&] { platformOf(phone).GetUserID(reinterpret_cast<char*>(16)); });
    };
    EXPECT_EXIT(
        crashInTheLibrary(), [](int status) { return status != 0; }, "caught 100");

    // The first line of output is the number of dumps. It must be 1: the native crash left one,
    // and the hundred Java nulls before it left none.
    const test::ToolResult walk = test::runTool(
        "ls *.dmp | wc -l; " + test::shellWord(MINIDUMP_STACKWALK) + " *.dmp 2>/dev/null", storage / "new/dumps");
    EXPECT_THAT(walk.output, AllOf(StartsWith("1\n"), HasSubstr("SIGSEGV"), HasSubstr("Crash address: 0x10"),
                                   HasSubstr("libkestal.so")));
}

} // namespace
