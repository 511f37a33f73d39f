/*
 * Passes chat lines on to the players who can hear them and lets travellers answer after a pause.
 * `hear` first sends the line back to its speaker, then to the others whom `hears` admits, and may
 * leave an answer with `answerSoon`. Each player has room for one waiting answer, which `think`
 * counts down on every tick and then runs. The same waiting room serves letters and requests to
 * join a team.
 */
#include "protocol/msg.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kNearbyChannel = 1, kTeamChannel = 2, kGuildChannel = 4, kWorldChannel = 5, kHornChannel = 11;
constexpr int kNoGuildTip = 149043;
constexpr int kHorn = 37741;
constexpr int kThinkingMs = 1500;

struct Conversation {
    size_t turns = 0;
    int untilAnswer = 0;
    // Empty while nobody is thinking. A newer answer takes the place of one that still waits.
    std::function<void(Player&)> answer;
};

/// A traveller on the player's team; 0 without one.
int64_t companionOf(const Player& player)
{
    const std::vector<int64_t>& members = teamOf(player).members;
    const auto other = std::ranges::find_if(members, [](int64_t id) { return travellerOf(id).has_value(); });
    return other != members.end() ? *other : 0;
}

bool hears(const Player& listener, const Player& speaker, int channel)
{
    // The speaker is left out because `hear` has already sent him his line.
    if (!listener.inWorld || &listener.account == &speaker.account)
        return false;
    if (channel == kTeamChannel)
        return std::ranges::count(teamOf(speaker).members, listener.role().roleid) > 0;
    return channel != kNearbyChannel || whereIs(listener).map == whereIs(speaker).map;
}

void hear(Player& player, const msg::CSendChatMsg& line)
{
    const int channel = line.msgtype;
    if (channel == kGuildChannel) // there are none
        return tell(player, kNoGuildTip);
    // The horn is used up before anyone hears the line; without one the line is dropped.
    if (channel == kHornChannel && !takeItem(player, kHorn))
        return;
    const ChatLine spoken{channel, player.role().roleid, player.role().rolename, line.msg};
    say(player, spoken);
    player.server.forEachPlayer([&](Player& other) {
        if (hears(other, player, channel))
            say(other, spoken);
    });

    // A traveller on the team answers on the team's channel. On the world channel, or nearby in
    // the village, the first traveller does. Other lines get no answer.
    const bool isHeard = channel == kWorldChannel || (channel == kNearbyChannel && whereIs(player).map == kVillage);
    const int64_t companion = channel == kTeamChannel ? companionOf(player) : 0;
    if (!isHeard && companion == 0)
        return;
    const int64_t who = companion != 0 ? companion : kFirstTraveller;
    answerSoon(player, [=](Player& asker) {
        say(asker, {channel, who, travellerOf(who)->rolename, smallTalk(asker)});
    });
}

void describeLink(Player& player, const msg::CRequestMsgItemTips& request)
{
    msg::SRequestMsgItemTips answer;
    answer.showinfo = request.showinfo;
    const Player* owner = player.server.findPlayer(request.showinfo.roleid);
    // The item is looked for with its owner, not with the asker. If the owner or the item is not
    // found, the answer still goes out, without tips.
    if (const Item* stack = owner ? findItem(*owner, request.showinfo.counterid, request.showinfo.thisid) : nullptr)
        answer.tips = tipsOf(*owner, *stack);
    player.send(answer);
}

void think(Player& player, int milliseconds)
{
    Conversation& talk = player.state<Conversation>();
    // The answer is taken out before it runs, so that it may call `answerSoon` itself without
    // replacing the function that is running. With ticks of 200 ms, a wait of 1500 ends on the
    // eighth.
    if (talk.answer && (talk.untilAnswer -= milliseconds) <= 0)
        std::exchange(talk.answer, nullptr)(player);
}

} // namespace

GNET::Octets ChatLine::encode() const
{
    GNET::OctetsStream out;
    // The order of the fields on the wire, which is not the order of their declaration: `titleId`
    // and `camp` come before the name.
    out << channel << roleId << titleId << camp << name << markup << recruitKind;
    return GNET::Octets(out.view());
}

void say(const Player& player, const ChatLine& line)
{
    player.link.send(ChatLine::kType, line.encode().view());
}

void answerSoon(const Player& player, std::function<void(Player&)> answer)
{
    Conversation& talk = player.state<Conversation>();
    talk.untilAnswer = kThinkingMs;
    talk.answer = std::move(answer);
}

std::wstring smallTalk(const Player& player)
{
    static const std::wstring kLines[] = {
        LR"(<T t="Well met! "></T><E e="0"></E>)",
        LR"(<T t="Shall we team up? "></T><E e="6"></E>)",
        LR"(<T t="Such prices! "></T><E e="5"></E>)",
    };
    // The count is the player's, shared by all travellers and by chat and letters. The fourth call
    // gives the first line again.
    return kLines[player.state<Conversation>().turns++ % std::size(kLines)];
}

int schoolOf(const move::RoleBasicOctets& looks)
{
    return 10 + (looks.dirschool & 0xF);
}

void teachChat(GameServer& server)
{
    server.on<msg::CSendChatMsg>(hear);
    server.on<msg::CRequestMsgItemTips>(describeLink);
    // An answer left over from an earlier stay would otherwise be given after the return.
    server.beforeEntry.push_back([](Player& player, RoleDetail&) { player.state<Conversation>() = {}; });
    server.onTick.push_back(think);
}

} // namespace sample
