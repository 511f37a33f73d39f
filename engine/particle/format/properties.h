#pragma once

#include <map>
#include <string>

// The "key = value" lines of a particle description. A reader answers whether the key is there, and leaves its target
// alone when it isn't.

namespace Lorivane {

struct PATHPOINT;

using PropertyMap = std::map<std::wstring, std::wstring, std::less<>>;

/// The texture operations as descriptions number them.
enum D3DTEXTUREOP : int {
    D3DTOP_SELECTARG1 = 2,
    D3DTOP_SELECTARG2 = 3,
    D3DTOP_MODULATE = 4,
    D3DTOP_MODULATE2X = 5,
    D3DTOP_ADD = 7,
    D3DTOP_ADDSIGNED = 8,
    D3DTOP_SUBTRACT = 10,
    D3DTOP_ADDSMOOTH = 11,
};

struct BlendingMode {
    std::wstring_view name;
    D3DTEXTUREOP number;
};

/// In the order of the renderer's QZTEXCOLORBLEND_TYPE.
inline constexpr BlendingMode g_BlendingModes[] = {
    {L"D3DTOP_MODULATE", D3DTOP_MODULATE},     {L"D3DTOP_SELECTARG1", D3DTOP_SELECTARG1},
    {L"D3DTOP_SELECTARG2", D3DTOP_SELECTARG2}, {L"D3DTOP_ADD", D3DTOP_ADD},
    {L"D3DTOP_SUBTRACT", D3DTOP_SUBTRACT},     {L"D3DTOP_ADDSMOOTH", D3DTOP_ADDSMOOTH},
    {L"D3DTOP_ADDSIGNED", D3DTOP_ADDSIGNED},   {L"D3DTOP_MODULATE2X", D3DTOP_MODULATE2X},
};

/// Answers what stands before the first separator, and leaves what follows it in `text`. Without a separator the
/// answer is all of `text`, which stays as it is.
std::wstring_view PluckFirstField(std::wstring_view& text, std::wstring_view separator);

/// Blanks whatever is not a digit among the first five characters.
std::wstring& ResetCell5Byte(std::wstring& text);

bool GetRightSideFromValueMap(const PropertyMap& properties, std::wstring_view key, std::wstring& value);
bool ReadProperty(const PropertyMap& properties, std::wstring_view key, int& value);
bool ReadProperty(const PropertyMap& properties, std::wstring_view key, long& value);
bool ReadProperty(const PropertyMap& properties, std::wstring_view key, float& value);
bool ReadProperty(const PropertyMap& properties, std::wstring_view key, std::wstring& value);
/// Four points, as eight numbers of five characters each.
bool ReadProperty(const PropertyMap& properties, std::wstring_view key, PATHPOINT& value);

/// Takes a name of `g_BlendingModes` in any case. Answers 0 unless the key holds another name.
int ReadBlendModeProperty(const PropertyMap& properties, std::wstring_view key, int& value);

} // namespace Lorivane
