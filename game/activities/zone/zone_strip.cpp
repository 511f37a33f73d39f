/*
 * Runs the strip that stands in for the quest list inside a partner zone, and the story dialog
 * that can be opened from it. updateInfo stores zone and stage, moves the mark to the new partner
 * and sets out for it; the other methods read these stored values. The main panels are hidden when
 * the strip is created and return when it is destroyed. Opening and closing is a slide that a
 * click starts and Run carries on with each tick.
 */
#include "game/activities/zone/zone_strip.h"

#include "app/script/calls.h"
#include "app/session/send.h"
#include "base/log.h"
#include "config/npc.h"
#include "config/rules/activities.h"
#include "game/activities/zone/zone_record.h"
#include "game/npc/quests/task_manager.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/objects/npcs/npc.h"
#include "game/scene/scene.h"
#include "gui/text/strings.h"
#include "protocol/instancezone.h"
#include "ui/kit/rich_text.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kAllStagesDone = 2703;
constexpr int kNextStageTip = 144852, kPartnerTip = 144853, kChapterEndTip = 144979;
constexpr int kStagesInChapter = 5;
constexpr float kStripSlideTime = 0.4f;

const std::wstring& npcName(int baseId)
{
    return kestal::gsp::npc::GetCNPCConfigTableInstance().getRecorder(baseId).name;
}

void markPartner(int baseId, int mark)
{
    // Nothing happens for base 0, which stands for no partner, or while the NPC is not in the
    // scene.
    if (CNpc* partner = baseId != 0 ? sceneNpcOfBase(baseId) : nullptr)
        partner->SetQuestState(static_cast<enumNpcQuestState>(mark));
}

} // namespace

void CPartnerMiniDlg::OnCreate()
{
    m_text->setReadOnly(true);
    HideOrShowMainBtns(false);
    m_open->hide();
    const gui::Window* parent = GetWindow()->getParent();
    // setXPosition counts from the parent, so the place is kept relative to it: a window at pixel
    // 120 in a parent at 100 gives 20.
    m_openX = GetWindow()->getPixelPosition().d_x - (parent ? parent->getPixelPosition().d_x : 0);
}

void CPartnerMiniDlg::DestroyDialog()
{
    // Asked before the base call, after which the strip may no longer be the singleton. What
    // follows is static and touches no member. The panels come back only if this was the current
    // strip.
    const bool wasOpen = GetSingleton() == this;
    CSingletonDialog::DestroyDialog();
    if (wasOpen)
        HideOrShowMainBtns(true);
}

void CPartnerMiniDlg::takeOverScreen()
{
    CallScriptFunction("BattleAutoDlg.DestroyDialog");
    CallScriptFunction("CTaskTracingDialog.trySetVisibleFalse");
    CPartnerRecordDlg::OnExit();
    GetSingletonDialogAndShowIt();
}

void CPartnerMiniDlg::HideOrShowMainBtns(bool show)
{
    // The visibility is set in the task manager as well as in the scripts, and skipped if there is
    // no manager.
    if (const auto tasks = GetTaskManager())
        tasks->SetIsTaskTraceDlgVisible(show);
    CallScriptFunction(show ? "CTaskTracingDialog.trySetVisibleTrue" : "CTaskTracingDialog.trySetVisibleFalse");
    CallScriptFunction("BattleAutoDlg.CSetVisible", show);
    CallScriptFunction(show ? "ShowHide.ExitEnChouPVPScene" : "ShowHide.EnterEnChouScene");
}

bool CPartnerMiniDlg::isNpcSouldShow(int npcBaseId)
{
    // m_partner is 0 while there is no partner, so base 0 has to be ruled out or it would match.
    return GetSingleton() && npcBaseId != 0 && GetSingleton()->m_partner == npcBaseId;
}

