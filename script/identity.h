#pragma once

#include "base/life.h"

#include <concepts>
#include <type_traits>
#include <typeinfo>

namespace script {

/// What scripts know of a native object besides its address.
struct Identity {
    base::LifeToken life;
    /// Its real class, against which casts are checked. Null when nobody knows.
    const std::type_info& (*typeOf)(const void* object) = nullptr;
};

/// Something that may die before the scripts do, and tells when it has: whatever derives from `base::Life`.
template <class T>
concept Mortal = requires(const T& object)
{
    {
        object.token()
        } -> std::same_as<base::LifeToken>;
};

template <class T>
Identity identityOf(const T* object)
{
    Identity identity;
    if constexpr (!std::is_void_v<T>)
        identity.typeOf = [](const void* address) -> auto&
        {
            return typeid(*static_cast<const T*>(address));
        };
    if constexpr (Mortal<T>)
        identity.life = object ? object->token() : base::LifeToken();
    return identity;
}

} // namespace script
