#pragma once

#include "base/events.h"
#include "base/weak.h"
#include "config/rules/battle.h"
#include "engine/effect/effect_handle.h"
#include "game/battle/field/records.h"

#include <memory>
#include <optional>

class CBattleIllusion;
class CBattler;

namespace Lorivane {
class ISprite;
enum QZUSA_TYPE : int32_t;
} // namespace Lorivane

/// What the live battle and the demonstration share: who stands where, and on what.
///
/// A battler or illusion that is removed is at once out of sight and of every look-up, and its `base::Weak`s are null.
/// The object itself is only deleted by the next `runBattlers`, so scripts may remove anybody at any time.
class BattleField {
public:
    using CPOINT = Lorivane::CPOINT;

    static constexpr CPOINT kNoPlace{-1, -1};

    /// With the index of a battler whose buffs have changed.
    CEvent<int> EventBattlerBuffChange;

    /// The demonstration while there is one, else the live battle's; null outside the world.
    static BattleField* current();

    bool isDemonstration() const { return m_kind == Kind::demonstration; }
    enumBattleState GetBattleState() const { return m_state; }
    int GetBattleType() const { return m_battleType; }
    int GetBattleID() const { return m_battleId; }
    int GetRoundCount() const { return m_round; }
    bool IsInPVPBattle() const { return m_battleType % 10 == 1; }
    /// Between the server's numbering and the client's, either way.
    int turned(int index) const { return m_secondSide ? battle_index::mirrored(index) : index; }
    void SCBattleIDChange(int& index) const { index = turned(index); }

    // Battlers and illusions: field.cpp.
    /// Null when the record makes no battler.
    virtual CBattler* AddBattler(const stBattlerData& data) = 0;
    bool RemoveBattler(int index);
    /// Illusions too.
    void ClearBattler();
    CBattler* FindBattlerByID(int index) const;
    CBattler* FindBattlerBySprite(const Lorivane::ISprite* sprite) const;
    CBattler* FindBattlerCharacterByRoleID(int64_t roleId) const;
    /// In the order of their arrival. `visit` may add and remove battlers, and what it throws for one costs none of the
    /// others its turn.
    void forEachBattler(auto visit) const
    {
        for (size_t place = 0; place < m_battlers.size(); ++place)
            if (m_battlers[place])
                base::survive([&] { visit(*m_battlers[place]); }, typeid(visit));
    }

    /// The player's own two. A demonstration has neither, and who only looks on has no pet.
    CBattler* mainCharacter() const { return m_mainCharacter.get(); }
    CBattler* mainPet() const { return m_mainPet.get(); }
    int GetMainBattleCharID() const;
    int GetMainBattlePetID() const;
    bool isMainBattler(int index) const;
    virtual void ClearMainBattlePet() { m_mainPet = {}; }

    /// Never null, but it may have no model.
    CBattleIllusion* AddBattleIllusion(const stBattlerData& data, float scale);
    CBattleIllusion* AddBattleIllusion(int index, float scale);
    CBattleIllusion* FindBattleIllusionBySprite(const Lorivane::ISprite* sprite) const;

    void SetBattleDemoSpeedUp(float rate);
    float demoSpeed() const { return m_speed; }
    /// All who fight and live take their stand for a new round.
    void ResetBattlerDefaultAction();
    void ResetBattlerHpBar();
    void RemoveBattlerHpEffect(Lorivane::IEffect* effect);
    void DeleteBattlerHpEffect(Lorivane::IEffect* effect);
    void RefreshAllSpriteNameTexture();
    void ReleaseAllSpriteNameTexture();
    void ReloadAllSpriteNameTexture();
    void OnUpdateSpriteAction(Lorivane::ISprite* sprite, Lorivane::QZUSA_TYPE notice);
    void OnBeforeRender(int now);

