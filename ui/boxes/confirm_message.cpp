/*
 * Answers a server message with a box: one particular id asks a timed yes or no, and other
 * positive ids with a text get a plain OK box.
 */
#include "ui/boxes/confirm_message.h"

#include "app/session/send.h"
#include "protocol/move.h"
#include "ui/boxes/ask.h"
#include "ui/boxes/message_manager.h"
#include "ui/tips/tips.h"

namespace {

constexpr int kDangerousMapMessage = 141678;
constexpr int kDangerousMapTitle = 800;
constexpr int kDangerousMapLifeMs = 10000;

} // namespace

void CConfirmMessage::AddMessageByMsgID(int messageId, const std::wstring& text, int64_t id)
{
    // Kept for each message, even one that opens no box.
    m_id = id;
    if (messageId == kDangerousMapMessage) {
        // The request below leaves both ids at 0, so this finds an earlier one that is still open,
        // and the repeat is dropped.
        if (!GetMessageManager()->IsHaveSameMessageBox(eMessageGoIntoMap, 0, 0))
            AskInTime(this, {eMessageGoIntoMap, StringText(kDangerousMapTitle), text, kDangerousMapLifeMs},
                      &CConfirmMessage::HandleConfirmGoToMap, [] {});
    } else if (messageId > 0 && !text.empty()) {
        Tell(text);
    }
}

void CConfirmMessage::HandleConfirmGoToMap()
{
    Send(kestal::gsp::move::CEnterDangerConfirm{});
    GetMessageManager()->CloseMessageBoxByType(eMessageGoIntoMap, false);
}
