#pragma once

#include "game/social/chat/channels.h"
#include "gui/richtext/rich_editbox.h"
#include "ui/framework/dialog.h"

/// The latest line, on the main screen. A tap opens or closes the chat window.
class CChatOutBoxOperatelDlg : public CSingletonDialog<CChatOutBoxOperatelDlg> {
public:
    CChatOutBoxOperatelDlg() : CSingletonDialog("chatoutsimple.layout", 0) {}
    void OnCreate() override;

    void AddChatMsg(const ChatRecord& line, bool refresh = true);
    void AppendParseText(const gui::String& markup) { m_box->AppendParseText(markup); }
    void AppendBreak() { m_box->AppendBreak(); }

    // The content slides in from below, and out again.
    void ShowChatContent();
    void HideChatContent();
    void UpdateChatContentBox(float seconds);

private:
    enum class Slide { none, in, out };

    static void HandleShowChatOutBoxBtnClick();

    Button m_open{this, "chatoutsimple", &HandleShowChatOutBoxBtnClick};
    Child<> m_content{this, "chatoutsimple/back"};
    Child<gui::RichEditbox> m_box{this, "chatoutsimple/back/main"};

    CEGUI::UDim m_restY;
    Slide m_slide = Slide::none;
    float m_slidSeconds = 0;
};
