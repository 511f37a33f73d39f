#include "protocol/skill.h"
#include "samples/server/game/character/character.h"
#include "samples/server/game/role/role.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

namespace awake = kestal::gsp::skill::awake;

/// Rows of samples/features/character.
constexpr int kSkills[] = {800001, 800002, 800003, 800004};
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
    if (known.skills.empty())
        return;
    player.send(awake::SAwakeStatus(player.role().roleid, kAwakened));
    player.send(known);
}

void train(Player& player, const awake::CUpgradeAwakeSkill& request)
{
    std::map<int, int>& levels = player.state<AwakeSkills>().levels;
    const auto skill = levels.find(request.skillid);
    if (skill == levels.end())
        return;
    int& level = skill->second;
    const int before = level;
    do {
        const auto cost = rows::Cjuexingjinengcost::cost.find(level + 1);
        if (cost == rows::Cjuexingjinengcost::cost.end() || !takeMoney(player, cost->second))
            break;
        ++level;
    } while (request.opertype == kAsFarAsPossible);
    if (level != before)
        player.send(awake::SUpgradeAwakeSkill(request.skillid, level));
}

} // namespace

bool awaken(Player& player)
{
    std::map<int, int>& levels = player.state<AwakeSkills>().levels;
    if (!levels.empty())
        return false;
    for (const int skill : kSkills)
        levels[skill] = 1;
    tell(player);
    return true;
}

void teachAwakening(GameServer& server)
{
    server.onEnterMap.push_back([](Player& player, int) { tell(player); });
    server.on<awake::CUpgradeAwakeSkill>(train);
}

} // namespace sample
