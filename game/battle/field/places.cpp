// Where battlers stand, and the formations that tell it.

#include "config/texts.h"
#include "engine/core/engine.h"
#include "game/battle/field/field.h"
#include "game/battle/field/world_effects.h"
#include "game/scene/objects/surroundings.h"

using Lorivane::CPOINT;

namespace {

// Spots count from the corner of the view: with its left edge at 800, an x of 120 lies at 920 in
// the world.
CPOINT inView(rules::Spot spot)
{
    const Lorivane::CRECT view = surroundings::viewport();
    return {view.left + spot.x, view.top + spot.y};
}

CPOINT listedSpot(const rules::BattleLayout& layout, const std::vector<std::wstring>& spots, int64_t place)
{
    // The place counts from 0, and one outside the list, negative ones included, gives kNoPlace.
    return place >= 0 && place < std::ssize(spots) ? inView(layout.scaled(spots[place])) : BattleField::kNoPlace;
}

} // namespace

const rules::BattleLayout& BattleField::layout() const
{
    // Worked out on first use and then kept; clearField drops it, so a changed screen size counts
    // only after that.
    if (!m_layout)
        m_layout =
            rules::battleLayoutFor(Lorivane::GetEngine()->GetScreenWidth(), Lorivane::GetEngine()->GetScreenHeight());
    return *m_layout;
}

CPOINT BattleField::GetBattleLocation(int index, bool useGiven, int formation) const
{
    // Without useGiven the argument is overwritten by the formation of the battler's side, or by 0
    // for an index on neither side.
    if (!useGiven)
        formation = battle_index::isFriendly(index) ? m_friendFormation.id : IsEnemy(index) ? m_enemyFormation.id : 0;
    const auto& row = kestal::gsp::battle::GetCFormationbaseConfigTableInstance().getRecorder(formation);
    // Both the index and the entries of the row count from 1. Index 3 reads item 2; if that holds
    // 7, the battler stands on spot 6 of the list. An entry of 0 becomes -1 and so gives kNoPlace.
    return listedSpot(layout(), layout().row->positionsByresolution, XMLCONFIG::itemOr(row.formation, index - 1) - 1);
}

CPOINT BattleField::GetWatcherLocation(int index) const
{
    return listedSpot(layout(), layout().row->positionsBywatch, index - battle_index::kFirstWatcher);
}

CPOINT BattleField::GetSkillStagePosition(bool ownSide) const
{
    return inView(layout().scaled(ownSide ? layout().row->positionsByme : layout().row->positionsBytarget));
}

CPOINT BattleField::GetBattleCenter()
{
    return surroundings::viewport().Center();
}

void BattleField::setFormations(Formation friends, Formation enemies)
{
    m_friendFormation = friends;
    m_enemyFormation = enemies;
}

bool BattleField::IsFriendFormationForbear() const
{
    return rules::isFormationRestrained(m_friendFormation.id, m_enemyFormation.id);
}

// Asks the same question as for the friends with the sides exchanged; the formation in question
// goes first.
bool BattleField::IsEnemyFormationForbear() const
{
    return rules::isFormationRestrained(m_enemyFormation.id, m_friendFormation.id);
}

void BattleField::SetFormationEffect()
{
    // Without this, each further call would lay another set of effects over the last.
    RemoveFormationEffect();
    // The place is looked up in formation 0, not in the side's own, so the effects lie on the same
    // spot whichever formation is used.
    const auto layUnder = [this](int leader, Formation formation) {
        for (const int effect : rules::formationEffects(formation.id, formation.level))
            m_formationEffects.push_back(battle_ground::lay(VARQ_UTILS::GetEffectPath(effect),
                                                            Lorivane::QZEL_BATTLE_LOW,
                                                            GetBattleLocation(leader, true, 0), true));
    };
    layUnder(1, m_friendFormation);
    // The enemies' leader is the mirror image of index 1.
    layUnder(battle_index::mirrored(1), m_enemyFormation);
}

void BattleField::RemoveFormationEffect()
{
    for (Lorivane::EffectHandle& effect : m_formationEffects)
        battle_ground::remove(effect);
    m_formationEffects.clear();
}

bool BattleField::CanUseYuFengZhen() const
{
    constexpr int kCharactersPlaces[] = {1, 2, 3, 4, 5, 11, 12, 13, 14};
    // One empty place among the nine is enough; with all of them taken the answer is no. Battle
    // types that end in 1 count as PVP and are ruled out before anybody is looked up.
    return !IsInPVPBattle() &&
           std::ranges::any_of(kCharactersPlaces, [this](int index) { return !FindBattlerByID(index); });
}
