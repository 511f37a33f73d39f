/*
 * Masks blocked words in messages and looks up emotion packs. The constructor cleans the words and
 * files their numbers by beginning, so that suspectsIn compares a message with those that begin
 * alike and adds the ones with stars. mask then overwrites the suspects it finds, in table order.
 */
#include "config/rules/chat.h"

#include "config/chat.h"

#include <algorithm>

namespace rules {

using namespace kestal::gsp;

static uint64_t beginningOf(std::wstring_view text)
{
    // Needs a text that isn't empty. A single character is paired with 0 as its second.
    return static_cast<uint64_t>(text[0]) << 32 | static_cast<uint32_t>(text.size() > 1 ? text[1] : 0);
}

BlockedWords::BlockedWords()
{
    for (const auto& row : chat::GetCBanWordsTableInstance()) {
        std::wstring word = row.BanWords;
        std::erase(word, L'\t');
        // A word of blanks alone stays: it blocks runs of blanks.
        if (const size_t first = word.find_first_not_of(L' '); first != word.npos)
            word = word.substr(first, word.find_last_not_of(L' ') + 1 - first);
        if (word.empty())
            continue;
        auto& group = word.find(L'*') != word.npos ? m_withStars : m_byBeginning[beginningOf(word)];
        group.push_back(m_words.size());
        m_words.push_back(std::move(word));
    }
}

std::vector<size_t> BlockedWords::suspectsIn(std::wstring_view message) const
{
    // These can't be ruled out beforehand: masking ab turns xaby into x**y, in which the word x*
    // is now found.
    std::vector<size_t> suspects = m_withStars;
    for (std::wstring_view rest = message; !rest.empty(); rest.remove_prefix(1)) {
        // A word of one character is filed under that character alone, so each place needs two
        // look-ups.
        for (const std::wstring_view beginning : {rest.substr(0, 1), rest}) {
            if (const auto group = m_byBeginning.find(beginningOf(beginning)); group != m_byBeginning.end())
                std::ranges::copy_if(group->second, std::back_inserter(suspects),
                                     [&](size_t number) { return rest.starts_with(m_words[number]); });
        }
    }
    // Restores table order, which decides overlaps: with ab before bc, abc becomes **c, otherwise
    // a**. A word that occurs twice was added twice.
    std::ranges::sort(suspects);
    suspects.erase(std::ranges::unique(suspects).begin(), suspects.end());
    return suspects;
}

bool BlockedWords::mask(std::wstring& message) const
{
    bool masked = false;
    for (const size_t number : suspectsIn(message)) {
        const std::wstring& word = m_words[number];
        // Moving past the stars just written keeps a word made of stars from being found there
        // without end.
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
    // A missing row has charge 0 and would otherwise look free.
    return row.id != XMLCONFIG::kNoId && row.charge == 0;
}

} // namespace rules
