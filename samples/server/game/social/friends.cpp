/*
 * Keeps a list of friends for each role and carries letters between roles. The lists are state
 * that `findState` can reach by role id even while the role is away, so a friendship can be ended
 * and a letter stored in its absence. `fellowOf` supplies fresh looks for travellers and players
 * in the world, and `beanOf` turns them into the record that is stored and sent. On entry a player
 * gets his list, then the letters kept for him, and then his friends learn that he is there.
 */
#include "protocol/friends.h"

#include "base/time_text.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp::friends;

constexpr int kNewFriendTip = 149040;

struct Friendships {
    // By role id. Each record is as the friend was last seen, which is all there is to show while
    // he is away.
    std::map<int64_t, InfoBean> known;
    std::vector<SOffLineMsgMessageToRole> lettersKept; ///< while the role was away
};

InfoBean beanOf(const kestal::gsp::move::RoleBasicOctets& looks)
{
    InfoBean bean;
    bean.roleid = looks.roleid;
    bean.name = looks.rolename;
    bean.rolelevel = static_cast<int16_t>(looks.level);
    bean.school = static_cast<int8_t>(schoolOf(looks));
    // Looks are to be had only of travellers and of players in the world, so whoever has them is
    // online.
    bean.isonline = 1;
    bean.shape = looks.shape;
    return bean;
}

void sendFriends(Player& player)
{
    SFriendsInfoInit list;
    // By reference, so that fresh looks also renew the stored record. For a friend who is away
    // only the online mark changes; name, level and shape stay as they were.
    for (auto& [id, bean] : player.state<Friendships>().known) {
        if (const auto looks = fellowOf(player.server, id))
            bean = beanOf(*looks);
        else
            bean.isonline = 0;
        list.friends.emplace_back().info = bean;
        list.friends.back().friendlevel = 1;
    }
    player.send(list);
}

/// To whoever has the player among his friends.
void tellPresence(const Player& player, bool isOnline)
{
    SFriendsOnline change;
    change.roleid = player.role().roleid;
    change.isonline = isOnline;
    player.server.forEachPlayer([&](Player& other) {
        if (other.inWorld && other.state<Friendships>().known.contains(change.roleid))
            other.send(change);
    });
}

void enlist(const Player& player, const InfoBean& fellow)
{
    // Adding the same fellow again replaces his record, so he is never listed twice, but the
    // message goes out each time.
    player.state<Friendships>().known[fellow.roleid] = fellow;
    SAddFriend added;
    added.info = fellow;
    player.send(added);
}

/// Friendship is mutual.
void befriend(Player& player, const InfoBean& fellow)
{
    enlist(player, fellow);
    // A traveller is no player and keeps no list, so with him only the player's own side is
    // entered.
    if (const Player* other = player.server.findPlayer(fellow.roleid)) {
        enlist(*other, beanOf(*fellowOf(player.server, player.role().roleid)));
        tell(*other, kNewFriendTip, {player.role().rolename});
    }
}

/// From the list of a role that may be away.
void strike(GameServer& server, int64_t role, int64_t friendId)
{
    auto* friendships = server.findState<Friendships>(role);
    // Without a list, or without that friend in it, nothing has changed and nobody is told.
    if (!friendships || friendships->known.erase(friendId) == 0)
        return;
    SBreakOffRelation ended;
    ended.roleid = friendId;
    if (const Player* player = server.findPlayer(role))
        player->send(ended);
}

void breakOff(Player& player, const CBreakOffRelation& request)
{
    // Once for each side, as each role has its own list. The other side is struck even if that
    // role is away.
    strike(player.server, player.role().roleid, request.roleid);
    strike(player.server, request.roleid, player.role().roleid);
}

void describe(Player& player, const InfoBean& fellow)
{
    SRequestUpdateRoleInfo answer;
    answer.info = fellow;
    player.send(answer);
}

void deliver(Player& player, const CSendMessageToRole& letter)
{
    SStrangerMessageToRole delivered;
    delivered.message.sender = beanOf(*fellowOf(player.server, player.role().roleid));
    delivered.message.msg = letter.msg;
    // A reader in the world gets the letter at once, a traveller writes back after a pause, and
    // for a role that is away the letter is kept. With none of these it is dropped.
    if (const Player* reader = player.server.findPlayer(letter.roleid)) {
        reader->send(delivered);
    } else if (travellerOf(letter.roleid)) {
        // The id is copied, since the request is gone by the time the answer runs; the writer is
        // handed in anew.
        answerSoon(player, [traveller = letter.roleid](Player& writer) {
            SFriendMessageToRole reply;
            reply.roleid = traveller;
            reply.msg = smallTalk(writer);
            writer.send(reply);
        });
    } else if (auto* absent = player.server.findState<Friendships>(letter.roleid)) {
        offLineMsgBean& kept = absent->lettersKept.emplace_back().messages.emplace_back();
        kept.message = delivered.message;
        kept.time = StringCover::int64_tToPrecisionTime(player.server.time() / 1000);
    }
}

template <class Request>
void aboutFellow(GameServer& server, void (*handle)(Player&, const InfoBean&))
{
    server.on<Request>([handle](Player& player, const Request& request) {
        // Requests about someone who is away or unknown end here, so the handlers can count on a
        // filled record.
        if (const auto looks = fellowOf(player.server, request.roleid))
            handle(player, beanOf(*looks));
    });
}

} // namespace

void teachFriends(GameServer& server)
{
    server.afterEntry.push_back([](Player& player) {
        sendFriends(player);
        // The exchange empties the store as it reads it, so each letter is delivered once.
        for (const auto& letter : std::exchange(player.state<Friendships>().lettersKept, {}))
            player.send(letter);
        tellPresence(player, true);
    });
    server.onLeave.push_back([](const Player& player) { tellPresence(player, false); });
    aboutFellow<CRequestAddFriend>(server, befriend);
    aboutFellow<CRequestUpdateRoleInfo>(server, describe);
    server.on<CBreakOffRelation>(breakOff);
    server.on<CSendMessageToRole>(deliver);
}

} // namespace sample
