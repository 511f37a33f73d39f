/*
 * Drives the game's log in a temporary folder and compares the files it leaves with the lines that
 * went in, with a captured system log and with the calls a recording host received. The fixture
 * directs the host paths to that folder, `open` begins a session and `read` returns a file's text.
 * The logger is one shared instance, so a test goes through `open` before it logs.
 */
#include "app/log/logger.h"
#include "base/clock.h"
#include "base/paths.h"
#include "tests/client/recording_host.h"
#include "tests/support/captured_log.h"
#include "tests/support/files.h"

#include <gmock/gmock.h>

#include <csignal>
#include <thread>

#include <sys/resource.h>

namespace {

using namespace testing;
using namespace ZVOR;

struct GameLog : Test {
    GameLog() { CFileUtil::SetHostPaths(folder.path(), ""); }
    // This body runs before the members are destroyed, so the logger is gone while its folder
    // still exists.
    ~GameLog() override { Logger::RemoveInstance(); }

    Logger& open()
    {
        // Dropping the old instance first lets a second call within a test act as a restart on the
        // same files.
        Logger::RemoveInstance();
        app::openGameLog();
        return *GetZVORLogger();
    }

    std::string read(const char* name = "zvor_ct.log") const { return test::readFile(folder / name); }

    test::TemporaryFolder folder;
    test::RecordingHost host;
    test::CapturedLog systemLog;
};

TEST_F(GameLog, WritesDatedLinesUpToItsLevel)
{
    Logger& log = open();
    log.logEvent(Informative, L"hidden");
    // A null text leaves no line: the expected output begins with the warning.
    log.logEvent(Errors, nullptr);
    log.logEvent(Warnings, L"%d%% of %ls", 5, L"龙");
    log.setLoggingLevel(Informative);
    log.logLuaEvent(Informative, L"%s as it is");

    const std::string date = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2}:";
    EXPECT_THAT(read(), MatchesRegex(date + "\\(Warn\\)\t5% of 龙\nLUA:" + date + "\\(Info\\)\t%s as it is\n"));
    EXPECT_EQ(systemLog.text(), read());
}

TEST_F(GameLog, ReportsEachScriptErrorOnce)
{
    open();
    // Two of these four reach the host: the repeated line is dropped, and so is the one without
    // the mark.
    for (const char* line : {"[LUA ERROR] first", "no script error", "[LUA ERROR] first", "[LUA ERROR]"})
        app::logError(line);
    GetZVORLogger()->logLuaEvent(Errors, L"[LUA ERROR] quoted by a script");
    VARQ_UTILS::flurryEvent(L"");
    EXPECT_THAT(host.calls(), ElementsAre("flurryEvent(LUA_ERROR, Message, [LUA ERROR] first, false)",
                                          "flurryEvent(LUA_ERROR, Message, [LUA ERROR], false)"));
}

TEST_F(GameLog, TheLastSessionMovesIntoAHistoryOfLimitedSize)
{
    constexpr size_t kLimit = 5 * 1024 * 1024;
    // A history of exactly 5 MiB still takes one more session, completed with a line end. That
    // puts it 13 bytes over, so the next `open` starts it anew with the last session alone.
    test::writeFile(folder / "zvor_history.log", std::string(kLimit, '.'));
    test::writeFile(folder / "zvor_ct.log", "cut by a cra");
    test::writeFile(folder / "CEGUI_ct.log", "gui");

    open().logEvent(Errors, L"second");
    EXPECT_EQ(read("zvor_history.log").substr(kLimit), "cut by a cra\n");
    EXPECT_EQ(read("zvor.log"), "cut by a cra");
    EXPECT_EQ(read("CEGUI.log"), "gui");

    open();
    EXPECT_THAT(read("zvor_history.log"), AllOf(EndsWith("second\n"), Eq(read("zvor.log"))));
    EXPECT_EQ(read(), "");
}

TEST_F(GameLog, WhatFailsInEveryFrameIsCountedAndWhatAPlayerCausesIsWrittenEachTime)
{
    open();
    base::ManualClock clock;
    // Frame 0 writes the line, frames 9 and 99 write its 10th and 100th occurrence. The taps of
    // frames 0, 50 and 100 are written in full.
    for (int frame = 0; frame < 150; ++frame, clock.advance(100)) {
        app::logError("each frame");
        if (frame % 50 == 0)
            GetZVORLogger()->logLuaEvent(Errors, L"tap");
    }
    std::string texts;
    std::istringstream lines(read());
    for (std::string line; std::getline(lines, line);)
        texts += line.substr(line.find('\t') + 1) + ", ";
    EXPECT_EQ(texts, "each frame, tap, each frame (10 times), tap, each frame (100 times), tap, ");
    EXPECT_EQ(systemLog.text(), read());

    // 1500 lines of over 4000 bytes exceed the 5,242,880 allowed, so older text has to give way to
    // the newest line.
    for (int i = 0; i < 1500; ++i)
        app::logError(std::to_string(i) + std::string(4000, '.'));
    EXPECT_LT(read().size(), size_t{5} << 20);
    EXPECT_THAT(read(), HasSubstr("\t1499..."));
}

TEST_F(GameLog, AFullDiskCostsOnlyTheLinesThatMetIt)
{
    open();
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{0, before.rlim_max};
    // By default this signal ends the process when a write passes the size limit; ignored, it
    // leaves the write to fail with an error.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    app::logError("lost");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    app::logError("written");
    EXPECT_THAT(read(), EndsWith("written\n"));
}

TEST_F(GameLog, LinesOfTwoThreadsStayWhole)
{
    open();
    const auto write = [](char letter) {
        for (int i = 0; i < 200; ++i)
            app::logError(std::string(50, letter) + std::to_string(i));
    };
    std::jthread other(write, 'a');
    write('b');
    other.join();

    std::istringstream lines(read());
    int count = 0;
    for (std::string line; std::getline(lines, line); ++count)
        ASSERT_THAT(line, MatchesRegex("[-0-9 :]+\\(Error\\)\t(a{50}|b{50})[0-9]+"));
    EXPECT_EQ(count, 400);
}

} // namespace
