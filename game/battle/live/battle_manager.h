#pragma once

#include "base/singleton.h"
#include "game/battle/scenery/scenery.h"
#include "ui/framework/windows.h"

#include <deque>

class CBattleScriptPlayer;
class CRoleItem;

enum enumMainBattler : int { eMainBattlerChar, eMainBattlerPet, eMainBattlerMax };

/// The battle that the server runs: its course, and the player's commands. "game/battle/battle.h" has the commonest
/// questions in a form that is safe without the manager.
class CBattleManager : public CSingleton<CBattleManager>, public BattleScenery {
public:
    /// What an AI action is given before the battle goes on, in milliseconds.
    static constexpr int kAiActionTime = 400;

    CBroadcastEvent EventBeginBattle;
    CBroadcastEvent EventEndBattle;

    CBattleManager();
    ~CBattleManager() override;

    /// Also during a little game.
    bool IsInBattle() const;
    bool isOnBattleWatch() const { return m_watching; }
    bool IsEscapeForbiddenBattle() const;
    CBattleScriptPlayer& scriptPlayer() const { return *m_player; }

    // Begin and end: begin_and_end.cpp.
    /// Before the begin: on which of the server's sides the player is, and how both stand.
    void takeSides(bool secondSide, Formation friends, Formation enemies);
    void BeginBattleScene(int battleType, int round, int battleId);
    void BeginWatchScene(int battleType, int round, int64_t watchId);
    /// Ends the battle, a little later if there are actions to play.
    void DealAIActionBeforeBattleEnd(const std::map<int, int>& actions);
    /// Applies what has not been played. Nothing happens outside a battle.
    void EndBattleScene();
    void ClearBattleData();
    /// `work` is done when this battle is over, in the order given.
    void afterBattle(std::function<void()> work) { m_afterBattle.push_back(std::move(work)); }
    void ChangeBattleGround(int ground) override;
    void PlayBattleSound(int music) override;
    /// Only while watching.
    void RequestLeaveBattle();
    void AddExitWatchBtn();
    void RemoveExitWatchBtn();

    // The frame, the rounds and those who take part: battle_manager.cpp.
    void Run(int now, int delta);
    void DrawUnderUI(int now);
    void Draw(int now);
    void SetBattleState(enumBattleState state);
    /// A round starts: the actions play, then the commands are asked for.
    void DealAIActionBeforeOpearte(const std::map<int, int>& actions);
    /// Closes the commands, unless the round is being played already.
    void beginPlayback();

    /// In place of one with the same index.
    CBattler* AddBattler(const stBattlerData& data) override;
    /// It joins in one of the next frames.
    void queueBattler(stBattlerData data);
    /// The fighters that wait join now.
    void AddNotAddFighterList();
    /// Also one that has yet to join.
    void removeWatcher(int index);
    void ClearMainBattlePet() override;
    /// On the screen; all 0 without that battler.
    Lorivane::FRECT getBattlerRect(int index) const;

    // The server names the next fighting pet at once; the role takes it when the round has shown the change.
    void AddSummonDemoPetKey(int key);
    void expectPetRecall() { m_petIsRecalled = true; }

    /// How often each item has been used in this battle.
    std::map<int, int> usedItems;
    void AddAlreadyUseItemList(int item) { ++usedItems[item]; }
    /// The server refuses a second one.
    bool HaveAlreadyUseSummonNpcItem() const { return false; }

    // The operate phase: operate_phase.cpp.
    /// The character's begins a new round.
    void BeginBattleOperate(enumMainBattler who);
    /// Goes on to the pet, or waits for the round.
    void FinishBattleOperate(enumMainBattler who);
    /// Only closes the dialogs of both.
    void FinishBattleOperate();
    void BattleOperateRun(int now, int delta);
    void ResetOperateTime(int seconds);
    void SetBattlerOperateStateNull();
    void CloseCharacterOperateDlg();
    void ClosePetOperateDlg();
    void CloseAllBattleDialog();

    bool IsInBattleOperate() const override { return !m_watching && GetOperateMainBatterType() != eMainBattlerMax; }
    bool IsMainPetOperate() const { return m_state == eBattleStateOperatePet && mainPet(); }
    /// `eMainBattlerMax` while neither is being commanded.
    enumMainBattler GetOperateMainBatterType() const;
    int GetOperateMainBatterID() const;
    bool IsMySelf(int index) const { return index != 0 && index == GetOperateMainBatterID(); }
    bool IsFriend(int index) const override;
    int GetFirstEnemyID() const;
    int GetFirstFriendID() const;

