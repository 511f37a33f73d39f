/*
 * Keeps a character's record from the server and what shows of it in step. A whole record or a
 * single setter changes m_data first and then refreshes the parts that depend on it. Each frame,
 * Run moves on the ceremony, the jump and the following before the base class. Notices from the
 * sprite come to UpdateAction, which lands a jump, takes off or renews the following. MoveTo and
 * StopMove hold back while the character is in the air.
 */
#include "game/scene/objects/characters/character.h"

#include "game/role/data/role_data.h"
#include "game/scene/game_scene.h"
#include "game/scene/scene.h"

using namespace Lorivane;

CCharacter::CCharacter() : CComponentsObject(eSceneCharacter)
{
    m_nameColours = {0xFF00FF42, 0xFF011620};
    m_hoverColours = {0xFF36BAFF, 0xFF020012};
}

void CCharacter::SetAttribute(const stCharacterData* data)
{
    if (!data)
        return;
    // A copy, because the pointer may lead into m_data itself, as GetData() hands it out, and
    // m_data is overwritten next.
    const stCharacterData fresh = *data;
    const stCharacterData before = std::exchange(m_data, fresh);
    // These show already; their setters compare them with the fresh ones.
    m_data.characterstate = before.characterstate;
    // With 3 before and 5 in the record, m_data stays at 3 until SetFootprint(5) below sees the
    // difference and ends the old effect.
    m_data.footprint = before.footprint;
    m_data.TitleID = before.TitleID;
    m_data.strTitle = before.strTitle;
    // The player's own, which no such record holds.
    m_data.gongde = before.gongde;
    m_data.honour = before.honour;
    // The last digit of the shape decides, not the record's own field: 1 to 5 is male, 6 to 9 and
    // 0 female, so 1203 is male and 1207 female.
    m_data.eSex = fresh.shape % 10 >= 1 && fresh.shape % 10 <= 5 ? eSexMale : eSexFemale;
    SetID(fresh.dwID);
    UpdatNameTexture(fresh.strName != before.strName);

    // Settled before the model, since a ceremony under way picks the model itself and the block
    // below must leave it.
    if (fresh.baitangstate != 0)
        DealBaiTangState(fresh.baitangstate);
    else
        FinishBaiTang();
    if (!IsInBaiTangState()) {
        SetInHighLevel(fresh.bhighlevel);
        ChangeSpriteModel(shownModel());
    }
    if (!isMainCharacter()) {
        SetLogicLocation(m_data.ptPos);
        SetDirection(static_cast<QZDIRECTION>(m_data.dir));
    }

    const bool isUnderWay = fresh.ptTargetPos != fresh.ptPos && fresh.ptTargetPos != game::kNowhere;
    // True also when the member in front can't be found; the character then waits for it and
    // doesn't walk to its own target.
    if (findFollowed())
        RunTeamFollow(true);
    else if (isUnderWay && !isMainCharacter())
        MoveTo(fresh.ptTargetPos);

    UpdateCharacterState(fresh.characterstate);
    UpdateTeamLeaderEffect();
    SetTitle(fresh.TitleID, fresh.strTitle);
    SetFootprint(fresh.footprint);
    UpdateAwakeEffect();
}

void CCharacter::SetName(const std::wstring& name)
{
    m_data.strName = name;
    UpdatNameTexture(true);
}

void CCharacter::SetShapeID(int shape)
{
    m_data.shape = shape;
    // During the wedding the shape is only stored, and FinishBaiTang shows it afterwards.
    if (!IsInBaiTangState())
        ChangeSpriteModel(shape);
}

void CCharacter::SetCamp(int camp)
{
    m_data.camp = camp;
    UpdateAwakeEffect();
}

void CCharacter::SetAwakeState(int state)
{
    m_data.awakestate = state;
    UpdateAwakeEffect();
}

void CCharacter::SetFootprint(int footprint)
{
    if (std::exchange(m_data.footprint, footprint) != footprint) {
        endFootprint(m_footprint);
        if (isMainCharacter())
            GetMainRoleDataManager()->SetFootprint(footprint);
    }
    UpdateFootprintEffect();
}

void CCharacter::SetInHighLevel(bool highLevel)
{
    m_data.bhighlevel = highLevel;
    CSceneObject::SetInHighLevel(highLevel);
}

bool CCharacter::IsInChallengeArea() const
{
    return GetScene()->IsInChallengeArea(GetLogicLocation());
}

void CCharacter::ChangeSpriteModel(int modelId)
{
    // Only a sprite that appears where there was none needs the rest; one that merely changes its
    // model returns early.
    const bool wasSeen = GetSprite();
    CComponentsObject::ChangeSpriteModel(modelId);
    SetDefaultAction(eActionStand);
    if (wasSeen || !GetSprite())
        return;
    // Its own shape may have no model: then all this had nothing to show on.
    SetDirection(static_cast<QZDIRECTION>(m_data.dir));
    // The stored bits are emptied first, so that each bit that is set counts as a change and is
    // shown on the new sprite.
    UpdateCharacterState(std::exchange(m_data.characterstate, 0));
    UpdateTeamLeaderEffect();
    UpdateFootprintEffect();
}

void CCharacter::Run(int now, int delta)
{
    // Ceremony and jump go first, because RunTeamFollow does nothing while either is under way.
    runCeremony(delta);
    runJump(delta);
    RunTeamFollow(false);
    if (!IsInBaiTangState())
        StandRandomAction(now, delta);
    CSceneObject::Run(now, delta);
}

void CCharacter::UpdateAction(QZUSA_TYPE notice)
{
    // A jump on the spot reaches no waypoint.
    if (notice == QZUSAT_PLAYACTIONFINISH && IsJumping() && m_jump && m_jump->from == m_jump->to)
        StopJump();
    CSceneObject::UpdateAction(notice);
    if (notice != QZUSAT_MOVEINFLEXION)
        return;

    // While there is path left, or no jump is planned, a follower just aims anew. Otherwise the
    // way has ended: in the air that is the landing, on foot the place to take off.
    if (hasPath() || (!m_inAir && !m_jump))
        RunTeamFollow(true);
    else if (m_inAir)
        StopJump();
    else
        takeOffOrWalkOn();
}

bool CCharacter::MoveTo(CPOINT target)
{
    m_data.ptTargetPos = target;
    // JumpTo has stored the landing point as the target; a call in the air replaces it, and
    // ClearJump walks there after the landing.
    return m_inAir || CSceneObject::MoveTo(target);
}

void CCharacter::StopMove()
{
    if (!m_inAir && IsMoving() && !(m_followed && m_followed->IsMoving()))
        CSceneObject::StopMove();
}
