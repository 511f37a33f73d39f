/*
 * Runs the login form. Opening it fills the boxes from the account file and the login manager;
 * Enter in either box and the login button all end in LoginGame, which connects and then stores
 * what was typed in the login manager. Leaving for the choice of server stores it too. The window
 * starts fully transparent and appears only as UpdateAlpha is called.
 */
#include "ui/login/account_dialog.h"

#include "app/frame/hooks.h"
#include "app/session/login_manager.h"
#include "gui/text/strings.h"
#include "ui/kit/rich_text.h"
#include "ui/login/quick_dialog.h"
#include "ui/tips/tips.h"
#include "xmlio/file_reader.h"

#include <ranges>

using XMLIO::CINode;

namespace {

constexpr int kIncompleteLoginTip = 144784;
constexpr float kFadeInSeconds = 2;

// With port 8000 and portnumber 5 the range is 8000 to 8004 and the result 8002. A portnumber
// below 1 counts as 1, which gives the first port itself.
int64_t middlePortOf(const CINode& server)
{
    const int64_t first = server.GetAttributeInteger(L"port");
    const int64_t last = first + std::max(server.GetAttributeInteger(L"portnumber"), 1) - 1;
    return (first + last) / 2;
}

} // namespace

void CLoginDialog::OnCreate()
{
    m_keys.bind(GetLayoutFileName());
    m_keysPanel->hide();
    m_notice->hide();
    m_refreshNotice->hide();
    m_noticeText->setReadOnly(true);
    m_saveAccount->setSelected(true);
    m_forceLogin->setSelected(false);

    m_password->setTextMasked(true);
    m_password->setMaxTextLength(ui::PasswordKeys::kLongestPassword);
    m_account->getEditbox()->setProperty("BlinkCaret", "true");
    m_account->getEditbox()->enable();

    if (const auto login = GetLoginManager())
        ui::setPlainText(*m_serverName, login->GetSelectServer());
    InitAccountList();
    LoadAdrInfo();
    GetWindow()->setAlpha(0);
}

void CLoginDialog::InitAccountList()
{
    const std::vector<app::Credentials> history = app::readAccountFile().history;
    m_account->resetList();
    // Reversed, so that the last entry of the history heads the list.
    for (const app::Credentials& earlier : history | std::views::reverse) {
        auto* item = new CEGUI::ListboxTextItem(gui::fromWide(earlier.account));
        // An account name may hold characters that would otherwise be read as mark-up.
        item->setTextParsingEnabled(false);
        m_account->addItem(item);
    }
    m_account->getPushButton()->setEnabled(!history.empty());

    if (const auto login = GetLoginManager()) {
        m_account->setText(gui::fromWide(login->GetAccount()));
        m_password->setText(gui::fromWide(login->GetPassword()));
    }
}

void CLoginDialog::LoadAdrInfo()
{
    XMLIO::CFileReader file;
    file.OpenFile(L"/cfg/afficheaddr.xml");
    // Entries with other names are skipped. An address that has no entry stays empty, and if a
    // name occurs twice the later one counts.
    for (const CINode entry : file.GetRootNode().children()) {
        const std::wstring_view name = entry.attribute(L"name");
        if (name == L"register")
            m_addresses.registration = entry.attribute(L"addr");
        else if (name == L"findpassword")
            m_addresses.passwordRecovery = entry.attribute(L"addr");
        else if (name == L"notes")
            m_addresses.notes = entry.attribute(L"addr");
    }
}

void CLoginDialog::LoginGame()
{
    const std::wstring account = gui::toWide(m_account->getText());
    const std::wstring password = gui::toWide(m_password->getText());
    if (account.empty() || password.empty())
        return ShowTip(kIncompleteLoginTip);
    // The typed values are passed along directly, so the connection doesn't depend on keepTyped
    // having run; only the server comes from the login manager.
    ui::connectToChosenServer(account, password);
    keepTyped();
}

// Needs an existing login manager, as connectToChosenServer does.
void CLoginDialog::keepTyped()
{
    GetLoginManager()->SetAccountInfo(gui::toWide(m_account->getText()));
    GetLoginManager()->SetPassword(gui::toWide(m_password->getText()));
}

void CLoginDialog::chooseServer()
{
    if (const auto login = GetLoginManager()) {
        // With an empty account box, the account and password that the login manager already holds
        // are left alone.
        if (!m_account->getText().empty())
            keepTyped();
        login->ToServerChoose(login->GetSelectArea(), login->GetSelectServer());
    }
    OnClose();
}

void CLoginDialog::toggleKeys()
{
    // Read before the focus changes and put back after it, so that the on-screen keys go on
    // inserting where the player was typing.
    const size_t caret = m_password->getCaretIndex();
    m_keysPanel->setVisible(!m_keysPanel->isVisible());
    m_password->activate();
    m_password->setCaretIndex(caret);
}

void CLoginDialog::UpdateAlpha(float seconds)
{
    if (m_fadeInSeconds >= kFadeInSeconds)
        return;
    m_fadeInSeconds += seconds;
    // Rises evenly: after 0.5 of the 2 seconds alpha is 0.25. The last step may overshoot, hence
    // the limit of 1.
    GetWindow()->setAlpha(std::min(m_fadeInSeconds / kFadeInSeconds, 1.0f));
}

void CLoginDialog::SetSelectServerInfo(const std::wstring& area, const std::wstring& server, const std::wstring& host,
                                       const std::wstring& port, int /*hostType*/)
{
    m_server = {area, server, host, port};
    ui::setPlainText(*m_serverName, server);
}

std::wstring CLoginDialog::FindPortBuyHost() const
{
    XMLIO::CFileReader file;
    file.OpenFile(L"/cfg/serverconfig.xml");
    for (const CINode area : file.GetRootNode().children()) {
        for (const CINode server : area.children()) {
            // The name alone isn't enough: the host must also equal one of the server's two
            // addresses. The first match in any area ends the search.
            if (server.findAttribute(L"servername") == m_server.server &&
                (server.findAttribute(L"ip") == m_server.host || server.findAttribute(L"ip2") == m_server.host))
                return std::to_wstring(middlePortOf(server));
        }
    }
    return {};
}

void CLoginDialog::DisplaySystemMsg(const SystemMsgInfo& message)
{
    m_notice->setVisible(message.shown);
    // Hiding leaves the old title and text in their windows; they are replaced when the next
    // notice is shown.
    if (!message.shown)
        return;
    ui::setPlainText(*m_noticeTitle, message.title);
    ui::setRichText(*m_noticeText, message.content);
}
