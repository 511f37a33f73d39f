/*
 * Shows the four battle slots and the candidates below one dialog, and works out a new order when
 * a companion is put into a slot. The order comes from CXiaKeDataManager and is copied into
 * m_order, where 0 stands for an empty slot. ChangeBattleOrder edits that copy, SendNewXiakeList
 * sends it, and the manager's next order replaces it through RefreshBattleOrder. Apart from this,
 * Fly starts an icon's flight, which Tick then moves on frame by frame.
 */
#include "game/activities/companions/battle_order.h"

#include "app/session/send.h"
#include "base/log.h"
#include "game/activities/companions/companion_data.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"
#include "gui/window/window_extras.h"
#include "protocol/xiake.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kSendIntoBattle = 2707, kLetRest = 2708;
constexpr float kFlyingSize = 115;
// Milliseconds for which the icon stays at its goal before it is hidden.
constexpr int kRestAfterFlight = 100;
constexpr int kLongestFlight = 60'000;

constexpr companions::Grid::Form kCandidates = {.name = "QuackMemberSortList",
                                                .columns = 6,
                                                .rowHeight = 170,
                                                .portrait = companions::Portrait::ofModel,
                                                .firstPrefix = 1000,
                                                .firstY = -170};

// Input is released only in the gesture's Ended phase; the earlier phases pass without effect.
void letGoAfterLongPress(gui::Window& icon)
{
    gui::of(icon).subscriberEventLongPress([&icon](const gui::EventArgs& args) {
        if (static_cast<const gui::GestureEventArgs&>(args).d_Recognizer->phase() == gui::Gesture::Phase::Ended)
            icon.releaseInput();
        return true;
    });
}

} // namespace

void companions::traceOrder(const char* verb, std::span<const int> ids)
{
    std::string list;
    for (const int id : ids)
        list += std::to_string(id) + ",";
    base::logVerbose("%s order:%s", verb, list.c_str());
}

CDaxiaBattleOrderDlg::CDaxiaBattleOrderDlg()
    : CSingletonDialog("QuackMemberSort.layout"),
      m_grid(kCandidates, callback(&CDaxiaBattleOrderDlg::HandleCandidateIconClicked))
{
    // Set before OnCreate fills the grid, since the grid calls it only while it makes a cell.
    m_grid.onNewIcon = letGoAfterLongPress;
}

void CDaxiaBattleOrderDlg::OnCreate()
{
    for (Flight& flight : m_flights) {
        gui::Window& image = ui::createWindow({"TaharezLook/StaticImage"});
        image.setSize({{0, kFlyingSize}, {0, kFlyingSize}});
        image.hide();
        image.setAlwaysOnTop(true);
        image.setNonClient(true);
        GetWindow()->addChild(&image);
        flight.image = &image;
    }
    // The window ids count from 1, like the slots of ChangeBattleOrder.
    for (int index = 0; index < kSlots; ++index)
        m_heads[index]->setID(index + 1);
    m_highlight->setAlwaysOnTop(true);
    m_menu->setAlwaysOnTop(true); // above the highlight, beside which it opens
    m_highlight->hide();
    m_slotHighlight->hide();
    RefreshXiakeList(GetXiaKeDataManager()->GetXiakeList());
    RefreshBattleOrder();
}

// The copy is padded with zeros to four entries, so each slot has an entry to read. Image and name
// are cleared first, or a slot that has become empty would still show its last companion.
void CDaxiaBattleOrderDlg::RefreshBattleOrder()
{
    m_order = GetXiaKeDataManager()->GetBattleOrder();
    m_order.resize(kSlots);
    for (int index = 0; index < kSlots; ++index) {
        m_heads[index]->setProperty("Image", "");
        ui::setText(*m_names[index], "");
        if (m_order[index] != 0)
            companions::show(m_order[index], kCandidates.portrait, *m_heads[index], *m_names[index]);
    }
}

