#pragma once

#include "base/events.h"
#include "base/singleton.h"
#include "game/scene/crowd/crowd.h"
#include "game/scene/map/scene_map.h"
#include "game/scene/presentation/npc_speeches.h"
#include "game/scene/presentation/presentation.h"
#include "game/scene/scene.h"

struct stMainCharacterData;
namespace CEGUI {
class EventArgs;
}

/// The map that the player is on, with all that stands on it and is drawn over it. It lives while the player is in
/// the world: see `GetScene()`, and "game/scene/scene.h" for questions that are safe without it. GL thread only.
class CGameScene : public CSingleton<CGameScene>,
                   public game::SceneMap,
                   public game::SceneCrowd,
                   public game::ScenePresentation,
                   public game::NpcSpeeches {
public:
    // Kinds of map change; any other number is an ordinary one.
    static constexpr int kFirstEntry = 516015;
    static constexpr int kWithoutPlacing = 516023;

    CGameScene();
    ~CGameScene() noexcept override;

    /// The player stands on the new map; nobody else has come into view yet.
    CBroadcastEvent EventMapChange;

    bool AddMainCharacter(const stMainCharacterData& role);
    /// Shows the pet that the role's data names, or takes it away.
    void RefreshMyShowPet();

    // The frame: game_scene.cpp.
    void Run(int now, int delta);
    void Draw(int now);
    static void OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE notice);
    void OnBattleBegin();
    void OnBattleEnd();
    /// Not over a battle's, at whose end this is called again.
    void PlayMapBackGroundMusic() const;

    // What is under the finger.
    void UpdateMouseOverObjects(CPOINT onScreen);
    /// Items before NPCs before characters, and of one kind the nearest first.
    std::vector<CSceneObject*> GetMouseOverObjects() const;
    CSceneObject* GetMouseOverObject() const;

    // From map to map: map_change.cpp. Loading draws frames.
    bool ChangeMap(int64_t sceneId, CPOINT position, const std::wstring& displayName, int kind, bool upper);
    bool LoadMap(CPOINT position);
    /// When memory may suffice for it.
    void loadMissingMap();
    void ClearScene();
    /// From the role's arrival until its first map stands.
    bool IsEnteringWorld() const { return m_enteringWorld; }
    /// The player has asked for another map, and will pace there to meet monsters.
    void SetPacingAfterMapChange(bool on) { m_pacesAfterChange = on; }

    // What a cut-scene does to the world: movie_stage.cpp. `movieMap` is the map that it shows at present.
    void OnEnterMovieScene();
    void OnSceneMovieChangeMap(int map, int movieMap, int x, int y);
    void OnExitMovieScene(int movieMap);

    // The server's calls to an event: messages/summons.cpp.
    struct Summons {
        int type = 0;
        int64_t id = 0;
        int map = 0;
    };
    /// During a battle it waits for the end.
    static void OfferSummons(const Summons& summons);
    static bool HandleConfirmSummon(const CEGUI::EventArgs&);
    static bool HandleRefuseSummon(const CEGUI::EventArgs& args);

    // Scripts call these; they have no effect.
    void GiveServantTips() {}
    void AddAnLeiQuTips() {}
    void AddUnDeadSceneFog() {}
    void RefreshUnDeadDefeatMonsterList() {}
    void RandomAddScenePuppy() {}
    void ShowAllTransparentTeamMember() {}
    void ShowF9Tips() {}

private:
    void followMainCharacter() const;
    void leaveMap(int kind);
    void forgetWalk() const;
    void placeMainCharacter(CPOINT position, int kind, bool upper);
    void showArrival(int kind);
    void openWorld();
    void settleOnMap(const Config& oldMap);
    /// From the one of a cut-scene.
    void returnToMap(CPOINT centre);

    std::vector<base::Weak<CSceneObject>> m_mouseOver;
    bool m_enteringWorld = true;
    bool m_pacesAfterChange = false;
    /// Until an automatic walk goes on, on the new map.
    std::optional<int> m_untilWalkGoesOn;
};
