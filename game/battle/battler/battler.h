#pragma once

#include "base/listeners.h"
#include "game/battle/battler/hp_bar.h"
#include "game/battle/field/records.h"
#include "game/scene/objects/characters/character_pictures.h"
#include "game/scene/objects/components_object.h"

#include <array>

enum enumEventCallBack : int;
class BattleField;
class CBattleAttackMagic;
class CBattleIllusion;
class CBattleMagic;
class CRoleItem;

class IActionListener {
public:
    virtual ~IActionListener() = default;
    virtual void OnUpdateAction(Lorivane::QZUSA_TYPE notice, enumActionType currentAction) = 0;
};

/// The colour, AARRGGBB, of a pet's or monster's grade; white for an unknown one.
uint32_t GetPetColour(int grade);

struct stBattleBuff {
    int buffid = 0;
    int value = 0;
    std::vector<std::wstring> texts; ///< only the formation's buff has any
    Lorivane::EffectHandle effect;
};

/// One fighter or watcher. Made by its field, which runs and draws it. Its bar follows it by itself.
class CBattler : public CComponentsObject, private Lorivane::IEffectNotify {
public:
    explicit CBattler(BattleField& field);

    // Who it is: battler.cpp.
    /// False unless the record is a character's, a pet's or a monster's.
    bool SetAttribute(const stBattlerData& data);
    bool SetCharacter(int64_t id, int shape, const ComponentMap& components);
    bool SetPet(int64_t id, int shape);
    bool SetCreeps(int64_t id, int shape);
    void ChangeSpriteModel(int shape) override;
    const stBattlerData& GetBattlerData() const { return m_data; }
    int GetBattleID() const { return m_data.iBattleID; }
    int GetBattlerType() const { return m_data.eBattlerType; }
    int GetShapeID() const override { return m_data.iShapeID; }
    std::wstring GetName() const override { return m_shownName; }
    void SetTitle(const std::wstring& title) { m_data.strTitle = title; }
    const std::wstring& GetTitle() const { return m_data.strTitle; }
    void SetTitleID(int id) { m_data.TitleID = id; }
    int GetTitleID() const { return m_data.TitleID; }
    void OnHpChangeOutSideBattle(int hp) { m_data.Hp = hp; }
    bool isFriendly() const { return battle_index::isFriendly(GetBattleID()); }
    bool isEnemy() const { return battle_index::isEnemy(GetBattleID()); }
    bool isWatcher() const { return battle_index::isWatcher(GetBattleID()); }
    /// Null unless this is a character whose pet is there.
    CBattler* pet() const;
    /// Not one of the models that players have.
    bool isCreature() const { return !looks::isPlayerModel(GetModelID()); }
    bool IsGeneralDie() const { return m_dying || m_flownOut || m_ghost || m_vanishing; }
    bool IsFlyOut() const { return m_flownOut; }
    bool IsDieVanish() const { return m_vanishing; }
    /// It has left, and the next frame takes it away.
    bool IsDisappear() const { return m_gone; }
    void SetDisappear() { m_gone = true; }
    /// For its field: gives up all that shows, and answers neutrally from now on.
    void leaveField();

    // The frame, and its labels: frame.cpp.
    void Run(int now, int delta) override;
    void Draw(int now) override;
    void OnBeforeRender(int now);
    void AddHpBar();
    void AddLevelText(int level) { m_bar.addLevel(level); }
    void ShowHpBar(bool shown) { m_bar.show(shown && m_hasPlace); }
    void RemoveHpBar() { m_bar.remove(); }
    void UpdateHpBarLocation();
    void RefreshHpBar();
    void UpdataTitleTexture();
    void ReleaseNameTexture() override;
    void ReloadNameTexture() override;
    /// What its alpha moves towards.
    uint8_t GetTargetAlpha() const { return m_targetAlpha; }
    /// A hidden battler shows itself 100 ms after it was made, unless it is told this.
    void stayHidden() { m_appearsIn = -1; }
    /// Now, if it has a place.
    void appear();

    // Places and moves: moves.cpp. The positions are (-1, -1) for a battler of no side.
    void SetBattleLocation();
    CPOINT GetBattleLocation() const { return m_home; }
    void SetBattleDirection();
    /// Whomever it turns to, it faces the other side.
    void TurnTo(const CSceneObject* other) override;
    Lorivane::QZDIRECTION sideDirection() const;
    bool IsOnBattlePosition() const;
    void ResetBattlerLocation();
    CPOINT GetAttackerPosition(int distance) const { return ahead({distance, 2 * distance / 3}); }
    CPOINT GetAttackerClosePosition() const { return ahead({72, 48}); }
    CPOINT GetAttackerFarPosition() const { return ahead({192, 128}); }
    CPOINT GetAttackerPositionBehind() const;
    CPOINT GetAttackerSidePosition(bool left) const { return ahead(left ? CPOINT(96, -64) : CPOINT(-96, 64)); }
    CPOINT GetProtecterPosition() const { return ahead({48, 32}); }
    CPOINT GetDodgePosition() const { return ahead({-30, -20}); }
    CPOINT GetDodgeLeftPosition() const { return m_home + CPOINT(30, -30); }
    CPOINT GetDodgeRightPosition() const { return m_home + CPOINT(-30, 30); }
    // All go straight, whatever map lies below, and end with one `QZUSAT_MOVEINFLEXION`.
    void RunTo(CPOINT point);
    void RunBack() { RunTo(m_home); }
    void DushTo(CPOINT point);
    void JumpTo(CPOINT point);
    void JumpBack();
    void SetMoveToParam(CPOINT point, int duration) { m_timedMove = {point, duration}; }
    using CComponentsObject::MoveTo;
    void MoveTo();
    void SetBattlerDemoSpeedRate(float rate);
    void ResetSpeed();
    void SetHitBack();
    void ContinueHitBack();
    void ClearHitBack();
    void FlyOut();
    void RunRollAction(int delta);
    void ActionReturnHurt();

