/*
 * Numbers the window states from 0, so that `QZWS_COUNT` can size arrays indexed by state.
 */
#pragma once

#include <cstdint>

namespace Lorivane {

enum QZWINDOW_STATE : int32_t { QZWS_ACTIVE, QZWS_INACTIVE, QZWS_MINIMIZED, QZWS_COUNT };

} // namespace Lorivane
