#include "config/item.h"
#include "config/map.h"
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

/// In cells, without its right and bottom edges.
struct UseArea {
    int map = 0;
    int64_t left = 0, top = 0, right = 0, bottom = 0;

    static UseArea around(int map, int64_t x, int64_t y) { return {map, x - 5, y - 5, x + 5, y + 5}; }

    bool holdsMainCharacter() const
    {
        constexpr int kCell = 16;
        const Lorivane::CPOINT at = mainCharacterPosition();
        return currentMapId() == map && at.x >= left * kCell && at.x < right * kCell && at.y >= top * kCell &&
               at.y < bottom * kCell;
    }
};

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

bool CRoleItemManager::UseTaskItem(CRoleItem* used)
{
    const auto* data = used ? used->GetObjectAs<TaskObject>() : nullptr;
    const int id = data ? used->GetBaseID() : XMLCONFIG::kNoId;
    const auto& row = item::GetCTaskRelativeTableInstance().getRecorder(id);
    if (row.id == XMLCONFIG::kNoId || id == kIdleItem)
        return true;

    std::optional<UseArea> area;
    switch (id) {
    case kPeacockItem: ShowTip(kNotOnPeacockTip); return false; // nobody ever rides it
    case kUnusableItem: return false;
    case kQuestPlaceItem: {
        const stSpecialQuest* quest =
            GetTaskManager() ? GetTaskManager()->GetSpecialQuest(quests::Id::schoolquestid) : nullptr;
        if (!quest || quest->questtype != quests::Step::ChuanDiXiaoXi)
            return false;
        area = UseArea::around(quest->dstmapid, quest->dstx, quest->dsty);
        break;
    }
    case kNowhereItem: area.emplace(); break;
    case kGuideNotesItem: area = UseArea::around(data->mapid, data->x, data->y); break;
    default:
        if (row.usemap > 0)
            area = {row.usemap, row.ltx, row.lty, row.rbx, row.rby};
    }

    if (!area || area->holdsMainCharacter())
        beginTaskUse(*used);
    else if (id == kGuideNotesItem)
        ShowTip(kNotesLeadThereTip,
                {map::GetCMapConfigTableInstance().getRecorder(data->mapid).mapName, data->mapid, data->x, data->y});
    else
        ShowTip(kNotHereTip);
    return true;
}
