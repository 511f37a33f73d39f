/*
 * Sends the commands of the character and the pet, and remembers them so that the automatic fight
 * can repeat them. A command given by hand enters at SendBattleCommand, is completed by commandFor
 * and leaves through send, which then ends the choosing for that fighter. SendAutoCommand takes
 * the same last step with what m_commands keeps for the fighter whose turn it is. Whether the
 * fight is automatic is held in m_automatic, and setAutomatic changes it and tells the script
 * dialog.
 */
#include "app/script/calls.h"
#include "app/session/send.h"
#include "app/settings/game_config.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/items/role_item.h"
#include "game/role/role.h"
#include "game/role/skills/skill_kinds.h"
#include "protocol/battle.h"
#include "ui/tips/tips.h"

namespace {

struct CommandText {
    enumBattleOperate operation;
    int text;
};

constexpr CommandText kCommandTexts[] = {{eAttackOperate, 743}, {eDefenceOperate, 744}, {eCatchOperate, 682}};

int setting(const wchar_t* key)
{
    return GetGameConfigManager()->GetConfigValue(key);
}

} // namespace

void CBattleManager::SendBattleCommand(int target, enumBattleOperate operation, bool useDefault)
{
    // Cleared even when the command is then dropped, because the player has shown to be there.
    // Otherwise checkForIdlePlayer would switch the automatic fight on.
    m_playerIsIdle = false;
    if (!IsInBattleOperate())
        return;
    const enumMainBattler who = GetOperateMainBatterType();
    const Command command = commandFor(target, operation, useDefault);

    Commands& kept = m_commands[who];
    if (operation == eAttackOperate || operation == eDefenceOperate)
        kept.choice = operation == eAttackOperate ? kAttackCommand : kDefendCommand;
    // Tests the completed command, not the requested operation: a skill request with no skill set
    // has become an attack by now. An item or a summon is sent but leaves the kept command alone.
    if (CanSaveToDefaultOperate(static_cast<enumBattleOperate>(command.operation), command.target)) {
        kept.automatic = command;
        if (operation == eSkillOperate)
            kept.choice = command.id;
    }
    send(who, command, false);
}

CBattleManager::Command CBattleManager::commandFor(int target, enumBattleOperate operation, bool useDefault) const
{
    // The target is turned once here, from the client's numbering to the one that is sent, and the
    // cases below reuse it. The attack is also the fallback when no item or skill is selected.
    const Command attack{eAttackOperate, turned(target), 0};
    switch (operation) {
    case eItemOperate: return m_selectedItem ? Command{operation, attack.target, m_selectedItem->GetKey()} : attack;
    case eSummonOperate: return {operation, attack.target, m_summonId};
    case eSkillOperate: {
        const int skill = useDefault ? GetDefaultSkillID() : m_selectedSkill;
        return skill != 0 ? Command{operation, attack.target, skill} : attack;
    }
    default: return {operation, attack.target, 0};
    }
}

void CBattleManager::SendAutoCommand(bool isAuto)
{
    m_playerIsIdle = false;
    // The turn is asked anew on each pass, since send can move the state from the character to the
    // pet. With the character first, one call can serve both.
    for (const enumMainBattler who : {eMainBattlerChar, eMainBattlerPet}) {
        if (m_watching || GetOperateMainBatterType() != who)
            continue;
        Commands& kept = m_commands[who];
        const bool choseNoSkill = kept.choice == kAttackCommand || kept.choice == kDefendCommand;
        const enumBattleOperate plainOperation = kept.choice == kAttackCommand ? eAttackOperate : eDefenceOperate;
        // The character's attack and defence go out as if they were given by hand.
        if (choseNoSkill && who == eMainBattlerChar)
            return SendBattleCommand(0, plainOperation);

        // A copy, so that clearing the target below does not change the kept command.
        Command command = kept.automatic;
        if (isAuto)
            command.target = 0;
        // The choice outranks the kept command: attack and defence replace it, and a positive
        // choice is used as a skill id. Otherwise the kept command goes out and its id becomes the
        // choice.
        if (choseNoSkill)
            command = {plainOperation, command.target, 0};
        else if (kept.choice > 0)
            command = {eSkillOperate, command.target, kept.choice};
        else
            kept.choice = command.id;
        send(who, command, isAuto);
    }
}

