#include "pfs/meta/file_hash.h"

#include "pfs/digest.h"

namespace PFS {
namespace {

bool feed(CBaseFile& file, helper::CMD5Hash& md5)
{
    return readInChunks(file, [&](base::ByteView chunk) {
        md5.Update(chunk);
        return true;
    });
}

std::unique_ptr<CFileHashMethod>& currentMethod()
{
    static auto& method = *new std::unique_ptr<CFileHashMethod>(new helper::CMD5FileHashMethod); // outlives all threads
    return method;
}

} // namespace

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, uint64_t& hash) const
{
    CMD5Hash md5;
    if (!feed(file, md5))
        return false;
    hash = md5.finalFolded();
    return true;
}

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, CDataBlock& digest) const
{
    CMD5Hash md5;
    if (!feed(file, md5))
        return false;
    digest = CDataBlock(md5.Final());
    return true;
}

namespace CFileMetaInfo {

void SetFileHashMethod(const CFileHashMethod& method)
{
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
    return GetFileHashMethod().MakeFileHash(file, meta.fileHash);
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
    meta.fileSize2 = meta.fileSize;
    meta.fileHash2 = meta.fileHash;
    return true;
}

} // namespace CFileMetaInfo
} // namespace PFS
