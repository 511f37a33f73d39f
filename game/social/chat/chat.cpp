/*
 * Passes lines to the chat manager from anywhere in the game; while there is no manager, they are
 * dropped.
 */
#include "game/social/chat/chat.h"

#include "game/social/chat/chat_manager.h"

void ChatTip(int id, ui::TextParameters parameters, int key)
{
    // The chat takes only the plain values, in their given order.
    std::vector<std::wstring> values;
    for (const ui::TextParameter& parameter : parameters)
        values.push_back(parameter.value);
    if (const auto chat = GetChatManager())
        chat->AddTipsMsg(id, key, values);
}

void ChatMessageLine(const std::wstring& text, bool isMarkup)
{
    if (const auto chat = GetChatManager())
        chat->AddMessageMsg(text, isMarkup);
}

void ChatNearby(const std::wstring& name, const std::wstring& markup)
{
    if (const auto chat = GetChatManager())
        chat->AddMsgToNine(name, markup);
}
