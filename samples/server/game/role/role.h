#pragma once

// What a role is and owns. Other features give and take through these functions, which also tell the client.

#include "protocol/attr_records.h"
#include "protocol/item_records.h"
#include "samples/server/game/game_server.h"
#include "samples/server/game/role/goods.h"

namespace sample {

using kestal::gsp::attr::AttrType;
using kestal::gsp::item::BagTypes;

struct RoleRecord {
    /// By AttrType.
    std::map<int, int> attributes;
    int64_t experience = 0;
    int yuanbao = 0;
    /// By BagTypes. The role's money is that of its main bag.
    std::map<int, kestal::gsp::Bag> bags;
    std::map<int, int> waitingItems; ///< by id: how many have found no room yet
    std::vector<kestal::gsp::Pet> pets;
    int petCapacity = 3;
    int fightingPet = 0; ///< a key
    int walkingPet = 0;  ///< the same
    /// Levels by id; they open the school's skills.
    std::map<int, int> acupoints;
    int nextKey = 1; ///< of items and pets
};

/// A role that is played for the first time gets what every beginner has.
RoleRecord& recordOf(const Player& player);

int attributeOf(const Player& player, int attribute);
void setAttributes(const Player& player, const std::map<int, int>& values);
/// Adds to HP and MP, within their bounds.
void restore(const Player& player, int hp, int mp);
/// With the levels that it brings, but from level 10 to 30 the player asks for each.
void giveExperience(const Player& player, int64_t amount);
bool takeExperience(const Player& player, int64_t amount);
/// Pays one level with experience.
bool raiseLevel(const Player& player);

/// Shows a row of the message tips, with these parameters.
void tell(const Player& player, int tip, std::initializer_list<std::wstring> parameters = {});
GNET::Octets asParameter(const std::wstring& text);

// Whatever takes answers false, and takes nothing, when the role has too little.
int64_t moneyOf(const Player& player);
void giveMoney(const Player& player, int64_t amount);
bool takeMoney(const Player& player, int64_t amount);
void giveYuanbao(const Player& player, int amount);
/// Too few also brings a tip.
bool takeYuanbao(const Player& player, int amount);

// Quest items lie in the quest bag, all others in the main bag.
int itemCount(const Player& player, int item);
/// What doesn't fit goes into the temporary pack, and what doesn't fit there comes when there is room.
/// The client shows it fly into the bag, unless something else has shown that.
void giveItem(const Player& player, int item, int count = 1, bool isShown = true);
bool takeItem(const Player& player, int item, int count = 1);
/// Null when there is none. Good until the bag changes.
kestal::gsp::Item* findItem(const Player& player, int bag, int key);
/// The data that its tooltip shows.
GNET::Octets tipsOf(const Player& player, const kestal::gsp::Item& stack);
bool takeFromStack(const Player& player, int bag, int key, int count);

// Pets.
kestal::gsp::Pet makePet(const kestal::gsp::RoleInfo& owner, int key, int kind, int level);
/// At level 1, with the aptitudes it has.
void makeNewborn(kestal::gsp::Pet& pet);
/// What follows from its level, points and aptitudes. The client previews the same when points are spent.
void reckonValues(kestal::gsp::Pet& pet);
/// With the levels that it brings, as far as the pet goes on obeying.
void giveExperience(const Player& player, kestal::gsp::Pet& pet, int64_t amount);
void sendPet(const Player& player, const kestal::gsp::Pet& pet);
/// Null when the role carries all it can. Good until the pets change.
/// `adjust` may change the pet before the client hears of it.
kestal::gsp::Pet* givePet(const Player& player, int kind = kFoxPet, int level = 1,
                          const std::function<void(kestal::gsp::Pet&)>& adjust = {});
kestal::gsp::Pet* findPet(const Player& player, int key);
bool takePet(const Player& player, int key);

/// Before the features that give or take.
void teachBelongings(GameServer& server);

} // namespace sample
