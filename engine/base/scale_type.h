#pragma once

#include <cstdint>

namespace Lorivane {

/// What of an effect follows the world's zoom.
enum QZEFFECT_SCALE_TYPE : int32_t { QZEST_NOSCALE, QZEST_ONLY_SCALE_POS, QZEST_ALLSCALE };

} // namespace Lorivane
