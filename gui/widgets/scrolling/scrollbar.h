#pragma once

#include "gui/window/extended.h"

namespace gui {

/// Besides being a bar, it moves its owner's content: that follows a finger, slides on when let go, and springs back
/// when pulled past an end. An owner hands over its pans with onMouseDrag; the bar need not be visible for it.
class Scrollbar : public ActingAtTaps<CEGUI::Scrollbar> {
public:
    Scrollbar(const String& type, const String& name);
    void initialiseComponents() override;

    using Extended::setScrollPosition;
    /// Without `clamp` the position may lie beyond either end.
    void setScrollPosition(float position, bool clamp);
    using Extended::getMaxScrollPosition;
    /// Whether the thumb is within a pixel of the end of its track.
    bool isThumbOnEnd() const;

    bool onMouseDrag(Recognizer* pan) override;
    void EnbalePanGuesture(bool on) { m_followsPan = on; }
    /// Which of the finger's two directions moves the content.
    void setDragVertical(bool on) { m_dragVertical = on; }
    /// From now on nothing shows the bar.
    void keepHidden();

    using Extended::onMouseSlide;
    /// A fling of fixed strength. The click count is the pan's direction.
    virtual void onMouseSlide(MouseEventArgs& e);
    void Slide();
    /// Springs back if the content lies beyond an end, and stops otherwise.
    void Back();
    /// Ends all motion, with the content inside its range.
    void Stop();
    /// Ends all motion where it is.
    void Lock();
    void Free() { m_motion = m_motion == Motion::Locked ? Motion::Still : m_motion; }
    void EndInertia();
    bool isInertiaEnd() const { return m_motion != Motion::Sliding && m_motion != Motion::SpringingBack; }
    /// By how much a move is damped at that position: 1 inside the range.
    float getWeakenRatio(float position) const;

    /// Whether the content is pulled so far past an end that its owner asks for another page.
    bool isPulledPastStart() const;
    bool isPulledPastEnd() const;

protected:
    void updateSelf(float elapsed) override;
    void onShown(WindowEventArgs& e) override;

private:
    enum class Motion { Still, Sliding, SpringingBack, Locked };

    void begin(Motion motion);
    void slide(float elapsed);
    void springBack(float elapsed);

    Motion m_motion = Motion::Still;
    float m_motionTime = 0;
    float m_slideDuration = 0;
    float m_velocity = 0;
    float m_acceleration = 0;
    bool m_followsPan = true;
    bool m_dragVertical = true;
    bool m_keptHidden = false;
};

/// Every scroll bar is one of ours, also those that the library's widgets hand out.
inline Scrollbar& inertial(CEGUI::Scrollbar* bar)
{
    return static_cast<Scrollbar&>(*bar);
}

/// Stops all content that glides under the finger. The bars look for one in each frame, but on a slow phone a tap comes
/// between two.
void catchWhatGlides(Window* touched);

/// At the end of a pan that pulled the content past an end, fires "PrePage" or "NextPage" with the pan's last event.
void tellOfPagePull(Window& owner, const Scrollbar& bar, const WindowInput::Recognizer& pan,
                    const String& eventNamespace);

inline const String EventPrePage{"PrePage"}, EventNextPage{"NextPage"};

} // namespace gui
