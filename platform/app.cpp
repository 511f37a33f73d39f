/*
 * Drives the running layer frame by frame and passes touches, pauses and resumes on. `step`
 * updates first and then draws, while `begin_frame` and `end_frame` bracket an extra frame within
 * an update and must be paired, as one pushes the matrix that the other pops.
 */
#include "platform/app.h"

#include "base/clock.h"
#include "platform/gl/driver.h"
#include "platform/gl/gl_name.h"
#include "platform/gl/matrices.h"
#include "platform/gl/shaders.h"

namespace plat {
namespace {

void start_drawing()
{
    GlName::delete_unused();
    gl_state().clear(0, 0, 0, 1);
}

} // namespace

void App::set_surface(int width, int height)
{
    m_width = width;
    m_height = height;
    // What is remembered of the GL state belongs to the lost context, so it is dropped before the
    // shaders are rebuilt in the new one.
    if (!driver().knows_context()) {
        gl_state().context_lost();
        shaders().rebuild();
        driver().ask();
    }
    glViewport(0, 0, width, height);
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_DITHER);
    glEnable(GL_BLEND);
    gl_state().blend({});
}

bool App::start(AppEvents& events)
{
    m_events = &events;
    m_counting_since = base::nowMs();
    return events.launched();
}

void App::stop()
{
    run(nullptr);
    m_events = nullptr;
    m_background = false;
}

void App::run(Layer* layer)
{
    // The new layer is already in place when the former one hears that it has left.
    if (Layer* former = std::exchange(m_layer, layer))
        former->left();
    // A gesture begun on the former layer must not go on in the next.
    m_gestures = {};
    if (layer)
        layer->entered();
}

// Whatever the layer is told may end the game and take the layer away, hence the repeated tests.
void App::step()
{
    if (m_layer)
        m_gestures.update(*m_layer, base::nowMs());
    if (m_layer)
        m_layer->update();
    if (m_background)
        return;

    start_drawing();
    if (m_layer) {
        m_layer->set_projection();
        m_layer->draw();
    }
    if (m_host)
        m_host->show();
    count_frame();
}

void App::touch(TouchPhase phase, float x, float y)
{
    if (m_layer)
        m_layer->touch(phase, x, y);
    if (m_layer)
        m_gestures.touch(*m_layer, phase, x, y, base::nowMs());
}

void App::pause()
{
    if (m_events)
        m_events->to_background();
}

void App::resume()
{
    if (m_events)
        m_events->to_foreground();
}

void App::begin_frame(int logic_width, int logic_height, const FrameArea& shown)
{
    glViewport(shown.x, shown.y, shown.width, shown.height);
    matrices().push_flat(logic_width, 0, logic_height);
    start_drawing();
}

void App::end_frame()
{
    matrices().pop();
    if (m_host)
        m_host->show_extra();
}

void App::count_frame()
{
    ++m_frames_counted;
    const int64_t elapsed = base::nowMs() - m_counting_since;
    // Extra and background frames aren't counted. For example, 61 frames in 1016 ms give a rate of
    // about 60.04.
    if (elapsed < 1000)
        return;
    m_frame_rate = std::exchange(m_frames_counted, 0) * 1000.0f / elapsed;
    m_counting_since += elapsed;
}

App& app()
{
    static App instance;
    return instance;
}

} // namespace plat
