// The wedding: bride and groom each go through the steps of one table by themselves.

#include "config/rules/scene.h"
#include "engine/world/iworld.h"
#include "game/scene/map/coordinates.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/objects/surroundings.h"
#include "game/scene/scene.h"

using namespace Lorivane;

void CCharacter::DealBaiTangState(int step)
{
    // SetAttribute passes the current step again with each new record, and returning here keeps
    // the countdown and the action from starting over.
    if (step == m_ceremonyStep)
        return;
    IWorld* world = surroundings::world();
    const auto row = rules::sceneAnimationStep(step);
    // A step past the end of the table ends the wedding, whether the countdown or the server led
    // to it.
    if (row.id == XMLCONFIG::kNoId) {
        // A procession keeps the camera.
        const bool isParading = sceneNpcOfBase(CNpc::kProcessions[0]) || sceneNpcOfBase(CNpc::kProcessions[1]);
        if (isMainCharacter() && GetSprite() && !isParading)
            world->AttachCameraTo(GetSprite());
        FinishBaiTang();
        SetTeamLeaderEffectVisible(true);
        return;
    }

    m_ceremonyStep = step;
    m_ceremonyCountdown = row.interval;
    const bool isGroom = m_data.eSex == eSexMale;
    const CPOINT cell = isGroom ? CPOINT(row.x1, row.y1) : CPOINT(row.x2, row.y2);
    // The table gives cells, while the role's position is a logic point, so the cell is converted
    // before it is stored.
    m_data.ptPos = game::cornerOfCell(cell.x, cell.y);
    m_data.dir = isGroom ? row.direction1 : row.direction2;

    ChangeSpriteModel(isGroom ? row.shape1 : row.shape2);
    if (ISprite* sprite = GetSprite())
        sprite->PlayAction(isGroom ? row.action1 : row.action2);
    if (CNpc* speaker = isGroom ? sceneNpcOfBase(row.NPCid) : nullptr)
        speaker->AddClientTalk(row.content);
    SetLogicLocation(m_data.ptPos);
    if (isGroom && world && !row.effect.empty())
        world->PlayEffect(row.effect, QZEL_TOP, GetLocation().x, GetLocation().y, 1, true);
    SetDirection(static_cast<QZDIRECTION>(m_data.dir));
    SetTeamLeaderEffectVisible(false);
}

/// A step without a duration holds until the server names the next.
void CCharacter::runCeremony(int delta)
{
    // With 100 left and a delta of 40 it goes 60, 20, -20 and then takes the next step; the 20 too
    // many are dropped, as the new row sets its own interval. An interval of 0 fails the first
    // test and never runs out.
    if (m_ceremonyCountdown > 0 && (m_ceremonyCountdown -= delta) <= 0)
        DealBaiTangState(m_ceremonyStep + 1);
}

void CCharacter::FinishBaiTang()
{
    // SetAttribute comes here with every record outside a wedding, so the model is left alone
    // then.
    if (!IsInBaiTangState())
        return;
    m_ceremonyStep = m_ceremonyCountdown = 0;
    ChangeSpriteModel(m_data.shape);
    ResetSpriteComponent();
    UpdateTeamLeaderEffect();
}
