/*
 * Gives a role its awake skills and lets the player raise them for money. The levels live in one
 * map per player, and an empty map means that the role is not awakened. awaken puts every skill
 * into it at level 1, so only after that does train find a skill to raise. Both go through raise,
 * which changes the level and the attribute that hangs on it.
 */
#include "protocol/skill.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/role.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

namespace awake = kestal::gsp::skill::awake;

/// Rows of samples/features/character, and what each of their levels adds.
constexpr struct {
    int id, attribute, gain;
} kSkills[] = {{800001, AttrType::ATTACK, 5},
               {800002, AttrType::MAX_MP, 10},
               {800003, AttrType::DEFEND, 3},
               {800004, AttrType::SPEED, 1}};
/// The role is awakened, and may train its awake skills.
constexpr int kAwakened = 0b101;
constexpr int kAsFarAsPossible = 2;

/// Levels by id; empty before the awakening.
struct AwakeSkills {
    std::map<int, int> levels;
};

void tell(Player& player)
{
    awake::SAwakeSkill known;
    known.skills = player.state<AwakeSkills>().levels;
    // This runs for every player who enters a map, so a role not yet awakened is passed over
    // without a message.
    if (known.skills.empty())
        return;
    player.send(awake::SAwakeStatus(player.role().roleid, kAwakened));
    player.send(known);
}

// The skill must be a row of kSkills, as the search result is used without a test. A first call
// creates the level from 0; one level of 800002 adds 10 to MAX_MP.
void raise(const Player& player, int skill, int levels)
{
    player.state<AwakeSkills>().levels[skill] += levels;
    const auto& [id, attribute, gain] = *std::ranges::find(kSkills, skill, [](const auto& each) { return each.id; });
    setAttributes(player, {{attribute, attributeOf(player, attribute) + gain * levels}});
}

void train(Player& player, const awake::CUpgradeAwakeSkill& request)
{
    const std::map<int, int>& levels = player.state<AwakeSkills>().levels;
    const auto skill = levels.find(request.skillid);
    if (skill == levels.end())
        return;
    // The iterator stays good while raise works, which changes the value in place, so
    // skill->second is the current level in each turn of the loop.
    const int before = skill->second;
    do {
        // The price stands under the level to be reached: a skill at 3 looks up row 4. A missing
        // row means the highest level.
        const auto cost = rows::Cjuexingjinengcost::cost.find(skill->second + 1);
        if (cost == rows::Cjuexingjinengcost::cost.end() || !takeMoney(player, cost->second))
            break;
        raise(player, skill->first, 1);
    } while (request.opertype == kAsFarAsPossible);
    if (skill->second != before)
        player.send(awake::SUpgradeAwakeSkill(request.skillid, skill->second));
}

} // namespace

bool awaken(Player& player)
{
    if (!player.state<AwakeSkills>().levels.empty())
        return false;
    for (const auto& skill : kSkills)
        raise(player, skill.id, 1);
    tell(player);
    return true;
}

void teachAwakening(GameServer& server)
{
    server.onEnterMap.push_back([](Player& player, int) { tell(player); });
    server.on<awake::CUpgradeAwakeSkill>(train);
}

} // namespace sample
