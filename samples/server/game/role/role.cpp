/*
 * Keeps the attributes, experience, yuanbao and belongings of a role in its RoleRecord and tells
 * the client of changes. The functions reach the record through recordOf, which outfits it on
 * first use, so no separate setup call is needed. Attribute changes pass through setAttributes,
 * and a level gained runs from giveExperience or a direct call through raiseLevel, which pays for
 * it last. On entry describeRole copies the record into the entry message, and skills and yuanbao
 * follow in messages of their own.
 */
#include "samples/server/game/role/role.h"

#include "base/utf8.h"
#include "protocol/attr.h"
#include "protocol/common.h"
#include "protocol/msg.h"
#include "protocol/skill.h"
#include "protocol/yuanbao.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/bags.h"
#include "samples/server/game/social/social.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kHighestLevel = 100;
constexpr int kTooFewYuanbaoTip = 140783;

/// The rows of role.CResMoneyConfig say the same.
int64_t experienceToLeave(int level)
{
    // Leaving level 10 costs 50 * 10 * 10 = 5000.
    return 50LL * level * level;
}

/// The levels at which the portrait reminds the player of it.
bool isRaisedByHand(int level)
{
    return level >= 10 && level <= 30;
}

void sendExperience(const Player& player)
{
    SRefreshUserExp changed;
    changed.exp = recordOf(player).experience;
    player.send(changed);
}

// Depends on the level alone, which lets raiseLevel subtract one level's table from another's. At
// level 1 base is 11, so HP is 100, MP 50 and ATTACK 44. POINT and SP are not in the table and
// need their own handling.
std::map<int, int> attributesAt(int level)
{
    using A = AttrType;
    const int hp = 80 + 20 * level, mp = 40 + 10 * level, base = 10 + level;
    return {{A::LEVEL, level},
            {A::HP, hp},
            {A::UP_LIMITED_HP, hp},
            {A::MAX_HP, hp},
            {A::MP, mp},
            {A::MAX_MP, mp},
            {A::MAX_SP, 150},
            {A::ATTACK, 4 * base},
            {A::DEFEND, 2 * base},
            {A::SPEED, base},
            {A::MAGIC_ATTACK, 3 * base},
            {A::MAGIC_DEF, 2 * base},
            {A::CONS, base},
            {A::IQ, base},
            {A::STR, base},
            {A::ENDU, base},
            {A::AGI, base}};
}

