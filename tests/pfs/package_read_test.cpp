/*
 * Mounts zip archives made by other tools, or altered byte by byte, and checks the contents and
 * error codes that come back. Tests of the fixture run twice, once for FST_ZIP and once for
 * FST_RUN_ZIP. An archive is made in the test folder by shell commands, mounted as /p, and read
 * through CEnv or the mounted object. The expected contents come from the source files or the
 * generators, not from the reader under test.
 */
#include "pfs/memory_file.h"
#include "pfs/zip/directory.h"
#include "pfs/zip/name_hash.h"
#include "tests/pfs/fixture.h"
#include "tests/support/damage.h"

#include <thread>

using namespace PFS;
using namespace test;
using namespace ZIPFILE;

namespace {

class PackageReading : public Packages, public testing::WithParamInterface<FS_TYPE> {
protected:
    /// Holds the package against a folder with the same files: whole, and in odd steps on a second thread.
    void expectSameFiles(const std::string& archive, const std::string& folder)
    {
        SCOPED_TRACE(archive);
        ASSERT_EQ(mount(L"/p", archive, GetParam()), 0);
        std::map<std::wstring, std::string> files;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(at(folder))) {
            // Folders are passed over, because zip tools differ in whether they write entries for
            // them.
            if (entry.is_regular_file())
                files[L"/" + base::toWide(entry.path().lexically_relative(at(folder)).native())] =
                    test::readFile(entry);
        }
        // Without this, a command that produced nothing would pass with no file compared. The tree
        // made by hand has exactly five files.
        ASSERT_GE(files.size(), 5u);

        const auto expectAll = [&](auto readOne) {
            for (const auto& [path, content] : files) {
                FilePtr file; // not through CEnv, which would lower the case
                ASSERT_EQ(mounted(L"/p").OpenFile(path, FM_EXISTING, FA_READ, file), 0) << base::toUtf8(path);
                EXPECT_TRUE(readOne(*file) == content) << base::toUtf8(path);
            }
        };
        // Two threads read the same files of one mount at once. The lambda refers to `files`, so
        // the join must come before that map goes. A failed ASSERT_EQ leaves only the lambda, so
        // the join is still reached.
        std::thread other(expectAll, readInSteps);
        expectAll([](CBaseFile& file) { return textOf(file.GetImage()); });
        other.join();
        EXPECT_TRUE(CEnv::Unmount(L"/p", true));
    }

    static std::string readInSteps(CBaseFile& file)
    {
        std::string content;
        // An odd size makes pieces end at uneven places: a file of 1 MiB takes 1051 full pieces
        // and one of 729 bytes.
        char piece[997];
        // An error ends the loop just as the end of the file does, so a failed read shows as
        // content that is too short.
        for (int64_t count; (count = file.Read(piece, sizeof piece)) > 0;)
            content.append(piece, count);
        return content;
    }

    /// "stored", "deflated" and "last", in this order.
    std::string smallArchive()
    {
        put("stored", "0123456789");
        put("deflated", prose(600));
        put("last", "last");
        // Ten digits do not shrink, so zip stores them, while the 600 bytes of prose are deflated.
        run("zip -qX small.zip stored deflated last");
        return test::readFile(at("small.zip"));
    }

    int mountBytes(std::string_view archive)
    {
        // Drops the package of the previous call, so that tests can call this in a loop with the
        // same mount point.
        CEnv::Reset();
        std::filesystem::remove(at("bytes.zip"));
        put("bytes.zip", archive);
        return mount(L"/p", "bytes.zip", GetParam(), 0);
    }
};

INSTANTIATE_TEST_SUITE_P(BothTypes, PackageReading, testing::Values(FST_ZIP, FST_RUN_ZIP));

} // namespace

