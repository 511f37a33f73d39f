// How the bits of a role's state show: mostly as marks over its head, in two rows.

#include "config/effect_path.h"
#include "config/texts.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/objects/npcs/pet.h"
#include "game/scene/scene.h"

#include <algorithm>

using namespace Lorivane;

namespace {

// forEachState visits bits 0 to 26 alone, so a state on a higher bit would never be added or
// removed.
constexpr int kStateBits = 27;
// The five lowest bits, 0x1 to 0x10. Of these 0x10 halts without having a mark in markOf.
constexpr int kStatesThatHalt = 0x1F;
constexpr int kLeaderEffect = 10165;
constexpr int kThunderEffect = 10064;
constexpr int kBonfireEffect = 10181;
constexpr float kBonfireReach = 320;
constexpr int kMansStall = 5063;
constexpr int kWomansStall = 5064;

// Calls `action` once for each set bit, the lowest first: 0x5 gives 0x1, then 0x4.
void forEachState(int bits, auto action)
{
    for (int bit = 0; bit < kStateBits; ++bit)
        if (bits >> bit & 1)
            action(static_cast<eCharacterState>(1 << bit));
}

} // namespace

// Ties one state bit to the effect that shows it and to the slot of m_marks that holds it. Several
// states may share a slot, which has room for one effect at a time.
struct CCharacter::StateMark {
    int state;
    Mark slot;
    int effect;
};

// Null for a state without a mark, such as 0x10 or 0x20. AddCharacterState and
// RemoveCharacterState then go on to the states that show in other ways.
const CCharacter::StateMark* CCharacter::markOf(eCharacterState state)
{
    // clang-format off
    static constexpr StateMark kMarks[] = {
        {0x1, kBattle, 10164},    {0x2, kWatch, 10169},     {0x4, kFirst, 10258},     {0x8, kSecond, 10259},
        {0x40, kOrnament, 5202},  {0x80, kOrnament, 5203},  {0x100, kOrnament, 5204}, {0x200, kOrnament, 5205},
        {0x400, kOrnament, 5206},
        {0x800, kFamily, 10168},  {0x1000, kFamily, 10166}, {0x2000, kFamily, 10167},
        {0x4000, kThird, 10267},  {0x8000, kThird, 10266},  {0x10000, kThird, 10265}, {0x20000, kThird, 10270},
        {0x40000, kThird, 10269}, {0x80000, kThird, 10268},
    };
    // clang-format on
    const StateMark* found = std::ranges::find(kMarks, int{state}, &StateMark::state);
    return found == std::end(kMarks) ? nullptr : found;
}

// Acts on the differences alone. From 0x5 to 0x6, it removes 0x1, adds 0x2 and leaves 0x4
// untouched. While the handlers run, m_data.characterstate still holds the old bits.
void CCharacter::UpdateCharacterState(int bits)
{
    // The old ones go first: a new one may take the place of one of them.
    const int before = m_data.characterstate;
    forEachState(before & ~bits, [this](eCharacterState state) { RemoveCharacterState(state); });
    forEachState(bits & ~before, [this](eCharacterState state) { AddCharacterState(state); });
    m_data.characterstate = bits;
}

void CCharacter::AddCharacterState(eCharacterState state)
{
    // The main character is left out: its own walk isn't stopped here.
    if ((state & kStatesThatHalt) != 0 && !isMainCharacter())
        StopMove();

    if (const StateMark* mark = markOf(state)) {
        showMark(*mark);
    } else if (state == eCharacterStateHidden) {
        FinishBaiTang();
        hideByState(true);
    } else if (state == eCharacterStateGameMaster) {
        m_isGameMaster = true;
        chooseBadge();
    } else if (state == eCharacterStateThunder) {
        BeginThunderState();
    }
}

void CCharacter::RemoveCharacterState(eCharacterState state)
{
    // Whatever the slot holds is detached, even if another state put it there. A removal that came
    // after an addition to the same slot would therefore wipe out the new mark.
    if (const StateMark* mark = markOf(state)) {
        detachEffect(m_marks[mark->slot]);
        // showMark took the leader's mark away for these two slots, so a leader gets it back here.
        // It has to be there before stackMarks looks at the rows.
        if ((mark->slot == kBattle || mark->slot == kWatch) && IsTeamLeader())
            showLeaderMark();
        stackMarks();
        UpdateTitleEffect();
    } else if (state == eCharacterStateHidden) {
        LeaveHJXY();
    } else if (state == eCharacterStateGameMaster) {
        m_isGameMaster = false;
        chooseBadge();
    } else if (state == eCharacterStateThunder) {
        EndThunderState();
    }
}

