#pragma once

#include "app/session/send.h"

#include <atomic>
#include <cstdint>
#include <functional>
#include <optional>

namespace app {

/// A request that spends something, and whose answer takes away what an eager hand would spend again. It isn't repeated
/// until then, nor for ever: a refusal may come as a mere tip, or not at all. Any tip ends the wait only where a second
/// request does little harm, for it may have been about something else.
///
///     void Dig() { m_order.send(request); }           // by the button
///     void ShowFind(…) { m_order.answered(); … }      // by the answer's handler
class Awaited {
public:
    Awaited() = default;
    enum Ending { endsWithAnyTip };
    explicit Awaited(Ending) : m_endsWithAnyTip(true) {}

    /// False, and nothing is sent, while the last one waits.
    bool send(const aio::Protocol& request);
    /// The same for a request that has only this one field.
    template <class Request, class Field>
    bool sendWith(Field Request::*field, std::type_identity_t<Field> value)
    {
        return send(requestWith(field, std::move(value)));
    }
    /// The same for what `sender` sends. If it sends nothing, nothing is awaited: a script may ask the player first.
    bool sendBy(const std::function<void()>& sender);
    bool isWaiting() const;
    void answered() { m_sentAt.reset(); }

    /// The client has `sent` a request, or hasn't; answers which. Any thread.
    static bool takeRequest(bool sent);
    /// The server has a word for the player.
    static void takeWordForAnswer() { ++m_words; }
    /// It echoes a keep-alive, and so has got all that was sent before that one.
    static void takeEcho(int32_t keepAlive);

private:
    static inline std::atomic<unsigned> m_requests = 0;
    static inline unsigned m_words = 0;
    /// The server has got all that was sent before that time. Until the first echo this is taken for granted.
    static inline int64_t m_gotUntil = INT64_MAX;

    bool m_endsWithAnyTip = false;
    std::optional<int64_t> m_sentAt; ///< by base::nowMs; none when nothing is awaited
    unsigned m_wordsBefore = 0;
};

} // namespace app
