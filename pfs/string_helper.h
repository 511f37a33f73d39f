#pragma once

#include "base/numbers.h"
#include "base/string_cover.h"
#include "base/utf8.h"
#include "pfs/data_block.h"

#include <string>

/// Bytes, hashes and numbers as text.
namespace PFSX::CStringHelper {

/// 0 for what is no hexadecimal digit.
int HexToInt(wchar_t digit);
/// Two digits a byte; a last single digit makes a byte of its own.
PFS::CDataBlock String2Data(std::wstring_view digits);
std::wstring Data2String(const PFS::CDataBlock& bytes);

/// Sixteen digits, the lowest byte first.
std::wstring Hash2String(uint64_t hash);
/// Missing bytes are 0.
uint64_t String2Hash(std::wstring_view digits);

// In decimal; a double as "%g" in the C locale.
std::wstring Double2String(double value);
inline constexpr auto Int2String = StringCover::NumTowstring<int>;
inline constexpr auto UInt2String = StringCover::NumTowstring<unsigned>;
inline constexpr auto Long2String = StringCover::NumTowstring<long>;
inline constexpr auto FileSize2String = StringCover::NumTowstring<uint64_t>;

// 0 when the text starts with no number.
inline constexpr auto String2Int = StringCover::WStrToNum<int>;
inline constexpr auto String2FileSize = StringCover::WStrToNum<uint64_t>;

// UTF-8, of any length.
inline constexpr auto Wstring2String = base::toUtf8;
inline constexpr auto String2Wstring = base::toWide;
using StringCover::encode;
using StringCover::encoded_size;
using StringCover::utf_length;

} // namespace PFSX::CStringHelper
