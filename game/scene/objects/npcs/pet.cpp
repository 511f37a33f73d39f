/*
 * Keeps a pet near its master and gives it small doings of its own while it is idle. SetAttribute
 * takes the server's data, makes or changes the sprite and sets the pet down; from then on Run
 * decides on each frame whether to bring it back, let it follow or let it pick an idle doing.
 * RunFollow, RunRandom, UpdateAction and StopMove share m_state, which keeps a stroll from being
 * broken off by following. The master is looked up by id each time and may be missing, so each use
 * tests for null.
 */
#include "game/scene/objects/npcs/pet.h"

#include "base/random.h"
#include "config/pet.h"
#include "config/rules/looks.h"
#include "config/rules/pets.h"
#include "config/texts.h"
#include "engine/base/milliseconds.h"
#include "game/battle/battle.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/npcs/habits.h"
#include "game/scene/objects/surroundings.h"
#include "game/scene/scene.h"

using namespace Lorivane;

namespace {

// Distances from the master, in logic units and in cells.
constexpr float kLostAt = 400;
// Following starts beyond 96 and ends within 48. In between, say at 70, nothing changes, so the
// pet doesn't start and stop on a single border.
constexpr float kCatchUpBeyond = 96;
constexpr float kRestWithin = 48;
constexpr int kPlaceCells = 4;
constexpr int kWanderCells = 5;

constexpr float kWanderSpeed = 0.1f;
constexpr int kIdleDecisionPause = 1500;
// Id of the text that stands for the master's name in a remark.
constexpr int kMasterPlaceholder = 1144;

const kestal::gsp::pet::CPetAttr& speciesOf(const stMapPetData& pet)
{
    // An unknown kind is recognised by the row's id being kNoId.
    return kestal::gsp::pet::GetCPetAttrTableInstance().getRecorder(pet.showpetid);
}

std::wstring withMastersName(std::wstring line, const std::wstring& name)
{
    const std::wstring& placeholder = VARQ_UTILS::GETSTRING(kMasterPlaceholder);
    // An empty placeholder would be found at each position and the loop would never end. Stepping
    // past the inserted name keeps a name that contains the placeholder from being replaced again.
    if (!placeholder.empty())
        for (size_t at = 0; (at = line.find(placeholder, at)) != std::wstring::npos; at += name.size())
            line.replace(at, placeholder.size(), name);
    return line;
}

} // namespace

CPet::CPet() : CComponentsObject(eScenePet), m_idleSince(GetMilliSeconds()) {}

CSceneObject* CPet::master() const
{
    return sceneCharacter(m_data.roleid);
}

bool CPet::SetAttribute(const stMapPetData& data)
{
    // Must be compared before m_data is overwritten.
    const bool isRenamed = data.showpetname != m_data.showpetname;
    m_data = data;
    SetID(data.roleid);
    const rules::PetNameColours colours = rules::petNameColours(data.showpetcolour);
    m_nameColours = {rules::tintOf(colours.name), rules::tintOf(colours.shadow)};
    m_hoverColours = {rules::tintOf(colours.hover), rules::tintOf(colours.hoverShadow)};
    UpdatNameTexture(isRenamed);
    m_remarks = remarksOf(data.showpetid);

    CSceneObject* owner = master();
    const auto& species = speciesOf(data);
    // The data, the name and the remarks have been taken over by now, even when this returns
    // false.
    if (!owner || (!GetSprite() && species.id == XMLCONFIG::kNoId))
        return false;
    if (GetSprite()) {
        ChangeSpriteModel(species.modelid);
    } else {
        NewSpriteModel(species.modelid, owner->IsInHighLevel());
        // Comes after the sprite is made, because makeSprite sets kWalkSpeed.
        setMoveSpeed(kWanderSpeed);
    }
    SetArea1Color(species.area1colour);
    SetArea2Color(species.area2colour);
    SetPetColor(data.tint);
    placeBeside(*owner);
    // Gives 1, 3, 5 or 7.
    SetDirection(static_cast<QZDIRECTION>(1 + 2 * base::randomBelow(4)));
    SetFootprint(data.footprint);
    return true;
}

int CPet::GetUseLevel() const
{
    return speciesOf(m_data).uselevel;
}

int CPet::GetTaskLevel() const
{
    return speciesOf(m_data).takelevel;
}

void CPet::SetFootprint(int footprint)
{
    // UpdateFootprintEffect reads this, so it is stored before the old footprint ends and the new
    // one is shown.
    m_data.footprint = footprint;
    endFootprint(m_footprint);
    UpdateFootprintEffect();
}

