#include "protocol/friends.h"

#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp::friends;

struct Friendships {
    std::set<int64_t> ids;
};

InfoBean beanOf(int64_t traveller)
{
    const auto looks = *travellerOf(traveller);
    InfoBean bean;
    bean.roleid = traveller;
    bean.name = looks.rolename;
    bean.rolelevel = static_cast<int16_t>(looks.level);
    bean.school = static_cast<int8_t>(schoolOf(traveller));
    bean.isonline = 1;
    bean.shape = looks.shape;
    return bean;
}

void sendFriends(Player& player)
{
    SFriendsInfoInit list;
    for (const int64_t id : player.state<Friendships>().ids) {
        list.friends.emplace_back().info = beanOf(id);
        list.friends.back().friendlevel = 1;
    }
    player.send(list);
}

void befriend(Player& player, int64_t traveller)
{
    player.state<Friendships>().ids.insert(traveller);
    SAddFriend added;
    added.info = beanOf(traveller);
    player.send(added);
}

void breakOff(Player& player, int64_t traveller)
{
    player.state<Friendships>().ids.erase(traveller);
    SBreakOffRelation ended;
    ended.roleid = traveller;
    player.send(ended);
}

void describe(Player& player, int64_t traveller)
{
    SRequestUpdateRoleInfo answer;
    answer.info = beanOf(traveller);
    player.send(answer);
}

void writeBack(Player& player, int64_t traveller)
{
    answerSoon(player, [traveller](Player& writer) {
        SFriendMessageToRole reply;
        reply.roleid = traveller;
        reply.msg = smallTalk(writer);
        writer.send(reply);
    });
}

template <class Request>
void aboutTraveller(GameServer& server, void (*handle)(Player&, int64_t))
{
    server.on<Request>([handle](Player& player, const Request& request) {
        if (travellerOf(request.roleid))
            handle(player, request.roleid);
    });
}

} // namespace

void teachFriends(GameServer& server)
{
    server.afterEntry.push_back(sendFriends);
    aboutTraveller<CRequestAddFriend>(server, befriend);
    aboutTraveller<CBreakOffRelation>(server, breakOff);
    aboutTraveller<CRequestUpdateRoleInfo>(server, describe);
    aboutTraveller<CSendMessageToRole>(server, writeBack);
}

} // namespace sample
