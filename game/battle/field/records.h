#pragma once

#include "base/wrapping.h"

#include <cstdint>
#include <list>
#include <map>
#include <string>
#include <vector>

// What a battle is told: who fights, and what happens in a round. All indices are the client's own numbering.

/// A battle index: 1 to 14 on the player's side, 15 to 28 on the other, 31 to 40 for watchers.
namespace battle_index {

inline constexpr int kPerSide = 14;
inline constexpr int kFirstWatcher = 31;
inline constexpr int kLastWatcher = 40;

constexpr bool isFriendly(int index)
{
    return index >= 1 && index <= kPerSide;
}

constexpr bool isEnemy(int index)
{
    return index > kPerSide && index <= 2 * kPerSide;
}

constexpr bool isWatcher(int index)
{
    return index >= kFirstWatcher && index <= kLastWatcher;
}

/// The same place on the other side; an index of no side stays.
constexpr int mirrored(int index)
{
    return isFriendly(index) ? index + kPerSide : isEnemy(index) ? index - kPerSide : index;
}

/// A pet stands five places after its owner. Either may have any index: they come from the server.
constexpr int petOf(int owner)
{
    return base::wrappingSum(owner, 5);
}

constexpr int ownerOf(int pet)
{
    return base::wrappingDifference(pet, 5);
}

} // namespace battle_index

enum enumBattleState : int {
    eBattleStateNull,
    eBattleStateBegin,
    eBattleStateAIBeforeOperate,
    eBattleStateOperateChar,
    eBattleStateOperatePet,
    eBattleStateWait,
    eBattleStateDemo,
    eBattleStateDemoOperate,
    eBattleStateBeforeBattleEnd,
    eBattleStateMax
};

enum enumBattleOperate : int {
    eNullOperate,
    eAttackOperate,
    eSkillOperate,
    eItemOperate,
    eDefenceOperate,
    eProtectOperate,
    eSummonOperate,
    eRecallOperate,
    eCatchOperate,
    eRunawayOperate,
    eRestOperate,
    eSpecialOperate,
    eSummonInstant,
    eEscapeInstant,
    eOperateFailure,
    eAIBattleEnd,
    eEnvironmentDemo,
    eEnvironmentChange,
    eRoundEndDemo
};

enum enumOperateState : int { eOperateStateNull, eOperateStatePrepare, eOperateStateWait, eOperateStateFallLine };

enum enumBattlerType : int { eBattlerCharacter = 1, eBattlerPet, eBattlerCreeps, eBattlerNpc, eBattlerBroken };

/// Bits.
enum enumBattleResult : int {
    eBattleResultHPChange = 1 << 0,
    eBattleResultMPChange = 1 << 1,
    eBattleResultDefence = 1 << 2,
    eBattleResultDodge = 1 << 3,
    eBattleResultDeath = 1 << 4,
    eBattleResultSummonback = 1 << 5,
    eBattleResultRunaway = 1 << 6,
    eBattleResultSeized = 1 << 7,
    eBattleResultRelive = 1 << 8,
    eBattleResultSummon = 1 << 9,
    eBattleResultRest = 1 << 10,
    eBattleResultULHPChange = 1 << 11,
    eBattleResultFlyOut = 1 << 12,
    eBattleResultGhost = 1 << 13,
    eBattleResultParry = 1 << 14,
    eBattleResultCritic = 1 << 15,
    eBattleResultSPChange = 1 << 16,
    eBattleResultShowInfo = 1 << 17,
    eBattleResultRiseHalf = 1 << 18,
    eBattleResultRiseFull = 1 << 19,
    eBattleResultImmunity = 1 << 20,
    eBattleResultGlow = 1 << 21,
    eBattleResultRebirth = 1 << 22,
    eBattleResultScriptEffect = 1 << 23,
    eBattleResultWard = 1 << 24,
};

enum enumMagicPosType : int {
    eMagicPosNull = -1,
    eMagicPosStatic,
    eMagicPosFriend,
    eMagicPosEnemy,
    eMagicPosFly,
    eMagicPosMiddle
};

struct stBattlerData {
    int iBattleID = 0;
    std::wstring strName; ///< empty: the name of its row
    std::wstring strTitle;
    int TitleID = 0;
    int eBattlerType = 0; ///< enumBattlerType
    int8_t bGM = 0;
    int subtype = 0;
    int64_t BattlerDataID = 0; ///< a role, or the row of a pet or monster
    int UpLimitHp = 0;         ///< a monster comes with its level here
    int MaxHp = 0;
    int Hp = 0;
    int iShapeID = 0;
    int level = 0;
    int colorInx = 0;
    int footprint = 0;
    int flags = 0;
    int hairColor = 0;
    int clothesColor = 0;
    int petColorFlag = 0;
    uint32_t weaponColor = 0;
    std::map<int, int> buffdata;
    int eOperateState = eOperateStateNull;
    std::map<char, int> components;
};

struct stBattleBuffResult {
    int battleid = 0;
    int buffid = 0;
    int buffdata = 0; ///< -1 takes it off
};

/// Who does what in a demo, and what it costs them.
struct stBattleDemoAttack {
    int AttackerID = 0;
    int HPConsume = 0;
    int MPConsume = 0;
    int SPConsume = 0;
    int eBattleOperate = eNullOperate;
    int OperatorID = 0;
    int msgid = 0;
    std::list<stBattleBuffResult> listBuff;
};

/// What a demo does to one target, and to those who take part in it.
struct stBattleDemoResult {
    int TargetID = 0;
    int HPChange = 0;
    int MPChange = 0;
    int MaxHPChange = 0;
    int SPChange = 0;
    int eTargetResult = 0;
    int ReturnHurtEffect = 0;
    int AttackBackEffect = 0;
    int StealHPEffect = 0;
    int StealMPEffect = 0;
    int eAttackerResult = 0;
    int ProtecterID = 0;
    int ProtectHPChange = 0;
    int eProtecterResult = 0;
    int AssisterID = 0;
    int ProtectMaxHPChange = 0;
    int ReturnHurtMaxHP = 0;
    std::list<stBattleBuffResult> listBuff;
    bool bgeneresult = false; ///< applied already
    int hitnum = 1;
    int EveryHitHP = 0;
    int EveryProtectHitHP = 0;
    int eUseAction = 0;
    int effectKey = -1;
    int stageGroup = 1;
};

/// One battler's turn.
struct stBattleDemoScript {
    stBattleDemoAttack stMagicCasting;
    std::vector<stBattleDemoResult> listResult;
    std::vector<stBattlerData> listBattler; ///< those who join
    std::map<int, int> roleAttributes;
    std::map<int, int> petAttributes;
};

struct stBattleAIAction {
    static constexpr int kBeforeDemo = -1;
    static constexpr int kAfterDemo = 0;

    int DemoIndex = 0;
    int ExecuteTime = 0; ///< one of the two above, or the index of the battler at whose death it plays
    int BattlerID = 0;
    int AIActionID = 0;
};

/// A playing speed that times can be divided by.
constexpr float usableSpeedRate(float rate)
{
    constexpr float kSlowest = 0.01f, kFastest = 100;
    return rate > kFastest ? kFastest : rate >= kSlowest ? rate : 1;
}
