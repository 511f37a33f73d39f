#pragma once

#include "net/marshal/octets.h"

#include <string>

// Text inside byte strings: one 16-bit little-endian unit a character, with no surrogate pairs.
namespace StringCover {

/// Throws GNET::Marshal::Exception for an odd count of bytes.
std::wstring OctectToWString(const GNET::Octets& units);
GNET::Octets StringToOctect(const char* utf8, int length);

} // namespace StringCover
