#pragma once

#include <optional>
#include <string_view>

namespace gui {

/// A "#" and the most digits behind it that give an emotion's number.
struct EmotionCode {
    size_t start;
    size_t end;
    int id;
    /// It ends the text, and another digit could make it another emotion.
    bool mayGrow;
};

/// The first one from `from` on, with emotions numbered from 0 to `largest`.
std::optional<EmotionCode> findEmotionCode(std::wstring_view text, size_t from, int largest);

} // namespace gui
