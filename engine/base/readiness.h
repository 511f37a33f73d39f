#pragma once

namespace Lorivane {

/// What became of a request for resources; a larger value is the worse news.
enum Readiness : int {
    RESOURCE_READY,
    RESOURCE_LOADING, ///< In the background; a listener hears how it ends.
    RESOURCE_UNAVAILABLE,
};

} // namespace Lorivane
