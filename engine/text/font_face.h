#pragma once

#include "pfs/image_data.h"

#include <memory>
#include <string>

struct FT_FaceRec_;
struct FT_LibraryRec_;

namespace Lorivane {

using FreeTypeLibrary = std::shared_ptr<FT_LibraryRec_>;

/// Null when FreeType doesn't start.
FreeTypeLibrary openFreeType();

/// An open font file, shared by all its sizes.
class FontFace {
public:
    /// By package path; the game's standard font is the device's own where it has one. Null when it can't be read;
    /// `error` then gets FreeType's code, or 0 for a file that is missing.
    static std::shared_ptr<FontFace> open(const FreeTypeLibrary& library, const std::wstring& path,
                                          int* error = nullptr);

    explicit FontFace(FreeTypeLibrary library) : m_library(std::move(library)) {}
    FontFace(const FontFace&) = delete;
    FontFace& operator=(const FontFace&) = delete;
    ~FontFace();

    FT_FaceRec_* get() const { return m_face; }

private:
    FreeTypeLibrary m_library;
    PFS::CImageData m_file; ///< FreeType reads glyphs from it as they are needed
    FT_FaceRec_* m_face = nullptr;
};

} // namespace Lorivane
