#pragma once

#include "base/singleton.h"

#include <cstdint>
#include <string>

/// Turns the server's messages that want to be confirmed into boxes.
class CConfirmMessage : public CSingleton<CConfirmMessage> {
public:
    void AddMessageByMsgID(int messageId, const std::wstring& text, int64_t id);
    /// The id that came with the last message.
    int64_t GetID() const { return m_id; }

private:
    void HandleConfirmGoToMap();

    int64_t m_id = 0;
};
