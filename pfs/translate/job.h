#pragma once

#include "pfs/base_file.h"
#include "pfs/meta/meta_info.h"

namespace PFSX {

/// One translation: first the decoder, then the encoder. An id of 0 skips that step.
struct CFileTranslater {
    /// From the source's position to the result's, where the result is then cut. Answers 0 or an error code.
    int DoTranslate(PFS::CBaseFile& source, PFS::CBaseFile& result) const;
    /// From a package path into a temporary file, which stands at its start. Null with the last error.
    PFS::FilePtr translateToTemporary(std::wstring_view sourcePath) const;

    PFS::TSID encoder = 0;
    PFS::TSID decoder = 0;
    std::wstring_view basePath; ///< the package path of a second input, if there is one
};

} // namespace PFSX
