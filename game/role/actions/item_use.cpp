/*
 * Turns the use of an item into a request to the server, after the checks that can be made here.
 * The handlers for restoring items and for depot and pet expansions test whether the item would do
 * something and then go through UseItem, which tests the level and the special items; pet food is
 * sent directly. Questions go through ItemUse::askAbout, which runs the rest once the player
 * agrees. The use effect starts with the request and does not wait for an answer.
 */
#include "game/role/actions/item_use.h"

#include "app/session/send.h"
#include "config/item.h"
#include "config/message.h"
#include "game/role/data/role_data.h"
#include "game/role/role.h"
#include "game/role/skills/skill_manager.h"
#include "game/social/chat/chat.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/widgets/cells/item_cell.h"
#include "protocol/item.h"
#include "ui/boxes/ask.h"
#include "ui/framework/ui_manager.h"

using namespace kestal::gsp;
using item::IDType;

namespace {

constexpr int kRetiredItem = 32027;
constexpr ItemIds kItemsWithoutEffect{36006, 36010};

constexpr int kLevelNeededTip = 142535;
constexpr int kRetiredItemTip = 143741;
constexpr int kReallyUseTip = 141564;
constexpr int kHpFullTip = 141995;
constexpr int kMpFullTip = 141996;
constexpr int kUnhurtTip = 142094;
constexpr int kHpAndMpFullTip = 142081;
constexpr int kNoFightingPetTip = 142483;
constexpr int kSkillBookTip = 144919;
constexpr int kDepotTooSmallTip = 142509;
constexpr int kDepotTooLargeTip = 142374;
constexpr int kWrongPetStepTip = 141630;
constexpr int kTooYoungToResetMessage = 110005;
constexpr int kFreeResetMessage = 110007;
constexpr int kPaidResetTip = 142543;

// The item fits capacities from `from` up to, but not including, `to`.
struct Expansion {
    int from = 0;
    int to = 0;
};

/// From nothing to nothing for an item that isn't of that family.
Expansion expansionBy(int baseId, const auto& family, int first, int step)
{
    if (!family.has(baseId))
        return {};
    // The position in the family sets the range: with first 25 and step 25 the third id gives 25 +
    // 25 * 2 = 75, so 75 to 100.
    const int from = first + step * static_cast<int>(std::ranges::find(family.ids, baseId) - std::begin(family.ids));
    return {from, from + step};
}

bool isAtLimit(int attribute, int limit)
{
    return mainRoleAttribute(attribute) == mainRoleAttribute(limit);
}

bool isHpFull()
{
    return isAtLimit(AttrType::HP, AttrType::UP_LIMITED_HP);
}

bool isMpFull()
{
    return isAtLimit(AttrType::MP, AttrType::MAX_MP);
}

bool isUnhurt()
{
    // With HP 800, UP_LIMITED_HP 800 and MAX_HP 1000 the role has full HP and is hurt all the
    // same, so isHpFull and isUnhurt are separate tests.
    return isAtLimit(AttrType::UP_LIMITED_HP, AttrType::MAX_HP);
}

bool restoreWith(CRoleItem& item, bool needless, int needlessTip)
{
    // All three branches end in true, since a tip or a question settles the attempt as well.
    if (needless)
        ShowTip(needlessTip);
    else if (item.IsNeedSecondConfirmUse())
        ItemUse::askBeforeUse(item, eConfirmLevel3Drug, TipText(kReallyUseTip, {item.GetName()}));
    else
        GetRoleItemManager()->UseItem(&item);
    return true;
}

const std::wstring& amenMessage(int id)
{
    return message::GetCAmenMessageTableInstance().getRecorder(id).msg;
}

void askToResetPoints(CRoleItem& item, const std::wstring& question)
{
    // The effect starts at the item's cell, because the pointer is likely to be on the box when
    // the player agrees.
    ItemUse::askAbout(item, eConfirmResetPoint, question, [](CRoleItem& confirmed) {
        ItemUse::sendForRole(confirmed);
        GetRoleItemManager()->PlayUseItemEffect(confirmed, false);
    });
}

} // namespace

void ItemUse::send(const CRoleItem& used, int idType, int64_t id)
{
    Send(item::CUseItem(used.GetKey(), idType, id, 1));
}

void ItemUse::sendForRole(const CRoleItem& item)
{
    send(item, IDType::ROLE, mainRoleId());
}

void ItemUse::askAbout(CRoleItem& item, eConfirmType type, const std::wstring& text,
                       std::function<void(CRoleItem&)> onYes)
{
    // The box may stay open longer than the item exists, so the item is held weakly and a yes for
    // a vanished one does nothing.
    const auto ifStillThere = [asked = item.weak_from_this(), onYes = std::move(onYes)] {
        if (const auto confirmed = asked.lock())
            onYes(*confirmed);
    };
    Ask(&*GetRoleItemManager(), type, text, ifStillThere, {.id = item.GetKey()});
}

void ItemUse::askBeforeUse(CRoleItem& item, eConfirmType type, const std::wstring& text)
{
    askAbout(item, type, text, [](CRoleItem& confirmed) { GetRoleItemManager()->UseItem(&confirmed); });
}

