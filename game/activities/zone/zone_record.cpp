/*
 * Runs the entrance dialog of the partner zones. OnCreate builds one button for each tier; the
 * player's level then decides which can be used and selects the highest, and each selection asks
 * for that tier's ranking. The record that arrives fills in progress, entries and stage, which the
 * go and sweep buttons later read. Entry requests share the role's zoneEntry, so while one is
 * unanswered no other is started from here.
 */
#include "game/activities/zone/zone_record.h"

#include "app/log/logger.h"
#include "app/session/send.h"
#include "base/log.h"
#include "config/game.h"
#include "config/rules/activities.h"
#include "game/role/data/role_data.h"
#include "game/social/chat/chat.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "protocol/instancezone.h"
#include "ui/boxes/ask.h"
#include "ui/kit/grey_while.h"
#include "ui/kit/list_rows.h"

namespace enchou = kestal::gsp::instancezone::enchou;

namespace {

// Tier n opens at the level at index n - 1, so the levels must stay in rising order for the search
// in setStageSelectPannel.
constexpr int kFirstLevelOfTier[] = {30, 50, 70, 90, 100};
constexpr float kTierPitch = 90;
constexpr int kReallyBuyEntry = 144842, kHowToGetEntries = 144793;
constexpr int kPriceRow = 1;

} // namespace

void CPartnerRecordDlg::OnCreate()
{
    const auto& tiers = kestal::gsp::game::GetCenchoulutypeTableInstance();
    std::vector<int> ids;
    tiers.getAllID(ids);
    // Only the number of rows is taken from the ids; the rows themselves are read as 1, 2, 3 and
    // so on. The shorter of the table and kFirstLevelOfTier sets the end, so every button has a
    // level.
    for (int tier = 1; tier <= std::min(std::ssize(ids), std::ssize(kFirstLevelOfTier)); ++tier)
        addTier(tier, tiers.getRecorder(tier).type);
    setButtonEnable(false);
    ui::greyWhile(*this, *m_enter, [] { return GetMainRoleDataManager()->zoneEntry.isWaiting(); });
}

void CPartnerRecordDlg::addTier(int tier, const std::wstring& caption)
{
    constexpr char kLayout[] = "partnerrecordcell.layout";
    // Several copies of one layout are loaded, and the prefix keeps their window names apart:
    // "1_", "2_" and so on.
    const std::string prefix = std::to_string(tier) + "_";
    gui::Window* button = gui::system().loadWindowLayout(kLayout, prefix);
    if (!button)
        return;
    // Tier 1 stands at 0 and tier 3 at 180 pixels down the pane.
    button->setPosition({{0, 0}, {0, static_cast<float>(tier - 1) * kTierPitch}});
    // selectTier compares this ID to find the button that gets the selected picture.
    button->setID(tier);
    m_tierPane->addChild(button);
    subscribe(*button, CEGUI::PushButton::EventClicked, [this, tier] { selectTier(tier); });

    // A deque leaves its elements in place when it grows at the end. The cell's `text` was given
    // the cell's address, so a container that moves its elements would not do.
    TierCell& cell = m_tiers.emplace_back();
    cell.button = button;
    cell.bindWindows(kLayout, prefix);
    cell.text->setAlwaysOnTop(true);
    ui::setText(*cell.text, gui::fromWide(caption));
}

void CPartnerRecordDlg::OnClose()
{
    // The sweep and reward dialogs show this one's data, so they go with it.
    CPartnerQuickDlg::OnExit();
    CEnChouRewardDlg::OnExit();
    CDialog::OnClose();
}

void CPartnerRecordDlg::setStageSelectPannel(int level)
{
    // Each new record calls this again. Without the test the player's own choice would jump back
    // to the highest tier.
    if (m_tier != 0)
        return;
    // Counts the first levels that are not above the player's: 69 gives 2, 70 gives 3, and 100 or
    // more gives 5. Below 30 it is 0, and nothing is selected.
    const auto reached = static_cast<int>(std::ranges::upper_bound(kFirstLevelOfTier, level) - kFirstLevelOfTier);
    // The tier is the cell's place in the list, counted from 1. It is counted up even where the
    // button's window is gone, so the others keep their numbers.
    for (int tier = 0; const TierCell& cell : m_tiers)
        if (++tier; gui::Window* button = cell.button.get())
            button->setEnabled(tier <= reached);
    if (reached > 0)
        selectTier(reached);
}

