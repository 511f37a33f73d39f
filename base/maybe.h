#pragma once

#include <stdexcept>
#include <typeinfo>
#include <utility>

namespace base {

/// Thrown by a `Maybe` that holds nothing.
class Missing : public std::runtime_error {
public:
    explicit Missing(const std::type_info& type);

    /// For whoever ends the work that needed it; that is no error, so this is a debug print.
    void log() const;
};

/// An object that isn't always there, such as a manager of the world. It tells whether it is, and whoever goes on to
/// one that isn't ends there: reactions, answers and message handlers in silence, scripts with an error.
template <class T>
class Maybe {
public:
    Maybe(T* object) : m_object(object) {}

    explicit operator bool() const { return m_object != nullptr; }
    T& operator*() const { return m_object ? *m_object : throw Missing(typeid(T)); }
    T* operator->() const { return &**this; }

    /// Null when it isn't there.
    T* get() const { return m_object; }
    explicit operator T*() const { return m_object; }

private:
    T* m_object;
};

} // namespace base
