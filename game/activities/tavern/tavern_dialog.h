#pragma once

#include "game/activities/companions/companion_tabs.h"
#include "game/activities/tavern/tavern.h"
#include "gui/richtext/rich_editbox.h"
#include "ui/effects/screen_effect.h"

/// The tavern, where new companions are met. The scripts hear the server's answers, and start the reveal.
class CXiaKeJiuGuanDlg : public CSingletonDialog<CXiaKeJiuGuanDlg, CompanionScreen> {
public:
    // Its tables: tavern_dialog.cpp.
    CXiaKeJiuGuanDlg() : CSingletonDialog("quackdirecternew.layout") {}
    void OnCreate() override;

    /// Whether it was sent.
    bool applyOpenJiuGuan();
    // Other slots than 0 to 2 are ignored.
    void setIsUseMoney(bool costs, int slot);
    void setCountDownText(const std::wstring& text, int slot);
    /// In half stars.
    void setStar(int halves);
    void cleanStar() { setStar(0); }
    static void scaleWindow(gui::Window* window, float factor, float width, float height);

    // Its card: tavern_card.cpp.
    ~CXiaKeJiuGuanDlg() override;
    /// The screen darkens, the card turns over, shows this companion and slides aside.
    void setXiaKeId(int id);
    /// Lets that many seconds of the reveal pass.
    void setImgScale(float seconds);

private:
    static constexpr int kSlots = XiaKeJiuGuanManager::kSlots;
    enum class Phase { idle, beginning, darkening, glowing, turning, sliding, ending };

    /// With a companion, or with the question who comes.
    bool isBusy() const;
    void HandleMeetButtonClicked(int slot);
    void sendButtonClick(int slot, bool pays);

    void layOutCard();
    void enter(Phase phase);
    void holdScreen(bool held);
    void turnCard();
    void setXiaKeInfo();
    void moveCard(float towardsLeft);
    void startEffect(ui::ScreenEffect& effect, int id, float below);
    void HandleDrawBlack() const;

    Children<gui::Window, kSlots> m_times{this, "quackdirecternew/time", 1};
    Children<gui::Window, kSlots> m_prices{this, "quackdirecternew/money", 1};
    Children<CEGUI::PushButton, kSlots> m_meetButtons{
        this,
        {"quackdirecternew/tenyear", "quackdirecternew/hundred", "quackdirecternew/thousand"},
        CEGUI::PushButton::EventClicked,
        &CXiaKeJiuGuanDlg::HandleMeetButtonClicked};
    Children<gui::Window, 5> m_stars{this, "quackdirecternew/info/starback/star", 1};
    Child<> m_hint{this, "quackdirecternew/txt"};
    Child<> m_skill{this, "quackdirecternew/skillinfo"};
    Child<> m_storyBack{this, "quackdirecternew/infoback"};
    Child<gui::RichEditbox> m_story{this, "quackdirecternew/infoback/info"};
    Child<> m_card{this, "quackdirecternew/effect"};
    Child<> m_cardBack{this, "quackdirecternew/npcback"};
    Child<> m_portrait{this, "quackdirecternew/npcback/icon"};
    Child<> m_name{this, "quackdirecternew/npcback/name"};

    std::array<bool, kSlots> m_costs{true, true, true};
    bool m_asksBeforePaying = true;

    int m_revealed = 0;
    Phase m_phase = Phase::idle;
    float m_phaseTime = 0;
    float m_darkness = 0; ///< 0 to 1
    bool m_isTurned = false;
    // The card's two places in the dialog.
    gui::Vector2f m_left{0, 0}, m_centre{0, 0};
    /// The middle of the card back while the card is in the centre, from the dialog's corner.
    gui::Vector2f m_effectPlace{0, 0};
    ui::ScreenEffect m_turnEffect, m_glow;
    int m_blackPicture = 0;
};
