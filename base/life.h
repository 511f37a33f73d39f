#pragma once

#include "base/survive.h"

#include <memory>

namespace base {

/// Tells whether an object is still there. A default token belongs to nobody and is always alive.
class LifeToken {
public:
    LifeToken() = default;
    bool alive() const { return !m_alive || *m_alive; }
    bool mayEnd() const { return m_alive != nullptr; }

private:
    friend class Life;
    explicit LifeToken(std::shared_ptr<const bool> alive) : m_alive(std::move(alive)) {}

    std::shared_ptr<const bool> m_alive;
};

/// Base or member of whatever can be called back. Every callback holds its owner's token and checks it first, so
/// nobody has to unsubscribe and a call that comes late is silent. GL thread only.
class Life {
public:
    Life() = default;
    Life(const Life&) {} // a copy is another object, with its own life
    Life& operator=(const Life&) { return *this; }
    ~Life() { endLife(); }

    LifeToken token() const
    {
        if (!m_alive)
            m_alive = std::make_shared<bool>(true);
        return LifeToken(m_alive);
    }

    /// Ends all tokens given out so far; later ones are alive again.
    void endLife()
    {
        if (m_alive)
            *m_alive = false;
        m_alive.reset();
    }

private:
    mutable std::shared_ptr<bool> m_alive;
};

/// Wraps `callback` so that it does nothing, and answers its result type's default, once `owner` is gone. It ends in
/// the same way where it throws.
template <class Callback>
auto whileAlive(const Life& owner, Callback callback)
{
    return [token = owner.token(), callback = std::move(callback)]<class... Args>(Args&&... args) {
        using Result = decltype(callback(std::forward<Args>(args)...));
        const auto call = [&] { return callback(std::forward<Args>(args)...); };
        return token.alive() ? static_cast<Result>(survive(call, typeid(Callback))) : Result();
    };
}

} // namespace base
