/*
 * Tests the data that drives updates: the catalogue that chains patches between versions, the
 * lists of files with their hashes, and version numbers and descriptions. Documents are parsed
 * from memory or written through a mount or native path, compared as text and read back. The
 * expected strings therefore fix the written format down to byte order marks, line ends and
 * omitted fields.
 */
#include "pfs/memory_file.h"
#include "pfs/update/patch_catalogue.h"
#include "pfs/update/setup_list.h"
#include "pfs/update/version_info.h"
#include "tests/pfs/fixture.h"

using namespace PFS;
using namespace PFSX;
using namespace test;

using Updates = Packages;

namespace {

// Joins the names without a separator, so one comparison checks both the choice and the order of
// the records.
std::wstring namesOf(const auto& records)
{
    std::wstring names;
    for (const auto& record : records)
        names += record.name;
    return names;
}

std::wstring fromUtf16(std::string_view bytes)
{
    return base::fromUtf16LE(bytes.data(), bytes.size() / 2);
}

} // namespace

TEST_F(Updates, TheCatalogueChainsPatches)
{
    CImageFile file(imageOf(R"(<data version="5">
        <patches><!--a--><!--b--><p id="10" name="a" from="1" to="3"/><p id="11" name="b" from="3" to="4"/>
            <p id="12" name="c" from="2" to="3"/></patches>
        <updates version="4"><u from="1" to="4" use="12,11"/><u from="5" to="6" use="10"/></updates>
        <updates version="5"><u from="1" to="2" use="99"/><u from="1" to="3" use="10"/>
            <u from="3" to="4" use="11,12,"/></updates></data>)"));
    CPatchMetaFile catalogue;
    ASSERT_TRUE(catalogue.LoadFrom(file));
    // The updates of version 5, the version of the data, decide. From 1 to 4 the steps are 1 to 3
    // by patch 10 and 3 to 4 by patch 11, giving "ab"; the older section would have given "cb".
    // The step from 1 to 2 names an unknown patch and leads no further. No step reaches 5, and
    // from 4 to 4 there is nothing to do, so both give false.
    const std::tuple<unsigned, unsigned, std::wstring> cases[] = {
        {1, 4, L"ab"}, {3, 4, L"b"}, {1, 5, L""}, {5, 6, L""}, {4, 4, L""}};
    for (const auto& [from, to, expected] : cases) {
        std::vector<PatchInfo> patches;
        EXPECT_EQ(catalogue.GetPatchInfosFromVersion(patches, from, to), !expected.empty());
        EXPECT_EQ(namesOf(patches), expected);
    }

    // Two patches with the same id make the whole catalogue fail to load.
    file.Open(imageOf(R"(<data><patches><p id="1"/><p id="1"/></patches></data>)"));
    EXPECT_FALSE(catalogue.LoadFrom(file));
}

TEST_F(Updates, SetupListsAreWrittenAndReadBack)
{
    mount(L"/u", "u", FST_NATIVE, MT_WRITABLE);
    // Hashes are written byte by byte from the lowest, so 0x0102030405060708 becomes
    // 0807060504030201, and the flags as a signed number, so 0xFFFFFFFF becomes -1. Fields that
    // are zero are left out, as the second entry shows.
    SetupMetaVector list{{L"/a&b", 0x0102030405060708, 1, 0xFFFFFFFF}, {L"/c"}};
    list.SetOriginal(true);
    ASSERT_TRUE(CSetupMetaFile::DoWrite(L"/u/.setup.meta", list));
    EXPECT_EQ(fromUtf16(read(L"/u/.setup.meta")),
              L"\uFEFF<data v=\"1.0\" o=\"1\">\r\n"
              L"\t<f n=\"/a&amp;b\" h=\"0807060504030201\" h2=\"0100000000000000\" l=\"-1\"/>\r\n"
              L"\t<f n=\"/c\"/>\r\n</data>\r\n");

    SetupMetaVector reread;
    ASSERT_TRUE(CSetupMetaFile::DoRead(L"/u/.setup.meta", reread));
    ASSERT_EQ(reread, list);
    EXPECT_TRUE(reread.IsOriginal() && !reread[0].IsChanged(list[0]));

    // A format version above the 1.0 that is written is refused.
    write(L"/u/newer", R"(<data v="1.1"/>)");
    EXPECT_EQ(failure(CSetupMetaFile::DoRead(L"/u/newer", reread)), -967);
}

TEST_F(Updates, AFullDiskKeepsTheOldDescriptions)
{
    put("u/old", "old");
    mount(L"/u", "u", FST_NATIVE, kWritable);
    {
        // Ten bytes are too few even for an empty list, since its data element is still written.
        // The limit ends with this block.
        const FileSizeLimit limit(10, SIG_IGN);
        EXPECT_EQ(failure(CSetupMetaFile::DoWrite(L"/u/old", {})), EFBIG);
        EXPECT_EQ(failure(WriteVersionMetaFile(native("u/old"), {}, 0)), EFBIG);
    }
    EXPECT_EQ(read(L"/u/old"), "old");
}

TEST_F(Updates, SetupListsAreCompared)
{
    const SetupMetaVector a{{L"a"}, {L"b", 1, 2}, {L"c", 1, 0, 1}};
    SetupMetaVector b{{L"b", 1, 0}, {L"c", 1, 0, 2}, {L"d"}}, result;
    // Keeps what is new or changed in a: "a" is missing from b, and "c" has other flags. "b"
    // counts as unchanged although its second hash is 2 here and 0 there.
    SubtractSetupMeta(a, b, result);
    EXPECT_EQ(namesOf(result), L"ac");
    // Goes by name alone, so "c" is removed in spite of its different flags.
    PurgeSetupMeta(result, b);
    EXPECT_EQ(namesOf(result), L"a");
    // Entries of b keep their places and new ones go to the end. For "c", present in both, the
    // values of a win, so its flags change from 2 to 1.
    MergeSetupMeta(a, b);
    EXPECT_EQ(namesOf(b), L"bcda");
    EXPECT_EQ(b[1].flags, 1u);
}

TEST_F(Updates, VersionNumbersParse)
{
    // The parts take 8, 8 and 16 bits. 70000 is 0x11170 and doesn't fit the last, so its top bit
    // spills over and the middle part 2 becomes 3. For an incomplete or overlong text the result
    // is false, but the parts read so far are still stored.
    const std::tuple<std::wstring, unsigned, bool> cases[] = {{L"1.2.3", 0x01020003, true},
                                                              {L"1.2", 0x01020000, false},
                                                              {L"1.2.3.4", 0x01020003, false},
                                                              {L"1.2.3.", 0x01020003, false},
                                                              {L"1.2.70000", 0x01031170, true}};
    for (const auto& [text, number, complete] : cases) {
        unsigned version;
        EXPECT_EQ(String2Version(text, version), complete);
        EXPECT_EQ(version, number);
    }
}

TEST_F(Updates, AVersionDescriptionIsSavedAndChoosesItsServers)
{
    CVersionInfo info{.version = 0x01020003, .hash = L"h", .size = 1234567.0, .valid = false};
    info.verUpdateServers = {L"x", L"y"};
    for (const int type : {0, 1, 7})
        info.AddUpdateInfo({type, L"url" + std::to_wstring(type)});
    // The lookup isn't a plain comparison: asking for 7 gives the entry of type 1 although one of
    // type 7 was added, and asking for 2, which nobody has, gives type 0.
    EXPECT_EQ(info.GetUpdateInfoByType(7)->type, 1);
    EXPECT_EQ(info.GetUpdateInfoByType(2)->type, 0);
    EXPECT_EQ(info.GetVerUpdateServer(-1), L"y");

    ASSERT_TRUE(WriteVersionMetaFile(native("v/.version.meta"), info, 7));
    // Of the three servers just the one of type 7 is written, and its type appears as 0. The file
    // begins with two byte order marks, and the size keeps six significant digits.
    EXPECT_EQ(fromUtf16(test::readFile(at("v/.version.meta"))),
              L"\uFEFF\uFEFF<data version=\"16908291\" versionstring=\"1.2.3\" lastversion=\"0\" hash=\"h\" "
              L"release-date=\"0\" size=\"1.23457e+06\" updatesize=\"0\" valid=\"false\">\r\n"
              L"\t<server type=\"0\" url=\"url7\"/>\r\n"
              L"\t<serverversion url=\"x\"/>\r\n\t<serverversion url=\"y\"/>\r\n</data>\r\n");

    mount(L"/v", "v", FST_NATIVE);
    CVersionInfo reread;
    ASSERT_TRUE(GetNativeFileVersion(native("v"), reread) && GetFileVersion(L"/v", reread));
    EXPECT_TRUE(reread == info && !reread.IsValid());
    // The size was rounded from 1234567 on writing, yet the comparison above holds, so equality
    // doesn't take the size into account.
    EXPECT_EQ(reread.size, 1234570.0);
    EXPECT_EQ(reread.GetFristUpdateInfo()->url, L"url7");
    // Both reads above filled the same object, and the two addresses were appended each time
    // instead of replacing the earlier ones.
    EXPECT_EQ(reread.verUpdateServers.size(), 4u);
    EXPECT_EQ(failure(GetLocalVersion(L"", reread)), -980);
    put("v/.version.meta", "<data>");
    EXPECT_EQ(failure(GetLocalVersion(L"/v", reread)), -982);
}
