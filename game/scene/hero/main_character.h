#pragma once

#include "app/session/awaited.h"
#include "base/events.h"
#include "base/maybe.h"
#include "game/scene/hero/inert_commands.h"
#include "game/scene/hero/map_walker.h"
#include "game/scene/hero/walk_reports.h"
#include "game/scene/objects/characters/character.h"
#include "game/scene/scene.h"

struct stMainCharacterData;

enum enumMoveState : int { eNormalMove, eFollowMove, ePacingMove, eFlyMove };

/// The player's own character: it walks where the player taps, tells the server of it, and visits NPCs. The scene
/// owns it, and keeps it from map to map; see `GetMainCharacter()`. Points are in logic units.
class CMainCharacter : public CCharacter, public game::InertHeroCommands {
public:
    using CPOINT = Lorivane::CPOINT;

    /// Refuses what can't be done in the middle of a leap.
    static constexpr int kLeapingTip = 143224;

    /// There is at most one.
    CMainCharacter()
    {
        m_pInstance = this;
        m_hoverColours = m_nameColours;
    }
    ~CMainCharacter() override { m_pInstance = nullptr; }
    static base::Maybe<CMainCharacter> GetInstance() { return m_pInstance; }

    /// A walk has begun.
    CBroadcastEvent EventCharacterMove;
    CBroadcastEvent EventGongdeChange;
    CBroadcastEvent EventHonourChange;

    // Who it is: main_character.cpp.
    using CCharacter::SetAttribute;
    void SetAttribute(const stMainCharacterData& role);
    int GetLevel() const override;
    std::wstring GetName() const override;
    std::wstring GetTitle() const override;
    void SetShapeID(int shape) override;
    void SetTeamInfo(int64_t teamId, int index, int state) override;
    int GetGongde() const { return m_data.gongde; }
    int GetHonour() const { return m_data.honour; }
    void OnGongdeChange(int merit);
    void OnHonourChange(int honour);
    void openGongdeStore();
    /// Writes the role's summary into the account file.
    void RefreshRoleInfoOfThisServer();

    // What its previews are dyed with.
    uint32_t GetMainCharacterHairColor() const { return m_hairColour; }
    uint32_t GetMainCharacterClothesColor() const { return m_clothesColour; }
    uint32_t GetMainCharacterWeaponColor() const { return m_weaponColour; }
    void SetMainCharacterHairColor(uint32_t colour) { m_hairColour = colour; }
    void SetMainCharacterClothesColor(uint32_t colour) { m_clothesColour = colour; }
    void SetMainCharacterWeaponColor(uint32_t colour) { m_weaponColour = colour; }

    void Run(int now, int delta) override;
    void InitPosition(CPOINT point, bool upper) override;
    /// A game master who is hidden runs fast, and through walls.
    void HideRole(bool hidden);
    bool IsInPVPArea() const { return m_inPvpArea; }
    void HandleEnterOrLeavePVPArea();

    bool CanMove() const;
    bool CanTurn() const;

    // Touches, at points of the screen: touches.cpp. True when one is used up.
    bool OnWindowsMessage(unsigned message, unsigned code, int x, int y);
    bool OnLBButtonDown(int x, int y);
    void OnDrag(int x, int y, int phase);
    bool TalkCursorOperate(CSceneObject* object);
    bool PickUpCursorOperate(CSceneObject* object);
    /// At a pixel of the world.
    static void PlayMouseBtnDownEffect(CPOINT pixel);

    // Walking: walking.cpp.
    /// A walk of the player's own will, which a team may forbid. At its end that NPC is visited.
    bool ActiveMoveTo(CPOINT point, int npcBaseId = 0, bool clearOnFailure = false, int64_t npcKey = 0);
    bool CanActiveMoveTo();
    /// To the target, or as near to it as one can get. False when no walk has begun.
    bool MoveTo(CPOINT target, bool fromPacing);
    bool MoveTo(CPOINT target) override { return MoveTo(target, false); }
    void StopMove() override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    /// Stops it, and it has nowhere to go any more: no later correction sets it off again.
    void Halt();
    /// The server's correction; the walk goes on from there.
    void DrawBackByService(CPOINT point);
    void ContinueMove();
    void RelocateMainRolePos();
    bool IsJumpToHighLevel() const { return IsInHighLevel(); }
    /// The map is about to change: the server must hear no more of the old one.
    void ForgetWalk();
    /// Paces on if the stretch has ended meanwhile.
    void OnBattleEnd();
    CMapWalker& GetMapWalker() { return m_walker; }

