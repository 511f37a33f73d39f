#pragma once

#include <cstdint>

namespace Lorivane {

/// How strong the device is. Animations and particle systems that ask for more are not drawn.
enum QZCOMPUTERCONFIGTYPE : int32_t { QZCOMPUTERCONFIG_L, QZCOMPUTERCONFIG_M, QZCOMPUTERCONFIG_H };

} // namespace Lorivane
