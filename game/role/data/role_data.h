#pragma once

#include "app/session/awaited.h"
#include "base/singleton.h"
#include "game/role/data/main_character_data.h"
#include "game/role/data/spent_points.h"
#include "game/role/notify.h"
#include "game/role/pets/pet_data.h"
#include "protocol/title_records.h"

#include <span>

namespace CEGUI {
class Listbox;
}

struct stFormationInfo {
    int activetimes = 0;
    int level = 0;
};

struct stTeamContract {
    int value = 0; ///< not 0 while the role is bound by one
};

/// The player's own role and its pets, as the server tells them. "game/role/role.h" has the commonest questions in a
/// form that is safe without the manager.
class CMainRoleDataManager : public CSingleton<CMainRoleDataManager> {
public:
    using TitleMap = std::map<int, kestal::gsp::title::TitleInfo>;
    using PetColumn = std::list<stMainPetData>;

    struct Antique {
        int grade;
        int itemid;
    };

    CBroadcastEvent EventMainCharacterDataChange;
    CBroadcastEvent EventMainBattlerAttributeChange;
    CBroadcastEvent EventMainCharacterExpChange;
    CBroadcastEvent EventMainCharacterHpMpChange; ///< also SP
    CBroadcastEvent EventQiLiChange;
    CBroadcastEvent EventXuemaiChange;
    CBroadcastEvent EventActivityChange;
    CBroadcastEvent EventYuanBaoNumberChange;
    CBroadcastEvent EventBindYuanBaoNumberChange;

    CBroadcastEvent EventPetNumChange; ///< of the carried pets
    CBroadcastEvent EventColumn2PetNumChange;
    CBroadcastEvent EventColumn3PetNumChange;
    CBroadcastEvent EventShowPetChange;
    CBroadcastEvent EventBattlePetStateChange; ///< another pet fights, or none
    CBroadcastEvent EventBattlePetDataChange;
    CBroadcastEvent EventMainPetAttributeChange; ///< of the fighting pet, in a battle
    CBroadcastEvent EventSRsqStar;
    // With the pet's key.
    CEvent<int> EventPetDataChange;
    CEvent<int> EventPetSkillChange;
    CEvent<int> EventPetAwakeSkillChange;
    CEvent<int> EventPetNameChange;
    CEvent<int> EventStarUp;
    CEvent<int> EventRemovePet;

    // The role: role_data.cpp.
    void UpdateMainCharacterData(const stMainCharacterData& data);
    const stMainCharacterData& GetMainCharacterData() const { return m_role; }
    int64_t GetMainCharacterID() const { return m_role.roleid; }
    bool IsPlayerSelf(int64_t roleId) const { return roleId == m_role.roleid; }
    const std::wstring& GetMainCharacterName() const { return m_role.strName; }
    int GetMainCharacterSchoolID() const { return m_role.school; }
    int GetMainCharacterShape() const { return m_role.shape; }
    /// 1 to 10.
    int GetMainCharacterCreateShape() const;
    int GetMainCharacterLevel() const { return m_role.GetValue(AttrType::LEVEL); }
    int GetCittaAirSeaMaxlimit() const { return m_role.GetValue(AttrType::QIHAI_LIMIT); }
    int64_t GetMainCharacterExperience() const { return m_role.exp; }
    /// -1 for one that the role doesn't have.
    int GetMainCharacterAttribute(int attribute) const { return valueOr(m_role.attributes, attribute, -1); }
    int GetSchoolMasterID() const;
    int GetWuJueLingTeamSummonIDByLevel() const;
    bool IsHpEightyPercentFull() const;
    bool IsNeedEscapeConfirm() const;
    bool IsNeedCheckEquipReplace() const;
    void SetMainCharacterShape(int shape) { m_role.shape = shape; }
    void SetFootprint(int effect) { m_role.footprint = effect; }

    void SetMainCharacterLearnFormation(const std::map<int, kestal::gsp::FormBean>& learned);
    /// Formations count from 1; an unknown one is all 0.
    stFormationInfo getFormation(int formation) const;

