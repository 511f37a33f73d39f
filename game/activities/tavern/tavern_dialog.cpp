/*
 * Lets the player choose one of three meetings, free or paid, and sends the choice to the server.
 * OnCreate() fills in prices and times, asks the server for the tavern's state and prepares the
 * card. Until setIsUseMoney() says otherwise a slot costs money. A click is dropped while an
 * answer is awaited or a reveal plays.
 */
#include "game/activities/tavern/tavern_dialog.h"

#include "app/session/send.h"
#include "base/log.h"
#include "config/npc.h"
#include "game/role/data/role_data.h"
#include "gui/text/strings.h"
#include "protocol/xiake.h"
#include "ui/boxes/ask.h"
#include "ui/kit/grey_while.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kReallyPay = 144855;
constexpr char kFullStar[] = "set:MainControl1 image:BattleLevelstar1";
constexpr char kHalfStar[] = "set:MainControl1 image:BattleLevelstar2";

int priceOf(int slot)
{
    // Slots count from 0 and table rows from 1: slot 2 reads row 3.
    return kestal::gsp::npc::GetCXiakejiuguanTableInstance().getRecorder(slot + 1).price;
}

} // namespace

void CXiaKeJiuGuanDlg::OnCreate()
{
    cleanStar();
    for (int slot = 0; slot < kSlots; ++slot) {
        ui::setText(*m_prices[slot], std::to_string(priceOf(slot)));
        // A slot that is counting gets its time now, not at its next full second.
        GetXiaKeJiuGuanManager()->showTime(slot);
        ui::greyWhile(*this, *m_meetButtons[slot], [this] { return isBusy(); });
    }
    applyOpenJiuGuan();
    layOutCard();
}

bool CXiaKeJiuGuanDlg::applyOpenJiuGuan()
{
    return Send(kestal::gsp::xiake::COpenXiakeJiuguan());
}

void CXiaKeJiuGuanDlg::setIsUseMoney(bool costs, int slot)
{
    if (XiaKeJiuGuanManager::isSlot(slot))
        m_costs[slot] = costs;
}

void CXiaKeJiuGuanDlg::setCountDownText(const std::wstring& text, int slot)
{
    if (XiaKeJiuGuanManager::isSlot(slot))
        ui::setText(*m_times[slot], gui::fromWide(text));
}

void CXiaKeJiuGuanDlg::setStar(int halves)
{
    for (int index = 0; index < m_stars.size(); ++index) {
        // Star n, from 0, covers the halves 2n + 1 and 2n + 2. With 5 halves, stars 0 and 1 are
        // full, star 2 is half and the rest are hidden.
        m_stars[index]->setVisible(halves > 2 * index);
        if (halves > 2 * index)
            m_stars[index]->setProperty("Image", halves > 2 * index + 1 ? kFullStar : kHalfStar);
    }
}

void CXiaKeJiuGuanDlg::scaleWindow(gui::Window* window, float factor, float width, float height)
{
    window->setClippedByParent(false);
    window->setSize({{0, width * factor}, {0, height * factor}});
}

bool CXiaKeJiuGuanDlg::isBusy() const
{
    return m_phase != Phase::idle || GetMainRoleDataManager()->tavernMeeting.isWaiting();
}

void CXiaKeJiuGuanDlg::HandleMeetButtonClicked(int slot)
{
    if (isBusy())
        return;
    // A free meeting, or a paid one after an earlier confirmation, goes out without a question.
    if (!m_costs[slot] || !m_asksBeforePaying)
        return sendButtonClick(slot, m_costs[slot]);
    Ask(this, eConfirmCharge, TipText(kReallyPay, {priceOf(slot)}), [this, slot] {
        // Holds for all three slots as long as this dialog exists.
        m_asksBeforePaying = false;
        sendButtonClick(slot, true);
    });
}

void CXiaKeJiuGuanDlg::sendButtonClick(int slot, bool pays)
{
    base::logVerbose("index:%d, type:%d", slot + 1, pays);
    CMainRoleDataManager& role = *GetMainRoleDataManager();
    // A free meeting takes the same way with a price of 0. The message, like the table, numbers
    // slots from 1.
    role.spend(pays ? priceOf(slot) : 0, role.tavernMeeting,
               kestal::gsp::xiake::CClickXiakeJiuguan(static_cast<int8_t>(slot + 1), pays));
}
