#include "net/marshal/octets_text.h"

#include "base/string_cover.h"
#include "net/marshal/marshal.h"

namespace StringCover {

std::wstring OctectToWString(const GNET::Octets& units)
{
    return GNET::wideTextOf(units.view());
}

GNET::Octets StringToOctect(const char* utf8, int length)
{
    const std::wstring text = SHARE_String2Wstring({utf8, static_cast<size_t>(std::max(length, 0))});
    GNET::Octets units(text.size() * sizeof(uint16_t));
    for (const wchar_t character : text)
        base::storeLE(units.extend(sizeof(uint16_t)), static_cast<uint16_t>(character));
    return units;
}

} // namespace StringCover
