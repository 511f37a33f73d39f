#pragma once

#include "platform/input/gestures.h"
#include "platform/layer.h"

#include <cstdint>
#include <string_view>

namespace plat {

class AppEvents {
public:
    virtual ~AppEvents() = default;
    virtual bool launched() = 0;
    virtual void to_background() {}
    virtual void to_foreground() {}
};

/// What the platform asks of whoever owns the screen.
class Host {
public:
    virtual ~Host() = default;
    /// Puts the frame just drawn on the screen.
    virtual void show() {}
    /// The same for a frame drawn in the middle of an update, of which the host's own loop knows nothing.
    virtual void show_extra() { show(); }
    /// Opens or closes the soft keyboard, whose input line starts as `line`.
    virtual void open_keyboard(bool /*open*/, std::string_view /*line*/) {}
};

/// In pixels, from the frame's lower left corner.
struct FrameArea {
    int x;
    int y;
    int width;
    int height;
};

/// The application and its frame. GL thread only.
class App {
public:
    // For the host.

    /// Not owned. Without a host frames are drawn but not shown.
    void set_host(Host* host) { m_host = host; }
    Host* host() const { return m_host; }

    /// A GL context has been made current, with a surface of that size. If it is a new one, textures that came from
    /// files stay empty until `TextureStore::reload_all`.
    void set_surface(int width, int height);
    /// One frame: updates the layer and, unless in the background, clears, draws and shows. Only drawing needs the GL
    /// context, so that updates go on in the background, where a phone has none.
    void step();
    /// One finger, in pixels of the frame.
    void touch(TouchPhase phase, float x, float y);
    void pause();
    void resume();

    // For the game.

    /// Answers what `events.launched()` does. `events` must outlive the frames.
    bool start(AppEvents& events);
    /// Forgets the events and the layer, as before `start`.
    void stop();
    bool has_view() const { return m_events != nullptr; }
    /// Not owned; null takes the running layer away.
    void run(Layer* layer);

    int frame_width() const { return m_width; }
    int frame_height() const { return m_height; }
    float content_scale() const { return 1; }

    /// The time from frame to frame that the host is asked to keep.
    void set_interval(double seconds) { m_interval = seconds; }
    double interval() const { return m_interval; }
    void set_background(bool background) { m_background = background; }
    bool in_background() const { return m_background; }

    /// Brackets one extra frame, shown at once, in the middle of a long update. Drawing is in logical units, and shows
    /// in that area of the frame.
    void begin_frame(int logic_width, int logic_height, const FrameArea& shown);
    void end_frame();

    /// Only a switch: it is the game's user interface that shows the frame rate while it is on.
    void show_stats(bool shown) { m_stats_shown = shown; }
    bool stats_shown() const { return m_stats_shown; }
    /// Frames a second, over the last whole second.
    float frame_rate() const { return m_frame_rate; }

private:
    void count_frame();

    Host* m_host = nullptr;
    AppEvents* m_events = nullptr;
    Layer* m_layer = nullptr;
    GestureRecogniser m_gestures;
    int m_width = 0;
    int m_height = 0;
    double m_interval = 1.0 / 60;
    bool m_background = false;
    bool m_stats_shown = false;
    float m_frame_rate = 0;
    int m_frames_counted = 0;
    int64_t m_counting_since = 0;
};

App& app();

} // namespace plat
