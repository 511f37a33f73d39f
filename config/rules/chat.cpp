#include "config/rules/chat.h"

#include "config/chat.h"

namespace rules {

using namespace kestal::gsp;

BlockedWords::BlockedWords()
{
    for (const auto& row : chat::GetCBanWordsTableInstance()) {
        std::wstring word = row.BanWords;
        std::erase(word, L'\t');
        // A word of blanks alone stays: it blocks runs of blanks.
        if (const size_t first = word.find_first_not_of(L' '); first != word.npos)
            word = word.substr(first, word.find_last_not_of(L' ') + 1 - first);
        if (!word.empty())
            m_words.push_back(std::move(word));
    }
}

bool BlockedWords::mask(std::wstring& message) const
{
    bool masked = false;
    for (const std::wstring& word : m_words) {
        for (size_t at = 0; (at = message.find(word, at)) != message.npos; at += word.size()) {
            message.replace(at, word.size(), word.size(), L'*');
            masked = true;
        }
    }
    return masked;
}

int emotionPackOf(int emotion)
{
    const auto holdsIt = [emotion](const auto& pack) { return pack.initialnum <= emotion && emotion <= pack.endnum; };
    return chat::GetCbiaoqingfenyeTableInstance().findFirst(holdsIt).id;
}

bool isEmotionPackFree(int pack)
{
    const auto& row = chat::GetCbiaoqingfenyeTableInstance().getRecorder(pack);
    return row.id != XMLCONFIG::kNoId && row.charge == 0;
}

} // namespace rules
