/*
 * Turns the server's messages about friends and private talk into calls on the friends manager.
 * Data about a role becomes ContactData through contactOf, and the manager stores it, sorts the
 * list and tells the scripts. Private messages from roles must first pass mayWrite and are then
 * queued as unread through PushChatMsg. registerFriends binds the handlers, so it has to run
 * before such messages can reach them.
 */
#include "app/frame/managers.h"
#include "app/script/calls.h"
#include "game/handling.h"
#include "game/role/role.h"
#include "game/social/chat/chat_text.h"
#include "game/social/friends/friends_manager.h"
#include "game/social/registration.h"
#include "protocol/friends.h"
#include "ui/tips/tips.h"

#include <ranges>

using namespace kestal::gsp::friends;

namespace {

using Friends = CFriendsManager;

ContactData contactOf(const InfoBean& sent, int friendLevel)
{
    return {sent.roleid, sent.name,  sent.rolelevel, friendLevel,  sent.isonline,
            sent.school, sent.shape, sent.camp,      sent.relation};
}

/// The server's word on a role doesn't say whether he is a friend.
ContactData contactOf(const InfoBean& sent, const Friends& friends)
{
    return contactOf(sent, friends.GetFriendlyDegrees(sent.roleid));
}

bool mayWrite(int64_t sender)
{
    // Ids of 0 and below are refused, which includes the system contact, so system messages go
    // round this check. The ban list is asked with the low 32 bits of the id.
    return sender > 0 && !isMainRole(sender) &&
           CallScriptFunction("BanListManager.GlobalIsInBanList", static_cast<int>(sender)) == 0;
}

void handleList()
{
    game::onMessages(
        [](Friends& friends, const SFriendsInfoInit& m) {
            // Put in front of the server's friends so that the system contact gets a place in the
            // list too.
            std::vector all{Friends::SystemContact()};
            for (const FriendInfo& one : m.friends)
                all.push_back(contactOf(one.info, one.friendlevel));
            friends.AddFriends(all);
        },
        [](Friends& friends, const SAddFriend& m) { friends.AddContact(contactOf(m.info, 1)); },
        [](Friends& friends, const SBreakOffRelation& m) { friends.DelFriend(m.roleid); },
        [](Friends& friends, const SUpdateFriendLevel& m) { friends.ChangeFriendLevel(m.roleid, m.friendlevel); },
        [](Friends& friends, const SUpdateFriendState& m) { friends.updateFriendState(m.roleid, m.relation); },
        [](Friends& friends, const SFriendsOnline& m) { friends.ChangeRoleOnlineState(m.roleid, m.isonline); },
        [](Friends& friends, const SRequestUpdateRoleInfo& m) {
            // AddContact overwrites the whole contact, so the known friend level is looked up
            // first; with 0 a friend would lose it.
            friends.AddContact(contactOf(m.info, friends));
            CallScriptFunction("FriendChatDialog.RefreshRoleDisplay", m.info.roleid);
        });
}

void handlePrivateMessages()
{
    game::onMessages(
        [](Friends& friends, const SFriendMessageToRole& m) {
            // The message brings just an id, so the sender is taken from the contacts, and a
            // message from one who isn't there is dropped.
            if (mayWrite(m.roleid) && friends.isMyContactRole(m.roleid))
                friends.PushChatMsg(friends.GetContactRole(m.roleid), m.msg);
        },
        [](Friends& friends, const SStrangerMessageToRole& m) {
            if (!mayWrite(m.message.sender.roleid))
                return;
            const ContactData sender = contactOf(m.message.sender, friends);
            friends.AddContact(sender);
            friends.PushChatMsg(sender, m.message.msg);
        },
        [](Friends& friends, const SOffLineMsgMessageToRole& m) {
            // Walked from the end, so the last message of the batch is queued first, each with its
            // own time.
            for (const offLineMsgBean& kept : m.messages | std::views::reverse)
                if (mayWrite(kept.message.sender.roleid))
                    friends.PushChatMsg(contactOf(kept.message.sender, friends), kept.message.msg, kept.time);
        },
        [](Friends& friends, const SSendSystemMessageToRole& m) {
            if (const std::wstring pattern = TipText(m.msgid); m.roleid == 0 && !pattern.empty())
                friends.PushChatMsg(Friends::SystemContact(), FillText(pattern, talk::parametersOf(m.parameters)),
                                    m.time);
        });
}

} // namespace

void game::registerFriends()
{
    app::managers().add<CFriendsManager>(app::Manager::friends).init = [] { GetFriendsManager()->ForgetRole(); };
    handleList();
    handlePrivateMessages();
}
