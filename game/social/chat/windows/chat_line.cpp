/*
 * Builds one chat line in a rich edit box: first the head, parsed as mark-up, then the extra text
 * if the line went to all servers, the sender's name as a link, and the text itself.
 */
#include "game/social/chat/windows/chat_line.h"

#include "config/title.h"
#include "gui/text/strings.h"
#include "ui/kit/rich_text.h"

namespace {

std::wstring iconMarkup(const std::wstring& name)
{
    return L"<BI s=\"MainControl\" i=\"" + name + L"\"></BI>";
}

} // namespace

gui::String GetMsgTitleByType(int channel, int titleId, int camp)
{
    std::wstring head = iconMarkup(talk::traitsOf(channel).icon);
    if (camp == talk::kRedCamp || camp == talk::kBlueCamp)
        head += iconMarkup(camp == talk::kRedCamp ? L"campred" : L"campblue");
    if (titleId > 0) {
        if (const auto& title = kestal::gsp::title::GetCTitleConfigTableInstance().getRecorder(titleId); title.chatsee)
            head += title.imageui;
    }
    return gui::fromWide(head);
}

gui::RichEditboxNameLinkComponent* talk::appendLine(gui::RichEditbox& box, const ChatRecord& line)
{
    box.AppendParseText(GetMsgTitleByType(line.channel, line.titleId, line.camp));
    if (line.channel == kAllServers)
        ui::appendAnyText(box, line.extra, false);
    auto* name = line.name.empty() ? nullptr : box.AppendNameLink(line.roleId, gui::fromWide(line.name));
    // A line without a name has no link and so doesn't count as a player's, even if its role id is
    // above 0.
    const bool isFromPlayer = name && (line.hasSender || line.roleId > 0);
    ui::appendAnyText(box, line.text, isFromPlayer);
    return name;
}
