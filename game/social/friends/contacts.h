#pragma once

#include "base/life.h"

#include <string>
#include <vector>

/// What the server tells of another player.
struct ContactData {
    int64_t roleID = 0;
    std::wstring name;
    int rolelevel = 0;
    int friendLevel = 0; ///< above 0 for a friend
    int isOnline = 0;
    int school = 0;
    int shape = 0;
    int camp = 0;
    int16_t relation = 0; ///< its three lowest bits rank the friend in the list
};

/// A private message, with its sender as he was then.
struct ChatRecordUnit : ContactData {
    std::wstring time;
    std::wstring chatContent; ///< mark-up
};

struct ContactRole : base::Life, ContactData {
    int GetChatRecordNum() const { return static_cast<int>(records.size()); }
    /// An empty record behind the last.
    const ChatRecordUnit& GetChatRecordByIndex(int index) const;

    /// Those that were read, and the player's own.
    std::vector<ChatRecordUnit> records;
};
