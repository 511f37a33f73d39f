#include "pfs/translate/translate.h"
#include "tests/pfs/fixture.h"
#include "tests/support/damage.h"

using namespace PFS;
using namespace test;
using testing::ElementsAre;
using testing::Key;

using Meta = Packages;

TEST_F(Meta, TheFileAgreesWithAnIndependentWriter)
{
    runFormats("meta .files.meta");
    ASSERT_EQ(mount(L"/m", "", FST_NATIVE, 0), 0);
    MetaMap records;
    ASSERT_TRUE(CEnv::GetMetaInfos(L"/m", records));
    const MetaMap expected = {
        {L"/ui/a.xml", {11, 0, L"", 70000, 3, makeTsid("ZIP "), 0xC0FFEE, 300, 12}},
        {L"/ui/ab.xml", {21, 0, L"", 0x20000000, 0, kTsidBinaryXml, 0, 0x20000000, 21}},
        {L"/ui/a😀", {41, 0, L"", 6, 0, 0, 0, 6, 41}},
        {L"/ui/a😁", {51, 0, L"", 7, 0, 0, 0, 7, 51}},
        {L"/ui/界", {31, 0, L"", 5, 0, 0, 0, 5, 31}},
    };
    EXPECT_EQ(records, expected);

    CDataBlock ours;
    ASSERT_TRUE(CMetaDataWrite::DoWriteByVersion(ours, records, kMetaVersion11));
    put("ours", base::textOf(ours.bytes()));
    EXPECT_EQ(runFormats("body ours"), runFormats("body .files.meta"));

    CDataBlock older;
    MetaMap reread;
    ASSERT_TRUE(CMetaDataWrite::DoWrite(older, records) && CMetaDataRead::DoRead(older, reread));
    EXPECT_TRUE(reread.at(L"/ui/a.xml").IsV10());
    EXPECT_EQ(reread.at(L"/ui/界").fileHash, 31u);
}

