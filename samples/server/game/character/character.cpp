/*
 * Serves what a player does with his own role: spending points and experience, and drawing on
 * stored HP and MP. A request that cannot be met is dropped without an answer. The stored amounts
 * are kept per player in Reserves, and whatever changes them ends with sendRoleInfo, so the client
 * sees the new balance. Awakening and honours are registered from here too.
 */
#include "samples/server/game/character/character.h"

#include "protocol/common.h"
#include "protocol/skill.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp;

/// As role.CAttrModData tells the client.
struct PointGain {
    int spentOn;
    int attribute;
    int amount;
};
// What one point brings. An attribute may have several rows, which add up: MAGIC_DEF gains from
// both CONS and ENDU.
constexpr PointGain kPointGains[] = {
    {AttrType::CONS, AttrType::MAX_HP, 20},    {AttrType::CONS, AttrType::UP_LIMITED_HP, 20},
    {AttrType::CONS, AttrType::MAGIC_DEF, 1},  {AttrType::IQ, AttrType::MAX_MP, 10},
    {AttrType::IQ, AttrType::MAGIC_ATTACK, 3}, {AttrType::STR, AttrType::ATTACK, 4},
    {AttrType::ENDU, AttrType::DEFEND, 2},     {AttrType::ENDU, AttrType::MAGIC_DEF, 1},
    {AttrType::AGI, AttrType::SPEED, 1}};

constexpr int kHeroHp = 500009, kHeroMp = 500010, kPetHp = 500138, kPetMp = 500139;

// The order of the keys matters: fillReserve picks an entry by its position, which is hero HP,
// hero MP, pet HP, pet MP.
struct Reserves {
    std::map<int, int64_t> values{{kHeroHp, 12'000}, {kHeroMp, 8'000}, {kPetHp, 15'000}, {kPetMp, 6'000}};
};

void sendRoleInfo(const Player& player)
{
    SRspRoleInfo info;
    info.values = player.state<Reserves>().values;
    info.wencai = scoreOf(player, kLiteraryScore);
    info.wuxun = scoreOf(player, kArenaScore);
    info.gongde = scoreOf(player, kMeritScore);
    info.honour = 18;
    player.send(info);
}

void trainAcupoint(Player& player, const skill::CUpdateAcupoint& request)
{
    RoleRecord& record = recordOf(player);
    const auto found = record.acupoints.find(request.acupointid);
    if (found == record.acupoints.end())
        return;
    int& level = found->second;
    // Nothing is taken while the loop runs, so the totals of all steps are held against what the
    // player owns. If two levels cost 100 and 150 experience and he has 200, the second total of
    // 250 is too much and he gains one level.
    int reached = level, experience = 0, money = 0;
    do {
        const auto cost = rows::AcupointLevelUp::needExp.find(reached + 1);
        if (cost == rows::AcupointLevelUp::needExp.end())
            break;
        const int nextExperience = experience + cost->second.front();
        // Only needExp is tested for its end, so needMoney must have a row for each of the same
        // levels.
        const int nextMoney = money + rows::AcupointLevelUp::needMoney.at(reached + 1).front();
        if (nextExperience > record.experience || nextMoney > moneyOf(player))
            break;
        // Both totals move on together, and only once both can be paid, so a failed step leaves
        // the price of the last level reached.
        std::tie(experience, money) = std::pair(nextExperience, nextMoney);
        ++reached;
    } while (request.onekey);
    if (reached == level)
        return;
    takeExperience(player, experience);
    takeMoney(player, money);
    skill::SUpdateAcupoint raised;
    raised.acupointid = request.acupointid;
    // level refers into the role's record, so this stores the new level as well as sending it.
    raised.level = level = reached;
    player.send(raised);
}

void spendPoints(Player& player, const CAddPointToAttr& request)
{
    std::map<int, int> spent = {{AttrType::CONS, request.points1},
                                {AttrType::IQ, request.points2},
                                {AttrType::STR, request.points3},
                                {AttrType::ENDU, request.points4},
                                {AttrType::AGI, request.points5}};
    // Counted in 64 bits, since five ints taken off one after another could overflow 32.
    int64_t left = attributeOf(player, AttrType::POINT);
    for (const auto& [attribute, points] : spent)
        left -= points;
    if (left < 0)
        return;
    // Holds increases at first, the spent points among them. Two points on CONS alone give CONS 2,
    // MAX_HP 40, UP_LIMITED_HP 40 and MAGIC_DEF 2.
    std::map<int, int> raised = spent;
    for (const PointGain& gain : kPointGains)
        raised[gain.attribute] += spent[gain.spentOn] * gain.amount;
    // setAttributes takes new values and not differences, so the present ones are added. POINT is
    // set after this loop, or its old value would be added to what is left.
    for (auto& [attribute, value] : raised)
        value += attributeOf(player, attribute);
    raised[AttrType::POINT] = static_cast<int>(left);
    setAttributes(player, raised);
}

} // namespace

void fillReserve(const Player& player, int jar)
{
    // The jar's distance from kFirstJar is the entry's position, so it must be 0 to 3; a distance
    // of 2 fills the pet's HP.
    std::next(player.state<Reserves>().values.begin(), jar - kFirstJar)->second = kFullReserve;
    sendRoleInfo(player);
}

void drawOnReserves(const Player& player, const std::vector<Pet*>& pets)
{
    // Takes what is lacking or what is left, whichever is less, and returns it. With 500 of 800
    // and 200 in reserve it gives 200 and leaves 0; a value above its limit draws nothing.
    const auto draw = [&](int reserve, int value, int limit) {
        int64_t& left = player.state<Reserves>().values[reserve];
        const auto drawn = static_cast<int>(std::min<int64_t>(left, std::max(limit - value, 0)));
        left -= drawn;
        return drawn;
    };
    const auto own = [&](int attribute) { return attributeOf(player, attribute); };
    restore(player, draw(kHeroHp, own(AttrType::HP), own(AttrType::UP_LIMITED_HP)),
            draw(kHeroMp, own(AttrType::MP), own(AttrType::MAX_MP)));
    // All pets draw on the same two reserves in the order of the list, so the later ones may get
    // less or nothing.
    for (Pet* pet : pets) {
        pet->hp += draw(kPetHp, pet->hp, pet->maxhp);
        pet->mp += draw(kPetMp, pet->mp, pet->maxmp);
        sendPet(player, *pet);
    }
    sendRoleInfo(player);
}

void teachCharacter(GameServer& server)
{
    server.on<CPreLevelUp>([](Player& player, const CPreLevelUp&) { raiseLevel(player); });
    server.on<CAddPointToAttr>(spendPoints);
    server.on<CReqRoleInfo>([](Player& player, const CReqRoleInfo&) { sendRoleInfo(player); });
    server.on<skill::CUpdateAcupoint>(trainAcupoint);
    teachAwakening(server);
    teachHonours(server);
}

} // namespace sample
