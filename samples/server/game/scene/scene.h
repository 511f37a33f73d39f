#pragma once

// Where a player is and whom it meets. Other features join in through `GameServer::onEnterMap`, `onWalk` and
// `onVisitNpc`.

#include "protocol/move_records.h"
#include "samples/server/game/game_server.h"

namespace sample {

using kestal::gsp::move::Pos;

inline constexpr int kVillage = 1001;
inline constexpr int kHills = 1002;
/// Where the stages of the partner zone are.
inline constexpr int kFeudHills = 1418;

// The villagers' rows of the NPC table.
inline constexpr int kElder = 101;
inline constexpr int kMerchant = 102;
inline constexpr int kHerald = 103;
inline constexpr int kHealer = 104;
inline constexpr int kFarmer = 105;
/// He keeps watch in the hills.
inline constexpr int kHunter = 106;

/// The row of all herbs. The first one grows west of the store.
inline constexpr int kHerbPatch = 14500;
inline constexpr int64_t kFirstHerbKey = 5500;

/// It holds a potion.
inline constexpr int64_t kBundleKey = 5600;

inline constexpr int kHillsCutScene = 1;

inline constexpr int64_t kFirstTraveller = 9001;

/// The middle of a cell; samples/world/README.md lists the places.
Pos cell(int column, int row);
inline const Pos kBundlePlace = cell(36, 62);
inline const Pos kWolfPlace = cell(63, 54);
bool isNear(Pos a, Pos b, int cells);

struct Whereabouts {
    int map = kVillage;
    Pos pos = cell(44, 54);
    /// Of the walk that the client has told of, if there was any since the player came here or followed a leader.
    std::optional<Pos> aim = {};
};

const Whereabouts& whereIs(const Player& player);
/// Changes the player's map, also to the same one.
void sendTo(Player& player, int map, Pos pos);

/// The key under which a resident of that row stands in the scene.
constexpr int64_t npcKeyOf(int baseId)
{
    return 5000 + baseId;
}
/// The row of an NPC that the player has been shown on this map; else 0.
int npcBaseOf(const Player& player, int64_t npcKey);
/// Until it is removed or the map changes. Visits to it go to `onVisitNpc` like any other.
void showNpc(Player& player, int64_t npcKey, int baseId, Pos pos, int direction = 0);
void removeNpc(Player& player, int64_t npcKey);

/// The record by which a role comes into view; its id, name and looks are in `looks`.
kestal::gsp::move::RoleBasic roleInView(const kestal::gsp::move::RoleBasicOctets& looks, Pos pos);

/// Empty for an id that no fellow traveller has.
std::optional<kestal::gsp::move::RoleBasicOctets> travellerOf(int64_t id);
/// The same for travellers and for other players who are in the world.
std::optional<kestal::gsp::move::RoleBasicOctets> fellowOf(GameServer& server, int64_t id);
/// Faces the viewer.
int8_t dirAndSchool(int school);
inline constexpr int8_t kShownPetData = 1, kTitleData = 3;
GNET::Octets petInView(int kind, const std::wstring& name, int grade = 0);

/// A value as it travels inside an `octets` field.
GNET::Octets encoded(const auto& value)
{
    GNET::OctetsStream stream;
    stream << value;
    return GNET::Octets(stream.view());
}

/// The others on the player's map.
void forEachOnlooker(const Player& player, const std::function<void(Player&)>& action);
void showWalk(const Player& player, Pos aim);
/// The player and the others see that pet of his beside him, or none for 0.
void walkWith(const Player& player, int petKey);
enum Occupation { kAtPeace = 0, kFights = 1, kWatchesFight = 2 };
/// A mark over the head, which halts the player in the others' eyes; so they hear anew where he walks.
void showOccupation(const Player& player, Occupation occupation);

void teachScene(GameServer& server);
void teachNpcs(GameServer& server);
void teachTravellers(GameServer& server);
void teachPlayers(GameServer& server);
void teachHerbs(GameServer& server);
void teachBundles(GameServer& server);
/// Not among the features that every server has: a cut-scene takes the screen from whoever walks into it.
void teachCutScenes(GameServer& server);

} // namespace sample
