#pragma once

#include "gui/window/subscribers.h"

#include <array>
#include <memory>
#include <optional>

namespace gui::Gesture {

enum class GestureRecognizerType { LongPress, Pan };
enum class Phase { Possible, Began, Changed, Ended };

/// Watches the touches of one window and tells its subscribers, with GestureEventArgs, of each step of its gesture.
/// The handlers answer whether the gesture took the event.
class CEGUIGestureRecognizer : public EventSource {
public:
    static constexpr char EventGestureRecognized[] = "GestureRecognized";

    Phase phase() const { return m_phase; }
    bool isUnderWay() const { return m_phase == Phase::Began || m_phase == Phase::Changed; }
    /// What caused the step: UpdateEventArgs when a long press begins, else MouseEventArgs. Null outside a handler,
    /// and for any index but 0.
    const EventArgs* GetEvent(int index = 0) const { return index == 0 ? m_cause : nullptr; }

    virtual bool onMouseButtonDown(const MouseEventArgs&) { return false; }
    virtual bool onMouseButtonUp(const MouseEventArgs&) { return false; }
    virtual bool onMouseMove(const MouseEventArgs&) { return false; }
    virtual bool onMouseLeaves(const MouseEventArgs&) { return false; }
    virtual bool update(const CEGUI::UpdateEventArgs&) { return false; }
    /// The release will not come.
    virtual bool onTouchLost(const MouseEventArgs&) { return false; }

protected:
    void fireGestureEvent(Phase phase, const EventArgs& cause);
    /// Steps to `phase` if the gesture is under way, and says whether it was.
    bool carryOn(Phase phase, const EventArgs& cause);

    Phase m_phase = Phase::Possible;

private:
    const EventArgs* m_cause = nullptr;
};

/// Begins when a finger has rested for two seconds.
class CEGUILongPressGestureRecognizer : public CEGUIGestureRecognizer {
public:
    bool onMouseButtonDown(const MouseEventArgs& e) override;
    bool onMouseButtonUp(const MouseEventArgs& e) override;
    bool onMouseMove(const MouseEventArgs& e) override;
    bool onMouseLeaves(const MouseEventArgs& e) override;
    bool update(const CEGUI::UpdateEventArgs& e) override;

private:
    std::optional<float> m_heldFor;
};

/// Begins when a finger has moved far or fast. One that only trembles comes back before it is far.
class CEGUIPanGestureRecognizer : public CEGUIGestureRecognizer {
public:
    enum Direction { None = 0, Right = 1, Left = 2, Up = 4, Down = 8 };

    /// Pixels per second. A finger that rested before it was lifted has none.
    Vector2f velocityInView(const Window* = nullptr) const { return m_rested ? Vector2f(0, 0) : m_velocity; }
    /// Where to it moved last.
    Direction GetPanDirection(int touch = 0) const;

    bool onMouseButtonDown(const MouseEventArgs& e) override;
    bool onMouseButtonUp(const MouseEventArgs& e) override;
    bool onMouseMove(const MouseEventArgs& e) override;
    bool onTouchLost(const MouseEventArgs& e) override;
    bool update(const CEGUI::UpdateEventArgs& e) override;

private:
    struct Sample {
        Vector2f position;
        double time;
    };

    /// On a slow phone a finger's moves come together, a long frame after those before.
    bool isResting() const;
    bool CheckBegan(const Vector2f& position) const;
    void tryRefreshVelocity(const Vector2f& position);

    std::optional<Vector2f> m_pressedAt; ///< none unless the window has been pressed
    Vector2f m_velocity{0, 0};
    std::optional<Sample> m_sampleStart;
    double m_lastMove = 0;
    int m_framesSinceMove = 0;
    bool m_rested = false;
};

/// The recognisers of one window, at most one of each type.
class CEGUIGestureRecognizerManager {
public:
    /// The recogniser of that type, made on first use.
    CEGUIGestureRecognizer& recognizer(GestureRecognizerType type);
    void AddRecoginzer(GestureRecognizerType type, const CEGUI::SubscriberSlot& handler);
    /// Whether a finger on the window may scroll something.
    bool watchesPans() const { return m_recognizers[static_cast<size_t>(GestureRecognizerType::Pan)] != nullptr; }
    /// False while a pan is under way.
    bool CanReleaseCapture() const;

    /// Offers an event to every recogniser, and says whether any took it.
    template <class Args>
    bool offer(bool (CEGUIGestureRecognizer::*handler)(const Args&), const Args& args)
    {
        bool taken = false;
        for (const auto& recognizer : m_recognizers)
            taken |= recognizer && (*recognizer.*handler)(args);
        return taken;
    }

private:
    std::array<std::unique_ptr<CEGUIGestureRecognizer>, 2> m_recognizers;
};

} // namespace gui::Gesture

namespace gui {

struct GestureEventArgs : EventArgs {
    explicit GestureEventArgs(Gesture::CEGUIGestureRecognizer* recognizer) : d_Recognizer(recognizer) {}

    Gesture::CEGUIGestureRecognizer* d_Recognizer;
};

} // namespace gui
