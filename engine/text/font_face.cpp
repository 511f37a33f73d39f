/*
 * Opens font files for FreeType and ties their lifetimes together. For the standard font it first
 * tries the device's own file, and for other paths, or when that fails, it reads the file from the
 * package into memory and opens the face from there.
 */
#include "engine/text/font_face.h"

#include "base/utf8.h"
#include "engine/text/system_font.h"
#include "pfs/file.h"

#include <freetype/freetype.h>

namespace Lorivane {
namespace {

constexpr std::wstring_view kStandardFont = L"/ui/fonts/simhei.ttf";

} // namespace

FreeTypeLibrary openFreeType()
{
    FT_Library library = nullptr;
    // The deleter shuts FreeType down once the last shared pointer to the library is gone.
    return FT_Init_FreeType(&library) == 0 ? FreeTypeLibrary(library, FT_Done_FreeType) : nullptr;
}

std::shared_ptr<FontFace> FontFace::open(const FreeTypeLibrary& library, const std::wstring& path, int* error)
{
    auto font = std::make_shared<FontFace>(library);
    // Other paths get a default record, whose index of -1 skips the attempt on the device.
    const auto system = path == kStandardFont ? CFileUtil::GetSystemFontPath() : CFileUtil::FontPathRecord();
    if (system.index >= 0 &&
        FT_New_Face(library.get(), base::toUtf8(system.path).c_str(), system.index, &font->m_face) == 0)
        return font;

    FT_Error result = 0;
    if (std::optional<PFS::CImageData> file = PFS::readFile(path)) {
        font->m_file = std::move(*file);
        result = FT_New_Memory_Face(library.get(), font->m_file.GetData(), font->m_file.GetSize(), 0, &font->m_face);
    }
    if (error)
        *error = result;
    return font->m_face ? font : nullptr;
}

FontFace::~FontFace()
{
    // This body runs before the members are destroyed, so the face is closed while its file data
    // and the library still exist.
    FT_Done_Face(m_face);
}

} // namespace Lorivane