    // Actions: actions.cpp. A speed above 1 is slower.
    using CComponentsObject::PlayAction;
    /// `substitute` is what the model shows for it.
    void PlayAction(enumActionType action, float speed, bool withEffect, enumActionType substitute = eActionNull);
    /// Without the timing of a blow. A model that lacks the attack casts, and the other way round.
    void NewPlayAction(enumActionType action, float speed = 1);
    void SetDefaultAction(enumActionType action, bool holdLastFrame = false, float speed = 1) override;
    void UpdateAction(Lorivane::QZUSA_TYPE notice) override;
    void RegistListener(IActionListener* listener) { m_listeners.addOnce(listener); }
    void UnregistListener(IActionListener* listener) { m_listeners.remove(listener); }
    /// Its model plays something once, before it returns to the default action.
    bool isActing() const { return GetSprite() && !GetSprite()->GetCurActionName().empty(); }
    void ReadyBattleDemo();
    void SetBattleAttackFinish(bool finished);
    void ActionRunaway();
    /// The weapon's effect for a spell.
    void PlayMagicEffect() { playWeaponEffect(true); }
    /// Once, on itself. Takes the names that begin with "3d" too, and an empty one.
    void playBattleEffect(const std::wstring& name);
    /// A row of the effect paths.
    void playBattleEffect(int id);
    void LoadMoreHitActionMap();
    int GetHitNumByAction(enumActionType action) const;
    bool GetAttackActionTypeByHitNum(int hits, std::vector<enumActionType>& actions) const;

    // What the demonstration's magics link to it. A link ends with its magic.
    void SetCurrentAttack(CBattleAttackMagic* attack);
    CBattleAttackMagic* GetCurrentAttack() const;
    /// One of several attacks that go on at once.
    void SetCurrentFeiLong(CBattleAttackMagic* attack);
    void ClearCurrnetFeiLong(CBattleAttackMagic* attack);
    /// Is told of its arrival.
    void setMoveMagic(CBattleAttackMagic* magic);
    /// Is told when it has finished reacting to a result.
    void setWaitingMagic(CBattleMagic* magic);
    /// Is executed when its present move or action has ended.
    void setPreludeOf(CBattleMagic* magic);
    void forgetMagic(const CBattleMagic& magic);
    void ResetBattleMagicInfo();
    void OnHitTarget(bool fromIllusion);
    void OnAttackEnd();

    // Results: reactions.cpp. `applyResult` hands them out.
    /// `bits` are `enumBattleResult`s. Damage that is `returned` shows on an afterimage.
    bool ProcessResultAction(const stBattleDemoResult& result, int bits, int hp, int mp, int limit, int sp,
                             bool returned, bool = false);
    /// Takes its costs; false for null.
    bool ProcessAttackAction(const stBattleDemoAttack* casting);
    /// After the last result of a demo: the dead lie down, and their AI actions play.
    void ProcessSpecialAction();
    void OnHitNumber(int value, enumBattleResult kind, bool critical);
    /// Shows a blow that has no result of its own.
    void flinch();
    /// The next `eBattleResultSeized` lets it shrink and grow back.
    void setEscapesCapture(bool escapes) { m_escapesCapture = escapes; }

    // Buffs, marks and whom a command may aim at: marks.cpp.
    void AddBattleBuff(int id, int value);
    void RemoveBattleBuff(int id);
    void ProcessBuffChange(const stBattleBuffResult& change);
    bool IsSetBattleBuff(int id) const;
    bool GetBattleBuffInfoByID(int id, stBattleBuff& buff) const;
    const std::vector<stBattleBuff>& GetBattleBuffs() const { return m_buffs; }
    void SetOperateState(enumOperateState state);
    /// Leaves one that is off line as it is.
    void ClientSetOperateState(enumOperateState state);
    void SetDemoShowEnd(bool ended);
    void AddDemoShowNotEndEffect(bool shown);
    void SetFootprint(int footprint);
    void UpdateFootprintEffect();
    void AddCatchEffect();
    bool AddBabyTips();
    void AddGossip(int line);
    void AddlistHPContinueNum(const std::wstring& name, int x, int y);
    void RemoveHpEffect(Lorivane::IEffect* effect);
    void DeleteHpEffect(Lorivane::IEffect* effect);
    void ClearHpEffect();
    /// The same command from the same commander takes it back.
    void AddBattleCommand(const std::wstring& command, const std::wstring& commander);
    void ClearBattleCommand(const std::wstring& commander);
    void ClientClearBattleCommand() { m_command = {}; }
    const std::wstring& GetBattleCommand() const { return m_command.text; }

