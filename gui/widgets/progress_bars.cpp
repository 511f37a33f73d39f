/*
 * Draws a bar with one value and a bar with two, each by showing a part of imagery that is laid
 * out over the full track. Values are limited by within, turned into a rectangle by across or
 * upwards, and handed to drawPart as the clip. The first bar limits its value while drawing; the
 * second does so in its setters, so its drawing relies on stored values from 0 to 1.
 */
#include "gui/widgets/progress_bars.h"

#include "gui/widgets/widget_property.h"

#include <algorithm>

namespace gui {
namespace {

constexpr char kBarFrameHelp[] = "Whether the bar has a frame. Value is either \"True\" or \"False\".";
constexpr float kLeastReverseProgress = 0.00001f;

/// Callers divide by a maximum that may be 0, so what is no number counts as nothing.
float within(float share, float most)
{
    // A NaN such as 0/0 fails the comparison and gives 0, as do negative values; 1/0 is infinite
    // and gives `most`.
    return share > 0 ? std::min(share, most) : 0;
}

/// The part of `area` between two shares of its width.
Rectf across(const Rectf& area, float from, float to)
{
    // With left 10 and width 200, the shares 0.25 and 0.5 give 60 to 110.
    return {area.left() + area.getWidth() * from, area.top(), area.left() + area.getWidth() * to, area.bottom()};
}

/// The part of `area` between two shares of its height, counted from the bottom.
Rectf upwards(const Rectf& area, float from, float to)
{
    // With bottom 100 and height 80, the shares 0 and 0.25 give 80 to 100.
    return {area.left(), area.bottom() - area.getHeight() * to, area.right(), area.bottom() - area.getHeight() * from};
}

void drawPart(const Painter& painter, const char* imagery, const Rectf& area, const Rectf& part)
{
    // The imagery spans all of `area` and is only cut to `part`, so it is uncovered rather than
    // squeezed as the value grows.
    if (part.getWidth() > 0 && part.getHeight() > 0)
        painter.imagery(imagery, area, &part);
}

} // namespace

ProgressBar::ProgressBar(const String& type, const String& name) : Captioned(type, name)
{
    // Static, because one property object serves all bars and has to outlive them.
    static WidgetProperty<ProgressBar> frame("FrameEnable", "False", &ProgressBar::isFrameEnable,
                                             &ProgressBar::SetFrameEnable, kBarFrameHelp);
    addProperty(&frame);
}

void ProgressBar::draw(const Painter& painter, bool isVertical, bool isReversed) const
{
    if (m_hasFrame)
        painter.imagery("FrameBack");
    const Rectf area = painter.area("ProgressAreaFrameEnable");
    const float filled = within(getProgress(), 1);
    // A reversed bar at 0.3 covers 0.7 to 1: the right end, or the top of a vertical one.
    const float from = isReversed ? 1 - filled : 0;
    drawPart(painter, "Enabled", area, (isVertical ? upwards : across)(area, from, from + filled));
    painter.imagery("LabelText", area);
}

ProgressBarTwoValue::ProgressBarTwoValue(const String& type, const String& name) : Captioned(type, name)
{
    using Bar = ProgressBarTwoValue;
    static WidgetProperty<Bar> properties[] = {
        {"StepSize", "0.010000", &Bar::m_step,
         "Property to get/set the step size setting for the progress bar.  Value is a float value."},
        {"CurrentProgress", "0.000000", &Bar::getProgress, &Bar::setProgress,
         "Property to get/set the current progress of the progress bar.  Value is a float  value between 0.0 and 1.0 "
         "specifying the progress."},
        {"FrameEnable", "False", &Bar::isFrameEnable, &Bar::SetFrameEnable, kBarFrameHelp},
    };
    addProperties(*this, properties);
}

void ProgressBarTwoValue::setProgress(float progress)
{
    // The comparison is with the limited value, so setting 1.5 on a full bar neither redraws nor
    // fires the event.
    if (setAndRedraw(*this, m_progress, within(progress, 1))) {
        WindowEventArgs args(this);
        onProgressChanged(args);
    }
}

void ProgressBarTwoValue::setReverseProgress(float progress)
{
    setAndRedraw(*this, m_reverseProgress, within(progress, 1 - m_progress));
}

void ProgressBarTwoValue::draw(const Painter& painter) const
{
    const Rectf area = painter.area(m_hasFrame ? "ProgressAreaFrameEnable" : "ProgressAreaFrameDisable");
    if (m_hasFrame)
        painter.imagery("Frame");
    drawPart(painter, m_hasFrame ? "EnabledRedProgress_WithFrame" : "EnabledRedProgress_NoFrame", area,
             across(area, 0, m_progress));
    if (m_reverseProgress > kLeastReverseProgress) {
        // Progress may have grown since the reverse progress was limited. With 0.7 and 0.6 this
        // part would run from 0.7 back to 0.4; its negative width makes drawPart skip it, and the
        // white part covers the overlap.
        drawPart(painter, "DisabledRedProgress", area, across(area, m_progress, 1 - m_reverseProgress));
        drawPart(painter, m_hasFrame ? "EnabledWhiteProgress" : "EnabledWhiteProgress_NoFrame", area,
                 across(area, 1 - m_reverseProgress, 1));
    }
    painter.imagery("LabelText", area, &area);
}

} // namespace gui
