/*
 * Answers questions about the objects in the crowd's tables without changing them. Lookups by id
 * go through FindSceneObjectByTypeID and the map's own search; those by base id, team place or
 * number walk a table in rising id order through firstIn. The pointers returned are borrowed: the
 * tables keep ownership, and a removal ends their validity.
 */
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/movie/actor.h"
#include "game/scene/objects/npcs/dropped_item.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/objects/npcs/pet.h"

namespace game {
namespace {

// Takes time in proportion to the table. Among several matches the lowest id wins. The cast is
// unchecked, so the table must hold nothing but Object.
template <class Object, class Test>
Object* firstIn(const SceneCrowd::Table& table, Test passes)
{
    for (const auto& [id, object] : table) {
        if (auto& candidate = static_cast<Object&>(*object); passes(candidate))
            return &candidate;
    }
    return nullptr;
}

} // namespace

// The typed finders below cast this result statically, relying on each table holding only its own
// kind. A type beyond the tables makes at() throw.
CSceneObject* SceneCrowd::FindSceneObjectByTypeID(enumSceneObjType type, int64_t id) const
{
    const Table& table = GetSceneObjects(type);
    const auto entry = table.find(id);
    return entry != table.end() ? entry->second.get() : nullptr;
}

CCharacter* SceneCrowd::FindCharacterByID(int64_t id) const
{
    return static_cast<CCharacter*>(FindSceneObjectByTypeID(eSceneCharacter, id));
}

CNpc* SceneCrowd::FindNpcByID(int64_t id) const
{
    return static_cast<CNpc*>(FindSceneObjectByTypeID(eSceneNpc, id));
}

CPet* SceneCrowd::FindPetByMasterID(int64_t id) const
{
    return static_cast<CPet*>(FindSceneObjectByTypeID(eScenePet, id));
}

CDroptItem* SceneCrowd::FindSceneItemByID(int64_t id) const
{
    return static_cast<CDroptItem*>(FindSceneObjectByTypeID(eSceneItem, id));
}

CMovieSceneNpc* SceneCrowd::FindMovieSceneNpcByID(int64_t id) const
{
    return static_cast<CMovieSceneNpc*>(FindSceneObjectByTypeID(eSceneMovie, id));
}

CNpc* SceneCrowd::FindNpcByBaseID(int baseId) const
{
    // Several NPCs can share a base id; this gives the one with the lowest id.
    return firstIn<CNpc>(m_tables[eSceneNpc], [=](const CNpc& npc) { return npc.GetNpcBaseID() == baseId; });
}

CCharacter* SceneCrowd::FindCharacterByTeamIDandIndex(int64_t teamId, int index) const
{
    // Zero stands for no team. Without this test, characters without a team would be taken for
    // members of one.
    if (teamId == 0)
        return nullptr;
    return firstIn<CCharacter>(m_tables[eSceneCharacter], [&](const CCharacter& character) {
        return character.GetTeamID() == teamId && character.GetTeamIndex() == index &&
               !m_displaced.contains(character.GetID());
    });
}

CSceneObject* SceneCrowd::FindSceneObjectBySprite(const Lorivane::ISelectableObj* sprite)
{
    // Starts from the sprite and searches no table, which is why it can be static. Kinds that come
    // after eSceneClientNpc in the enumeration are refused.
    CSceneObject* object = CSceneObject::owning(sprite);
    return object && object->GetSceneObjectType() <= eSceneClientNpc ? object : nullptr;
}

CNpc* SceneCrowd::GetSceneNPC(int number) const
{
    // The lambda counts its own calls: for number 3 it says no twice and yes at the third NPC.
    // Zero, a negative number or one past the end gives null. A number is good only until an NPC
    // with a lower id comes or goes.
    return firstIn<CNpc>(m_tables[eSceneNpc], [number, seen = 0](const CNpc&) mutable { return ++seen == number; });
}

CCharacter* SceneCrowd::GetSceneCharacter(int number) const
{
    return firstIn<CCharacter>(m_tables[eSceneCharacter],
                               [number, seen = 0](const CCharacter&) mutable { return ++seen == number; });
}

int SceneCrowd::GetNearByCharacterNum(Lorivane::CPOINT logicPoint, int radius) const
{
    // The radius itself is outside: at radius 192 a character 192 away is not counted. The main
    // character counts if in range, since it stands in the same table.
    return static_cast<int>(std::ranges::count_if(
        m_tables[eSceneCharacter], [&](const auto& entry) { return entry.second->distanceTo(logicPoint) < radius; }));
}

int SceneCrowd::GetDistanceFromMainCharacter(int64_t id, enumSceneObjType type) const
{
    const CSceneObject* object = FindSceneObjectByTypeID(type, id);
    // Answered before the main character is touched, which must exist once the object is found.
    if (!object)
        return std::numeric_limits<int>::max();
    return SceneMap::GetGridDistanceByPixel(object->GetLocation(), GetMainCharacter()->GetLocation());
}

} // namespace game
