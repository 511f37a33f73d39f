/*
 * Shows the race as the server reports it and sends the player's requests. Clicks on the chests or
 * the queue button change nothing here by themselves; the display follows when `RefreshChestState`
 * or `SetReady` is called. Rankings are emptied by `ResetRank` and then filled row by row. Log
 * lines are kept in `m_messages` as well as in the box, so that the filter can rebuild the box,
 * and its layout waits for the window's next update.
 */
#include "game/activities/race/race_dialog.h"

#include "app/log/logger.h"
#include "app/session/send.h"
#include "base/utf8.h"
#include "game/activities/race/race_panels.h"
#include "game/ui/cells/item_view.h"
#include "gui/text/strings.h"
#include "protocol/battle.h"
#include "ui/kit/list_rows.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

namespace {

namespace spvp = kestal::gsp::battle::spvp;

// The three chests show the items 36001 to 36003, in order.
constexpr int kFirstChestItem = 36001;
enum ChestState { kChestWaits = 1, kChestIsOpen = 2 };

constexpr int kLeaveQueueText = 2957, kJoinQueueText = 2958, kRaceTitleText = 3052;
constexpr float kRankingHeight = 255, kNeighbourhoodHeight = 80;

} // namespace

void CPvpservice::OnCreate()
{
    for (int index = 0; index < kChestCount; ++index) {
        ItemView::show(*m_chests[index], kFirstChestItem + index);
        // No chest can be opened until `RefreshChestState` reports it as waiting.
        m_openButtons[index]->disable();
        m_openedMarks[index]->hide();
    }
    for (const auto& counter : m_counters)
        counter->setText({});
    for (gui::Window* window : std::initializer_list<gui::Window*>{&*m_log, &*m_neighbours}) {
        window->show();
        window->setAlwaysOnTop(true);
    }
    m_neighbours->getListHeader()->hide();
    m_neighbours->getListHeader()->setHeight({0, 0});
    // Sets the button's first caption too, so it must not be left out even though `m_isReady`
    // already starts as false.
    SetReady(false);
    subscribe(*GetWindow(), gui::Window::EventUpdated, &CPvpservice::layOutLog);
    askForEverything();
}

void CPvpservice::SetVisible(bool visible)
{
    // Requests go out on hiding as well as on showing.
    CSingletonDialog::SetVisible(visible);
    askForEverything();
}

void CPvpservice::DestroyDialog()
{
    CPvpmember::OnExit();
    CSingletonDialog::DestroyDialog();
}

void CPvpservice::askForEverything()
{
    Send(spvp::CReqRoleSinglePvPInfo());
    SendRefreshRequest();
}

void CPvpservice::SendRefreshRequest()
{
    Send(spvp::CReqSinglePvPRaceRoles());
}

void CPvpservice::openChest(int index)
{
    // Indexes count from 0 here but from 1 in the message, so the first button sends 1.
    sendWith(&spvp::COpenChest::chest, static_cast<int8_t>(index + 1));
}

void CPvpservice::HandleMatchBtnClick()
{
    // Asks for the opposite of the present state. `m_isReady` is left alone until `SetReady` is
    // called, so a second click before then sends the same request again.
    sendWith(&spvp::CReadyFight::ready, !m_isReady);
}

void CPvpservice::RefreshChestState(int chest, int state)
{
    // Also guards the arrays below, which are indexed with `chest - 1`.
    if (chest < 1 || chest > kChestCount || (state != kChestWaits && state != kChestIsOpen))
        return;
    m_openedMarks[chest - 1]->setVisible(state == kChestIsOpen);
    m_chests[chest - 1]->setEnabled(state == kChestWaits);
    m_openButtons[chest - 1]->setEnabled(state == kChestWaits);
}

void CPvpservice::ResetMyInfo(int counter1, int counter2, int counter3, int counter4)
{
    for (int index = 0; const int count : {counter1, counter2, counter3, counter4})
        ui::setText(*m_counters[index++], std::to_string(count));
}

