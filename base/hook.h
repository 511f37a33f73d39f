#pragma once

#include <concepts>
#include <functional>

namespace base {

template <class Signature>
class Hook;

/// A function that may be called while empty: it then answers false, 0 or nothing.
template <class Result, class... Arguments>
class Hook<Result(Arguments...)> {
public:
    template <std::invocable<Arguments...> Function>
    void operator=(Function function)
    {
        m_function = std::move(function);
    }

    Result operator()(Arguments... arguments) const { return m_function ? m_function(arguments...) : Result(); }

private:
    std::function<Result(Arguments...)> m_function;
};

} // namespace base
