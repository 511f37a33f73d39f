#include "pfs/device.h"
#include "pfs/mount_manager.h"
#include "pfs/native/temp_file.h"
#include "pfs/update_log.h"
#include "tests/pfs/fixture.h"

#include <thread>

using namespace PFS;
using namespace test;

using Mounts = Packages;

TEST_F(Mounts, PathsResolveToTheLongestMountPointAndNeverLeaveIt)
{
    put("outer/bc.txt", "outer");
    put("outer/b/c.txt", "hidden");
    put("outer/folder/x", "");
    put("inner/c.txt", "inner");
    put("secret", "secret");
    ASSERT_EQ(mount(L"/a", "outer", FST_NATIVE), 0);
    ASSERT_EQ(mount(L"/a/b", "inner", FST_NATIVE), 0);

    const std::pair<std::wstring, std::string> cases[] = {
        {L"/a/b/c.txt", "inner"},     {L"/a/bc.txt", "outer"},
        {L"/A\\B/C.TXT", "inner"},    {L"/a//b/./x/../c.txt", "inner"},
        {L"/../a/bc.txt", "outer"},   {L"/a/../secret", "error -992"},
        {L"/ab/c.txt", "error -992"}, {L"/a/missing", "error 2"},
        {L"/a/folder", "error 21"},   {L"/", "error -981"},
        {L"a/bc.txt", "error -981"},  {L"/a/b/", "error -981"},
    };
    for (const auto& [path, expected] : cases)
        EXPECT_EQ(read(path), expected) << base::toUtf8(path);
    EXPECT_FALSE(mounted(L"/a").IsFileExisting(L"/../secret"));
}

TEST_F(Mounts, RefusalsHaveTheirCodes)
{
    put("data/file", "not an archive, though long enough for one");
    ASSERT_EQ(mount(L"/ext", "data", FST_NATIVE), 0);

    const struct {
        std::wstring point, device;
        FS_TYPE type;
        unsigned flags;
        int code;
    } cases[] = {
        {L"/", L"/ext", FST_NATIVE, 0, -997},
        {L"/Up", L"/ext", FST_NATIVE, 0, -997},
        {L"/x", L"", FST_NATIVE, 0, -998},
        {L"/x", L"./data", FST_NATIVE, 0, -998},
        {L"/x", L"/ext/../../etc", FST_NATIVE, 0, -998},
        {L"/ext", L"/ext", FST_NATIVE, 0, -1000},
        {L"/x", L"/ext", FST_BRIEF_DIRECTORY, 0, -996},
        {L"/x", L"/ext/missing", FST_NATIVE, 0, -988},
        {L"/x", L"/ext/new", FST_NATIVE, MT_WRITABLE, -990},
        {L"/x", L"/ext/file", FST_RUN_ZIP, 0, -999},
        {L"/x", L"/ext/file", FST_ZIP, 0, -999},
        {L"/x", native("data/file"), FST_RUN_ZIP, MT_WRITABLE, -990},
        {L"/x", native("missing"), FST_RUN_ZIP, 0, ENOENT},
    };
    for (const auto& c : cases)
        EXPECT_EQ(failure(CEnv::Mount(c.point, c.device, c.type, c.flags)), c.code) << base::toUtf8(c.device);
    EXPECT_EQ(failure(write(L"/ext/file", "")), -990);
    EXPECT_EQ(failure(CEnv::RemoveFile(L"/ext/file")), -990);
    EXPECT_EQ(failure(CEnv::Unmount(L"/x", true)), -995);
}

