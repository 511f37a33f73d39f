#include "samples/server/game/pets/pet_care.h"

#include "protocol/pet.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/roles.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kBookSkill = 200003;
/// The client's scripts run these.
constexpr int kCatalogueService = 9740, kGuideService = 9741;

void show(Player& player, Pet& own, const pet::CShowPet&)
{
    walkWith(player, own.key);
}

void sendToFight(Player& player, Pet& own, const pet::CSetFightPet&)
{
    pet::SSetFightPet answer;
    answer.petkey = recordOf(player).fightingPet = own.key;
    player.send(answer);
}

void rename(Player& player, Pet& own, const pet::CModPetName& request)
{
    if (request.petname.empty())
        return;
    pet::SModPetName answer;
    answer.roleid = player.role().roleid;
    answer.petkey = own.key;
    answer.petname = own.name = request.petname.substr(0, kLongestName);
    player.send(answer);
    if (own.key == recordOf(player).walkingPet)
        walkWith(player, own.key);
}

void addPoints(Player& player, Pet& own, const pet::CAddPetPoint& points)
{
    const int64_t sum = int64_t{points.str} + points.iq + points.cons + points.endu + points.agi;
    if (sum > own.point)
        return;
    const auto raise = [](int16_t& value, int64_t by) { value = static_cast<int16_t>(value + by); };
    raise(own.point, -sum);
    raise(own.bfp.str, points.str);
    raise(own.bfp.iq, points.iq);
    raise(own.bfp.cons, points.cons);
    raise(own.bfp.endu, points.endu);
    raise(own.bfp.agi, points.agi);
    own.attack += static_cast<int>(2 * (static_cast<float>(points.str) * own.growrate));
    own.defend += static_cast<int>(2 * (static_cast<float>(points.endu) * own.growrate * 4 / 3));
    reckonValues(own);
    sendPet(player, own);
}

void release(Player& player, Pet& own, const pet::CFreePet&)
{
    takePet(player, own.key);
}

void describe(Player& player, Pet& own, const pet::CRequestPetIdol&)
{
    pet::SSendPetIdol answer;
    answer.petkey = own.key;
    answer.pet = own;
    player.send(answer);
}

void study(Player& player, Pet& own, const pet::CPetLearnSkillByBook& request)
{
    if (std::ranges::count(own.skills, kBookSkill, &Petskill::skillid) > 0 ||
        !takeFromStack(player, BagTypes::BAG, request.bookkey, 1))
        return;
    own.skills.emplace_back(kBookSkill, 0, 0);
    pet::SRefreshPetSkill answer;
    answer.petkey = own.key;
    answer.skills = own.skills;
    player.send(answer);
}

/// A request about a pet that the role doesn't carry gets no answer.
template <class Request>
void onOwnPet(GameServer& server, void (*answer)(Player&, Pet&, const Request&))
{
    server.on<Request>([answer](Player& player, const Request& request) {
        if (Pet* own = findPet(player, request.petkey))
            answer(player, *own, request);
    });
}

} // namespace

void teachPetCare(GameServer& server)
{
    addService(server, kHealer, kCatalogueService);
    addService(server, kHealer, kGuideService);
    onOwnPet(server, show);
    onOwnPet(server, sendToFight);
    onOwnPet(server, rename);
    onOwnPet(server, addPoints);
    onOwnPet(server, release);
    onOwnPet(server, describe);
    onOwnPet(server, study);
    server.on<pet::CShowPetOff>([](Player& player, const pet::CShowPetOff&) { walkWith(player, 0); });
    server.on<pet::CSetFightPetRest>([](Player& player, const pet::CSetFightPetRest&) {
        recordOf(player).fightingPet = 0;
        player.send(pet::SSetFightPetRest());
    });
}

} // namespace sample
