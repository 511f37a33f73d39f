/*
 * Turns a value and its maximum into a bar: 30 of 120 fills a quarter, while 150 of 120 fills it
 * whole but still reads "150/120".
 */
#include "ui/kit/bars.h"

#include "ui/framework/windows.h"

#include <algorithm>

namespace ui {

float ratio(int64_t value, int64_t maximum)
{
    return maximum > 0 ? static_cast<float>(std::clamp(static_cast<double>(value) / maximum, 0.0, 1.0)) : 0;
}

void setBar(CEGUI::ProgressBar& bar, int64_t value, int64_t maximum)
{
    bar.setProgress(ratio(value, maximum));
    setText(bar, std::to_string(value) + "/" + std::to_string(maximum));
}

} // namespace ui
