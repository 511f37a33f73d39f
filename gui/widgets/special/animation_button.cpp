/*
 * Plays a numbered series of pictures as a button. updateSelf adds up the time and compares the
 * frame now due with the one last shown, while draw works out the frame anew from the same clock.
 * Hovering pins the picture to frame 1 without halting the clock, so the loop resumes wherever
 * time has got to. A click is reported from onTap; the button handlers only play the sound and
 * release the input.
 */
#include "gui/widgets/special/animation_button.h"

#include "gui/system/system.h"
#include "gui/widgets/widget_property.h"

#include <cmath>

namespace gui {

AnimationButton::AnimationButton(const String& type, const String& name) : Extended(type, name)
{
    using Self = AnimationButton;
    static WidgetProperty<Self> properties[] = {
        {"ImageSetName", "CartoonBtn", &Self::m_imageset, &Self::SetImageSetName, "The imageset of the frames."},
        {"ImageName", "", &Self::m_imageName, &Self::SetImageName, "The frames' name, without their numbers."},
        {"TotalFrame", "2", &Self::m_frameCount, "The number of frames."},
        {"AnimationSpeed", "6", &Self::m_cyclesPerSecond, "How often a second all frames are shown."},
    };
    addProperties(*this, properties);
}

void AnimationButton::SetImageName(const String& name)
{
    // The test uses the imageset of this moment, so the imageset has to be set before the name.
    if (findImage(m_imageset, name + "1"))
        setAndRedraw(*this, m_imageName, name);
}

int AnimationButton::GetCurFrame() const
{
    // The fraction of the current cycle picks the frame: 0.125 seconds at 6 cycles is 0.75, and
    // with 2 frames 1.5 is cut to 1, giving frame 2. The outer max yields 1 even for a count of 0.
    const double share = std::fmod(m_elapsed * m_cyclesPerSecond, 1);
    return std::max(1, std::min(static_cast<int>(share * m_frameCount) + 1, m_frameCount));
}

void AnimationButton::draw(const Painter& painter) const
{
    const String frame = m_imageName + std::to_string(m_isHovered ? 1 : GetCurFrame());
    painter.atOwnSize(findImage(m_imageset, frame), painter.area("AniBtnRenderingArea").getPosition(),
                      painter.faded(kOpaqueWhite));
}

void AnimationButton::updateSelf(float elapsed)
{
    m_elapsed += elapsed;
    Extended::updateSelf(elapsed);
    setAndRedraw(*this, m_shownFrame, m_isHovered ? 1 : GetCurFrame());
}

void AnimationButton::hover(bool on, EventArgs& cause)
{
    setAndRedraw(*this, m_isHovered, on);
    ++cause.handled;
}

void AnimationButton::onMouseEnters(MouseEventArgs& e)
{
    Extended::onMouseEnters(e);
    hover(true, e);
}

void AnimationButton::onMouseLeaves(MouseEventArgs& e)
{
    Extended::onMouseLeaves(e);
    hover(false, e);
}

void AnimationButton::onCaptureLost(WindowEventArgs& e)
{
    Extended::onCaptureLost(e);
    hover(false, e);
}

void AnimationButton::onMouseButtonDown(MouseEventArgs& e)
{
    Extended::onMouseButtonDown(e);
    if (e.button != CEGUI::LeftButton)
        return;
    OnPlayClickSound();
    ++e.handled;
}

void AnimationButton::onTap(MouseEventArgs& e)
{
    if (e.button == CEGUI::LeftButton)
        fireEvent(ClickEventName, e, EventNamespace);
}

void AnimationButton::onMouseButtonUp(MouseEventArgs& e)
{
    Extended::onMouseButtonUp(e);
    if (e.button != CEGUI::LeftButton)
        return;
    releaseInput();
    ++e.handled;
}

} // namespace gui
