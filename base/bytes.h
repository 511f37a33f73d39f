/*
 * Views text as bytes and back without copying, and moves numbers between memory and variables in
 * either byte order. The big-endian functions are the little-endian ones plus byteSwapped. A view
 * is valid only as long as the memory it was made from.
 */
#pragma once

#include <algorithm>
#include <bit>
#include <concepts>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <vector>

namespace base {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

inline ByteView bytesOf(std::string_view text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

inline std::string_view textOf(ByteView bytes)
{
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

template <class T>
concept Number = std::integral<T> || std::floating_point<T>;

// loadLE and storeLE copy the native bytes as they are, which is little-endian only on such a
// processor.
static_assert(std::endian::native == std::endian::little);

template <Number T>
T byteSwapped(T value)
{
    if constexpr (sizeof(T) == 1)
        return value;
    else if constexpr (sizeof(T) == 2)
        return std::bit_cast<T>(__builtin_bswap16(std::bit_cast<uint16_t>(value)));
    else if constexpr (sizeof(T) == 4)
        return std::bit_cast<T>(__builtin_bswap32(std::bit_cast<uint32_t>(value)));
    else
        return std::bit_cast<T>(__builtin_bswap64(std::bit_cast<uint64_t>(value)));
}

// Numbers at any alignment. The caller has checked that sizeof(T) bytes are there.

template <Number T>
T loadLE(const void* at)
{
    T value;
    std::memcpy(&value, at, sizeof value);
    return value;
}

template <Number T>
T loadBE(const void* at)
{
    // The bytes 01 02 load as 0x0201, and the swap makes 0x0102 of that.
    return byteSwapped(loadLE<T>(at));
}

template <Number T>
void storeLE(void* at, T value)
{
    std::memcpy(at, &value, sizeof value);
}

template <Number T>
void storeBE(void* at, T value)
{
    storeLE(at, byteSwapped(value));
}

} // namespace base
