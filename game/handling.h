#pragma once

#include "net/protocol/handlers.h"

namespace game {

/// `handle(manager, message)` for each such message that comes while the manager, or the single dialog, exists.
template <class Message, class Manager>
void onMessageFor(void (*handle)(Manager&, const Message&))
{
    using Absent = ProtocolHandlers::Absent;
    ProtocolHandlers::instance().on<Message>([handle](const Message& message) -> Absent {
        if constexpr (requires { Manager::GetInstance(); })
            handle(*Manager::GetInstance(), message);
        else if (Manager* dialog = Manager::GetSingleton())
            handle(*dialog, message);
        else
            return &typeid(Manager);
        return nullptr;
    });
}

/// The same for each of several lambdas.
template <class... Handlers>
void onMessages(Handlers... handlers)
{
    (onMessageFor(+handlers), ...);
}

} // namespace game
