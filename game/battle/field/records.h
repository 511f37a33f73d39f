#pragma once

#include "protocol/battle_records.h"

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
    return owner + 5;
}

constexpr int ownerOf(int pet)
{
    return pet - 5;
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
    eAttackOperate = kestal::gsp::battle::Operation::ATTACK,
    eSkillOperate = kestal::gsp::battle::Operation::SKILL,
    eItemOperate = kestal::gsp::battle::Operation::ITEM,
    eDefenceOperate = kestal::gsp::battle::Operation::DEFENCE,
    eProtectOperate = kestal::gsp::battle::Operation::PROTECT,
    eSummonOperate = kestal::gsp::battle::Operation::SUMMON,
    eRecallOperate = kestal::gsp::battle::Operation::RECALL,
    eCatchOperate = kestal::gsp::battle::Operation::CATCH,
    eRunawayOperate = kestal::gsp::battle::Operation::ESCAPE,
    eRestOperate = kestal::gsp::battle::Operation::REST,
    eSpecialOperate = kestal::gsp::battle::Operation::SPECIAL,
    eSummonInstant = kestal::gsp::battle::Operation::SUMMON_AT_ONCE,
    eEscapeInstant = kestal::gsp::battle::Operation::ESCAPE_AT_ONCE,
    eOperateFailure = kestal::gsp::battle::Operation::FAILURE,
    eAIBattleEnd = kestal::gsp::battle::Operation::BATTLE_END,
    eEnvironmentDemo = kestal::gsp::battle::Operation::ENVIRONMENT,
    eEnvironmentChange = kestal::gsp::battle::Operation::ENVIRONMENT_CHANGE,
    eRoundEndDemo = kestal::gsp::battle::Operation::ROUND_END,
};

enum enumOperateState : int { eOperateStateNull, eOperateStatePrepare, eOperateStateWait, eOperateStateFallLine };

enum enumBattlerType : int { eBattlerCharacter = 1, eBattlerPet, eBattlerCreeps, eBattlerNpc, eBattlerBroken };

/// Bits.
enum enumBattleResult : int {
    eBattleResultHPChange = kestal::gsp::battle::ResultBits::HP_CHANGE,
    eBattleResultMPChange = kestal::gsp::battle::ResultBits::MP_CHANGE,
    eBattleResultDefence = kestal::gsp::battle::ResultBits::DEFENCE,
    eBattleResultDodge = kestal::gsp::battle::ResultBits::DODGE,
    eBattleResultDeath = kestal::gsp::battle::ResultBits::DEATH,
    eBattleResultSummonback = kestal::gsp::battle::ResultBits::RECALLED,
    eBattleResultRunaway = kestal::gsp::battle::ResultBits::ESCAPED,
    eBattleResultSeized = kestal::gsp::battle::ResultBits::CAUGHT,
    eBattleResultRelive = kestal::gsp::battle::ResultBits::REVIVED,
    eBattleResultSummon = kestal::gsp::battle::ResultBits::SUMMONED,
    eBattleResultRest = kestal::gsp::battle::ResultBits::REST,
    eBattleResultULHPChange = kestal::gsp::battle::ResultBits::HP_LIMIT_CHANGE,
    eBattleResultFlyOut = kestal::gsp::battle::ResultBits::FLIES_OUT,
    eBattleResultGhost = kestal::gsp::battle::ResultBits::GHOST,
    eBattleResultParry = kestal::gsp::battle::ResultBits::PARRY,
    eBattleResultCritic = kestal::gsp::battle::ResultBits::CRITICAL,
    eBattleResultSPChange = kestal::gsp::battle::ResultBits::SP_CHANGE,
    eBattleResultShowInfo = kestal::gsp::battle::ResultBits::SHOWS_INFO,
    eBattleResultRiseHalf = kestal::gsp::battle::ResultBits::RISES_HALF,
    eBattleResultRiseFull = kestal::gsp::battle::ResultBits::RISES_WHOLE,
    eBattleResultImmunity = kestal::gsp::battle::ResultBits::IMMUNE,
    eBattleResultGlow = kestal::gsp::battle::ResultBits::GLOW,
    eBattleResultRebirth = kestal::gsp::battle::ResultBits::REBIRTH,
    eBattleResultScriptEffect = kestal::gsp::battle::ResultBits::SCRIPT_EFFECT,
    eBattleResultWard = kestal::gsp::battle::ResultBits::WARD,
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
