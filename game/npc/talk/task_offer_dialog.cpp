/*
 * Shows the player as the speaker, with the reward and a text about the task, and sends the use of
 * the item on acceptance. SetItem must run before that, as it stores the key that is sent.
 */
#include "game/npc/talk/task_offer_dialog.h"

#include "app/session/send.h"
#include "config/task.h"
#include "game/npc/talk/speaker.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/ui/cells/item_view.h"
#include "protocol/item.h"
#include "ui/kit/rich_text.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kOfferTip = 144812;

} // namespace

void CFenghuolingDlg::OnCreate()
{
    m_text->setReadOnly(true);
    Speaker::player().showIn(*m_name, *m_head);
    ItemView::show(*m_rewardCell, kAmountItems.last, 1, ItemView::Tap::doesNothing);
}

void CFenghuolingDlg::SetItem(int taskId, int itemKey)
{
    m_itemKey = itemKey;
    const auto& row = kestal::gsp::task::GetCFuzhuTaskTableInstance().getRecorder(taskId);
    ui::setPlainText(*m_reward, std::to_wstring(row.reward));
    // A task without a row gets the tip with no figures filled in.
    ui::setRichText(*m_text, row.id == XMLCONFIG::kNoId
                                 ? TipText(kOfferTip)
                                 : TipText(kOfferTip, {{L"Number1", row.monsternum}, {L"Number2", row.reward}}));
}

void CFenghuolingDlg::HandleAcceptBtnClicked()
{
    Send(kestal::gsp::item::CUseItem(m_itemKey, 0, mainRoleId(), 1));
    OnClose();
}
