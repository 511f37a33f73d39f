/*
 * Reads files through FileIOManager, which mounts folders and packages in Init and so needs its
 * configuration files in place before that call. Synchronous reads return their content directly.
 * Asynchronous ones are done by a worker and wait until OnUpdate hands them back on a later frame,
 * where NotingRead turns each outcome into a note in handedBack. A manual clock decides how long
 * handing back appears to take.
 */
#include "base/clock.h"
#include "base/paths.h"
#include "engine/anim/ani_pack.h"
#include "engine/io/file_io_manager.h"
#include "pfs/env.h"
#include "tests/fixture/sample_storage.h"
#include "tests/support/captured_log.h"

#include <gmock/gmock.h>

using namespace Lorivane;
using testing::ElementsAre;

namespace {

using Notes = std::vector<std::string>;

struct NotingRead : FileIOManager::AsyncReadTask {
    NotingRead(const std::wstring& path, std::function<void(std::string)> note) : AsyncReadTask(path), note(note) {}
    void OnReady() override { note(std::string(base::textOf(buffer.bytes()))); }
    void OnDiscard() override { note("discarded"); }

    std::function<void(std::string)> note;
};

struct FileIO : testing::Test {
    std::string read(const std::wstring& path)
    {
        XBuffer content;
        return files.GetFileImage(path, content) ? std::string(base::textOf(content.bytes())) : "failed";
    }

    // Submits a read and returns a pointer to it, though the manager owns it from then on; use the
    // pointer only until the read is handed back. The clock advances while the note is taken,
    // which makes the receiver look slow.
    NotingRead* readLater(const std::wstring& path, int takesMilliseconds = 0)
    {
        auto task = std::make_unique<NotingRead>(path, [=, this](std::string note) {
            handedBack.push_back(note);
            clock.advance(takesMilliseconds);
        });
        NotingRead* submitted = task.get();
        EXPECT_TRUE(files.AsyncReadFile(std::move(task)));
        return submitted;
    }

