/*
 * Decides whether a line may go out now, and sends it. Ordinary lines pass through SendLine, where
 * CanSpeak keeps the wait per channel; trumpet lines first need the item in the bag and a
 * confirmed question, and then take the same way. RunGMCommand carries out a few commands locally
 * and sends the others to the server. The results of SendLine and RunGMCommand tell the input
 * window whether to clear its line.
 */
#include "app/script/calls.h"
#include "app/session/send.h"
#include "base/clock.h"
#include "base/numbers.h"
#include "config/item.h"
#include "game/npc/shop/quick_buy.h"
#include "game/role/items/item_type.h"
#include "game/role/role.h"
#include "game/scene/game_scene.h"
#include "game/scene/scene.h"
#include "game/social/chat/chat_manager.h"
#include "game/social/chat/windows/chat_window.h"
#include "gui/text/strings.h"
#include "platform/app.h"
#include "protocol/gm.h"
#include "protocol/msg.h"
#include "ui/boxes/ask.h"
#include "ui/tips/tips.h"

using namespace kestal::gsp;

namespace {

constexpr int kTooFastTip = 140497, kNoTrumpetTip = 140712, kLacksItemTip = 146497, kReallyTrumpetText = 1521;

} // namespace

int CChatManager::GetChanelSpeakNeedTime(int channel)
{
    constexpr int kCrowd = 10, kWaitPerCrowd = 500;
    // Only whole tens count: 37 characters in the scene make 3 crowds and add 1500 ms.
    const int crowds = channel == talk::kNearby ? GetScene()->GetSceneCharNum() / kCrowd : 0;
    return std::max(talk::traitsOf(channel).waitMs, 0) + crowds * kWaitPerCrowd;
}

// Not a mere query: for a channel with a wait, a yes stores the present second as the time of the
// last line, so ask only when about to send. A refusal leaves the stored time alone.
bool CChatManager::CanSpeak(int channel)
{
    if (talk::traitsOf(channel).waitMs == talk::ChannelTraits::kNone)
        return true;
    const int64_t now = base::nowMs() / 1000;
    const auto last = m_lastSendSeconds.find(channel);
    // Compared in whole seconds: a wait of 2500 ms counts as 2. A channel not yet used has no
    // entry and passes.
    if (last != m_lastSendSeconds.end() && now - last->second < GetChanelSpeakNeedTime(channel) / 1000) {
        AddTipsMsg(kTooFastTip);
        return false;
    }
    m_lastSendSeconds[channel] = now;
    return true;
}

bool CChatManager::SendLine(int channel, Text markup, Text plainText)
{
    if (!CanSpeak(channel))
        return false;
    Send(msg::CSendChatMsg(channel, markup, plainText, {}));
    return true;
}

bool CChatManager::CheckTrumpet()
{
    if (bagItemCount(kTrumpetItem) > 0)
        return true;
    ShowTip(kNoTrumpetTip);
    CGreenChannel::Offer(kTrumpetItem);
    return false;
}

void CChatManager::RequestSendToTurpetChanel(Text markup, Text plainText)
{
    // Both texts are kept because the answer to the question comes later, after this call has
    // returned.
    m_trumpetMarkup = markup;
    m_trumpetPlainText = plainText;
    if (bagItemCount(kTrumpetItem) > 0) {
        Ask(this, eConfirmSendTrumpet, StringText(kReallyTrumpetText), &CChatManager::SendTurpetMsg);
    } else {
        ShowTip(kLacksItemTip, {item::GetCItemAttrTableInstance().getRecorder(kTrumpetItem).name});
        CGreenChannel::Offer(kTrumpetItem);
    }
}

void CChatManager::SendTurpetMsg()
{
    // The line may have been corrected behind the question, or given way to one for another channel.
    CChatOutputDialog* window = CChatOutputDialog::GetSingleton();
    if (window && window->GetInputChannel() == talk::kTrumpet)
        window->SendTrumpetLine();
    else
        SendLine(talk::kTrumpet, m_trumpetMarkup, m_trumpetPlainText);
}

// True lets the caller put the line into the history and clear the input; false leaves both alone.
bool CChatManager::RunGMCommand(Text command)
{
    if (command.starts_with(L"//rs")) {
        CallScriptFunction("MReloadUtil.Reload");
        if (CChatOutputDialog* window = CChatOutputDialog::GetSingleton())
            window->SetVisible(false);
        return false;
    }
    if (const std::wstring_view setRate = L"//xz"; command.starts_with(setRate)) {
        constexpr int kLowestRate = 11, kHighestRate = 69;
        // For example, //xz30 sets an interval of 1/30. A missing or unreadable number becomes 0,
        // which lies outside 11 to 69 and changes nothing.
        if (const int rate = _wtoi(command.substr(setRate.size())); rate >= kLowestRate && rate <= kHighestRate)
            plat::app().set_interval(1.0 / rate);
        return false;
    }
    // This one must match whole, unlike the two prefixes above.
    if (command == L"//showfps")
        plat::app().show_stats(!plat::app().stats_shown());
    else
        sendWith(&gm::CSendCommand::command, command);
    return true;
}

void CChatManager::AddToChatHistory(Text markup)
{
    // Without a chat window there is no history to add to, and the line is dropped.
    if (CChatOutputDialog* window = CChatOutputDialog::GetSingleton())
        window->AddChatHistory(gui::fromWide(markup));
}
