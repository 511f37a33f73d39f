#pragma once

namespace Lorivane {

struct WorldLogicCoord {
    /// World pixels to one logic unit along x; along y they are the same. Set it through the engine's settings.
    static inline constinit float N = 1.5f;
};

} // namespace Lorivane