    base::ManualClock clock;
    test::SampleStorage storage;
    Notes handedBack;
    // Declared last and so destroyed first: reads that are still waiting refer to handedBack and
    // clock.
    FileIOManager files;
};

TEST_F(FileIO, ReadsWholeFilesAndFailsForMissingAndEmptyOnes)
{
    storage.write("/image/a.txt", "content");
    storage.write("/image/empty.txt", "");
    ASSERT_TRUE(files.Init());
    EXPECT_EQ(read(L"/image/a.txt"), "content");
    // An empty file counts as a failed read, just like a missing one.
    EXPECT_EQ(read(L"/image/empty.txt"), "failed");
    EXPECT_EQ(read(L"/image/none.txt"), "failed");
}

TEST_F(FileIO, ASlipInTheMountListIsTold)
{
    // The first list is sound XML, but its device can't be mounted. The second never closes its
    // elements and can't be parsed. Either one makes Init fail as a whole.
    const std::pair<const char*, const char*> cases[] = {
        {"<r><mount dir='/story' device='/ext/story' mt='2'/></r>", "Mount /ext/story to /story failed!"},
        {"<r><mount dir='/cfg' device='/ext/cfg'>", "the mount list /ext/cfg/mount_android.lmx can't be read"},
    };
    for (const auto& [list, told] : cases) {
        storage.write("/cfg/mount_android.lmx", list);
        const test::CapturedLog log;
        EXPECT_FALSE(FileIOManager().Init());
        EXPECT_THAT(log.text(), testing::HasSubstr(told));
    }
}

TEST_F(FileIO, TakesTheInstalledPackagesDescriptionWhenTheStorageFolderHasNone)
{
    storage.remove("/cfg/mount_android.lmx");
    // A failed Init can be repeated: the same manager succeeds below, once a package is there.
    EXPECT_FALSE(files.Init());

    const test::TemporaryFolder installed;
    const auto resources = installed / "assets/zvor_assets/artres";
    test::writeFile(resources / "image/a.txt", "installed");
    test::writeFile(resources / "cfg/mount_android.lmx",
                    R"(<r><mount dir="/image" device="/pkg/assets/zvor_assets/artres/image" mt="2"/></r>)");
    // The tool runs inside the folder, so the names in the archive begin with "assets/", as the
    // device path after "/pkg/" requires.
    ASSERT_EQ(test::runTool("python3 -m zipfile -c game.apk assets", installed.path()).status, 0);
    CFileUtil::SetHostPaths(storage.path(), installed / "game.apk");

    const test::CapturedLog log;
    ASSERT_TRUE(files.Init());
    EXPECT_THAT(log.text(), testing::Not(testing::HasSubstr("ERROR")));
    EXPECT_EQ(read(L"/image/a.txt"), "installed");
}

TEST_F(FileIO, StartsAgainAfterAnExitThatCouldNotSaveEverything)
{
    const test::TemporaryFolder saved;
    test::writeFile(saved / ".files.meta", "damaged");
    storage.write("/cfg/mount_android.lmx",
                  "<r><mount dir='/saved' device='" + saved.path().string() + "' mt='1'/></r>");
    // The first start finds the damaged file, the second whatever the first left behind. Both must
    // be able to create the same file.
    for (int start = 0; start < 2; ++start) {
        FileIOManager restarted;
        ASSERT_TRUE(restarted.Init()) << start;
        EXPECT_TRUE(PFS::CEnv::OpenFile(L"/saved/new", PFS::FM_CREATE, PFS::FA_READ_WRITE));
    }
}

TEST_F(FileIO, UnscramblesOnlyWhenTheFlagFileSaysSo)
{
    // Unscrambling inverts every bit, so 00 ff 7f becomes ff 00 80. Anything but a readable 1
    // leaves the bytes as they are.
    const std::pair<const char*, const char*> cases[] = {
        {"<e>1</e>", "ff0080"}, {"<e>0</e>", "00ff7f"}, {"<e/>", "00ff7f"}, {"1 and no XML", "00ff7f"}};
    storage.write("/image/a.bin", test::fromHex("00ff7f"));
    for (const auto& [flag, expected] : cases) {
        storage.write("/cfg/encrypt.x", flag);
        FileIOManager restarted;
        XBuffer content;
        ASSERT_TRUE(restarted.Init() && restarted.GetFileImage(L"/image/a.bin", content));
        EXPECT_EQ(test::toHex(content.bytes()), expected) << flag;
    }
}

TEST_F(FileIO, ObjectsLoadFromScrambledPackagesAndFromThePlainCacheFolder)
{
    std::string pack = storage.read("/effect/ani/spark.xap");
    // This copy is written before the bytes are inverted. It must load although the flag is set,
    // since files in the cache folder are not unscrambled.
    test::writeFile(CFileUtil::MakePath(CFileUtil::GetCacheDir(), "plain.xap"), pack);
    for (char& byte : pack)
        byte = ~byte;
    storage.write("/effect/scrambled.xap", pack);
    storage.write("/cfg/encrypt.x", "<e>1</e>");
    ASSERT_TRUE(files.Init());

    EXPECT_TRUE(PAniPack().Load(L"/effect/scrambled.xap"));
    EXPECT_TRUE(PAniPack().LoadFromNativePath(L"plain.xap"));
    EXPECT_FALSE(PAniPack().LoadFromNativePath(L"none.xap"));
}

TEST_F(FileIO, HandsBackAFewReadsAFrame)
{
    storage.write("/image/a.txt", "a");
    ASSERT_TRUE(files.Init());
    // The first four reads cost no time, so only the limit on their number can end the first
    // frame. The others take 2 ms each and run into the time limit.
    for (int count = 0; count < 25; ++count)
        readLater(L"/image/a.txt", count < 4 ? 0 : 2);
    files.waitForWorker();
    EXPECT_TRUE(handedBack.empty());

    // At most four; then, with 21 waiting, as many as begin within 3 ms; with 19, within 2 ms; with 9, one.
    std::vector<int> perFrame;
    // Of 25 reads, 18 are handed back in nine frames, leaving 21, 19, 17, 15, 13, 11, 9, 8 and 7.
    // With 2 ms to spend, one read begins at 0 and another at 2, which makes two.
    while (files.finishedReadCount() > 7) {
        files.OnUpdate();
        perFrame.push_back(files.readsThisFrame());
    }
    EXPECT_THAT(perFrame, ElementsAre(4, 2, 2, 2, 2, 2, 2, 1, 1));
}

TEST_F(FileIO, ADiscardedReadIsNeverReadyAndAFailedOneIsEmpty)
{
    storage.write("/image/a.txt", "a");
    ASSERT_TRUE(files.Init());
    core::CSemaphore goOn;
    // Holds up the worker until goOn fires. Otherwise it could finish the first read before that
    // is marked as discarded.
    files.AddTask([&] { goOn.wait(); });

    readLater(L"/image/a.txt")->discarded = true;
    NotingRead* discardedLate = readLater(L"/image/a.txt");
    readLater(L"/image/none.txt");
    readLater(L"/image/a.txt");
    goOn.fire();
    files.waitForWorker();
    // A read discarded before the worker reaches it is reported without waiting for OnUpdate.
    EXPECT_THAT(handedBack, ElementsAre("discarded"));

    // This one has already been read, so OnUpdate has to notice the mark. A failed read still
    // arrives through OnReady, with an empty buffer.
    discardedLate->discarded = true;
    files.OnUpdate();
    EXPECT_THAT(handedBack, ElementsAre("discarded", "discarded", "", "a"));
}

TEST_F(FileIO, LogsLoadsOnceTheLogFileExists)
{
    const std::string log = CFileUtil::MakePath(CFileUtil::GetCacheDir(), "fileload.log");
    // Logging depends on this file being there; its old content is replaced.
    test::writeFile(log, "an earlier run");
    ASSERT_TRUE(files.Init());
    read(L"/cfg/encrypt.x");
    read(L"/sound/left_out.mp3");
    read(L"/image/none.png");

    const std::string time = "[0-9]{4}-[0-9]{2}-[0-9]{2} [0-9:]{8}";
    // The expression must match the whole file, so a line for the mp3 or a remainder of the
    // earlier run would fail the test.
    EXPECT_THAT(test::readFile(log),
                testing::MatchesRegex(time + " : Success     SyncRead       /cfg/encrypt.x \n\n" + time +
                                      " : Failed      SyncRead       /image/none.png \n\n"));
}

TEST_F(FileIO, AnObjectIsSavedToAnOpenFileAndLoadedFromItsStart)
{
    ASSERT_TRUE(files.Init());
    PAniPack saved, loaded;
    ASSERT_TRUE(files.LoadPObject(L"/effect/ani/walker.xap", saved));
    const std::unique_ptr<std::FILE, int (*)(std::FILE*)> file(std::tmpfile(), std::fclose);
    // Nothing rewinds the file between the two calls, so Load has to go back to the start by
    // itself.
    ASSERT_TRUE(saved.Save(file.get()) && loaded.Load(file.get()));
    EXPECT_EQ(loaded.sections.size(), 20u);
}

TEST(OldPaths, AreTranslatedByTheirFirstLetters)
{
    // The second letter matters after an s: "sh" leads to /config, "so" stays at the top and "sk"
    // has no translation. Capitals are kept, and backslashes become slashes.
    const std::pair<const wchar_t*, const wchar_t*> cases[] = {{L"e\\a.img", L"/3d/e/a.img"},
                                                               {L"Model\\b", L"/Model/b"},
                                                               {L"SHader", L"/config/SHader"},
                                                               {L"sound", L"/sound"},
                                                               {L"sky", L""},
                                                               {L"", L""}};
    for (const auto& [old, translated] : cases)
        EXPECT_EQ(FileIOManager::Translate3DPathToQZPath(old), translated);
}

} // namespace
