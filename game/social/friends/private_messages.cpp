/*
 * Holds private messages from their arrival until they are read. An incoming message waits in
 * m_unread until its sender's conversation is opened; PopRoleMsg then moves that sender's messages
 * to the sender's stored records. PopChatMsg chooses whose conversation to open, and SetChatRoleID
 * makes a role the current partner and tells the script dialogs. m_recent lists partners from the
 * oldest to the newest, and m_drafts holds one text per role.
 */
#include "app/frame/application.h"
#include "app/script/calls.h"
#include "app/session/send.h"
#include "app/settings/game_config.h"
#include "base/format.h"
#include "base/time_text.h"
#include "game/role/data/main_character_data.h"
#include "game/role/role.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/chat_text.h"
#include "game/social/friends/friends_manager.h"
#include "protocol/friends.h"

#include <algorithm>

namespace {

constexpr int kTimeFormat = 3078, kTalksToSelfTip = 141533;
constexpr size_t kMostRecentPartners = 20;

std::wstring timeOrNow(const std::wstring& time)
{
    if (!time.empty())
        return time;
    const std::tm now = StringCover::getTimeStruct(GetServerTime() / 1000);
    // std::tm counts years from 1900 and months from 0: March 2024 arrives as 124 and 2, and is
    // formatted as 2024 and 3.
    return base::formatFromTable(StringText(kTimeFormat), now.tm_year + 1900, now.tm_mon + 1, now.tm_mday, now.tm_hour,
                                 now.tm_min);
}

} // namespace

void CFriendsManager::SendMessageToRole(int64_t id, Text markup, Text plainText)
{
    kestal::gsp::friends::CSendMessageToRole request;
    request.roleid = id;
    request.msg = markup;
    request.plaintext = plainText;
    Send(request);
}

bool CFriendsManager::PushChatMsg(const ContactData& sender, Text markup, Text time)
{
    const int64_t id = sender.roleID;
    // With this setting above 0, a message from somebody who isn't a friend is dropped before it
    // touches any list, and the caller gets false.
    if (GetGameConfigManager()->GetConfigValue(L"friendmessage") > 0 && !isMyFriend(id))
        return false;
    m_unread.push_back({sender, timeOrNow(time), markup});
    AddLastChat(id);
    CallScriptFunction("FriendsDialog.GlobalOnNewMsg");
    RefreshFriendBtnNotify();
    return true;
}

void CFriendsManager::RefreshFriendBtnNotify()
{
    CallScriptFunction("MainControl.SetFriendBtnFlash", !m_unread.empty());
}

void CFriendsManager::AddChatReocord(int64_t speakerId, int64_t contactId, Text name, Text time, Text markup)
{
    // The record carries the contact's id whoever speaks; a speakerId of 0 stands for the player
    // and takes the player's own name. Without a known contact nothing is recorded.
    if (ContactRole* contact = find(contactId))
        contact->records.push_back(
            {{.roleID = contactId, .name = speakerId == 0 ? mainRole().strName : name}, timeOrNow(time), markup});
}

bool CFriendsManager::RoleHasNotReadMsg(int64_t id) const
{
    return std::ranges::find(m_unread, id, &ChatRecordUnit::roleID) != m_unread.end();
}

int CFriendsManager::GetRoleNotReadMsgNum(int64_t id) const
{
    return static_cast<int>(std::ranges::count_if(m_unread, [id](const ChatRecordUnit& message) {
        const std::wstring& text = message.chatContent;
        // A voice message counts only once it has words, so this can be 0 while RoleHasNotReadMsg
        // is true for the same role.
        return message.roleID == id && (!talk::isVoice(text) || !talk::voiceWords(text).empty());
    }));
}

bool CFriendsManager::PopChatMsg()
{
    if (m_unread.empty())
        return false;
    // The system contact goes first; otherwise the sender of the message that has waited longest.
    const int64_t sender = RoleHasNotReadMsg(kSystemContact) ? kSystemContact : m_unread.front().roleID;
    // Done before SetChatRoleID, which returns early for the player's own id and would then leave
    // the messages unread. For others its own PopRoleMsg finds nothing more.
    PopRoleMsg(sender);
    SetChatRoleID(sender);
    if (sender != kSystemContact)
        AddLastChat(sender);
    return true;
}

int CFriendsManager::PopRoleMsg(int64_t id)
{
    // Moves this role's messages to the end and returns that part, with both groups still in order
    // of arrival. For id A, the senders A B A C become B C A A, and `read` covers the last two.
    const auto read =
        std::ranges::stable_partition(m_unread, [id](const auto& message) { return message.roleID != id; });
    const auto count = static_cast<int>(read.size());
    if (count > 0) {
        // Copied from the newest message before the move below, which empties the messages in
        // `read`.
        ContactData sender = id == kSystemContact ? SystemContact() : ContactData(read.back());
        if (const ContactRole* known = find(id)) { // these may have changed since the message came
            sender.isOnline = known->isOnline;
            sender.friendLevel = known->friendLevel;
        }
        std::ranges::move(read, std::back_inserter(store(sender).records));
        m_unread.erase(read.begin(), read.end());
    }
    RefreshFriendBtnNotify();
    return count;
}

void CFriendsManager::SetChatRoleID(int64_t id)
{
    if (isMainRole(id))
        return ChatTip(kTalksToSelfTip);
    PopRoleMsg(id);
    CallScriptFunction("MainControl.RefreshFriendBtnFlashState");
    m_partner = id;
    CallScriptFunction("FriendChatDialog.GlobalSetChatRole");
}

int64_t CFriendsManager::GetRecentChatRoleIDByIdx(int index) const
{
    // Index 0 is the partner who has been silent longest, as AddLastChat appends at the end.
    return index >= 0 && index < GetRecentChatListNum() ? m_recent[index] : 0;
}

bool CFriendsManager::isInLastChatList(int64_t id) const
{
    return std::ranges::find(m_recent, id) != m_recent.end();
}

void CFriendsManager::AddLastChat(int64_t id)
{
    // Erasing first moves a returning partner to the end instead of listing him twice. It also
    // spares the oldest entry: a full list of 20 shrinks to 19, so the size check drops nobody.
    std::erase(m_recent, id);
    if (m_recent.size() >= kMostRecentPartners)
        m_recent.erase(m_recent.begin());
    m_recent.push_back(id);
}

void CFriendsManager::RefreshLastChatRecord(int64_t id, Text text)
{
    // An empty text removes the entry, so GetLastChatRecor then returns false and leaves its
    // `text` argument untouched.
    if (text.empty())
        m_drafts.erase(id);
    else
        m_drafts[id] = text;
}

bool CFriendsManager::GetLastChatRecor(int64_t id, std::wstring& text) const
{
    const auto draft = m_drafts.find(id);
    if (draft != m_drafts.end())
        text = draft->second;
    return draft != m_drafts.end();
}
