#pragma once

#include <string>
#include <vector>

namespace rules {

/// The blocked words, as the table holds them when this is made.
class BlockedWords {
public:
    BlockedWords();

    /// Writes "*" over every blocked word; true when there was one.
    bool mask(std::wstring& message) const;

private:
    std::vector<std::wstring> m_words;
};

/// -1 when no pack holds the emotion.
int emotionPackOf(int emotion);
bool isEmotionPackFree(int pack);

} // namespace rules
