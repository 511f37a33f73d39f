// Where the player is, and how everybody moves.

#include "app/frame/application.h"
#include "game/battle/battle.h"
#include "game/handling.h"
#include "game/npc/services/npc_dialog.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/map/positions.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/registration.h"
#include "protocol/move.h"
#include "protocol/npc.h"
#include "protocol/task.h"

namespace game {
namespace {

using namespace kestal::gsp;

void enterScene(CGameScene& scene, const move::SRoleEnterScene& message)
{
    GetGameApplication()->SetShowLoginBar(false);
    scene.ChangeMap(message.sceneid, pointOf(message.pos), message.scenename, message.entertype,
                    message.highlevel == 1);
}

// Other characters walk to the point. The player's own is instead drawn back to it, and not at all
// in battle or in the kite state.
void moveRole(CGameScene& scene, const move::SRoleMove& message)
{
    CCharacter* character = scene.FindCharacterByID(message.roleid);
    if (!character)
        return;
    if (!character->isMainCharacter())
        character->MoveTo(pointOf(message.destpos));
    else if (!isInBattle() && !character->IsSetCharacterState(eCharacterStateFirstKite))
        GetMainCharacter()->DrawBackByService(pointOf(message.destpos));
}

// An id that the scene doesn't hold is passed over, here and in placeRole.
void turnRole(CGameScene& scene, const move::SRoleTurn& message)
{
    if (CCharacter* character = scene.FindCharacterByID(message.roleid))
        character->SetDirection(static_cast<Lorivane::QZDIRECTION>(message.dir));
}

void placeRole(CGameScene& scene, const move::SSetRoleLocation& message)
{
    if (CCharacter* character = scene.FindCharacterByID(message.roleid))
        character->InitPosition(pointOf(message.pos), message.highlevel == 1);
}

void moveNpc(CGameScene& scene, const move::SNPCMoveTo& message)
{
    CNpc* npc = scene.FindNpcByID(message.npckey);
    // The speed is sent in thousandths: 150 becomes 0.15. The cast comes before the division,
    // which would otherwise give 0 for whole numbers below 1000. A speed of 0 or less keeps the
    // present one.
    if (npc && message.speed > 0)
        npc->setMoveSpeed(static_cast<float>(message.speed) / 1000);
    // A target equal to the default point means no walk, so a message can change the speed alone.
    // The speed is set before the walk begins.
    if (const Lorivane::CPOINT target = pointOf(message.destpos); npc && target != Lorivane::CPOINT())
        npc->MoveTo(target);
}

void setTeamOfRole(CGameScene& scene, const move::SSetRoleTeamInfo& message)
{
    scene.SetRoleTeamInfo(message.roleid, message.teamid, message.teamindex, message.teamstate);
}

// The hero stops, unless merely pacing, drops any errand and turns to the NPC before the dialog
// opens. In battle the visit is ignored.
void meetVisitedNpc(CMainCharacter& hero, const npc::SVisitNpc& message)
{
    if (isInBattle())
        return;
    if (hero.GetMoveState() != ePacingMove)
        hero.Halt();
    hero.GetMapWalker().ClearGoTo(false);
    // The dialog needs only the key and the lists of the message, so it opens even if the NPC
    // isn't in the scene.
    if (const CNpc* npc = sceneNpc(message.npckey))
        hero.TurnTo(npc);
    CNpcDialog::GetSingletonDialogAndShowIt()->ParseVistNpc(message.npckey, message.services, message.quests);
}

} // namespace

void handleWalkMessages()
{
    onMessages(enterScene, moveRole, turnRole, placeRole, moveNpc, setTeamOfRole, meetVisitedNpc);
    // These messages need a single call each, with hide true only for the value 1.
    onMessages([](CMainCharacter& hero, const move::SRelocateRolePos&) { hero.RelocateMainRolePos(); },
               [](CMainCharacter& hero, const move::SHideRole& message) { hero.HideRole(message.hide == 1); },
               [](CGameScene& scene, const task::SDreamlandStatus& message) { scene.SetDreamStatus(message.status); });
}

} // namespace game
