/*
 * Keeps chat lines in order of arrival with a count per channel, and picks the lines a tab shows,
 * merging repeated voice messages in the stored lines as it does so.
 */
#include "game/social/chat/windows/chat_log.h"

#include "game/social/chat/chat_text.h"

#include <algorithm>
#include <ranges>

namespace talk {

void ChatLog::add(const ChatRecord& line)
{
    // A full channel loses its oldest line, the first one found, and its count stays at 50.
    if (int& count = m_counts[line.channel]; count < kLinesInView || line.channel == kAllServers)
        ++count;
    else
        m_lines.erase(std::ranges::find(m_lines, line.channel, &ChatRecord::channel));
    m_lines.push_back(line);
}

int ChatLog::count(int tab) const
{
    if (tab == kAllChannels)
        return static_cast<int>(m_lines.size());
    return m_counts.contains(tab) ? m_counts.at(tab) : 0;
}

std::vector<ChatRecord> ChatLog::view(int tab)
{
    // Of 120 lines, the first 70 are skipped.
    const int skipped = tab == kAllChannels ? std::max(count(tab) - kLinesInView, 0) : 0;
    const auto lines = m_lines | std::views::drop(skipped);

    // By sender too, or anybody could put words into another's line by quoting its address.
    std::map<std::pair<int64_t, std::wstring>, ChatRecord*> firstCopies;
    for (ChatRecord& line : lines) {
        if (const std::wstring_view url = voiceUrl(line.text); !url.empty()) {
            const auto [first, isNew] = firstCopies.try_emplace({line.roleId, std::wstring(url)}, &line);
            // The later copy is left blank, so neither this view nor a later one shows it, though
            // it still counts.
            if (!isNew)
                first->second->text = std::exchange(line.text, {});
        }
    }

    std::vector<ChatRecord> shown;
    for (const ChatRecord& line : lines)
        if ((tab == kAllChannels || line.channel == tab) && !line.text.empty() && std::ssize(shown) < kLinesInView)
            shown.push_back(line);
    return shown;
}

} // namespace talk
