/*
 * Decides which objects are hidden and why. The setters change one piece of state and then run
 * applyHidingRules over every table, while AddSceneObject runs the same rules for a newcomer. Each
 * reason is set or cleared separately, so lifting one does not reveal an object that another still
 * hides.
 */
#include "game/role/role.h"
#include "game/scene/crowd/crowd.h"
#include "game/scene/hero/main_character.h"
#include "game/social/team/team.h"

namespace game {

void SceneCrowd::applyHidingRules(CSceneObject& object) const
{
    // A pet has its master's id, and hides with them.
    const bool isPet = object.IsSceneObjectType(eScenePet);
    const bool isPlayers = isPet || object.IsSceneObjectType(eSceneCharacter);
    object.setHidden(HiddenBy::CutScene, m_hiddenForCutScene && !object.IsSceneObjectType(eSceneMovie));
    object.setHidden(HiddenBy::Story, m_hiddenForStory && isPlayers && !isMainRole(object.GetID()));
    object.setHidden(HiddenBy::Shield, isPlayers && isShielded(object.GetID()));
    // These two reasons are kept on the master and copied to the pet. While the master is not on
    // the map, the pet keeps what it had.
    if (const CCharacter* master = isPet ? FindCharacterByID(object.GetID()) : nullptr)
        for (const HiddenBy reason : {HiddenBy::State, HiddenBy::MapRule})
            object.setHidden(reason, master->isHiddenBy(reason));
}

void SceneCrowd::applyHidingRules()
{
    forEachObject([this](CSceneObject& object) { applyHidingRules(object); });
}

bool SceneCrowd::isShielded(int64_t roleId) const
{
    const auto hero = GetMainCharacter();
    // With the shield off the hero is not dereferenced, so objects can be judged before there is
    // one. The hero's own pet passes too, as it has the same id.
    if (m_shield == Shield::off || hero->GetID() == roleId)
        return false;
    const CCharacter* other = FindCharacterByID(roleId);
    // Either source is enough. Team id zero is left out, or two players without a team would count
    // as mates.
    const bool isTeamMate =
        teamMember(roleId) || (other && hero->GetTeamID() != 0 && other->GetTeamID() == hero->GetTeamID());
    // Under strangers, role 100 stays in view and role 101 is hidden unless in the team.
    return m_shield == Shield::everybody || (!isTeamMate && roleId > kLastStaffId);
}

void SceneCrowd::HideOrShowAllSprite(bool show)
{
    m_hiddenForCutScene = !show;
    applyHidingRules();
}

void SceneCrowd::HideOrShowAllCharExceptMainChar(bool show)
{
    m_hiddenForStory = !show;
    applyHidingRules();
}

void SceneCrowd::SetShieldCharacter(bool on)
{
    // Everybody counts as on, so asking for on again does not weaken it to strangers.
    if (on == IsShieldCharacter())
        return;
    m_shield = on ? Shield::strangers : Shield::off;
    applyHidingRules();
}

void SceneCrowd::SetSwitchShieldCharacter()
{
    // From strangers this goes to off; everybody is reached only from off.
    m_shield = IsShieldCharacter() ? Shield::off : Shield::everybody;
    applyHidingRules();
}

} // namespace game
