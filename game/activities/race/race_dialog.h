#pragma once

#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "net/marshal/octets.h"
#include "ui/framework/dialog.h"

#include <list>

/// The race: the player's counters and chests, the rankings, the log, and the button that joins the queue. The server
/// keeps all the numbers. Closing only hides it, so that the log goes on.
class CPvpservice : public CSingletonDialog<CPvpservice> {
public:
    CPvpservice() : CSingletonDialog("pvpservice.layout") { m_hideOnly = true; }
    void OnCreate() override;
    /// Either way it asks for fresh numbers.
    void SetVisible(bool visible) override;
    void DestroyDialog() override;

    static void SendRefreshRequest();
    void HandleGet1BtnClick() { openChest(0); }
    void HandleGet10BtnClick() { openChest(1); }
    void HandleGet10lianBtnClick() { openChest(2); }
    void HandleMatchBtnClick();
    void HandleOnlyShowMine();

    /// Chests count from 1. State 1 can be opened and 2 is open; others change nothing.
    void RefreshChestState(int chest, int state);
    void ResetMyInfo(int counter1, int counter2, int counter3, int counter4);
    void ResetMyInfo(int chest1, int chest2, int chest3, int counter1, int counter2, int counter3, int counter4);
    void ResetPvpName(int first, int second);
    void SetReady(bool ready);

    void ResetRank();
    // The next row of the score ranking, of the player's neighbourhood in it, and of the ranking by wins in a row.
    void AddJifenRow(int rank, const std::wstring& name, int score);
    void AddJifenSelfRow(int rank, const std::wstring& name, int score);
    void AddLianshengRow(int rank, const std::wstring& name, int wins);
    /// Whether the player is in the score ranking itself, which then takes the neighbourhood's room.
    void SetMeIn50(bool isListed);

    /// `tipId` is a row of the message tips, and the parameters are UTF-16LE. One of odd length drops the line.
    void AddAMessage(bool mine, int tipId, const std::list<GNET::Octets>& parameters);
    void RefreshMessage();

private:
    static constexpr int kChestCount = 3;

    struct PVPMessage {
        bool mine;
        std::wstring markup;
    };

    static void askForEverything();
    static void openChest(int index);
    void appendIfWanted(const PVPMessage& message);
    void layOutLog();

    Child<> m_title{this, "PvpiService/name"};
    Child<gui::RichEditbox> m_log{this, "PvpiService/right/text"};
    Child<gui::MultiColumnList> m_scores{this, "PvpiService/left/toplist"};
    Child<gui::MultiColumnList> m_neighbours{this, "PvpiService/left/toplist1"};
    Child<gui::MultiColumnList> m_wins{this, "PvpiService/left/downlist"};
    Child<CEGUI::ToggleButton> m_onlyMine{this, "PvpiService/right/all1", CEGUI::ToggleButton::EventSelectStateChanged,
                                          &CPvpservice::RefreshMessage};
    Button m_match{this, "PvpiService/ready", &CPvpservice::HandleMatchBtnClick};
    Children<gui::ItemCell, kChestCount> m_chests{this, "PvpiService/Type#/Item", 1};
    Children<CEGUI::PushButton, kChestCount> m_openButtons{this, "PvpiService/Type#/get", 1,
                                                           CEGUI::PushButton::EventClicked, &openChest};
    Children<gui::Window, kChestCount> m_openedMarks{this, "PvpiService/Type#/Image", 1};
    Children<gui::Window, 4> m_counters{this, "PvpiService/num", 1};

    bool m_isReady = false;
    std::vector<PVPMessage> m_messages;
    bool m_hasLogChanged = false;
};
