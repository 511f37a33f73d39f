/*
 * Runs a role's visit to a pet island: paying to enter, breaking eggs, changing the skills in them
 * and drawing the pets out. The handlers share one board per player, which boardOf hands out by
 * reference, so what one writes the next one reads. enterIsland has to fill the board before
 * breakEgg does anything, and an egg has to be broken before drawPet finds it. Quitting empties
 * the board.
 */
#include "protocol/pet.h"
#include "samples/server/game/pets/pet_services.h"
#include "samples/server/game/role/role.h"

namespace sample {
namespace {

using namespace kestal::gsp;
using namespace pet::PetEgg;

struct Island {
    int price;
    std::vector<int> kinds;
};

// The key is both the island's id and the lowest level that may enter: 35 costs 20 and wants a
// role of level 35 or more.
const std::map<int, Island> kIslands = {
    {35, {20, {500001, 500004}}}, {45, {30, {500001, 500002, 500003}}}, {55, {40, {500002, 500003, 500004, 500005}}}};
constexpr int16_t kEggsToBreak = 3;
constexpr int kFirstEggSkill = 200001, kEggSkillCount = 3;

/// Its `islandid` is 0 between visits.
SOpenPetEggDlg& boardOf(const Player& player)
{
    struct IslandVisit {
        SOpenPetEggDlg board;
    };
    return player.state<IslandVisit>().board;
}

void tellOpenIsland(Player& player, const CRequestPetislandHasOpen& request)
{
    SRequestPetislandHasOpen answer;
    answer.npckey = request.npckey;
    answer.islandid = boardOf(player).islandid;
    player.send(answer);
}

void enterIsland(Player& player, const pet::CEnterPetIsland& request)
{
    SOpenPetEggDlg& board = boardOf(player);
    // Flag 0 for the island already on the board sends that board again free of charge. Any other
    // entry pays and drops the eggs of the visit before. takeYuanbao stands last in the condition
    // below, so an unknown island or too low a level costs nothing.
    if (const bool resumes = request.flag == 0 && board.islandid == request.islandid; !resumes) {
        const auto island = kIslands.find(request.islandid);
        if (island == kIslands.end() || player.role().level < island->first ||
            !takeYuanbao(player, island->second.price))
            return;
        board.islandid = request.islandid;
        board.lefttimes = kEggsToBreak;
        board.eggs.clear();
    }
    player.send(board);
}

void breakEgg(Player& player, const CBreakOpenPetEgg& request)
{
    struct Luck {
        int eggsBroken = 0; ///< the kinds take turns, whichever egg is broken
    };
    SOpenPetEggDlg& board = boardOf(player);
    if (board.lefttimes == 0 || board.eggs.contains(request.pos))
        return;
    // lefttimes is only raised together with an islandid found in kIslands, so at() finds its row
    // here.
    const std::vector<int>& kinds = kIslands.at(board.islandid).kinds;
    --board.lefttimes;
    // On island 35, counts 0, 1 and 2 give kinds 500001, 500004, 500001 and starid 1, 2, 3. The
    // count lives apart from the board, so quitting doesn't set it back.
    const int luck = player.state<Luck>().eggsBroken++;
    const Pet pet = makePet(player.role(), 0, kinds[luck % kinds.size()], 1);
    PetTipsOctets& found = board.eggs[request.pos].tips;
    found.baseid = pet.id;
    found.starid = 1 + luck % 3;
    found.level = 1;
    found.attr1 = found.attr2 = found.attr3 = found.attr4 = found.attr5 = 11;
    std::tie(found.apt1, found.apt2, found.apt3, found.apt4, found.apt5) =
        std::tie(pet.attackapt, pet.defendapt, pet.phyforceapt, pet.magicapt, pet.speedapt);
    for (const Petskill& skill : pet.skills)
        found.skills.push_back(skill.skillid);

    SBreakOpenPetEgg answer;
    answer.index = request.pos;
    answer.tips = found;
    player.send(answer);
}

void drawPet(Player& player, const CDrawSelectedPet& request)
{
    SOpenPetEggDlg& board = boardOf(player);
    const auto egg = board.eggs.find(request.pos);
    if (egg == board.eggs.end() || egg->second.drawn)
        return;
    const PetTipsOctets& found = egg->second.tips;
    // With no room for the pet giveCub returns null, and the egg stays undrawn for another try.
    egg->second.drawn = giveCub(player, found.baseid, found.starid, found.skills) != nullptr;
}

void changeSkills(Player& player, const pet::CDeductAllSkill&)
{
    pet::SRefreshPetEggSkill answer;
    for (auto& [number, egg] : boardOf(player).eggs) {
        // A drawn egg keeps its skills, since its pet has already been given. In the others each
        // skill steps round the three: 200001 becomes 200002, and 200003 becomes 200001 again.
        if (!egg.drawn)
            for (int& skill : egg.tips.skills)
                skill = kFirstEggSkill + (skill - kFirstEggSkill + 1) % kEggSkillCount;
        pet::RefreshEggPetSkill& entry = answer.eggskills.emplace_back();
        entry.index = static_cast<int16_t>(number);
        entry.skills = egg.tips.skills;
    }
    player.send(answer);
}

} // namespace

void teachPetIslands(GameServer& server)
{
    server.on<CRequestPetislandHasOpen>(tellOpenIsland);
    server.on<pet::CEnterPetIsland>(enterIsland);
    server.on<CBreakOpenPetEgg>(breakEgg);
    server.on<CDrawSelectedPet>(drawPet);
    server.on<pet::CDeductAllSkill>(changeSkills);
    server.on<CQuitPetegg>([](Player& player, const CQuitPetegg&) { boardOf(player) = {}; });
}

} // namespace sample
