/*
 * Finds codes such as "#12" in a text by taking digits for as long as the number stays within the
 * largest. A "#" without a usable digit is passed over.
 */
#include "gui/richtext/emotion_codes.h"

#include <cstdint>

namespace gui {

std::optional<EmotionCode> findEmotionCode(std::wstring_view text, size_t from, int largest)
{
    for (size_t start = text.find(L'#', from); start != text.npos; start = text.find(L'#', start + 1)) {
        int id = 0;
        size_t end = start + 1;
        for (; end < text.size() && text[end] >= L'0' && text[end] <= L'9'; ++end) {
            const int64_t longer = int64_t{id} * 10 + (text[end] - L'0');
            if (longer > largest)
                break;
            id = static_cast<int>(longer);
        }
        // With 150 as the largest, "#160" gives 16 and leaves the 0 as text. At the end of a text
        // "#15" may grow, as 150 is still allowed, but "#16" may not.
        if (end > start + 1)
            return EmotionCode{start, end, id, end == text.size() && id <= largest / 10};
    }
    return std::nullopt;
}

} // namespace gui