void CPartnerMiniDlg::updateInfo(int zone, int stage)
{
    base::logVerbose("zone:%d, stage:%d", zone, stage);
    // Stored first, because refreshInfo and goToPartner below work from these members.
    m_zone = zone;
    m_stage = stage;
    const auto& row = rules::zoneStage(zone, stage);
    // The old partner loses its mark before the new one gets it. If both are the same NPC, the
    // other order would wipe out the mark just set.
    markPartner(std::exchange(m_partner, row.FocusNpc), eNpcNoQuest);
    markPartner(m_partner, kPartnerMark);
    // levelall equal to state means that no stage is left. Otherwise the tip names the coming
    // stage: after stage 3 it says 4.
    ui::setRichText(*m_text, row.levelall == row.state ? StringText(kAllStagesDone)
                                                       : TipText(kNextStageTip, {{L"parameter", int64_t{stage} + 1},
                                                                                 {L"parameter2", npcName(m_partner)}}));
    refreshInfo();
    goToPartner();
}

void CPartnerMiniDlg::goToPartner()
{
    // After stages 5, 10 and so on a tip takes the place of the walk. Stage 0 also divides evenly,
    // hence the first test.
    if (m_stage > 0 && m_stage % kStagesInChapter == 0)
        return ShowTip(kChapterEndTip);
    const auto& row = rules::zoneStage(m_zone, m_stage);
    const CNpc* partner = sceneNpcOfBase(row.FocusNpc);
    if (!partner || row.levelall == row.state)
        return;
    // The walker's target is not counted in grid cells, so both coordinates are multiplied by the
    // cell's size.
    const Lorivane::CPOINT cell = partner->GetGridLocation();
    GetMainCharacter()->GetMapWalker().SetTarget(cell.x * game::kCell, cell.y * game::kCell, row.Map, row.FocusNpc);
}

void CPartnerMiniDlg::leave()
{
    Send(kestal::gsp::instancezone::enchou::CLeaveEnChouZone());
}

void CPartnerMiniDlg::toggleInfo()
{
    CPartnerInfoDlg::ToggleOpenHide();
    // Comes after the toggle, so that a dialog just opened is filled at once; refreshInfo passes
    // over a hidden one.
    refreshInfo();
}

void CPartnerMiniDlg::refreshInfo() const
{
    if (CPartnerInfoDlg* info = CPartnerInfoDlg::GetSingleton(); info && info->IsVisible())
        info->updateInfo(m_zone, m_stage, rules::zoneProgress(m_zone, m_stage));
}

void CPartnerMiniDlg::HandleOpenCloseBtnClicked()
{
    // m_slideTime has a value only while the strip moves. Clicks are ignored until then, so the
    // direction cannot turn halfway.
    if (m_slideTime)
        return;
    m_isOpen = !m_isOpen;
    m_slideTime = 0;
}

void CPartnerMiniDlg::Run(float seconds)
{
    if (!m_slideTime)
        return;
    // After 0.1 of the 0.4 seconds progress is 0.25. When closing, a quarter of the width is
    // hidden; when opening, three quarters still are. The limit of 1 makes a long tick end exactly
    // in place.
    const float progress = std::min((*m_slideTime += seconds) / kStripSlideTime, 1.0f);
    const float hidden = m_isOpen ? 1 - progress : progress;
    GetWindow()->setXPosition({0, m_openX - hidden * GetWindow()->getPixelSize().d_width});
    if (progress < 1)
        return;
    // Ends the slide and lets the next click through. Only now do the two buttons change places,
    // according to the state reached.
    m_slideTime.reset();
    m_close->setVisible(m_isOpen);
    m_open->setVisible(!m_isOpen);
}

void CPartnerInfoDlg::updateInfo(int zone, int stage, float progress)
{
    const auto& row = rules::zoneStage(zone, stage);
    // A stage without a partner is the end of the zone: its text says so, and the story stays
    // empty.
    const bool hasPartner = row.FocusNpc != 0;
    ui::setText(*m_title, gui::fromWide(row.title));
    ui::setRichText(*m_partner,
                    hasPartner ? TipText(kPartnerTip, {npcName(row.FocusNpc)}) : StringText(kAllStagesDone));
    ui::setRichText(*m_story, hasPartner ? row.describe : L"");
    m_bar->setProgress(progress);
    // Read back from the bar, so the number agrees with what it shows. The fraction is cut off:
    // 0.458 becomes 45%.
    ui::setText(*m_percent, std::to_string(static_cast<int>(m_bar->getProgress() * 100)) + "%");
}
