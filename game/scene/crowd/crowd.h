#pragma once

#include "base/survive.h"
#include "game/scene/objects/scene_object.h"

#include <array>
#include <map>
#include <memory>
#include <set>

class CCharacter;
class CDroptItem;
class CMovieSceneNpc;
class CNpc;
class CPet;
struct stCharacterData;
struct stMapPetData;
struct stMovieSceneNpcData;
struct stNpcData;
namespace kestal::gsp::move {
struct PickUpItem;
}

namespace game {

/// Owns all that stands on the map. A finder answers null for what is not there. A part of `CGameScene`.
class SceneCrowd {
public:
    using Table = std::map<int64_t, std::unique_ptr<CSceneObject>>;

    /// Roles up to this one are the game's own people: never hidden, and not to be tapped.
    static constexpr int64_t kLastStaffId = 100;

    // Coming: crowd.cpp. One that is known already takes the new record. Null for one that cannot be shown.
    CCharacter* AddSceneCharacter(stCharacterData* data);
    CNpc* AddSceneNpc(stNpcData* data);
    CNpc* AddSceneFossickNpc(stNpcData* data);
    CMovieSceneNpc& AddMovieSceneNpc(const stMovieSceneNpcData& data, Lorivane::CPOINT logicPoint);
    CPet* AddScenePet(const stMapPetData& data);
    /// A known one stays as it is.
    CDroptItem* AddSceneDroptItem(const kestal::gsp::move::PickUpItem& item);
    /// Of any kind, under its id.
    CSceneObject& AddSceneObject(std::unique_ptr<CSceneObject> object);

    // Going. None of these removes the main character.
    void RemoveSceneObjectByID(enumSceneObjType type, int64_t id);
    void RemoveSceneObject(enumSceneObjType type);
    void RemoveCharacterByID(int64_t id) { RemoveSceneObjectByID(eSceneCharacter, id); }
    /// Some kinds of NPC fade out first.
    void RemoveNpcByID(int64_t id);
    void RemovePetByMasterID(int64_t id) { RemoveSceneObjectByID(eScenePet, id); }
    void DelMovieSceneNpc(int64_t id) { RemoveSceneObjectByID(eSceneMovie, id); }
    void DelAllMovieSceneNpc() { RemoveSceneObject(eSceneMovie); }

    // Finding: finders.cpp.
    const Table& GetSceneObjects(enumSceneObjType type) const { return m_tables.at(type); }
    CSceneObject* FindSceneObjectByTypeID(enumSceneObjType type, int64_t id) const;
    CCharacter* FindCharacterByID(int64_t id) const;
    CNpc* FindNpcByID(int64_t id) const;
    CPet* FindPetByMasterID(int64_t id) const;
    CDroptItem* FindSceneItemByID(int64_t id) const;
    CMovieSceneNpc* FindMovieSceneNpcByID(int64_t id) const;
    CNpc* FindNpcByBaseID(int baseId) const;
    /// Not one whose place another has taken since.
    CCharacter* FindCharacterByTeamIDandIndex(int64_t teamId, int index) const;
    /// No battler.
    static CSceneObject* FindSceneObjectBySprite(const Lorivane::ISelectableObj* sprite);
    // Counted from 1.
    CNpc* GetSceneNPC(int number) const;
    CCharacter* GetSceneCharacter(int number) const;
    int GetSceneNPCNum() const { return static_cast<int>(m_tables[eSceneNpc].size()); }
    int GetSceneCharNum() const { return static_cast<int>(m_tables[eSceneCharacter].size()); }
    int GetNearByCharacterNum(Lorivane::CPOINT logicPoint, int radius) const;
    /// In cells; the largest int for an object that is not there.
    int GetDistanceFromMainCharacter(int64_t id, enumSceneObjType type) const;

    /// `forEach<CNpc>(eSceneNpc, …)`, by rising id. The action may add and remove any object. What
    /// it throws for one costs none of the others its turn.
    template <class Object = CSceneObject, class Action>
    void forEach(enumSceneObjType type, Action action) const
    {
        const Table& table = m_tables[type];
        for (auto entry = table.begin(); entry != table.end();) {
            const int64_t id = entry->first;
            const unsigned removals = m_removals;
            auto& object = static_cast<Object&>(*entry->second);
            base::survive([&] { action(object); }, typeid(object));
            entry = removals == m_removals ? std::next(entry) : table.upper_bound(id);
        }
    }
    template <class Action>
    void forEachObject(Action action) const
    {
        for (int type = 0; type < eSceneMax; ++type)
            forEach(static_cast<enumSceneObjType>(type), action);
    }

    // Who is hidden: visibility.cpp. Each rule also holds for those who come later.
    /// For a cut-scene: all but its actors.
    void HideOrShowAllSprite(bool show);
    void HideOrShowAllCharExceptMainChar(bool show);
    void OnEnterSceneNpcSpeakState() { HideOrShowAllCharExceptMainChar(false); }
    void OnExitSceneNpcSpeakState() { HideOrShowAllCharExceptMainChar(true); }
    /// Hides other players and their pets, but for the player's team.
    void SetShieldCharacter(bool on);
    /// Turns that on or off; on, it hides the team too.
    void SetSwitchShieldCharacter();
    bool IsShieldCharacter() const { return m_shield != Shield::off; }
    /// After the team has changed.
    void applyHidingRules();

    // NPCs: npc_commands.cpp.
    void UpdateSceneNpcQuestState(int64_t id, int state, bool byBaseId);
    void UpdateNpcStateAfterEndMovie();
    void UpdateInstanceNpcVisible(int baseId, bool show);
    bool AttachCameraToNPC(int64_t id) const;
    /// From now on NPCs of that row have that shape.
    void SetFactionBossInfo(int64_t id, int shape, int baseId);
    void UpdateFactionBossShape();
    void ShowFactionBossPickups() { showFactionBossPickups(true); }
    void HideFactionBossPickups() { showFactionBossPickups(false); }
    void AddFossicNpcEffect();
    void RemoveFossicNpcCoolingState(int baseId);

    void RemoveCharacterGouHuoEffect();
    /// Whoever held that place in the team holds none until the server tells its new one.
    void SetRoleTeamInfo(int64_t roleId, int64_t teamId, int index, int state);
    /// How many characters have closed their stalls in sight of the player.
    int GetNotTransparentManNum() const { return m_closedStalls; }
    void AddNotTransparentManNum() { ++m_closedStalls; }

    // Around the loss of the graphics context.
    void ReleaseAllSpriteNameTexture();
    void ReloadAllSpriteNameTexture();
    void RefreshAllSpriteNameTexture();

protected:
    SceneCrowd();

    void runObjects(int now, int delta);
    void removeMainCharacter();

private:
    enum class Shield { off, strangers, everybody };

    template <class Object, class Data>
    Object* addOrUpdate(enumSceneObjType type, int64_t id, Data data);
    void erase(Table& table, Table::iterator entry);
    void applyHidingRules(CSceneObject& object) const;
    bool isShielded(int64_t roleId) const;
    void letNextFollow(int64_t teamId, int index) const;
    void refreshQuestMark(CNpc& npc, bool hides) const;
    void showFactionBossPickups(bool show);

    std::array<Table, eSceneMax> m_tables;
    unsigned m_removals = 0;
    std::set<int64_t> m_displaced; ///< roles whose place in their team another has taken
    Shield m_shield = Shield::off;
    bool m_hiddenForCutScene = false;
    bool m_hiddenForStory = false;
    int m_bossShape = -1;
    int m_bossBaseId = -1;
    int m_closedStalls = 0;
};

} // namespace game
