#pragma once

#include "net/protocol/protocol.h"

#include <functional>
#include <unordered_map>

/// What the game does with each received message; a type without a handler is ignored.
/// For the thread that processes messages only.
class ProtocolHandlers {
public:
    /// The table that aio::Protocol::Process looks in.
    static ProtocolHandlers& instance();

    /// Sets the one handler of the message `T`. It takes a `const T&`, or a `T&` to move fields out.
    /// Throws a `std::logic_error` when `T` has a handler already.
    template <class T, std::invocable<T&> F>
    void on(F handler)
    {
        set(T::PROTOCOL_TYPE, typeid(T),
            [handler = std::move(handler)](aio::Protocol& message) mutable { handler(static_cast<T&>(message)); });
    }

    bool handles(uint32_t type) const { return m_handlers.contains(type); }
    void remove(uint32_t type) { m_handlers.erase(type); }
    void clear() { m_handlers.clear(); }

    /// False when the type has no handler. A handler may change the table, its own entry too.
    bool handle(aio::Protocol& message) const;

private:
    using Handler = std::function<void(aio::Protocol&)>;

    void set(uint32_t type, const std::type_info& name, Handler handler);

    std::unordered_map<uint32_t, std::shared_ptr<Handler>> m_handlers;
};
