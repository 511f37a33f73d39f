#pragma once

#include "base/maybe.h"
#include "net/protocol/protocol.h"

#include <functional>
#include <unordered_map>

// Debug prints say what has become of each received message.
void tellFate(const aio::Protocol& message, const char* fate);
/// It was dropped, for want of a manager or dialog.
void tellFate(const aio::Protocol& message, const base::Missing& missing);

/// What the game does with each received message; a type without a handler is ignored.
/// For the thread that processes messages only.
class ProtocolHandlers {
public:
    /// The table that aio::Protocol::Process looks in.
    static ProtocolHandlers& instance();

    /// What a handler may answer when it drops its message: the class of the dialog that isn't open.
    using Absent = const std::type_info*;
    /// In its place: the message has yet to have its effect.
    static inline const Absent kPutOff = &typeid(void);

    /// Sets the one handler of the message `T`. It takes a `const T&`, or a `T&` to move fields out.
    /// Throws a `std::logic_error` when `T` has a handler already.
    template <class T, std::invocable<T&> F>
    void on(F handler)
    {
        set(T::PROTOCOL_TYPE, typeid(T), [handler = std::move(handler)](aio::Protocol& message) mutable -> Absent {
            if constexpr (std::is_same_v<std::invoke_result_t<F&, T&>, Absent>)
                return handler(static_cast<T&>(message));
            else
                return handler(static_cast<T&>(message)), nullptr;
        });
    }

    bool handles(uint32_t type) const { return m_handlers.contains(type); }
    void remove(uint32_t type) { m_handlers.erase(type); }
    void clear() { m_handlers.clear(); }

    /// False when the type has no handler. A handler may change the table, its own entry too.
    bool handle(aio::Protocol& message) const;

private:
    using Handler = std::function<Absent(aio::Protocol&)>;

    void set(uint32_t type, const std::type_info& name, Handler handler);

    std::unordered_map<uint32_t, std::shared_ptr<Handler>> m_handlers;
};
