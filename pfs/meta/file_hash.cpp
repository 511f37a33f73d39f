#include "pfs/meta/file_hash.h"

#include "pfs/digest.h"

namespace PFS {
namespace {

template <class Result>
bool md5Of(CBaseFile& file, Result& result)
{
    helper::CMD5Hash md5;
    const bool complete = readInChunks(file, [&](base::ByteView chunk) {
        md5.Update(chunk);
        return true;
    });
    if (complete)
        md5.Final(result);
    return complete;
}

std::unique_ptr<CFileHashMethod>& currentMethod()
{
    static auto& method = *new std::unique_ptr<CFileHashMethod>(new helper::CMD5FileHashMethod); // outlives all threads
    return method;
}

} // namespace

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, uint64_t& hash) const
{
    return md5Of(file, hash);
}

bool helper::CMD5FileHashMethod::MakeFileHash(CBaseFile& file, CDataBlock& digest) const
{
    return md5Of(file, digest);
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
