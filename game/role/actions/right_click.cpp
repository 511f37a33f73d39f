// What a double tap on an item does: the first rule that matches it decides, unless that rule says to go on.

#include "app/script/calls.h"
#include "app/services/operate_state.h"
#include "config/item.h"
#include "config/task.h"
#include "game/battle/battle.h"
#include "game/npc/quests/task_manager.h"
#include "game/npc/talk/task_offer_dialog.h"
#include "game/panels/pet/pet_label.h"
#include "game/role/actions/item_use.h"
#include "game/role/bag/bag_dialog.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/hero/main_character.h"
#include "game/social/chat/chat.h"
#include "game/social/team/team.h"

namespace {

// goOn hands the item to the next rule that matches and, after the last, to the script and
// UseItem. The other two stop the search and differ in what RightClickItem returns: true for done,
// false for refused.
enum class Outcome { done, refused, goOn };
using enum Outcome;

constexpr int kNotNowTip = 141174;
constexpr int kNoPetTip = 143646;
constexpr int kNoFormationElementTip = 142604;
constexpr auto kRepairCursor = eGameCursorType(18);

CRoleItemManager& itemManager()
{
    return *GetRoleItemManager();
}

// Tests.

template <int... Ids>
bool idIs(const CRoleItem& item)
{
    return ((item.GetBaseID() == Ids) || ...);
}

template <int First, int Last>
bool idIn(const CRoleItem& item)
{
    return ItemIds{First, Last}.has(item.GetBaseID());
}

template <const auto& Family>
bool isOf(const CRoleItem& item)
{
    return Family.has(item.GetBaseID());
}

template <int Type>
bool typeIs(const CRoleItem& item)
{
    return item.GetItemTypeID() == Type;
}

template <auto... Questions>
bool can(const CRoleItem& item)
{
    // The questions are joined by "and": asked for CanAddHp and CanAddMp, an item that restores
    // only one of them doesn't match.
    return ((item.*Questions)() && ...);
}

bool isTaskItem(const CRoleItem& item)
{
    return item.GetFirstType() == eItemTypeTask;
}

const kestal::gsp::task::CFuzhuTask& offerOf(const CRoleItem& item)
{
    // An item without a row comes back with the id kNoId, which offersTask relies on.
    return kestal::gsp::task::GetCFuzhuTaskTableInstance().getRecorder(item.GetBaseID());
}

bool offersTask(const CRoleItem& item)
{
    return offerOf(item).id != XMLCONFIG::kNoId;
}

// Actions.

Outcome refuseWith(int tip, ui::TextParameters parameters = {})
{
    // Counts as done, not refused: the player has been told why, and no later rule or script gets
    // the item.
    ShowTip(tip, parameters);
    return done;
}

Outcome refuseWithText(int text)
{
    ShowText(text);
    return done;
}

Outcome doNothing(CRoleItem&)
{
    // Ends the search, so that neither LuaUseItem nor UseItem gets the item.
    return done;
}

template <int Tip>
Outcome onlyTell(CRoleItem&)
{
    return refuseWith(Tip);
}

template <auto Use>
Outcome useBy(CRoleItem& item)
{
    // Handlers come in two shapes; those that also take a base id get the item's own. Their result
    // is dropped, as the tap is settled either way.
    if constexpr (std::is_invocable_v<decltype(Use), CRoleItemManager&, CRoleItem&>)
        (itemManager().*Use)(item);
    else
        (itemManager().*Use)(item, item.GetBaseID());
    return done;
}

template <eConfirmType Type, int Question>
Outcome askFirst(CRoleItem& item)
{
    ItemUse::askBeforeUse(item, Type, TipText(Question));
    return done;
}

template <CMainPackDlg::DialogState State>
Outcome openBagIn(CRoleItem& item)
{
    CMainPackDlg::GetSingletonDialogAndShowIt()->BeginUseItem(item, State);
    return done;
}

Outcome wear(CRoleItem& item)
{
    itemManager().EquipItem(item, true);
    return done;
}

Outcome needAPet(CRoleItem&)
{
    // A guard: if there is a pet, the search goes on and the next rule for the same type does the
    // work.
    return GetMainRoleDataManager()->GetPetNum() == 0 ? refuseWith(kNoPetTip) : goOn;
}

Outcome openPetRebirth(CRoleItem&)
{
    CPetLabelDlg::GetSingletonDialog()->Show(CPetLabelDlg::kRebirthTab);
    return done;
}

Outcome useOnNoPet(CRoleItem& item)
{
    // Sent directly, because UseItem would replace the id 0 with the role's.
    ItemUse::send(item, kestal::gsp::item::IDType::PET, 0);
    return done;
}

Outcome useForTask(CRoleItem& item)
{
    constexpr int kTooYoungTip = 143731;
    // UseTaskItem is called in place of UseItem, so the level is tested here.
    if (const int level = item.GetItemAttr().needLevel; level > mainRoleLevel())
        return refuseWith(kTooYoungTip, {level});
    itemManager().UseTaskItem(&item);
    return done;
}

Outcome offerTask(CRoleItem& item)
{
    constexpr int kWrongLevelTip = 144815;
    // Both bounds belong to the range: with 20 and 30, levels 20 and 30 pass while 19 and 31 are
    // refused.
    if (mainRoleLevel() < offerOf(item).levelmin || mainRoleLevel() > offerOf(item).levelmax)
        return refuseWith(kWrongLevelTip);
    CFenghuolingDlg::GetSingletonDialogAndShowIt()->SetItem(item.GetBaseID(), item.GetKey());
    return done;
}

Outcome openFormations(CRoleItem&)
{
    CallScriptFunction("ZhenfaChooseDlg.getInstanceAndShow");
    // Opening the dialog doesn't settle the tap: the item still goes to the later rules and the
    // script.
    return goOn;
}

template <int HighestLimit>
Outcome needSmallQiSea(CRoleItem&)
{
    constexpr int kTooWideText = 1184;
    // The limit itself still passes: for HighestLimit 29 a value of 29 goes on and 30 is refused.
    return GetMainRoleDataManager()->GetCittaAirSeaMaxlimit() > HighestLimit ? refuseWithText(kTooWideText) : goOn;
}

Outcome openWorldMap(CRoleItem&)
{
    CallScriptFunction("WorldMapDialog.GetSingletonDialogAndShowIt");
    itemManager().EnableUseFlyFlagToFly(true);
    return goOn;
}

Outcome needRoomForKite(CRoleItem&)
{
    constexpr int kOnTeamTip = 141916, kWrongPlaceTip = 141917;
    // The first obstacle in this order is the one told; without one the item goes on to the later
    // rules and the script.
    if (isOnTeam())
        ChatTip(kOnTeamTip);
    else if (GetMainCharacter()->IsJumping())
        ChatTip(CMainCharacter::kLeapingTip);
    else if (!GetScene()->IsFlyKiteArea(mainCharacterPosition()))
        ChatTip(kWrongPlaceTip);
    else
        return goOn;
    return done;
}

Outcome needToBeAlone(CRoleItem&)
{
    constexpr int kOnTeamText = 1185;
    return isOnTeam() ? refuseWithText(kOnTeamText) : goOn;
}

Outcome chooseWhatToRepair(CRoleItem& item)
{
    openBagIn<CMainPackDlg::eChoosingRepair>(item);
    GetGameOperateState()->ChangeGameCursorWithUserDate(kRepairCursor, &item);
    return done;
}

template <int State>
Outcome chooseTarget(CRoleItem& item)
{
    CGameOperateState& cursor = *GetGameOperateState();
    // A locked item gets no target cursor and is left to the later rules and the script.
    if (item.isLock())
        return goOn;
    // A second tap while this state is on changes nothing and still counts as done.
    if (cursor.GetOperateState() != State) {
        cursor.ChangeGameCursorWithUserDate(eCursorChooseTarget, &item);
        cursor.SetOperateState(enumCursorState(State));
    }
    return done;
}

Outcome giveFlower(CRoleItem& item)
{
    constexpr int kWrongGiverTip = 140986, kGivingState = 6;
    constexpr struct {
        int sex, item, text;
    } kNotGivenBy[] = {{1, 36036, 1187}, {2, 36037, 1188}};
    // An unlocked 36036 is refused to a role of sex 1, and 36037 to one of sex 2. A locked one
    // passes this loop and goes on from chooseTarget.
    for (const auto& rule : kNotGivenBy)
        if (!item.isLock() && mainRole().sex == rule.sex && item.GetBaseID() == rule.item)
            return refuseWith(kWrongGiverTip, {StringText(rule.text)});
    return chooseTarget<kGivingState>(item);
}

Outcome startDemonSlaying(CRoleItem& item)
{
    constexpr int kLowestLevel = 35, kTooYoungTip = 142171, kAlreadySlayingTip = 141965, kQuestion = 142008;
    const bool isSlaying = GetTaskManager()->GetReceiveQuest(quests::Id::demonslayerquestid);
    if (mainRoleLevel() >= kLowestLevel && !isSlaying)
        return askFirst<eConfirmDemonSlayerTask, kQuestion>(item);
    // The level is told first: at level 34 with the task already taken, the tip is 142171. This is
    // the one action that returns refused, so RightClickItem gives false here.
    ShowTip(mainRoleLevel() < kLowestLevel ? kTooYoungTip : kAlreadySlayingTip);
    return refused;
}

/// For a capacity from `From` to below `To`.
template <int From, int To>
Outcome expandBag(CRoleItem& item)
{
    constexpr int kTooSmallTip = 144499, kTooLargeTip = 142217;
    // With 50 and 75, a bag of 49 is too small, 50 fits and 75 is too large.
    if (const int capacity = itemManager().GetBagCapacity(); capacity < From || capacity >= To)
        return refuseWith(capacity < From ? kTooSmallTip : kTooLargeTip);
    itemManager().UseItem(&item);
    return done;
}

Outcome tellIfLocked(CRoleItem& item)
{
    return item.isLock() ? refuseWith(kThatIsLockedTip) : done;
}

struct UseRule {
    bool (*matches)(const CRoleItem&);
    Outcome (*act)(CRoleItem&);
};

using ItemManager = CRoleItemManager;
// The order matters. The rule for HP and MP together stands before those for one of them, which
// would otherwise take the item and test one value only. A guard such as needAPet stands before
// the rule that does the work for the same type. Where a guard has no such partner, as for 36133,
// a pass leads to the script.
constexpr UseRule kUseRules[] = {
    {can<&CRoleItem::IsEquip>, wear},
    {can<&CRoleItem::isUseInBattle>, onlyTell<kNotNowTip>},
    {idIn<36639, 36644>, doNothing},
    {can<&CRoleItem::CanAddHp, &CRoleItem::CanAddMp>, useBy<&ItemManager::UseAddHpMpItem>},
    {can<&CRoleItem::CanResumeInjury, &CRoleItem::CanAddHp>, useBy<&ItemManager::UseResumeHpInjuryItem>},
    {can<&CRoleItem::CanAddHp>, useBy<&ItemManager::UseAddHpItem>},
    {can<&CRoleItem::CanAddMp>, useBy<&ItemManager::UseAddMpItem>},
    {can<&CRoleItem::CanResumeInjury>, useBy<&ItemManager::UseResumeInjuryItem>},
    {typeIs<17>, useBy<&ItemManager::UsePetFood>},
    {typeIs<49>, needAPet},
    {typeIs<49>, useBy<&ItemManager::UsePetSkillBook>},
    {typeIs<33>, needAPet},
    {typeIs<33>, openPetRebirth},
    {idIs<kBloodEssence>, useOnNoPet},
    {isTaskItem, useForTask},
    {offersTask, offerTask},
    {typeIs<306>, doNothing},
    {idIs<36189, 36191, 36028, 36029, 36030, 36031>, doNothing},
    {typeIs<214>, openFormations},
    {idIn<36358, 36361>, askFirst<eConfirmQGEffectItem, 143940>},
    {idIn<36631, 36633>, askFirst<eConfirmLottery, 144257>},
    {idIs<36198>, needSmallQiSea<29>},
    {idIs<36199>, needSmallQiSea<39>},
    {idIs<36200>, needSmallQiSea<49>},
    {idIs<kFlyRune>, openWorldMap},
    {idIn<36130, 36132>, needRoomForKite},
    {idIs<36133>, needToBeAlone},
    {idIs<36324>, onlyTell<143703>},
    {typeIs<23>, openBagIn<CMainPackDlg::eNoTidying>},
    {typeIs<102>, chooseWhatToRepair},
    {idIs<kSmallFlagSupply, kFullFlagSupply>, openBagIn<CMainPackDlg::eChoosingFlyFlag>},
    {typeIs<86>, giveFlower},
    {idIs<36134>, chooseTarget<7>},
    {idIs<36136>, startDemonSlaying},
    {idIs<kFirstBagExpansion>, expandBag<0, 50>},
    {idIs<36704>, expandBag<50, 75>},
    {idIs<36705>, expandBag<75, 100>},
    {isOf<kDepotExpansions>, useBy<&ItemManager::UseExtentDeportCapacityItem>},
    {isOf<kPetExpansions>, useBy<&ItemManager::UseExtentPetCapacityItem>},
    {idIs<36253>, tellIfLocked},
    {idIs<36265, 36266, 36473, 36474>, doNothing},
};

} // namespace

bool CRoleItemManager::RightClickItem(CRoleItem& item)
{
    // In battle no rule is tried, and false tells the caller that the item was not used.
    if (isInBattle()) {
        ShowTip(kNotNowTip);
        return false;
    }
    // A rule that doesn't match counts as goOn, so the loop is left at the first done or refused.
    for (const UseRule& rule : kUseRules)
        if (const Outcome outcome = rule.matches(item) ? rule.act(item) : goOn; outcome != goOn)
            return outcome == done;

    const int baseId = item.GetBaseID();
    // The script goes first; an answer other than 1 leaves the item to UseItem.
    if (CallScriptFunction("LuaUseItem", baseId, item.GetItemTypeID(), item.GetBag(), item.GetKey(), baseId) != 1)
        UseItem(&item);
    return true;
}

bool CRoleItemManager::UsingFormationElement(int baseId)
{
    Items unlocked;
    GetItemListNoLockByBaseID(unlocked, baseId);
    if (unlocked.empty())
        ChatTip(kNoFormationElementTip);
    // The first unlocked item is treated as if it had been tapped, so the result can be false with
    // an item in hand too, for example in battle.
    return !unlocked.empty() && RightClickItem(*unlocked.front());
}
