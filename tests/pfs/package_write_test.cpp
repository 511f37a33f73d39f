/*
 * Changes packages through CEnv, commits them, and lets unzip, 7-Zip and Python judge the result.
 * Changes wait in the mounted package until Commit, or Unmount with true, brings them into the
 * archive; Unmount with false drops them. A commit either writes a new archive in place of the old
 * one or updates a large one in place, and the inode tells which happened. Full disks, killed
 * processes and power failures are imitated, after which the old or the new package must be
 * readable. Tests that kill a process run that part in a child, so only the files on disk carry
 * its effect back.
 */
#include "pfs/memory_file.h"
#include "pfs/meta/file_hash.h"
#include "pfs/translate/translate.h"
#include "pfs/zip/commit.h"
#include "pfs/zip/deflate.h"
#include "pfs/zip/directory.h"
#include "tests/pfs/fixture.h"

#include <sys/stat.h>

using namespace PFS;
using namespace test;

namespace {

class PackageWriting : public Packages {
protected:
    void expectToolsAccept(const std::string& archive = "p.zip")
    {
        run("unzip -tq " + archive + " && " + kSevenZip + " t " + archive);
        // testzip returns the name of the first bad entry, or None when all checksums match.
        run("python3 -c \"import zipfile; assert not zipfile.ZipFile('" + archive + "').testzip()\"");
    }

    std::string unzipped(const std::string& name) { return run("unzip -p p.zip " + name); }