    int GetYuanBaoNumber() const { return m_yuanbao; }
    int GetBindYuanBaoNumber() const { return m_boundYuanbao; }
    /// With both kinds.
    bool hasYuanBao(int price) const { return int64_t{m_yuanbao} + m_boundYuanbao >= price; }
    /// Sends what costs `price` yuanbao. The answer isn't awaited if the role can't pay it: it will be refused.
    void spend(int price, app::Awaited& answer, const aio::Protocol& request) const;
    void SetYuanBaoNumber(int count);
    void SetBindYuanBaoNuber(int count);
    int GetFactionId() const { return m_factionId; }
    void SetFactionId(int id) { m_factionId = id; }
    void AddAntique(int itemId, int grade) { antiques.push_back({grade, itemId}); }
    void RemoveCharacterFormMasterList(int64_t roleId) { masterList.erase(roleId); }
    static std::string makeSimpleJson(std::span<const std::pair<std::string, std::string>> members);

    // What other features keep with the role; nobody is told of a change.
    int64_t lastVisitedNpc = 0;
    std::map<int64_t, int64_t> gatheringCoolDowns; ///< by NPC: when it ends, by `base::nowMs`
    std::map<int64_t, std::wstring> masterList;
    std::vector<Antique> antiques;
    std::map<int, SpentPoints> spentPoints; ///< by the pet's key; the role's own by 0
    // The answer to these may come after their dialogs have closed.
    app::Awaited antiqueDig, tavernMeeting, zoneEntry;
    app::Awaited purchase{app::Awaited::endsWithAnyTip}; ///< in any shop: at worst one ware too many is bought
    stTeamContract teamContract;

    // Its attributes: role_attributes.cpp.
    /// Takes the server's values, with the floating gains and all that follows a new level.
    void RefreshAttributes(const std::map<int, float>& values);
    void RefreshHp(int hp);
    void UpdateMainCharacterExp(int64_t exp);
    void UpdateMainCharacterQili(int value);
    void UpdateHpChange(int change, int limitChange);
    void UpdateMpChange(int change, int maxChange);
    void UpdateSpChange(int change);
    void MainRoleMpRecover(bool half);
    void UpdateMainBattlerAttribute(const Attributes& values);
    void SetMainBattlerTempAttribute(Attributes values);
    const Attributes& GetMainBattlerTempAttribute() const { return m_battlerAttributes; }

    // Its titles: titles.cpp.
    /// A title that the role has already stays as it is.
    void AddTitle(int id, const std::wstring& name, int64_t validTime);
    void RemoveTitle(int id) { m_titles.erase(id); }
    void UpdateTitleMap(TitleMap titles) { m_titles = std::move(titles); }
    /// For the own role, or another one in the scene. A negative id takes the title off.
    void UpdateCurTitle(int64_t roleId, int titleId, const std::wstring& name);
    void UnloadCurTitle(int64_t roleId) { UpdateCurTitle(roleId, -1, {}); }
    std::wstring GetCurTilte() const;
    int GetCurTitleID() const { return m_role.TitleID; }
    bool HasTitles() const { return !m_titles.empty(); }
    std::vector<int> GetAllTitleID() const;
    void SetAllTitleIDToData(std::vector<int>& ids) const { ids = GetAllTitleID(); }
    void SetAllTitleInfoToData(std::vector<int>& ids, std::vector<std::wstring>& names,
                               std::vector<int64_t>& validTimes) const;
    void FireRoleDataChangeNotify();

    // Questions about its pets: pets/pet_lookups.cpp. A pointer is good until its pet leaves the column.
    /// Empty for an unknown column.
    const PetColumn& GetPets(int column = kCarriedPets) const;
    int GetPetNum(int column = kCarriedPets) const { return static_cast<int>(GetPets(column).size()); }
    /// Counted from 0; null behind the last.
    stMainPetData* GetPetByIndex(int index, int column = kCarriedPets);
    int GetPetCapacity(int column = kCarriedPets) const { return valueOr(m_petCapacities, column); }
    bool IsMyPetFull() const { return GetPetNum() >= GetPetCapacity(); }
    /// Only carried pets are found.
    stMainPetData* FindMyPetByID(int key, int column = kCarriedPets);
    stMainPetData* GetBattlePet() { return FindMyPetByID(m_role.fightpet); }
    stMainPetData* GetMyShowPet() { return FindMyPetByID(m_role.showpet); }
    stMainPetData* GetPetIdol(int key);
    int GetLastChangedPetKey() const { return m_lastChangedPet; }
    /// Leaves the list alone when no pet fights.
    void GetBattlePetSkillList(PetSkills& skills);
    std::wstring GetPetName(int key, int column = kCarriedPets) const;
    bool isMypetLock(int key);
    bool isMypetBind(int key);
    bool IsPetHpFull(int key);
    bool IsPetMpFull(int key);
    int GetPetLevel(int key);
    int64_t GetPetSkillDueDate(int key, int skillId);
    bool CanTakePet(int baseId) const;
    int GetBattlePetGrade();
    float GetAllPetBattleAbility() const;
    static int GetPetGrade(const stMainPetData& pet) { return pet.score; }
    static std::wstring GetPetGradeLevel(int score);
    static std::wstring GetPetGrowTextByLevel(int baseId, int growth);
    static std::wstring GetPetEvloveNameByLevel(int level);
    static bool IsPetHaveSpecialSkill(const stMainPetData& pet);
    /// The timed skill that lasts longest; 0 when all have run out.
    static int GetPetShowSkillid(const stMainPetData& pet);
    void ChangePetNameInListBox(int key, CEGUI::Listbox& list);

