/*
 * Shows one chat line at a time and slides its panel in and out over half a second: the show and
 * hide calls start a slide, and UpdateChatContentBox moves it on by the seconds it is given until
 * the panel rests.
 */
#include "game/social/chat/windows/chat_strip.h"

#include "game/social/chat/windows/chat_line.h"
#include "game/social/chat/windows/chat_window.h"

namespace {

constexpr float kSlideSeconds = 0.5f;
const CEGUI::UDim kBelowStrip(1, 0);

} // namespace

void CChatOutBoxOperatelDlg::OnCreate()
{
    GetWindow()->setAlwaysOnTop(true);
    // Read before a slide moves the content, for this is where sliding in must end.
    m_restY = m_content->getYPosition();
}

void CChatOutBoxOperatelDlg::HandleShowChatOutBoxBtnClick()
{
    CChatOutputDialog::ToggleOpenHide();
}

void CChatOutBoxOperatelDlg::AddChatMsg(const ChatRecord& line, bool refresh)
{
    if (!talk::traitsOf(line.channel).showsInStrip)
        return;
    m_box->Clear();
    talk::appendLine(*m_box, line);
    m_box->AppendBreak();
    if (refresh)
        m_box->Refresh();
    m_box->HandleTop();
}

void CChatOutBoxOperatelDlg::ShowChatContent()
{
    m_slide = Slide::in;
    m_slidSeconds = 0;
    m_content->show();
    m_content->setYPosition(kBelowStrip);
}

void CChatOutBoxOperatelDlg::HideChatContent()
{
    m_slide = Slide::out;
    m_slidSeconds = 0;
}

void CChatOutBoxOperatelDlg::UpdateChatContentBox(float seconds)
{
    if (m_slide == Slide::none)
        return;
    const bool slidesIn = m_slide == Slide::in;
    m_slidSeconds += seconds;
    if (m_slidSeconds < kSlideSeconds) {
        // At a height of 100 pixels, a call with 0.1 seconds moves it 20 pixels.
        const float step = m_content->getPixelSize().d_height * seconds / kSlideSeconds;
        m_content->setYPosition(m_content->getYPosition() + CEGUI::UDim(0, slidesIn ? -step : step));
        return;
    }
    // The last step sets the exact place, whatever the steps before added up to.
    m_slide = Slide::none;
    m_content->setYPosition(slidesIn ? m_restY : kBelowStrip);
    m_content->setVisible(slidesIn);
}
