#include "pfs/translate/job.h"

#include "pfs/env.h"
#include "pfs/native/native_fs.h"
#include "pfs/native/temp_file.h"
#include "pfs/translate/registry.h"

#include <cerrno>

namespace PFSX {

using namespace PFS;

CFileTranslater::CFileTranslater(Path source, Path base, Path result, TSID encoder, TSID decoder)
    : m_sourcePath(source), m_basePath(base), m_resultPath(result), m_encoder(encoder), m_decoder(decoder)
{
}

CFileTranslater::CFileTranslater(CBaseFile& source, CBaseFile* result, TSID encoder, TSID decoder)
    : m_encoder(encoder), m_decoder(decoder), m_givenSource(&source), m_givenResult(result)
{
}

int CFileTranslater::DoTranslate()
{
    if (!translates())
        return EC_TRANSLATION_FAILED;
    const FilePtr opened = m_givenSource ? nullptr : CEnv::OpenFile(m_sourcePath);
    CBaseFile* source = m_givenSource ? m_givenSource : opened.get();
    if (!source)
        return lastError();
    if (!m_givenResult)
        return translateToOwnFile(*source);
    m_resultStart = m_givenResult->GetPos();
    if (m_resultStart < 0)
        return lastErrorOr(EIO);
    return runSteps(*source, *m_givenResult);
}

int CFileTranslater::translateToOwnFile(CBaseFile& source)
{
    auto result = std::make_unique<CTempFile>();
    if (!result->Open())
        return lastError();
    if (const int code = runSteps(source, *result))
        return code;
    if (result->Seek(0, FSM_SET) != 0)
        return lastErrorOr(EIO);
    if (m_resultPath.empty()) {
        m_ownResult = std::move(result);
        return EC_SUCCESS;
    }
    if (const int code = replaceNativeFile(m_resultPath, *result))
        return code;
    return openNativeFile(m_resultPath, FM_EXISTING, FA_READ_WRITE, m_ownResult);
}

int CFileTranslater::runSteps(CBaseFile& source, CBaseFile& result) const
{
    const FilePtr base = m_basePath.empty() ? nullptr : CEnv::OpenFile(m_basePath);
    if (!base && !m_basePath.empty())
        return lastError();
    const auto decode = CTranslateManager::GetInstance().GetDecoder(m_decoder);
    if (m_decoder != 0 && !decode)
        return EC_TRANSLATION_FAILED;
    const auto encode = CTranslateManager::GetInstance().GetEncoder(m_encoder);
    if (m_encoder != 0 && !encode)
        return EC_NO_TRANSLATOR;

    if (decode && encode) {
        CTempFile decoded;
        if (!decoded.Open())
            return lastError();
        if (const int code = decode->DoDecode(source, base.get(), decoded))
            return code;
        if (decoded.Seek(0, FSM_SET) != 0)
            return lastErrorOr(EIO);
        if (const int code = encode->DoEncode(decoded, base ? &source : nullptr, result))
            return code;
    } else if (const int code = (decode ? decode->DoDecode : encode->DoEncode)(source, base.get(), result)) {
        return code;
    }
    const int64_t end = result.GetPos();
    return codeOf(end >= 0 && (static_cast<uint64_t>(end) == result.GetSize() || result.SetEnd()));
}

FilePtr CFileTranslater::DetachResultFile()
{
    if (m_givenResult)
        m_givenResult->Seek(m_resultStart, FSM_SET);
    return std::move(m_ownResult);
}

} // namespace PFSX
