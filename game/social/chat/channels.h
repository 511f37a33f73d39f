#pragma once

#include <string>

namespace talk {

/// The server and the scripts know these numbers.
enum Channel : int {
    kAllChannels, ///< only a tab of the chat window
    kNearby,
    kTeam,
    kSchool,
    kFaction,
    kWorld,
    kSystem,
    kMessage,
    kPop,
    kRoll,
    kFamily,
    kTrumpet,
    kSecondTrumpet,
    kCamp,
    kRecruit,
    kUnusedChannel,
    kAllServers,
};

struct ChannelTraits {
    static constexpr int kNone = -1;

    /// Heads its lines; in the imageset "MainControl".
    const wchar_t* icon = L"";
    /// Between two of the player's lines.
    int waitMs = kNone;
    /// The string that names it as the input's channel.
    int caption = kNone;
    /// The number in the name of its tab.
    int tab = kNone;
    bool showsInStrip = true;
};

inline constexpr ChannelTraits kChannels[] = {
    {.tab = 0},
    {.icon = L"InPresentNormal", .waitMs = 1000, .caption = 1436, .tab = 1},
    {.icon = L"InTeamNormal", .waitMs = 0, .caption = 1437, .tab = 2},
    {.icon = L"InSchoolNormal", .waitMs = 3000, .caption = 1438},
    {.icon = L"InFactionNormal", .waitMs = 3000, .caption = 1439, .tab = 3},
    {.icon = L"InWorldNormal", .caption = 1440, .tab = 5},
    {.icon = L"SysNormal", .caption = 1441, .tab = 7, .showsInStrip = false},
    {.icon = L"NewsNormal", .showsInStrip = false},
    {.icon = L"NewsNormal"},
    {.icon = L"NewsNormal"},
    {.icon = L"FamilyNormal", .waitMs = 3000, .caption = 1442},
    {.icon = L"laba", .waitMs = 0, .caption = 1443, .tab = 8},
    {.icon = L"SuidNormal"},
    {.icon = L"InCampNormal", .waitMs = 3000, .caption = 2803, .tab = 6},
    {.icon = L"InBianJieNormal", .tab = 9, .showsInStrip = false},
    {.icon = L"unused"},
    {.icon = L"quanfu"},
};

/// Of any number.
constexpr ChannelTraits traitsOf(int channel)
{
    return channel >= kAllChannels && channel <= kAllServers ? kChannels[channel] : ChannelTraits();
}

inline constexpr int kRedCamp = 1, kBlueCamp = 2;

} // namespace talk

/// One line of the chat.
struct ChatRecord {
    int channel = 0;
    int64_t roleId = 0;
    int titleId = 0;
    int camp = 0;
    std::wstring name;
    std::wstring text; ///< mark-up
    bool hasSender = true;
    int serial = 0;
    int recruitKind = 0; ///< 0: the sender looks for a team; else for members
    std::wstring extra;  ///< mark-up before the name, in a line to all servers
};

/// A line that waits in the pool has no serial yet.
using ChatMsg = ChatRecord;
