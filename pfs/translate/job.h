#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

namespace PFSX {

/// One translation: first the decoder, then the encoder. An id of 0 skips that step.
class CFileTranslater {
public:
    using Path = std::wstring_view;
    using TSID = PFS::TSID;

    /// `source` and `base`, the second input of a patch, are package paths; `result` is a native one, and is touched
    /// only when the translation has succeeded. An empty `base` means none, an empty `result` a temporary file.
    CFileTranslater(Path source, Path base, Path result, TSID encoder, TSID decoder);
    CFileTranslater(Path source, Path result, TSID encoder, TSID decoder)
        : CFileTranslater(source, {}, result, encoder, decoder)
    {
    }
    CFileTranslater(Path source, TSID encoder, TSID decoder) : CFileTranslater(source, {}, {}, encoder, decoder) {}
    /// From the source's position to the result's, where the result is then cut. The files aren't owned; a null
    /// `result` means a temporary file.
    CFileTranslater(PFS::CBaseFile& source, PFS::CBaseFile* result, TSID encoder, TSID decoder);

    /// Whether there is any step to run.
    bool translates() const { return m_encoder != 0 || m_decoder != 0; }
    /// Answers 0 or an error code.
    int DoTranslate();
    /// After a success: the result, standing at its start. One that the caller gave is only rewound, and the answer
    /// null.
    PFS::FilePtr DetachResultFile();

private:
    int runSteps(PFS::CBaseFile& source, PFS::CBaseFile& result) const;
    int translateToOwnFile(PFS::CBaseFile& source);

    std::wstring m_sourcePath;
    std::wstring m_basePath;
    std::wstring m_resultPath;
    TSID m_encoder;
    TSID m_decoder;
    PFS::CBaseFile* m_givenSource = nullptr;
    PFS::CBaseFile* m_givenResult = nullptr;
    int64_t m_resultStart = 0;
    PFS::FilePtr m_ownResult;
};

} // namespace PFSX
