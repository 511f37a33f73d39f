/*
 * Shows a numbered text of the message table in the place that its row's type asks for. AddTipsMsg
 * looks the row up, fills its pattern with the parameters and hands the result to a tip, a window,
 * a board or a chat channel. Rows about gained items go through AddItemsTip instead, because their
 * parameters are pairs and not one list for one pattern.
 */
#include "base/numbers.h"
#include "config/item.h"
#include "config/message.h"
#include "game/npc/talk/npc_tips_dialog.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/chat_text.h"
#include "ui/boxes/confirm_message.h"
#include "ui/framework/ui_manager.h"
#include "ui/tips/markup.h"
#include "ui/tips/tips.h"

#include <algorithm>

using namespace kestal::gsp;

namespace {

/// Where a row of the message tips is shown, if not in a players' channel.
enum DisplayType {
    // The numbers are those of the table's type column, so they can't be renumbered here alone.
    // Types that stand for a channel are in kChannelDisplays.
    kAsTip = 1,
    kInNpcWindow = 2,
    kAsMessageLine = 3,
    kOnBoardAndInChat = 4,
    kAsQuestion = 5,
    kAsSystemLine = 15,
    kOnBoard = 17,
    kAsItemGain = 18,
};

struct ChannelDisplay {
    int type;
    talk::Channel channel;
};

constexpr ChannelDisplay kChannelDisplays[] = {{6, talk::kFamily}, {7, talk::kFaction}, {8, talk::kNearby},
                                               {13, talk::kTeam},  {14, talk::kSchool}, {20, talk::kCamp}};

bool showsWhileLoading(int id)
{
    return id >= 141164 && id <= 141166;
}

} // namespace

bool CChatManager::isForPlayerAlone(int id)
{
    const int type = message::GetCMessageTipTableInstance().getRecorder(id).type;
    return type == kAsTip || type == kInNpcWindow || type == kAsMessageLine;
}

void CChatManager::AddTipsMsg(int id, int key, const std::vector<std::wstring>& parameters)
{
    const auto& row = message::GetCMessageTipTableInstance().getRecorder(id);
    // With notices switched off, plain tips still come through and all other types are dropped.
    if (row.id == XMLCONFIG::kNoId || (!m_showsNotices && row.type != kAsTip))
        return;
    // Branches off before FillText, as the pattern is filled there once for each pair.
    if (row.type == kAsItemGain)
        return AddItemsTip(row.msg, parameters);
    const std::wstring text = FillText(row.msg, parameters);
    if (text.empty())
        return;

    switch (row.type) {
    case kAsTip: return ShowMessage(text);
    case kInNpcWindow: return CNpcTipsDialog::GetSingletonDialogAndShowIt()->AddTipsMessage(0, text, key, id, true);
    case kAsMessageLine: return AddMessageMsg(text, ui::isRichText(text));
    case kOnBoardAndInChat: return GetGameUIManager()->AddSystemBoard(text, true, false);
    case kAsQuestion: return CConfirmMessage::NewInstance()->AddMessageByMsgID(id, text, key);
    case kAsSystemLine: return AddSystemMsg(text, ui::isRichText(text));
    case kOnBoard: return GetGameUIManager()->AddSystemBoard(text, false, showsWhileLoading(id));
    }
    // Reached only by types without a case above: 13, for one, goes to the team channel. A type
    // that isn't in the table either shows nothing.
    const auto display = std::ranges::find(kChannelDisplays, row.type, &ChannelDisplay::type);
    if (display != std::end(kChannelDisplays))
        addToChannel({display->channel, 0, 0, 0, {}, ui::markupOf(text), true, 0, 0, {}});
}

void CChatManager::AddItemsTip(Text pattern, const std::vector<std::wstring>& parameters)
{
    // An odd number can't be split into pairs of count and item id, so nothing is shown.
    if (parameters.size() % 2 != 0)
        return;
    for (size_t pair = 0; pair < parameters.size(); pair += 2) {
        // For the parameters 3, 1001, 2, 1002 the first round reads 3 of item 1001, the second 2
        // of item 1002.
        const std::wstring& count = parameters[pair];
        const auto& row = item::GetCItemAttrTableInstance().getRecorder(_wtoi(parameters[pair + 1]));
        if (row.id == XMLCONFIG::kNoId)
            return;
        // Two parameters mean a single pair: the effect is kept for one kind of item and left out
        // for a batch.
        if (parameters.size() == 2)
            GetGameUIManager()->AddNewItemAndSkillEffect(row.id, _wtoi(count), row.icon, row.name, 0);
        const std::wstring text = FillText(pattern, {count, row.name, {L"units", row.units}});
        AddMessageMsg(ui::markupOf(text, talk::kWhiteText), true);
        ShowMessage(text, TipEcho::none);
    }
}
