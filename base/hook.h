#pragma once

#include <concepts>
#include <functional>
#include <source_location>

namespace base {

/// Throws a `std::logic_error` that names both places.
[[noreturn]] void failAsFilledTwice(std::source_location first, std::source_location second);

template <class Signature>
class Hook;

/// A function that may be called while empty: it then answers false, 0 or nothing.
template <class Result, class... Arguments>
class Hook<Result(Arguments...)> {
public:
    struct Filling {
        template <std::invocable<Arguments...> Function>
        Filling(Function function, std::source_location place = std::source_location::current())
            : function(std::move(function)), place(place)
        {
        }

        std::function<Result(Arguments...)> function;
        std::source_location place;
    };

    /// A hook has one owner: filling it a second time throws.
    void operator=(Filling filling)
    {
        if (m_function)
            failAsFilledTwice(m_place, filling.place);
        replace(std::move(filling));
    }

    void replace(Filling filling)
    {
        m_function = std::move(filling.function);
        m_place = filling.place;
    }

    bool isFilled() const { return static_cast<bool>(m_function); }
    Result operator()(Arguments... arguments) const { return m_function ? m_function(arguments...) : Result(); }

private:
    std::function<Result(Arguments...)> m_function;
    std::source_location m_place;
};

} // namespace base
