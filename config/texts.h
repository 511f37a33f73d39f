#pragma once

#include <cstdint>
#include <string>

// The game's texts by id. An id without a row answers an empty text.
namespace VARQ_UTILS {

const std::wstring& GETSTRING(int id);
const std::wstring& GetTipsMsg(int id);
const std::wstring& GetEffectPath(int id);

} // namespace VARQ_UTILS

namespace StringCover {

/// A duration in days, hours and minutes, in the game's words.
std::wstring int64_tToTimeDHMShort(int64_t seconds);

} // namespace StringCover
