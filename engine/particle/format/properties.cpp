/*
 * Looks up the text of a key in a particle description and converts it to the type of the target.
 * The ReadProperty overloads share withValue, which calls the conversion only for a key that
 * exists, so defaults set beforehand survive. PluckFirstField cuts text at a separator without
 * copying; its views are valid only as long as the caller's text.
 */
#include "engine/particle/format/properties.h"

#include "base/numbers.h"
#include "base/wide_string.h"
#include "engine/particle/format/object_files.h"

namespace Lorivane {
namespace {

constexpr size_t kCellWidth = 5;

template <class Take>
bool withValue(const PropertyMap& properties, std::wstring_view key, Take take)
{
    const auto found = properties.find(key);
    if (found != properties.end())
        take(found->second);
    return found != properties.end();
}

} // namespace

std::wstring_view PluckFirstField(std::wstring_view& text, std::wstring_view separator)
{
    // An empty separator would be found at once, at place 0, so it counts as missing. From
    // "a=b=c", cut at "=", the answer is "a" and "b=c" remains.
    const size_t place = separator.empty() ? text.npos : text.find(separator);
    const std::wstring_view field = text.substr(0, place);
    if (place != text.npos)
        text.remove_prefix(place + separator.size());
    return field;
}

std::wstring& ResetCell5Byte(std::wstring& text)
{
    // A minus sign is blanked too, and shorter text is handled up to its end: "1-2x567" becomes "1
    // 2 567".
    for (wchar_t& c : std::span(text.data(), std::min(text.size(), kCellWidth)))
        if (c < L'0' || c > L'9')
            c = L' ';
    return text;
}

bool GetRightSideFromValueMap(const PropertyMap& properties, std::wstring_view key, std::wstring& value)
{
    return withValue(properties, key, [&value](const std::wstring& text) { value = text; });
}

bool ReadProperty(const PropertyMap& properties, std::wstring_view key, int& value)
{
    return withValue(properties, key, [&value](std::wstring_view text) { value = _wtoi(text); });
}

bool ReadProperty(const PropertyMap& properties, std::wstring_view key, long& value)
{
    return withValue(properties, key, [&value](std::wstring_view text) { value = _wtol(text); });
}

bool ReadProperty(const PropertyMap& properties, std::wstring_view key, float& value)
{
    return withValue(properties, key, [&value](std::wstring_view text) { value = _wtof(text); });
}

bool ReadProperty(const PropertyMap& properties, std::wstring_view key, std::wstring& value)
{
    return GetRightSideFromValueMap(properties, key, value);
}

bool ReadProperty(const PropertyMap& properties, std::wstring_view key, PATHPOINT& value)
{
    return withValue(properties, key, [&value](std::wstring_view text) {
        // A short text yields short or empty cells; removing only the cell's real size keeps the
        // view within its text.
        const auto takeCell = [&text] {
            const std::wstring_view cell = text.substr(0, kCellWidth);
            text.remove_prefix(cell.size());
            return _wtoi(cell);
        };
        // Braces evaluate the two calls from left to right, so x gets the first cell and y the
        // second: "   12   34" gives 12 and 34. Parentheses wouldn't promise that order.
        for (POINT* point : {&value.position, &value.second, &value.incoming, &value.outgoing})
            *point = {takeCell(), takeCell()};
    });
}

int ReadBlendModeProperty(const PropertyMap& properties, std::wstring_view key, int& value)
{
    std::wstring name;
    // A missing key is no error, and the caller's value stands. It also stands for an unknown
    // name, but then the answer is 1.
    if (!ReadProperty(properties, key, name))
        return 0;
    for (const BlendingMode& mode : g_BlendingModes) {
        if (wcscasecmp_x(name.c_str(), mode.name.data()) == 0) {
            value = mode.number;
            return 0;
        }
    }
    return 1;
}

} // namespace Lorivane
