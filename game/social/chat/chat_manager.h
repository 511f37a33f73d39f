#pragma once

#include "base/singleton.h"
#include "config/rules/chat.h"
#include "game/social/chat/channels.h"
#include "game/social/chat/chat_links.h"

#include <deque>
#include <map>

/// The chat's rules: where a line goes, and when the player may send one. Lines of other players come through the
/// scripts, which call `AddMsgToPool`. Native code mostly needs only "game/social/chat/chat.h".
class CChatManager : public CSingleton<CChatManager>, public ChatLinks {
public:
    using Text = const std::wstring&;

    /// Drops all that was the role's, for the manager may outlive it.
    void ForgetRole();

    // Incoming lines: chat_manager.cpp. A line of a channel that the player hides is dropped.
    void AddMsgToPool(int channel, int64_t roleId, int titleId, int camp, Text name, Text text, int recruitKind = 0,
                      Text extra = {});
    /// Routes the oldest few lines of the pool.
    void PopMsg();
    void SetPerFrameProcessMsgNum(int count) { m_linesPerFrame = count; }
    /// Nothing happens without a scene.
    void AddMsg(int channel, int64_t roleId, int titleId, int camp, Text name, Text text, int recruitKind = 0,
                Text extra = {});
    /// With a bubble over the speaker.
    void AddNineMsg(int64_t roleId, int titleId, int camp, Text name, Text text, int serial);
    void AddMsgToNine(Text name, Text text);
    void AddSystemMsg(Text text, bool isMarkup = false);
    void AddMessageMsg(Text text, bool isMarkup = false);
    static bool GetChanelShowState(int, int channel);

    // The game's numbered texts: numbered_texts.cpp.
    void AddTipsMsg(int id, int key = 0, const std::vector<std::wstring>& parameters = {});
    /// Not one of those that all may be told.
    static bool isForPlayerAlone(int id);
    /// The parameters are pairs of a count and an item's base id.
    void AddItemsTip(Text pattern, const std::vector<std::wstring>& parameters);
    bool GetEnableSystemNotice() const { return m_showsNotices; }
    /// While they are off, only floating tips are shown.
    void SetEnableSystemNotice(bool on) { m_showsNotices = on; }

    // The player's own lines: sending.cpp.
    /// True starts the channel's wait; false has told the player to wait.
    bool CanSpeak(int channel);
    bool ChanelSpeak(int channel) { return CanSpeak(channel); }
    /// Milliseconds.
    static int GetChanelSpeakNeedTime(int channel);
    /// False when the channel's wait isn't over.
    bool SendLine(int channel, Text markup, Text plainText);
    /// Asks first, or offers a trumpet for sale.
    void RequestSendToTurpetChanel(Text markup, Text plainText);
    /// True when the bag holds one; else says so and offers one for sale.
    static bool CheckTrumpet();
    /// Carries out a line that begins with "//". False when the line is to stay in the input.
    static bool RunGMCommand(Text command);
    static void AddToChatHistory(Text markup);

    /// Writes "*" over every blocked word; true when there was one.
    bool ShiedText(std::wstring& text) const { return m_blockedWords.mask(text); }
    bool ShiedText(Text text, std::wstring& masked) const { return ShiedText(masked = text); }

    // Scripts may call these; they have no effect.
    void InitChanelShowState() {}
    void SetChanelShowState() {}
    void SaveChanelShowStateToLocal() {}
    void AddNpcTalk() {}
    void HandleShiftClickItem() {}
    void RequestReportRole() {}
    void ReportRole() {}
    void AddTipsMsgKey() {}

private:
    void route(ChatRecord line);
    void addToChannel(ChatRecord line);
    void AddTeamMsg(const ChatRecord& line);
    void AddRecruitMsg(ChatRecord line);
    void AddTrumpetMsg(ChatRecord line);
    void AddAllServerMsg(const ChatRecord& line);
    void SendTurpetMsg();

    std::deque<ChatMsg> m_pool;
    int m_linesPerFrame = 10;
    int m_serial = 1'000'000;
    bool m_showsNotices = true;
    rules::BlockedWords m_blockedWords;

    std::map<int, int64_t> m_lastSendSeconds;
    std::wstring m_trumpetMarkup;
    std::wstring m_trumpetPlainText;
};

/// Null outside the world.
inline base::Maybe<CChatManager> GetChatManager()
{
    return CChatManager::GetInstance();
}
