/*
 * Decides whether a task item may be used where the main character stands, then starts the use or
 * shows a tip. UseTaskItem looks up the item's row, settles the special ids in a switch and leaves
 * the others to rules::canUseQuestItemAt. An item that passes goes to beginTaskUse, which sends
 * the use at once or runs the timed bar first.
 */
#include "config/item.h"
#include "config/map.h"
#include "config/rules/quests.h"
#include "game/npc/quests/task_manager.h"
#include "game/role/actions/item_use.h"
#include "game/role/bag/bag_dialog.h"
#include "game/scene/scene.h"
#include "game/ui/timed_bar/timed_bar.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kNowhereItem = 50029;
constexpr int kQuestPlaceItem = 50081;
constexpr int kPeacockItem = 50082;
constexpr int kUnusableItem = 50204;
constexpr int kIdleItem = 50248;

constexpr int kNotOnPeacockTip = 142061;
constexpr int kNotHereTip = 141584;
constexpr int kNotesLeadThereTip = 143512;

rules::Location here()
{
    const Lorivane::CPOINT at = mainCharacterPosition();
    return {currentMapId(), at.x, at.y};
}

/// `x` and `y` in cells.
bool isNear(int map, int64_t x, int64_t y)
{
    // The range is half open on both axes: for cell 100 it runs from 95 * 16 = 1520 to 1679, and
    // 1680 is outside. The 64-bit cell keeps the products from overflowing.
    constexpr int kCell = 16, kReach = 5;
    const auto isWithin = [](int at, int64_t cell) {
        return at >= (cell - kReach) * kCell && at < (cell + kReach) * kCell;
    };
    const rules::Location at = here();
    return at.map == map && isWithin(at.x, x) && isWithin(at.y, y);
}

void beginTaskUse(CRoleItem& item)
{
    if (item.GetProgressBarTime() <= 0)
        return ItemUse::sendForRole(item);
    // First: a new start ends the use of the item before.
    CReadTimeProgressBarDlg::GetSingletonDialogAndShowIt()->Start(
        item.GetProgressBarText(), CReadTimeProgressBarDlg::kTaskItem, static_cast<float>(item.GetProgressBarTime()),
        item.GetKey());
    if (CMainPackDlg* bag = CMainPackDlg::GetSingleton())
        bag->BeginUseItem(item, CMainPackDlg::eUsingTaskItem);
}

} // namespace

// True doesn't mean that a use has begun: an item without a row, the idle item and an item in the
// wrong place return true as well.
bool CRoleItemManager::UseTaskItem(CRoleItem* used)
{
    const auto* data = used ? used->GetObjectAs<TaskObject>() : nullptr;
    // Without task data the id stays kNoId, so the code below may read data once a real id has
    // matched.
    const int id = data ? used->GetBaseID() : XMLCONFIG::kNoId;
    const auto& row = item::GetCTaskRelativeTableInstance().getRecorder(id);
    if (row.id == XMLCONFIG::kNoId || id == kIdleItem)
        return true;

    bool isUsableHere = false;
    switch (id) {
    case kPeacockItem: ShowTip(kNotOnPeacockTip); return false; // nobody ever rides it
    case kUnusableItem: return false;
    case kQuestPlaceItem: {
        const stSpecialQuest* quest = GetTaskManager()->GetSpecialQuest(quests::Id::schoolquestid);
        if (!quest || quest->questtype != quests::Step::ChuanDiXiaoXi)
            return false;
        isUsableHere = isNear(quest->dstmapid, quest->dstx, quest->dsty);
        break;
    }
    // isUsableHere stays false, so this item gets the tip about the place wherever the player
    // stands.
    case kNowhereItem: break;
    case kGuideNotesItem: isUsableHere = isNear(data->mapid, data->x, data->y); break;
    default: isUsableHere = rules::canUseQuestItemAt(id, here());
    }

    if (isUsableHere)
        beginTaskUse(*used);
    else if (id == kGuideNotesItem)
        ShowTip(kNotesLeadThereTip,
                {map::GetCMapConfigTableInstance().getRecorder(data->mapid).mapName, data->mapid, data->x, data->y});
    else
        ShowTip(kNotHereTip);
    return true;
}