TEST(NameHash, MatchesThePackagingTools)
{
    // Fixed values catch a change of the hash that a round trip would miss, since there both sides
    // would change together.
    EXPECT_EQ(NameHash(L"abc").pair(), 0x06163620'C7C6D2A6u);
    EXPECT_EQ(NameHash(L"a").pair(), 0x00061000'409124D1u);
}

TEST_P(PackageReading, ReadsWhatOtherToolsWrite)
{
    put("tree/empty", "");
    put("tree/Text.txt", prose(200'000));
    put("tree/a/b/noise.bin", noise(150'000));
    put("tree/a/zeros", std::string(1 << 20, '\0'));
    put("tree/界面/é.xml", "<a/>");
    // These differ in layout: deflated, stored, streamed through a pipe with the sizes only after
    // the data, and with a comment behind the end record.
    const std::string commands[] = {
        "zip -qr ../made.zip .",
        "zip -qr0 ../made.zip .",
        "zip -qr - . | cat > ../made.zip",
        "zip -qr ../made.zip . && echo a comment | zip -qz ../made.zip",
        "jar cfM ../made.zip .",
        "python3 -m zipfile -c ../made.zip *",
        kSevenZip + " a -tzip -mx9 ../made.zip .",
    };
    for (const std::string& command : commands) {
        SCOPED_TRACE(command);
        // zip would add to an archive that is already there, so the old one goes first.
        run("rm -f made.zip && cd tree && " + command);
        expectSameFiles("made.zip", "tree");
    }
}

TEST_P(PackageReading, ReadsPublishedArchives)
{
    for (const std::string source : {"/usr/share/java/guice.jar", "/usr/share/python-wheels/pip-*.whl"}) {
        run("rm -rf tree && cp " + source + " real.zip && python3 -m zipfile -e real.zip tree");
        expectSameFiles("real.zip", "tree");
    }
}

TEST_P(PackageReading, EntriesBehaveLikeFiles)
{
    ASSERT_EQ(mountBytes(smallArchive()), 0);
    const FilePtr file = CEnv::OpenFile(L"/p/deflated");
    // One byte longer than the file, so that the request for 601 bytes stays inside the buffer.
    // ReadAll accepts only the exact size, 600.
    std::string buffer(601, '\0');
    EXPECT_EQ(failure(file->ReadAll(buffer.data(), 599)), -969);
    EXPECT_FALSE(file->ReadAll(buffer.data(), 601));
    EXPECT_TRUE(file->ReadAll(buffer.data(), 600));
    EXPECT_EQ(buffer.substr(0, 600), prose(600));

    EXPECT_EQ(file->Seek(-10, FSM_END), 590);
    EXPECT_EQ(readInSteps(*file), prose(600).substr(590));
    EXPECT_EQ(textOf(file->GetImage(5, 20)), prose(600).substr(5, 20));
    EXPECT_EQ(file->Write("x", 1), -1);
    // A write is refused by both types, but with different codes.
    EXPECT_EQ(failure(write(L"/p/new", "")), GetParam() == FST_ZIP ? -990 : -984);
    EXPECT_EQ(read(L"/p/missing"), "error -991");

    // `first` stays alive during the second read; otherwise equal addresses could come from memory
    // that was used again.
    const auto first = PFS::readFile(L"/p/stored");
    EXPECT_EQ(first->GetData(), PFS::readFile(L"/p/stored")->GetData()) << "a stored entry is not copied";
}

TEST_P(PackageReading, FoldersExistWithoutEntriesOfTheirOwn)
{
    put("a/b/c", "");
    // -D leaves out folder entries, so /a and /a/b can be known only from the path of the file.
    run("zip -qrD p.zip a");
    ASSERT_EQ(mount(L"/p", "p.zip", GetParam()), 0);
    // /assets/any counts as existing although the archive holds nothing of that name.
    for (const auto* folder : {L"/a", L"/a/b", L"/assets/any"})
        EXPECT_TRUE(mounted(L"/p").IsDirectoryExisting(folder));
    for (const auto* other : {L"/b", L"/a/b/c", L""})
        EXPECT_FALSE(mounted(L"/p").IsDirectoryExisting(other));
}

TEST_P(PackageReading, TellsArchivesFromOtherFiles)
{
    // The smallest zip, an end record of 22 bytes that counts no entries. Setting its byte 10 to 1
    // claims an entry that is not there, hence -999.
    const std::string end = "PK\5\6" + std::string(18, '\0');
    const std::string archive = smallArchive();
    // Foreign bytes behind the archive are accepted up to a limit near the archive's own size: 8
    // fewer pass, 8 more fail. Zeros may be twice as long. Without its first byte, the archive has
    // every offset one too high.
    const std::pair<std::string, int> cases[] = {
        {"", 0},
        {end, 0},
        {"PFSD" + end.substr(4), 0},
        {end.substr(0, 21), -999},
        {end.substr(0, 10) + '\1' + end.substr(11), -999},
        {archive + std::string(archive.size() - 8, 'c'), 0},
        {archive + std::string(archive.size() + 8, 'c'), -999},
        {archive + std::string(2 * archive.size(), '\0'), 0}, // as a power failure leaves it
        {std::string(100, '\0'), -999},
        {archive.substr(1), -999},
    };
    for (const auto& [bytes, code] : cases)
        EXPECT_EQ(mountBytes(bytes), code) << bytes.size() << " bytes";
}

TEST_P(PackageReading, ALyingEntryFailsAlone)
{
    using Lie = void (*)(CentralHeader&);
    // Each changes one field of the directory entry and leaves the data alone. The sizes 599 and
    // 601 lie on both sides of the true 600.
    const Lie lies[] = {
        [](CentralHeader& h) { h.fields.originalSize = 0xFFFFFFF0; },
        [](CentralHeader& h) { h.fields.originalSize = 601; },
        [](CentralHeader& h) { h.fields.originalSize = 599; },
        [](CentralHeader& h) { h.fields.originalSize = 0; },
        [](CentralHeader& h) { h.fields.compressedSize = 0xFFFFFFF0; },
        [](CentralHeader& h) { h.fields.compressedSize = 20; },
        [](CentralHeader& h) { h.headerOffset = 0xFFFFFFFF; },
    };
    const std::string sound = smallArchive();
    // The name also stands in the local header, so the search runs from the back to find it in the
    // directory, where it follows directly on the fixed part of its header.
    const size_t offset = sound.rfind("deflated") - sizeof(CentralHeader);
    for (const Lie& lie : lies) {
        SCOPED_TRACE(&lie - lies);
        CentralHeader header = recordAt<CentralHeader>(base::bytesOf(sound), offset).value();
        lie(header);
        ASSERT_EQ(mountBytes(std::string(sound).replace(offset, sizeof header, base::textOf(bytesOfRecord(header)))),
                  0);
        EXPECT_EQ(read(L"/p/deflated"), "error -985");
        // Here the lie is noticed by Open already, before anything is read.
        EXPECT_EQ(failure(PFSX::CSyncFile().Open(L"/p/deflated")), -985);
        EXPECT_EQ(read(L"/p/last"), "last");
    }
}

TEST_P(PackageReading, OfTwoEqualNamesTheFirstWins)
{
    // The entries contain "0" to "39". With this many, a sort that does not keep equal names in
    // order would probably put another one first.
    run("python3 -W ignore -c \"import zipfile; z = zipfile.ZipFile('p.zip', 'w'); "
        "[z.writestr('same', str(i)) for i in range(40)]; z.close()\"");
    ASSERT_EQ(mount(L"/p", "p.zip", GetParam()), 0);
    EXPECT_EQ(read(L"/p/same"), "0");
}

TEST_P(PackageReading, TheNumberOfFilesHasNoLimit)
{
    // One file more than 65536, while the count in the plain end record has 16 bits.
    run("python3 -c \"import zipfile; z = zipfile.ZipFile('p.zip', 'w'); "
        "[z.writestr(str(i), str(i)) for i in range(65537)]; z.close()\"");
    std::string archive = test::readFile(at("p.zip"));
    for (int i = 0; i < 2; ++i) {
        ASSERT_EQ(mountBytes(archive), 0);
        EXPECT_EQ(read(L"/p/0"), "0");
        EXPECT_EQ(read(L"/p/65536"), "65536");
        // Some tools tell the place of the directory only in the 64-bit record.
        archive.replace(archive.size() - 10, 8, std::string(8, '\xFF'));
    }
}

TEST_P(PackageReading, SurvivesDamage)
{
    const std::string archive = smallArchive();
    forEachDamaged(base::bytesOf(archive), [&](base::ByteView damaged) {
        // A refused mount does not end the round: the reads below must then fail with one of the
        // listed codes too.
        ASSERT_THAT(mountBytes(base::textOf(damaged)), testing::AnyOf(0, -999));
        for (const auto* path : {L"/p/stored", L"/p/deflated", L"/p/last"}) {
            // Content is not compared, since damage may go unnoticed; a failure must only be an
            // orderly one. A damaged name, for instance, gives -991, as for a missing file.
            if (!PFS::readFile(path)) {
                EXPECT_THAT(lastError(), testing::AnyOf(-985, -991, -992));
            }
        }
    });
}
