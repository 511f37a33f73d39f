/*
 * Keeps the role's battle pet up to date: which pet fights, its state bits, and its HP, MP and
 * other attributes. A change of pet goes through replaceBattlePet, while the value updates act on
 * what GetBattlePet returns and do nothing without one. Events fire after the data is written, so
 * listeners read the new values.
 */
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"

void CMainRoleDataManager::SetBattlePet(int key)
{
    replaceBattlePet(key);
    if (isBattleRunning())
        EventMainPetAttributeChange.Bingo();
}

void CMainRoleDataManager::ClearBattlePet()
{
    replaceBattlePet(0);
}

void CMainRoleDataManager::replaceBattlePet(int key)
{
    // This runs before fightpet takes the new key, so the mark for having fought goes to the pet
    // that leaves.
    if (isBattleRunning()) {
        GetBattleManager()->forgetPetDefaultSkill();
        SetBattlePetState(ePetStateHasFought);
    }
    GetBattleManager()->ResetPetAutoOperateCommand();
    m_role.fightpet = key;
    EventBattlePetStateChange.Bingo();
}

void CMainRoleDataManager::SetBattlePetState(int state)
{
    // Bits add up until ResetPetState clears them: flown out (2) and has fought (4) together give
    // 6.
    if (stMainPetData* pet = GetBattlePet())
        pet->battlestate |= state;
}

void CMainRoleDataManager::ResetPetState()
{
    for (stMainPetData& pet : m_pets[kCarriedPets])
        pet.battlestate = 0;
}

void CMainRoleDataManager::MainPetMpRecover(bool half)
{
    if (stMainPetData* pet = GetBattlePet()) {
        // The division is in whole numbers, so half of a maximum of 301 is 150.
        pet->attributes[AttrType::MP] = pet->GetValue(AttrType::MAX_MP) / (half ? 2 : 1);
        EventBattlePetDataChange.Bingo();
    }
}

void CMainRoleDataManager::UpdateBattlePetHpChange(int change, int maxChange)
{
    changeBattlePet(AttrType::HP, change, AttrType::MAX_HP, maxChange);
}

void CMainRoleDataManager::UpdateBattlePetMpChange(int change, int maxChange)
{
    changeBattlePet(AttrType::MP, change, AttrType::MAX_MP, maxChange);
}

void CMainRoleDataManager::changeBattlePet(int attribute, int change, int maxAttribute, int maxChange)
{
    if (stMainPetData* pet = GetBattlePet()) {
        int& most = pet->attributes[maxAttribute];
        // The maximum moves first, because the change to the current value below is bounded by the
        // new maximum.
        most = boundedSum(most, maxChange);
        changeWithin(pet->attributes[attribute], change, most);
        EventBattlePetDataChange.Bingo();
    }
}

void CMainRoleDataManager::UpdateMainPetAttribute(const Attributes& values)
{
    if (stMainPetData* pet = GetBattlePet()) {
        for (const auto& [attribute, value] : values)
            pet->attributes[attribute] = value;
        if (values.contains(AttrType::LEVEL)) // it also tells what the next one takes
            pet->RefreshAttribute(AttrType::LEVEL, static_cast<float>(pet->GetLevel()));
        EventBattlePetDataChange.Bingo();
        EventMainPetAttributeChange.Bingo();
    }
}