TEST_F(Mounts, OpenFilesAndInnerMountsKeepAMountButImagesDoNot)
{
    put("data/sub/file", prose(500'000));
    ASSERT_EQ(mount(L"/ext", "data", FST_NATIVE), 0);
    ASSERT_TRUE(CEnv::Mount(L"/sub", L"/ext/sub", FST_NATIVE, 0));
    EXPECT_EQ(failure(CEnv::Unmount(L"/ext", true)), -993);

    FilePtr file = CEnv::OpenFile(L"/sub/file");
    const CImageData image = file->GetImage();
    EXPECT_EQ(failure(CEnv::Unmount(L"/sub", true)), -993);
    file.reset();
    EXPECT_TRUE(CEnv::Unmount(L"/sub", true));
    EXPECT_TRUE(CEnv::Unmount(L"/ext", true));
    EXPECT_EQ(textOf(image), prose(500'000));
}

TEST_F(Mounts, ALargeImageKeepsItsBytesWhenItsFileIsCutOrRewritten)
{
    const std::string content = noise(500'000);
    ASSERT_EQ(mount(L"/ext", "data", FST_NATIVE, kWritable), 0);
    ASSERT_TRUE(write(L"/ext/file", content));
    const CImageData image = PFS::readFile(L"/ext/file").value();
    ASSERT_TRUE(write(L"/ext/file", base::textOf(image.bytes()).substr(1)));
    EXPECT_TRUE(textOf(image) == content);

    const FilePtr file = CEnv::OpenFile(L"/ext/file", FM_EXISTING, FA_READ_WRITE);
    const CImageData rewritten = file->GetImage();
    ASSERT_TRUE(file->SetEnd());
    EXPECT_TRUE(textOf(rewritten) == content.substr(1));

    put("data/entry", content);
    run("cd data && zip -q0 p.zip entry");
    ASSERT_TRUE(CEnv::Mount(L"/p", L"/ext/p.zip", FST_RUN_ZIP, 0));
    ASSERT_TRUE(write(L"/ext/p.zip", "a download begins"));
    EXPECT_TRUE(read(L"/p/entry") == content);
}

TEST_F(Mounts, ABaseFilterOverlaysItsMountOnceEnabled)
{
    put("ui/a", "old a");
    put("ui/b", "old b");
    put("ext/patch/a", "new a");
    mount(L"/ui", "ui", FST_NATIVE);
    mount(L"/ext", "ext", FST_NATIVE);
    ASSERT_TRUE(CEnv::SetOption(10, L"/ui", L"/ext/patch"));
    EXPECT_EQ(read(L"/ui/a"), "old a");
    ASSERT_TRUE(CEnv::SetOption(0, L"base-filter", L"1"));
    EXPECT_EQ(read(L"/ui/a"), "new a");
    EXPECT_EQ(read(L"/ui/b"), "old b");
    ASSERT_TRUE(CEnv::SetBaseFilter(L"/ui", L"/nowhere"));
    EXPECT_EQ(read(L"/ui/a"), "old a");
}

TEST_F(Mounts, OptionsAreCheckedAndReadBack)
{
    mount(L"/ui", "ui", FST_NATIVE);
    const std::tuple<int, std::wstring, std::wstring, int> cases[] = {
        {0, L"base-filter", L"true", 0}, {0, L"base-filter", L"TRUE", -1197},
        {0, L"other", L"1", -1198},      {2, L"x", L"1", -1198},
        {5, L"x", L"1", -1199},          {12, L"x", L"1", -1199},
        {10, L"/ui", L"/patch", 0},      {10, L"/ui", L"/ui", -1098},
        {10, L"/no", L"/patch", -1099},  {11, L"/ui", L"1.1", 0},
        {11, L"/", L"1.1", 0},           {11, L"/ui", L"1.2", -1197},
        {11, L"/ui", L"2.0", -1197},     {11, L"/no", L"1.0", -1198},
    };
    for (const auto& [group, name, value, code] : cases) {
        SCOPED_TRACE(base::toUtf8(name + L"=" + value));
        EXPECT_EQ(failure(CEnv::SetOption(group, name, value)), code);
        if (std::wstring stored; code == 0) {
            EXPECT_TRUE(CEnv::GetOption(group, name, stored));
            EXPECT_EQ(stored, value);
        }
    }
}

TEST_F(Mounts, NamesConvertBothWaysThroughFolderMounts)
{
    put("Data/sub/f", "");
    mount(L"/ext", "Data", FST_NATIVE);
    ASSERT_TRUE(CEnv::Mount(L"/sub", L"/ext/sub", FST_NATIVE, 0));
    std::wstring name;
    EXPECT_TRUE(CEnv::PFSFileNameToNativeFileName(L"/sub/f", name));
    EXPECT_EQ(name, native("Data/sub/f"));
    EXPECT_TRUE(CEnv::NativeFileNameToPFSFileName(native("DATA/sub/F"), name));
    EXPECT_EQ(name, L"/sub/f");
    EXPECT_EQ(failure(CEnv::NativeFileNameToPFSFileName(native("Database/f"), name)), -986);
}

TEST_F(Mounts, CopyingNeverHarmsTheSource)
{
    mount(L"/ext", "data", FST_NATIVE, kWritable);
    ASSERT_TRUE(write(L"/ext/sub/a", prose(100'000)));
    ASSERT_TRUE(CEnv::Mount(L"/sub", L"/ext/sub", FST_NATIVE, kWritable));
    CEnv::SetFileMetaInfo(L"/ext/sub/a", {.fileHash = 7});

    EXPECT_TRUE(CEnv::FileCopy(L"/ext/sub/a", L"/sub/A", false));
    EXPECT_TRUE(CEnv::FileCopy(L"/ext/sub/a", L"/ext/b", true));
    EXPECT_EQ(read(L"/ext/b"), prose(100'000));
    CMetaInfo meta;
    EXPECT_TRUE(CEnv::GetFileMetaInfo(L"/ext/b", meta));
    EXPECT_EQ(meta.fileHash, 7u);

    EXPECT_EQ(failure(CEnv::FileCopy(L"/ext/missing", L"/ext/b", false)), ENOENT);
    EXPECT_EQ(failure(CEnv::FileCopy(L"/ext/sub/a", L"/ext/b", true)), -987);
    EXPECT_EQ(read(L"/ext/b"), prose(100'000));
}

TEST_F(Mounts, ACopyThatFailsKeepsItsTargetAndTellsTheUpdateLog)
{
    struct Log : UPDATE::Logger {
        void write(Level level, const wchar_t* format, va_list arguments) override
        {
            wchar_t line[200];
            std::vswprintf(line, std::size(line), format, arguments);
            text += std::to_string(level) + " " + base::toUtf8(line);
        }
        std::string text;
    } log;

    put("data/large%s", prose(5000));
    put("data/target", "old");
    run("cd data && zip -qP secret locked.zip large%s");
    mount(L"/ext", "data", FST_NATIVE, kWritable);
    ASSERT_TRUE(CEnv::Mount(L"/p", L"/ext/locked.zip", FST_RUN_ZIP, 0));

    EXPECT_EQ(failure(CEnv::FileCopyWithoutWMeta(L"/ext/missing", L"/ext/target", false)), ENOENT);
    EXPECT_EQ(failure(CEnv::FileCopy(L"/ext/missing", L"/ext/target", false)), ENOENT);
    EXPECT_EQ(failure(CEnv::FileCopy(L"/ext/target", L"/p/new", false)), -984);
    EXPECT_EQ(failure(CEnv::FileCopy(L"/p/large%s", L"/ext/target", false)), -985);
    {
        const FileSizeLimit limit(1000, SIG_IGN);
        EXPECT_EQ(failure(CEnv::FileCopy(L"/ext/large%s", L"/ext/target", false)), EFBIG);
    }
    EXPECT_EQ(read(L"/ext/target"), "old");
    EXPECT_EQ(log.text, "0 CEnv::FileCopy open src file /ext/missing fail\n"
                        "0 CEnv::FileCopy open dst file /p/new fail\n"
                        "0 CEnv::FileCopy read file /p/large%s fail, FILE_SIZE_ERROR, srcSize = 5000\n"
                        "0 CEnv::FileCopy write file /ext/target fail, FILE_SIZE_ERROR\n");
}

TEST_F(Mounts, TheNextCopyIntoAFolderRemovesWhatAKilledOneLeft)
{
    put("data/large", noise(60'000));
    put("data/a.unfinished-notes", "somebody's");
    mount(L"/ext", "data", FST_NATIVE, kWritable);
    const auto copyAndDie = [] {
        const FileSizeLimit limit(50'000, [](int) { raise(SIGKILL); });
        CEnv::FileCopy(L"/ext/large", L"/ext/copy", false);
    };
    EXPECT_EXIT(copyAndDie(), testing::KilledBySignal(SIGKILL), "");
    EXPECT_THAT(run("ls data"), testing::HasSubstr("copy.unfinished"));

    EXPECT_TRUE(CEnv::FileCopy(L"/ext/large", L"/ext/another", false));
    EXPECT_EQ(run("ls data"), "a.unfinished-notes\nanother\nlarge\n");
}

TEST_F(Mounts, RecreatingAFolderEmptiesItWithoutFollowingLinks)
{
    put("precious/file", "keep");
    put("cache/old/file", "");
    std::filesystem::create_directory_symlink(at("precious"), at("cache/link"));
    ASSERT_EQ(mount(L"/cache", "cache", FST_NATIVE, kWritable | MT_RECREATE), 0);
    EXPECT_TRUE(std::filesystem::is_empty(at("cache")));
    EXPECT_EQ(test::readFile(at("precious/file")), "keep");
}

TEST_F(Mounts, NativeFilesCutReportAFullDiskAndTemporaryOnesVanish)
{
    PFSX::CNativeFile full;
    ASSERT_TRUE(full.Open(L"/dev/full", FM_EXISTING, FA_WRITE));
    EXPECT_EQ(full.Write("x", 1), -1);
    EXPECT_EQ(lastError(), ENOSPC);

    CTempFile file;
    ASSERT_TRUE(file.Open());
    const int number = std::stoi(file.GetFileName().substr(native("temp/pfs").size()));
    const std::string taken = "temp/pfs" + std::to_string(number + 1);
    put(taken, "someone else's");
    ASSERT_TRUE(file.Open());
    file.Write("abcdef", 6);
    file.Seek(2, FSM_SET);
    EXPECT_TRUE(file.SetEnd());
    EXPECT_EQ(textOf(file.GetImage()), "ab");
    file.Close();
    EXPECT_EQ(run("cat temp/*"), "someone else's");
}

TEST_F(Mounts, ADescriptionMountsPackagesInsidePackagesForTwoThreads)
{
    constexpr int kFiles = 40;
    const auto content = [](int i) { return i % 2 ? prose(3000 * i) : noise(3000 * i, i); };
    for (int i = 0; i < kFiles; ++i)
        put("files/" + std::to_string(i), content(i));
    put("app/assets/ui/0", "the folder loses against the package");
    put("app/cfg/mount.lmx", R"(<mounts><!--mount--><path name="x"/>
        <option group="5" name="x" ignorable="TRUE"/>
        <mount device="/pkg/assets/missing" dir="/Bad"/>
        <MOUNT device="/pkg/assets/ui" dir="/ui" mt="2"/>
        <mount device="/pkg/assets/map" dir="/map" mt="6"/>
        <mount device="/pkg/cfg" dir="/cfg" mt="2" filter="/patch"/>
        <mount device="/pkg/optional" dir="/optional" mt="18"/></mounts>)");
    run("zip -qj app/assets/ui.mp4 files/* && cp app/assets/ui.mp4 app/assets/map.pfs && "
        "cd app && zip -qrD -n .mp4 ../app.apk .");
    ASSERT_EQ(mount(L"/pkg", "app.apk", FST_RUN_ZIP), 0);

    PFSX::CMountManager manager;
    EXPECT_EQ(manager.MountDevicesFromXML(L"/pkg/cfg/missing"), -991);
    EXPECT_EQ(manager.MountDevicesFromXML(L"/pkg/cfg/mount.lmx"), -997);
    std::wstring filter;
    EXPECT_TRUE(CEnv::GetBaseFilter(L"/cfg", filter));
    EXPECT_TRUE(CEnv::IsFileExisting(L"/cfg/mount.lmx"));

    const auto readEverything = [&] {
        for (int i = 0; i < kFiles; ++i) {
            EXPECT_EQ(read(L"/ui/" + std::to_wstring(i)), content(i));
            EXPECT_EQ(read(L"/map/" + std::to_wstring(i)), content(i));
        }
    };
    std::thread other(readEverything);
    readEverything();
    other.join();
    EXPECT_EQ(PFS::readFile(L"/map/1")->GetData(), PFS::readFile(L"/map/1").value().GetData()) << "cached";

    FilePtr open = CEnv::OpenFile(L"/ui/1");
    EXPECT_FALSE(manager.Unmount());
    open.reset();
    EXPECT_TRUE(manager.Unmount());
    EXPECT_TRUE(CEnv::Unmount(L"/pkg", true));
}

TEST_F(Mounts, DevicesOpenPlacesThatAreNotInTheTree)
{
    put("data/folder/a", "in folder");
    run("cd data && zip -qj pack.zip folder/a");
    mount(L"/ext", "data", FST_NATIVE, kWritable);

    const std::tuple<std::wstring, unsigned, int> cases[] = {
        {L"/ext/folder", 0, 0},
        {L"/ext/folder", kWritable, 0},
        {L"/ext/pack.zip", 0, 0},
        {L"/ext/pack.zip", kWritable, 0},
        {L"/ext/pack.zip", CDevice::ofType(FST_RUN_ZIP), 0},
        {L"/ext/pack.zip", CDevice::ofType(FST_INTERNET_DIRECTORY), -996},
        {L"/ext/missing", 0, -1297},
        {L"/ext/../data", 0, -998},
        {L"", 0, -1300},
    };
    for (const auto& [name, flags, code] : cases) {
        SCOPED_TRACE(base::toUtf8(name));
        CDevice device;
        EXPECT_EQ(failure(device.Mount(name, flags)), code);
        CDeviceFile file;
        EXPECT_EQ(failure(file.Open(&device, L"/../a")), code == 0 ? 0 : -1296);
        EXPECT_EQ(textOf(file.GetImage()), code == 0 ? "in folder" : "");
    }

    CDevice package;
    ASSERT_TRUE(package.Mount(L"/ext/pack.zip", kWritable));
    EXPECT_EQ(failure(package.Mount(L"/ext/folder", 0)), -1295);
    package.OpenFile(L"/b", FM_ANEW, FA_WRITE)->Write("new", 3);
    EXPECT_TRUE(package.RemoveFile(L"/a"));
    EXPECT_TRUE(package.Unmount());
    EXPECT_EQ(run("unzip -p data/pack.zip"), "new");
}
