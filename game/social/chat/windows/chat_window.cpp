/*
 * Shows logged chat lines under tabs and keeps the box in step with the log. A new line goes to
 * the log and the strip, then either into the box at once or, if appending can't give the right
 * result, into a rebuild that UpdateView does later. m_view carries that choice between the two
 * calls. Choosing a tab sets the output channel, for some tabs the input channel too, and rebuilds
 * the box. While the window is locked or hidden, new lines wait in the log.
 */
#include "game/social/chat/windows/chat_window.h"

#include "app/script/calls.h"
#include "game/role/role.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/chat_text.h"
#include "game/social/chat/windows/chat_line.h"
#include "game/social/chat/windows/chat_strip.h"
#include "game/social/friends/friends_manager.h"
#include "game/social/team/team.h"
#include "game/social/team/team_manager.h"
#include "gui/text/strings.h"
#include "ui/tips/tips.h"

using namespace talk;

namespace {

constexpr unsigned kMostRowsInBox = 3000;
constexpr int kInviteLinkText = 3474, kJoinLinkText = 3475;
constexpr uint32_t kRecruitLinkColour = 0xFFFFFF00;

void forgetTipsRequest()
{
    if (const auto chat = GetChatManager())
        chat->ResetRequestChatItemTipsInf();
}

} // namespace

CChatOutputDialog::CChatOutputDialog() : CSingletonDialog("chatdialog.layout")
{
    m_hideOnly = true;
    // Each button is bound to the count of tabs before it, which is its own index into
    // kTabChannels: 0 for the first.
    for (const int channel : kTabChannels)
        m_tabs.emplace_back(this, ui::numberedName("ChatOutput/ChatOutputBox/Back/title/chanel", traitsOf(channel).tab),
                            gui::GroupButton::EventSelectStateChanged, &CChatOutputDialog::HandleChangeOutputChanel,
                            static_cast<int>(m_tabs.size()));
}

CChatOutputDialog* CChatOutputDialog::GetOrCreateHidden()
{
    if (!GetSingleton() && GetSingletonDialog())
        GetSingleton()->GetWindow()->hide();
    return GetSingleton();
}

void CChatOutputDialog::OnCreate()
{
    subscribe(*GetWindow(), gui::Window::EventShown, &CChatOutputDialog::OnWndVisAndPosChange);
    subscribe(*GetWindow(), gui::Window::EventHidden, &CChatOutputDialog::OnWndVisAndPosChange);
    // Must be known before the tab is chosen below, as RefreshMsgBoxByType fills the box only
    // while m_isShown is set.
    m_isShown = GetWindow()->isVisible();
    m_output->setReadOnly(true);
    m_output->SetLineSpace(1);
    m_output->SetBackGroundEnable(false);
    m_output->d_maxLineCount = kMostRowsInBox;
    ChangeOutputChangelByTab(kAllChannels);
    LoadChatInputDlg();
    setLocked(false);
    CallScriptFunction("Voice.ChatOutput.OnCreate");
}

void CChatOutputDialog::OnClose()
{
    // Comes first, since hiding the window may choose another tab and so change the channels to be
    // recorded.
    RecordClosedChannel();
    forgetTipsRequest();
    setLocked(false);
    CSingletonDialog::OnClose();
}

void CChatOutputDialog::OnWndVisAndPosChange()
{
    if (std::exchange(m_isShown, GetWindow()->isVisible()) == GetWindow()->isVisible())
        return;
    if (m_isShown) {
        // If choosing the tab rebuilds the box, the view becomes current and UpdateView has
        // nothing to do; if the choice brings no rebuild, UpdateView does it.
        m_view = View::outdated;
        RefreshOpenedDlgChannel();
        UpdateView();
    } else {
        selectTab(CallScriptFunction("ShowHide.GetChatOutWndClosedSetChan"));
        forgetTipsRequest();
    }
}

void CChatOutputDialog::AddChatRecord(const ChatRecord& line)
{
    const auto held = hold();
    m_log.add(line);
    if (CChatOutBoxOperatelDlg* strip = CChatOutBoxOperatelDlg::GetSingleton())
        strip->AddChatMsg(line);
    if (!m_isShown || m_isLocked || (m_outputChannel != kAllChannels && m_outputChannel != line.channel))
        return;

    const bool mayReplaceLine = (line.channel == kTeam || line.channel == kFaction) && isVoice(line.text);
    // A voice message may belong in the place of its first copy, and a full tab may have to drop
    // its oldest line; appending can do neither. The log has counted the new line already, so the
    // 49th line is appended and the 50th causes a rebuild.
    if (mayReplaceLine || m_log.count(m_outputChannel) >= ChatLog::kLinesInView)
        m_view = View::outdated;
    if (m_view != View::outdated) {
        m_view = View::appended;
        addChatRecord(line);
    }
}

