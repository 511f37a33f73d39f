#pragma once

#include "app/session/awaited.h"
#include "gui/widgets/cells/item_cell.h"
#include "gui/widgets/lists/multi_column_list.h"
#include "ui/framework/dialog.h"

namespace GNET {
class Octets;
}
namespace kestal::gsp::instancezone::enchou {
struct SEnChouInfo;
}

/// The entrance of the zones that are fought with partners: their tiers, ranking and the player's progress.
class CPartnerRecordDlg : public CSingletonDialog<CPartnerRecordDlg> {
public:
    CPartnerRecordDlg() : CSingletonDialog("partnerrecord.layout") {}
    void OnCreate() override;
    void OnClose() override;

    /// Offers the tiers up to that level's, and selects it. Nothing changes once a tier is selected.
    void setStageSelectPannel(int level);
    /// Brings up the reward that is still to be drawn.
    void setInfoPannel(const kestal::gsp::instancezone::enchou::SEnChouInfo& record);
    /// An entry that cannot be read is left out.
    void updateRankList(const std::vector<GNET::Octets>& entries);
    void setButtonEnable(bool on) { m_enter->setEnabled(on); }
    void addTimeButtonClick();

private:
    struct TierCell : ui::WindowOwner {
        ui::Child<> text{this, "partnerrecordcell/back/txt"};
        ui::WindowRef button;
    };

    void addTier(int tier, const std::wstring& caption);
    void selectTier(int tier);
    void HandleOKButtonClicked();
    void HandleQuickButtonClicked();

    Child<> m_myRank{this, "PartnerRecord/leftdown/txt/num"};
    Child<> m_entriesText{this, "PartnerRecord/Back/Top/num"};
    Child<gui::MultiColumnList> m_ranking{this, "PartnerRecord/Back/Bot"};
    Children<gui::Window, 3> m_clock{this, "PartnerRecord/Back/Top/info3/num", 1};
    Button m_enter{this, "PartnerRecord/gobtn", &CPartnerRecordDlg::HandleOKButtonClicked};
    Button m_sweep{this, "PartnerRecord/gobbtn1", &CPartnerRecordDlg::HandleQuickButtonClicked};
    Child<> m_tierPane{this, "PartnerRecord/Back/Left/main"};
    Child<CEGUI::ProgressBar> m_progress{this, "PartnerRecord/Back/bottom/bar"};
    Child<> m_stageTitle{this, "PartnerRecord/Back/Top/info"};
    std::deque<TierCell> m_tiers;

    int m_tier = 0; ///< 0 for none
    int m_entriesLeft = 0;
    int m_stage = 0;
    int m_sweepValue = 0;
    int m_vipValue = 0;
};

/// Has a run completed at once: for free, or as a VIP.
class CPartnerQuickDlg : public CSingletonDialog<CPartnerQuickDlg> {
public:
    static constexpr int kNoTier = -1;
    /// The tier of the last sweep that was offered: the server's answer comes when the dialog has closed.
    static inline int instzoneid = kNoTier;
    static int GetInstzoneid() { return instzoneid; }

    CPartnerQuickDlg();
    void SetData(int sweepValue, int stage, int vipValue, int tier);

private:
    enum Mode { kFree = 1, kVip };

    void sweep(Mode mode);
    void describe(int index);

    Button m_free, m_vip;
    Button m_close{this, "partnerrecordsecond/close", &CPartnerQuickDlg::OnClose};
    Child<> m_stageText{this, "partnerrecordsecond/num"};
    Child<> m_sweepText{this, "partnerrecordsecond/num1"};
    Children<gui::Window, 2> m_helps{this,
                                     {"partnerrecordsecond/img", "partnerrecordsecond/img1"},
                                     gui::Window::EventMouseClick,
                                     &CPartnerQuickDlg::describe};
    int m_vipValue = -1;
    int m_sweepValue = 0;
    int m_stage = 0;
};

/// What a rank in a tier has earned.
class CEnChouRewardDlg : public CSingletonDialog<CEnChouRewardDlg> {
public:
    CEnChouRewardDlg() : CSingletonDialog("enchoulu.layout") {}
    void OnCreate() override;
    void InitReward(int tier, int rank);

private:
    void HandleBtnClicked();

    Button m_draw{this, "enchoulu/Get", &CEnChouRewardDlg::HandleBtnClicked};
    Children<gui::ItemCell, 3> m_cells{this, {"enchoulu/Reward1a", "enchoulu/Reward2", "enchoulu/Reward3"}};
    Children<gui::Window, 3> m_backs{this, {"enchoulu/Back/pic1", "enchoulu/Reward1", "enchoulu/Back/pic3"}};
    Children<gui::Window, 3> m_names{this, {"enchoulu/Back/11", "enchoulu/Back/name2", "enchoulu/Back/name3"}};
    Child<> m_rank{this, "enchoulu/Back/name111"};
    std::optional<int> m_award;
    app::Awaited m_drawing;
};
