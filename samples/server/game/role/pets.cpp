/*
 * Builds pets, derives their fighting values and keeps the list in the owner's RoleRecord in step
 * with the client. New pets and gained levels alike pass through grow, which ends in reckonValues,
 * so the derived values follow the level. Those who add, remove or feed a pet also send the
 * message that shows it, while makePet, makeNewborn and reckonValues work on the pet alone and
 * send nothing.
 */
#include "protocol/pet.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"
#include "samples/server_rows.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kCarriedColumn = 1;
constexpr int kLevelsAboveOwner = 10;
constexpr int kPointsPerLevel = 4;

// Adds the gains of several levels at once. It leaves hp, mp and the free points as they are;
// callers see to those.
void grow(Pet& pet, int levels)
{
    pet.level += levels;
    pet.attack += 3 * levels;
    pet.defend += 2 * levels;
    for (int16_t* value : {&pet.bfp.cons, &pet.bfp.iq, &pet.bfp.str, &pet.bfp.endu, &pet.bfp.agi})
        *value = static_cast<int16_t>(*value + levels);
    // Grows with the square of the level just reached: at level 5 it is 20 * 5 * 5 = 500.
    pet.nexp = 20LL * pet.level * pet.level;
    reckonValues(pet);
}

} // namespace

Pet makePet(const RoleInfo& owner, int key, int kind, int level)
{
    namespace kinds = rows::CPetAttr;
    // A pet stands there between the bounds that the catalogue gives its kind.
    const auto between = [kind](const auto& least, const auto& most, int thousandths) {
        // Multiplies before it divides, as integer division would otherwise lose the fraction.
        // Bounds of 1000 and 1400 with 625 thousandths give 1000 + 400 * 625 / 1000 = 1250.
        return least.at(kind) + (most.at(kind) - least.at(kind)) * thousandths / 1000;
    };
    Pet pet;
    pet.id = kind;
    pet.key = key;
    pet.name = kinds::name.at(kind);
    pet.ownerid = owner.roleid;
    pet.ownername = owner.rolename;
    pet.uselevel = pet.kind = pet.colour = pet.starid = pet.scale = 1;
    pet.attackapt = between(kinds::attackaptmin, kinds::attackaptmax, 625);
    pet.defendapt = between(kinds::defendaptmin, kinds::defendaptmax, 450);
    pet.phyforceapt = between(kinds::phyforceaptmin, kinds::phyforceaptmax, 500);
    pet.magicapt = between(kinds::magicaptmin, kinds::magicaptmax, 625);
    pet.speedapt = pet.dodgeapt = between(kinds::speedaptmin, kinds::speedaptmax, 700);
    pet.growrate = 1.08f;
    pet.life = 10'000;
    pet.fulldegree = 100;
    pet.skill_grids = 4;
    pet.petscore = 300 + 20 * level;
    for (const int skill : kinds::skillid.at(kind))
        pet.skills.emplace_back(skill, 0, 0);
    // Aptitudes and growth rate must be set by now, because reckonValues reads them. This leaves
    // the pet at level 1, so level - 1 more follow; they bring no further free points, unlike
    // levels earned by experience.
    makeNewborn(pet);
    grow(pet, level - 1);
    pet.hp = pet.maxhp;
    pet.mp = pet.maxmp;
    return pet;
}

void makeNewborn(Pet& pet)
{
    // From level 0 the one step of grow leads to level 1, with attack 23, defend 14 and 11 in each
    // basic value.
    pet.level = 0;
    pet.exp = 0;
    pet.attack = 20;
    pet.defend = 12;
    pet.bfp = BasicFightProperties(10, 10, 10, 10, 10);
    pet.point = 10;
    grow(pet, 1);
    pet.hp = pet.maxhp;
    pet.mp = pet.maxmp;
}

void reckonValues(Pet& pet)
{
    const auto& [cons, iq, str, endu, agi] = std::tie(pet.bfp.cons, pet.bfp.iq, pet.bfp.str, pet.bfp.endu, pet.bfp.agi);
    const auto level = static_cast<float>(pet.level);
    const float growth = pet.growrate;
    // The aptitude's division by 3 is done in integers. With cons 11, growth 1.08, level 1 and
    // aptitude 1000: 2 * (71.28 + 3.333) = 149.2, cut to 149.
    pet.maxhp = static_cast<int>(2 * (cons * growth * 6 + level * static_cast<float>(pet.phyforceapt * 10 / 3) / 1000));
    pet.maxmp = static_cast<int>(2 * (iq * growth * 3 + 2 * static_cast<float>(pet.magicapt * pet.level) / 500));
    pet.speed = static_cast<int>(static_cast<float>(agi * pet.speedapt) / 1000);
    const float byLevel = (static_cast<float>(pet.magicapt * 2) / 1000 + growth * 3) * level / 5;
    pet.magicattack = pet.magicdef = static_cast<int>(2 * (byLevel + iq * 0.7 + str * 0.4 + cons * 0.3 + endu * 0.2));
}

void giveExperience(const Player& player, Pet& pet, int64_t amount)
{
    // At ten levels above the owner the pet stops rising but keeps its experience, which counts
    // again at the next call. At level 1 with none, 100 points pay 20 and then 80, so it ends at
    // level 3 with 0 left.
    for (pet.exp += amount; pet.exp >= pet.nexp && pet.level < player.role().level + kLevelsAboveOwner;) {
        // Paid before grow, which replaces nexp with the price of the next level.
        pet.exp -= pet.nexp;
        pet.point = static_cast<int16_t>(pet.point + kPointsPerLevel);
        grow(pet, 1);
    }
    sendPet(player, pet);
}

void sendPet(const Player& player, const Pet& pet)
{
    pet::SRefreshPetData changed;
    changed.pet = pet;
    player.send(changed);
}

Pet* givePet(const Player& player, int kind, int level, const std::function<void(Pet&)>& adjust)
{
    RoleRecord& record = recordOf(player);
    // Checked before a key is drawn, so a refusal changes nothing.
    if (std::ssize(record.pets) >= record.petCapacity)
        return nullptr;
    pet::SAddPetToColumn added;
    added.columnid = kCarriedColumn;
    added.pet = makePet(player.role(), record.nextKey++, kind, level);
    // Values are not derived again afterwards: an adjust that changes level, points or aptitudes
    // has to call reckonValues itself.
    if (adjust)
        adjust(added.pet);
    record.pets.push_back(added.pet);
    player.send(added);
    return &record.pets.back();
}

Pet* findPet(const Player& player, int key)
{
    std::vector<Pet>& pets = recordOf(player).pets;
    const auto found = std::ranges::find(pets, key, &Pet::key);
    return found == pets.end() ? nullptr : &*found;
}

bool takePet(const Player& player, int key)
{
    RoleRecord& record = recordOf(player);
    if (std::erase_if(record.pets, [key](const Pet& pet) { return pet.key == key; }) == 0)
        return false;
    // Keys start at 1, so 0 stands for no pet. The pet has already left the record here, but the
    // client hears of its rest before its removal.
    if (record.fightingPet == key) {
        record.fightingPet = 0;
        player.send(pet::SSetFightPetRest());
    }
    if (record.walkingPet == key)
        walkWith(player, 0);
    pet::SRemovePetFromCol removed;
    removed.columnid = kCarriedColumn;
    removed.petkey = key;
    player.send(removed);
    return true;
}

} // namespace sample