void CBattleManager::send(enumMainBattler who, const Command& command, bool isAuto)
{
    kestal::gsp::battle::CSendAction action;
    action.operation.operatetype = command.operation;
    action.operation.aim = command.target;
    action.operation.operateid = command.id;
    action.ischaracter = who == eMainBattlerChar;
    action.isauto = isAuto;
    // Sent before the choosing ends, because FinishBattleOperate may at once open the pet's turn.
    Send(action);
    FinishBattleOperate(who);
}

// Expects the target in the sent numbering and turns it back for IsEnemy. An attack is kept if it
// has no target (0) or aims at an enemy, so an attack on the own side is never repeated.
bool CBattleManager::CanSaveToDefaultOperate(enumBattleOperate operation, int target) const
{
    if (operation == eAttackOperate)
        return target == 0 || IsEnemy(turned(target));
    return operation == eSkillOperate || operation == eDefenceOperate || operation == eCatchOperate;
}

void CBattleManager::BeginAutoOperate()
{
    setAutomatic(true);
}

void CBattleManager::EndAutoOperate()
{
    // Must come first: askForCommand opens no dialog while m_automatic is set.
    setAutomatic(false);
    reopenCommands();
}

// Starts again with the character, even if the pet was choosing.
void CBattleManager::reopenCommands()
{
    if (!m_watching &&
        (m_state == eBattleStateOperateChar || m_state == eBattleStateOperatePet || m_state == eBattleStateDemoOperate))
        askForCommand(eMainBattlerChar);
}

void CBattleManager::setAutomatic(bool on)
{
    // For a watcher the argument does not count, and a setting other than 0 means automatic.
    m_automatic = m_watching ? setting(L"battle") != 0 : on;
    CallScriptFunction("BattleAutoFightDlg.CSetAutoFight", m_automatic);
}

// Tests the mark before setting it again, so it asks whether a command came since the previous
// call. If round 2 passes without one, the mark set at the script of round 1 still stands when the
// script of round 2 arrives, and the automatic fight begins.
void CBattleManager::checkForIdlePlayer()
{
    if (m_playerIsIdle)
        BeginAutoOperate();
    m_playerIsIdle = true;
}

void CBattleManager::applySettings()
{
    // They are applied for other reasons, too, and then what the player has switched since must stay.
    const int timesSet = GetGameConfigManager()->timesSet(L"battle");
    // Stores the new count and compares the old one in a single step. If the count was 3 and still
    // is 3, the setting was not touched and nothing changes.
    if (std::exchange(m_settingApplied, timesSet) == timesSet)
        return;
    const bool wasAutomatic = m_automatic;
    setAutomatic(setting(L"battle") == 1);
    if (wasAutomatic && !m_automatic)
        reopenCommands();
}

// Carries a changed skill level into what the pet repeats. With skill 4103, a kept 4102 is
// replaced because both give 41 when divided by 100, while 4201 gives 42 and stays.
void CBattleManager::followPetSkill(int skill)
{
    // The levels of one skill differ in their last two digits.
    constexpr int kLevels = 100;
    Commands& pet = m_commands[eMainBattlerPet];
    for (int* used : {&pet.automatic.id, &pet.choice})
        if (*used > kDefendCommand && *used / kLevels == skill / kLevels)
            *used = skill;
}

std::wstring CBattleManager::GetAutoCommandDescribe(enumMainBattler who) const
{
    // A skill is not in the table, so its text comes back empty. The test for eMainBattlerMax
    // stands before the lookup because that value names no fighter.
    for (const CommandText& known : kCommandTexts)
        if (who != eMainBattlerMax && known.operation == m_commands[who].automatic.operation)
            return StringText(known.text);
    return {};
}

std::wstring CBattleManager::GetCurrentAutoOperateCommand() const
{
    const std::wstring ofCharacter = GetAutoCommandDescribe(eMainBattlerChar);
    return fightingPet() ? ofCharacter + L" | " + GetAutoCommandDescribe(eMainBattlerPet) : ofCharacter;
}

int CBattleManager::GetDefaultSkillID() const
{
    const enumMainBattler who = GetOperateMainBatterType();
    // While nobody is choosing, the selected skill stands in for the default one.
    // SetDefaultSkillID picks its place by the same rule, so both must change together.
    return who == eMainBattlerMax ? m_selectedSkill : m_commands[who].defaultSkill;
}

void CBattleManager::SetDefaultSkillID(int skill)
{
    const enumMainBattler who = GetOperateMainBatterType();
    (who == eMainBattlerMax ? m_selectedSkill : m_commands[who].defaultSkill) = skill;
}

void CBattleManager::SetSelectedItem(CRoleItem* item)
{
    m_selectedItem = item;
}
