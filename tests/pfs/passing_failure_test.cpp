// Any step of a mount or a commit may fail for a moment: no descriptor was left, or no memory. The next must succeed.

#ifndef __arm__ // there the calls have other names, and mremap is replaced already

#include "pfs/translate/translate.h"
#include "tests/pfs/fixture.h"

#include <cstdarg>
#include <dlfcn.h>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>

namespace {

// Puts its own open, fstat, pread, write and other file calls in front of the C library's, so that
// a chosen one among them fails once with EMFILE. A test sets callsBeforeFailure just before a
// commit or mount, and callOrFail counts it down across the wrapped calls. The tests repeat the
// step with a failure one call later each time, until the step ends without meeting it. After each
// failure the same step is tried again, and the files are checked after a new mount.
constexpr int kNever = -1;
int callsBeforeFailure = kNever;
int imagesCopied = 0;

// Fails once and then disarms itself: with a count of 2, two calls pass and take it to 0, and the
// third fails and leaves -1, which is kNever. The C-style cast turns -1 into an int, an ssize_t or
// the pointer MAP_FAILED alike.
template <class Result, class... Arguments>
Result callOrFail(const char* name, Arguments... arguments)
{
    if (callsBeforeFailure != kNever && callsBeforeFailure-- == 0) {
        errno = EMFILE;
        return (Result)-1;
    }
    // RTLD_NEXT finds the definition after this program's own; a plain call by name would come
    // back to the wrapper.
    return reinterpret_cast<Result (*)(Arguments...)>(dlsym(RTLD_NEXT, name))(arguments...);
}

} // namespace

// They take the place of the C library's in this program.
extern "C" {

int open(const char* path, int flags, ...)
{
    va_list rest;
    va_start(rest, flags);
    // The caller passes a mode only along with O_CREAT, so reading it without that flag would
    // fetch an argument that isn't there.
    const int mode = flags & O_CREAT ? va_arg(rest, int) : 0;
    va_end(rest);
    return callOrFail<int>("open", path, flags, mode);
}

int fstat(int file, struct stat* status) noexcept
{
    return callOrFail<int>("fstat", file, status);
}

ssize_t pread(int file, void* buffer, size_t size, off_t offset)
{
    return callOrFail<ssize_t>("pread", file, buffer, size, offset);
}

ssize_t write(int file, const void* data, size_t size)
{
    return callOrFail<ssize_t>("write", file, data, size);
}

int ftruncate(int file, off_t size) noexcept
{
    return callOrFail<int>("ftruncate", file, size);
}

int fdatasync(int file)
{
    return callOrFail<int>("fdatasync", file);
}

void* mremap(void* address, size_t size, size_t newSize, int flags, ...) noexcept
{
    va_list rest;
    va_start(rest, flags);
    void* const target = flags & MREMAP_FIXED ? va_arg(rest, void*) : nullptr;
    va_end(rest);
    // Counted before the call, so an attempt that is made to fail counts too.
    ++imagesCopied;
    return callOrFail<void*>("mremap", address, size, newSize, flags, target);
}

int rename(const char* from, const char* to) noexcept
{
    return callOrFail<int>("rename", from, to);
}

} // extern "C"

namespace {

using namespace PFS;
using namespace test;

/// In a folder it is written anew, inside another package in place.
class PassingFailure : public Packages, public testing::WithParamInterface<const wchar_t*> {
protected:
    // Runs before the first write and again after the unmounts. The package file is missing the
    // first time, so its check is skipped; the second time the package that the commits wrote must
    // match its own record.
    void mountPackage()
    {
        CEnv::Reset();
        ASSERT_EQ(mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE), 0);
        ASSERT_TRUE(CEnv::Mount(L"/outer", L"/folder/outer.zip", FST_ZIP, MT_WRITABLE));
        EXPECT_TRUE(!CEnv::IsFileExisting(GetParam()) || PFSX::CheckFile(GetParam()));
        ASSERT_TRUE(CEnv::Mount(L"/p", GetParam(), FST_ZIP, MT_WRITABLE));
    }
};

