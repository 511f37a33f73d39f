/*
 * Carries text between UTF-16 byte strings and wide or UTF-8 strings.
 */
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
    // Unclamped, a negative length would turn into a huge size.
    return GNET::unitsOf(SHARE_String2Wstring({utf8, static_cast<size_t>(std::max(length, 0))}));
}

} // namespace StringCover
