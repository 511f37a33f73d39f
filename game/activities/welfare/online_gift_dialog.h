#pragma once

#include "gui/widgets/cells/item_cell.h"
#include "ui/framework/dialog.h"

/// What one online gift holds, and the button that claims it when its time has come. Scripts open and fill it.
class COnLineWelfareDlg : public CSingletonDialog<COnLineWelfareDlg> {
public:
    COnLineWelfareDlg() : CSingletonDialog("onlineaward.layout") {}
    void OnCreate() override;

    void InitByID(int giftId);
    void setTime(const std::wstring& time, bool ready);
    void SendGetGift();
    bool IsWindowExist() const;

private:
    static constexpr int kSlotCount = 3;

    void showReward(int slot, int itemId, int count);

    Child<> m_time{this, "Onlineaward/Time"};
    Children<gui::ItemCell, kSlotCount> m_cells{this, "Onlineaward/Reward", 1};
    Children<gui::Window, kSlotCount> m_pictures{this, "Onlineaward/Back/pic", 1};
    Children<gui::Window, kSlotCount> m_names{this, "Onlineaward/Back/name", 1};
    Button m_claim{this, "Onlineaward/Get", &COnLineWelfareDlg::SendGetGift};
    int m_giftId = 0;
};
