/*
 * Answers questions about the role's pets: lookups by key, index or column, tests of their state,
 * a combined ability and texts for the panels. A lookup that returns a pointer gives null when
 * nothing matches, and the questions built on it turn that into false or 0. The pointers lead to
 * the manager's own records, so writing through one changes the pet, and none may be kept beyond
 * the pet's removal or a refill of its column.
 */
#include "app/frame/application.h"
#include "config/pet.h"
#include "config/rules/pets.h"
#include "config/texts.h"
#include "game/role/data/role_data.h"
#include "gui/library.h"
#include "gui/text/strings.h"

using namespace kestal::gsp;

namespace {

constexpr int kFirstEvolutionName = 2485;
constexpr int kSpecialSkills[] = {200484, 200494, 200504, 200514, 200524};
/// What the best pets count for, from the best down.
constexpr float kAbilityWeights[] = {0.85f, 0.15f, 0.1f, 0.05f};

} // namespace

const CMainRoleDataManager::PetColumn& CMainRoleDataManager::GetPets(int column) const
{
    // A shared empty column lets the method return a reference for an unknown column without
    // adding that column to m_pets.
    static const PetColumn none;
    const auto found = m_pets.find(column);
    return found == m_pets.end() ? none : found->second;
}

stMainPetData* CMainRoleDataManager::GetPetByIndex(int index, int column)
{
    // The bounds are checked before std::next, which must not step past the end; index 0 is the
    // first pet.
    return index >= 0 && index < GetPetNum(column) ? &*std::next(m_pets[column].begin(), index) : nullptr;
}

stMainPetData* CMainRoleDataManager::FindMyPetByID(int key, int column)
{
    PetColumn& carried = m_pets[kCarriedPets];
    const auto pet = std::ranges::find(carried, key, &stMainPetData::key);
    // Only carried pets can be found: any other column gives null, even if the key exists there.
    // GetPetName reads the other columns through GetPets instead.
    return column == kCarriedPets && pet != carried.end() ? &*pet : nullptr;
}

stMainPetData* CMainRoleDataManager::GetPetIdol(int key)
{
    const auto idol = m_petIdols.find(key);
    return idol == m_petIdols.end() ? nullptr : &idol->second;
}

void CMainRoleDataManager::GetBattlePetSkillList(PetSkills& skills)
{
    // Without a battle pet the caller's list keeps what it held; it isn't cleared.
    if (const stMainPetData* pet = GetBattlePet())
        skills = pet->skills;
}

std::wstring CMainRoleDataManager::GetPetName(int key, int column) const
{
    const PetColumn& pets = GetPets(column);
    const auto pet = std::ranges::find(pets, key, &stMainPetData::key);
    return pet == pets.end() ? std::wstring() : pet->name;
}

bool CMainRoleDataManager::isMypetLock(int key)
{
    const stMainPetData* pet = FindMyPetByID(key);
    return pet && pet->bLock;
}

bool CMainRoleDataManager::isMypetBind(int key)
{
    const stMainPetData* pet = FindMyPetByID(key);
    return pet && pet->bBind;
}

bool CMainRoleDataManager::IsPetHpFull(int key)
{
    const stMainPetData* pet = FindMyPetByID(key);
    return pet && pet->GetValue(AttrType::HP) == pet->GetValue(AttrType::MAX_HP);
}

bool CMainRoleDataManager::IsPetMpFull(int key)
{
    const stMainPetData* pet = FindMyPetByID(key);
    return pet && pet->GetValue(AttrType::MP) == pet->GetValue(AttrType::MAX_MP);
}

int CMainRoleDataManager::GetPetLevel(int key)
{
    const stMainPetData* pet = FindMyPetByID(key);
    return pet ? pet->GetLevel() : 0;
}

int64_t CMainRoleDataManager::GetPetSkillDueDate(int key, int skillId)
{
    const stMainPetData* pet = FindMyPetByID(key);
    // The result is 0 both for an unknown pet and for a skill without an expiry, so callers can't
    // tell the two apart.
    return pet ? valueOr(pet->skillexpires, skillId) : 0;
}

bool CMainRoleDataManager::CanTakePet(int baseId) const
{
    return GetMainCharacterLevel() >= pet::GetCPetAttrTableInstance().getRecorder(baseId).takelevel;
}

int CMainRoleDataManager::GetBattlePetGrade()
{
    const stMainPetData* pet = GetBattlePet();
    // The score counts only while fightpet holds a positive key.
    return pet && m_role.fightpet > 0 ? pet->score : 0;
}

float CMainRoleDataManager::GetAllPetBattleAbility() const
{
    // The scores are copied out so that sorting doesn't change the order of the pets.
    std::vector<int> scores;
    for (const stMainPetData& pet : GetPets())
        scores.push_back(pet.score);
    std::ranges::sort(scores, std::greater());

    float ability = 0;
    // Scores of 1000, 800, 600, 400 and 200 give 850 + 120 + 60 + 20 = 1050, and the fifth pet
    // adds nothing. With fewer than four pets the remaining weights go unused, and with none the
    // result is 0.
    for (size_t place = 0; place < std::min(scores.size(), std::size(kAbilityWeights)); ++place)
        ability += kAbilityWeights[place] * static_cast<float>(scores[place]);
    return ability;
}

std::wstring CMainRoleDataManager::GetPetGradeLevel(int score)
{
    return rules::petGradeName(score);
}

std::wstring CMainRoleDataManager::GetPetGrowTextByLevel(int baseId, int growth)
{
    return rules::petGrowthText(baseId, growth);
}

std::wstring CMainRoleDataManager::GetPetEvloveNameByLevel(int level)
{
    // The names lie at consecutive text ids, so level 2 reads text 2487. The level isn't checked
    // against a range here.
    return VARQ_UTILS::GETSTRING(kFirstEvolutionName + level);
}

bool CMainRoleDataManager::IsPetHaveSpecialSkill(const stMainPetData& pet)
{
    // One match is enough; the projection compares each skill's id with the list of special ones.
    return std::ranges::find_first_of(pet.skills, kSpecialSkills, {}, &Petskill::skillid) != pet.skills.end();
}

int CMainRoleDataManager::GetPetShowSkillid(const stMainPetData& pet)
{
    // The skill that expires last is chosen. If even that one has run out, all the others have
    // too, so a single comparison with the server time is enough. Of skills with the same expiry,
    // the one with the lowest id wins, because the map is ordered by id.
    const auto last = std::ranges::max_element(pet.skillexpires, {}, [](const auto& skill) { return skill.second; });
    return last != pet.skillexpires.end() && last->second > GetServerTime() ? last->first : 0;
}

void CMainRoleDataManager::ChangePetNameInListBox(int key, CEGUI::Listbox& list)
{
    const stMainPetData* pet = FindMyPetByID(key);
    // Testing the pet in the condition ends the loop at once when the key is unknown. Rows are
    // matched by their item id, which holds the pet's key.
    for (size_t row = 0; pet && row < list.getItemCount(); ++row) {
        // Entries of another item class give null here and are skipped.
        auto* item = dynamic_cast<CEGUI::ListboxTextItem*>(list.getListboxItemFromIndex(row));
        if (item && static_cast<int>(item->getID()) == key) {
            // The name is escaped so that characters which look like markup are shown as text.
            item->setText(gui::escapeMarkup(gui::fromWide(pet->name)));
            item->setTextColours(CEGUI::Colour(rules::petNameColours(pet->colour).name));
            // The item was changed behind the list's back, so the list has to be told to redraw.
            list.invalidate();
        }
    }
}
