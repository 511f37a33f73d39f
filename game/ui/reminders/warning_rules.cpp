/*
 * Defines when each reminder is lit, what a tap on it does and what has it checked again. A row
 * joins a condition, a click action, trigger flags and an optional test for item ids. The rows are
 * constant, so whatever varies lives in the reminder's Memory, which a condition may write and the
 * click action reads later. Conditions ask the role, the configuration tables or the scripts;
 * isShown merely repeats what SetShow stored.
 */
#include "game/ui/reminders/warning_rules.h"

#include "app/script/calls.h"
#include "config/item.h"
#include "config/npc.h"
#include "config/pet.h"
#include "config/task.h"
#include "game/activities/arena/arena_manager.h"
#include "game/npc/guide/guide.h"
#include "game/npc/quests/task_manager.h"
#include "game/panels/character/acupoint_panel.h"
#include "game/panels/character/character_label.h"
#include "game/role/items/item_manager.h"
#include "game/role/pets/pet_data.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/ui/reminders/workshop.h"

using namespace kestal::gsp;
using XMLCONFIG::kNoId;

namespace {

using Memory = CWarning::Memory;
using enum CWarning::Rule::Trigger;

constexpr int kStrengthenGuide = 30020, kTavernGuide = 30025, kStarGuide = 30042;
constexpr int kPorcelain = 50002, kShards = 50015, kPorcelainDealer = 10271;

bool isShown(Memory& memory)
{
    return memory.shown;
}

bool canRaiseBloodline(Memory&)
{
    const stMainPetData* pet = fightingPet();
    if (!pet)
        return false;
    const auto& stars = pet::GetCPetstarsTableInstance();
    // The price stands in the row of the present star, the pet level needed in the next one. With
    // a price of 200 and a needpetlv of 30, a role holding 250 and a pet of level 30 pass, while a
    // pet of level 29 fails. Without a next row the answer is false.
    const int price = stars.getRecorder(pet->starId).usexuemai;
    const auto& next = stars.getRecorder(pet->starId + 1);
    return next.id != kNoId && mainRoleAttribute(AttrType::PET_XUEMAI) >= price && pet->GetLevel() >= next.needpetlv;
}

bool canLearnSkill(Memory&)
{
    return GetRoleSkillManager()->HasLevelUpSkill();
}

bool canStrengthen(const CRoleItem* equipment)
{
    const auto recipe = item::GetCEquipStrengthenTableInstance().getRecorder(equipment->GetBaseID());
    const auto& next = item::GetCItemAttrTableInstance().getRecorder(recipe.nextequipid);
    // The level compared is the one that the resulting item needs, not that of the worn piece.
    // Money and each of the three materials must suffice on their own.
    return equipment->IsEquip() && recipe.id != kNoId && next.id != kNoId && mainRoleLevel() >= next.needLevel &&
           packMoney() >= recipe.needmoney && bagItemCount(recipe.needitemid) >= recipe.needitemnum &&
           bagItemCount(recipe.paperid) >= recipe.papernum && bagItemCount(recipe.cailiaoid) >= recipe.cailiaoshuliang;
}

bool findEquipmentToStrengthen(Memory& memory)
{
    CRoleItemManager::Items worn;
    // Until the guide is finished the list stays empty, so the search finds nothing and the
    // reminder stays dark.
    if (isGuideFinish(kStrengthenGuide))
        GetRoleItemManager()->GetEquippedItems(worn);
    const auto found = std::ranges::find_if(worn, canStrengthen);
    // The reference is weak, since the item may be gone before the player taps. It is emptied when
    // nothing qualifies, so no earlier find lingers.
    memory.item = found == worn.end() ? ItemRef() : (*found)->weak_from_this();
    // The script is told at every successful check, even if the same piece is found again.
    if (found != worn.end())
        CallScriptFunction("SetQhEquip", (*found)->GetBag(), (*found)->GetKey(), 0, 0);
    return found != worn.end();
}

bool servesStrengthening(int baseId)
{
    const auto named = [baseId](const auto& recipe) { return recipe.id == baseId || recipe.needitemid == baseId; };
    return item::GetCEquipStrengthenTableInstance().findFirst(named).id != kNoId;
}

void openStrengthening(const Memory& memory)
{
    // Once the item no longer exists the lock fails and the tap does nothing.
    if (const auto equipment = memory.item.lock())
        CWorkshopManager::Show(CWorkshopManager::PAGE_QIANGHUA, equipment->GetBag(), equipment->GetKey());
}

bool canAddStar(Memory&)
{
    // The guide is tested first, which spares the script call until it is finished.
    return isGuideFinish(kStarGuide) && CallScriptFunction("WorkshopCxNew.IsMeetWarning");
}

bool servesStars(int baseId)
{
    return kStarCrystals.has(baseId) ||
           firstTypeOf(item::GetCItemAttrTableInstance().getRecorder(baseId).itemtypeid) == eItemTypeEquip;
}

bool canHandInPorcelain(Memory&)
{
    // Either material will do: 5 of kShards or 1 of kPorcelain, so 4 shards alone leave it dark.
    // The level and the quest's remaining allowance must fit as well.
    return (bagItemCount(kShards) >= 5 || bagItemCount(kPorcelain) >= 1) && mainRoleLevel() >= 10 &&
           GetTaskManager()->IsAcceptableTask(quests::Id::qihuaquestid) &&
           GetTaskManager()->HasAllowanceLeft(quests::Id::qihuaquestid);
}

void goToPorcelainDealer(const Memory&)
{
    const auto& dealer = npc::GetCNPCConfigTableInstance().getRecorder(kPorcelainDealer);
    if (dealer.id != kNoId)
        GetMainCharacter()->FlyOrWarkToPos(dealer.mapid, dealer.xPos, dealer.yPos, kPorcelainDealer);
}

// Refills is a template parameter because the lambdas become plain function pointers, which can't
// capture anything.
template <const auto& Refills>
constexpr CWarning::Rule reserveRule(eWarning id)
{
    const auto runsLow = [](Memory& memory) {
        // The row under the reminder's own id holds the highest reserve and the lowest level. With
        // 5000 and 20, a reserve of 5000 at level 20 lights it if a refill is in the bag, while
        // 5001 or level 19 doesn't. With fewer than two entries both limits count as 0.
        const auto& limits = task::GetCtuisongtixingTableInstance().getRecorder(memory.id).tiaojians;
        const bool known = limits.size() >= 2;
        return memory.reserve <= (known ? limits[0] : 0) && mainRoleLevel() >= (known ? limits[1] : 0) &&
               std::ranges::any_of(Refills.ids, [](int refill) { return bagItemCount(refill) > 0; });
    };
    const auto openCharacterPanel = [](const Memory&) {
        CCharacterLabelDlg::GetSingletonDialog()->Show(CCharacterLabelDlg::kInformation);
    };
    // A changed reserve needs no trigger, as RefreshReserved stores it and checks at once.
    return {id, runsLow, openCharacterPanel, kLevel, [](int baseId) { return Refills.has(baseId); }};
}

// clang-format off
constexpr CWarning::Rule kRules[] = {
    {ePetXuemaiWarning, canRaiseBloodline, [](auto&) { CallScriptFunction("PetLabel.Show", 2); }, kBloodline},
    {eLearnSkillWarning, canLearnSkill, [](auto&) { CAcupointLevelupDlg::GetSingletonDialogAndShowIt(); },
     kLevel | kMoney},
    {eWorkshopQhWarning, findEquipmentToStrengthen, openStrengthening, kLevel | kMoney, servesStrengthening},
    {eYaoqianTreeWarning, isShown, [](auto&) { CallScriptFunction("YaoQianShuDlg.getInstanceAndShow"); }, kShown},
    {eWorkshopCxWarning, canAddStar, [](auto&) { CWorkshopManager::Show(CWorkshopManager::PAGE_CHONGXING); },
     kLevel | kMoney, servesStars},
    {eCiqiWarning, canHandInPorcelain, goToPorcelainDealer, kLevel,
     [](int baseId) { return baseId == kPorcelain || baseId == kShards; }},
    {eXiakeWarning, [](Memory& memory) { return memory.shown && isGuideFinish(kTavernGuide); },
     [](auto&) { CallScriptFunction("XiakeJiuguan.getAndShow"); }, kShown},
    reserveRule<kHpReserveItems>(eHpReserveWarning),
    reserveRule<kMpReserveItems>(eMpReserveWarning),
    {eAvailableQuestWarning, isShown, [](auto&) { CallScriptFunction("CTaskDialog.OpenAcceptQuest"); }, kShown},
    {ePKWarning, isShown, [](auto&) { CPKManager::RequestStart(); }, kShown},
    {ePetAwakeWarning, [](Memory&) { return CallScriptFunction("PetPropertyDlg.GetAwakeablePet") != 0; },
     [](auto&) { CallScriptFunction("PetPropertyDlg.ShowAwakeInfo"); }, kAnyPet,
     [](int baseId) { return CallScriptFunction("PetPropertyDlg.IsAwakeItem", baseId) == 1; }},
};
// clang-format on

} // namespace

std::span<const CWarning::Rule> warningRules()
{
    // The array has static storage, so the reference to its rule that each CWarning keeps stays
    // valid.
    return kRules;
}
