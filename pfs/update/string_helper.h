#pragma once

#include "pfs/data_block.h"

#include <string>

/// How the update files write their values.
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

/// As "%g" in the C locale.
std::wstring Double2String(double value);

} // namespace PFSX::CStringHelper
