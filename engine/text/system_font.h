#pragma once

#include <string>

namespace CFileUtil {

struct FontPathRecord {
    std::wstring path; ///< native
    int index = -1;    ///< of the face in the file; -1 for no font
};

/// The first of the fonts listed in "/cfg/system_font_android.cfg" that this device has.
FontPathRecord GetSystemFontPath();

} // namespace CFileUtil
