#pragma once

#include "game/battle/field/field.h"
#include "game/battle/scenery/transition.h"

/// A field that AI actions can play on: they talk, change models, ground and music, and show effects.
class BattleScenery : public BattleField, public BattleTransition {
public:
    /// A missing row does nothing; without its battler an action plays what needs none.
    void DealAIAction(const stBattleAIAction& action) { performAi(action.BattlerID, action.AIActionID); }
    /// Rows of the AI table by battle index.
    void DealAIActionMap(const std::map<int, int>& actions);
    /// "name:x,y;…": on the battler, or at that point of the view if it isn't (0, 0) or there is no battler.
    static void PlayAIEffect(const std::wstring& effects, CBattler* battler);

protected:
    explicit BattleScenery(Kind kind);

private:
    void performAi(int index, int action);
};

/// The AI actions that wait for their moment in a round.
class RoundAiActions {
public:
    static constexpr int kAnyDemo = -1;

    void add(const stBattleAIAction& action) { m_actions.push_back(action); }
    void clear() { m_actions.clear(); }
    /// Performs and forgets those of that demo and `ExecuteTime`; false when there were none.
    bool perform(BattleScenery& scenery, int demo, int executeTime);

private:
    std::vector<stBattleAIAction> m_actions;
};
