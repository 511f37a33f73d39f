/*
 * Keeps the player's contacts in a map by role id, and the friends as an ordered list of ids to
 * look up in it. New and dropped friends and changes of friend level, relation or online state
 * lead to RefreshFriendList, which sorts first and then tells the scripts. Requests to add or drop
 * a friend just send to the server; the list changes when its message calls AddContact or
 * DelFriend. SetContactRole picks the role for the contact dialog from the contacts, the scene or,
 * failing both, with the server's help.
 */
#include "game/social/friends/friends_manager.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/npc.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"
#include "game/ui/icons/icon_manager.h"
#include "protocol/friends.h"
#include "ui/boxes/ask.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

#include <algorithm>
#include <bit>
#include <set>

using namespace kestal::gsp;

namespace {

constexpr int kFriendAlreadyText = 922, kBeforeDroppedName = 925, kBehindDroppedName = 926, kSystemName = 2773;
constexpr int kCameOnlineTip = 140382, kWentOfflineTip = 140383;

/// The smaller comes first.
auto rankOf(int64_t id, const ContactData& contact, bool hasUnread)
{
    // The bit 8 stands above the three that rank, so the count of trailing zeros ends at 3:
    // relation 1 gives 0, 6 gives 1, and 0 gives 3.
    constexpr unsigned kNoRelation = 8;
    const int relation = std::countr_zero(static_cast<unsigned>(contact.relation) | kNoRelation);
    // Compared from left to right: the system contact, then unread senders, those online, the
    // lowest relation bit, and the higher friend level. The id breaks ties, and SortFriendList
    // reads it back as element 5.
    return std::tuple(id != CFriendsManager::kSystemContact, !hasUnread, contact.isOnline <= 0, relation,
                      -contact.friendLevel, id);
}

} // namespace

const ChatRecordUnit& ContactRole::GetChatRecordByIndex(int index) const
{
    static const ChatRecordUnit none;
    return index >= 0 && index < GetChatRecordNum() ? records[index] : none;
}

CFriendsManager::CFriendsManager()
{
    RunScriptString("require \"ui.friendsdialog\"");
}

void CFriendsManager::InitContactSeries()
{
    m_contacts.clear();
    m_recent.clear();
}

void CFriendsManager::ForgetRole()
{
    InitContactSeries();
    m_friends.clear();
    m_unread.clear();
    m_drafts.clear();
    m_chosen = {};
    m_partner = 0;
}

ContactData CFriendsManager::SystemContact()
{
    return {.roleID = kSystemContact,
            .name = StringText(kSystemName),
            .rolelevel = 89,
            .friendLevel = 99'999'999,
            .isOnline = 1};
}

ContactRole* CFriendsManager::find(int64_t id)
{
    const auto found = m_contacts.find(id);
    return found == m_contacts.end() ? nullptr : &found->second;
}

// A reference to a known contact points into the map: adding others leaves it valid, deleting this
// one doesn't.
const ContactRole& CFriendsManager::GetContactRole(int64_t id) const
{
    static const ContactRole nobody;
    const auto found = m_contacts.find(id);
    return found == m_contacts.end() ? nobody : found->second;
}

const ContactRole& CFriendsManager::GetContactRoleByName(Text name) const
{
    // Of contacts with the same name, the one with the lowest id is found; an empty name finds
    // none.
    for (const auto& [id, contact] : m_contacts)
        if (contact.name == name && !name.empty())
            return contact;
    return GetContactRole(0);
}

std::vector<int64_t> CFriendsManager::GetAllContactRole() const
{
    std::vector<int64_t> ids;
    for (const auto& [id, contact] : m_contacts)
        ids.push_back(id);
    return ids;
}

CEGUI::String CFriendsManager::GetContactRoleIcon(int64_t id) const
{
    const auto& shape = npc::GetCNpcShapeTableInstance().getRecorder(GetContactRole(id).shape);
    // An unknown role reads as shape 0, which might have a record, so the contact is checked as
    // well.
    if (!isMyContactRole(id) || shape.id == XMLCONFIG::kNoId)
        return {};
    return GetIconManager()->GetImagePathByID(shape.headID);
}

bool CFriendsManager::isMyFriend(int64_t id) const
{
    return std::ranges::find(m_friends, id) != m_friends.end();
}

bool CFriendsManager::HasGivenRoleIDFriend(int id) const
{
    // Compares the low 32 bits: the id 4294967301 matches 5.
    return std::ranges::any_of(m_friends, [id](int64_t whole) { return static_cast<int>(whole) == id; });
}

int64_t CFriendsManager::GetFriendRoleIDByIdx(int index) const
{
    return index >= 0 && index < GetCurFriendNum() ? m_friends[index] : 0;
}

ContactRole& CFriendsManager::store(const ContactData& data)
{
    ContactRole& contact = m_contacts[data.roleID];
    // Assigns just the ContactData part, so the records of a known contact stay.
    static_cast<ContactData&>(contact) = data;
    return contact;
}

void CFriendsManager::AddContact(const ContactData& data)
{
    // A friend level of 0 stores the role but doesn't take it off the list; DelFriend does that.
    if (data.roleID != 0 && store(data).friendLevel > 0)
        AddFriend(data.roleID);
}

