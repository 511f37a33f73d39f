#pragma once

#include "game/battle/battle.h"
#include "net/protocol/handlers.h"

namespace game {

/// Calls `handle(manager, message)` while the manager, or the single dialog, exists.
template <class Message, class Manager>
ProtocolHandlers::Absent handOver(void (*handle)(Manager&, const Message&), const Message& message)
{
    if constexpr (requires { Manager::GetInstance(); })
        handle(*Manager::GetInstance(), message);
    else if (Manager* dialog = Manager::GetSingleton())
        handle(*dialog, message);
    else
        return &typeid(Manager);
    return nullptr;
}

/// For a handler: does the work now, or when the battle that runs is over, and answers which.
inline ProtocolHandlers::Absent inPeace(std::function<void()> work)
{
    const bool isPutOff = isBattleRunning();
    outsideBattle(std::move(work));
    return isPutOff ? ProtocolHandlers::kPutOff : nullptr;
}

template <class Message, class Manager>
void onMessageFor(void (*handle)(Manager&, const Message&))
{
    ProtocolHandlers::instance().on<Message>([handle](const Message& message) { return handOver(handle, message); });
}

template <class Message, class Manager>
void onMessageInPeaceFor(void (*handle)(Manager&, const Message&))
{
    ProtocolHandlers::instance().on<Message>(
        [handle](const Message& message) { return inPeace([=] { handOver(handle, message); }); });
}

/// Each of several lambdas gets the messages of its type.
template <class... Handlers>
void onMessages(Handlers... handlers)
{
    (onMessageFor(+handlers), ...);
}

/// The same for what opens a dialog: it waits for the end of a battle that has begun meanwhile.
template <class... Handlers>
void onMessagesInPeace(Handlers... handlers)
{
    (onMessageInPeaceFor(+handlers), ...);
}

} // namespace game
