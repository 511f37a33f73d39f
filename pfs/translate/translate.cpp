#include "pfs/translate/translate.h"

#include "pfs/env.h"
#include "pfs/meta/file_hash.h"
#include "pfs/native/native_fs.h"
#include "pfs/native/temp_file.h"
#include "pfs/translate/job.h"
#include "pfs/zip/deflated_file.h"

namespace PFSX {
namespace {

using namespace PFS;
using Path = std::wstring_view;

std::optional<CMetaInfo> recordOf(Path path)
{
    CMetaInfo meta;
    return CEnv::GetFileMetaInfo(path, meta) ? std::optional(meta) : std::nullopt;
}

bool storeNatively(CBaseFile& content, Path nativePath, const CMetaInfo& meta)
{
    if (!report(replaceNativeFile(std::wstring(nativePath), content)))
        return false;
    std::wstring path;
    return CEnv::NativeFileNameToPFSFileName(nativePath, path) ? CEnv::SetFileMetaInfo(path, meta) : report(EC_SUCCESS);
}

bool store(CBaseFile& content, Path target, const CMetaInfo& meta)
{
    if (CEnv::replaceFile(target, content))
        return CEnv::SetFileMetaInfo(target, meta);
    const bool isNative = lastError() == EC_NO_FILE_SYSTEM || !target.starts_with(L'/');
    return isNative && storeNatively(content, target, meta);
}

bool translatePath(CFileTranslater job, Path source, Path target, const CMetaInfo& meta)
{
    if (!job.translates())
        return CEnv::FileCopy(source, target, false);
    return report(job.DoTranslate()) && store(*job.DetachResultFile(), target, meta);
}

bool checkPath(Path path, bool (*check)(CBaseFile&, const CMetaInfo&))
{
    const auto meta = recordOf(path);
    CFile file;
    return meta && file.Open(path) && check(file, *meta);
}

bool checkDecoded(CBaseFile& decoded, const CMetaInfo& meta)
{
    if (decoded.Seek(0, FSM_SET) != 0)
        return false;
    if (meta.tsid != kTsidPackageDeflated)
        return CheckFile(decoded, meta);
    CZipReadFile inflated(decoded, meta.fileSize, true);
    return CheckFile(inflated, meta);
}

bool decodeChecked(CBaseFile& source, CBaseFile& target, const CMetaInfo& meta)
{
    if (!CheckFileEx(source, meta))
        return false;
    if (needsDecoding(meta.tsid) && meta.IsV10()) // the record has nothing to hold the file against
        return DecodeFile(source, target, meta.tsid);
    return source.Seek(0, FSM_SET) == 0 && DecodeFile(source, target, meta.tsid) &&
           (!needsDecoding(meta.tsid) || checkDecoded(target, meta));
}

bool openTranslated(CFile& facade, CFileTranslater job, Path path, unsigned mode, FILE_ACCESS access)
{
    if (!job.translates())
        return facade.CFile::Open(path, mode, access);
    if (!onlyReads(mode, access))
        return report(EC_ACCESS_DENIED);
    if (!report(job.DoTranslate()))
        return false;
    facade.AttackBaseFile(job.DetachResultFile());
    return true;
}

} // namespace

bool TranslateFile(CBaseFile& source, CBaseFile& target, TSID encoder, TSID decoder)
{
    if (encoder == 0 && decoder == 0)
        return &source == &target || copyRest(source, target);
    return report(CFileTranslater(source, &target, encoder, decoder).DoTranslate());
}

bool DecodeFile(CBaseFile& source, CBaseFile& target, TSID id)
{
    return TranslateFile(source, target, 0, needsDecoding(id) ? id : 0);
}

bool EncodeFile(CBaseFile& source, CBaseFile& target, TSID id)
{
    return TranslateFile(source, target, id, 0);
}

bool DecodeFileEn(CBaseFile& source, CBaseFile& target, const CMetaInfo& meta)
{
    if (decodeChecked(source, target, meta))
        return true;
    const int code = lastErrorOr(ECX_BADFORMAT);
    if (&source != &target && target.Seek(0, FSM_SET) == 0)
        target.SetEnd();
    return report(code);
}

bool TranslateFile(Path source, Path target)
{
    const auto meta = recordOf(source);
    return meta && translatePath({source, meta->tsid, meta->tsid}, source, target, *meta);
}

bool DecodeFile(Path source, Path target)
{
    const auto meta = recordOf(source);
    if (meta && meta->tsid == kTsidPatch)
        return PatchFile(target, source);
    return meta && translatePath({source, 0, needsDecoding(meta->tsid) ? meta->tsid : 0}, source, target, *meta);
}

bool EncodeFile(Path source, Path target)
{
    const auto meta = recordOf(source);
    if (meta && meta->tsid == kTsidPatch)
        return report(EC_NO_TRANSLATOR);
    return meta && translatePath({source, meta->tsid, 0}, source, target, *meta);
}

bool DecodeFileEn(Path source, Path target)
{
    const auto meta = recordOf(source);
    CFile encoded;
    CTempFile decoded;
    if (!meta || !encoded.Open(source) || !decoded.Open() || !DecodeFileEn(encoded, decoded, *meta))
        return false;
    encoded.Close();
    return decoded.Seek(0, FSM_SET) == 0 && store(decoded, target, *meta);
}

bool PatchFile(Path target, Path patch)
{
    return PatchFile(target, patch, target);
}

bool PatchFile(Path target, Path patch, Path result)
{
    const auto meta = recordOf(patch);
    if (meta && meta->tsid != kTsidPatch)
        return report(EC_TRANSLATION_FAILED);
    return meta && translatePath({target, patch, {}, 0, kTsidPatch}, target, result, *meta);
}

bool CheckFile(CBaseFile& file, const CMetaInfo& meta)
{
    CMetaInfo found;
    const bool matches = CFileMetaInfo::MakeFileMetaInfo(file, found) && found.fileSize == meta.fileSize &&
                         found.fileHash == meta.fileHash;
    return matches || report(ECX_BADFORMAT);
}

bool CheckFile2(CBaseFile& file, const CMetaInfo& meta)
{
    return CheckFile(file, {.fileHash = meta.fileHash2, .fileSize = meta.fileSize2});
}

bool CheckFileEx(CBaseFile& file, const CMetaInfo& meta)
{
    return needsDecoding(meta.tsid) ? meta.IsV10() || CheckFile2(file, meta) : CheckFile(file, meta);
}

bool CheckFile(Path path)
{
    return checkPath(path, CheckFile);
}

bool CheckFile2(Path path)
{
    return checkPath(path, CheckFile2);
}

bool CheckFileEx(Path path)
{
    return checkPath(path, CheckFileEx);
}

bool CFileEx::Open(Path path, unsigned mode, FILE_ACCESS access)
{
    const auto meta = recordOf(path);
    return meta && openTranslated(*this, {path, meta->tsid, meta->tsid}, path, mode, access);
}

bool CDecodeFile::Open(Path path, unsigned mode, FILE_ACCESS access)
{
    const auto meta = recordOf(path);
    if (!meta)
        return false;
    const bool isReadable = !needsDecoding(meta->tsid) || meta->tsid == kTsidPackageDeflated;
    return openTranslated(*this, {path, 0, isReadable ? 0 : meta->tsid}, path, mode, access);
}

bool CEncodeFile::Open(Path path, unsigned mode, FILE_ACCESS access)
{
    const auto meta = recordOf(path);
    return meta && openTranslated(*this, {path, meta->tsid, 0}, path, mode, access);
}

} // namespace PFSX