void CFriendsManager::AddFriends(const std::vector<ContactData>& friends)
{
    for (const ContactData& data : friends) {
        if (data.roleID == 0)
            continue;
        store(data);
        // A role that is sent twice is updated but listed once.
        if (!isMyFriend(data.roleID))
            m_friends.push_back(data.roleID);
    }
    RefreshFriendList();
}

void CFriendsManager::RefreshContactRoleInf(const ContactData& data)
{
    if (isMyContactRole(data.roleID))
        store(data);
}

void CFriendsManager::DelContact(int64_t id)
{
    m_contacts.erase(id);
}

void CFriendsManager::AddFriend(int64_t id)
{
    if (isMyFriend(id))
        return;
    m_friends.push_back(id);
    RefreshFriendList();
}

void CFriendsManager::DelFriend(int64_t id)
{
    if (ContactRole* contact = find(id))
        contact->friendLevel = 0;
    std::erase(m_friends, id);
    RefreshFriendList();
}

void CFriendsManager::ChangeFriendLevel(int64_t id, int level)
{
    // Stores the new level and compares the old one, so an unchanged level causes no sorting.
    if (ContactRole* contact = find(id); contact && std::exchange(contact->friendLevel, level) != level)
        RefreshFriendList();
}

void CFriendsManager::ChangeRoleLevel(int64_t id, int level)
{
    if (ContactRole* contact = find(id))
        contact->rolelevel = level;
}

void CFriendsManager::updateFriendState(int64_t id, int16_t relation)
{
    if (ContactRole* contact = find(id)) {
        contact->relation = relation;
        RefreshFriendList();
    }
}

void CFriendsManager::ChangeRoleOnlineState(int64_t id, int state)
{
    ContactRole* contact = find(id);
    // A state that is sent again ends here, so its tip isn't shown twice.
    if (!contact || std::exchange(contact->isOnline, state) == state)
        return;
    // A state below 0 gives no tip, though it sorts as offline.
    if (contact->friendLevel > 0 && state >= 0)
        ShowTip(state > 0 ? kCameOnlineTip : kWentOfflineTip, {contact->name});
    RefreshFriendList();
}

void CFriendsManager::SortFriendList()
{
    std::set<int64_t> writers;
    for (const ChatRecordUnit& message : m_unread)
        writers.insert(message.roleID);
    std::vector<decltype(rankOf(0, {}, false))> ranks;
    // The id goes in separately, because a friend whose contact was deleted reads as nobody, with
    // the id 0.
    for (const int64_t id : m_friends)
        ranks.push_back(rankOf(id, GetContactRole(id), writers.contains(id)));
    std::ranges::sort(ranks);
    std::ranges::transform(ranks, m_friends.begin(), [](const auto& rank) { return std::get<5>(rank); });
}

void CFriendsManager::RefreshFriendList()
{
    SortFriendList();
    CallScriptFunction("FriendsDialog.GlobalRefreshFriendsList");
}

void CFriendsManager::SetContactRole(int64_t id, Text name, int level, int camp, bool showDialog, int16_t relation)
{
    m_chosen = {.roleID = id, .name = name, .rolelevel = level, .camp = camp};
    // With a name given, the caller's values stand even for a known role; an empty name takes the
    // whole contact, level and camp included.
    if (const ContactRole* known = find(id)) {
        if (name.empty())
            m_chosen = *known;
    } else if (const CCharacter* near = sceneCharacter(id)) {
        m_chosen = {id,      near->GetName(),   near->GetLevel(),   0,
                    1,       near->GetSchool(), near->GetShapeID(), near->GetCamp(),
                    relation};
        // The contact keeps the name from the scene; the given name is for the choice alone.
        AddContact(m_chosen);
        if (!name.empty())
            m_chosen.name = name;
    } else {
        // Stores a contact with little more than the id and name, until the server's answer fills
        // it in through AddContact.
        AddContact({.roleID = id, .name = name, .relation = relation});
        SendRequestUpdateRoleInfo(id);
    }
    if (showDialog)
        CallScriptFunction("ContactRoleDialog.GlobalSetCharacter");
}

void CFriendsManager::RequestAddFriend(int64_t id)
{
    if (isMyFriend(id))
        ShowText(kFriendAlreadyText);
    else
        sendWith(&friends::CRequestAddFriend::roleid, id);
}

void CFriendsManager::RequestDelFriend(int64_t id)
{
    sendWith(&friends::CBreakOffRelation::roleid, id);
}

void CFriendsManager::RequestBreakFriendRelation(int64_t id)
{
    if (!isMyFriend(id))
        return;
    const std::wstring question =
        ui::plainMarkup(StringText(kBeforeDroppedName) + GetContactRole(id).name + StringText(kBehindDroppedName));
    const auto breakOff = [this, id] {
        // The friendship may have ended before the player answers, so it is checked again.
        if (isMyFriend(id))
            RequestDelFriend(id);
    };
    Ask(this, eConfirmBreakFriend, question, breakOff, {.id = id});
}

void CFriendsManager::SendRequestUpdateRoleInfo(int64_t id)
{
    sendWith(&friends::CRequestUpdateRoleInfo::roleid, id);
}
