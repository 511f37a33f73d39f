#pragma once

#include <cstdint>
#include <type_traits>

namespace aio {
class Protocol;
}

namespace app {

/// A request that spends something, and whose answer takes away what an eager hand would spend again. It isn't repeated
/// until then, nor for ever: a refusal may come as a mere tip, or not at all. Any tip ends the wait only where a second
/// request does no harm, for it may have been about something else.
///
///     void Dig() { m_order.send(request); }           // by the button
///     void ShowFind(…) { m_order.answered(); … }      // by the answer's handler
class Awaited {
public:
    Awaited() = default;
    enum Repeat { isHarmless };
    explicit Awaited(Repeat) : m_isHarmless(true) {}

    /// False, and nothing is sent, while the last one waits.
    bool send(const aio::Protocol& request);
    /// The same for a request that has only this one field.
    template <class Request, class Field>
    bool sendWith(Field Request::*field, std::type_identity_t<Field> value)
    {
        Request request;
        request.*field = value;
        return send(request);
    }
    bool isWaiting() const;
    void answered() { m_waitsUntil = 0; }

    /// The server has a word for the player.
    static void takeWordForAnswer() { ++m_words; }

private:
    static inline unsigned m_words = 0;

    bool m_isHarmless = false;
    int64_t m_waitsUntil = 0;
    unsigned m_wordsBefore = 0;
};

} // namespace app
