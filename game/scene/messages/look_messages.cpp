// How those in view change their looks.

#include "app/script/calls.h"
#include "game/handling.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/messages/role_in_view.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/registration.h"
#include "protocol/move.h"
#include "protocol/school.h"
#include "protocol/skill.h"

namespace game {
namespace {

using namespace kestal::gsp;

// The values are compared with the message's part number, so their order is fixed: 0 dyes both, 1
// the hair, 2 the clothes.
enum DyedPart { kHairAndClothes, kHairAlone, kClothesAlone };
// These match the message's kind, 0 for a role and 1 for an NPC, and tell which of the two lookups
// its id belongs to.
enum Wearer { kWornByRole, kWornByNpc };

void changeStates(CGameScene& scene, const move::SUpdateRoleSceneState& message)
{
    // As in the other handlers, a change for somebody who isn't found in the scene is dropped.
    if (CCharacter* character = scene.FindCharacterByID(message.roleid))
        character->UpdateCharacterState(message.scenestate);
}

void changeShape(CGameScene& scene, const move::STransfromShape& message)
{
    if (CCharacter* character = scene.FindCharacterByID(message.roleid))
        character->ChangeSpriteModel(message.shape);
}

void changeColour(CGameScene& scene, const move::SChangeColor& message)
{
    CCharacter* character = scene.FindCharacterByID(message.roleid);
    // Two separate tests rather than a choice, so that part 0 passes both and gives hair and
    // clothes the same colour. An unknown part passes neither.
    if (character && (message.part == kHairAndClothes || message.part == kHairAlone))
        dyeHair(*character, message.colorid);
    if (character && (message.part == kHairAndClothes || message.part == kClothesAlone))
        dyeClothes(*character, message.colorid);
}

void changeComponents(CGameScene& scene, const move::SRoleComponentsChange& message)
{
    // The common base lets one update serve roles and NPCs. An unknown kind leaves it null, and no
    // sprite changes.
    CComponentsObject* wearer = nullptr;
    if (message.kind == kWornByRole)
        wearer = scene.FindCharacterByID(message.id);
    else if (message.kind == kWornByNpc)
        wearer = scene.FindNpcByID(message.id);
    if (wearer)
        wearer->UpdateSpriteComponent(looks::componentsIn(message.components));
    // The bag shows the player's own figure, so it follows only the main role, and only while the
    // dialog exists. It doesn't depend on the wearer having been found.
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton(); bag && message.kind == kWornByRole && isMainRole(message.id))
        bag->UpdataModel();
    // Called for each such message, even if no wearer was found.
    CallScriptFunction("RoleComponentsChangeCPP");
}

void changeChiefDisciple(CGameScene& scene, const school::SShouxiShape& message)
{
    if (CNpc* npc = scene.FindNpcByID(message.npckey))
        npc->SetShouXiNewShapeAndName(message.shape, message.name, looks::componentsIn(message.components));
}

void changeAwakeState(CGameScene& scene, const skill::awake::SAwakeStatus& message)
{
    CCharacter* character = scene.FindCharacterByID(message.roleid);
    // Unlike changeComponents, this ends before the script call when the character isn't found.
    if (!character)
        return;
    // Set before the script call, so that name colours are worked out from the new state.
    character->SetAwakeState(message.awakestate);
    CallScriptFunction("VARQ_UTILS.UpdateNameColour");
    // The two panels below deal with the player's own character, so other roles stop here.
    if (!isMainRole(message.roleid))
        return;
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
        bag->OnAwakeStateUpdate(message.awakestate);
    if (CAcupointLevelupDlg* training = CAcupointLevelupDlg::GetSingleton())
        training->OnAwakeStateUpdate(message.awakestate);
}

} // namespace

void handleLookMessages()
{
    // Each handler's second parameter tells which message it takes, so a new one needs only its
    // function and a place in this list.
    onMessages(changeStates, changeShape, changeColour, changeComponents, changeChiefDisciple, changeAwakeState);
}

} // namespace game
