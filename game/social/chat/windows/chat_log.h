#pragma once

#include "game/social/chat/channels.h"

#include <deque>
#include <map>
#include <vector>

namespace talk {

/// The lines since the world was entered: the last 50 of each channel, and all that went to all servers.
class ChatLog {
public:
    static constexpr int kLinesInView = 50;

    void add(const ChatRecord& line);
    int count(int tab) const;
    /// The lines under a tab, oldest first; copies, as showing one may run a script that adds more. A voice message
    /// that came again takes the place of its first copy.
    std::vector<ChatRecord> view(int tab);

private:
    std::deque<ChatRecord> m_lines;
    std::map<int, int> m_counts;
};

} // namespace talk
