/*
 * Computes the sizes and hashes that go into meta records. The `CFileMetaInfo` functions take the
 * size from the file and leave the hash to one process-wide method object, which can be exchanged
 * at run time. The MD5 method feeds the file chunk by chunk into a digest and folds that to 64
 * bits. Hashing starts at the file's position while the size is that of the whole file, so a file
 * must be handed over standing at its start.
 */
#include "pfs/meta/file_hash.h"

#include "pfs/digest.h"
#include "pfs/update_log.h"

namespace PFS {
namespace {

using UPDATE::Logger;

void logStep(int step, unsigned long long value)
{
    Logger::print(Logger::Debug, L"CMD5FileHashMethod::MakeFileHash %d digest=%llu", step, value);
}

std::unique_ptr<CFileHashMethod>& currentMethod()
{
    static auto& method = *new std::unique_ptr<CFileHashMethod>(new helper::CMD5FileHashMethod); // outlives all threads
    return method;
}

} // namespace

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, uint64_t& hash) const
{
    CDataBlock digest;
    if (!MakeFileHash(file, digest)) {
        Logger::print(Logger::Debug, L"CMD5FileHashMethod::MakeFileHash fail");
        return false;
    }
    logStep(1, hash);
    logStep(2, base::loadLE<uint64_t>(digest.GetData()));
    // Set only now, so a failed read leaves the caller's value as it was.
    hash = CMD5Hash::folded(digest);
    logStep(3, hash);
    return true;
}

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, CDataBlock& digest) const
{
    CMD5Hash md5;
    const bool complete = readInChunks(file, [&](base::ByteView chunk) {
        md5.Update(chunk);
        return true;
    });
    if (complete)
        md5.Final(digest);
    else
        Logger::print(Logger::Debug, L"CMD5FileHashMethod::MakeFileHash  data =0, FILE_SIZE_ERROR");
    return complete;
}

namespace CFileMetaInfo {

void SetFileHashMethod(const CFileHashMethod& method)
{
    // Cloned before the old method is freed, so the present method may itself be passed in.
    // References from `GetFileHashMethod` end here.
    currentMethod() = method.Clone();
}

void SetDefautFileHashMethod()
{
    SetFileHashMethod(helper::CMD5FileHashMethod());
}

const CFileHashMethod& GetFileHashMethod()
{
    return *currentMethod();
}

bool MakeFileMetaInfo(CBaseFile& file, CMetaInfo& meta)
{
    meta.fileSize = file.GetSize();
    return meta.fileSize != CBaseFile::kNoSize && GetFileHashMethod().MakeFileHash(file, meta.fileHash);
}

bool MakeFileMetaInfo2(CBaseFile& file, CMetaInfo& meta)
{
    meta.fileSize2 = file.GetSize();
    return GetFileHashMethod().MakeFileHash(file, meta.fileHash2);
}

bool MakeFileMetaInfoBoth(CBaseFile& file, CMetaInfo& meta)
{
    if (!MakeFileMetaInfo(file, meta))
        return false;
    // Copied, not computed again: the file now stands at its end, and a second hash would cover
    // nothing.
    meta.fileSize2 = meta.fileSize;
    meta.fileHash2 = meta.fileHash;
    return true;
}

} // namespace CFileMetaInfo
} // namespace PFS
