/*
 * Changes, trades and hands out pets. giveCub is the common way to a new cub, for the gift, the
 * transfer and the islands alike, and makeCub gives both new and reborn pets their newborn state.
 * useOnPet applies an item to one pet and answers whether it did anything, so that the caller
 * knows whether to use the item up. teachPetServices ties all this to the server, the islands
 * included.
 */
#include "samples/server/game/pets/pet_services.h"

#include "protocol/npc.h"
#include "protocol/pet.h"
#include "samples/server/game/npc/services.h"
#include "samples/server/game/role/role.h"
#include "samples/server/game/scene/scene.h"

namespace sample {
namespace {

using namespace kestal::gsp;

constexpr int kPetCare = 9210, kBreedersGift = 9213;
constexpr int kBreedersLevel = 60;
constexpr int kCubKind = 2, kFinestBlood = 6;
constexpr int kFirstWildKind = 500001;

void makeCub(Pet& own)
{
    // gengu comes from the key, so the key must be set by now. It lies between 60 and 99: key 6
    // gives 42 % 40 = 2, so 62. A reborn pet with the same key gets the same gengu.
    own.kind = kCubKind;
    own.gengu = 60 + own.key * 7 % 40;
    makeNewborn(own);
}

void refine(Pet& own)
{
    for (int32_t* aptitude : {&own.attackapt, &own.defendapt, &own.phyforceapt, &own.magicapt, &own.speedapt})
        *aptitude += 15;
    // Only after the loop, so that the reckoning sees the raised aptitudes.
    reckonValues(own);
}

/// All it takes to try the other services.
void giveBreedersGift(Player& player, int64_t)
{
    // Each round adds the experience for one level and then raises it; at level 59 that is 50 * 59
    // * 59 = 174050. A role of level 60 or more skips the loop but still gets the rest.
    for (int level = player.role().level; level < kBreedersLevel; ++level) {
        recordOf(player).experience += 50LL * level * level;
        raiseLevel(player);
    }
    giveItem(player, kRebirthPill, 3);
    giveItem(player, kBloodEssence, 2);
    for (const int item : {kSkillBook, kLesserTalisman, kGreaterTalisman})
        giveItem(player, item);
    // Set before the cubs are given, so that they find room.
    recordOf(player).petCapacity = 8;
    pet::SRefreshPetColumnCapacity room;
    room.columnid = 1;
    room.capacity = recordOf(player).petCapacity;
    player.send(room);
    for (int kind = kFirstWildKind + 1; kind <= kFirstWildKind + 3; ++kind)
        giveCub(player, kind, 1);
}

void transfer(Player& player, const pet::CDouZhuanXingYi& offer)
{
    std::set<int> grades;
    int kind = 0;
    // The whole offer is checked before any pet is taken, so a refused one costs nothing. Each
    // must be a cub, and none the fighting pet. The new cub gets the kind of the last one offered.
    for (const int key : offer.petkeys) {
        const Pet* own = findPet(player, key);
        if (!own || own->kind != kCubKind || key == recordOf(player).fightingPet)
            return;
        grades.insert(own->colour);
        kind = own->id;
    }
    // An empty offer has no grade and ends here too, which keeps *grades.begin() valid.
    if (grades.size() != 1 || *grades.begin() >= kFinestBlood)
        return;
    for (const int key : offer.petkeys)
        takePet(player, key);
    // The chance is a quarter for each pet. Luck is saved up, so that the sample plays alike every time.
    struct Luck {
        size_t quarters = 2;
    };
    // It starts at 2, so a first offer of two pets reaches 4 and succeeds, leaving 0. A first
    // offer of one makes 3 and fails, and the next pet brings it to 4.
    size_t& quarters = player.state<Luck>().quarters += offer.petkeys.size();
    pet::SDouZhuanXingYi result;
    if (quarters >= 4) {
        quarters -= 4;
        if (const Pet* cub = giveCub(player, kind, *grades.begin() + 1))
            result.newpetkey = cub->key;
    }
    player.send(result);
}

} // namespace

Pet* giveCub(const Player& player, int kind, int grade, const std::list<int>& skills)
{
    return givePet(player, kind, 1, [&](Pet& cub) {
        // makeCub goes first, so that the grade and the skills given here have the last word.
        makeCub(cub);
        cub.colour = cub.starid = grade;
        if (!skills.empty())
            cub.skills.clear();
        for (const int skill : skills)
            cub.skills.emplace_back(skill, 0, 0);
    });
}

bool useOnPet(const Player& player, int item, int petKey)
{
    Pet* own = findPet(player, petKey);
    if (!own)
        return false;
    if (const Remedy remedy = remedyOf(item); remedy != Remedy()) {
        own->hp = std::min(own->maxhp, own->hp + remedy.hp);
        own->mp = std::min(own->maxmp, own->mp + remedy.mp);
    } else if (item == kFodder) {
        own->hp = own->maxhp;
    } else if (item == kRebirthPill) {
        refine(*own);
        makeCub(*own);
    } else if (item == kBloodEssence && own->colour < kFinestBlood) {
        // Only below the finest grade: 5 becomes 6, while at 6 the branch isn't taken and the
        // answer is false, so useItem keeps the essence.
        own->starid = ++own->colour;
        refine(*own);
    } else {
        return false;
    }
    sendPet(player, *own);
    if (petKey == recordOf(player).walkingPet) // by its name's colour all see its blood
        walkWith(player, petKey);
    return true;
}

void teachPetServices(GameServer& server)
{
    addService(server, kHealer, kPetCare);
    addService(server, kHealer, npc::NpcServices::DOU_ZHUAN_XING_YI);
    addService(server, kHealer, npc::NpcServices::ENTER_PET_ISLAND);
    server.onService[kBreedersGift] = giveBreedersGift;
    server.on<pet::CDouZhuanXingYi>(transfer);
    teachPetIslands(server);
}

} // namespace sample
