#pragma once

#include "base/life.h"

namespace base {

/// A pointer to an object with a `Life` that somebody else owns: null once that life has ended. GL thread only.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) : m_object(object), m_life(object ? object->token() : LifeToken()) {}

    T* get() const { return m_life.alive() ? m_object : nullptr; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    T* m_object = nullptr;
    LifeToken m_life;
};

} // namespace base
