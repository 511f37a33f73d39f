/*
 * Keeps the map's objects in one table per kind, keyed by id, and carries them from arrival to
 * removal. A record either updates the object already filed under its id or builds a new one,
 * which goes through AddSceneObject and is put under the current hiding rules there. Removal ends
 * in erase, which counts itself in m_removals so that a running forEach knows its iterator may be
 * stale. Team messages mark roles as displaced, and the finders then pass over those until a newer
 * record names them.
 */
#include "game/scene/crowd/crowd.h"

#include "app/script/calls.h"
#include "app/settings/game_config.h"
#include "game/scene/gathering/gathering_point.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/movie/actor.h"
#include "game/scene/objects/npcs/dropped_item.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/objects/npcs/pet.h"
#include "protocol/move_records.h"

namespace game {

SceneCrowd::SceneCrowd()
{
    // A positive setting starts with strangers shielded. Nobody stands on the map yet, so no rules
    // are applied here; AddSceneObject does that for each arrival.
    if (GetGameConfigManager() && GetGameConfigManager()->GetConfigValue(L"wanjia") > 0)
        m_shield = Shield::strangers;
}

CSceneObject& SceneCrowd::AddSceneObject(std::unique_ptr<CSceneObject> object)
{
    // Whatever held the id goes first, since try_emplace never overwrites. The main character
    // survives this call; a newcomer with its id is then dropped, and the reference returned is to
    // the main character.
    RemoveSceneObjectByID(object->GetSceneObjectType(), object->GetID());
    CSceneObject& added =
        *m_tables[object->GetSceneObjectType()].try_emplace(object->GetID(), std::move(object)).first->second;
    applyHidingRules(added);
    return added;
}

// Object must be the class that the table of this type holds under the id, as the cast is
// unchecked. A known object is returned even if it refuses the new record.
template <class Object, class Data>
Object* SceneCrowd::addOrUpdate(enumSceneObjType type, int64_t id, Data data)
{
    if (auto* known = static_cast<Object*>(FindSceneObjectByTypeID(type, id))) {
        known->SetAttribute(data);
        return known;
    }
    // Filled before it is filed: AddSceneObject takes the key from GetID, and a newcomer that
    // refuses its record is destroyed without ever entering the table.
    auto object = std::make_unique<Object>();
    return object->SetAttribute(data) ? &static_cast<Object&>(AddSceneObject(std::move(object))) : nullptr;
}

CCharacter* SceneCrowd::AddSceneCharacter(stCharacterData* data)
{
    if (!data)
        return nullptr;
    CCharacter* character = FindCharacterByID(data->dwID);
    if (!character) {
        auto newcomer = std::make_unique<CCharacter>();
        newcomer->SetID(data->dwID);
        character = &static_cast<CCharacter&>(AddSceneObject(std::move(newcomer)));
    }
    character->SetAttribute(data);
    m_displaced.erase(data->dwID);
    // AddSceneObject judged a newcomer before its team was known, so the rules are applied again
    // after SetAttribute. The pet copies some reasons from its master and may have arrived
    // earlier, so it follows.
    applyHidingRules(*character);
    if (CPet* pet = FindPetByMasterID(data->dwID))
        applyHidingRules(*pet);

    letNextFollow(data->teamID, data->teamindex);
    return character;
}

/// The server may tell of a member before it tells of the one in front.
void SceneCrowd::letNextFollow(int64_t teamId, int index) const
{
    if (CCharacter* next = FindCharacterByTeamIDandIndex(teamId, index + 1))
        next->SetTeamFollow();
}

void SceneCrowd::SetRoleTeamInfo(int64_t roleId, int64_t teamId, int index, int state)
{
    // Example: role 7 holds place 2 and role 9 is given it. Role 7 becomes displaced, so a search
    // for place 2 finds 9 although 7 still carries the old index. Erasing roleId comes second,
    // because a role told again of its own place has just been inserted itself.
    if (const CCharacter* before = FindCharacterByTeamIDandIndex(teamId, index))
        m_displaced.insert(before->GetID());
    m_displaced.erase(roleId);
    if (CCharacter* character = FindCharacterByID(roleId))
        character->SetTeamInfo(teamId, index, state);
    letNextFollow(teamId, index);
    // Only the strangers setting depends on who is in the team; the other two give the same answer
    // before and after.
    if (m_shield == Shield::strangers)
        applyHidingRules();
}

CNpc* SceneCrowd::AddSceneNpc(stNpcData* data)
{
    if (!data)
        return nullptr;
    // The shape is written into the caller's record before the object is built, so a boss that
    // arrives after SetFactionBossInfo looks right from the start. A negative shape means none is
    // set.
    if (data->NpcBaseID == m_bossBaseId && m_bossShape >= 0)
        data->ShapeID = m_bossShape;
    // The script called below may remove the NPC, so it is held weakly and asked for again at the
    // return.
    const base::Weak npc = addOrUpdate<CNpc>(eSceneNpc, data->NpcID, data);
    if (!npc)
        return nullptr;
    refreshQuestMark(*npc.get(), true);
    CallScriptFunction("LuaAddSenceNpc", data->NpcBaseID, static_cast<int32_t>(data->NpcID));
    return npc.get();
}

CNpc* SceneCrowd::AddSceneFossickNpc(stNpcData* data)
{
    if (!data)
        return nullptr;
    // The key may have been that of another kind of NPC.
    if (!dynamic_cast<CFossickNpc*>(FindNpcByID(data->NpcID)))
        RemoveSceneObjectByID(eSceneNpc, data->NpcID);
    // addOrUpdate casts without a check, hence the removal of any other kind above. A fossick
    // point already there stays and takes the new record.
    CNpc* point = addOrUpdate<CFossickNpc>(eSceneNpc, data->NpcID, data);
    if (point)
        refreshQuestMark(*point, true);
    return point;
}

CMovieSceneNpc& SceneCrowd::AddMovieSceneNpc(const stMovieSceneNpcData& data, Lorivane::CPOINT logicPoint)
{
    CMovieSceneNpc& actor = *addOrUpdate<CMovieSceneNpc>(eSceneMovie, data.id, data);
    actor.SetLogicLocation(logicPoint);
    return actor;
}

CPet* SceneCrowd::AddScenePet(const stMapPetData& data)
{
    // Left to deduction, Data would be the plain type and the record would be passed by value.
    return addOrUpdate<CPet, const stMapPetData&>(eScenePet, data.roleid, data);
}

CDroptItem* SceneCrowd::AddSceneDroptItem(const kestal::gsp::move::PickUpItem& item)
{
    CDroptItem* known = FindSceneItemByID(item.dropid);
    return known ? known : addOrUpdate<CDroptItem>(eSceneItem, item.dropid, item);
}

void SceneCrowd::erase(Table& table, Table::iterator entry)
{
    // Out of its table first: a dying object may look at the others.
    const auto taken = table.extract(entry);
    // forEach compares this count before and after each action; once it differs, the walk resumes
    // at the next higher id instead of using its iterator. The extracted object dies on return,
    // after the count has grown.
    ++m_removals;
}

void SceneCrowd::RemoveSceneObjectByID(enumSceneObjType type, int64_t id)
{
    Table& table = m_tables.at(type);
    if (const auto entry = table.find(id); entry != table.end() && !entry->second->isMainCharacter())
        erase(table, entry);
}

void SceneCrowd::RemoveSceneObject(enumSceneObjType type)
{
    // The main character outlasts this, as RemoveSceneObjectByID spares it. Removing from inside
    // the walk is allowed by forEach.
    forEach(type, [&](const CSceneObject& object) { RemoveSceneObjectByID(type, object.GetID()); });
    if (type == eSceneCharacter) {
        m_closedStalls = 0;
        m_displaced.clear();
    }
}

// Goes straight to erase, because RemoveSceneObjectByID refuses the main character.
void SceneCrowd::removeMainCharacter()
{
    Table& table = m_tables[eSceneCharacter];
    if (const auto hero = GetMainCharacter())
        erase(table, table.find(hero->GetID()));
}

void SceneCrowd::RemoveNpcByID(int64_t id)
{
    // A fading pick-up stays in the table, and can still be found, until runObjects sees that it
    // has faded out and removes it.
    if (CNpc* npc = FindNpcByID(id); npc && npc->GetNpcTypeID() == CNpc::kFadingPickUp)
        npc->SetFadeOut();
    else
        RemoveSceneObjectByID(eSceneNpc, id);
}

void SceneCrowd::runObjects(int now, int delta)
{
    forEach<CNpc>(eSceneNpc, [&](CNpc& npc) {
        npc.IsFadedOut() ? RemoveSceneObjectByID(eSceneNpc, npc.GetID()) : npc.Run(now, delta);
    });
    for (const enumSceneObjType type :
         {eSceneCharacter, eScenePet, eSceneMovie, eSceneFollowNpc, eScenePuppy, eSceneClientNpc})
        forEach(type, [&](CSceneObject& object) { object.Run(now, delta); });
}

void SceneCrowd::RemoveCharacterGouHuoEffect()
{
    forEach<CCharacter>(eSceneCharacter, [](CCharacter& character) { character.RemoveLongZhouGouHuoEffect(); });
}

void SceneCrowd::ReleaseAllSpriteNameTexture()
{
    forEachObject([](CSceneObject& object) { object.ReleaseNameTexture(); });
}

void SceneCrowd::ReloadAllSpriteNameTexture()
{
    forEachObject([](CSceneObject& object) { object.ReloadNameTexture(); });
}

void SceneCrowd::RefreshAllSpriteNameTexture()
{
    forEachObject([](CSceneObject& object) { object.UpdatNameTexture(true); });
}

} // namespace game
