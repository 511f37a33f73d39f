#pragma once

#include "game/activities/companions/companion_grid.h"
#include "game/activities/companions/companion_tabs.h"

namespace companions {
void traceOrder(const char* verb, std::span<const int> ids);
}

/// The four companions that go into battle, and those to choose from. A press on one of these brings up a button
/// whose window id is the companion's; the scripts change the order.
class CDaxiaBattleOrderDlg : public CSingletonDialog<CDaxiaBattleOrderDlg, CompanionScreen> {
public:
    static constexpr int kSlots = 4;

    CDaxiaBattleOrderDlg();
    void OnCreate() override;

    void RefreshXiakeList(const std::vector<int>& ids) { m_grid.fill(*m_pane, ids); }
    /// From the manager's.
    void RefreshBattleOrder();

    /// Puts the companion into a slot from 1 to 4, or into the first free one before it; the last one may drop out.
    /// Whether that is a change. The slots show it once the manager has the new order.
    bool ChangeBattleOrder(int slot, int id);
    /// The same, and tells the server of a change.
    void FlyCallBack(int slot, int id);
    void SendNewXiakeList();

    /// Lets the companion's icon fly from one window to another. Two may be under way: `index` is 0 or 1.
    void Fly(int index, gui::Window* from, gui::Window* to, int id, int milliseconds);
    void Tick(int now, int delta);

private:
    struct Flight {
        ui::WindowRef image, from, to;
        int duration = 0;
        int timeLeft = 0; ///< with the rest at its end
    };

    void HandleCandidateIconClicked(int id, gui::Window& icon, const gui::MouseEventArgs& tap);
    void HandleBattlerIconClicked();
    void place(Flight& flight);

    Children<gui::Window, kSlots> m_heads{this, "QuackMemberSort/Back/Team#/Head", 1, gui::Window::EventMouseClick,
                                          &CDaxiaBattleOrderDlg::HandleBattlerIconClicked};
    Children<gui::Window, kSlots> m_names{this, "QuackMemberSort/Back/Team#/Name", 1};
    Child<> m_menu{this, "QuackMemberSort/Back/btn", gui::Window::EventMouseClick, [this] { m_menu->hide(); }};
    Child<> m_slotHighlight{this, "QuackMemberSort/Back/Light"};
    Child<> m_highlight{this, "QuackMemberSort/Back/Member/Light"};
    Child<> m_pane{this, "QuackMemberSort/Back/Member"};
    companions::Grid m_grid;
    std::vector<int> m_order;
    std::array<Flight, 2> m_flights;
};
