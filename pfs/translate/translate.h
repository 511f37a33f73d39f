#pragma once

#include "pfs/file.h"
#include "pfs/meta/meta_info.h"

// Files in their translated form. Everything here answers false and leaves the last error when it fails.
namespace PFSX {

// On open files, from their positions. Without a translator they copy.
bool TranslateFile(PFS::CBaseFile& source, PFS::CBaseFile& target, PFS::TSID encoder, PFS::TSID decoder);
bool DecodeFile(PFS::CBaseFile& source, PFS::CBaseFile& target, PFS::TSID id);
bool EncodeFile(PFS::CBaseFile& source, PFS::CBaseFile& target, PFS::TSID id);
/// Decodes, and holds both source and result against the record. `target` must be readable; a failure empties it.
bool DecodeFileEn(PFS::CBaseFile& source, PFS::CBaseFile& target, const PFS::CMetaInfo& meta);

// By path, with the translator that the source's meta record names; the target gets that record. The target is touched
// only when the translation has succeeded, and may be the source itself. One that no mount holds is a native path.
bool TranslateFile(std::wstring_view source, std::wstring_view target);
bool DecodeFile(std::wstring_view source, std::wstring_view target);
bool EncodeFile(std::wstring_view source, std::wstring_view target);
bool DecodeFileEn(std::wstring_view source, std::wstring_view target);
bool PatchFile(std::wstring_view target, std::wstring_view patch);
bool PatchFile(std::wstring_view target, std::wstring_view patch, std::wstring_view result);

// Patches are made by the packaging tools, not here: neither form reads or writes anything, whatever it answers.
inline bool DiffFile(PFS::CBaseFile& /*older*/, PFS::CBaseFile& /*newer*/, PFS::CBaseFile& /*patch*/)
{
    return true;
}
inline bool DiffFile(std::wstring_view /*older*/, std::wstring_view /*newer*/, std::wstring_view /*patch*/)
{
    return false;
}

// Whether a file has the size and hash of the original content, of the stored form, or of whichever it is kept in.
bool CheckFile(PFS::CBaseFile& file, const PFS::CMetaInfo& meta);
bool CheckFile2(PFS::CBaseFile& file, const PFS::CMetaInfo& meta);
bool CheckFileEx(PFS::CBaseFile& file, const PFS::CMetaInfo& meta);
bool CheckFile(std::wstring_view path);
bool CheckFile2(std::wstring_view path);
bool CheckFileEx(std::wstring_view path);

// Files that are translated as they are opened, and then can only be read. They need a meta record.

/// Decoded and encoded again.
class CFileEx : public PFS::CFile {
public:
    bool Open(std::wstring_view path, unsigned mode = PFS::FM_EXISTING,
              PFS::FILE_ACCESS access = PFS::FA_READ) override;
};

class CDecodeFile : public PFS::CFile {
public:
    bool Open(std::wstring_view path, unsigned mode = PFS::FM_EXISTING,
              PFS::FILE_ACCESS access = PFS::FA_READ) override;
};

class CEncodeFile : public PFS::CFile {
public:
    bool Open(std::wstring_view path, unsigned mode = PFS::FM_EXISTING,
              PFS::FILE_ACCESS access = PFS::FA_READ) override;
};

} // namespace PFSX
