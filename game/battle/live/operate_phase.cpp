/*
 * Runs the part of a round in which commands are chosen, first for the character and then for the
 * pet. BeginBattleOperate opens a turn, askForCommand sets the state and shows the dialog, and
 * FinishBattleOperate with a fighter closes it and moves on to the pet or to waiting. Meanwhile
 * BattleOperateRun counts m_operateTime down and sends the automatic command or calls timeOut.
 * Whose turn it is follows from m_state alone.
 */
#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "game/battle/battler/battler.h"
#include "game/battle/demo/magic/magic_control.h"
#include "game/battle/dialogs/battle_bag.h"
#include "game/battle/dialogs/command_bar.h"
#include "game/battle/dialogs/skill_panel.h"
#include "game/battle/live/battle_manager.h"
#include "game/npc/guide/guide.h"
#include "game/role/data/attributes.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/social/chat/windows/chat_window.h"

namespace {

/// The automatic fight leaves the player this long to switch it off.
constexpr int kAutoCommandDelay = 500;
/// Among the usable skills, behind attack and defence.
constexpr size_t kFirstRealSkill = 2;

/// A round that the player is to fight by hand, with a guide.
struct Lesson {
    int battle;
    int round;
    int lowestLevel;
    int highestLevel;
    int guide;
    // Whether the chat window is hidden when the lesson starts.
    bool hidesChat = false;
};
// Both ends of the level range count. In battle 8027, round 2, level 10 gets guide 30009 and level
// 11 gets none. The last lesson has no upper limit.
constexpr Lesson kLessons[] = {
    {8027, 1, 0, 10, 30006}, {8027, 2, 0, 10, 30009}, {2268, 1, 70, std::numeric_limits<int>::max(), 30062, true}};

// Zero means that nobody was found, so it also serves as the mark that the search is still open.
int firstIndexOn(const BattleField& field, bool (*isOnSide)(int))
{
    int first = 0;
    field.forEachBattler([&](const CBattler& battler) {
        if (first == 0 && isOnSide(battler.GetBattleID()))
            first = battler.GetBattleID();
    });
    return first;
}

} // namespace

void CBattleManager::BeginBattleOperate(enumMainBattler who)
{
    // A watcher gives no commands, so only the state and the round move on.
    if (m_watching) {
        advanceTo(eBattleStateOperateChar);
        return countRound();
    }
    if (who == eMainBattlerChar) {
        forEachBattler([](CBattler& battler) { battler.ClientSetOperateState(eOperateStatePrepare); });
        // Counted on the character's turn only, or a round with a pet would count twice.
        countRound();
    }
    askForCommand(who);
    // Needs the round counted and the state set: the lesson is found by m_round, and
    // EndAutoOperate reopens the dialog only in a choosing state.
    if (who == eMainBattlerChar)
        startLesson();
}

void CBattleManager::startLesson()
{
    const auto lesson = std::ranges::find_if(kLessons, [this, level = mainRoleLevel()](const Lesson& one) {
        return one.battle == GetBattleID() && one.round == m_round && level >= one.lowestLevel &&
               level <= one.highestLevel;
    });
    if (lesson == std::end(kLessons))
        return;
    EndAutoOperate();
    if (CChatOutputDialog* chat = CChatOutputDialog::GetSingleton(); lesson->hidesChat && chat && chat->IsVisible())
        chat->SetVisible(false);
    startGuide(lesson->guide);
}

void CBattleManager::countRound()
{
    ++m_round;
    GetBattleMagicControl()->UpdateBattleEffectPrintLife();
    CallScriptFunction("LuaBattleUIManager.ChangeBattleRound", m_round);
}

void CBattleManager::askForCommand(enumMainBattler who)
{
    if (!isRunning())
        return;
    const bool forPet = who == eMainBattlerPet;
    GetGameOperateState()->ResetBattleCursor();
    // The bool serves as the index, so this relies on the character being entry 0 and the pet
    // entry 1.
    m_selectedSkill = m_commands[forPet].defaultSkill;
    // Set even in the automatic fight, where no dialog opens, because SendAutoCommand reads the
    // turn from it.
    SetBattleState(forPet ? eBattleStateOperatePet : eBattleStateOperateChar);
    if (m_automatic)
        return;
    if (forPet)
        CallScriptFunction("PetOperateDlg.GetSingletonDialogAndShowIt");
    else if (const auto bar = CCharacterOperateDlg::GetSingletonDialogAndShowIt())
        bar->InitOperateBtnEnbale();
}

