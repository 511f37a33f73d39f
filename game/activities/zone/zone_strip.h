#pragma once

#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

constexpr bool isPartnerMap(int map)
{
    return (map >= 1418 && map <= 1421) || map == 1606;
}

/// Inside a zone, in place of the quest list: the stage that comes next. It slides out of the way to the left.
class CPartnerMiniDlg : public CSingletonDialog<CPartnerMiniDlg> {
public:
    CPartnerMiniDlg() : CSingletonDialog("partnermini.layout", 0) {}
    void OnCreate() override;
    void DestroyDialog() override;
    /// Opens it, and takes away the panels that it stands in for: on a partner map, and after each battle there.
    static void takeOverScreen();

    /// Marks the stage's partner, and sets out for it.
    void updateInfo(int zone, int stage);
    int getZoneId() const { return m_zone; }
    int getStageId() const { return m_stage; }
    /// Whether NPCs of that row are the marked partner. False without the strip.
    static bool isNpcSouldShow(int npcBaseId);
    /// The quest state that marks it.
    static constexpr int kPartnerMark = 3;

    void Run(float seconds);

private:
    static void HideOrShowMainBtns(bool show);
    void leave();
    void toggleInfo();
    void refreshInfo() const;
    void goToPartner();
    void HandleOpenCloseBtnClicked();

    Button m_leave{this, "partnermini/leave", &CPartnerMiniDlg::leave};
    Button m_info{this, "partnermini/info", &CPartnerMiniDlg::toggleInfo};
    Child<gui::RichEditbox> m_text{this, "partnermini/main", gui::Window::EventMouseClick,
                                   &CPartnerMiniDlg::goToPartner};
    Button m_open{this, "partnermini/open", &CPartnerMiniDlg::HandleOpenCloseBtnClicked};
    Button m_close{this, "partnermini/closed", &CPartnerMiniDlg::HandleOpenCloseBtnClicked};

    bool m_isOpen = true; ///< or on its way there
    std::optional<float> m_slideTime;
    float m_openX = 0;
    int m_zone = 0;
    int m_stage = 0;
    int m_partner = 0;
};

/// The story of the stage that comes next.
class CPartnerInfoDlg : public CSingletonDialog<CPartnerInfoDlg> {
public:
    CPartnerInfoDlg() : CSingletonDialog("partnerinfodlg.layout") {}
    /// `progress` runs from 0 to 1.
    void updateInfo(int zone, int stage, float progress);

private:
    Child<> m_title{this, "partnerinfodlg/title"};
    Child<gui::RichEditbox> m_partner{this, "partnerinfodlg/info1"};
    Child<gui::RichEditbox> m_story{this, "partnerinfodlg/info2"};
    Child<> m_percent{this, "partnerinfodlg/info3"};
    Child<CEGUI::ProgressBar> m_bar{this, "partnerinfodlg/bar"};
};
