#pragma once

#include "net/marshal/octets.h"

#include <string>

// Text inside byte strings: UTF-16, little-endian.
namespace StringCover {

/// Throws GNET::Marshal::Exception for an odd count of bytes.
std::wstring OctectToWString(const GNET::Octets& units);
GNET::Octets StringToOctect(const char* utf8, int length);

} // namespace StringCover