    /// With `large`, big enough to be updated in place.
    void mountSample(bool large)
    {
        // The size of this file decides the strategy: with 11 MiB the archive is updated in place,
        // with 20,000 bytes it is written anew.
        put("big", noise(large ? 11 << 20 : 20'000));
        put("gone", noise(100'000, 2));
        put("text", prose(5000));
        // `gone` comes first, so removing it leaves a gap at offset 0, in front of `big`. -n keeps
        // `big` stored.
        run("zip -q -n big - gone big text | cat > p.zip"); // streamed, so the entries have descriptors
        ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    }

    // An update in place keeps the inode, while a new file moved over the old one brings another.
    ino_t inode()
    {
        struct stat status;
        stat(at("p.zip").c_str(), &status);
        return status.st_ino;
    }

    // Gives the offset of the entry's local header, as the directory on disk has it. The result is
    // 0 for an entry at the very start and also for a name that is not found.
    uint32_t offsetOf(std::string_view name)
    {
        const std::string archive = test::readFile(at("p.zip"));
        uint32_t offset = 0;
        ParseFileCentral(base::bytesOf(archive), ZIPFILE::findEndRecord(base::bytesOf(archive)).value(),
                         [&](const ZIPFILE::DirectoryRecord& record) {
                             if (record.name == name)
                                 offset = record.header.headerOffset;
                         });
        return offset;
    }
};

// The parameter goes to mountSample as `large`, so false stands for writing anew and true for
// updating in place.
class BothStrategies : public PackageWriting, public testing::WithParamInterface<bool> {};
INSTANTIATE_TEST_SUITE_P(CompactAndInPlace, BothStrategies, testing::Bool());

} // namespace

TEST_F(PackageWriting, ANewPackagePassesOtherTools)
{
    // This is no zip, so the mount succeeds only because MT_RECREATE discards the old content.
    put("p.zip", "to be replaced");
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable | MT_RECREATE), 0);
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // An empty package is just the end record.
    EXPECT_EQ(std::filesystem::file_size(at("p.zip")), 22u);

    EXPECT_TRUE(write(L"/p/0empty", ""));
    EXPECT_TRUE(write(L"/p/a/b/c", prose(300'000)));
    EXPECT_TRUE(write(L"/p/界", noise(300'000)));
    // Changes can be read before the commit as well as after it.
    EXPECT_EQ(read(L"/p/a/b/c"), prose(300'000));
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    EXPECT_EQ(read(L"/p/界"), noise(300'000));

    EXPECT_EQ(mounted(L"/p").CreateDirectory(L"/only/folder", true), 0);
    ASSERT_TRUE(CEnv::Unmount(L"/p", true));
    expectToolsAccept();
    // Entries are sorted by name, and parent folders get entries of their own even where only a
    // file was written.
    EXPECT_EQ(run("python3 -c \"import zipfile; print(*zipfile.ZipFile('p.zip').namelist())\""),
              "0empty a/ a/b/ a/b/c only/ only/folder/ 界\n");
    EXPECT_EQ(unzipped("a/b/c"), prose(300'000));
    // Nothing may be left of the temporary files once the package is unmounted.
    EXPECT_EQ(run("ls . temp"), ".:\np.zip\ntemp\n\ntemp:\n");
}

TEST_P(BothStrategies, ChangesReachTheArchiveOnlyByCommit)
{
    mountSample(GetParam());
    const std::string before = test::readFile(at("p.zip"));
    const ino_t inodeBefore = inode();

    const auto change = [&] {
        // Closed at the end of the lambda, which matters because Commit refuses while a file is
        // open.
        CFile file;
        char start[4];
        ASSERT_TRUE(file.Open(L"/p/text", FM_EXISTING, FA_READ_WRITE));
        EXPECT_EQ(file.Read(start, 4), 4);
        // Reading and writing share one position, so after four bytes read this replaces bytes 4
        // to 7.
        EXPECT_EQ(file.Write("EDIT", 4), 4);
        EXPECT_TRUE(CEnv::RemoveFile(L"/p/gone"));
        EXPECT_TRUE(write(L"/p/dir/new", noise(700'000, 3)));
    };
    change();
    ASSERT_TRUE(CEnv::Unmount(L"/p", false));
    EXPECT_TRUE(test::readFile(at("p.zip")) == before);

    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    change();
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // The inode must stay exactly when the sample is large.
    EXPECT_EQ(inode() == inodeBefore, GetParam());
    expectToolsAccept();
    EXPECT_EQ(unzipped("text"), prose(5000).replace(4, 4, "EDIT"));
    EXPECT_EQ(run("unzip -Z1 p.zip"), "big\ndir/\ndir/new\ntext\n");
    EXPECT_EQ(read(L"/p/dir/new"), noise(700'000, 3));
    EXPECT_TRUE(read(L"/p/big") == test::readFile(at("big")));
}

TEST_P(BothStrategies, AFullDiskKeepsTheArchiveAndTheChanges)
{
    mountSample(GetParam());
    const std::string before = test::readFile(at("p.zip"));
    ASSERT_TRUE(write(L"/p/text", noise(400'000)));
    {
        // The new text needs about 400,000 bytes and the limit leaves room for 100,000. With the
        // signal ignored, the write fails with EFBIG instead of ending the process.
        const FileSizeLimit limit(before.size() + 100'000, SIG_IGN);
        EXPECT_EQ(failure(CEnv::Commit(L"/p")), EFBIG);
        // A failed commit leaves the package mounted with its changes, so the Unmount after the
        // limit has gone can still save them.
        EXPECT_EQ(failure(CEnv::Unmount(L"/p", true)), -974);
    }
    EXPECT_TRUE(test::readFile(at("p.zip")) == before);
    EXPECT_EQ(run("ls p.zip*"), "p.zip\n");
    EXPECT_TRUE(CEnv::Unmount(L"/p", true));
    EXPECT_EQ(unzipped("text"), noise(400'000));
}

TEST_P(BothStrategies, AProcessKilledInACommitLeavesTheOldPackage)
{
    mountSample(GetParam());
    ASSERT_TRUE(CEnv::RemoveFile(L"/p/gone"));
    ASSERT_TRUE(write(L"/p/text", noise(400'000)));
    const auto commitAndDie = [&] {
        // Here the signal for crossing the limit kills the process in the middle of writing, so no
        // cleanup code runs.
        const FileSizeLimit limit(std::filesystem::file_size(at("p.zip")) + 100'000, [](int) { raise(SIGKILL); });
        CEnv::Commit(L"/p");
    };
    EXPECT_EXIT(commitAndDie(), testing::KilledBySignal(SIGKILL), "");

    // The parent still has its own mount with uncommitted changes, which would hide what is on
    // disk.
    CEnv::Reset();
    ASSERT_EQ(mount(L"/p", "p.zip", FST_RUN_ZIP), 0);
    EXPECT_EQ(read(L"/p/text"), prose(5000));
    EXPECT_EQ(read(L"/p/gone"), noise(100'000, 2));
}

TEST_F(PackageWriting, AnUpdateInPlaceMayStopAfterAnyWrite)
{
    /// Looks at the archive as a crash would leave it, and as a power failure would: with its new length, but of all
    /// that was written since the last `sync` at most one piece.
    struct WatchedFile : CMemFile {
        int64_t Write(const void* data, size_t length) override
        {
            // Taken first, because the write moves the position.
            const int64_t start = GetPos();
            const int64_t count = CMemFile::Write(data, length);
            states.push_back(content());
            // Grows with zeros, as if only the new length had reached the disk. With 100 bytes
            // synced and 10 appended, one outage ends in ten zeros and the other has those ten
            // bytes.
            onDisk.resize(std::max(onDisk.size(), states.back().size()));
            outages.push_back(onDisk);
            outages.push_back(std::string(onDisk).replace(start, length, static_cast<const char*>(data), length));
            return count;
        }
        bool SetEnd() override
        {
            // The cut may reach the disk while earlier unsynced writes do not, so it is applied to
            // the synced content.
            outages.push_back(onDisk.substr(0, GetPos()));
            return CMemFile::SetEnd();
        }
        bool sync() override
        {
            onDisk = content();
            return true;
        }
        std::string content() { return std::string(base::textOf(block().bytes())); }

        std::vector<std::string> states;
        std::vector<std::string> outages;
        std::string onDisk;
    };

    mountSample(false);
    CEnv::Reset();
    const std::string before = test::readFile(at("p.zip"));
    WatchedFile archive;
    writeAll(archive, base::bytesOf(before));
    archive.sync();
    // Filling the memory file is not part of the update, so its outages do not count.
    archive.outages.clear();

    // Larger than the archive and with an end record in it, to mislead the search for the real one.
    const auto entry = std::make_shared<ZIPFILE::EditableEntry>();
    entry->record.name = "new";
    // Stored, so that the end records inside the content appear in the archive byte for byte.
    entry->record.header.fields.method = ZIPFILE::kStored;
    entry->newContent = std::make_unique<CTempFile>();
    ASSERT_TRUE(entry->newContent->Open() && writeAll(*entry->newContent, base::bytesOf(before + before)));
    const auto accept = [](CBaseFile&) { return 0; };
    // The list of entries names only `new`, so the update also drops the three old ones.
    ASSERT_EQ(ZIPFILE::updateInPlace({archive.GetImage(), {{L"new", entry}}, false, {}}, archive, accept), 0);

    const auto expectReadable = [&](const std::string& state) {
        put("state.zip", state);
        ASSERT_EQ(mount(L"/p", "state.zip", FST_RUN_ZIP), 0);
        // `gone` stands for the old package and `new` for the new one; a state in which neither
        // can be read would be a lost archive.
        EXPECT_TRUE(read(L"/p/gone") == noise(100'000, 2) || read(L"/p/new") == before + before);
        CEnv::Reset();
    };
    std::ranges::for_each(archive.outages, expectReadable);
    ASSERT_GE(archive.states.size(), 4u);
    for (const std::string& state : archive.states) {
        expectReadable(state);
        // After a plain crash other tools must cope too; the outages are tried only with our own
        // reader.
        run("unzip -tq state.zip && python3 -c \"import zipfile; assert not zipfile.ZipFile('state.zip').testzip()\"");
    }
    put("p.zip", base::textOf(archive.block().bytes()));
    EXPECT_TRUE(unzipped("new") == before + before);
}

TEST_F(PackageWriting, OfTwoProcessesWithOnePackageTheSecondToCommitIsRefused)
{
    for (const bool inPlace : {false, true}) {
        mountSample(inPlace);
        ASSERT_TRUE(write(L"/p/mine", "x"));
        // The child starts with a copy of the parent's mount and commits first. _Exit skips the
        // cleanup of the state it shares with the parent, and the exit code tells whether both
        // steps worked.
        const auto commitElsewhere = [] { std::_Exit(write(L"/p/text", "theirs") && CEnv::Commit(L"/p") ? 0 : 1); };
        EXPECT_EXIT(commitElsewhere(), testing::ExitedWithCode(0), "");
        // The archive is no longer the one that was mounted, and committing over it would lose
        // "theirs".
        EXPECT_EQ(failure(CEnv::Commit(L"/p")), -993);
        expectToolsAccept();
        EXPECT_EQ(unzipped("text"), "theirs");

        ASSERT_TRUE(CEnv::Unmount(L"/p", false));
        ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
        EXPECT_TRUE(write(L"/p/mine", "x") && CEnv::Unmount(L"/p", true));
        // unzip prints in the order of the archive, not of the arguments, so `mine` comes before
        // `text`.
        EXPECT_EQ(unzipped("text mine"), "xtheirs");
        CEnv::Reset();
        std::filesystem::remove(at("p.zip"));
    }
}

TEST_F(PackageWriting, AZipWithALongDirectoryIsWrittenAnewHoweverLarge)
{
    mountSample(true);
    for (int i = 0; i < 100; ++i)
        write(L"/p/file" + std::to_wstring(i), "x");
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // Taken after the first commit, as only the second one meets an archive whose directory is
    // already long.
    const ino_t before = inode();
    ASSERT_TRUE(write(L"/p/text", "new") && CEnv::Commit(L"/p"));
    EXPECT_NE(inode(), before);
}

TEST_F(PackageWriting, TheNextMountRemovesWhatAKilledCommitLeft)
{
    // Resembles a leftover in name and place but belongs to the user, so the cleanup must spare
    // it, like the notes in temp.
    put("p.zip.20240101", "somebody's copy");
    put("temp/notes", "");
    const auto commitAndDie = [&] {
        mount(L"/p", "p.zip", FST_ZIP, kWritable);
        write(L"/p/a", noise(60'000));
        write(L"/p/b", noise(60'000));
        // The limit holds for each file: one entry of 60,000 bytes fits, but the archive with both
        // passes 100,000, so the process dies during the commit.
        const FileSizeLimit limit(100'000, [](int) { raise(SIGKILL); });
        CEnv::Commit(L"/p");
    };
    EXPECT_EXIT(commitAndDie(), testing::KilledBySignal(SIGKILL), "");
    EXPECT_THAT(run("ls . temp"), testing::ContainsRegex("unfinished.*pfs"));

    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    EXPECT_EQ(run("ls . temp"), ".:\np.zip\np.zip.20240101\ntemp\n\ntemp:\nnotes\n");
}

TEST_F(PackageWriting, ACommitHoldsNoFileWhole)
{
    // This is the highest use so far and never falls, so the difference is what the commit added
    // to it.
    const auto peakKibibytes = [] {
        rusage usage;
        getrusage(RUSAGE_SELF, &usage);
        return usage.ru_maxrss;
    };
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    CFile file;
    // Seeking past the end and writing one byte gives a file of 64 MiB and 1 byte at little cost.
    ASSERT_TRUE(file.Open(L"/p/huge", FM_ANEW, FA_WRITE) && file.Seek(64 << 20, FSM_SET) > 0 &&
                file.Write("x", 1) == 1 && file.Close());
    const auto before = peakKibibytes();
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // 32 MiB, half of the file: loading it whole would exceed this.
    EXPECT_LT(peakKibibytes() - before, 32 << 10);
    EXPECT_EQ(CEnv::OpenFile(L"/p/huge")->GetSize(), (64u << 20) + 1);
}

TEST_F(PackageWriting, AFileThatWasCommittedEmptyIsDeflatedOnceItIsFilled)
{
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    ASSERT_TRUE(write(L"/p/log", "") && CEnv::Commit(L"/p"));
    ASSERT_TRUE(write(L"/p/log", prose(300'000)) && CEnv::Commit(L"/p"));
    // Half of the content's size, so keeping the entry stored, as an empty file may be, would fail
    // here.
    EXPECT_LT(std::filesystem::file_size(at("p.zip")), 150'000u);
    expectToolsAccept();
}

TEST_F(PackageWriting, ItsRootMountedAnewIsEmpty)
{
    mountSample(false);
    // MT_RECREATE empties only the folder it mounts, but that is the root of the package, so the
    // three sample files go.
    ASSERT_TRUE(CEnv::Mount(L"/root", L"/p", FST_NATIVE, kWritable | MT_RECREATE));
    ASSERT_TRUE(write(L"/root/new", "x") && CEnv::Commit(L"/p"));
    EXPECT_EQ(run("unzip -Z1 p.zip"), "new\n");
}

TEST_F(PackageWriting, PlainContentThatBeginsLikeAStreamStaysWhole)
{
    // The bytes 3 and 0 alone form a complete, empty deflate stream, so the plain content could be
    // taken for a packed one. The length is given because a zero would end the literal.
    const std::string content = std::string("\3\0\0\0", 4) + prose(100);
    const CDataBlock deflated = ZIPFILE::helper::deflateAll(base::bytesOf(content), 1);
    CImageFile plain(imageOf(content));
    CMetaInfo full{.tsid = kTsidPackageDeflated};
    // The record describes the plain content, although the file written below holds the deflated
    // bytes. The loop also tries a record with nothing but the tsid.
    CFileMetaInfo::MakeFileMetaInfo(plain, full);

    for (const CMetaInfo& record : {full, CMetaInfo{.tsid = kTsidPackageDeflated}}) {
        ASSERT_EQ(mount(L"/p", "p.pfs", FST_ZIP, MT_WRITABLE | MT_OWN_FORMAT | MT_RECREATE), 0);
        ASSERT_TRUE(write(L"/p/a", base::textOf(deflated.bytes())) && CEnv::SetFileMetaInfo(L"/p/a", record));
        ASSERT_TRUE(CEnv::Commit(L"/p") && CEnv::FileCopy(L"/p/a", L"/p/copy", false));
        CFile file;
        // Position and size count plain bytes, so the "x" has to land behind the unpacked content.
        ASSERT_TRUE(file.Open(L"/p/a", FM_EXISTING, FA_READ_WRITE) && file.Seek(0, FSM_END) > 0 &&
                    file.Write("x", 1) == 1 && file.Close());
        ASSERT_TRUE(CEnv::Commit(L"/p"));
        EXPECT_EQ(read(L"/p/copy"), content);
        EXPECT_EQ(read(L"/p/a"), content + "x");
        EXPECT_TRUE(PFSX::CheckFile(L"/p/copy") && PFSX::CheckFile(L"/p/a"));
        CEnv::Reset();
    }
}

TEST_F(PackageWriting, GapsAreFilledOnlyOnceTheDirectoryHasLetGoOfThem)
{
    mountSample(true);
    const uint32_t big = offsetOf("big");
    ASSERT_TRUE(CEnv::RemoveFile(L"/p/gone"));
    ASSERT_TRUE(write(L"/p/first", noise(50'000, 4)));
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // The gap would have been large enough, but until this commit is complete the directory on
    // disk still points to `gone`, and a crash must leave that readable.
    EXPECT_GT(offsetOf("first"), big);

    ASSERT_TRUE(write(L"/p/fits", noise(99'900, 5)));
    ASSERT_TRUE(write(L"/p/too_large", noise(100'100, 6)));
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // By now no directory refers to the gap. It held 100,000 bytes, so the file of 99,900 goes
    // there, while the one of 100,100 is put behind `big`.
    EXPECT_EQ(offsetOf("fits"), 0u);
    EXPECT_GT(offsetOf("too_large"), big);
    EXPECT_EQ(offsetOf("big"), big);
    expectToolsAccept();
}

TEST_F(PackageWriting, OpenFilesExcludeWritersRemovalAndCommit)
{
    mountSample(false);
    ASSERT_TRUE(write(L"/p/dir/file", "abcdef"));
    FilePtr first = CEnv::OpenFile(L"/p/dir/file");
    FilePtr second = CEnv::OpenFile(L"/p/dir/file");
    char letter;
    first->Read(&letter, 1);
    // Each open file has its own position, so this reads the first letter again.
    second->Read(&letter, 1);
    EXPECT_EQ(letter, 'a');
    EXPECT_EQ(failure(first->Write("x", 1) > 0), -984);
    EXPECT_EQ(failure(write(L"/p/dir/file", "")), -989);
    EXPECT_EQ(failure(CEnv::RemoveFile(L"/p/dir/file")), -975);
    EXPECT_EQ(failure(CEnv::Commit(L"/p")), -993);
    EXPECT_EQ(mount(L"/again", "p.zip", FST_RUN_ZIP), -993);
    // The path is spelt differently, yet it is recognised as the same package.
    EXPECT_EQ(mount(L"/again", "./p.zip", FST_ZIP, kWritable), -993);
    first.reset();
    second.reset();

    CPFSBase& package = mounted(L"/p");
    EXPECT_EQ(package.CreateDirectory(L"/dir", true), -978);
    EXPECT_EQ(package.RemoveDirectory(L"/dir", true), -977);
    // /di is the beginning of a name, not a folder, and must not match /dir.
    EXPECT_EQ(package.RemoveDirectory(L"/di", false), -979);
    // With false the folder goes together with its content; with true, as above, a folder that is
    // not empty is refused.
    EXPECT_EQ(package.RemoveDirectory(L"/dir", false), 0);
    EXPECT_EQ(read(L"/p/dir/file"), "error -991");
}

TEST_F(PackageWriting, AnUnchangedEntryCanBeCut)
{
    mountSample(false);
    CFile file;
    ASSERT_TRUE(file.Open(L"/p/text", FM_EXISTING, FA_READ_WRITE));
    EXPECT_EQ(failure(file.SetEnd()), -985);
    EXPECT_TRUE(file.Seek(4, FSM_SET) == 4 && file.SetEnd());
    EXPECT_TRUE(file.Open(L"/p/gone", FM_CREATE, FA_WRITE) && file.SetEnd() && file.Close());
    ASSERT_TRUE(CEnv::Commit(L"/p"));
    // Both entries are printed in one go: the four bytes left of `text` and nothing for `gone`.
    EXPECT_EQ(unzipped("text gone"), "line");
}

TEST_F(PackageWriting, AnImageOutlastsTheReuseOfItsPlace)
{
    put("gone", noise(100'000, 2));
    put("big", noise(11 << 20));
    // Stored entries are not copied when read, so the image below may point straight into the
    // archive.
    run("zip -q0 stored.zip gone big");
    ASSERT_EQ(mount(L"/p", "stored.zip", FST_RUN_ZIP), 0);
    const CImageData held = PFS::readFile(L"/p/gone").value();
    ASSERT_TRUE(CEnv::Unmount(L"/p", false));

    ASSERT_EQ(mount(L"/p", "stored.zip", FST_ZIP, kWritable), 0);
    ASSERT_TRUE(CEnv::RemoveFile(L"/p/gone") && CEnv::Commit(L"/p"));
    // This takes a second commit: the first only frees the place of `gone`, and the next may write
    // over it while `held` is still in use.
    ASSERT_TRUE(write(L"/p/other", noise(90'000, 7)) && CEnv::Commit(L"/p"));
    EXPECT_TRUE(textOf(held) == noise(100'000, 2));
}

TEST_F(PackageWriting, PackagesAndFoldersInsideAPackageAreWritten)
{
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, kWritable), 0);
    ASSERT_TRUE(CEnv::Mount(L"/folder", L"/p/some/folder", FST_NATIVE, kWritable));
    for (const std::string name : {"one", "two"}) {
        ASSERT_TRUE(CEnv::Mount(L"/inner", L"/folder/inner.zip", FST_ZIP, kWritable));
        EXPECT_TRUE(write(L"/inner/" + base::toWide(name), name));
        // Each layer must be finished before the one around it: this writes inner.zip into the
        // outer package, and the commit that follows writes that to disk.
        ASSERT_TRUE(CEnv::Unmount(L"/inner", true));
        ASSERT_TRUE(CEnv::Commit(L"/p"));
    }
    // -j drops the folders from the path, so inner.zip lands where the next check looks for it.
    run("unzip -qj p.zip");
    expectToolsAccept("inner.zip");
    EXPECT_EQ(run("unzip -p inner.zip"), "onetwo");
}

TEST_F(PackageWriting, ACommitRenewsTheRecordThatTheFolderAroundItKeeps)
{
    // The second round changes the length of the package, so a record kept from the first would no
    // longer fit.
    for (const std::string content : {"old", "longer than before"}) {
        ASSERT_EQ(mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE), 0);
        ASSERT_TRUE(CEnv::Mount(L"/p", L"/folder/p.zip", FST_ZIP, kWritable));
        ASSERT_TRUE(write(L"/p/a", content) && CEnv::Unmount(L"/p", true) && CEnv::Commit(L"/folder"));
        EXPECT_TRUE(PFSX::CheckFile(L"/folder/p.zip"));
        CEnv::Reset();
    }
}

TEST_F(PackageWriting, OurOwnFormatTakesDeflatedFilesAsTheyAre)
{
    const CDataBlock deflated = ZIPFILE::helper::deflateAll(base::bytesOf(prose(9000)), 1);
    ASSERT_EQ(mount(L"/p", "p.pfs", FST_ZIP, MT_WRITABLE | MT_OWN_FORMAT), 0);
    EXPECT_TRUE(write(L"/p/plain", prose(3000)));
    EXPECT_TRUE(write(L"/p/packed", base::textOf(deflated.bytes())));
    // The byte FF cannot begin a deflate stream, so despite its label the file must be kept as
    // plain content.
    EXPECT_TRUE(write(L"/p/mislabelled", "\xFF no stream"));
    CEnv::SetFileMetaInfo(L"/p/packed", {.tsid = kTsidPackageDeflated});
    CEnv::SetFileMetaInfo(L"/p/mislabelled", {.tsid = kTsidPackageDeflated});
    ASSERT_TRUE(CEnv::Unmount(L"/p", true));

    ASSERT_EQ(mount(L"/p", "p.pfs", FST_RUN_ZIP, 0), 0);
    EXPECT_EQ(read(L"/p/packed"), prose(9000));
    EXPECT_EQ(read(L"/p/mislabelled"), "\xFF no stream");
    CMetaInfo meta;
    EXPECT_TRUE(CEnv::GetFileMetaInfo(L"/p/plain", meta));
    EXPECT_EQ(meta.fileSize, 3000u);

    // The prose is found unchanged in the file, so this format does not deflate plain files
    // itself.
    EXPECT_THAT(test::readFile(at("p.pfs")),
                testing::AllOf(testing::StartsWith("PFSH"), testing::HasSubstr(prose(3000))));
    // Once the three signatures are exchanged, the file must pass as an ordinary zip. LC_ALL=C
    // makes sed work on bytes rather than on characters.
    run(R"(LC_ALL=C sed 's/PFSH/PK\x03\x04/g; s/PFSF/PK\x01\x02/g; s/PFSD/PK\x05\x06/' p.pfs > p.zip)");
    expectToolsAccept();
}
