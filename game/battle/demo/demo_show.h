#pragma once

#include "base/maybe.h"
#include "game/battle/scenery/scenery.h"

#include <deque>

struct stRoundStartData {
    int environmentid = 0; ///< 0 leaves it as it is
    std::map<int, int> aiActions;

    void AddAIAction(int battler, int action) { aiActions[battler] = action; }
};

/// A whole battle, played without the server from what a script has handed over. The script owns it, fills it, enters
/// the game's state for demonstrations and calls `InitBattler`; from there it plays to its end by itself.
class CBattleDemoShow final : public base::Life, public BattleScenery {
public:
    /// `GetCurrentDemo` is no attack, and a handler may begin a magic for it. Without one its results show at once.
    CBroadcastEvent EventMagicWanted;
    CBroadcastEvent EventEnded;

    // Set before `InitBattler`, which needs a map or the scene flag.
    int mapId = 0;
    int sceneFlag = 0;
    int groundId = 0; ///< 0: the map's
    int startRound = 0;
    bool showsHp = false; ///< for those who join later

    CBattleDemoShow();
    ~CBattleDemoShow();

    /// The one made last; null when that is gone.
    static base::Maybe<CBattleDemoShow> GetInstance();
    /// Ends it and lets go of it, when the game is left.
    void abandon();

    // What it plays.
    void SetBattleType(int type) { m_battleType = type; }
    void SetFormations(int friends, int enemies) { setFormations({friends}, {enemies}); }
    void SetBattleIDChange(bool swapped) { m_secondSide = swapped; }
    void AddTempBattlerData(const stBattlerData& data) { m_waitingBattlers.push_back(data); }
    void ClearTempBattlerData() { m_waitingBattlers.clear(); }
    void PushDemoScript(int round, const stBattleDemoScript& demo) { m_demos[round].push_back(demo); }
    void PushDemoAIScript(int round, const stBattleAIAction& action) { m_roundAi[round].add(action); }
    void PushRoundStartData(int round, const stRoundStartData& data) { m_roundStarts[round] = data; }
    void AddEndAIAction(int battler, int action) { m_endAi[battler] = action; }
    void ClearDemo() { m_demos.clear(); }
    void ClearRoundAIAction() { m_roundAi.clear(); }
    void LoadBattleDemo() {}

    // The scene: demo_show.cpp.
    void InitBattler();
    void BeginBattleScene();
    void EndBattleScene() { ClearBattleData(); }
    void ClearBattleData();
    /// One that is there already takes the new data.
    CBattler* AddBattler(const stBattlerData& data, bool hidden);
    CBattler* AddBattler(const stBattlerData& data) override { return AddBattler(data, false); }
    void ChangeBattleGround(int ground) override;
    void AddBattleBrokenSword();
    void ActionSwordBroken() override;

    void SetBattleState(enumBattleState state) { enterState(state); }
    bool IsInBattle() const { return m_state != eBattleStateNull; }
    bool IsInBattleDemo() const { return m_state == eBattleStateDemo; }
    bool IsInBattleWait() const { return m_state == eBattleStateWait; }
    void Run(int now, int delta);
    void DrawUnderUI(int now) { drawBattlers(now); }
    void Draw(int) const { DrawStartBattleAni(); }

    // The rounds: demo_rounds.cpp.
    void NextDemo();
    /// The one that was begun last.
    const stBattleDemoScript& GetCurrentDemo() const { return m_demo; }
    // Both answer how long the show waits for the actions that they played.
    int DealAIBeforeDemoExecute();
    int DealAIAfterDemoExecute();
    bool IsDealingAIBeforeDemo() const { return m_next == &CBattleDemoShow::NextDemo && m_waitsForAi; }
    bool IsDealingAIAfterDemo() const { return m_next == &CBattleDemoShow::prepareDemo && m_waitsForAi; }
    void DealAIActionWhileBattlerDie(int index) override { performRoundAi(index); }
    void DealAIActionBeforeBattleEnd();

private:
    using Step = void (CBattleDemoShow::*)();

    /// In place of whatever was to come next.
    void after(int milliseconds, Step step);
    /// What fails is over, and the next demo follows.
    void goOn(Step step);
    void addWaitingBattlers(bool hidden);
    void showBattlers();

    void beginRound();
    void awaitCommands();
    void getReady();
    void prepareDemo();
    void beginDemo();
    void finishDemo();
    void endRound(std::deque<stBattleDemoScript>& demos);
    bool performRoundAi(int executeTime);
    int waitForAi(int executeTime, Step then);

    std::vector<stBattlerData> m_waitingBattlers;
    std::map<int, std::deque<stBattleDemoScript>> m_demos;
    std::map<int, RoundAiActions> m_roundAi;
    std::map<int, stRoundStartData> m_roundStarts;
    std::map<int, int> m_endAi;
    std::vector<base::Weak<CBattleIllusion>> m_swords;

    Step m_next = nullptr;
    int m_wait = 0;
    bool m_waitsForAi = false;
    /// From `InitBattler` to the end.
    bool m_onStage = false;
    stBattleDemoScript m_demo;
    int m_demoIndex = 0;
    bool m_magicPlays = false;
};

inline base::Maybe<CBattleDemoShow> GetDemoShowManager()
{
    return CBattleDemoShow::GetInstance();
}
