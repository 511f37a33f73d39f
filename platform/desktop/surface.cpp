/*
 * Brings up an OpenGL ES 2 context through SDL, in a window or offscreen, and stands between it
 * and the application. The constructor tries one video driver after another; each try starts the
 * driver, makes window and context, and undoes its work if a step fails. From then on input goes
 * from `pump_events` to the application and the keyboard, and frames go out through `show`. Window
 * and context are replaced as a pair, so a new size also means a new context.
 */
#include "platform/desktop/surface.h"

#include "platform/gl/gl_state.h"
#include "platform/gl/shaders.h"
#include "platform/input/keyboard.h"

#include <SDL.h>

#include <fstream>
#include <stdexcept>

namespace plat {
namespace {

/// SDL's drivers for the displays that the environment names.
std::vector<const char*> display_drivers()
{
    std::vector<const char*> drivers;
    // X11 comes first, so where both variables are set, Wayland is tried after X11 has failed. An
    // empty variable counts as unset; with neither, the list is empty and the constructor goes
    // straight to the offscreen driver.
    for (const auto& [variable, driver] : {std::pair{"DISPLAY", "x11"}, {"WAYLAND_DISPLAY", "wayland"}})
        if (const char* display = std::getenv(variable); display && *display)
            drivers.push_back(driver);
    return drivers;
}

/// SDL's video and the GL driver stay for the rest of the process: Mesa loses memory whenever it is unloaded.
bool start_video(const char* driver)
{
    if (const char* running = SDL_GetCurrentVideoDriver(); running && std::string_view(running) == driver)
        return true;
    // SDL reads the driver hint when video starts, so a driver that already runs has to stop
    // first.
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, driver, SDL_HINT_OVERRIDE);
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return false;
    // SDL takes these once video runs, and they count for windows and contexts made later, hence
    // their place between the two.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    for (SDL_GLattr channel : {SDL_GL_RED_SIZE, SDL_GL_GREEN_SIZE, SDL_GL_BLUE_SIZE})
        SDL_GL_SetAttribute(channel, 8);
    return SDL_GL_LoadLibrary(nullptr) == 0;
}

void press_key(SDL_Keycode key)
{
    // Keys that make characters arrive as `SDL_TEXTINPUT` instead.
    if (key == SDLK_BACKSPACE)
        keyboard().backspace();
    else if (key == SDLK_RETURN || key == SDLK_KP_ENTER)
        keyboard().enter();
}

} // namespace

Surface::Surface(const Options& options) : m_width(options.width), m_height(options.height)
{
    // `any_of` stops at the first driver that opens. With `offscreen` set, no display is tried at
    // all.
    m_has_window = !options.offscreen &&
                   std::ranges::any_of(display_drivers(), [&](const char* driver) { return open(options, driver); });
    if (!m_has_window && !open(options, "offscreen"))
        throw std::runtime_error("No OpenGL ES 2 driver could be started (" + m_error +
                                 "): install libgl1-mesa-dri, or the driver of your graphics card.");
    // Comes last, so a constructor that throws leaves no host behind.
    app().set_host(this);
}

Surface::~Surface()
{
    app().set_host(nullptr);
    close();
}

bool Surface::open(const Options& options, const char* driver)
{
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, options.offscreen ? "1" : "0");
    m_title = options.title;
    if (start_video(driver) && make_window()) {
        SDL_StopTextInput(); // until the game opens the keyboard
        return true;
    }
    // Read before the clean-up, whose own SDL calls could replace the message.
    m_error = SDL_GetError();
    close();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return false;
}

bool Surface::make_window()
{
    m_window = SDL_CreateWindow(m_title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, m_width, m_height,
                                SDL_WINDOW_OPENGL);
    m_context = m_window ? SDL_GL_CreateContext(m_window) : nullptr;
    return m_context;
}

void Surface::close()
{
    // The GL state is told before the context goes: names from it read as 0 from here on. The
    // pointers are nulled, so a second call does nothing.
    if (m_context) {
        gl_state().context_lost();
        shaders().rebuild();
        SDL_GL_DeleteContext(std::exchange(m_context, nullptr));
    }
    if (m_window)
        SDL_DestroyWindow(std::exchange(m_window, nullptr));
}

void Surface::detach_context()
{
    SDL_GL_MakeCurrent(m_window, nullptr);
}

void Surface::attach_context()
{
    SDL_GL_MakeCurrent(m_window, m_context);
}

void Surface::recreate_context()
{
    resize(m_width, m_height);
}

void Surface::resize(int width, int height)
{
    SDL_GL_DeleteContext(std::exchange(m_context, nullptr));
    SDL_DestroyWindow(std::exchange(m_window, nullptr));
    m_width = width;
    m_height = height;
    if (!make_window())
        throw std::runtime_error(std::string("The OpenGL ES context could not be made anew: ") + SDL_GetError());
}

bool Surface::pump_events()
{
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (event.type == SDL_QUIT)
            return false;
        handle(event);
    }
    return true;
}

// SDL reports the first finger on a touch screen as the left mouse button.
void Surface::handle(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button == SDL_BUTTON_LEFT)
            app().touch(event.type == SDL_MOUSEBUTTONDOWN ? TouchPhase::began : TouchPhase::ended, event.button.x,
                        event.button.y);
        break;
    case SDL_MOUSEMOTION:
        // Motion without the left button held is no touch, so it is dropped.
        if (event.motion.state & SDL_BUTTON_LMASK)
            app().touch(TouchPhase::moved, event.motion.x, event.motion.y);
        break;
    case SDL_TEXTINPUT: keyboard().type(event.text.text); break;
    case SDL_KEYDOWN: press_key(event.key.keysym.sym); break;
    case SDL_WINDOWEVENT:
        // The flag pairs the calls: SDL also reports a window as restored after it was maximised,
        // which must not resume an application that was never paused.
        if (event.window.event == SDL_WINDOWEVENT_MINIMIZED && !std::exchange(m_minimised, true))
            app().pause();
        else if (event.window.event == SDL_WINDOWEVENT_RESTORED && std::exchange(m_minimised, false))
            app().resume();
        break;
    }
}

Image Surface::picture() const
{
    base::Bytes rows(byte_size(PixelFormat::RGBA8888, m_width, m_height));
    glReadPixels(0, 0, m_width, m_height, GL_RGBA, GL_UNSIGNED_BYTE, rows.data());
    // GL reads from the bottom row up, while the image starts at the top.
    flip_rows(rows, m_height);
    return {m_width, m_height, false, converted({PixelFormat::RGBA8888, m_width, m_height, rows}, PixelFormat::RGB888)};
}

bool Surface::save_png(const std::filesystem::path& file) const
{
    const base::Bytes png = picture().to_png();
    std::ofstream out(file, std::ios::binary);
    // Without the flush, a failed write could surface after the answer was given.
    return !png.empty() && out << base::textOf(png) << std::flush;
}

void Surface::show()
{
    ++m_frames_shown;
    if (m_has_window)
        SDL_GL_SwapWindow(m_window);
    else
        glFlush();
}

void Surface::open_keyboard(bool open, std::string_view)
{
    open ? SDL_StartTextInput() : SDL_StopTextInput();
}

} // namespace plat
