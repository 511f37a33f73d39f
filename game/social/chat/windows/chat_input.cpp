/*
 * Runs the input line of the chat window: its channel, the checks before sending, and the history
 * of lines. HandleSendChat takes markup and plain text from the box and routes them as a command,
 * an ordinary line or a trumpet line. The last waits for an answer, after which the manager calls
 * SendTrumpetLine. A line accepted from the box ends in AfterSendTurpetMsg, which records it and
 * empties the box, while a refused one stays there for correction.
 */
#include "game/role/role.h"
#include "game/scene/hero/main_character.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/insert/insert_panel.h"
#include "game/social/chat/windows/chat_window.h"
#include "gui/system/system.h"
#include "gui/text/strings.h"

using namespace talk;

namespace {

// Indexed by the number of the channel button, so the order must follow the buttons.
constexpr Channel kChannelChoices[] = {kNearby, kTeam, kFaction, kSchool, kWorld, kCamp, kTrumpet};
constexpr size_t kLinesInHistory = 5, kLongestTrumpetLine = 30;
constexpr int kLowestSchoolChatLevel = 20;
constexpr uint32_t kUsualInputColour = 0xFFFFFFFF, kTrumpetInputColour = 0xFFFFFF00;

constexpr int kOnlyBlanksText = 1444, kTrumpetTooLongText = 1445, kEmptyLineText = 1446;
constexpr int kNotInRecruitTabTip = 147708, kTooYoungForSchoolTip = 144480, kNoCampTip = 145063;
constexpr int kChannelHiddenTip = 147022;

bool belongsToCamp()
{
    const int camp = GetMainCharacter()->GetCamp();
    return camp == kRedCamp || camp == kBlueCamp;
}

} // namespace

void CChatOutputDialog::LoadChatInputDlg()
{
    gui::system().setDefaultKeyboardTarget(&*m_input);
    m_input->setWordWrapping(false);
    m_input->SetBackGroundEnable(false);
    m_input->setMaxTextLength(kLongestLine);
    subscribe(*m_input, gui::RichEditbox::EventEditboxFull, &OnInputBoxFull);
    ChangeInputChangel(kNearby);
}

void CChatOutputDialog::OnInputBoxFull()
{
    ShowText(kLineTooLongText);
}

void CChatOutputDialog::OnEmotionToggleBtnClick()
{
    CInsetdialogDlg::ToggleOpenHide();
}

void CChatOutputDialog::focusInput()
{
    // A hidden window must not draw the keyboard to itself.
    if (!m_isShown)
        return;
    m_input->activate();
    gui::system().SetKeyBordTagetWnd(&*m_input);
}

void CChatOutputDialog::ChangeInputChangel(int channel)
{
    // Channels from kRecruit on can't be chosen for writing; the request is dropped and the former
    // channel stays.
    if (channel >= kRecruit)
        return;
    m_inputChannel = channel;
    m_input->SetModColor(channel == kTrumpet ? kTrumpetInputColour : kUsualInputColour);
    const int caption = traitsOf(channel).caption;
    ui::setText(*m_channel, caption == ChannelTraits::kNone ? "NewsNormal" : gui::fromWide(StringText(caption)));
    m_channelPanel->hide();
    focusInput();
}

void CChatOutputDialog::HandleChanelSelBtnClick()
{
    m_channelPanel->setVisible(!m_channelPanel->isVisible());
    focusInput();
}

void CChatOutputDialog::HandleChangeInputChanel(int buttonIndex)
{
    if (kChannelChoices[buttonIndex] == kTrumpet)
        HandleTurpetClicked();
    else
        ChangeInputChangel(kChannelChoices[buttonIndex]);
}

void CChatOutputDialog::HandleTurpetClicked()
{
    if (CChatManager::CheckTrumpet())
        ChangeInputChangel(kTrumpet);
}

// The first failing test gives its message and the rest are skipped, so the player sees one reason
// at a time. Limits are inclusive: level 20 may write to the school and 30 characters fit a
// trumpet line, while 19 and 31 are refused.
bool CChatOutputDialog::mayBeSent() const
{
    if (m_input->document().components().empty())
        ShowText(kEmptyLineText);
    else if (m_outputChannel == kRecruit && m_inputChannel == kNearby)
        ShowTip(kNotInRecruitTabTip);
    else if (m_input->isOnlySpace())
        ShowText(kOnlyBlanksText);
    else if (m_input->GetCharCount() > size_t{kLongestLine} || m_input->GetEmotionNum() > kLongestLine)
        ShowText(kLineTooLongText);
    else if (m_inputChannel == kSchool && mainRoleLevel() < kLowestSchoolChatLevel)
        ChatTip(kTooYoungForSchoolTip);
    else if (m_inputChannel == kCamp && !belongsToCamp())
        ChatTip(kNoCampTip);
    else if (m_inputChannel == kTrumpet && m_input->GetCharCount() > kLongestTrumpetLine)
        ShowText(kTrumpetTooLongText);
    else
        return true;
    return false;
}

void CChatOutputDialog::HandleSendChat()
{
    if (!mayBeSent())
        return;
    // A hint only: the line still goes on to a channel that the player has hidden.
    if (!CChatManager::GetChanelShowState(0, m_inputChannel))
        ChatTip(kChannelHiddenTip);

    const std::wstring markup = gui::toWide(m_input->GenerateParseText());
    const std::wstring plainText = gui::toWide(m_input->GetPureText());
    // Commands are taken out before the channel is looked at, so one typed on the trumpet channel
    // asks no question and needs no item.
    if (plainText.starts_with(L"//")) {
        if (CChatManager::RunGMCommand(plainText))
            AfterSendTurpetMsg(markup);
    } else if (m_inputChannel != kTrumpet) {
        if (GetChatManager()->SendLine(m_inputChannel, markup, plainText))
            AfterSendTurpetMsg(markup);
    } else {
        // The box isn't emptied here, as the player can still decline the question.
        GetChatManager()->RequestSendToTurpetChanel(markup, plainText);
    }
}

void CChatOutputDialog::SendTrumpetLine()
{
    // Checked again, because the line can have changed while the question was open.
    if (!mayBeSent())
        return;
    const std::wstring markup = gui::toWide(m_input->GenerateParseText());
    if (GetChatManager()->SendLine(kTrumpet, markup, gui::toWide(m_input->GetPureText())))
        AfterSendTurpetMsg(markup);
}

// Serves ordinary channels and commands too, in spite of its name. The cursor goes back to 0 so
// that the next press for recent lines starts at the newest.
void CChatOutputDialog::AfterSendTurpetMsg(const std::wstring& markup)
{
    AddChatHistory(gui::fromWide(markup));
    m_historyCursor = 0;
    m_input->Clear();
    m_input->Refresh();
    focusInput();
}

void CChatOutputDialog::AddChatHistory(const gui::String& markup)
{
    if (!markup.empty())
        m_history.push_back(markup);
    // At most one line is added per call, so dropping one is enough: the sixth pushes out the
    // oldest.
    if (m_history.size() > kLinesInHistory)
        m_history.erase(m_history.begin());
}

void CChatOutputDialog::HandleRecentClicked()
{
    if (m_history.empty())
        return;
    // The cursor counts back from the newest line. With A, B and C sent, presses give C, B, A and
    // then A again, as 3 is cut to 2. An empty history has to be ruled out first, since size() - 1
    // would wrap around.
    m_historyCursor = std::min(m_historyCursor, m_history.size() - 1);
    m_input->Clear();
    m_input->AppendParseText(m_history.rbegin()[m_historyCursor++]);
    m_input->Refresh();
    m_input->SetCaratEnd();
}
