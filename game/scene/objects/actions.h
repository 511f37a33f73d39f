#pragma once

#include <string>

enum enumActionType : int {
    eActionNull,
    eActionStand,
    eActionStandRandom,
    eActionBattleStand,
    eActionWalk,
    eActionRun,
    eActionBattleRun,
    eActionOnHit1,
    eActionAttack,
    eActionMagic1,
    eActionRunaway,
    eActionDefence,
    eActionDodge,
    eActionDying,
    eActionDeath,
    eActionRoll,
    eActionAttackSpecial1,
    eActionRunSpecial,
    eActionKneelDown,
    eActionKneel,
    eActionMagic2,
    eActionMagic3,
    eActionAttackSpecial2,
    eActionMagicEx,
    eActionOnHit2,
    eActionOnHit3,
    eActionJump,
    eActionJumpSecond,
    eActionBattleRush,
    eActionBattleJump,
    eActionArrowFly,
    eActionBattleStandEnter,
    eActionBattleStandReady,
    eActionAnger,
    eActionCry,
    eActionDance,
    eActionHappy,
    eActionHello,
    eActionRestDown,
    eActionSurprise,
    eActionThank,
    eActionRest,
    eActionBoatStand1,
    eActionBoatRun1,
    eActionBoatRun2,
    eActionBoatStand2,
    eActionMax,
};

/// What the sprites of each family call an action. An empty name plays nothing.
struct ActionNames {
    std::wstring plain;
    std::wstring component;
    std::wstring creature; ///< a composed figure that is no player's model
    std::wstring player;
    std::wstring preview;
    std::wstring riding = {}; ///< empty where riding makes no difference
};

/// All empty for a number that is no action.
const ActionNames& namesOf(enumActionType action);

constexpr bool isBoatAction(enumActionType action)
{
    return action >= eActionBoatStand1 && action <= eActionBoatStand2;
}