TEST_F(Meta, DamagedFilesAreRefused)
{
    runFormats("meta sound");
    std::string bytes = test::readFile(at("sound"));
    const auto codeFor = [](base::ByteView file) {
        MetaMap records;
        return failure(CMetaDataRead::DoRead(CDataBlock(file), records));
    };
    forEachDamaged(base::bytesOf(bytes),
                   [&](base::ByteView damaged) { EXPECT_THAT(codeFor(damaged), testing::AnyOf(0, -966, -967)); });
    CDataBlock endless;
    ASSERT_TRUE(CMetaDataWrite::DoWrite(endless, {{std::wstring(100'000, L'/'), {}}}));
    EXPECT_EQ(codeFor(endless.bytes()), -967);
    MetaMap longNames;
    for (int i = 0; i < 200; ++i)
        longNames[std::wstring(60'000, L'/') + std::to_wstring(i)];
    CDataBlock swelling;
    ASSERT_TRUE(CMetaDataWrite::DoWrite(swelling, longNames));
    EXPECT_EQ(codeFor(swelling.bytes()), -967) << swelling.GetSize() << " bytes";
    for (int i = 200; i < 300; ++i)
        longNames[std::wstring(60'000, L'/') + std::to_wstring(i)];
    CDataBlock padded;
    ASSERT_TRUE(CMetaDataWrite::DoWrite(padded, longNames));
    padded.Append(base::Bytes(1 << 20));
    EXPECT_EQ(codeFor(padded.bytes()), -967);
    ++bytes[8]; // records
    EXPECT_EQ(codeFor(base::bytesOf(bytes)), -967);
    bytes[2] = 2;
    EXPECT_EQ(codeFor(base::bytesOf(bytes)), -966);
}

TEST_F(Meta, WrittenFilesCheckAfterAnUnmount)
{
    for (const FS_TYPE type : {FST_NATIVE, FST_ZIP}) {
        const std::string device = "device" + std::to_string(type);
        ASSERT_EQ(mount(L"/m", device, type, MT_WRITABLE), 0);
        EXPECT_TRUE(write(L"/m/kept", "content") && write(L"/m/removed", "") && CEnv::RemoveFile(L"/m/removed"));
        ASSERT_TRUE(CEnv::Unmount(L"/m", true));

        ASSERT_EQ(mount(L"/m", device, type, MT_WRITABLE), 0);
        MetaMap records;
        CEnv::GetMetaInfos(L"/m", records);
        EXPECT_THAT(records, ElementsAre(Key(L"/kept")));
        EXPECT_TRUE(PFSX::CheckFile(L"/m/kept"));

        write(L"/m/kept", "CONTENT");
        EXPECT_EQ(failure(PFSX::CheckFile(L"/m/kept")), -1998);
        CEnv::SetFileMetaInfo(L"/m/kept", {.tsid = kTsidBinaryXml});
        uint64_t before = 0, after = 0;
        EXPECT_TRUE(CEnv::GetMetaFileHash(L"/m", before) && CEnv::CheckMetaInfo(L"/m") &&
                    CEnv::GetMetaFileHash(L"/m", after));
        EXPECT_NE(before, after);
        EXPECT_TRUE(PFSX::CheckFile(L"/m/kept"));
        CMetaInfo meta;
        CEnv::GetFileMetaInfo(L"/m/kept", meta);
        EXPECT_EQ(meta.tsid, kTsidBinaryXml);
        CEnv::Reset();
    }
}

TEST_F(Meta, AnOverwrittenFileGetsANewRecordUnlessItWasGivenOne)
{
    for (const FS_TYPE type : {FST_NATIVE, FST_ZIP}) {
        ASSERT_EQ(mount(L"/m", "device" + std::to_string(type), type, MT_WRITABLE), 0);
        ASSERT_TRUE(write(L"/m/a", "old") && CEnv::Commit(L"/m"));
        ASSERT_TRUE(write(L"/m/a", "longer") && CEnv::Commit(L"/m"));
        EXPECT_TRUE(PFSX::CheckFile(L"/m/a"));

        CEnv::SetFileMetaInfo(L"/m/a", {.fileHash = 1, .fileSize = 9});
        ASSERT_TRUE(write(L"/m/a", "cut off") && CEnv::Commit(L"/m"));
        EXPECT_FALSE(PFSX::CheckFile(L"/m/a"));

        MetaMap given = {{L"/a", {.fileHash = 2, .fileSize = 10}}};
        ASSERT_TRUE(write(L"/m/a", "new") && CEnv::SetMetaInfos(L"/m", given) && CEnv::Commit(L"/m"));
        CMetaInfo kept;
        ASSERT_TRUE(CEnv::GetFileMetaInfo(L"/m/a", kept));
        EXPECT_EQ(kept.fileSize, 10u);
        CEnv::Reset();
    }
}

TEST_F(Meta, ACopyChecksWhateverItsSourceWentThrough)
{
    put("plain/b", "from a mount without records");
    ASSERT_EQ(mount(L"/plain", "plain", FST_NATIVE), 0);
    ASSERT_EQ(mount(L"/m", "data", FST_NATIVE, MT_WRITABLE), 0);
    ASSERT_TRUE(write(L"/m/a", "old") && CEnv::Commit(L"/m"));

    ASSERT_TRUE(write(L"/m/a", "longer") && CEnv::FileCopy(L"/m/a", L"/m/copy", false) && CEnv::Commit(L"/m"));
    EXPECT_TRUE(PFSX::CheckFile(L"/m/copy"));
    ASSERT_TRUE(CEnv::FileCopy(L"/m/a", L"/m/copy", false) && CEnv::FileCopy(L"/plain/b", L"/m/copy", false));
    ASSERT_TRUE(CEnv::Commit(L"/m"));
    EXPECT_TRUE(PFSX::CheckFile(L"/m/copy"));
}

TEST_F(Meta, AWritableFolderInsideAMountKeepsTheRecordsOfItsFile)
{
    put("outer/inner/a", "");
    runFormats("meta outer/inner/.files.meta");
    ASSERT_EQ(mount(L"/outer", "outer", FST_NATIVE, kWritable), 0);
    ASSERT_TRUE(CEnv::Mount(L"/m", L"/outer/inner", FST_NATIVE, MT_WRITABLE));
    ASSERT_TRUE(write(L"/m/new", "x") && CEnv::Unmount(L"/m", true));

    ASSERT_EQ(mount(L"/m", "outer/inner", FST_NATIVE, 0), 0);
    CMetaInfo meta;
    EXPECT_TRUE(CEnv::GetFileMetaInfo(L"/m/ui/a.xml", meta) && CEnv::GetFileMetaInfo(L"/m/new", meta));
}

TEST_F(Meta, AMountWithoutMetaLeavesTheFileAlone)
{
    put("data/.files.meta", "precious");
    ASSERT_EQ(mount(L"/m", "data", FST_NATIVE, MT_WRITABLE | MT_NO_META), 0);
    EXPECT_TRUE(CEnv::SetOption(11, L"/m", L"1.1") && CEnv::CheckMetaInfo(L"/m") && CEnv::Unmount(L"/m", true));
    EXPECT_EQ(test::readFile(at("data/.files.meta")), "precious");
}

TEST_F(Meta, AFileThatCantBeReadIsKeptUntilTheRecordsAreMadeAnew)
{
    const std::string ofALaterVersion(base::textOf(fromHex("4d46 0201 1000 00 01 01000000 00000000 03")));
    for (const std::string& content : {std::string("damaged"), ofALaterVersion}) {
        put("data/.files.meta", content);
        ASSERT_EQ(mount(L"/m", "data", FST_NATIVE, MT_WRITABLE), 0);
        EXPECT_TRUE(write(L"/m/new", "x"));
        EXPECT_LT(failure(CEnv::Commit(L"/m")), 0);
        EXPECT_EQ(test::readFile(at("data/.files.meta")), content);
        EXPECT_TRUE(CEnv::CheckMetaInfo(L"/m") && PFSX::CheckFile(L"/m/new") && CEnv::Unmount(L"/m", true));
        EXPECT_NE(test::readFile(at("data/.files.meta")), content);
    }
}

TEST_F(Meta, RecordsAskedOfAMountWithoutMetaComeFromItsFile)
{
    runFormats("meta .files.meta");
    ASSERT_EQ(mount(L"/m", "", FST_NATIVE, MT_NO_META), 0);
    MetaMap records;
    ASSERT_TRUE(CEnv::GetMetaInfos(L"/m", records));
    EXPECT_EQ(records[L"/ui/a.xml"].tsid, makeTsid("ZIP "));
}

TEST_F(Meta, AFullDiskKeepsTheOldFile)
{
    runFormats("meta .files.meta");
    const std::string before = test::readFile(at(".files.meta"));
    ASSERT_EQ(mount(L"/m", "", FST_NATIVE, MT_WRITABLE), 0);
    CEnv::SetFileMetaInfo(L"/m/new", {.fileHash = 1});
    {
        const FileSizeLimit limit(20, SIG_IGN);
        EXPECT_EQ(failure(CEnv::Commit(L"/m")), EFBIG);
    }
    EXPECT_EQ(test::readFile(at(".files.meta")), before);
    EXPECT_EQ(run("ls .files.meta*"), ".files.meta\n");
}

TEST_F(Meta, AVersionThatWasAskedForSurvivesACheck)
{
    put("data/file", "content");
    ASSERT_EQ(mount(L"/m", "data", FST_NATIVE, MT_WRITABLE), 0);
    ASSERT_TRUE(CEnv::SetOption(11, L"/m", L"1.1") && CEnv::CheckMetaInfo(L"/m") && CEnv::Unmount(L"/m", true));
    EXPECT_THAT(test::readFile(at("data/.files.meta")), testing::StartsWith("MF\1\1"));
}

TEST_F(Meta, RecordsAreGatheredAcrossMounts)
{
    put("outer/ui/A", "12345");
    put("outer/uix", "");
    put("inner/b", "");
    std::filesystem::create_directory_symlink(at("inner"), at("outer/ui/link"));
    mount(L"/g", "outer", FST_NATIVE);
    mount(L"/g/ui/deep", "inner", FST_NATIVE);
    ASSERT_TRUE(CEnv::Mount(L"/view", L"/g/ui", FST_NATIVE, 0));

    MetaMap records;
    ASSERT_TRUE(CEnv::GetMetaInfosEx(L"/g/ui", records));
    EXPECT_THAT(records, ElementsAre(Key(L"/a"), Key(L"/deep/b")));
    EXPECT_EQ(records[L"/a"].fileSize, 5u);
    ASSERT_TRUE(CEnv::GetMetaInfos(L"/view", records));
    EXPECT_THAT(records, ElementsAre(Key(L"/a")));
}