bool CRoleItemManager::UseItem(CRoleItem* item, int idType, int64_t id)
{
    if (!item)
        return false;
    const int baseId = item->GetBaseID();
    // The level is tested first, then the special items, and the first case that fits ends the
    // use. Only null gives false; a refusal with a tip still gives true.
    if (const int level = item->GetItemAttr().needLevel; mainRoleLevel() < level) {
        ShowTip(kLevelNeededTip, {level});
    } else if (baseId == kRetiredItem) {
        ChatTip(kRetiredItemTip);
    } else if (item->IsResetPointItem()) {
        baseId == kResetPointItem ? item->PrepareUseResetPointItem(baseId)
                                  : item->PrepareUseResetPointItemNotFree(baseId);
    } else {
        // An id of 0 stands for the role, so a request that really has to carry 0 must go through
        // ItemUse::send.
        ItemUse::send(*item, idType, id == 0 ? mainRoleId() : id);
        if (!item->isLock() && !kItemsWithoutEffect.has(baseId) && item->CanUseToCharacter())
            PlayUseItemEffect(*item, true);
    }
    return true;
}

void CRoleItem::PrepareUseResetPointItem(int baseId)
{
    const auto& levels = item::GetCReFlashPointTableInstance().getRecorder(baseId);
    if (levels.id == XMLCONFIG::kNoId)
        return PrepareUseResetPointItemNotFree(baseId);
    // The lower bound is included: at levelmin the role is old enough. From there up to one level
    // below levelmax a question comes first.
    if (mainRoleLevel() < levels.levelmin)
        return ShowMessage(amenMessage(kTooYoungToResetMessage));
    if (mainRoleLevel() < levels.levelmax)
        return askToResetPoints(*this, amenMessage(kFreeResetMessage));
    ItemUse::sendForRole(*this);
    GetRoleItemManager()->PlayUseItemEffect(*this, true);
}

void CRoleItem::PrepareUseResetPointItemNotFree(int)
{
    askToResetPoints(*this, TipText(kPaidResetTip));
}

bool CRoleItemManager::UseAddHpItem(CRoleItem& item)
{
    return restoreWith(item, isHpFull(), kHpFullTip);
}

bool CRoleItemManager::UseAddMpItem(CRoleItem& item)
{
    return restoreWith(item, isMpFull(), kMpFullTip);
}

bool CRoleItemManager::UseAddHpMpItem(CRoleItem& item)
{
    // Needless only if both are full: with full HP and low MP the item is still used.
    return restoreWith(item, isHpFull() && isMpFull(), kHpAndMpFullTip);
}

bool CRoleItemManager::UseResumeInjuryItem(CRoleItem& item)
{
    return restoreWith(item, isUnhurt(), kUnhurtTip);
}

bool CRoleItemManager::UseResumeHpInjuryItem(CRoleItem& item)
{
    return restoreWith(item, isHpFull() && isUnhurt(), kUnhurtTip);
}

bool CRoleItemManager::UsePetFood(CRoleItem& item)
{
    // A key below 1 means that there is no fighting pet to feed.
    if (mainRole().fightpet < 1) {
        ShowTip(kNoFightingPetTip);
    } else {
        ItemUse::send(item, IDType::PET, mainRole().fightpet);
        PlayUseItemEffect(item, true);
    }
    return true;
}

bool CRoleItemManager::UsePetSkillBook(CRoleItem&)
{
    ChatTip(kSkillBookTip);
    return true;
}

bool CRoleItemManager::UseExtentDeportCapacityItem(CRoleItem& item, int baseId)
{
    const auto [from, to] = expansionBy(baseId, kDepotExpansions, 25, 25);
    // The second item of the family takes 50 to 75: a depot of 25 is too small, 50 fits and 75 is
    // too large.
    if (const int capacity = GetBagCapacity(BagTypes::DEPOT); capacity < from)
        ShowTip(kDepotTooSmallTip);
    else if (capacity >= to)
        ShowTip(kDepotTooLargeTip);
    else
        UseItem(&item);
    return true;
}

bool CRoleItemManager::UseExtentPetCapacityItem(CRoleItem& item, int baseId)
{
    const auto [from, to] = expansionBy(baseId, kPetExpansions, 3, 1);
    // With a step of 1 a single capacity fits: the first item needs exactly 3 and leads to 4.
    if (const int capacity = GetMainRoleDataManager()->GetPetCapacity(); capacity >= from && capacity < to)
        UseItem(&item);
    else
        ShowTip(kWrongPetStepTip, {to});
    return true;
}

void CRoleItemManager::PlayUseItemEffect(const CRoleItem& item, bool atPointer) const
{
    // If no cell is found for the item, the effect starts at the pointer after all.
    const gui::ItemCell* cell = atPointer ? nullptr : GetItemCellByItem(item);
    const gui::Vector2f start = cell ? cell->getPixelPosition() : gui::system().pointerPosition();
    GetRoleSkillManager()->AddUseItemEffect(item.GetBaseID(), start.d_x, start.d_y);
}

void CRoleItemManager::PlayItemSound(const CRoleItem* played, ItemSound kind)
{
    // The rows are found by the item's icon, not its base id. Null looks up kNoId, and without a
    // row nothing is played.
    const auto& row = item::GetCItemSoundTableInstance().getRecorder(played ? played->GetIcon() : XMLCONFIG::kNoId);
    if (row.id != XMLCONFIG::kNoId)
        GetGameUIManager()->PlayUISound(gui::fromWide(kind == ePickUpSound ? row.pickupsound : row.putdownsound));
}
