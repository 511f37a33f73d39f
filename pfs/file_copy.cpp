/*
 * Copies a package file's content over another and, for `FileCopy`, its meta record too.
 * `copyContent` reads the whole source, lets `CEnv::replaceFile` put it in the target's place,
 * then reopens the target to compare sizes. Codes travel in the last error, the log text
 * separately in `complaint`.
 */
#include "pfs/env.h"
#include "pfs/memory_file.h"
#include "pfs/mount/mount_table.h"
#include "pfs/path.h"
#include "pfs/update_log.h"

namespace PFS {
namespace {

using Path = CEnv::Path;

/// A failure keeps what the target held, and most failures leave a line for the update log in `complaint`.
bool copyContent(Path source, Path target, bool failIfExists, std::wstring& complaint)
{
    const auto fail = [&](const wchar_t* step, Path path, const std::wstring& detail) {
        complaint.append(step).append(L" file ").append(path).append(detail);
        return false;
    };
    if (failIfExists && CEnv::IsFileExisting(target))
        return report(EC_FILE_EXISTS);
    const FilePtr from = CEnv::OpenFile(source);
    if (!from)
        return fail(L"open src", source, L" fail");
    // Comes after the open, so copying a missing file onto itself still fails.
    if (CEnv::isSameFile(source, target))
        return report(EC_SUCCESS);

    const auto image = wholeImage(*from);
    if (!image)
        return fail(L"read", source, L" fail, FILE_SIZE_ERROR, srcSize = " + std::to_wstring(from->GetSize()));
    CImageFile content(*image);
    // The read position tells the failures apart: at 0 nothing was taken from `content`, which
    // counts as a failed open; beyond 0 the write broke off.
    if (!CEnv::replaceFile(target, content))
        return content.GetPos() == 0 ? fail(L"open dst", target, L" fail")
                                     : fail(L"write", target, L" fail, FILE_SIZE_ERROR");

    const FilePtr copy = CEnv::OpenFile(target);
    return report(copy && copy->GetSize() == image->GetSize() ? EC_SUCCESS : ECX_BADFORMAT) ||
           fail(L"ECX_BADFORMAT", target, L"");
}

} // namespace

bool CEnv::FileCopyWithoutWMeta(Path source, Path target, bool failIfExists)
{
    std::wstring unheard;
    return copyContent(source, target, failIfExists, unheard);
}

bool CEnv::FileCopy(Path source, Path target, bool failIfExists)
{
    if (std::wstring complaint; !copyContent(source, target, failIfExists, complaint)) {
        if (!complaint.empty())
            UPDATE::Logger::print(UPDATE::Logger::Error, L"CEnv::FileCopy %ls\n", complaint.c_str());
        return false;
    }
    const CPacketFileSystem& table = CPacketFileSystem::GetInstance();
    const auto from = table.FindPFSBase(lowerCased(source));
    const auto to = table.FindPFSBase(lowerCased(target));
    if (from && to)
        to->system->copyMetaInfo(to->path, *from);
    // Clears any code that the lookups or the meta copy left behind.
    return report(EC_SUCCESS);
}

} // namespace PFS
