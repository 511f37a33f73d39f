#include "pfs/translate/job.h"

#include "pfs/env.h"
#include "pfs/native/temp_file.h"
#include "pfs/translate/registry.h"

#include <cerrno>

namespace PFSX {

using namespace PFS;

int CFileTranslater::DoTranslate(CBaseFile& source, CBaseFile& result) const
{
    if (encoder == 0 && decoder == 0)
        return EC_TRANSLATION_FAILED;
    const FilePtr base = basePath.empty() ? nullptr : CEnv::OpenFile(basePath);
    if (!base && !basePath.empty())
        return lastError();
    const Translation decode = CTranslateManager::GetInstance().GetDecoder(decoder);
    if (decoder != 0 && !decode)
        return EC_TRANSLATION_FAILED;
    const Translation encode = CTranslateManager::GetInstance().GetEncoder(encoder);
    if (encoder != 0 && !encode)
        return EC_NO_TRANSLATOR;

    if (decode && encode) {
        CTempFile decoded;
        if (!decoded.Open())
            return lastError();
        if (const int code = decode(source, base.get(), decoded))
            return code;
        decoded.Seek(0, FSM_SET);
        if (const int code = encode(decoded, base ? &source : nullptr, result))
            return code;
    } else if (const int code = (decode ? decode : encode)(source, base.get(), result)) {
        return code;
    }
    const bool standsAtEnd = static_cast<uint64_t>(result.GetPos()) == result.GetSize();
    return standsAtEnd || result.SetEnd() ? EC_SUCCESS : lastErrorOr(EIO);
}

FilePtr CFileTranslater::translateToTemporary(std::wstring_view sourcePath) const
{
    const FilePtr source = CEnv::OpenFile(sourcePath);
    auto result = std::make_unique<CTempFile>();
    if (!source || !result->Open() || !report(DoTranslate(*source, *result)))
        return nullptr;
    result->Seek(0, FSM_SET);
    return result;
}

} // namespace PFSX
