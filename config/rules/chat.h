#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace rules {

/// The blocked words, as the table holds them when this is made.
class BlockedWords {
public:
    BlockedWords();

    /// Writes "*" over every blocked word; true when there was one.
    bool mask(std::wstring& message) const;

private:
    /// The numbers of the words that may have to be masked, in their order.
    std::vector<size_t> suspectsIn(std::wstring_view message) const;

    std::vector<std::wstring> m_words;
    /// By their first two characters, or their only one.
    std::unordered_map<uint64_t, std::vector<size_t>> m_byBeginning;
    /// Masking another word may bring these about.
    std::vector<size_t> m_withStars;
};

/// -1 when no pack holds the emotion.
int emotionPackOf(int emotion);
bool isEmotionPackFree(int pack);

} // namespace rules