    // Commands: commands.cpp.
    /// For the one who is being commanded. A skill is the selected one, or with `useDefault` the default one; an item
    /// is the selected one. Without them the command is an attack.
    void SendBattleCommand(int target, enumBattleOperate operation, bool useDefault = false);
    void SendAutoCommand(bool isAuto);
    /// `target` in the server's numbering.
    bool CanSaveToDefaultOperate(enumBattleOperate operation, int target) const;
    void BeginAutoOperate();
    /// The character's commands are asked for again.
    void EndAutoOperate();
    bool IsAutoOperate() const { return m_automatic; }
    /// A round in which the player gave no command switches the automatic fight on.
    void checkForIdlePlayer();
    void applySettings();
    void ResetPetAutoOperateCommand() { m_commands[eMainBattlerPet].automatic = {}; }
    void forgetPetDefaultSkill() { m_commands[eMainBattlerPet].defaultSkill = 0; }
    /// The fighting pet has this skill now: an automatic command for another level of it goes over to it.
    void followPetSkill(int skill);
    std::wstring GetAutoCommandDescribe(enumMainBattler who) const;
    std::wstring GetCurrentAutoOperateCommand() const;

    /// Of the one who is being commanded; the selected skill while nobody is.
    int GetDefaultSkillID() const;
    void SetDefaultSkillID(int skill);
    int GetCharacterDefaultSkillID() const { return m_commands[eMainBattlerChar].defaultSkill; }
    int GetCurSelectedSkillID() const { return m_selectedSkill; }
    void SetCurSelectedSkillID(int skill) { m_selectedSkill = skill; }
    // What the automatic fight does: 1 attack, 2 defend, a skill, or with 0 the last command.
    int GetManulSkillID() const { return m_commands[eMainBattlerChar].choice; }
    void SetManulSkillID(int choice) { m_commands[eMainBattlerChar].choice = choice; }
    int GetPetSkillID() const { return m_commands[eMainBattlerPet].choice; }
    void SetPetSkillID(int choice) { m_commands[eMainBattlerPet].choice = choice; }
    void SetSummonID(int petKey) { m_summonId = petKey; }
    void SetSelectedItem(CRoleItem* item);
    /// Null once the server has taken it.
    CRoleItem* GetSelectedItem() const { return m_selectedItem.get(); }

    // Touches on battlers: targets.cpp.
    /// True when the press at that point of the screen has chosen a target, or was refused by one.
    bool chooseTargetAt(CPOINT point);
    void UpdateMouseOverBattler(CPOINT point);
    void InitSelectTargetEffect();
    /// The ring lies under the battler while a command is being chosen; null takes it out of sight.
    void SetSelectTargetEffect(const CBattler* battler);
    void ClearSelectTargetEffect();

    // For the battlers.
    int playingAttacker() const override;
    void DealAIActionWhileBattlerDie(int index) override;
    void holdRound(int milliseconds) override;
    void onMainPetSummoned() override;
    void onMainPetRecalled() override;

private:
    static constexpr int kOperateTime = 30'000;

    struct Command {
        int operation = eAttackOperate;
        int target = 0; ///< in the server's numbering while a battle runs
        int id = 0;
    };

    /// What is kept for the character, and for the pet.
    struct Commands {
        Command automatic;
        int defaultSkill = 0;
        int choice = 0;
    };

    bool isRunning() const { return m_state != eBattleStateNull; }
    /// Unless a script has ended the battle meanwhile.
    void advanceTo(enumBattleState state);
    void moveOperateArrow(enumBattleState state);
    void admitArrivals(int delta);
    void settleFightingPet();

    void takeAutoSkill();
    void turnAutoTargets();
    void showAutoFightSwitch();
    void clearScreen();
    void restoreScreen();

    void countRound();
    void startLesson();
    void askForCommand(enumMainBattler who);
    void endChoosing();
    void timeOut();

    Command commandFor(int target, enumBattleOperate operation, bool useDefault) const;
    void send(enumMainBattler who, const Command& command, bool isAuto);
    void setAutomatic(bool on);
    void reopenCommands();

    std::unique_ptr<CBattleScriptPlayer> m_player;
    bool m_watching = false;
    int64_t m_watchId = 0;
    bool m_ending = false;
    bool m_showsBars = false;
    int m_countdown = 0; ///< of the two states that wait for AI actions
    std::deque<stBattlerData> m_arrivingFighters;
    std::vector<stBattlerData> m_arrivingWatchers;
    std::deque<int> m_summonedPets;
    bool m_petIsRecalled = false;
    std::vector<std::function<void()>> m_afterBattle;

    std::array<Commands, eMainBattlerMax> m_commands;
    int m_selectedSkill = 0;
    base::Weak<CRoleItem> m_selectedItem;
    int m_summonId = 0;
    int m_operateTime = kOperateTime;
    bool m_automatic = false;
    int m_settingApplied = -1; ///< its `timesSet` when it was last applied
    bool m_hasAutoSkill = false;
    bool m_playerIsIdle = true;

    base::Weak<CBattler> m_hovered;
    base::Weak<CBattler> m_underArrow;
    Lorivane::EffectHandle m_arrow;
    Lorivane::EffectHandle m_targetRing;
    ui::WindowRef m_exitWatchButton;
};

/// Null outside the world.
inline base::Maybe<CBattleManager> GetBattleManager()
{
    return CBattleManager::GetInstance();
}
