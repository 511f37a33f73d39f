/*
 * Picks the device's own font by walking the configured list in order and taking the first entry
 * whose file can be opened.
 */
#include "engine/text/system_font.h"

#include "base/utf8.h"
#include "xmlio/file_reader.h"

#include <fstream>

namespace CFileUtil {

FontPathRecord GetSystemFontPath()
{
    XMLIO::CFileReader reader;
    // Without a readable list the record keeps its index of -1, so the caller passes over it.
    if (reader.OpenFile(L"/cfg/system_font_android.cfg") != 0)
        return {};
    for (XMLIO::CINode font : reader.GetRootNode().children())
        if (font.isElement() && font.name() == L"font" && std::ifstream(base::toUtf8(font.attribute(L"path"))))
            return {font.GetAttribute(L"path"), font.GetAttributeInteger(L"index")};
    return {};
}

} // namespace CFileUtil
