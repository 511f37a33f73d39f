#pragma once

#include "base/type_name.h"

#include <functional>
#include <type_traits>

// What one feature throws costs that feature its turn, and nothing else: whoever calls many in turn gives each its turn
// with `survive`. What is called so needs no guard of its own.
namespace base {

/// For a handler of `catch (...)`: all that becomes of an exception. It is logged under its culprit's name, unless
/// something was only missing (see `Maybe`). Any thread.
void reportFailure(const std::string& culprit);

/// Who writes failures down, in place of the system's log; `text` names the culprit and the reason.
using FailureLog = void (*)(const std::exception& failure, const std::string& text);
void setFailureLog(FailureLog log);

/// The class that is at fault when this fails.
template <class T>
const std::type_info& classOf(const T&)
{
    return typeid(T);
}
template <class T>
const std::type_info& classOf(T* object)
{
    return typeid(*object);
}
template <class Signature>
const std::type_info& classOf(const std::function<Signature>& function)
{
    return function.target_type();
}

/// Gives `turn` its turn. Answers what it does, or an empty value when it threw; where it answers nothing, whether it
/// came to its end. The culprit is a class, or anything else with a `nameOf`, which is asked only after a failure.
template <class Turn, class Culprit>
auto survive(Turn&& turn, const Culprit& culprit)
{
    using Answer = decltype(turn());
    constexpr bool answers = !std::is_void_v<Answer>;
    try {
        if constexpr (answers)
            return turn();
        else
            return turn(), true;
    } catch (...) {
        reportFailure(std::string(nameOf(culprit)));
    }
    return std::conditional_t<answers, Answer, bool>();
}

template <class Turn>
auto survive(Turn&& turn)
{
    return survive(turn, classOf(turn));
}

/// For steps that come in this order, of which none needs the success of those before.
void inTurn(std::initializer_list<std::function<void()>> steps);

} // namespace base
