#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

namespace PFS {

class CFileHashMethod {
public:
    virtual ~CFileHashMethod() = default;
    virtual std::unique_ptr<CFileHashMethod> Clone() const = 0;

    // From the file's position to its end; false when it can't be read.
    virtual bool MakeFileHash(CBaseFile& file, uint64_t& hash) const = 0;
    virtual bool MakeFileHash(CBaseFile& file, CDataBlock& digest) const = 0;
};

namespace helper {

class CMD5FileHashMethod : public CFileHashMethod {
public:
    std::unique_ptr<CFileHashMethod> Clone() const override { return std::make_unique<CMD5FileHashMethod>(); }
    bool MakeFileHash(CBaseFile& file, uint64_t& hash) const override;
    bool MakeFileHash(CBaseFile& file, CDataBlock& digest) const override;
};

} // namespace helper

/// Makes meta records with the process's hash method, which is MD5 unless another was set.
namespace CFileMetaInfo {

void SetFileHashMethod(const CFileHashMethod& method);
void SetDefautFileHashMethod();
const CFileHashMethod& GetFileHashMethod();

/// Fills in the size and hash of the original content.
bool MakeFileMetaInfo(CBaseFile& file, CMetaInfo& meta);
/// Fills in those of the stored form.
bool MakeFileMetaInfo2(CBaseFile& file, CMetaInfo& meta);
/// For a file that is stored as is.
bool MakeFileMetaInfoBoth(CBaseFile& file, CMetaInfo& meta);

} // namespace CFileMetaInfo
} // namespace PFS
