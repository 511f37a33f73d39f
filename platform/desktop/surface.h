#pragma once

#include "platform/app.h"
#include "platform/image/image.h"

#include <filesystem>
#include <string>

struct SDL_Window;
union SDL_Event;

namespace plat {

/// A desktop's screen for the application: an OpenGL ES 2 context, current on the thread that makes the surface,
/// with the mouse, the touch screen and the keys. It is the application's host while it lives. One at a time.
class Surface : public Host {
public:
    struct Options {
        int width = 1280;
        int height = 720;
        std::string title = "Kestal";
        /// Never opens a window, as is the case anyway where there is no display.
        bool offscreen = false;
    };

    /// Throws `std::runtime_error` with a sentence for the user when there is no GL driver.
    explicit Surface(const Options& options);
    Surface(const Surface&) = delete;
    Surface& operator=(const Surface&) = delete;
    ~Surface() override;

    bool has_window() const { return m_has_window; }
    int width() const { return m_width; }
    int height() const { return m_height; }

    /// Hands the waiting input to the application and the keyboard; false once the user has closed the window.
    bool pump_events();

    // What a phone does at will.

    /// Leaves the thread without a context, as in the background, until it is attached again or recreated.
    void detach_context();
    void attach_context();
    /// Throws the context away with all its objects and makes a new one. The game is to be told next, which ends in
    /// `App::set_surface`.
    void recreate_context();
    /// The same, on a screen of another size.
    void resize(int width, int height);

    /// The frame last drawn, without alpha. A window only has it until it is shown.
    Image picture() const;
    bool save_png(const std::filesystem::path& file) const;
    int frames_shown() const { return m_frames_shown; }

    void show() override;
    void open_keyboard(bool open, std::string_view line) override;

private:
    bool open(const Options& options, const char* driver);
    bool make_window();
    void close();
    void handle(const SDL_Event& event);

    int m_width;
    int m_height;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    bool m_has_window = false;
    bool m_minimised = false;
    int m_frames_shown = 0;
    std::string m_title;
    std::string m_error; ///< of the last driver tried
};

} // namespace plat