    // Places, in world pixels, and formations: places.cpp.
    struct Formation {
        int id = 0;
        int level = 0;
    };
    void setFormations(Formation friends, Formation enemies);
    int GetFriendFormation() const { return m_friendFormation.id; }
    int GetEnemyFormation() const { return m_enemyFormation.id; }
    int GetFriendFormationLvl() const { return m_friendFormation.level; }
    int GetEnemyFormationLvl() const { return m_enemyFormation.level; }
    bool IsFriendFormationForbear() const;
    bool IsEnemyFormationForbear() const;
    void SetFormationEffect();
    void RemoveFormationEffect();
    /// `kNoPlace` when the tables have none.
    CPOINT GetBattleLocation(int index, bool useGiven = false, int formation = 0) const;
    CPOINT GetWatcherLocation(int index) const;
    CPOINT GetSkillStagePosition(bool ownSide) const;
    bool CanUseYuFengZhen() const;
    static CPOINT GetBattleCenter();
    static CPOINT BattleGridToPixelGrid(CPOINT cell) { return {25 * cell.x - 12, 25 * cell.y - 12}; }
    static CPOINT PixelGridToBattleGrid(CPOINT point) { return {(point.x + 24) / 25, (point.y + 24) / 25}; }

    // Ground and weather: ground.cpp.
    virtual void ChangeBattleGround(int ground) = 0;
    /// Frees its picture.
    void ResetBattleGround();
    int GetBattleEnvironmentID() const { return m_environment; }
    /// 0 for none.
    void SetBattleEnvironmentID(int environment);
    int GetBattleEnvironmentDemoEffectID() const;
    virtual void PlayBattleSound(int /*music*/ = 0) {}
    void StopBattleSound() {}

    // What battlers ask and tell.
    /// The player is choosing a command.
    virtual bool IsInBattleOperate() const { return false; }
    bool IsEnemy(int index) const { return battle_index::isEnemy(index); }
    /// Somebody whom the one who is being commanded could protect.
    virtual bool IsFriend(int /*index*/) const { return false; }
    /// The attacker of the demo that is being played; 0 between demos.
    virtual int playingAttacker() const { return 0; }
    virtual void DealAIActionWhileBattlerDie(int index) = 0;
    /// The round must not be reported as played for that long.
    virtual void holdRound(int /*milliseconds*/) {}
    /// A critical blow has fallen.
    virtual void ActionSwordBroken() {}
    /// A summoned battler has shown up, and is the main pet.
    virtual void onMainPetSummoned() {}
    /// The main pet is being called back.
    virtual void onMainPetRecalled() {}

protected:
    enum class Kind { live, demonstration };

    explicit BattleField(Kind kind);
    ~BattleField();

    /// For a demonstration, which gives way to the live field while it shows nothing.
    void makeCurrent(bool wanted);
    /// Appends a new battler, hidden; it shows itself a moment later. Null when the record makes none.
    CBattler* createBattler(const stBattlerData& data);
    /// The battlers' and illusions' frame; deletes those that have left.
    void runBattlers(int now, int delta);
    /// Their names and titles.
    void drawBattlers(int now);
    /// Stores the state, with the tips that the end of a battle's opening gives.
    void enterState(enumBattleState state);
    /// Takes the place of the last one, unless it cannot be loaded.
    void showGround(const std::wstring& picture, bool filling);
    /// Takes away battlers, magics, prints, ground, weather and formations, and returns to the usual speed.
    void clearField();

    enumBattleState m_state = eBattleStateNull;
    int m_battleType = 10;
    int m_battleId = -1;
    int m_round = 0;
    /// The player's side is the one that the server numbers from 15.
    bool m_secondSide = false;
    base::Weak<CBattler> m_mainCharacter;
    base::Weak<CBattler> m_mainPet;

private:
    const rules::BattleLayout& layout() const;
    void removeBattler(std::unique_ptr<CBattler>& battler);
    void clearMagics() const;

    Kind m_kind;
    // Both have gaps between a removal and the next frame.
    std::vector<std::unique_ptr<CBattler>> m_battlers;
    std::vector<std::unique_ptr<CBattleIllusion>> m_illusions;
    std::vector<std::unique_ptr<CBattler>> m_dismissedBattlers;
    std::vector<std::unique_ptr<CBattleIllusion>> m_dismissedIllusions;
    float m_speed = 1;

    Formation m_friendFormation;
    Formation m_enemyFormation;
    std::vector<Lorivane::EffectHandle> m_formationEffects;
    mutable std::optional<rules::BattleLayout> m_layout;

    int m_groundPicture = 0;
    int m_environment = 0;
    Lorivane::EffectHandle m_environmentEffect;
};
