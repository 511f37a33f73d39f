/*
 * Fills the ranking dialog from the rows that CPKManager holds, and leaves paging to the manager.
 * The dialog keeps no page number of its own, so the rows, the player's rank and the state of the
 * buttons are read back from the manager each time.
 */
#include "game/activities/arena/rank_list_dialog.h"

#include "config/role.h"
#include "game/activities/arena/arena_manager.h"
#include "ui/kit/list_rows.h"

namespace {

constexpr int kNoSchoolText = 2955, kNoValueText = 2956;

} // namespace

void CPkranklistDlg::RefreshInfo()
{
    m_list->resetList();
    for (const RankRoleInfo& row : GetPKManager()->rankRows()) {
        const auto& school = kestal::gsp::role::GetSchoolInfoTableInstance().getRecorder(row.school);
        // Zero means missing here: a level of 0 is replaced by getNPCLevel for that rank, a value
        // of 0 by a text.
        ui::addRow(*m_list,
                   {row.rank, row.name, row.level != 0 ? row.level : CPKManager::getNPCLevel(row.rank),
                    school.id != XMLCONFIG::kNoId ? school.name : StringText(kNoSchoolText),
                    row.value != 0 ? std::to_wstring(row.value) : StringText(kNoValueText)},
                   gui::ListboxTextItem::Centred);
    }
    ui::setText(*m_ownRank, std::to_string(GetPKManager()->getRank()));
    updateButtonState();
}

void CPkranklistDlg::turn(int step)
{
    GetPKManager()->turnRankPage(step);
    updateButtonState();
}

void CPkranklistDlg::updateButtonState()
{
    m_before->setEnabled(GetPKManager()->hasPageBefore());
    m_next->setEnabled(GetPKManager()->hasPageAfter());
}
