/*
 * Handles the two dialogs around a zone run: the sweep that completes it at once, and the reward
 * for a rank. The record dialog hands over its figures through SetData or InitReward, and the
 * buttons then work from these stored values. A sweep closes its dialog as soon as the request is
 * sent, whereas a draw leaves the reward open with its button grey until an answer or a new reward
 * comes.
 */
#include "app/script/calls.h"
#include "app/session/send.h"
#include "config/rules/activities.h"
#include "game/activities/reward_cell.h"
#include "game/activities/zone/zone_record.h"
#include "game/social/chat/chat.h"
#include "game/ui/tooltips/item_tooltip.h"
#include "protocol/instancezone.h"
#include "ui/kit/grey_while.h"

namespace {

constexpr int kNothingToSweep = 146480, kRunHasBegun = 146481;
/// Items whose tooltips explain the free sweep and the VIP's.
constexpr int kSweepHelps[] = {37679, 37680};

} // namespace

CPartnerQuickDlg::CPartnerQuickDlg()
    : CSingletonDialog("partnerrecordsecond.layout"), m_free(this, "partnerrecordsecond/btn", [this] { sweep(kFree); }),
      m_vip(this, "partnerrecordsecond/btn1", [this] { sweep(kVip); })
{
}

void CPartnerQuickDlg::SetData(int sweepValue, int stage, int vipValue, int tier)
{
    m_sweepValue = sweepValue;
    m_stage = stage;
    m_vipValue = vipValue;
    instzoneid = tier;
    ui::setText(*m_stageText, std::to_string(stage));
    ui::setText(*m_sweepText, std::to_string(sweepValue));
}

void CPartnerQuickDlg::sweep(Mode mode)
{
    // A stage of 1 or more comes first: with stage 2 and nothing to sweep, the tip is
    // kRunHasBegun. The dialog stays open after either tip.
    if (m_stage >= 1 || m_sweepValue == 0)
        return ChatTip(m_stage >= 1 ? kRunHasBegun : kNothingToSweep);
    // The free sweep needs no VIP value. The VIP's needs one above 0; otherwise the VIP dialog
    // opens and no request is sent.
    if (mode == kFree || m_vipValue > 0) {
        kestal::gsp::instancezone::enchou::CSweepEnchou request;
        request.zoneid = instzoneid;
        // The mode's number is sent as it is, 1 for free and 2 for VIP, so the values of Mode
        // belong to the protocol.
        request.sweeptype = mode;
        Send(request);
    } else {
        CallScriptFunction("VipDialog.getInstanceAndShow");
        CPartnerRecordDlg::OnExit();
    }
    OnClose();
}

void CPartnerQuickDlg::describe(int index)
{
    // m_helps and kSweepHelps share their order: index 0 is the free sweep's help, 1 the VIP's.
    const gui::Vector2f at = m_helps[index]->getPixelPosition();
    CToolTipsDlg::GetSingletonDialog()->RefreshItemTipsByBaseID(kSweepHelps[index], at.d_x, at.d_y);
}

void CEnChouRewardDlg::OnCreate()
{
    ui::greyWhile(*this, *m_draw, [this] { return m_drawing.isWaiting(); });
}

void CEnChouRewardDlg::InitReward(int tier, int rank)
{
    // A draw still awaited for an earlier reward would otherwise keep the button grey for this
    // one.
    m_drawing.answered();
    ui::setText(*m_rank, std::to_string(rank));
    const auto& award = rules::zoneReward(tier, rank);
    // Without a row for this tier and rank there is no award: the cells below get item 0, and the
    // draw button does nothing.
    m_award = award.id == XMLCONFIG::kNoId ? std::nullopt : std::optional(award.rankid);
    const std::pair<int, int> gifts[] = {
        {award.item1, award.num1}, {award.item2, award.num2}, {award.item3, award.num3}};
    for (int index = 0; index < m_cells.size(); ++index) {
        const auto [item, count] = gifts[index];
        showRewardCell(*m_cells[index], *m_backs[index], *m_names[index], m_award ? item : 0, count);
    }
}

void CEnChouRewardDlg::HandleBtnClicked()
{
    if (!m_award)
        return;
    m_drawing.sendWith(&kestal::gsp::instancezone::enchou::CDrawReward::awardid, *m_award);
}
