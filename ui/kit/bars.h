#pragma once

#include "gui/library.h"

#include <cstdint>

namespace ui {

/// From 0 to 1; 0 without a positive maximum.
float ratio(int64_t value, int64_t maximum);

/// Fills the bar and writes "value/maximum" on it. Nothing is redrawn unless that changes it.
void setBar(CEGUI::ProgressBar& bar, int64_t value, int64_t maximum);

} // namespace ui
