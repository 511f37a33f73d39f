#include "pfs/string_helper.h"

#include "base/wide_string.h"

#include <charconv>

namespace PFSX::CStringHelper {
namespace {

constexpr std::wstring_view kDigits = L"0123456789abcdef";

} // namespace

int HexToInt(wchar_t digit)
{
    const size_t value = kDigits.find(base::lowerAscii(digit));
    return value == kDigits.npos ? 0 : value;
}

PFS::CDataBlock String2Data(std::wstring_view digits)
{
    PFS::CDataBlock bytes;
    for (size_t i = 0; i < digits.size(); i += 2) {
        uint8_t byte = 0;
        for (const wchar_t digit : digits.substr(i, 2))
            byte = byte << 4 | HexToInt(digit);
        bytes.Append(&byte, 1);
    }
    return bytes;
}

std::wstring Data2String(const PFS::CDataBlock& bytes)
{
    std::wstring digits;
    for (const uint8_t byte : bytes.bytes())
        digits += {kDigits[byte >> 4], kDigits[byte & 0xF]};
    return digits;
}

std::wstring Hash2String(uint64_t hash)
{
    return Data2String(PFS::CDataBlock(&hash, sizeof hash));
}

uint64_t String2Hash(std::wstring_view digits)
{
    const PFS::CDataBlock bytes = String2Data(digits.substr(0, 2 * sizeof(uint64_t)));
    uint8_t padded[sizeof(uint64_t)] = {};
    std::ranges::copy(bytes.bytes(), padded);
    return base::loadLE<uint64_t>(padded);
}

std::wstring Double2String(double value)
{
    constexpr int kSignificantDigits = 6;
    char text[32];
    return {text, std::to_chars(text, std::end(text), value, std::chars_format::general, kSignificantDigits).ptr};
}

} // namespace PFSX::CStringHelper
