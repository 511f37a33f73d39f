#pragma once

namespace plat {

enum class TouchPhase { began, moved, ended, cancelled };

/// The numbers reach the game as the parameter of its touch messages.
enum class GestureState { began = 1, changed = 2, ended = 3 };

/// What the application draws and touches. Points are in pixels of the frame, from its top left corner.
class Layer {
public:
    virtual ~Layer() = default;

    virtual void entered() {}
    virtual void left() {}

    /// Once a frame, before drawing; also in the background.
    virtual void update() {}
    virtual void draw() {}
    /// Sets the viewport and both matrices. Called before each `draw`, and never before the first `update`.
    virtual void set_projection() {}

    virtual void touch(TouchPhase, float /*x*/, float /*y*/) {}

    // A gesture is reported after the touch that it was recognised in.
    virtual void long_press(int /*count*/, const float* /*xs*/, const float* /*ys*/, GestureState) {}
    virtual void click(float /*x*/, float /*y*/) {}
    virtual void double_click(float /*x*/, float /*y*/) {}
    /// A finger left the screen in motion; `speed` is in pixels a second.
    virtual void slide(GestureState, float /*x*/, float /*y*/, float /*speed*/) {}
    /// The finger is at (x0, y0) and has come (x1, y1) from where it went down.
    virtual void drag(GestureState, float /*x0*/, float /*y0*/, float /*x1*/, float /*y1*/) {}
};

} // namespace plat