void CPartnerRecordDlg::selectTier(int tier)
{
    m_tier = tier;
    for (const TierCell& cell : m_tiers)
        if (gui::Window* button = cell.button.get(); button && button->isPropertyPresent("NormalImage"))
            button->setProperty("NormalImage", std::cmp_equal(button->getID(), tier)
                                                   ? "set:MainControl31 image:rolebackselect"
                                                   : "set:MainControl31 image:rolebacknormal");
    enchou::CRequestEnChouRank request;
    request.zoneid = tier;
    // The old ranking is cleared only when the request has gone out; otherwise it stays on view.
    if (Send(request))
        m_ranking->resetList();
}

void CPartnerRecordDlg::updateRankList(const std::vector<GNET::Octets>& entries)
{
    m_ranking->resetList();
    for (const GNET::Octets& entry : entries) {
        // Only the beginning of the ranking's record, whatever follows.
        int32_t rank = 0, value = 0;
        // The fields must be read in the order of the record. The role's id is not shown, but has
        // to be read to reach the name behind it.
        int64_t roleId = 0;
        std::wstring name;
        try {
            GNET::OctetsStream stream(entry);
            stream >> rank >> roleId >> name >> value;
        } catch (const std::exception&) {
            // Only this entry is lost; the loop goes on with the next, which has a stream of its
            // own.
            app::logError("An entry of the zone's ranking cannot be read.");
            continue;
        }
        ui::addRow(*m_ranking, {rank, name, value});
    }
}

void CPartnerRecordDlg::setInfoPannel(const enchou::SEnChouInfo& record)
{
    // The record counts as an answer too, so the go button does not stay grey after it.
    GetMainRoleDataManager()->zoneEntry.answered();
    m_entriesLeft = record.entertimes;
    m_stage = record.stageid;
    m_sweepValue = record.sweepvalue;
    m_vipValue = record.vipvalue;
    // A reward is shown only for a score other than 0 whose state is below 1. In any other case a
    // reward dialog left from before is closed.
    if (record.rewardstate < 1 && record.score != 0)
        CEnChouRewardDlg::GetSingletonDialogAndShowIt()->InitReward(m_tier, record.score);
    else
        CEnChouRewardDlg::OnExit();

    ui::setText(*m_myRank, std::to_string(record.score));
    ui::setText(*m_entriesText, std::to_string(record.entertimes));
    for (int index = 0; index < m_clock.size(); ++index)
        ui::setText(*m_clock[index], index == 0 ? "24" : "00");
    ui::setText(*m_stageTitle, gui::fromWide(rules::zoneStage(record.zoneid, m_stage).title));
    m_progress->setProgress(rules::zoneProgress(record.zoneid, m_stage));
}

void CPartnerRecordDlg::HandleOKButtonClicked()
{
    // Drops clicks while an entry is awaited, before either a purchase or a second request can
    // begin.
    if (GetMainRoleDataManager()->zoneEntry.isWaiting())
        return;
    if (m_entriesLeft <= 0) {
        // The price is copied into the answer's handler, so what is spent is the sum that the
        // question named. The tier is read only when the player confirms.
        const int price = kestal::gsp::game::GetCyuanbaoInGameTableInstance().getRecorder(kPriceRow).enchoulu;
        Ask(this, eConfirmCharge, TipText(kReallyBuyEntry, {price}), [this, price] {
            CMainRoleDataManager& role = *GetMainRoleDataManager();
            enchou::CAddEnterTimes request;
            request.zoneid = m_tier;
            // Without a tier nothing is spent. The purchase goes through zoneEntry as well, so it
            // blocks further clicks until it is answered.
            if (m_tier != 0)
                role.spend(price, role.zoneEntry, request);
        });
    } else if (m_tier != 0) {
        // The partner and its row are looked up for the log alone; the request is given just the
        // tier.
        const int partner = rules::zoneStage(m_tier, m_stage).FocusNpc;
        base::logVerbose("zoneId: %d, stageId: %d, npcId: %d", m_tier, m_stage, partner);
        const auto& row = kestal::gsp::fuben::GetCParnterNpcConfigTableInstance().getRecorder(partner);
        base::logVerbose("npc name:%s", gui::fromWide(row.name).c_str());
        GetMainRoleDataManager()->zoneEntry.sendWith(&enchou::CEnterEnChouZone::zoneid, m_tier);
    }
}

void CPartnerRecordDlg::HandleQuickButtonClicked()
{
    CPartnerQuickDlg::GetSingletonDialogAndShowIt()->SetData(m_sweepValue, m_stage, m_vipValue, m_tier);
}

void CPartnerRecordDlg::addTimeButtonClick()
{
    ChatTip(kHowToGetEntries);
}
