#pragma once

#include <array>
#include <cstdint>
#include <string_view>

namespace Lorivane {

/// Clockwise from the top of the screen.
enum QZDIRECTION : int32_t {
    QZDIR_TOP,
    QZDIR_TOPRIGHT,
    QZDIR_RIGHT,
    QZDIR_BOTTOMRIGHT,
    QZDIR_BOTTOM,
    QZDIR_BOTTOMLEFT,
    QZDIR_LEFT,
    QZDIR_TOPLEFT,
};

inline constexpr int kDirectionCount = 8;

inline constexpr std::array<std::wstring_view, kDirectionCount> g_dirStr = {
    L"top", L"top right", L"right", L"btm right", L"bottom", L"btm left", L"left", L"top left"};

/// Top left for an unknown name.
constexpr QZDIRECTION GetDirFromString(std::wstring_view name)
{
    int direction = QZDIR_TOP;
    while (direction < QZDIR_TOPLEFT && g_dirStr[direction] != name)
        ++direction;
    return static_cast<QZDIRECTION>(direction);
}

} // namespace Lorivane
