#pragma once

#include "game/social/chat/windows/chat_log.h"
#include "gui/richtext/rich_editbox.h"
#include "gui/widgets/group_button.h"
#include "ui/framework/dialog.h"

/// All lines since the world was entered under their tabs, and the line that the player writes. Closing only hides it.
class CChatOutputDialog : public CSingletonDialog<CChatOutputDialog> {
public:
    /// Also the most emotions.
    static constexpr int kLongestLine = 70;
    static constexpr int kLineTooLongText = 1449;

    static inline int m_OutputChannelWhenClosed = talk::kAllChannels;
    static inline int m_InputChannelWhenClosed = talk::kNearby;

    CChatOutputDialog();
    void OnCreate() override;
    void OnClose() override;
    static CChatOutputDialog* GetOrCreateHidden();

    // The lines: chat_window.cpp.
    /// It shows in the strip at once, and in the window with the next `UpdateView`.
    void AddChatRecord(const ChatRecord& line);
    /// Once a frame, so that a burst of lines costs one rebuild.
    void UpdateView();
    /// Does nothing while the box is locked.
    void RefreshMsgBoxByType(int channel);
    int GetOutputChannel() const { return m_outputChannel; }
    void ChangeOutputChangel(int channel);
    void ChangeOutputChangelByTab(int channel);
    void RecordClosedChannel();
    void RefreshUseClosedChannel();
    void RefreshOpenedDlgChannel();

    // The input: chat_input.cpp.
    gui::RichEditbox& GetInputBox() const { return *m_input; }
    int GetInputChannel() const { return m_inputChannel; }
    void ChangeInputChangel(int channel);
    void HandleSendChat();
    /// The player has been asked whether he really wants to blow the horn.
    void SendTrumpetLine();
    /// Empties the input after any line that was sent.
    void AfterSendTurpetMsg(const std::wstring& markup);
    void AddChatHistory(const gui::String& markup);
    /// The last few lines that were sent, oldest first.
    const std::vector<gui::String>& GetChatHistory() const { return m_history; }

private:
    enum class View { current, appended, outdated };

    void addChatRecord(const ChatRecord& line);
    void appendRecruitLink(const ChatRecord& line);
    void selectTab(int number);
    void setLocked(bool locked);
    void HandleChangeOutputChanel(int tabIndex);
    void HandleLockBtnClicked();
    void OnWndVisAndPosChange();

    void LoadChatInputDlg();
    bool mayBeSent() const;
    void focusInput();
    void HandleChanelSelBtnClick();
    void HandleChangeInputChanel(int buttonIndex);
    void HandleTurpetClicked();
    void HandleRecentClicked();
    static void OnEmotionToggleBtnClick();
    static void OnInputBoxFull();

    static constexpr std::array kTabChannels = {talk::kAllChannels, talk::kNearby,  talk::kTeam,
                                                talk::kFaction,     talk::kWorld,   talk::kCamp,
                                                talk::kSystem,      talk::kTrumpet, talk::kRecruit};

    Child<gui::RichEditbox> m_output{this, "ChatOutput/ChatOutputBox"};
    std::deque<Child<gui::GroupButton>> m_tabs;
    Button m_lock{this, "ChatOutput/ChatOutputBox/lock", &CChatOutputDialog::HandleLockBtnClicked};

    Child<gui::RichEditbox> m_input{this, "BackImage/InputBox", gui::RichEditbox::EventTextAccepted,
                                    &CChatOutputDialog::HandleSendChat};
    Child<> m_channelPanel{this, "ChatInputDlgBackGround/ChanelSelPanel"};
    Children<CEGUI::PushButton, 7> m_channelChoices{this, "ChatInputDlgBackGround/ChanelSelPanel/Current/ChanelBtn", 1,
                                                    CEGUI::PushButton::EventClicked,
                                                    &CChatOutputDialog::HandleChangeInputChanel};
    Button m_channel{this, "ChatInputDlgBackGround/ChanelBtn", &CChatOutputDialog::HandleChanelSelBtnClick};
    Button m_insert{this, "ChatInputDlgBackGround/EmoteBtn", &OnEmotionToggleBtnClick};
    Button m_trumpet{this, "ChatInputDlgBackGround/laba", &CChatOutputDialog::HandleTurpetClicked};
    Button m_recent{this, "ChatInputDlgBackGround/lastbutton", &CChatOutputDialog::HandleRecentClicked};
    Button m_send{this, "ChatInputDlgBackGround/SendBtn", &CChatOutputDialog::HandleSendChat};

    talk::ChatLog m_log;
    View m_view = View::current;
    int m_outputChannel = talk::kAllChannels;
    bool m_isShown = true;
    bool m_isLocked = false;

    int m_inputChannel = talk::kNearby;
    std::vector<gui::String> m_history;
    size_t m_historyCursor = 0;
};
