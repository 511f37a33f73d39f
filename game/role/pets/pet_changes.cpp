/*
 * Applies changes to the role's own pets and tells the rest of the game. The refresh methods find
 * the pet by key, write the new data and then fire, so a listener that looks the pet up sees the
 * new state; m_lastChangedPet tells it which pet was touched. FirePetDataChange, FirePetNameChange
 * and FireRemovePetNotify send a change out twice, first through an event and then to the
 * observers in a notify set.
 */
#include "config/pet.h"
#include "game/battle/battle.h"
#include "game/battle/live/battle_manager.h"
#include "game/role/data/role_data.h"
#include "game/scene/game_scene.h"
#include "game/scene/objects/npcs/pet.h"

using namespace kestal::gsp;
using kestal::notifySet;

namespace {

constexpr int kAwakeSkillType = 2;

/// False when it is there already.
bool addTo(CMainRoleDataManager::PetColumn& column, const stMainPetData& pet)
{
    if (std::ranges::count(column, pet.key, &stMainPetData::key) > 0)
        return false;
    column.push_back(pet);
    return true;
}

} // namespace

void CMainRoleDataManager::AddMyPet(const stMainPetData& pet, int column)
{
    // Indexing m_pets would create a missing column, so contains is asked first. An unknown column
    // or a pet that is already there changes nothing and fires nothing.
    if (!m_pets.contains(column) || !addTo(m_pets[column], pet))
        return;
    m_lastChangedPet = pet.key;
    // The shown pet's key may have been set before the pet itself was added, so the scene is
    // refreshed once its data is there.
    if (column == kCarriedPets && pet.key == m_role.showpet)
        GetScene()->RefreshMyShowPet();
    firePetNumChange(column);
}

void CMainRoleDataManager::AddMyPetList(const std::vector<Pet>& pets, int column)
{
    if (!m_pets.contains(column))
        return;
    // This has to be a copy: the next step empties the column, and the old keys are needed below
    // to tell who stayed and who left.
    const PetColumn before = GetPets(column);
    ClearPetList(column);
    // Nobody is told before all are there: a page would take its chosen pet for one that has left.
    for (const Pet& pet : pets)
        if (addTo(m_pets[column], stMainPetData(pet)))
            m_lastChangedPet = pet.key;
    // FindMyPetByID finds carried pets only, so filling another column never refreshes the shown
    // pet.
    if (FindMyPetByID(m_role.showpet, column))
        GetScene()->RefreshMyShowPet();
    firePetNumChange(column);
    // With no carried pets before, nobody can have changed or left, and the count event is enough.
    if (column != kCarriedPets || before.empty())
        return;
    // If pets 3 and 5 were there and 5 and 9 are now, 3 is reported as removed and 5 as changed.
    // Pet 9 is announced only by the count event above.
    for (const stMainPetData& pet : before)
        FindMyPetByID(pet.key) ? FirePetDataChange(pet.key) : FireRemovePetNotify(pet.key);
    if (GetBattlePet())
        EventBattlePetDataChange.Bingo();
}

void CMainRoleDataManager::ClearPetList(int column)
{
    if (m_pets.contains(column))
        m_pets[column].clear();
}

bool CMainRoleDataManager::RemovePetByID(int key, int column)
{
    m_lastChangedPet = key;
    // remove_if returns how many pets it took out, so 0 means that the key wasn't in the column
    // and no event follows.
    if (!m_pets.contains(column) || !m_pets[column].remove_if([key](const auto& pet) { return pet.key == key; }))
        return false;
    firePetNumChange(column);
    // Leaving another column changes only that column's count; observers of removals hear of
    // carried pets alone.
    if (column == kCarriedPets)
        FireRemovePetNotify(key);
    return true;
}

void CMainRoleDataManager::firePetNumChange(int column)
{
    // Each column has its own event, and a column outside these three fires none.
    switch (column) {
    case kCarriedPets: return EventPetNumChange.Bingo();
    case kSecondPetColumn: return EventColumn2PetNumChange.Bingo();
    case kThirdPetColumn: return EventColumn3PetNumChange.Bingo();
    }
}

void CMainRoleDataManager::UpdateShowPet(int key)
{
    m_role.showpet = key;
    EventShowPetChange.Bingo();
}

void CMainRoleDataManager::UpdatePetName(int64_t ownerId, int key, const std::wstring& name)
{
    // The role's own pet is found by its key. Another player's pet is known only as an object in
    // the scene, so it is found by its owner and the key isn't used.
    if (stMainPetData* pet = IsPlayerSelf(ownerId) ? FindMyPetByID(key) : nullptr) {
        m_lastChangedPet = key;
        pet->name = name;
        FirePetNameChange(key);
    } else if (CPet* shown = IsPlayerSelf(ownerId) ? nullptr : GetScene()->FindPetByMasterID(ownerId)) {
        // SetAttribute takes a whole record, so the current one is copied and only the name
        // replaced.
        stMapPetData renamed = shown->GetData();
        renamed.showpetname = name;
        shown->SetAttribute(renamed);
    }
}

void CMainRoleDataManager::RefreshPet(const Pet& sent)
{
    if (stMainPetData* pet = FindMyPetByID(sent.key)) {
        pet->Refresh(sent);
        m_lastChangedPet = sent.key;
        if (pet == GetBattlePet())
            EventBattlePetDataChange.Bingo();
        FirePetDataChange(sent.key);
    }
}