// Takes out the companion and the empty entries, inserts it, then pads or cuts to four. From 11,
// 12, 13, 14, putting 15 into slot 2 gives 11, 15, 12, 13, and 14 drops out; putting 14 there only
// moves it. With 11 alone, slot 4 becomes slot 2, so no gap arises. A slot out of range changes
// nothing.
bool CDaxiaBattleOrderDlg::ChangeBattleOrder(int slot, int id)
{
    if (slot < 1 || slot > kSlots)
        return false;
    std::vector<int> order = m_order;
    std::erase_if(order, [id](int other) { return other == id || other == 0; });
    order.insert(order.begin() + std::min<ptrdiff_t>(slot - 1, std::ssize(order)), id);
    order.resize(kSlots);
    return std::exchange(m_order, order) != order;
}

void CDaxiaBattleOrderDlg::FlyCallBack(int slot, int id)
{
    if (ChangeBattleOrder(slot, id))
        SendNewXiakeList();
}

// The list ends at the first 0, so the request holds no empty slots. This needs an order without
// gaps, as ChangeBattleOrder leaves it.
void CDaxiaBattleOrderDlg::SendNewXiakeList()
{
    kestal::gsp::xiake::CChangeXiakeBattleList request;
    request.myxiakebattlelist.assign(m_order.begin(), std::ranges::find(m_order, 0));
    companions::traceOrder("send", request.myxiakebattlelist);
    Send(request);
}

void CDaxiaBattleOrderDlg::HandleCandidateIconClicked(int id, gui::Window& icon, const gui::MouseEventArgs& tap)
{
    ui::moveTo(*m_menu, tap.position);
    m_menu->setID(id);
    m_menu->show();
    ui::setText(*m_menu, gui::fromWide(StringText(kSendIntoBattle)));
    ui::moveTo(*m_highlight, icon.getPixelPosition());
    m_highlight->show();
}

void CDaxiaBattleOrderDlg::HandleBattlerIconClicked()
{
    ui::setText(*m_menu, gui::fromWide(StringText(kLetRest)));
}

// A flight already under way at this index is replaced, though its image window is kept. The time
// left includes the rest: 1000 ms of flight start at 1100. The duration is clamped so that it is
// not negative and the sum stays small.
void CDaxiaBattleOrderDlg::Fly(int index, gui::Window* from, gui::Window* to, int id, int milliseconds)
{
    if (index < 0 || index >= std::ssize(m_flights) || !m_flights[index].image.get())
        return;
    Flight& flight = m_flights[index];
    const int duration = std::clamp(milliseconds, 0, kLongestFlight);
    flight = {flight.image, from, to, duration, duration + kRestAfterFlight};
    flight.image.get()->setProperty("Image", companions::portraitOf(id, kCandidates.portrait));
    place(flight);
}

void CDaxiaBattleOrderDlg::Tick(int, int delta)
{
    for (Flight& flight : m_flights) {
        if (flight.timeLeft > 0) {
            flight.timeLeft -= delta;
            place(flight);
        }
    }
}

// If one of the three windows is gone, the flight ends and the image, if it still exists, is
// hidden.
void CDaxiaBattleOrderDlg::place(Flight& flight)
{
    gui::Window *image = flight.image.get(), *from = flight.from.get(), *to = flight.to.get();
    if (!image || !from || !to)
        flight.timeLeft = 0;
    if (image)
        image->setVisible(flight.timeLeft > 0);
    if (flight.timeLeft <= 0)
        return;
    // With a duration of 1000 and 600 left, 500 remain to fly and the icon is halfway. During the
    // rest the progress is 1, which also keeps a duration of 0 from being divided by.
    const int toFly = flight.timeLeft - kRestAfterFlight;
    const float progress = toFly > 0 ? 1 - static_cast<float>(toFly) / static_cast<float>(flight.duration) : 1;
    ui::moveTo(*image, from->getPixelPosition() + (to->getPixelPosition() - from->getPixelPosition()) * progress);
}