void CChatOutputDialog::UpdateView()
{
    const View view = std::exchange(m_view, View::current);
    if (view == View::outdated)
        RefreshMsgBoxByType(m_outputChannel);
    else if (view == View::appended)
        m_output->Refresh();
}

void CChatOutputDialog::RefreshMsgBoxByType(int channel)
{
    if (m_isLocked)
        return;
    const auto held = hold();
    CallScriptFunction("Voice.ChatOutput.ChangChannel", channel);
    // Set before the loop, so that a line added by a script meanwhile marks the view again for the
    // next UpdateView.
    m_view = View::current;
    m_output->Clear();
    if (m_isShown) {
        for (const ChatRecord& line : m_log.view(channel))
            addChatRecord(line);
    }
    m_output->Refresh();
}

void CChatOutputDialog::addChatRecord(const ChatRecord& line)
{
    if (gui::RichEditboxNameLinkComponent* link = appendLine(*m_output, line); link && line.roleId > 0) {
        // Copies the id and the name, because the record may be gone when the click comes.
        subscribe(*link, gui::RichEditboxComponent::EventMouseButtonDown, [id = line.roleId, name = line.name] {
            GetFriendsManager()->SetContactRole(id, name, -1, 0, true, 0);
        });
    }
    if (line.channel == kRecruit && !isMainRole(line.roleId))
        appendRecruitLink(line);
    m_output->AppendBreak();
}

void CChatOutputDialog::appendRecruitLink(const ChatRecord& line)
{
    // Kind 0 offers to invite the writer, with text 3474; another kind offers to join him, with
    // text 3475, but not while the player is on a team.
    const bool joins = line.recruitKind != 0;
    if (joins && isOnTeam())
        return;
    const gui::String text = gui::fromWide(StringText(joins ? kJoinLinkText : kInviteLinkText));
    const auto request = joins ? &CTeamManager::RequestJoinOneTeam : &CTeamManager::RequestInviteToMyTeam;
    if (auto* link = m_output->AppendLinkText(text, gui::Colour(kRecruitLinkColour))) {
        subscribe(*link, gui::RichEditboxComponent::EventMouseButtonDown,
                  [request, id = line.roleId] { std::invoke(request, *GetTeamManager(), id); });
    }
}

void CChatOutputDialog::HandleChangeOutputChanel(int tabIndex)
{
    ChangeOutputChangel(kTabChannels[tabIndex]);
}

void CChatOutputDialog::ChangeOutputChangel(int channel)
{
    m_outputChannel = channel;
    // These three tabs leave the input channel alone; the faction tab, for one, also switches the
    // input to the faction.
    if (channel != kAllChannels && channel != kSystem && channel != kRecruit)
        ChangeInputChangel(channel);
    RefreshMsgBoxByType(channel);
}

void CChatOutputDialog::ChangeOutputChangelByTab(int channel)
{
    selectTab(traitsOf(channel).tab);
}

void CChatOutputDialog::selectTab(int number)
{
    // The number is matched against the channels' traits, not used as an index; one that no tab
    // has leaves the choice as it was.
    for (size_t index = 0; index < kTabChannels.size(); ++index)
        if (traitsOf(kTabChannels[index]).tab == number)
            return m_tabs[index]->setSelected(true);
}

void CChatOutputDialog::RecordClosedChannel()
{
    m_OutputChannelWhenClosed = m_outputChannel;
    m_InputChannelWhenClosed = m_inputChannel;
}

void CChatOutputDialog::RefreshUseClosedChannel()
{
    // The tab goes first, as choosing it may set the input channel, which the recorded one must
    // then replace.
    ChangeOutputChangelByTab(m_OutputChannelWhenClosed);
    if (m_OutputChannelWhenClosed != kAllChannels)
        ChangeInputChangel(m_InputChannelWhenClosed);
}

void CChatOutputDialog::RefreshOpenedDlgChannel()
{
    ChangeOutputChangelByTab(kAllChannels);
    ChangeInputChangel(m_InputChannelWhenClosed);
}

void CChatOutputDialog::setLocked(bool locked)
{
    m_isLocked = locked;
    m_output->SetLockState(locked);
    for (const char* property : {"NormalImage", "PushedImage"})
        m_lock->setProperty(property, locked ? "set:MainControl23 image:locked" : "set:MainControl23 image:unlock");
}

void CChatOutputDialog::HandleLockBtnClicked()
{
    setLocked(!m_isLocked);
    // After unlocking, this brings in the lines that came meanwhile; after locking, it returns at
    // once.
    RefreshMsgBoxByType(m_outputChannel);
}
