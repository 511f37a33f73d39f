#pragma once

#include "game/panels/character/character_label.h"
#include "ui/kit/tab_page.h"

namespace kestal::gsp {
struct SRspRoleInfo;
}

/// The character's second page: its title, its reserves, and the scores that shops take. It asks the server for them
/// when it is created.
class CCharecterinfoDlg : public TabPage<CCharecterinfoDlg, CCharacterLabelDlg> {
public:
    CCharecterinfoDlg() : TabPage("charecterinfo.layout", DEFAULT_FLAGS | CENTRED) {}
    void OnCreate() override;

    /// The reminders hear of the reserves in any case; the scores count only while the page exists.
    static void takeRoleInfo(const kestal::gsp::SRspRoleInfo& info);

private:
    void RefreshChengWeiText();
    void OnWencaiChange();
    void OnGongdeChange();
    void OnHonourChange();

    void refill(int reserve);
    void openLiteraryShop();
    void openMartialShop();
    void openMeritShop();
    void openTitles();
    void takeTitleOff();
    void openAchievements();

    Children<CEGUI::ProgressBar, 4> m_reserves{this, "charecterinfo/left/info", 0};
    Children<CEGUI::PushButton, 4> m_refills{this, "charecterinfo/left/ok", 0, CEGUI::PushButton::EventClicked,
                                             &CCharecterinfoDlg::refill};
    Child<> m_title{this, "charecterinfo/right/shitu/num5"};
    Child<> m_literary{this, "charecterinfo/right/wencai/num1"};
    Child<> m_martial{this, "charecterinfo/right/wuxun/num2"};
    Child<> m_merit{this, "charecterinfo/right/xuemai/num3"};
    Child<> m_honour{this, "charecterinfo/right/xuemai/num4"};
    Button m_literaryShop{this, "charecterinfo/right/wencaigo", &CCharecterinfoDlg::openLiteraryShop};
    Button m_martialShop{this, "charecterinfo/right/wencaigo1", &CCharecterinfoDlg::openMartialShop};
    Button m_meritShop{this, "charecterinfo/right/wencaigo2", &CCharecterinfoDlg::openMeritShop};
    Button m_titles{this, "charecterinfo/right/chengwei", &CCharecterinfoDlg::openTitles};
    Button m_titleOff{this, "charecterinfo/right/chengweioff", &CCharecterinfoDlg::takeTitleOff};
    Button m_achievements{this, "charecterinfo/right/chengjiu", &CCharecterinfoDlg::openAchievements};
};
