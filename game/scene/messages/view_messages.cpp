// Who and what comes into view, and leaves it.

#include "app/log/logger.h"
#include "app/script/calls.h"
#include "game/handling.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/positions.h"
#include "game/scene/messages/role_in_view.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/registration.h"
#include "net/protocol/names.h"
#include "protocol/move.h"
#include "protocol/pet.h"

namespace game {
namespace {

using namespace kestal::gsp;

// Both ends belong to the range: base ids 14500 to 14999 become gathering points in showNpc.
constexpr int kFirstGatheringPoint = 14500;
constexpr int kLastGatheringPoint = 14999;

// Packs the horse into one string of key=value pairs parted by commas. The keys are part of what
// the script function receives, so a change here needs one there.
std::string horseText(int64_t roleId, const move::HorseOctets& horse)
{
    using std::to_string;
    return "roldid=" + to_string(roleId) + ",grade=" + to_string(horse.grade) + ",footid=" + to_string(horse.footid) +
           ",horseid=" + to_string(horse.horseid) + ",level=" + to_string(horse.level) +
           ",score=" + to_string(horse.score);
}

// The record is decoded in full before the scene is touched, so a malformed one throws without
// leaving a half-made character behind.
void showRole(CGameScene& scene, const move::RoleBasic& sent)
{
    RoleInView role(sent);
    CCharacter& character = *scene.AddSceneCharacter(&role.data);
    // Of a jump in two stages only the first is shown.
    if (sent.path.size() == 2 || sent.path.size() == 4)
        character.SetJumpInfo(pointOf(sent.path.front()), pointOf(*std::next(sent.path.begin())), false);
    character.UpdateSpriteComponent(role.components);
    dyeHair(character, role.data.hairColor);
    dyeClothes(character, role.data.clothesColor);
    tintWeapon(character, role.weaponColour);
    if (role.pet)
        scene.AddScenePet(*role.pet);
    // The horse needs both its own extra and showsHorse, which stays true unless an extra says
    // otherwise.
    if (role.horse && role.showsHorse)
        CallScriptFunction("LuaForCppSceneAddHorse", horseText(role.data.dwID, *role.horse));
}

void showNpc(CGameScene& scene, const move::NpcBasic& sent)
{
    stNpcData data;
    data.NpcID = sent.npckey;
    data.NpcBaseID = sent.npcbaseid;
    data.strName = sent.name;
    data.ptPos = pointOf(sent.pos);
    data.ptTargetPos = pointOf(sent.destpos);
    data.moveSpeed = sent.movespeed;
    data.dir = sent.dir;
    data.ShapeID = sent.shapeid;
    data.bHighlevel = sent.highlevel == 1;
    // Gathering points are added by a call of their own and get no components. Other NPCs get
    // theirs only if the scene hands one back.
    if (sent.npcbaseid >= kFirstGatheringPoint && sent.npcbaseid <= kLastGatheringPoint)
        scene.AddSceneFossickNpc(&data);
    else if (CNpc* npc = scene.AddSceneNpc(&data))
        npc->UpdateSpriteComponent(looks::componentsIn(sent.components));
}

// Roles go in first, then the checks of the PVP area, then the NPCs; OnNpcsInView comes last so
// that it finds the NPCs of this message in the scene.
void addToView(CGameScene& scene, const move::SAddUserScreen& message)
{
    for (const move::RoleBasic& role : message.roles) {
        // The try stands inside the loop, so one malformed role costs only itself: the roles after
        // it and the NPCs are still shown.
        try {
            showRole(scene, role);
        } catch (const GNET::Marshal::Exception&) {
            app::logError(aio::nameOf(message) + ": a malformed role is left out");
        }
    }
    GetMainCharacter()->HandleEnterOrLeavePVPArea();
    CallScriptFunction("ShowHide.EnterLeavePVPArea");
    for (const move::NpcBasic& npc : message.npcs)
        showNpc(scene, npc);
    GetMainCharacter()->OnNpcsInView();
}

void removeFromView(CGameScene& scene, const move::SRemoveUserScreen& message)
{
    for (const int64_t role : message.roles) {
        // The player's own id skips only the removal of the pet; RemoveCharacterByID gets every id
        // in the list.
        if (!isMainRole(role))
            scene.RemovePetByMasterID(role);
        scene.RemoveCharacterByID(role);
    }
    for (const int64_t npc : message.npcs)
        scene.RemoveNpcByID(npc);
}

void dropItems(CGameScene& scene, const move::SAddPickupScreen& message)
{
    for (const move::PickUpItem& item : message.items)
        scene.AddSceneDroptItem(item);
}

void removeItems(CGameScene& scene, const move::SRemovePickupScreen& message)
{
    for (const int64_t item : message.dropids)
        scene.RemoveSceneObjectByID(eSceneItem, item);
}

void showPet(CGameScene& scene, const pet::SShowPetAround& message)
{
    // For the player the key goes into the role's data too. This stands before the early return,
    // so that a key of 0, the pet put away, is recorded as well.
    if (isMainRole(message.roleid))
        GetMainRoleDataManager()->UpdateShowPet(message.showpetkey);
    if (message.showpetkey == 0)
        return scene.RemovePetByMasterID(message.roleid);
    // Here the colour comes as a field of its own, while petOf has to shift it out of gradebits.
    // The tint is found the same way in both.
    scene.AddScenePet({.roleid = message.roleid,
                       .showpetid = message.petid,
                       .showpetcolour = message.colour,
                       .showpetname = message.petname,
                       .footprint = message.footprint,
                       .tint = shownPetTint(message.petid, message.petcolor)});
}

} // namespace

// The second parameter of each function names the message that it handles.
void handleViewMessages()
{
    onMessages(addToView, removeFromView, dropItems, removeItems, showPet);
}

} // namespace game