void CBattleManager::FinishBattleOperate(enumMainBattler who)
{
    if (who == eMainBattlerMax || !isRunning())
        return;
    endChoosing();
    if (who == eMainBattlerChar)
        CloseCharacterOperateDlg();
    else
        ClosePetOperateDlg();

    // Only the character's end can open the pet's turn. After the pet, or without one, the
    // choosing is over.
    if (who == eMainBattlerChar && mainPet())
        BeginBattleOperate(eMainBattlerPet);
    else
        advanceTo(eBattleStateWait);
}

// Closes both dialogs but leaves m_state as it is, so timeOut can still have a command sent for
// the turn that ran out.
void CBattleManager::FinishBattleOperate()
{
    endChoosing();
    CloseCharacterOperateDlg();
    ClosePetOperateDlg();
}

void CBattleManager::endChoosing()
{
    if (isRunning())
        GetGameOperateState()->ResetBattleCursor();
    // Without this the next command could use a skill picked for the other fighter. askForCommand
    // fills in the default again.
    m_selectedSkill = 0;
    CBattleSkillTip::OnExit();
    CBattleSkillPanel::OnExit();
    if (CBattleBagDialog* bag = CBattleBagDialog::GetSingleton())
        bag->SetVisible(false);
}

void CBattleManager::CloseCharacterOperateDlg()
{
    CCharacterOperateDlg::OnExit();
    CallScriptFunction("NuQiSkillOperateDlg.DestroyDialog");
    CallScriptFunction("BattlePetSummonDlg.DestroyDialog");
}

void CBattleManager::ClosePetOperateDlg()
{
    CallScriptFunction("PetOperateDlg.DestroyDialog");
}

void CBattleManager::CloseAllBattleDialog()
{
    ClosePetOperateDlg();
    CloseCharacterOperateDlg();
    CBattleSkillPanel::OnExit();
    CBattleBagDialog::OnExit();
}

void CBattleManager::ResetOperateTime(int seconds)
{
    // 30 seconds become 30000.
    m_operateTime = truncated(seconds * 1000.0);
}

void CBattleManager::BattleOperateRun(int, int delta)
{
    m_operateTime -= delta;
    if (m_watching) {
        if (m_operateTime < 0)
            advanceTo(eBattleStateWait);
    } else if (m_state == eBattleStateDemoOperate) {
        // The clock runs on in this state, but nothing is sent and no time runs out.
        return;
    } else if (m_operateTime < 0 || m_operateTime > kOperateTime) {
        // A time above kOperateTime ends the choosing just as a negative one does.
        timeOut();
    } else if (m_automatic && m_operateTime <= kOperateTime - kAutoCommandDelay) {
        // Waits until 500 of the full time have gone. If the round was given at least that much
        // less than kOperateTime, the command goes out on the first run.
        SendAutoCommand(true);
    }
}

void CBattleManager::timeOut()
{
    FinishBattleOperate();
    finishGuide();
    // Gives the automatic fight a fresh clock. Left below zero, the next run would time out again
    // instead of sending a command.
    m_operateTime = kOperateTime;

    std::vector<int> skills;
    GetRoleSkillManager()->GetCanUseSkills(skills);
    // With just attack and defence in the list there is no real skill, and the earlier choice
    // stays. The pet's list is used from its first entry.
    if (skills.size() > kFirstRealSkill)
        SetManulSkillID(skills[kFirstRealSkill]);
    CRoleSkillManager::GetPetSkills(skills);
    if (!skills.empty())
        SetPetSkillID(skills.front());
    BeginAutoOperate();
}

void CBattleManager::SetBattlerOperateStateNull()
{
    forEachBattler([](CBattler& battler) {
        battler.ClientSetOperateState(eOperateStateNull);
        battler.SetDemoShowEnd(false);
    });
}

enumMainBattler CBattleManager::GetOperateMainBatterType() const
{
    // eMainBattlerMax stands for nobody choosing, and callers must test for it before using the
    // result as an index.
    return m_state == eBattleStateOperateChar ? eMainBattlerChar
           : IsMainPetOperate()               ? eMainBattlerPet
                                              : eMainBattlerMax;
}

int CBattleManager::GetOperateMainBatterID() const
{
    return m_state == eBattleStateOperateChar ? GetMainBattleCharID() : IsMainPetOperate() ? GetMainBattlePetID() : 0;
}

bool CBattleManager::IsFriend(int index) const
{
    return GetOperateMainBatterType() != eMainBattlerMax && battle_index::isFriendly(index) && !IsMySelf(index);
}

int CBattleManager::GetFirstEnemyID() const
{
    return firstIndexOn(*this, battle_index::isEnemy);
}

int CBattleManager::GetFirstFriendID() const
{
    // Gives 0 outside a turn, unlike GetFirstEnemyID, which looks at any time.
    return GetOperateMainBatterType() == eMainBattlerMax ? 0 : firstIndexOn(*this, battle_index::isFriendly);
}