void CPvpservice::ResetMyInfo(int chest1, int chest2, int chest3, int counter1, int counter2, int counter3,
                              int counter4)
{
    // The counter starts at 1 because `RefreshChestState` counts chests from 1.
    for (int chest = 1; const int state : {chest1, chest2, chest3})
        RefreshChestState(chest++, state);
    ResetMyInfo(counter1, counter2, counter3, counter4);
}

void CPvpservice::ResetPvpName(int first, int second)
{
    ui::setText(*m_title, gui::fromWide(StringText(kRaceTitleText, {first, second})));
}

// Keeps the flag, the caption and the `CPvpmember` dialog in step: that dialog is shown on joining
// the queue and closed on leaving it.
void CPvpservice::SetReady(bool ready)
{
    m_isReady = ready;
    ui::setText(*m_match, gui::fromWide(StringText(ready ? kLeaveQueueText : kJoinQueueText)));
    if (ready)
        CPvpmember::GetSingletonDialogAndShowIt();
    else
        CPvpmember::OnExit();
}

// The methods that add rows only append, so this has to come before a new set of rankings.
void CPvpservice::ResetRank()
{
    m_scores->resetList();
    m_neighbours->resetList();
    m_wins->resetList();
}

void CPvpservice::AddJifenRow(int rank, const std::wstring& name, int score)
{
    ui::addRow(*m_scores, {rank, name, score});
}

void CPvpservice::AddJifenSelfRow(int rank, const std::wstring& name, int score)
{
    ui::addRow(*m_neighbours, {rank, name, score});
}

void CPvpservice::AddLianshengRow(int rank, const std::wstring& name, int wins)
{
    ui::addRow(*m_wins, {rank, name, wins});
}

void CPvpservice::SetMeIn50(bool isListed)
{
    m_neighbours->setVisible(!isListed);
    m_neighbours->setHeight({0, kNeighbourhoodHeight});
    // Both cases fill the same room: 255 for the ranking alone, or 175 for it and 80 for the
    // neighbourhood.
    m_scores->setHeight({0, isListed ? kRankingHeight : kRankingHeight - kNeighbourhoodHeight});
}

void CPvpservice::AddAMessage(bool mine, int tipId, const std::list<GNET::Octets>& parameters)
{
    std::vector<std::wstring> texts;
    for (const GNET::Octets& parameter : parameters) {
        // The size is in bytes and a UTF-16 unit takes two: 6 bytes make 3 units, while 5 can't be
        // split. Returning here leaves neither the log nor `m_messages` changed.
        if (parameter.size() % 2 != 0)
            return app::logError("A line of the race's log holds no UTF-16 text.");
        texts.push_back(base::fromUtf16LE(parameter.view().data(), parameter.size() / 2));
    }
    // Stored even if the filter hides it now, since `RefreshMessage` may have to show it later.
    m_messages.push_back({mine, FillText(TipText(tipId), texts)});
    appendIfWanted(m_messages.back());
}

void CPvpservice::HandleOnlyShowMine()
{
    // Changing the selection raises the event that `m_onlyMine` is bound to, and so
    // `RefreshMessage` runs without a call here.
    m_onlyMine->setSelected(!m_onlyMine->isSelected());
}

void CPvpservice::RefreshMessage()
{
    m_log->Clear();
    // Set here too, because the filter may leave no line to append and the emptied box still needs
    // its layout.
    m_hasLogChanged = true;
    for (const PVPMessage& message : m_messages)
        appendIfWanted(message);
}

void CPvpservice::appendIfWanted(const PVPMessage& message)
{
    if (m_onlyMine->isSelected() && !message.mine)
        return;
    m_log->AppendParseText(gui::fromWide(ui::markupOf(message.markup)));
    m_log->AppendBreak();
    m_hasLogChanged = true;
}

void CPvpservice::layOutLog()
{
    // Clears the flag as it reads it, so many lines added between two updates cost a single
    // layout.
    if (std::exchange(m_hasLogChanged, false)) {
        m_log->Refresh();
        m_log->HandleEnd();
    }
}
