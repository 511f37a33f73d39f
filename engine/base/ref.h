#pragma once

#include <memory>

namespace Lorivane {

/// The engine's counted handles. `weak.lock()` makes a hard handle, empty when the object is gone; a cache
/// knows by `use_count() == 1` that nobody else holds an object.
template <class T>
using XHardRef = std::shared_ptr<T>;

template <class T>
using XWeakRef = std::weak_ptr<T>;

} // namespace Lorivane
