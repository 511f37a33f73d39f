#pragma once

namespace Lorivane {

/// What became of a request for resources; a larger value is the worse news.
enum class Readiness {
    Ready,
    Loading, ///< In the background; a listener hears how it ends.
    Unavailable,
};

} // namespace Lorivane