void CMainRoleDataManager::RefreshPetAttributes(int key, int column, const std::map<int, float>& values)
{
    stMainPetData* pet = FindMyPetByID(key, column);
    if (!pet)
        return;
    for (const auto& [attribute, value] : values)
        pet->RefreshAttribute(attribute, value);
    m_lastChangedPet = key;
    // Listeners for the battle pet are told in addition to those for pets in general, and the main
    // pet's attribute event fires only while a battle runs.
    if (key == m_role.fightpet) {
        EventBattlePetDataChange.Bingo();
        if (isBattleRunning())
            EventMainPetAttributeChange.Bingo();
    }
    FirePetDataChange(key);
}

void CMainRoleDataManager::RefreshPetScore(int key, int score)
{
    if (stMainPetData* pet = FindMyPetByID(key)) {
        pet->score = score;
        m_lastChangedPet = key;
        FirePetDataChange(key);
    }
}

void CMainRoleDataManager::RefreshPetExp(int key, int64_t exp)
{
    stMainPetData* pet = FindMyPetByID(key);
    if (!pet)
        return;
    pet->curexp = exp;
    m_lastChangedPet = key;
    FirePetDataChange(key);
    if (key == m_role.fightpet)
        EventBattlePetDataChange.Bingo();
}

void CMainRoleDataManager::RefreshPetSkills(int key, const PetSkills& skills, const std::map<int, int64_t>& expiries)
{
    stMainPetData* pet = FindMyPetByID(key);
    if (!pet)
        return;
    m_lastChangedPet = key;
    // The first skill's type decides for the whole list, and awake skills leave the ordinary ones
    // and their expiries alone. An empty list has no type to test, so it falls through and clears
    // the ordinary skills.
    if (!skills.empty() && skills.front().skilltype == kAwakeSkillType) {
        pet->awakeskills = skills;
        return EventPetAwakeSkillChange(key);
    }
    pet->skills = skills;
    pet->skillexpires = expiries;
    // Backwards, so that the first level in the list is the one that stays.
    if (pet == GetBattlePet())
        for (auto skill = skills.rbegin(); skill != skills.rend(); ++skill)
            GetBattleManager()->followPetSkill(skill->skillid);
    EventPetSkillChange(key);
}

void CMainRoleDataManager::RefreshPetStar(int key, int star, int petXuemai, int roleXuemai)
{
    stMainPetData* pet = FindMyPetByID(key);
    if (!pet)
        return;
    // This must be compared before SetStar overwrites starId; afterwards the two would be equal
    // and no rise would be noticed.
    const bool rose = star > pet->starId;
    pet->SetStar(star);
    pet->attributes[AttrType::PET_XUEMAI] = petXuemai;
    m_role.attributes[AttrType::PET_XUEMAI] = roleXuemai;
    EventSRsqStar.Bingo();
    // Its colour and skill places follow the star.
    notifySet<CPetDataChangeNotify>().FireNotify(&CPetDataChangeNotify::OnPetDataChangeNotify, key);
    // A star that stays the same or falls has been stored and reported by now; the rest is for a
    // rise only.
    if (!rose)
        return;
    EventStarUp(key);
    // The look is refreshed only if the role's pet is really in the scene, since showpet alone
    // doesn't prove that.
    if (key == m_role.showpet && GetScene()->FindPetByMasterID(m_role.roleid))
        GetScene()->RefreshMyShowPet();
}

void CMainRoleDataManager::AddMyPetTuibianNum(int key)
{
    stMainPetData* pet = FindMyPetByID(key);
    // The limit comes from row 1 of the table and the count stops there: with a limit of 3, a
    // count of 2 becomes 3 and then stays.
    if (pet && pet->vicenum < pet::GetCPettbtimesTableInstance().getRecorder(1).pettbtimes)
        ++pet->vicenum;
}

void CMainRoleDataManager::SetMyPetColor(int key, int viceId, int flag)
{
    if (stMainPetData* pet = FindMyPetByID(key)) {
        pet->viceid = viceId;
        // RefreshShape prefers viceid over baseid when it picks the model, so viceid has to be set
        // before this call.
        pet->RefreshShape();
        pet->SetPetColor(viceId, flag);
    }
}

void CMainRoleDataManager::FirePetDataChange(int key)
{
    EventPetDataChange(key);
    notifySet<CPetDataChangeNotify>().FireNotify(&CPetDataChangeNotify::OnPetDataChangeNotify, key);
}

void CMainRoleDataManager::FirePetNameChange(int key)
{
    EventPetNameChange(key);
    notifySet<CPetNameChangeNotify>().FireNotify(&CPetNameChangeNotify::OnPetNameChangeNotify, key);
}

void CMainRoleDataManager::FirePetLockChange(int key)
{
    // Unlike data and name changes, a lock change has no event here and reaches only the observers
    // in the set.
    notifySet<CPetLockStateChangeNotify>().FireNotify(&CPetLockStateChangeNotify::OnPetLockStateChangeNotify, key);
}

void CMainRoleDataManager::FireRemovePetNotify(int key)
{
    EventRemovePet(key);
    notifySet<CRemovePetNotify>().FireNotify(&CRemovePetNotify::OnRemovePetNotify, key);
}
