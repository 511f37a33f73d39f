#pragma once

namespace Lorivane {

/// How the logical screen that everything is drawn on maps to the device's pixels.
class iadapter {
public:
    virtual ~iadapter() = default;

    /// The engine calls it once the GL viewport has the screen's size; all sizes are 0 before.
    virtual bool init() = 0;

    virtual int get_screen_w() const = 0;
    virtual int get_screen_h() const = 0;
    virtual int get_logic_w() const = 0;
    virtual int get_logic_h() const = 0;
    /// The part of the screen that is drawn on, in pixels.
    virtual int get_display_x() const = 0;
    virtual int get_display_y() const = 0;
    virtual int get_display_w() const = 0;
    virtual int get_display_h() const = 0;
};

} // namespace Lorivane
