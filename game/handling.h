#pragma once

#include "net/protocol/handlers.h"

namespace game {

/// `handle(manager, message)` for each such message that comes while the manager, or the single dialog, exists.
template <class Message, class Manager>
void onMessageFor(void (*handle)(Manager&, const Message&))
{
    ProtocolHandlers::instance().on<Message>([handle](const Message& message) {
        Manager* manager;
        if constexpr (requires { Manager::GetInstance(); })
            manager = Manager::GetInstance();
        else
            manager = Manager::GetSingleton();
        if (manager)
            handle(*manager, message);
    });
}

/// The same for each of several lambdas.
template <class... Handlers>
void onMessages(Handlers... handlers)
{
    (onMessageFor(+handlers), ...);
}

} // namespace game