// In kFamily and kThird a new mark replaces the old one. In the other slots the mark that is
// already there stays, and the new one isn't attached.
void CCharacter::showMark(const StateMark& mark)
{
    EffectHandle& effect = m_marks[mark.slot];
    if (mark.slot == kFamily || mark.slot == kThird)
        detachEffect(effect);
    if (effect)
        return;

    // An ornament is attached by its path and loads in the background. It has no place in the
    // rows, so the marks needn't be stacked again.
    if (mark.slot == kOrnament) {
        const auto& paths = kestal::gsp::EffectPath::GetCEffectPathTableInstance();
        effect = attachEffect(paths.getRecorder(mark.effect).Patn, EffectLoadsInBackground);
    } else {
        effect = attachEffect(mark.effect, kOverHead);
        // The leader's mark gives way to battle and watch marks.
        if (mark.slot == kBattle || mark.slot == kWatch)
            detachEffect(m_marks[kLeader]);
        stackMarks();
    }
    UpdateTitleEffect();
}

/// The upper marks stand one over the other, and come down while the lower row is empty.
void CCharacter::stackMarks()
{
    // With a lower mark, kFirst and kThird stand at -kMarkHeight and -2 * kMarkHeight. Without one
    // they stand at 0 and -kMarkHeight. An empty slot leaves no gap, since `row` grows only for a
    // mark that is there.
    int row = hasLowerMark();
    for (const Mark upper : {kFirst, kSecond, kThird})
        if (m_marks[upper])
            moveEffect(m_marks[upper], {0, -kMarkHeight * row++});
}

// Does nothing when the mark is already up. It doesn't stack the marks, which is left to its
// callers.
void CCharacter::showLeaderMark()
{
    if (!m_marks[kLeader])
        m_marks[kLeader] = attachEffect(kLeaderEffect, kOverHead);
}

void CCharacter::UpdateTeamLeaderEffect()
{
    if (IsInBaiTangState())
        return;
    if (IsTeamLeader() && !IsSetCharacterState(eCharacterStateBattle) && !m_marks[kWatch])
        showLeaderMark();
    else
        detachEffect(m_marks[kLeader]);
    stackMarks();
    UpdateTitleEffect();
}

// Showing goes through UpdateTeamLeaderEffect, so the mark still stays away from one who is no
// leader, is in battle or watches.
void CCharacter::SetTeamLeaderEffectVisible(bool visible)
{
    if (!visible)
        detachEffect(m_marks[kLeader]);
    else if (!m_marks[kLeader])
        UpdateTeamLeaderEffect();
}

void CCharacter::BeginThunderState()
{
    ChangeSpriteModel(kThunderModel);
    Play3DEffect(VARQ_UTILS::GetEffectPath(kThunderEffect));
}

// The pet of this character, if the scene has one, hides and shows along with it for the same
// reason, HiddenBy::State.
void CCharacter::hideByState(bool hidden)
{
    setHidden(HiddenBy::State, hidden);
    if (CPet* pet = GetScene()->FindPetByMasterID(GetID()))
        pet->setHidden(HiddenBy::State, hidden);
}

void CCharacter::OnStartStall()
{
    m_data.actiondefault = false;
    ChangeSpriteModel(m_data.eSex == eSexFemale ? kWomansStall : kMansStall);
    SetDirection(QZDIR_BOTTOM);
}

// A quiet close leaves the stall's model, the scene's count and the direction as they are.
void CCharacter::OnCloseStall(bool quiet)
{
    if (quiet)
        return;
    ChangeSpriteModel(shownModel());
    GetScene()->AddNotTransparentManNum();
    SetDirection(QZDIR_BOTTOM);
}

// Can be called again and again as the distance changes: m_bonfire keeps a second effect from
// being attached. At exactly 320 the effect still stays.
void CCharacter::UpdateLongZhouGouHuoEffect(CPOINT bonfire)
{
    if (distanceTo(bonfire) > kBonfireReach)
        RemoveLongZhouGouHuoEffect();
    else if (!m_bonfire)
        m_bonfire = attachEffect(kBonfireEffect, kOverHead);
}
