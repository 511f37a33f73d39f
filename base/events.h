#pragma once

#include "base/life.h"
#include "base/listeners.h"

#include <array>
#include <concepts>
#include <cstring>
#include <functional>

// How managers announce changes. An event calls its native subscribers, then its script handlers, each in the order
// in which they came. It may be changed or destroyed while it fires. GL thread only.
namespace base {

/// How events reach script functions; a handler is a reference that the script host gave out.
class ScriptHandlers {
public:
    virtual void callHandler(int handler) = 0;
    virtual void callHandler(int handler, int value) = 0;
    virtual void releaseHandler(int handler) = 0;

protected:
    ~ScriptHandlers() = default;
};

/// Set while a script host runs; null when it ends, which also voids the handlers it gave out.
void setScriptHandlers(ScriptHandlers* handlers);

/// Owns one script handler and releases it with its last copy.
class ScriptHandler {
public:
    explicit ScriptHandler(int id);

    void operator()() const;
    /// Scripts get the low 32 bits.
    void operator()(long long value) const;
    bool operator==(int id) const;

private:
    struct Reference;
    std::shared_ptr<const Reference> m_reference;
};

template <class... Args>
class Subscriber {
public:
    /// Equal to another one of the same object and function. An object that has a Life needn't unsubscribe.
    template <class T, class Method>
    requires std::is_member_function_pointer_v<Method> Subscriber(T* object, Method method)
        : m_object(object), m_call([object, method](Args... args) { (object->*method)(args...); })
    {
        static_assert(sizeof method == sizeof m_method);
        std::memcpy(m_method.data(), &method, sizeof method);
        if constexpr (std::derived_from<T, Life>)
            m_owner = object->token();
    }

    /// Equal to no other; it ends with its owner.
    Subscriber(const Life& owner, std::function<void(Args...)> call) : m_owner(owner.token()), m_call(std::move(call))
    {
    }

    bool alive() const { return m_owner.alive(); }

    void operator()(Args... args) const
    {
        if (alive())
            m_call(args...);
    }

    friend const std::type_info& classOf(const Subscriber& subscriber) { return subscriber.m_call.target_type(); }

    // A new object may stand at a dead one's address.
    bool operator==(const Subscriber& other) const
    {
        return m_object && m_object == other.m_object && m_method == other.m_method && alive() == other.alive();
    }

private:
    const void* m_object = nullptr;
    std::array<void*, 2> m_method{};
    LifeToken m_owner;
    std::function<void(Args...)> m_call;
};

template <class... Args>
class Event {
public:
    /// Takes over the reference `handler` and answers it.
    int InsertScriptFunctor(int handler)
    {
        m_scripts.add(ScriptHandler(handler));
        return handler;
    }

    void RemoveScriptFunctor(int handler) { m_scripts.remove(handler); }

    /// Calls `call` for as long as `owner` lives.
    void subscribe(const Life& owner, std::function<void(Args...)> call) { add({owner, std::move(call)}); }

    void operator-=(const Subscriber<Args...>& subscriber) { m_subscribers.remove(subscriber); }

protected:
    bool has(const Subscriber<Args...>& subscriber) const { return m_subscribers.contains(subscriber); }

    void add(Subscriber<Args...> subscriber)
    {
        m_subscribers.removeIf([](const auto& earlier) { return !earlier.alive(); });
        m_subscribers.add(std::move(subscriber));
    }

    void fire(Args... args)
    {
        const LifeToken event = m_life.token();
        m_subscribers.forEach([&](const auto& subscriber) { subscriber(args...); });
        if (event.alive())
            m_scripts.forEach([&](const ScriptHandler& handler) { handler(args...); });
    }

private:
    Listeners<Subscriber<Args...>> m_subscribers;
    Listeners<ScriptHandler> m_scripts;
    Life m_life;
};

} // namespace base

using EventObject = base::Subscriber<>;

template <class Value>
using delegate = base::Subscriber<Value>;

class CBroadcastEvent : public base::Event<> {
public:
    template <class T, class Method>
    static EventObject EventBind(T* object, Method method)
    {
        return {object, method};
    }

    /// Nothing changes when an equal subscriber is there.
    void operator+=(EventObject subscriber)
    {
        if (!has(subscriber))
            add(std::move(subscriber));
    }

    void Bingo() { fire(); }
};

/// An event with one integer argument.
template <std::integral Value>
class CEvent : public base::Event<Value> {
public:
    /// Subscribing twice is called twice.
    void operator+=(delegate<Value> subscriber) { this->add(std::move(subscriber)); }

    void operator()(Value value) { this->fire(value); }
};