    // Changes to its pets: pets/pet_changes.cpp. Unknown keys and columns are ignored.
    void AddMyPet(const stMainPetData& pet, int column);
    void AddMyPetList(const std::vector<kestal::gsp::Pet>& pets, int column);
    void ClearPetList(int column);
    bool RemovePetByID(int key, int column);
    void SetPetCapacity(int column, int capacity) { m_petCapacities[column] = capacity; }
    void AddPetIdol(int key, const kestal::gsp::Pet& pet) { m_petIdols[key] = stMainPetData(pet); }
    void UpdateShowPet(int key);
    void UpdatePetName(int64_t ownerId, int key, const std::wstring& name);
    void RefreshPet(const kestal::gsp::Pet& pet);
    void RefreshPetAttributes(int key, int column, const std::map<int, float>& values);
    void RefreshPetScore(int key, int score);
    void RefreshPetExp(int key, int64_t exp);
    void RefreshPetSkills(int key, const PetSkills& skills, const std::map<int, int64_t>& expiries);
    void RefreshPetStar(int key, int star, int petXuemai, int roleXuemai);
    void AddMyPetTuibianNum(int key);
    void SetMyPetColor(int key, int viceId, int flag);
    // First the event, then the observers.
    void FirePetDataChange(int key);
    void FirePetNameChange(int key);
    void FirePetLockChange(int key);
    void FireRemovePetNotify(int key);

    // The pet that fights: pets/battle_pet.cpp.
    void SetBattlePet(int key);
    void ClearBattlePet();
    /// Adds bits of enumPetState.
    void SetBattlePetState(int state);
    void ResetPetState();
    void MainPetMpRecover(bool half);
    void UpdateBattlePetHpChange(int change, int maxChange);
    void UpdateBattlePetMpChange(int change, int maxChange);
    void UpdateMainPetAttribute(const Attributes& values);

    // Scripts call these; they have no effect.
    void SetMainPetTempAttribute() {}
    void ClearPetsLockState() {}
    void SetPetLockState() {}
    void AdjustPetAptByXueMai() {}
    void RemoveFollowNpc() {}
    void AddSceneFollowNpcOnMapChange() {}
    void AddReputationServantTips() {}
    void SetReputationData() {}
    void HandleVipBuy() {}
    bool isPurchaseConfirm() const { return false; }
    int GetSetBuyConfirmMoney() const { return 0; }
    int GetMoneyGuideID() const { return 0; }

private:
    void refreshAttribute(int attribute, float value);
    void announceLevel(int level);
    void replaceBattlePet(int key);
    void changeBattlePet(int attribute, int change, int maxAttribute, int maxChange);
    void firePetNumChange(int column);

    stMainCharacterData m_role;
    Attributes m_battlerAttributes;
    TitleMap m_titles;
    std::map<int, stFormationInfo> m_formations;
    int m_yuanbao = 0;
    int m_boundYuanbao = 0;
    int m_factionId = 0;

    std::map<int, PetColumn> m_pets{{kCarriedPets, {}}, {kSecondPetColumn, {}}, {kThirdPetColumn, {}}};
    std::map<int, int> m_petCapacities{{kSecondPetColumn, 3}};
    std::map<int, stMainPetData> m_petIdols;
    int m_lastChangedPet = 0;
};

/// Null outside the world.
inline base::Maybe<CMainRoleDataManager> GetMainRoleDataManager()
{
    return CMainRoleDataManager::GetInstance();
}
