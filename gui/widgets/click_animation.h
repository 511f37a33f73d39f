#pragma once

namespace gui {

/// The scale of a button as it shrinks under the finger, and springs back beyond its size when let go.
class ClickAnimation {
public:
    bool isRunning() const { return m_stage != Stage::Idle; }
    float scale() const;

    /// Does nothing while the animation runs.
    void press();
    /// Does nothing unless it runs. With `clicks`, advance will report a click.
    void release(bool clicks);
    /// True when the button has just come to rest and its click is due.
    bool advance(float elapsed);

private:
    enum class Stage { Idle, Pressing, Held, Releasing, Settling };

    Stage m_stage = Stage::Idle;
    float m_time = 0;
    bool m_clickPending = false;
};

} // namespace gui
