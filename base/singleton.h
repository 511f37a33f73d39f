#pragma once

#include "base/life.h"
#include "base/maybe.h"

/// Base of the game's managers: at most one T at a time, made and deleted on purpose. GL thread only.
template <class T>
class CSingleton : public base::Life {
public:
    /// Null while there is none. Already set while T's constructor runs.
    static inline T* m_pInstance = nullptr;

    static base::Maybe<T> GetInstance() { return m_pInstance; }

    /// Makes the instance unless it exists.
    static T* NewInstance() { return m_pInstance ? m_pInstance : new T; }

    static void RemoveInstance() { delete static_cast<CSingleton*>(m_pInstance); }

    CSingleton(const CSingleton&) = delete;
    CSingleton& operator=(const CSingleton&) = delete;
    /// What a manager throws in its end costs only that.
    virtual ~CSingleton() noexcept(false) { m_pInstance = nullptr; }

protected:
    // The cast only works out an address; the sanitizer would object that the T isn't constructed yet.
    __attribute__((no_sanitize("vptr"))) CSingleton() { m_pInstance = static_cast<T*>(this); }
};