TEST_P(PassingFailure, OfACommitIsOverAtTheNext)
{
    const std::string before = noise(150'000, 1), after = noise(150'000, 2);
    int call = 0;
    for (bool hasFailed = true; hasFailed; ++call) {
        std::filesystem::remove_all(at("folder"));
        mountPackage();
        ASSERT_TRUE(write(L"/p/kept", before) && write(L"/p/changed", before) && CEnv::Commit(L"/p"));

        ASSERT_TRUE(write(L"/p/changed", after));
        // Armed after the first commit has succeeded, so the failure falls into a commit that
        // replaces existing content. Its result is ignored, since it may fail or get over the
        // failure.
        callsBeforeFailure = call;
        CEnv::Commit(L"/p");
        // A failure that took place has left kNever behind; a count still at 0 or above means the
        // commit made too few calls to reach it, which ends the loop. The exchange also disarms
        // the counter for the steps that follow.
        hasFailed = std::exchange(callsBeforeFailure, kNever) == kNever;
        ASSERT_TRUE(write(L"/p/new", after));
        ASSERT_EQ(failure(CEnv::Commit(L"/p")), 0) << call;

        ASSERT_TRUE(CEnv::Unmount(L"/p", true) && CEnv::Unmount(L"/outer", true) && CEnv::Unmount(L"/folder", true));
        mountPackage();
        EXPECT_TRUE(read(L"/p/kept") == before && read(L"/p/changed") == after && read(L"/p/new") == after) << call;
        for (const wchar_t* path : {L"/p/kept", L"/p/changed", L"/p/new"})
            EXPECT_TRUE(PFSX::CheckFile(path)) << call << ' ' << base::toUtf8(path);
    }
    // If a commit makes n wrapped calls, the loop ends with call at n + 1, so n must be at least
    // 20. Without this the test could pass with the wrappers never reached.
    EXPECT_GT(call, 20);
}

TEST_F(Packages, CommitsLeaveTheArchiveMapped)
{
    ASSERT_EQ(mount(L"/p", "p.zip", FST_ZIP, MT_WRITABLE), 0);
    // Set to zero after the mount, so that calls made by mounting or by earlier tests don't count.
    imagesCopied = 0;
    for (unsigned seed = 0; seed < 3; ++seed)
        ASSERT_TRUE(write(L"/p/changed", noise(150'000, seed)) && CEnv::Commit(L"/p"));
    EXPECT_EQ(imagesCopied, 0) << "a copy takes memory for the whole archive";
}

TEST_F(Packages, AFolderWhoseRecordsCouldNotBeReadAtOnceKeepsThem)
{
    bool hasFailed = true;
    for (int call = 0; hasFailed; ++call) {
        std::filesystem::remove_all(at("folder"));
        ASSERT_EQ(mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE), 0);
        // Nothing writes "kept" again after this, so its record at the end can only come from what
        // the disturbed mount read or left on disk.
        ASSERT_TRUE(write(L"/folder/kept", "a") && write(L"/folder/changed", "a") && CEnv::Unmount(L"/folder", true));

        callsBeforeFailure = call;
        const bool isMounted = mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE) == 0;
        hasFailed = std::exchange(callsBeforeFailure, kNever) == kNever;
        // The failure may have been fatal to the mount or not; if it was, a second try without a
        // failure has to succeed.
        ASSERT_TRUE(isMounted || mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE) == 0);
        ASSERT_TRUE(write(L"/folder/changed", "other") && write(L"/folder/new", "b"));
        ASSERT_EQ(failure(CEnv::Commit(L"/folder")), 0) << call;
        // Dropping the mounts makes the next one read the records from disk instead of relying on
        // what is in memory.
        CEnv::Reset();
        ASSERT_EQ(mount(L"/folder", "folder", FST_NATIVE, MT_WRITABLE), 0);
        for (const wchar_t* path : {L"/folder/kept", L"/folder/changed", L"/folder/new"})
            EXPECT_TRUE(PFSX::CheckFile(path)) << call << ' ' << base::toUtf8(path);
        CEnv::Reset();
    }
}

INSTANTIATE_TEST_SUITE_P(Packages, PassingFailure, testing::Values(L"/folder/p.zip", L"/outer/p.zip"));

} // namespace

#endif