void CPet::placeBeside(CSceneObject& master)
{
    // The level comes first, since the checks below are made for the pet's own level.
    SetInHighLevel(master.IsInHighLevel());
    const CPOINT home = master.GetLogicLocation();
    const CPOINT beside = CGameScene::GetNearByPos(&master, kPlaceCells);
    const bool isFree =
        !surroundings::isBlocked(beside, levelMask()) && surroundings::isSameArea(beside, home, IsInHighLevel());
    // If the spot is blocked or in another area, the pet stands right where its master is.
    SetLogicLocation(isFree ? beside : home);
}

void CPet::Run(int now, int delta)
{
    // Runs on to just below zero and then rests, for instance from 10 to -6 with a delta of 16;
    // RunRandom wants a negative value.
    if (m_remarkCountdown >= 0)
        m_remarkCountdown -= delta;
    CSceneObject* owner = master();
    if (!owner)
        return;

    // During the master's jump the pet is neither brought back nor told to follow.
    if (!owner->IsJumping()) {
        const CPOINT home = owner->GetLogicLocation();
        if (distanceTo(home) >= kLostAt || IsInHighLevel() != owner->IsInHighLevel() ||
            !surroundings::isSameArea(GetLogicLocation(), home, IsInHighLevel())) {
            placeBeside(*owner);
            m_idleSince = GetMilliSeconds();
            m_state = State::Idle;
        }
        // While the master stands still a stroll is left alone; RunFollow would stop it within 48
        // units.
        if (m_state != State::Wandering || owner->IsMoving())
            RunFollow(false);
    }
    if (m_state == State::Idle && elapsedBetween(m_idleSince, GetMilliSeconds()) > kIdleDecisionPause)
        RunRandom();
    CSceneObject::Run(now, delta);
}

void CPet::RunFollow(bool force)
{
    const CSceneObject* owner = master();
    if (!owner)
        return;
    const CPOINT home = owner->GetLogicLocation();
    const float gap = distanceTo(home);
    // Without `force` a walking pet keeps its path instead of seeking a new one on each frame.
    if (gap > kCatchUpBeyond && (force || !IsMoving())) {
        m_state = State::Following;
        setMoveSpeed(kWalkSpeed);
        MoveTo(home);
    } else if (gap < kRestWithin && IsMoving()) {
        m_state = State::Idle;
        // CPet::StopMove does nothing while the master is moving, so the pet then walks its path
        // to the end.
        StopMove();
    }
}

void CPet::RunRandom()
{
    m_state = State::Idle;
    m_idleSince = GetMilliSeconds();
    // Each decision leads to a stroll in 1 of 6 cases and to a remark in 5/6 * 1/10 = 1/12 at
    // most; otherwise the pet waits another pause.
    if (base::randomBelow(6) == 0) {
        if (CSceneObject* owner = master())
            wanderAround(*owner);
    } else if (base::randomBelow(10) == 0 && m_remarkCountdown < 0 && !isInBattle()) {
        RandomTalk();
    }
}

void CPet::wanderAround(CSceneObject& master)
{
    const CPOINT goal = CGameScene::GetNearByPos(&master, kWanderCells);
    if (surroundings::isBlocked(goal, levelMask()) ||
        !surroundings::isSameArea(goal, GetLogicLocation(), IsInHighLevel()))
        return;
    setMoveSpeed(kWanderSpeed);
    MoveTo(goal);
    // Only with a path will a notice of arrival end the stroll. Without one, the state would keep
    // the pet from following while its master stands.
    if (hasPath())
        m_state = State::Wandering;
}

void CPet::RandomTalk()
{
    const CSceneObject* owner = master();
    if (const std::wstring* remark = owner ? randomRemark(m_remarks) : nullptr) {
        AddClientTalk(withMastersName(*remark, owner->GetName()));
        // Restarted only after a remark, so an empty draw leaves the pet free to try at its next
        // decision.
        m_remarkCountdown = kRemarkPause;
    }
}

void CPet::UpdateAction(QZUSA_TYPE notice)
{
    // The base class goes first and, at the end of the path, calls StopMove, which does nothing if
    // the master is still walking.
    CSceneObject::UpdateAction(notice);
    if (notice != QZUSAT_MOVEINFLEXION || hasPath())
        return;
    m_state = State::Idle;
    // Forced, as the sprite may still count as moving and RunFollow would then wait.
    if (const CSceneObject* owner = master(); owner && owner->IsMoving())
        RunFollow(true);
}

void CPet::StopMove()
{
    // A pet at rest is left alone too, or the base class would cut its current action short with
    // eActionStand.
    if (const CSceneObject* owner = master(); !IsMoving() || (owner && owner->IsMoving()))
        return;
    CSceneObject::StopMove();
    m_state = State::Idle;
}
