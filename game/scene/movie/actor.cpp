/*
 * Gives the actors of a cut-scene their figure, their jumps and the effects of their attacks.
 * SetAttribute builds the figure once, and later calls only renew the data and the name. A jump
 * goes through leap, which sets the speed and hangs on a trail; StopMove brings back the normal
 * move mask and takes the trail off.
 */
#include "game/scene/movie/actor.h"

#include "config/role.h"
#include "config/rules/looks.h"
#include "game/scene/hero/main_character.h"

namespace {

constexpr LabelColours kDoublesColours{0xFF00FF42, 0xFF011620};
constexpr float kJumpMs = 1500;
constexpr float kJumpActionSpeed = 0.75f;
constexpr wchar_t kJumpTrail[] = L"3d/effect/other/fxo0002_qinggongguiji01";

} // namespace

bool CMovieSceneNpc::SetAttribute(const stMovieSceneNpcData& data)
{
    // Compared before m_data is overwritten, as afterwards the names would always be equal.
    const bool isRenamed = data.name != m_data.name;
    m_data = data;
    SetID(data.id);
    UpdatNameTexture(isRenamed);
    if (GetSprite())
        return false;

    NewSpriteModel(data.shape, false);
    if (data.id == stMovieSceneNpcData::kPlayer) {
        m_nameColours = kDoublesColours;
        UpdateSpriteComponent(GetMainCharacter()->components());
    }
    SetDirection(static_cast<Lorivane::QZDIRECTION>(data.direction));
    return true;
}

void CMovieSceneNpc::leap(enumActionType action, CPOINT target)
{
    PlayAction(action, kJumpActionSpeed);
    // On the spot it would keep the speed 0, and never land.
    const float way = distanceTo(target);
    if (way == 0)
        return;
    SetMoveMask(eMoveMaskNull);
    // A fixed time means a speed that grows with the way: 300 units give 0.2, and 600 give 0.4.
    setMoveSpeed(way / kJumpMs);
    slideTo(target);
    // A second jump before StopMove keeps the trail that already hangs there.
    if (!m_trail)
        m_trail = SetDurativeEffect(kJumpTrail, 0, 0, L"HS_mounts", true);
}

void CMovieSceneNpc::UpdateAction(Lorivane::QZUSA_TYPE notice)
{
    CSceneObject::UpdateAction(notice);
    // An inflexion is also reported between the legs of a path; only when no path is left does the
    // actor stand.
    if (notice == Lorivane::QZUSAT_MOVEINFLEXION && !hasPath())
        PlayAction(eActionStand);
}

void CMovieSceneNpc::StopMove()
{
    if (IsMoving())
        CSceneObject::StopMove();
    // Done even for an actor that isn't moving, so the mask and trail of a jump never outlast this
    // call.
    SetMoveMask(eMoveMaskNormal);
    detachEffect(m_trail);
}

bool CMovieSceneNpc::PlayAction(enumActionType action, float speed)
{
    CSceneObject::PlayAction(action, speed);
    if (action == eActionAttack || action == eActionMagic1)
        playWeaponEffect(action == eActionMagic1);
    return true;
}

void CMovieSceneNpc::playWeaponEffect(bool isMagic)
{
    // Only a player's model holds a weapon.
    const auto& role = kestal::gsp::role::GetCreateRoleConfigTableInstance().getRecorder(rules::roleShapeOf(m_modelId));
    // The first slot with a real weapon decides; with none in either, no effect plays.
    if (IsWeaponType(role.weapon1))
        Play3DEffect(isMagic ? role.weapon1magic : role.weapon1attack);
    else if (IsWeaponType(role.weapon2))
        Play3DEffect(isMagic ? role.weapon2magic : role.weapon2attack);
}
