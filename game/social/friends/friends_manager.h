#pragma once

#include "base/singleton.h"
#include "game/social/friends/contacts.h"

#include <map>

namespace CEGUI {
class String;
}

/// The player's contacts, the list of friends among them, and private messages. The screens are the scripts': it tells
/// them what has changed, and they may change anything while they are told.
class CFriendsManager : public CSingleton<CFriendsManager> {
public:
    using Text = const std::wstring&;

    static constexpr int64_t kSystemContact = -1;

    CFriendsManager();
    void Init() { InitContactSeries(); }
    void InitContactSeries();
    /// Drops all that was the role's, for the manager may outlive it.
    void ForgetRole();
    static ContactData SystemContact();

    // Contacts and friends: friends_manager.cpp.
    /// For an unknown role, a contact with the id 0.
    const ContactRole& GetContactRole(int64_t id) const;
    const ContactRole& GetRole(int64_t id) const { return GetContactRole(id); }
    const ContactRole& GetContactRoleByName(Text name) const;
    std::vector<int64_t> GetAllContactRole() const;
    /// The path of its small portrait; empty when there is none.
    CEGUI::String GetContactRoleIcon(int64_t id) const;
    bool isMyContactRole(int64_t id) const { return m_contacts.contains(id); }
    bool isMyFriend(int64_t id) const;
    /// For scripts that have only the low 32 bits of an id.
    bool HasGivenRoleIDFriend(int id) const;
    bool isFriendOnline(int64_t id) const { return GetContactRole(id).isOnline != 0; }
    int GetFriendlyDegrees(int64_t id) const { return isMyFriend(id) ? GetContactRole(id).friendLevel : 0; }
    int GetCurFriendNum() const { return static_cast<int>(m_friends.size()); }
    /// Counted from 0; 0 behind the last.
    int64_t GetFriendRoleIDByIdx(int index) const;
    int GetMaxFriendsNum() const { return m_maxFriends; }
    void SetMaxFriendsNum(int count) { m_maxFriends = count; }

    /// Or refreshes it. One with a friend level becomes a friend.
    void AddContact(const ContactData& data);
    /// All become friends, and the list is sorted once.
    void AddFriends(const std::vector<ContactData>& friends);
    void RefreshContactRoleInf(const ContactData& data);
    void DelContact(int64_t id);
    void AddFriend(int64_t id);
    void DelFriend(int64_t id);
    void ChangeFriendLevel(int64_t id, int level);
    void ChangeRoleLevel(int64_t id, int level);
    void updateFriendState(int64_t id, int16_t relation);
    void ChangeRoleOnlineState(int64_t id, int state);
    void SortFriendList();
    /// Sorts it, and tells the scripts.
    void RefreshFriendList();

    /// Chooses the role of the contact dialog. With an empty name, what is known of the role is taken.
    void SetContactRole(int64_t id, Text name, int level, int camp, bool showDialog = true, int16_t relation = 0);
    int64_t GetWantToContactRoleID() const { return m_chosen.roleID; }
    Text GetWantToContactRoleName() const { return m_chosen.name; }
    int GetWantToContactRoleLevel() const { return m_chosen.rolelevel; }
    int GetWantToContactRoleCamp() const { return m_chosen.camp; }

    void RequestAddFriend(int64_t id);
    void RequestDelFriend(int64_t id);
    /// Asks first.
    void RequestBreakFriendRelation(int64_t id);
    void SendRequestUpdateRoleInfo(int64_t id);

    // Private messages: private_messages.cpp.
    void SendMessageToRole(int64_t id, Text markup, Text plainText);
    /// Queues it as unread; false when the player wants none from strangers. An empty time is now.
    bool PushChatMsg(const ContactData& sender, Text markup, Text time = {});
    /// Keeps a line as read. The speaker 0 is the player.
    void AddChatReocord(int64_t speakerId, int64_t contactId, Text name, Text time, Text markup);
    bool RoleHasNotReadMsg(int64_t id) const;
    /// Without voice messages that have no words.
    int GetRoleNotReadMsgNum(int64_t id) const;
    int GetNotReadMsgNum() const { return static_cast<int>(m_unread.size()); }
    int64_t GetLastMsgRoleID() const { return m_unread.empty() ? 0 : m_unread.back().roleID; }
    /// Opens the talk with the system, or else with whoever has waited longest; false when nothing is unread.
    bool PopChatMsg();
    // These two move unread messages into the sender's records, and answer how many.
    int PopSystemMsg() { return PopRoleMsg(kSystemContact); }
    int PopRoleMsg(int64_t id);
    void SetChatRoleID(int64_t id);
    int64_t GetWantToChatRoleID() const { return m_partner; }
    void RefreshFriendBtnNotify();

    /// The last 20, oldest first.
    const std::vector<int64_t>& GetLastContactRoleList() const { return m_recent; }
    int GetRecentChatListNum() const { return static_cast<int>(m_recent.size()); }
    int64_t GetRecentChatRoleIDByIdx(int index) const;
    bool isInLastChatList(int64_t id) const;
    void AddLastChat(int64_t id);

    // What the player had begun to write to a role.
    void RefreshLastChatRecord(int64_t id, Text text);
    bool GetLastChatRecor(int64_t id, std::wstring& text) const;
    void RemoveLastChatRecord(int64_t id) { m_drafts.erase(id); }
    void ClearAllLastChatRecord() { m_drafts.clear(); }

    // Scripts may call these; they have no effect.
    int GetRoleLastChatRecordID(int64_t) const { return -1; }
    void RefreshLastContactList() {}
    void GetFriendChatRecord() {}

private:
    ContactRole* find(int64_t id);
    ContactRole& store(const ContactData& data);

    std::map<int64_t, ContactRole> m_contacts;
    std::vector<int64_t> m_friends;
    int m_maxFriends = 0;
    ContactData m_chosen;

    std::vector<ChatRecordUnit> m_unread;
    std::vector<int64_t> m_recent;
    std::map<int64_t, std::wstring> m_drafts;
    int64_t m_partner = 0;
};

/// Null outside the world.
inline base::Maybe<CFriendsManager> GetFriendsManager()
{
    return CFriendsManager::GetInstance();
}