    CPOINT GetLastMoveTarget() const { return m_lastTarget; }
    void ResetLastMoveTarget() { m_lastTarget = game::kNowhere; }
    CPOINT GetLastMoveBeginning() const { return m_lastBeginning; }
    bool IsFreeMoving() const { return m_freeMoving; }
    void SetFreeMoving(bool on) { m_freeMoving = on; }
    bool GetCanSendCRoleMove() const { return m_announcesWalks; }
    void SetCanSendCRoleMove(bool on) { m_announcesWalks = on; }
    void AddAutoWalkingEffect();
    void RemoveAutoWalkingEffect();

    // Pacing to and fro, to meet monsters: pacing.cpp.
    enumMoveState GetMoveState() const { return m_moveState; }
    void SetMoveState(enumMoveState state);
    void SetRandomPacing();
    /// The next walk becomes the stretch.
    void ReadyToPacing();
    bool IsReadyToPacing() const { return m_readyToPace; }
    void ClearReadyToPacing();
    void RunPacingEvent();
    void StopPacingMove();

    // Visits and travel: visits.cpp.
    /// Walks there first if it is far. False while it does, and when there is no visit.
    bool OnVisitNpc(CNpc* npc);
    bool OnVisitFossickNpc(CNpc* npc);
    /// A message of that type has come, perhaps the NPC's answer.
    void noteMessage(uint32_t type);
    /// Does what the walk was for.
    void HandleVisiteNpc();
    /// NPCs have come into view, perhaps the one that a flight was for.
    void OnNpcsInView();
    void RemoveLastSelectedNpc();
    // These two take cells.
    void FlyToPos(int map, int x, int y, int npcBaseId = 0, int64_t npcKey = 0, bool patrol = false);
    void FlyOrWarkToPos(int map, int x, int y, int npcBaseId = 0);
    void HandleReturnTeam(bool tipOnly);
    CCharacter* leaderInView() const;
    bool IsWithinReachOfTeam(CPOINT leader) const;
    /// Asks to rejoin a leader who stands there, or tells why that cannot be.
    void RejoinTeamAt(CPOINT leader);

private:
    /// What is done at the end of a walk or a flight.
    struct Errand {
        int npcBaseId = 0;
        int64_t npcKey = 0;
        int64_t item = 0; ///< to be picked up
    };

    /// While it follows, the server moves it with its leader and wants to hear nothing.
    bool isLed() const;
    bool reportsSteps() const { return !isLed() && !IsJumping(); }
    void onFollowingSetOut() override;
    void onFollowingStopped() override { m_walker.ClearGoTo(false); }
    void onDrawnBackTo(CPOINT point) override;
    void walkAgain() override { HideRole(m_roleHidden); }
    std::optional<CPOINT> reachableTarget(CPOINT target, CPOINT& start);
    void walkToTouch(CPOINT onScreen);
    void onNodeReached();
    void onArrival();
    void paceOnOrRest();
    static void checkAreaQuest();
    void notePacingWalk();
    CNpc* npcToVisit() const;
    /// Only a flight still goes to its NPC.
    void dropErrand();
    /// It has been refused, if whoever asked for it walks.
    void forgetFlight();
    bool approach(CNpc& npc);
    void askToVisit(CNpc& npc);
    static void pickUp(int64_t item);
    void showEffect(Lorivane::EffectHandle& effect, int id, bool shown);

    static constexpr int kAreaCheckMs = 2000;
    static constexpr uint32_t kUndyed = 0xFF808000;

    static inline CMainCharacter* m_pInstance = nullptr;

    game::WalkReports m_reports;
    CMapWalker m_walker{*this};
    CPOINT m_lastTarget = game::kNowhere;
    CPOINT m_lastBeginning;
    bool m_announcesWalks = true;
    bool m_freeMoving = false;
    bool m_arrivedInBattle = false;
    Lorivane::EffectHandle m_autoWalkingEffect;

    enumMoveState m_moveState = eNormalMove;
    bool m_readyToPace = false;
    CPOINT m_pacingEnd = game::kNowhere;
    Lorivane::EffectHandle m_pacingEffect;

    Errand m_errand;
    Errand m_cutOffErrand; ///< by a battle, while the server may still put the player back
    int m_untilErrandIsOver = 0;
    /// The map of a flight whose visit is still to be paid; else 0.
    int m_flightMap = 0;
    app::Awaited m_visitRequest{app::Awaited::endsWithAnyTip};
    int64_t m_askedNpc = 0;
    int64_t m_selectedNpc = 0;

    int m_untilAreaCheck = kAreaCheckMs;
    bool m_inPvpArea = false;
    bool m_roleHidden = false;
    uint32_t m_hairColour = kUndyed;
    uint32_t m_clothesColour = kUndyed;
    uint32_t m_weaponColour = kUndyed;
};
