/*
 * Shows the items of one online gift and sends the claim for it. InitByID() picks the gift and
 * must come before a claim, as the id is 0 until then. The time and the state of the claim button
 * come from WelfareManager through setTime().
 */
#include "game/activities/welfare/online_gift_dialog.h"

#include "app/session/send.h"
#include "config/item.h"
#include "game/activities/reward_cell.h"
#include "game/activities/welfare/welfare_manager.h"
#include "game/scene/game_scene.h"
#include "protocol/item.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kInPrisonTip = 140239;

} // namespace

void COnLineWelfareDlg::OnCreate()
{
    for (int slot = 0; slot < kSlotCount; ++slot) {
        m_cells[slot]->SetBackGroundEnable(false);
        // Empties the slot until InitByID() fills it.
        showReward(slot, 0, 0);
    }
    // Claiming stays off until the manager reports that the wait is over.
    setTime({}, false);
    // So a dialog that is opened late learns that its gift is ready.
    GetWelfareManager()->setCountDownEnable(true);
}

void COnLineWelfareDlg::InitByID(int giftId)
{
    m_giftId = giftId;
    const auto& gift = kestal::gsp::item::GetCOnLineGiftTableInstance().getRecorder(giftId);
    // The first item belongs in the middle.
    showReward(0, gift.itemid2, gift.itemnum2);
    showReward(1, gift.itemid1, gift.itemnum1);
    showReward(2, gift.itemid3, gift.itemnum3);
}

void COnLineWelfareDlg::showReward(int slot, int itemId, int count)
{
    // An item without a positive count is treated as none, so its backing and name are hidden too.
    showRewardCell(*m_cells[slot], *m_pictures[slot], *m_names[slot], itemId > 0 && count > 0 ? itemId : 0, count);
}

void COnLineWelfareDlg::setTime(const std::wstring& time, bool ready)
{
    ui::setPlainText(*m_time, time);
    m_claim->setEnabled(ready);
}

void COnLineWelfareDlg::SendGetGift()
{
    // The dialog stays open in this case, so the claim can be repeated later.
    if (GetScene()->IsInPrison())
        return ShowTip(kInPrisonTip);
    sendWith(&kestal::gsp::item::COpenOnlineGift::giftid, m_giftId);
    OnClose();
}

bool COnLineWelfareDlg::IsWindowExist() const
{
    // Looks for a window inside the layout as well, so a dialog without its content counts as
    // missing.
    return GetWindow() && GetWindow()->getChildRecursive("Onlineaward/Back");
}