    bool CanUseTo(int useType) const;
    bool AffectedBySkill(int skill) const;
    bool AffectedByItem(const CRoleItem* item) const;
    bool AffectedByCatch() const { return isEnemy() && GetBattlerType() == eBattlerCreeps && m_catchable; }
    bool AffectByAttack() const { return isEnemy(); }
    bool AffectByProtect() const;
    bool CanBeCommand() const { return GetBattleID() <= 2 * battle_index::kPerSide; }
    bool OnSetCursor() override;

private:
    struct Command {
        std::wstring text;
        std::wstring commander;
        bool operator==(const Command&) const = default;
    };

    struct TimedMove {
        CPOINT point;
        int duration = 0;
    };

    bool makeModel();
    void dye();
    void takeEntryBuffs();
    bool isOwnCharacter() const;
    bool isOwnPet() const;
    /// Some models cannot turn or fly.
    bool isRooted() const;
    int headHeight() const;

    void runStagger(int delta);
    void runAlpha(int delta);
    void runCapture(int delta);
    void runReaction(int delta);

    /// From its home towards the other side.
    CPOINT ahead(CPOINT by) const;
    /// `by` for the player's side, the opposite for the other.
    CPOINT backwards(CPOINT by) const { return isFriendly() ? by : CPOINT() - by; }
    void place(CPOINT point);
    void teleport(CPOINT point);
    void startMove(enumActionType action, float actionSpeed, CPOINT point);
    void walkStraightTo(CPOINT point);
    void setSpeedToReach(CPOINT point, int duration);
    void pushBack(int logicUnits);
    void arrive();
    void dodge();
    void continueDodge();
    CBattleIllusion* afterimage();

    void stand();
    void finishAction(enumActionType action);
    void playWeaponEffect(bool magic);
    void playAttackersEffect();
    void playWord(const std::wstring& effect);
    CBattler* attacker() const;
    /// To the attack that it takes part in, or to all those at once; false when there is none.
    bool report(enumEventCallBack event);
    void finishPrelude();
    void releaseWaitingMagic();

    void changeHp(int bits, int hp, int limit, bool returned);
    void changeLimit(int change);
    void takeChange(int hp, int mp);
    void escape();
    void knockOut();
    void revive();
    void showOutcomes(const stBattleDemoResult& result, int bits, int limit, int sp);
    void lieDown();

    EffectHandle putOverHead(int effect);
    void OnEnd(Lorivane::IEffect* effect) override;

    BattleField& m_field;
    stBattlerData m_data;
    std::wstring m_shownName;
    CharacterPicture m_badge;
    Label m_title;
    LabelColours m_titleColours;
    HpBar m_bar;
    bool m_showsHpBar = false;
    bool m_catchable = false;
    float m_baseScale = 1;
    float m_size = 1; ///< of that, while it is being caught
    uint8_t m_targetAlpha = 255;
    float m_rate = 1;

    CPOINT m_home{-1, -1};
    bool m_hasPlace = false;
    TimedMove m_timedMove;
    CPOINT m_destination;
    bool m_travelling = false;
    bool m_dodging = false;
    std::array<base::Weak<CBattleIllusion>, 2> m_afterimages;
    CPOINT m_rollSpeed;
    int m_bounces = 1;
    int m_knockBackSteps = 0;
    CPOINT m_staggersFrom;

    // Countdowns; negative while they don't run.
    int m_appearsIn = 100;
    int m_stagger = -1;
    int m_knockBack = -1;
    int m_hitsIn = -1;
    int m_risesIn = -1;

    bool m_dying = false;
    bool m_ghost = false;
    bool m_vanishing = false;
    bool m_flownOut = false;
    bool m_willRise = false;
    bool m_gone = false;
    int m_blinksLeft = 3;
    bool m_shrinking = false;
    bool m_growingBack = false;
    bool m_escapesCapture = false;
    bool m_seizedByPlayer = false;

    base::Listeners<IActionListener*> m_listeners;
    std::map<enumActionType, int> m_hitCounts;
    std::wstring m_attackEffect;
    bool m_attackFinished = false;
    bool m_hitDone = true;
    bool m_reacting = false;
    base::Weak<CBattleAttackMagic> m_attack;
    base::Weak<CBattleAttackMagic> m_moveMagic;
    std::vector<base::Weak<CBattleAttackMagic>> m_attacksAtOnce;
    base::Weak<CBattleMagic> m_waitingMagic;
    base::Weak<CBattleMagic> m_preludeOf;

    std::vector<stBattleBuff> m_buffs;
    std::vector<EffectHandle> m_hpDigits;
    EffectHandle m_operateMark;
    EffectHandle m_stillPlayingMark;
    EffectHandle m_footprint;
    bool m_demoShowEnded = false;
    Command m_command;
};