void outfit(RoleRecord& record, const RoleInfo& role)
{
    // A filled map is what recordOf takes as the sign of an outfitted role, so this also keeps the
    // outfit from being given twice.
    record.attributes = attributesAt(role.level);
    // At level 1 that is 100 * 2 / 3 = 66, while the upper limits stay at 100.
    record.attributes[AttrType::HP] = record.attributes[AttrType::HP] * 2 / 3; // a reason to try the potions
    record.attributes[AttrType::POINT] = 5;
    // From level 10 to 30 the role starts with 7/5 of the next level's price, enough to ask for
    // one; otherwise with 2/5. Level 24 gets 28800 * 7 / 5 = 40320, level 9 gets 4050 * 2 / 5 =
    // 1620.
    record.experience = experienceToLeave(role.level) * (isRaisedByHand(role.level) ? 7 : 2) / 5;
    record.yuanbao = 200;
    // School 11 gets the ids 1111 and 1112, both at level 1.
    record.acupoints = {{role.school * 100 + 11, 1}, {role.school * 100 + 12, 1}};

    record.bags = {{BagTypes::BAG, Bag(12'000, 30, {})},
                   {BagTypes::EQUIP, Bag(0, 12, {})},
                   {BagTypes::TEMP, Bag(0, 15, {})},
                   {BagTypes::QUEST, Bag(0, 25, {})}};
    const auto add = [&](int bag, int position, int item, int count) {
        record.bags[bag].items.emplace_back(item, 0, record.nextKey++, position, count, 0, 0, 0);
    };
    std::vector<std::pair<int, int>> carried = {{kPotion, 5}, {kHerb, 3},  {kElixir, 1}, {kRoughRuby, 7},
                                                {kPelt, 4},   {kBoots, 1}, {kFodder, 2}, {kPouch, 1}};
    // Relies on the potion being first in the list. Positions are given out afterwards, so its
    // absence leaves no gap.
    if (role.level == 1)
        carried.erase(carried.begin()); // his first quest is to get one
    for (int position = 0; const auto& [item, count] : carried)
        add(BagTypes::BAG, position++, item, count);
    add(BagTypes::EQUIP, item::EquipItemType::ARMS, kIronSword, 1);
    add(BagTypes::EQUIP, item::EquipItemType::LORICAE, kRobe, 1);

    // Drawn from the same counter as the items' keys, so the pet shares its key with none of them.
    record.fightingPet = record.nextKey++;
    record.pets = {makePet(role, record.fightingPet, kFoxPet, role.level)};
}

void describeRole(Player& player, RoleDetail& detail)
{
    using A = AttrType;
    using D = RoleDetail;
    // Pairs each attribute with the field that shows it, so one more plain value needs just a row
    // here. What detailOf filled in for HP and MP is overwritten with the record's values.
    constexpr std::pair<int, int32_t D::*> kFields[] = {{A::HP, &D::hp},
                                                        {A::UP_LIMITED_HP, &D::uplimitedhp},
                                                        {A::MAX_HP, &D::maxhp},
                                                        {A::MP, &D::mp},
                                                        {A::MAX_MP, &D::maxmp},
                                                        {A::SP, &D::sp},
                                                        {A::MAX_SP, &D::maxsp},
                                                        {A::ATTACK, &D::attack},
                                                        {A::DEFEND, &D::defend},
                                                        {A::SPEED, &D::speed},
                                                        {A::POINT, &D::point},
                                                        {A::MAGIC_ATTACK, &D::magicattack},
                                                        {A::MAGIC_DEF, &D::magicdef}};
    for (const auto& [attribute, field] : kFields)
        detail.*field = attributeOf(player, attribute);
    const auto basic = [&](int attribute) { return static_cast<int16_t>(attributeOf(player, attribute)); };
    detail.bfp = BasicFightProperties(basic(A::CONS), basic(A::IQ), basic(A::STR), basic(A::ENDU), basic(A::AGI));

    const RoleRecord& record = recordOf(player);
    detail.exp = record.experience;
    detail.bags = record.bags;
    detail.pets = record.pets;
    detail.petcapacity = record.petCapacity;
    detail.fightpet = record.fightingPet;
}

void sendSkillsAndYuanbao(Player& player)
{
    skill::SSendAcupoints learned;
    learned.acupoints = recordOf(player).acupoints;
    player.send(learned);
    // Adding nothing changes nothing, but sends the present sum.
    giveYuanbao(player, 0);
}

} // namespace

RoleRecord& recordOf(const Player& player)
{
    RoleRecord& record = player.state<RoleRecord>();
    if (record.attributes.empty())
        outfit(record, player.role());
    return record;
}

int attributeOf(const Player& player, int attribute)
{
    // An attribute that was never set, such as SP after the outfit, is entered as 0 by operator[]
    // and read as that.
    return recordOf(player).attributes[attribute];
}

// Changes and sends just the attributes given; the others keep their values.
void setAttributes(const Player& player, const std::map<int, int>& values)
{
    attr::SRefreshRoleData changed;
    for (const auto& [attribute, value] : values) {
        recordOf(player).attributes[attribute] = value;
        changed.datas[attribute] = static_cast<float>(value);
    }
    // The level is kept both in the record and in the role. Prices of levels and the limit for
    // pets read the role's, so the two must agree before anything else runs.
    player.role().level = attributeOf(player, AttrType::LEVEL);
    player.send(changed);
    showCondition(player);
}

void restore(const Player& player, int hp, int mp)
{
    const auto raised = [&](int attribute, int by, int limit) {
        // Negative amounts take away, but not below 0. HP 66 of 100 with a potion's 150 ends at
        // 100. The limit itself must not be negative, as std::clamp needs its bounds in order.
        return std::pair(attribute, std::clamp(attributeOf(player, attribute) + by, 0, attributeOf(player, limit)));
    };
    setAttributes(player,
                  {raised(AttrType::HP, hp, AttrType::UP_LIMITED_HP), raised(AttrType::MP, mp, AttrType::MAX_MP)});
}

void giveExperience(const Player& player, int64_t amount)
{
    recordOf(player).experience += amount;
    sendExperience(player); // before a new level takes its share: the client shows the difference
    // Stops as soon as level 10 is reached, even if more could be paid: level 9 with 10000 pays
    // 4050 and stays at level 10 with 5950.
    while (!isRaisedByHand(player.role().level) && raiseLevel(player)) {
    }
}

bool takeExperience(const Player& player, int64_t amount)
{
    // A negative amount is refused, since subtracting it would add experience.
    if (amount < 0 || recordOf(player).experience < amount)
        return false;
    recordOf(player).experience -= amount;
    sendExperience(player);
    return true;
}

bool raiseLevel(const Player& player)
{
    const int level = player.role().level;
    if (level >= kHighestLevel || recordOf(player).experience < experienceToLeave(level))
        return false;
    // Only the growth is added: what other features have added stays.
    std::map<int, int> grown = attributesAt(level + 1);
    // Carries over the distance from the old level's table, be it a bonus or a wound. From level 1
    // to 2, ATTACK 50 becomes 48 + 50 - 44 = 54, and HP 66 becomes 120 + 66 - 100 = 86.
    for (const auto& [attribute, before] : attributesAt(level))
        grown[attribute] += attributeOf(player, attribute) - before;
    grown[AttrType::POINT] = attributeOf(player, AttrType::POINT) + 5;
    setAttributes(player, grown);
    earnTitles(player);
    // Needs the level saved at the top, because setAttributes has already raised the role's own.
    return takeExperience(player, experienceToLeave(level));
}

void tell(const Player& player, int tip, std::initializer_list<std::wstring> parameters)
{
    msg::SSendMsgNotify words;
    words.msgid = tip;
    for (const std::wstring& parameter : parameters)
        words.parameters.push_back(asParameter(parameter));
    player.send(words);
}

GNET::Octets asParameter(const std::wstring& text)
{
    const std::u16string units = base::toUtf16(text);
    // The length counts bytes, two for each UTF-16 unit, and no closing zero is included.
    return {units.data(), 2 * units.size()};
}

// Accepts negative amounts and doesn't check the balance; takeYuanbao does that before it calls
// with one.
void giveYuanbao(const Player& player, int amount)
{
    yuanbao::SReqYuanbaoNum changed;
    changed.yuanbaonum = recordOf(player).yuanbao += amount;
    player.send(changed);
}

bool takeYuanbao(const Player& player, int amount)
{
    // A negative price is refused with the same tip, as it would otherwise pay the player.
    if (amount < 0 || recordOf(player).yuanbao < amount)
        return tell(player, kTooFewYuanbaoTip), false;
    giveYuanbao(player, -amount);
    return true;
}

void teachBelongings(GameServer& server)
{
    // Runs before the entry message is sent, so the record is outfitted by then; the skills go out
    // after it.
    server.beforeEntry.push_back(describeRole);
    server.afterEntry.push_back(sendSkillsAndYuanbao);
    teachBags(server);
}

} // namespace sample
